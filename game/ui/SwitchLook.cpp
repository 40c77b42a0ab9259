#include "game/ui/SwitchLook.h"

#include "engine/core/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasPainter.h"
#include "game/ui/Theme.h"

namespace ui {

using namespace engine;

COMPONENT_CODE(SwitchLook)

namespace {

constexpr float seconds = 0.14f; // from one side to the other
constexpr float margin = 7.0f;   // around the knob

float GetGoal(const Component& look) { return look.GetComponent<Toggle>()->IsOn() ? 1.0f : 0.0f; }

} // namespace

void SwitchLook::WhenStarted() {
    _share = GetGoal(*this);
    NoticeChanged();
}

void SwitchLook::EachFrame() {
    const float goal = GetGoal(*this);
    if (_share != goal) {
        _share = MoveTowards(_share, goal, Time::GetUnscaledDelta() / seconds);
        NoticeChanged();
    }
}

void SwitchLook::Paint(CanvasPainter& painter, Color color) const {
    const Rect rect = GetRect();
    const float height = rect.GetSize().y;
    const float share = SmoothStep(0.0f, 1.0f, _share);
    const Color track = Lerp(colors::track, colors::leaf, share);
    painter.AddBox(rect,
                   {.top = Shade(track, 0.9f),
                    .bottom = track,
                    .radius = height / 2,
                    .border = 2.0f,
                    .borderTop = Shade(track, 0.82f),
                    .borderBottom = track},
                   color);

    const float size = height - 2 * margin;
    const Vector2 corner = rect.min + Vector2{margin + (rect.GetSize().x - height) * share, margin};
    painter.AddBox({corner, corner + Vector2{size, size}},
                   {.bottom = colors::shadedPaper, .radius = size / 2, .shadowSize = 8.0f, .shadowOffset = {0, -3}},
                   color);
}

} // namespace ui
