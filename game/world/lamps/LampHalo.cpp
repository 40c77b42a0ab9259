#include "game/world/lamps/LampHalo.h"

namespace world {

using engine::Material;
using engine::Mesh;

static std::shared_ptr<Mesh> MakeQuad() {
    engine::MeshData mesh; // its shader puts the corners where the camera is
    mesh.AddQuad({-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0});
    return Mesh::Create(std::move(mesh), "Lamp Halo");
}

static std::shared_ptr<Material> MakeMaterial() {
    std::shared_ptr<Material> material = Material::Create("lamphalo", "Lamp Halo");
    material->renderQueue = engine::RenderQueue::transparent + 10;
    material->isTwoSided = true;
    material->castsShadow = false;
    return material;
}

engine::MeshRenderer& AddLampHalo(engine::SceneObject& lamp) {
    static const std::shared_ptr<Mesh> quad = MakeQuad();
    static const std::shared_ptr<Material> shine = MakeMaterial();
    auto& halo = lamp.AddComponent<engine::MeshRenderer>();
    halo.SetMesh(quad, shine);
    halo.shadowCasting = engine::ShadowCasting::Off;
    return halo;
}

} // namespace world
