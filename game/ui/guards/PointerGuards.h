#pragma once
// Small components that watch or hold back the player's fingers on the object that they are on.

#include "engine/ui/Dropdown.h"

namespace ui {

// Keeps a dropdown closed while a condition holds. Add it before the dropdown: the first component decides.
class DropdownBlocker : public engine::Component {
    COMPONENT(DropdownBlocker, Component)

public:
    bool shouldAllowOpen = false;
    engine::Event<> onBlocked;
    FIELDS(shouldAllowOpen, onBlocked)

private:
    void WhenPointerClicked(engine::PointerEvent& event);
};

// Whether a part of the screen is being dragged.
class DraggableUIArea : public engine::Component {
    COMPONENT(DraggableUIArea, Component)

public:
    bool IsDragging() const { return _isDragging; }

private:
    void WhenDragged(engine::PointerEvent&) { _isDragging = true; }
    void WhenDragEnded(engine::PointerEvent&) { _isDragging = false; }

    bool _isDragging = false;
};

// Whether a button is held down.
class PointerDownButton : public engine::Component {
    COMPONENT(PointerDownButton, Component)

public:
    bool IsPointerDown() const { return _isPointerDown; }

private:
    void WhenPointerDown(engine::PointerEvent&) { _isPointerDown = true; }
    void WhenPointerUp(engine::PointerEvent&) { _isPointerDown = false; }

    bool _isPointerDown = false;
};

} // namespace ui
