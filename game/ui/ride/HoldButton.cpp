#include "game/ui/ride/HoldButton.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/ride/ButtonKey.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(HoldButton)

void HoldButton::SetHoldEnabled(bool isEnabled) {
    _holdEnabled = isEnabled;
    if (!isEnabled) {
        CancelHold();
    }
}

void HoldButton::CancelHold() {
    if (std::exchange(_isConsumed, false)) {
        GetComponent<Button>()->SetInteractable(true);
    }
    _pressedAt = -1.0;
    SetProgress(0.0f);
}

void HoldButton::SetProgress(float share) {
    if (std::exchange(_progress, share) == share) {
        return;
    }
    if (ring) {
        ring->SetFillAmount(share);
    }
    OnHoldProgress.Raise(share);
}

void HoldButton::WhenPointerLeft(PointerEvent&) { _hasLeft = true; }

bool HoldButton::IsKeyHeld() const {
    return !Input::isTyping && (Input::IsKeyHeld(key) || (button && Input::IsHeld(*button)));
}

// The pad's button is also the way back, and then it is only that.
void HoldButton::FollowKeys() {
    const bool isPadPressed = button && Input::WasPressed(*button) && !ButtonKey::IsAwaited(Key::Escape);
    if ((isPadPressed || (Input::WasKeyPressed(key) && !Input::isTyping)) && IsWithinReach(*GetComponent<Button>())) {
        _isKeyDown = true;
    }
    if (_isKeyDown && !IsKeyHeld()) {
        _isKeyDown = false;
        GetComponent<Button>()->Click();
    }
}

void HoldButton::EachFrame() {
    FollowKeys();
    if (!_isKeyDown && !GetComponent<Button>()->IsPressed()) {
        _hasLeft = false;
        CancelHold();
        return;
    }
    if (!_holdEnabled || _hasLeft || _isConsumed || !GetComponent<Button>()->IsInteractable()) {
        SetProgress(0.0f);
        return;
    }
    _pressedAt = _pressedAt < 0.0 ? Time::GetUnscaledNow() : _pressedAt;
    constexpr float tap = 0.4f; // seconds in which nobody sees a ring
    const auto held = static_cast<float>(Time::GetUnscaledNow() - _pressedAt);
    SetProgress(held < tap ? 0.0f : Clamp01(held / std::max(holdSeconds, 0.01f)));
    if (_progress == 1.0f) {
        _isConsumed = true; // lifting the finger is no tap any more
        GetComponent<Button>()->SetInteractable(false);
        SetProgress(0.0f);
        OnHeld.Raise();
    }
}

HoldButton& AddHold(Button& button, RideKey id) {
    HoldButton& hold = button.GetObject().AddComponent<HoldButton>();
    hold.key = GetPlan(id).key;
    hold.button = GetPlan(id).button;
    Image& ring = button.GetObject().AddChild("Hold").AddComponent<Image>();
    ring.GetObject().AddComponent<LayoutElement>().isIgnored = true;
    ring.GetComponent<RectTransform>()->Stretch(-6, -6, -6, -6);
    ring.takesPointers = false;
    ring.box = {.radius = 30.0f, .ring = 6.0f};
    ring.kind = ImageKind::Filled;
    ring.fillMethod = FillMethod::Radial;
    ring.SetColor(colors::sun);
    ring.SetFillAmount(0.0f);
    hold.ring = &ring;
    return hold;
}

} // namespace ui
