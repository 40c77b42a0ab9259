#include "engine/render/GroundMark.h"

namespace engine {

COMPONENT_CODE(GroundMark)

namespace {

const std::shared_ptr<Mesh>& GetPatch() {
    static const std::shared_ptr<Mesh> mesh = [] {
        constexpr float clearance = 0.02f; // metres above the ground
        MeshData data;
        data.AddQuad({-0.5f, clearance, -0.5f}, {-0.5f, clearance, 0.5f}, {0.5f, clearance, 0.5f},
                     {0.5f, clearance, -0.5f});
        return Mesh::Create(std::move(data), "Ground Mark");
    }();
    return mesh;
}

const std::shared_ptr<Material>& GetMaterial() {
    static const std::shared_ptr<Material> material = [] {
        std::shared_ptr<Material> made = Material::Create("mark", "Ground Mark");
        made->renderQueue = RenderQueue::transparent - 110; // below the shade of vehicles that stand on it
        made->castsShadow = false;
        return made;
    }();
    return material;
}

} // namespace

void GroundMark::WhenCreated() {
    const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>();
    renderer->SetMesh(GetPatch(), GetMaterial());
    renderer->shadowCasting = ShadowCasting::Off;
}

void GroundMark::SetLook(Color color, float glow) {
    const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>();
    renderer->tint = color;
    renderer->userValue = static_cast<std::uint32_t>(RoundToInt(Clamp01(glow) * 255.0f));
}

} // namespace engine
