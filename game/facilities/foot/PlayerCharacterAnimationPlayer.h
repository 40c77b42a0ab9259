#pragma once
// PlayerCharacterAnimationPlayer: a player who stands about for a minute looks at his phone, or waves to somebody.

#include "engine/scene/Component.h"

#include <vector>

namespace facilities {

class PlayerCharacterAnimationPlayer : public engine::Component {
    COMPONENT(PlayerCharacterAnimationPlayer, Component)

public:
    std::vector<int> idleAnimations; // switches of his animator
    int shortestWait = 60;           // seconds
    int longestWait = 80;
    FIELDS(idleAnimations, shortestWait, longestWait)

    bool IsPlayingIdle() const { return _playing != 0; }

private:
    void WhenCreated();
    void WhenEnabled() { StopIdle(); }
    void EachFrame();
    void PlayIdle();
    void StopIdle();

    float _currentTime = 0.0f;
    float _nextIdleTime = 0.0f;
    float _endTime = 0.0f;
    int _playing = 0;
};

} // namespace facilities
