/*
 * Turns taps that nobody has used yet into events: a button raises its own, a toggle flips, shows
 * or hides its mark and then tells its listeners.
 */
#include "engine/ui/Button.h"

#include "engine/ui/EventSystem.h"

namespace engine {

COMPONENT_CODE(Button)
COMPONENT_CODE(Toggle)

void Button::Click() {
    if (IsActiveAndEnabled() && IsInteractable()) {
        OnClicked.Raise();
    }
}

void Button::WhenPointerClicked(PointerEvent& event) {
    if (!event.isUsed) {
        Click();
    }
}

void Toggle::SetOn(bool on) {
    if (on != _isOn) {
        // Before the event, so that listeners who ask IsOn get the new value.
        SetOnSilently(on);
        OnChanged.Raise(on);
    }
}

void Toggle::SetOnSilently(bool on) {
    _isOn = on;
    if (mark) {
        mark->SetEnabled(on);
    }
}

void Toggle::WhenEnabled() {
    Selectable::WhenEnabled();
    // Brings the mark in line with the stored state without raising an event.
    SetOnSilently(_isOn);
}

void Toggle::WhenPointerClicked(PointerEvent& event) {
    if (!event.isUsed && IsInteractable()) {
        SetOn(!_isOn);
    }
}

} // namespace engine
