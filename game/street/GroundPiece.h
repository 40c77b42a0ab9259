#pragma once
// GroundPiece: a part of the road, its pavement or the land beside it.

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/Layers.h"

namespace street {

// Without colliders it is only seen, as far away.
void AddGround(engine::SceneObject& parent, std::string name, engine::MeshData data,
               std::shared_ptr<engine::Material> material, foundation::Layer layer, bool hasCollider = true);

} // namespace street
