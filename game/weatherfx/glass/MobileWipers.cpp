#include "game/weatherfx/glass/MobileWipers.h"

#include "engine/core/Log.h"
#include "engine/maths/Maths.h"
#include "game/weatherfx/glass/MobileWindshieldRain.h"

#include <algorithm>

using engine::Vector2;

namespace weatherfx {

COMPONENT_CODE(MobileWipers)

void MobileWipers::WhenStarted() {
    const auto isComplete = [](const MobileWiperObject& wiper) {
        return wiper.originPos && wiper.startPos && wiper.endPos;
    };
    if (!rainScript) {
        engine::Log::Error("Wipers require a rain script and windshield plane.");
    } else if (!std::ranges::all_of(wipers, isComplete)) {
        engine::Log::Error("Wiper transforms are incomplete.");
    } else {
        _isInitialized = true;
        ResetTargets();
        return;
    }
    SetEnabled(false);
}

void MobileWipers::ResetTargets() {
    _mask.Reset(rainScript->m_Resolution, rainScript->settings.plane);
    _wipersData.clear();
    _before.clear();
    for (const MobileWiperObject& wiper : wipers) {
        _wipersData.push_back(Sample(wiper));
        _before.emplace_back(static_cast<std::size_t>(delay), Ends{_wipersData.back().start, _wipersData.back().end});
    }
    _forceNextUpdate = true;
}

MobileWiper MobileWipers::Sample(const MobileWiperObject& wiper) const {
    const auto find = [this](const engine::Ref<engine::SceneObject>& point) {
        return rainScript->WorldPosToWindshieldPos(point->GetPosition());
    };
    const Vector2 start = find(wiper.startPos), end = find(wiper.endPos);
    return {.origin = find(wiper.originPos), .start = start, .end = end, .prevStart = start, .prevEnd = end};
}

bool MobileWipers::PrepareWipers(float deltaTime) {
    const float threshold = m_IdleMovementThreshold * m_IdleMovementThreshold;
    const auto hasMoved = [threshold](Vector2 a, Vector2 b) { return (a - b).SquareLength() > threshold; };
    bool isChanged = _forceNextUpdate;
    for (std::size_t i = 0; i < wipers.size(); ++i) {
        const MobileWiper old = _wipersData[i];
        MobileWiper& now = _wipersData[i] = Sample(wipers[i]);
        _before[i].push_back({now.start, now.end});
        now.prevStart = _before[i].front().start;
        now.prevEnd = _before[i].front().end;
        _before[i].pop_front();
        isChanged |= hasMoved(now.start, old.start) || hasMoved(now.end, old.end) ||
                     hasMoved(now.prevStart, old.prevStart) || hasMoved(now.prevEnd, old.prevEnd);
    }
    if (isChanged) {
        _mask.Update(_wipersData, engine::Clamp01(1.0f - wipingDisappearingRate * deltaTime));
        _forceNextUpdate = false;
    }
    return isChanged;
}

} // namespace weatherfx
