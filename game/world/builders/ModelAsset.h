#pragma once
// ModelAsset: a model whose meshes are shared by all places where it stands.

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "game/world/builders/Model.h"

#include <memory>
#include <string>
#include <vector>

namespace world {

// Metres at which the levels of detail end; beyond the last there is nothing. 0 is where ground cover ends.
using DetailDistances = std::vector<float>;

struct ModelAsset {
    std::string name;
    std::shared_ptr<engine::Material> material;
    std::vector<std::shared_ptr<engine::Mesh>> levels;
    DetailDistances distances;
    std::shared_ptr<engine::Mesh> shadow;    // null when each level casts its own
    std::shared_ptr<engine::Mesh> farShadow; // as in Model.h
    std::size_t shadowLevels = 2;            // so many of them don't cast their own
    std::vector<ColliderBox> boxes;
    engine::Bounds bounds;
    bool castsShadow = true;
    float dissolve = 0.0f; // see LodGroup; plants can

    static ModelAsset Make(std::string name, Model model, std::shared_ptr<engine::Material> material,
                           DetailDistances distances);
    // A small thing of one mesh in the town's material, without colliders: seen from so many metres.
    static ModelAsset Make(std::string name, engine::MeshData mesh, float seenFrom);

    // Stands the model below `parent`, with its colliders, on the layer of the surroundings.
    engine::SceneObject& Place(engine::SceneObject& parent, engine::Vector3 position, engine::Quaternion rotation,
                               float scale = 1.0f, engine::Color tint = engine::Color::White()) const;
    // The same for those who gather the colliders of many things in a StaticTile.
    engine::SceneObject& PlaceWithoutColliders(engine::SceneObject& parent, engine::Vector3 position,
                                               engine::Quaternion rotation, float scale = 1.0f,
                                               engine::Color tint = engine::Color::White()) const;
};

} // namespace world
