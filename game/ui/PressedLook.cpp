#include "game/ui/PressedLook.h"

#include "engine/core/Time.h"
#include "game/ui/Theme.h"

#include <utility>

namespace ui {

using namespace engine;

COMPONENT_CODE(PressedLook)

namespace {

constexpr float seconds = 0.07f; // to sink all the way

Color Pale(Color color) {
    const float gray = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
    return Lerp(Lerp(color, {gray, gray, gray, color.a}, 0.85f), colors::track.WithAlpha(color.a), 0.5f);
}

} // namespace

void PressedLook::WhenEnabled() { Show(0.0f); }

void PressedLook::EachFrame() {
    const Button& button = *GetComponent<Button>();
    if (button.IsSwitchedOn() == _usableStyle.has_value()) {
        ShowUsable(button.IsSwitchedOn());
    }
    const float goal = button.IsPressed() ? 1.0f : 0.0f;
    if (_pressed != goal) {
        Show(MoveTowards(_pressed, goal, Time::GetUnscaledDelta() / seconds));
    }
}

void PressedLook::ShowUsable(bool isUsable) {
    Image& image = *GetComponent<Image>();
    if (isUsable) {
        image.box = *std::exchange(_usableStyle, std::nullopt);
    } else {
        _usableStyle = image.box;
        for (Color* color : {&image.box.top, &image.box.bottom, &image.box.borderTop, &image.box.borderBottom,
                             &image.box.depthColor}) {
            *color = Pale(*color);
        }
    }
    Show(_pressed);
}

void PressedLook::Show(float pressed) {
    _pressed = pressed;
    Image& image = *GetComponent<Image>();
    image.box.pressed = pressed;
    image.NoticeChanged();
    Vector4& padding = GetComponent<LinearLayout>()->padding;
    padding.y = image.box.depth * (1.0f - pressed);
    padding.w = image.box.depth * pressed;
}

} // namespace ui
