#pragma once
// CloudShadowDriver: lets clouds draw their shade over the land, as they drift. There is none at night, under a clear
// sky and below a closed cover.

#include "engine/maths/Vector.h"

namespace engine {
struct SceneLighting;
}

namespace sky {

class CloudShadowDriver {
public:
    bool isEnabled = true;
    float strength = 0.65f; // of the sun's light that a cloud takes away

    // `cover` is the share of the sky that they take; `drift` is how far they have come, as shares of the way after
    // which all repeats.
    void Tick(float cover, float sunHeight, engine::Vector2 drift, engine::SceneLighting& lighting) const;
};

} // namespace sky
