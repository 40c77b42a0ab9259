#include "game/sky/Night.h"

#include "engine/maths/Maths.h"

#include <algorithm>

namespace sky {

float GetNight(float hour) {
    const float evening = engine::SmoothStep(0, 1, (hour - 17.9f) / 0.7f);
    const float morning = engine::SmoothStep(0, 1, (6.3f - hour) / 0.7f);
    return std::max(evening, morning);
}

} // namespace sky
