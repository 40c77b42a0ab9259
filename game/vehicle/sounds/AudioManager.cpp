/*
 * Switches the mixer between three presets as the view changes and the ride ends. RegisterMixes
 * has to run before a component is created, because the other methods refer to the presets and the
 * volume parameter by name. The end screen wins over the view: once it is open, SetCabinView does
 * nothing.
 */
#include "game/vehicle/sounds/AudioManager.h"

#include "engine/audio/AudioMixer.h"
#include "game/vehicle/sounds/TruckAudioComponent.h"

using engine::AudioMixer;

namespace vehicle {

COMPONENT_CODE(AudioManager)

static constexpr const char* exterior = "Exterior";
static constexpr const char* cabin = "Cabin";
static constexpr const char* endScreen = "End Screen";

void AudioManager::RegisterMixes() {
    AudioMixer::AddPreset(exterior, {});
    // The engine has loops of its own for inside; all else is muffled by the panes.
    AudioMixer::AddPreset(cabin, {{"Master/Vehicle/Engine", 0.8f, 1.0f},
                                  {"Master/Vehicle/Road", 0.42f, 0.25f},
                                  {"Master/Vehicle/Other", 0.6f, 0.4f},
                                  {"Master/World", 0.5f, 0.3f}});
    AudioMixer::AddPreset(endScreen, {{"Master/Vehicle", 0.15f, 0.4f}, {"Master/World", 0.3f, 0.4f}});
    AudioMixer::AddParameter(UiVolumeParam, "Master/UI");
    AudioMixer::AddParameter(TruckAudioComponent::BrakeGainParameter, TruckAudioComponent::brakeGroup);
}

void AudioManager::WhenCreated() {
    AudioMixer::UsePreset(exterior);
    AudioMixer::SetParameter(UiVolumeParam, _gameUiVolumeDb);
}

void AudioManager::WhenDestroyed() {
    // The flag is static and outlives this component; left set, it would make the next ride begin
    // with the engine loops of the cab.
    _isInCabin = false;
    AudioMixer::UsePreset(exterior);
    AudioMixer::ClearParameter(UiVolumeParam);
}

void AudioManager::SetCabinView(bool inCabin) {
    if (!_endScreenActive) {
        _isInCabin = inCabin;
        AudioMixer::UsePreset(inCabin ? cabin : exterior, _viewTransitionSeconds);
    }
}

void AudioManager::EnterEndScreen() {
    _endScreenActive = true;
    // Nearly a hard cut, where a change of view takes _viewTransitionSeconds.
    AudioMixer::UsePreset(endScreen, 0.01f);
}

} // namespace vehicle
