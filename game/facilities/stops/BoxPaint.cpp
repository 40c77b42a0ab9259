#include "game/facilities/stops/BoxPaint.h"

#include "game/foundation/Layers.h"

using namespace engine;

namespace facilities {

static std::shared_ptr<Mesh> BuildFrame(Vector2 size) {
    constexpr float line = 0.22f; // metres
    constexpr float aboveRoad = 0.07f;
    const Vector2 half = size * 0.5f;
    MeshData frame;
    const auto add = [&frame](float left, float back, float right, float front) {
        frame.AddQuad({left, aboveRoad, back}, {left, aboveRoad, front}, {right, aboveRoad, front},
                      {right, aboveRoad, back});
    };
    add(-half.x, -half.y, -half.x + line, half.y);
    add(half.x - line, -half.y, half.x, half.y);
    add(-half.x + line, -half.y, half.x - line, -half.y + line);
    add(-half.x + line, half.y - line, half.x - line, half.y);
    return Mesh::Create(std::move(frame), "Stop Point");
}

MeshRenderer& AddBoxPaint(SceneObject& place, Vector2 size) {
    const std::shared_ptr<Material> paint = Material::Create("guide", "Stop Point");
    paint->renderQueue = RenderQueue::transparent;
    paint->castsShadow = false;
    SceneObject& decal = place.AddChild("Frame");
    decal.SetLayer(static_cast<int>(foundation::Layer::Marker));
    auto& renderer = decal.AddComponent<MeshRenderer>();
    renderer.SetMesh(BuildFrame(size), paint);
    renderer.shadowCasting = ShadowCasting::Off;
    return renderer;
}

} // namespace facilities
