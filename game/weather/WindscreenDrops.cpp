/*
 * Keeps, for 64 places along a wiper's way, how much rain has fallen since the blade passed, and
 * hands them to the glass material each frame. SetRain sets the strength and switches the
 * component on or off with it. Each frame adds the new rain everywhere, then sets to zero what the
 * blade swept.
 */
#include "game/weather/WindscreenDrops.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/dressing/Roof.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace weather {

COMPONENT_CODE(WindscreenDrops)

static constexpr float soaked = 20.0f; // seconds of a storm; no more drops find room

WindscreenDrops& WindscreenDrops::Attach(SceneObject& bus) {
    auto& drops = bus.AddComponent<WindscreenDrops>();
    drops._glass = bus.FindChild("Body/Windscreen")->GetComponent<MeshRenderer>()->materials.front();
    drops._wiper = bus.FindChild("Body/Wiper Left");
    drops._sinceWiped.fill(soaked);
    return drops;
}

void WindscreenDrops::SetRain(float amount) {
    _rain = amount;
    _glass->values.SetFloat("_RainOnGlass", amount > 0.0f ? soaked : 0.0f);
    SetEnabled(amount > 0.0f);
    if (amount <= 0.0f) {
        _sinceWiped.fill(0.0f);
    }
}

float WindscreenDrops::GetRainSinceWiped(float turn) const {
    // Rounds to the nearest place, as Wipe does: 0.5 gives 32.
    return _sinceWiped[static_cast<std::size_t>(Clamp01(turn) * (steps - 1) + 0.5f)];
}

void WindscreenDrops::EachLateFrame() {
    // Measured in seconds of a storm: 2 s of rain at 0.5 add 1. Below a roof nothing is added, but
    // the blade still wipes.
    const float fallen = world::Roof::IsAbove(_wiper->GetPosition()) ? 0.0f : _rain * Time::GetDelta();
    for (float& since : _sinceWiped) {
        since = std::min(since + fallen, soaked);
    }
    Wipe();
    // Four places go into each vector, so `steps` must stay a multiple of 4.
    std::vector<Vector4> values(steps / 4);
    for (std::size_t i = 0; i < values.size(); ++i) {
        values[i] = {_sinceWiped[4 * i], _sinceWiped[4 * i + 1], _sinceWiped[4 * i + 2], _sinceWiped[4 * i + 3]};
    }
    _glass->values.SetVectors("_RainSinceWiped", std::move(values));
}

// All that the blade went over since the last frame.
void WindscreenDrops::Wipe() {
    constexpr float upright = -12.0f, sweep = 90.0f; // degrees; glass.glsl has the same
    const Vector3 blade = _wiper->GetLocalRotation() * Vector3::Up();
    // From -12 to 78 degrees becomes 0 to 1: 33 degrees give 45 / 90 = 0.5.
    const float turn = Clamp01((std::atan2(blade.x, blade.y) * radiansToDegrees - upright) / sweep);
    // Both are references, one of them to _turn, which is why _turn may change only after the
    // fill.
    const auto [low, high] = std::minmax(turn, _turn);
    const auto getStep = [](float place) { return static_cast<std::ptrdiff_t>(place * (steps - 1) + 0.5f); };
    // The end of a fill is exclusive; the + 1 includes the last place, and wipes one place even
    // when the blade rests.
    std::fill(_sinceWiped.begin() + getStep(low), _sinceWiped.begin() + getStep(high) + 1, 0.0f);
    _turn = turn;
}

} // namespace weather
