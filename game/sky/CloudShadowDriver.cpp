#include "game/sky/CloudShadowDriver.h"

#include "engine/maths/Maths.h"
#include "engine/render/SceneLighting.h"

namespace sky {

using engine::Clamp01;
using engine::SmoothStep;

void CloudShadowDriver::Tick(float cover, float sunHeight, engine::Vector2 drift,
                             engine::SceneLighting& lighting) const {
    constexpr float least = 0.02f;  // of cover, and of the sun's height
    constexpr float repeats = 5.0f; // of the pattern, before the drift begins anew
    cover = Clamp01(cover);
    const float isClosed = SmoothStep(0, 1, (cover - 0.8f) / 0.15f);
    const bool hasShade = isEnabled && sunHeight > least && cover > least && isClosed < 1.0f;
    const float depth = hasShade ? strength * Clamp01(4.0f * sunHeight + 0.2f) * (1.0f - isClosed) : 0.0f;
    const float firstShade = engine::Lerp(0.72f, 0.38f, cover); // of the noise that makes them
    lighting.cloudShade = {depth, firstShade, -repeats * drift.x, -repeats * drift.y};
}

} // namespace sky
