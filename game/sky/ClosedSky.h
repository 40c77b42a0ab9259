#pragma once
// What a cover of clouds does to colours: they get greyer, and as bright as `brightness` says below a closed one.

#include "engine/maths/Color.h"

namespace sky {

inline engine::Color GetGreyer(engine::Color color, float brightness, float share) {
    const float grey = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
    return Lerp(color, Lerp(color, {grey, grey * 1.02f, grey * 1.05f}, 0.8f) * brightness, share);
}

} // namespace sky
