#pragma once
// A bus of the catalogue that the player can drive without a ride: with its engine running, its dents, and all views.

namespace engine {
class Scene;
class SceneObject;
} // namespace engine

namespace garage {
class VehicleSO;
}

namespace devtools {

// For a scene that is being built.
engine::SceneObject& AddDrivenBus(engine::Scene& scene, const garage::VehicleSO& model);

} // namespace devtools
