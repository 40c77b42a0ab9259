/*
 * Tints a control's graphic by two things it tracks: how many fingers hold it down, and whether it
 * can be used. Pointer events change the first, while the late frame asks for the second again
 * only after the groups' switch count has moved. Both meet in UpdateTint, where disabled wins over
 * pressed.
 */
#include "engine/ui/Selectable.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"

namespace engine {

COMPONENT_CODE(Selectable)

bool Selectable::IsInteractable() const { return _isInteractable && GroupState::At(GetObject()).interactable; }

void Selectable::SetInteractable(bool interactable) {
    _isInteractable = interactable;
    // Comes after the assignment, because IsInteractable reads the new switch.
    _isUsable = IsInteractable();
    UpdateTint();
}

void Selectable::WhenPointerDown(PointerEvent& /*event*/) {
    ++_fingers;
    UpdateTint();
}

void Selectable::WhenPointerUp(PointerEvent& /*event*/) {
    // Stays at 0 when a finger is lifted after WhenDisabled has already cleared the count.
    _fingers = std::max(_fingers - 1, 0);
    UpdateTint();
}

void Selectable::WhenEnabled() { SetInteractable(_isInteractable); }

void Selectable::WhenDisabled() { _fingers = 0; }

void Selectable::EachLateFrame() {
    // Going through all groups above is too much for every control of every hidden screen in every frame.
    if (_switchCount != CanvasGroup::GetSwitchCount()) {
        _switchCount = CanvasGroup::GetSwitchCount();
        _isUsable = IsInteractable();
    }
    UpdateTint();
}

void Selectable::UpdateTint() {
    if (!targetGraphic) {
        targetGraphic = GetComponent<Graphic>();
    }
    if (Graphic* graphic = targetGraphic.Get()) {
        const Color tint = !_isUsable ? disabledColor : IsPressed() ? pressedColor : normalColor;
        if (graphic->GetTint() != tint) {
            graphic->SetTint(tint);
        }
    }
}

} // namespace engine
