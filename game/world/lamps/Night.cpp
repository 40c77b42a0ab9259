#include "game/world/lamps/Night.h"

#include "engine/maths/Maths.h"
#include "engine/render/SceneLighting.h"
#include "engine/render/ShaderValues.h"

#include <algorithm>

namespace world {

float GetNight(float hour) {
    const float evening = engine::SmoothStep(0, 1, (hour - 17.9f) / 0.7f);
    const float morning = engine::SmoothStep(0, 1, (6.3f - hour) / 0.7f);
    return std::max(evening, morning);
}

void ShowHour(float hour) {
    engine::SceneLighting::Get() = engine::SceneLighting::ForHour(hour);
    engine::ShaderGlobals::Get().SetFloat("_Night", GetNight(hour));
}

} // namespace world
