#include "game/ui/PressedLook.h"

#include "engine/core/Time.h"
#include "engine/ui/Image.h"

namespace ui {

using namespace engine;

COMPONENT_CODE(PressedLook)

namespace {

constexpr float seconds = 0.07f; // to sink all the way

} // namespace

void PressedLook::WhenEnabled() { Show(0.0f); }

void PressedLook::EachFrame() {
    const float goal = GetComponent<Button>()->IsPressed() ? 1.0f : 0.0f;
    if (_pressed != goal) {
        Show(MoveTowards(_pressed, goal, Time::GetUnscaledDelta() / seconds));
    }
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
