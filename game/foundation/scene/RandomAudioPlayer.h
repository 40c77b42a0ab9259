#pragma once
// RandomAudioPlayer: plays one of its clips now and then on the source beside it, as birds and dogs of a village.

#include "engine/audio/AudioSource.h"

#include <vector>

namespace foundation {

class RandomAudioPlayer : public engine::Component {
    COMPONENT(RandomAudioPlayer, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::AudioSource>;

    std::vector<engine::Ref<engine::AudioClip>> audioClips;
    float minInterval = 5.0f; // seconds
    float maxInterval = 10.0f;

    FIELDS(audioClips, minInterval, maxInterval)

private:
    void WhenStarted() { DrawInterval(); }
    void EachFrame();
    void DrawInterval();

    float _untilNext = 0.0f; // seconds
};

} // namespace foundation
