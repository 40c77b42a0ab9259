#pragma once
// Ease: how a change speeds up and slows down on its way from 0 to 1.

#include "engine/core/Enum.h"

namespace engine {

GAME_ENUM(Ease, int, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
          InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc,
          InOutCirc, InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce)

// What is meant where none is named.
inline constexpr Ease defaultEase = Ease::OutQuad;

float Evaluate(Ease ease, float share);

} // namespace engine
