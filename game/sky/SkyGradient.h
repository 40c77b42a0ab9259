#pragma once
// SkyGradient: the sky as its shader draws it, from four colours: see GetSkyColor in content/shaders/include/sky.glsl.

#include "game/sky/SkyProfile.h"

namespace sky {

struct SkyGradient {
    engine::Color zenith;
    engine::Color middle;
    engine::Color horizon; // away from the sun
    engine::Color sunward;

    // The one that comes nearest to all twelve bands of the profile, each at its height.
    static SkyGradient For(const SkyProfile& profile, float key);
};

} // namespace sky
