#pragma once
// PuddleNoise: the noise from which puddles are made, 0..1. Once it is baked, for shaders, it repeats.

#include "engine/maths/Vector.h"

namespace weatherfx {

class PuddleNoise {
public:
    // As shaders see it now.
    PuddleNoise();

    float Get(engine::Vector2 place) const;
    // Two and three sizes of it together.
    float GetTwo(engine::Vector2 place) const;
    float GetThree(engine::Vector2 place) const;
    float GetRidges(engine::Vector2 place) const;
    float GetMarble(engine::Vector2 place, float bend) const;
    // From there to the nearest of many scattered points.
    static float GetCellDistance(engine::Vector2 place);

private:
    bool _repeats;
    float _period;
    engine::Vector2 _shift;
};

} // namespace weatherfx
