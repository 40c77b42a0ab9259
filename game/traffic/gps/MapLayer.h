#pragma once
// How things get onto the map: flat, in their own colours, and unseen by all other cameras.

#include "engine/render/MeshRenderer.h"

namespace traffic {

// Higher ones cover lower ones: metres above the road.
namespace MapHeight {
inline constexpr float route = 8.0f;
inline constexpr float marker = 12.0f;
} // namespace MapHeight

const std::shared_ptr<engine::Material>& GetMapMaterial();
engine::MeshRenderer& AddToMap(engine::SceneObject& object, std::shared_ptr<engine::Mesh> mesh);

} // namespace traffic
