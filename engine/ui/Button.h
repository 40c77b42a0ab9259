#pragma once
// Button: raises an event when it is tapped. Toggle: is on or off, and changes when it is tapped.

#include "engine/ui/Selectable.h"

namespace engine {

class Button : public Selectable {
    COMPONENT(Button, Selectable)

public:
    Event<> OnClicked;
    // From code: all listeners run, if it can be used.
    void Click();

    FIELDS(OnClicked)

private:
    void WhenPointerClicked(PointerEvent& event);
};

class Toggle : public Selectable {
    COMPONENT(Toggle, Selectable)

public:
    bool IsOn() const { return _isOn; }
    void SetOn(bool on); // raises the event when it changes
    void SetOnSilently(bool on);
    Ref<Graphic> mark; // shown while on
    Event<bool> OnChanged;

    FIELDS(_isOn, mark, OnChanged)

private:
    void WhenEnabled() override;
    void WhenPointerClicked(PointerEvent& event);

    bool _isOn = false;
};

} // namespace engine
