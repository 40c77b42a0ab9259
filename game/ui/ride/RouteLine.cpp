#include "game/ui/ride/RouteLine.h"

#include "engine/ui/CanvasPainter.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(RouteLine)

namespace {

constexpr float height = 52.0f;
constexpr float end = 25.0f; // room for half a bus
constexpr float busSize = 50.0f;
constexpr float stopSize = 26.0f;
constexpr float nextStopSize = 34.0f;
constexpr float ringWidth = 7.0f;

Rect Around(Vector2 middle, float size) {
    const Vector2 half{size / 2, size / 2};
    return {middle - half, middle + half};
}

} // namespace

void RouteLine::SetShare(float share) {
    share = Clamp01(share);
    if (share != _share) {
        _share = share;
        NoticeChanged();
    }
}

void RouteLine::SetStops(std::vector<float> stops) {
    _stops = std::move(stops);
    NoticeChanged();
}

void RouteLine::Paint(CanvasPainter& painter, Color color) const {
    const Rect rect = GetRect();
    const float length = rect.GetSize().x - 2 * end;
    const auto at = [&](float share) { return Vector2{rect.min.x + end + length * share, rect.GetCenter().y}; };
    const auto addRail = [&](float from, float to, Color rail) {
        const Vector2 half{0, 5};
        painter.AddPlainBox({at(from) - half, at(to) + half}, {.radius = 5.0f}, rail * color, rail * color);
    };
    const auto addDisc = [&](Vector2 middle, float size, Color disc) {
        painter.AddPlainBox(Around(middle, size), {.radius = size / 2}, disc * color, disc * color);
    };
    addRail(_share, 1.0f, isOnGlass ? Lerp(colors::night, colors::softSnow, 0.45f) : colors::track);
    addRail(0.0f, _share, colors::leaf);

    bool isNext = true;
    for (const float stop : _stops) {
        if (stop <= _share) {
            addDisc(at(stop), stopSize, colors::leaf);
            continue;
        }
        const float size = isNext ? nextStopSize : stopSize;
        addDisc(at(stop), size, isNext ? colors::sun : isOnGlass ? colors::softSnow : colors::softInk);
        addDisc(at(stop), size - 2 * ringWidth, isOnGlass ? colors::night : colors::snow);
        isNext = false;
    }
    if (hasBus) {
        painter.AddBox(Around(at(_share), busSize),
                       {.top = Shade(colors::berry, 1.15f),
                        .bottom = colors::berry,
                        .radius = busSize / 2,
                        .border = 4.0f,
                        .shadowSize = 10.0f},
                       color);
        painter.AddSprite(Around(at(_share), busSize * 0.64f), *GetIcon(Icon::Bus), color);
    }
}

RouteLine& AddRouteLine(SceneObject& parent, float width, bool isOnGlass) {
    RouteLine& line = parent.AddChild("Route Line").AddComponent<RouteLine>();
    line.takesPointers = false;
    line.isOnGlass = isOnGlass;
    FixSize(line, {width, height});
    return line;
}

} // namespace ui
