#pragma once
// How things get onto the map: flat, in their own colours, and unseen by all other cameras.

#include "engine/render/MeshRenderer.h"

namespace traffic {

// Each covers those before it, wherever they lie: in hairpins the way ahead is higher than the marks of the valley.
enum class MapLayer {
    Road,
    Route,
    Mark
};

// Metres above the road. Of two marks the higher one covers the other.
inline constexpr float markHeight = 12.0f;

engine::MeshRenderer& AddToMap(engine::SceneObject& object, std::shared_ptr<engine::Mesh> mesh, MapLayer layer);

} // namespace traffic
