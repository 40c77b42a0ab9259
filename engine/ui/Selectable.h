#pragma once
// Selectable: what all controls have in common: it looks pressed while it is, and grey while it can't be used.

#include "engine/ui/Graphic.h"

namespace engine {

class Selectable : public Component {
    COMPONENT(Selectable, Component)

public:
    using RequiredComponents = ComponentList<RectTransform>;

    bool IsInteractable() const;                          // its own switch and that of all groups above
    bool IsSwitchedOn() const { return _isInteractable; } // only its own switch
    void SetInteractable(bool interactable);
    bool IsPressed() const { return _fingers > 0; }

    // Gets the tints below; when there is none, the graphic of its own object.
    Ref<Graphic> targetGraphic;
    Color normalColor = Color::White();
    Color pressedColor{0.78f, 0.78f, 0.78f, 1.0f};
    Color disabledColor{0.78f, 0.78f, 0.78f, 0.5f};

    FIELDS(targetGraphic, normalColor, pressedColor, disabledColor, _isInteractable)

protected:
    virtual void WhenPointerDown(PointerEvent& event);
    virtual void WhenPointerUp(PointerEvent& event);
    virtual void WhenEnabled();
    virtual void WhenDisabled();
    virtual void EachLateFrame();

private:
    void UpdateTint();

    bool _isInteractable = true;
    bool _isUsable = true;          // as last asked
    std::uint32_t _switchCount = 0; // of the groups, at that time
    int _fingers = 0;               // that hold it down
};

} // namespace engine
