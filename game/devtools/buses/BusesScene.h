#pragma once

namespace engine {
class Scene;
}

namespace devtools {

// A wide paved plane at height 0, for buses of any scene to stand on.
void AddTestPlane(engine::Scene& scene);

// The scene "buses": all models of the catalogue side by side.
void RegisterBusesScene();

} // namespace devtools
