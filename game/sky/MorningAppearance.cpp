/*
 * Weighs the hour of the day with two smooth humps, one in the morning and one in the evening, and
 * tints light and fog or raises ambient light by that weight. Nothing is kept between calls.
 */
#include "game/sky/MorningAppearance.h"

#include "engine/maths/Maths.h"

#include <algorithm>

namespace sky {

using engine::Clamp01;
using engine::Color;
using engine::SmoothStep;

float MorningAppearance::Weight(float hour) const {
    // Full from 6:00 to 6:30, the gap between the rise and the fall; at 7:45 the fall is half done
    // and gives 0.5.
    return enabled ? SmoothStep(0, 1, hour - 5.0f) * (1.0f - SmoothStep(0, 1, (hour - 6.5f) / 2.5f)) : 0.0f;
}

float MorningAppearance::EveningWeight(float hour) const {
    return enabled ? SmoothStep(0, 1, (hour - 15.5f) / 1.5f) * (1.0f - SmoothStep(0, 1, hour - 18.5f)) : 0.0f;
}

static Color Tint(Color color, Color tint, float share) {
    // Black stays black, since the tint is scaled by the brightest channel.
    const float brightest = std::max({color.r, color.g, color.b});
    return Lerp(color, tint * brightest, share).WithAlpha(color.a);
}

Color MorningAppearance::AdjustLight(Color color, float hour) const {
    return Tint(color, lightColor, Weight(hour) * Clamp01(lightBlend));
}

float MorningAppearance::GetFogShare(float hour) const { return Weight(hour) * Clamp01(fogBlend); }

Color MorningAppearance::TintFog(Color horizon) const { return Tint(horizon, fogColor, 1.0f); }

float MorningAppearance::AmbientMultiplier(float hour) const {
    return 1.0f + Weight(hour) * std::max(ambientLift, 0.0f) + EveningWeight(hour) * std::max(eveningAmbientLift, 0.0f);
}

} // namespace sky
