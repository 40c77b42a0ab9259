#pragma once
// RoadLookout: how somebody who crosses a road keeps clear of those who drive there. A few times a second he sees where
// they will be in the next moments, and goes on, waits, hurries or steps back: the first of these with which nobody
// hits him.

#include "engine/maths/Vector.h"

namespace traffic {

class IMover;

class RoadLookout {
public:
    // What he does in place of what he wants.
    engine::Vector3 Choose(const IMover& mover, engine::Vector3 wanted, float deltaTime);
    bool IsWaiting() const { return _pace <= 0; }

private:
    float _pace = 1.0f;     // share of the wanted speed; below 0 goes back
    float _nextLook = 0.0f; // seconds
};

} // namespace traffic
