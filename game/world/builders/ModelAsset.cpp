#include "game/world/builders/ModelAsset.h"

#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/LodDistance.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>

namespace world {

using engine::Vector3;

namespace {

// Solid: a stand-in that casts a shadow has no holes.
const std::shared_ptr<engine::Material>& GetShadowMaterial() {
    static const std::shared_ptr<engine::Material> material = [] {
        auto made = engine::Material::Create("shadow", "Stand-in");
        made->isTwoSided = true;
        return made;
    }();
    return material;
}

} // namespace

ModelAsset ModelAsset::Make(std::string name, Model model, std::shared_ptr<engine::Material> material,
                            DetailDistances distances) {
    ModelAsset asset;
    asset.name = std::move(name);
    asset.material = std::move(material);
    asset.distances = std::move(distances);
    asset.boxes = std::move(model.boxes);
    // Has to come before `share` moves the meshes away. There must be at least one level; the
    // nearest one gives the bounds for all.
    asset.bounds = model.levels.front().GetBounds();
    const auto share = [&](engine::MeshData& data) {
        std::shared_ptr<engine::Mesh> mesh = engine::Mesh::Create(std::move(data), asset.name);
        mesh->Release();
        return mesh;
    };
    for (engine::MeshData& level : model.levels) {
        asset.levels.push_back(share(level));
    }
    if (model.shadow.GetTriangleCount() > 0) {
        asset.shadow = share(model.shadow);
    }
    if (model.farShadow.GetTriangleCount() > 0) {
        asset.farShadow = share(model.farShadow);
    }
    asset.shadowLevels = model.shadowLevels;
    return asset;
}

ModelAsset ModelAsset::Make(std::string name, engine::MeshData mesh, float seenFrom) {
    // Such a mesh hasn't been through Mason::Finish, so its surfaces are laid here.
    LaySurfaces(mesh);
    Model model;
    model.levels.push_back(std::move(mesh));
    return Make(std::move(name), std::move(model), GetTownMaterial(), {seenFrom});
}

engine::SceneObject& ModelAsset::Place(engine::SceneObject& parent, Vector3 position, engine::Quaternion rotation,
                                       float scale, engine::Color tint) const {
    engine::SceneObject& object = PlaceWithoutColliders(parent, position, rotation, scale, tint);
    for (const ColliderBox& box : boxes) {
        // The boxes are handed over unscaled; `scale` is set on the object alone.
        object.AddComponent<engine::BoxCollider>().SetBox(box.center, box.size);
    }
    return object;
}

engine::SceneObject& ModelAsset::PlaceWithoutColliders(engine::SceneObject& parent, Vector3 position,
                                                       engine::Quaternion rotation, float scale,
                                                       engine::Color tint) const {
    engine::SceneObject& object = parent.AddChild(name);
    object.SetLayer(static_cast<int>(foundation::Layer::Environment));
    object.SetLocalPose(position, rotation);
    object.SetLocalScale(Vector3::One() * scale);

    // The diagonal of the bounds. LodGroup gets the same value below, since the transition heights
    // are worked out from it.
    const float size = bounds.GetSize().Length();
    const auto addRenderer = [&](const std::shared_ptr<engine::Mesh>& mesh, engine::ShadowCasting shadowCasting) {
        auto& renderer = object.AddComponent<engine::MeshRenderer>();
        renderer.SetMesh(mesh, mesh == farShadow ? GetShadowMaterial() : material);
        renderer.tint = tint;
        renderer.shadowCasting = shadowCasting;
        return engine::Ref<engine::MeshRenderer>(&renderer);
    };
    const engine::Ref<engine::MeshRenderer> shadowCaster =
        shadow ? addRenderer(shadow, engine::ShadowCasting::ShadowsOnly) : nullptr;
    const engine::Ref<engine::MeshRenderer> farCaster =
        farShadow ? addRenderer(farShadow, engine::ShadowCasting::ShadowsOnly) : nullptr;
    std::vector<engine::LodLevel> lodLevels;
    // Goes by distances, not meshes: if there are more distances, the last mesh serves for the
    // rest.
    for (std::size_t i = 0; i < distances.size(); ++i) {
        const bool isFar = i >= shadowLevels; // there the level itself is the simpler one
        const bool castsOwnShadow = castsShadow && (isFar || (!shadow && !farShadow));
        engine::LodLevel level;
        // A group of size 10 that ends at 50 m gets 5 / (50 * 0.577), about 0.17. Distance 0 would
        // divide by zero, so it gives height 0 directly.
        level.transitionHeight = distances[i] > 0.0f ? GetLodHeight(size, distances[i]) : 0.0f;
        level.renderers.push_back(addRenderer(levels[std::min(i, levels.size() - 1)],
                                              castsOwnShadow ? engine::ShadowCasting::On : engine::ShadowCasting::Off));
        const auto& caster = shadowCaster && (i == 0 || !farCaster) ? shadowCaster : farCaster;
        if (caster && !isFar) {
            level.renderers.push_back(caster);
        }
        lodLevels.push_back(std::move(level));
    }
    auto& group = object.AddComponent<engine::LodGroup>();
    group.localCenter = bounds.center;
    group.size = size;
    group.dissolve = dissolve;
    group.isGroundCover = distances.back() == 0.0f;
    group.SetLevels(std::move(lodLevels));
    return object;
}

} // namespace world
