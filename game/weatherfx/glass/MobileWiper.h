#pragma once
// MobileWiper: where a blade is on a pane, and where it was a moment ago. Places are metres from the pane's lowest left
// corner.

#include "engine/maths/Vector.h"

namespace weatherfx {

struct MobileWiper {
    engine::Vector2 origin; // the hinge
    engine::Vector2 start;  // the end of the blade near it,
    engine::Vector2 end;    // and its tip
    engine::Vector2 prevStart;
    engine::Vector2 prevEnd;

    // Directions from the hinge, and distances.
    engine::Vector2 GetStartVec() const { return (start - origin).Normalized(); }
    engine::Vector2 GetEndVec() const { return (end - origin).Normalized(); }
    engine::Vector2 GetPrevStartVec() const { return (prevStart - origin).Normalized(); }
    engine::Vector2 GetPrevEndVec() const { return (prevEnd - origin).Normalized(); }
    float GetInnerReach() const { return Distance(start, origin); }
    float GetOuterReach() const { return Distance(end, origin); }
};

constexpr float Cross(engine::Vector2 a, engine::Vector2 b) { return a.x * b.y - a.y * b.x; }

} // namespace weatherfx
