#include "game/facilities/stops/BoxPaint.h"

#include "game/foundation/Layers.h"

using namespace engine;

namespace facilities {

static void AddFrame(MeshData& mesh, Vector2 size, float line, Color color, int submesh) {
    constexpr float height = 0.07f; // metres above the road
    const Vector2 half = size * 0.5f;
    const auto add = [&](float left, float back, float right, float front) {
        mesh.AddQuad({left, height, back}, {left, height, front}, {right, height, front}, {right, height, back}, color,
                     submesh);
    };
    add(-half.x, -half.y, -half.x + line, half.y);
    add(half.x - line, -half.y, half.x, half.y);
    add(-half.x + line, -half.y, half.x - line, -half.y + line);
    add(-half.x + line, half.y - line, half.x - line, half.y);
}

static std::shared_ptr<Material> CreatePaint(const char* shader) {
    std::shared_ptr<Material> paint = Material::Create(shader, "Stop Point");
    paint->renderQueue = RenderQueue::transparent;
    paint->castsShadow = false;
    return paint;
}

MeshRenderer& AddBoxPaint(SceneObject& place, Vector2 size) {
    constexpr float line = 0.22f, edge = 0.1f; // metres
    MeshData frame;
    frame.submeshes.resize(2);
    AddFrame(frame, size, line, Color::White(), 0);
    AddFrame(frame, size + Vector2{edge, edge} * 2.0f, line + 2.0f * edge, Color::Black(), 1); // on white roofs
    AddFrame(frame, size, line, Color::White(), 1);
    SceneObject& decal = place.AddChild("Frame");
    decal.SetLayer(static_cast<int>(foundation::Layer::Marker));
    auto& renderer = decal.AddComponent<MeshRenderer>();
    renderer.mesh = Mesh::Create(std::move(frame), "Stop Point");
    renderer.materials = {CreatePaint("guide"), CreatePaint("guidethrough")};
    renderer.shadowCasting = ShadowCasting::Off;
    return renderer;
}

static bool doBoxesShowThrough = true;

void LetBoxesShowThrough(bool doThey) { doBoxesShowThrough = doThey; }

void ShowThroughBus(MeshRenderer& paint, bool isShown) { paint.userValue = isShown && doBoxesShowThrough ? 1 : 0; }

} // namespace facilities
