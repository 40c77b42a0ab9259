/*
 * Makes the arrows that point at things for somebody on foot. RegisterArrowMarkers ties each path
 * to a builder that gives an arrow its mesh and its bobbing, and HangArrow later makes a copy of
 * such a template in the scene, so registration has to come first.
 */
#include "game/facilities/foot/ArrowMarkers.h"

#include "engine/assets/Resources.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/ui/Theme.h"
#include "game/ui/motions/Motions.h"
#include "game/world/builders/Surfaces.h"

using namespace engine;

namespace facilities {

// Its point is where it hangs.
static std::shared_ptr<Mesh> MakeArrow(Color color) {
    constexpr float head = 0.3f, length = 0.72f, width = 0.2f, shaft = 0.085f; // metres
    // Pairs of radius and height, turned round the upright axis: from the tip at 0 out to 0.2 at a
    // height of 0.3, in to the shaft's 0.085, and up to 0.72.
    const Vector2 profile[] = {{0, 0}, {width, head}, {shaft, head}, {shaft, length}, {0, length}};
    MeshData mesh;
    mesh.AddLathe({}, profile, 20, world::Coat(world::Surface::Metal, color));
    world::LaySurfaces(mesh);
    return Mesh::Create(std::move(mesh), "Arrow");
}

static void Build(SceneObject& arrow, Color color) {
    MeshRenderer& renderer = arrow.AddComponent<MeshRenderer>();
    renderer.SetMesh(MakeArrow(color), world::GetTownMaterial());
    renderer.shadowCasting = ShadowCasting::Off;
    ui::SineMovement& bob = arrow.AddComponent<ui::SineMovement>();
    bob.amplitude = 0.14f;
    bob.frequency = 3.2f;
}

void RegisterArrowMarkers() {
    constexpr Color pink = Color::FromHex(0xFF4FA0);
    Resources::RegisterTemplate(pinkArrow, [pink](SceneObject& arrow) { Build(arrow, pink); });
    Resources::RegisterTemplate(busArrow, [](SceneObject& arrow) { Build(arrow, ui::colors::sun); });
}

Ref<SceneObject> HangArrow(const char* path, Ref<SceneObject> point, SceneObject& spot) {
    const Ref<SceneObject> arrow = Resources::LoadTemplate(path);
    if (!arrow) {
        return nullptr;
    }
    SceneObject& hung = Instantiate(*arrow, point ? &*point : &spot);
    hung.SetLocalPosition(point ? Vector3() : Vector3{-2.0f, 3.0f, 0.0f});
    // Only after the arrow has been placed, as the bobbing starts from this position.
    hung.GetComponent<ui::SineMovement>()->InitializeStartPosition();
    return &hung;
}

} // namespace facilities
