/*
 * Runs a clock that brings on a short idle once the player has stood still long enough, and ends
 * it when he moves or its time is up. StopIdle both ends an idle and draws the next wait, so
 * enabling, walking and finishing all start the wait afresh.
 */
#include "game/facilities/foot/PlayerCharacterAnimationPlayer.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/facilities/foot/PlayerCharacterController.h"
#include "game/facilities/foot/ThirdPersonController.h"
#include "game/people/figures/Figures.h"

using namespace engine;
namespace animations = people::animations;

namespace facilities {

COMPONENT_CODE(PlayerCharacterAnimationPlayer)

void PlayerCharacterAnimationPlayer::WhenCreated() {
    if (idleAnimations.empty()) {
        idleAnimations = {animations::readPhone, animations::talkOnMobile, animations::waveHand};
    }
}

void PlayerCharacterAnimationPlayer::EachFrame() {
    constexpr float standing = 0.1f; // m/s
    _currentTime += Time::GetDelta();
    const bool isMoving = GetComponent<ThirdPersonController>()->GetVelocity().Length() > standing;
    // While he walks this holds in each frame, which keeps pushing the next idle ahead: if he
    // stops at 100 seconds and 65 is drawn, it starts at 165 and ends at 172.
    if (isMoving || (IsPlayingIdle() && _currentTime >= _endTime)) {
        StopIdle();
    } else if (!IsPlayingIdle() && _currentTime >= _nextIdleTime) {
        PlayIdle();
    }
}

void PlayerCharacterAnimationPlayer::PlayIdle() {
    constexpr float seconds = 7.0f;
    people::GPUAnimator& animator = *GetComponent<PlayerCharacterController>()->animatorController;
    _playing =
        idleAnimations[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(idleAnimations.size())))];
    _endTime = _currentTime + seconds;
    animator.SetBool(animations::custom, true);
    animator.SetBool(_playing, true);
}

void PlayerCharacterAnimationPlayer::StopIdle() {
    if (IsPlayingIdle()) {
        people::GPUAnimator& animator = *GetComponent<PlayerCharacterController>()->animatorController;
        animator.SetBool(_playing, false);
        animator.SetBool(animations::custom, false);
        // 0 stands for none, so it can't be a switch in the list.
        _playing = 0;
    }
    _nextIdleTime = _currentTime + static_cast<float>(Random::Shared().Range(shortestWait, longestWait));
}

} // namespace facilities
