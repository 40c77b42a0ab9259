#include "game/world/builders/ContactShade.h"

#include "engine/render/MeshRenderer.h"

namespace world {

namespace {

constexpr float border = 0.7f;     // metres that the patch reaches beyond the vehicle
constexpr float clearance = 0.03f; // above the road

const std::shared_ptr<engine::Mesh>& GetPatch() {
    static const std::shared_ptr<engine::Mesh> mesh = [] {
        engine::MeshData data;
        data.AddQuad({-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f});
        return engine::Mesh::Create(std::move(data), "Contact Shade");
    }();
    return mesh;
}

const std::shared_ptr<engine::Material>& GetMaterial() {
    static const std::shared_ptr<engine::Material> material = [] {
        auto made = engine::Material::Create("shade", "Contact Shade");
        made->renderQueue = engine::RenderQueue::transparent - 100; // below all glass
        made->castsShadow = false;
        return made;
    }();
    return material;
}

} // namespace

void AddContactShade(engine::SceneObject& vehicle, engine::Vector2 size) {
    engine::SceneObject& patch = vehicle.AddChild("Shade");
    patch.SetLocalPosition({0, clearance, 0});
    patch.SetLocalScale({size.x + 2 * border, 1, size.y + 2 * border});
    auto& renderer = patch.AddComponent<engine::MeshRenderer>();
    renderer.SetMesh(GetPatch(), GetMaterial());
    renderer.shadowCasting = engine::ShadowCasting::Off;
    // Nobody sees it from far away.
    auto& group = patch.AddComponent<engine::LodGroup>();
    group.size = 1.0f;
    engine::LodLevel level;
    level.transitionHeight = 0.10f;
    level.renderers.push_back(engine::Ref<engine::MeshRenderer>(&renderer));
    group.SetLevels({level});
}

} // namespace world
