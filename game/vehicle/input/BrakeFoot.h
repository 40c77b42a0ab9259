#pragma once
// BrakeFoot: how a foot brakes of which a key or a finger only says that it does. It is on the brake at once and brakes
// firmly, so that standing passengers keep their hold down to a red light; it goes down fully only if it stays there.

#include "engine/maths/Curve.h"

namespace vehicle {

// The pedal, 0..1, over the seconds that it is held.
inline engine::Curve MakeBrakeFoot() {
    constexpr float touch = 0.2f, firm = 0.6f;
    constexpr float isFirmAfter = 0.2f, isFullAfter = 3.3f;
    constexpr float quick = (firm - touch) / isFirmAfter, slow = (1.0f - firm) / (isFullAfter - isFirmAfter);
    return {{{0.0f, touch, quick, quick}, {isFirmAfter, firm, quick, slow}, {isFullAfter, 1.0f, slow, slow}}};
}

} // namespace vehicle
