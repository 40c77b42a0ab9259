#include "game/vehicle/sounds/AudioManager.h"

#include "engine/audio/AudioMixer.h"

using engine::AudioMixer;

namespace vehicle {

COMPONENT_CODE(AudioManager)

static constexpr const char* exterior = "Exterior";
static constexpr const char* cabin = "Cabin";
static constexpr const char* endScreen = "End Screen";

void AudioManager::RegisterMixes() {
    AudioMixer::AddPreset(exterior, {});
    // The engine is behind the passengers, the road outside the panes.
    AudioMixer::AddPreset(cabin, {{"Master/Vehicle/Engine", 0.75f, 0.55f}, {"Master/World", 0.6f, 0.45f}});
    AudioMixer::AddPreset(endScreen, {{"Master/Vehicle", 0.15f, 0.4f}, {"Master/World", 0.3f, 0.4f}});
    AudioMixer::AddParameter(UiVolumeParam, "Master/UI");
}

void AudioManager::WhenCreated() {
    AudioMixer::UsePreset(exterior);
    AudioMixer::SetParameter(UiVolumeParam, _gameUiVolumeDb);
}

void AudioManager::WhenDestroyed() {
    AudioMixer::UsePreset(exterior);
    AudioMixer::ClearParameter(UiVolumeParam);
}

void AudioManager::SetCabinView(bool inCabin) {
    if (!_endScreenActive) {
        AudioMixer::UsePreset(inCabin ? cabin : exterior, _viewTransitionSeconds);
    }
}

void AudioManager::EnterEndScreen() {
    _endScreenActive = true;
    AudioMixer::UsePreset(endScreen, 0.01f);
}

} // namespace vehicle
