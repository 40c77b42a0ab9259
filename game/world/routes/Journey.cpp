#include "game/world/routes/Journey.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace world {

static constexpr float step = 5.0f; // metres

// Metres of road to the halt before this one, or to where the road begins.
static float GetGap(const Journey::Halt& halt, float road, const std::vector<Journey::Halt>& halts) {
    float before = road;
    for (const Journey::Halt& other : halts) {
        before = other.left > halt.left ? std::min(before, other.left) : before;
    }
    return before - halt.left;
}

// How much of a metre there stands for more than itself: 0 at the halt, 1 where that doesn't matter.
static float GetStretch(const Journey::Halt& halt, float roadLeft) {
    constexpr float boxes = 0.25f, setsOut = 40.0f; // behind it others halt, and then it gets going
    const float before = roadLeft - halt.left;
    return before > 0.0f ? InverseLerp(halt.inSight, halt.slowing, before)
                         : Clamp01((-before - boxes * halt.inSight) / setsOut);
}

void Journey::SetRoad(float metres, std::vector<Halt> halts) {
    constexpr float shareOfGap = 0.7f; // or the kilometres would race over what is left of it
    constexpr float shortest = 150.0f; // metres
    halts.emplace_back();              // the road's end
    for (Halt& halt : halts) {
        halt.slowing = Clamp(shareOfGap * GetGap(halt, metres, halts), shortest, halt.slowing);
    }
    _road = metres;
    _stretched.assign(1, 0.0f);
    for (float left = 0.5f * step; left + 0.5f * step <= metres; left += step) {
        float stretch = 1.0f;
        for (const Halt& halt : halts) {
            stretch = std::min(stretch, GetStretch(halt, left));
        }
        _stretched.push_back(_stretched.back() + step * stretch);
    }
}

float Journey::GetStretched(float roadLeft) const {
    const float steps = Clamp(roadLeft / step, 0.0f, static_cast<float>(_stretched.size() - 1));
    const auto before = static_cast<std::size_t>(steps);
    const std::size_t next = std::min(before + 1, _stretched.size() - 1);
    return Lerp(_stretched[before], _stretched[next], steps - std::floor(steps));
}

float Journey::GetLeft(float roadLeft) const {
    const float more = std::max(length - _road, 0.0f); // for which the stretched ones stand
    return _stretched.back() > 0.0f ? roadLeft + more * GetStretched(roadLeft) / _stretched.back() : roadLeft;
}

} // namespace world
