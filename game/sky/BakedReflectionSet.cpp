#include "game/sky/BakedReflectionSet.h"

#include "engine/maths/Maths.h"
#include "game/sky/QualityTier.h"

#include <algorithm>

namespace sky {

DATA_ASSET_CODE(BakedReflectionSet)

bool BakedReflectionSet::IsValid() const {
    return std::ranges::any_of(entries, [](const Entry& entry) { return entry.cubemap != nullptr; });
}

float BakedReflectionSet::CircularDistance(float a, float b) {
    const float distance = std::fabs(a - b);
    return distance > 0.5f ? 1.0f - distance : distance;
}

int BakedReflectionSet::FindNearestIndex(float solarTime) const {
    const auto nearest = std::ranges::min_element(
        entries, {}, [solarTime](const Entry& entry) { return CircularDistance(entry.solarTime, solarTime); });
    return nearest == entries.end() ? -1 : static_cast<int>(nearest - entries.begin());
}

std::shared_ptr<engine::Texture> BakedReflectionSet::GetNearest(float solarTime) const {
    const int index = FindNearestIndex(solarTime);
    return index < 0 ? nullptr : entries[static_cast<std::size_t>(index)].cubemap;
}

bool BakedReflectionSet::FindBracket(float solarTime, Bracket& bracket) const {
    bracket = {};
    if (entries.empty()) {
        return false;
    }
    const float time = engine::Repeat(solarTime, 1.0f);
    const auto next = std::ranges::find_if(entries, [time](const Entry& entry) { return entry.solarTime > time; });
    const bool wraps = next == entries.begin() || next == entries.end();
    const Entry& a = wraps ? entries.back() : *(next - 1);
    const Entry& b = wraps ? entries.front() : *next;
    const float from = a.solarTime - (next == entries.begin() ? 1.0f : 0.0f);
    const float to = b.solarTime + (next == entries.end() ? 1.0f : 0.0f);
    bracket.a = static_cast<int>(&a - entries.data());
    bracket.b = static_cast<int>(&b - entries.data());
    bracket.factor = to - from <= 1e-5f ? 0.0f : engine::Clamp01((time - from) / (to - from));
    return true;
}

void BakedReflectionSet::Validate() {
    cubeSize = QualityTier::ToNearestPowerOfTwo(engine::Clamp(cubeSize, 16, 512));
    intensity = engine::Clamp(intensity, 0.0f, 4.0f);
    for (Entry& entry : entries) {
        entry.solarTime = engine::Clamp01(entry.solarTime);
    }
    std::ranges::stable_sort(entries, {}, &Entry::solarTime);
}

} // namespace sky
