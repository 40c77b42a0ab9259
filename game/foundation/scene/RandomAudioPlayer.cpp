#include "game/foundation/scene/RandomAudioPlayer.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/foundation/helpers/ExtensionMethods.h"

namespace foundation {

COMPONENT_CODE(RandomAudioPlayer)

void RandomAudioPlayer::EachFrame() {
    _untilNext -= engine::Time::GetDelta();
    if (_untilNext > 0.0f) {
        return;
    }
    DrawInterval();
    if (!audioClips.empty()) {
        GetComponent<engine::AudioSource>()->PlayOneShot(ExtensionMethods::GetRandomElement(audioClips));
    }
}

void RandomAudioPlayer::DrawInterval() { _untilNext = engine::Random::Shared().Range(minInterval, maxInterval); }

} // namespace foundation
