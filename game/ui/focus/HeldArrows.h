#pragma once
// HeldArrows: arrows, the gamepad's cross and its left stick as steps through a menu: one at the first press, and again
// and again while they are held.

#include "engine/maths/Vector.h"

namespace ui {

class HeldArrows {
public:
    // Once a frame: up, down, left, right or none. What was held before a menu opened still drives the bus.
    engine::Vector2 TakeStep(bool isMenuOpen, bool isStickFree);

private:
    engine::Vector2 _held;
    bool _isForMenu = false;
    double _next = 0.0; // real time
};

} // namespace ui
