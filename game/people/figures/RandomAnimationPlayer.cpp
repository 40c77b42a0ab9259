/*
 * Keeps one switch of the animator on at a time, picked at random from the list, and picks anew
 * when its time is up. EachFrame counts down and PlayAnimationAtIndex swaps the switches.
 */
#include "game/people/figures/RandomAnimationPlayer.h"

#include "engine/core/Time.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/people/figures/Figures.h"

namespace people {

COMPONENT_CODE(RandomAnimationPlayer)

void RandomAnimationPlayer::WhenStarted() {
    if (clipList.empty()) {
        foundation::GameDebug::LogWarning("No Animation component or clips found.");
        SetEnabled(false);
        return;
    }
    _random.Seed(static_cast<std::uint64_t>(GetInstanceId()));
    _animator = GetComponent<GPUAnimator>();
    _animator->SetBool(animations::custom, true);
}

void RandomAnimationPlayer::EachFrame() {
    _left -= engine::Time::GetDelta();
    // The time left starts at 0, so the first frame picks something at once.
    if (_animator && _left <= 0.0f) {
        PlayAnimationAtIndex(_random.Range(0, static_cast<int>(clipList.size())));
        _left = _random.Range(shortest, longest);
    }
}

void RandomAnimationPlayer::PlayAnimationAtIndex(int index) {
    // Picking the same thing again lets it run on for another period without a break.
    if (index == _currentIndex) {
        return;
    }
    if (_currentIndex >= 0) {
        _animator->SetBool(clipList[static_cast<std::size_t>(_currentIndex)], false);
    }
    _animator->SetBool(clipList[static_cast<std::size_t>(index)], true);
    _currentIndex = index;
}

} // namespace people
