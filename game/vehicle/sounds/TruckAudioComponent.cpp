/*
 * Plays the brake sound of the player's bus in one of two modes, mutes the bus's audio group and
 * passes collisions on to another component. In the loop mode the brake events start and stop a
 * routine that sets volume and pitch frame by frame; in the one-shot mode the frame update watches
 * the pedal itself. Both modes share one audio source. The physics step keeps a smoothed
 * deceleration, which can make a one-shot louder after it has begun.
 */
#include "game/vehicle/sounds/TruckAudioComponent.h"

#include "engine/audio/AudioMixer.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "game/ui/ride/RideKeys.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/sounds/LayerBasedCollisionAndScrapeAudioSystem.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(TruckAudioComponent)

void TruckAudioComponent::WhenEnabled() {
    _vehicle = GetComponent<VehicleController>();
    _smoothedDecel = 0.0f;
    ApplyBrakeGain();
    if (_vehicle) {
        // Starts from the present speed, so that the first physics step doesn't take the gap to an
        // old value for braking.
        _prevSpeedMps = _vehicle->GetSpeed();
        _vehicle->brakes.OnActivated.Add(this, &TruckAudioComponent::StartBrakeSound);
        _vehicle->brakes.OnDeactivated.Add(this, &TruckAudioComponent::StopBrakeSound);
    }
}

void TruckAudioComponent::WhenDisabled() {
    if (_vehicle) {
        _vehicle->brakes.OnActivated.Remove(this, &TruckAudioComponent::StartBrakeSound);
        _vehicle->brakes.OnDeactivated.Remove(this, &TruckAudioComponent::StopBrakeSound);
    }
    StopBrakeSound();
    if (_isVehicleAudioMuted) {
        ToggleVehicleAudio(); // the next bus is heard
    }
}

// Turns the gain from a factor into decibels: 1.4 becomes about +2.9 dB. The floor of 0.0001 keeps
// the logarithm away from zero and ends at -80 dB.
void TruckAudioComponent::ApplyBrakeGain() const {
    if (!AudioMixer::SetParameter(BrakeGainParameter, 20.0f * std::log10(std::max(_brakeVolumeGain, 0.0001f)))) {
        Log::Warning("[BrakeAudio] The mixer has no 'brakeGain' parameter: route the brakes' source to their group.");
    }
}

void TruckAudioComponent::EachFrame() {
    if (ui::WasPressed(ui::RideKey::Mute) && !Input::isTyping) {
        ToggleVehicleAudio();
    }
    // FollowPedal, LetOneShotRise and what they call use the vehicle, the source and the first
    // clip without asking again, so all three are checked here.
    if (_vehicle && _brakeSoundMode == BrakeSoundMode::OneShot && _brakeAudioSource && !brakeAudioClips.empty()) {
        FollowPedal();
        LetOneShotRise();
    }
}

void TruckAudioComponent::ToggleVehicleAudio() {
    _isVehicleAudioMuted = !_isVehicleAudioMuted;
    AudioGroup::Get("Master/Vehicle").SetVolume(_isVehicleAudioMuted ? 0.0f : 1.0f);
}

// --- What it touches ---

void TruckAudioComponent::ConfigureSetup(SceneObject& controllers) {
    collisionAndScrapeAudioSystem = &GetOrCreateChild(controllers, "Collision Audio System")
                                         .GetOrAddComponent<LayerBasedCollisionAndScrapeAudioSystem>();
}

// The three collision handlers need the system to be set, by ConfigureSetup or as a saved field,
// before the first contact arrives.
void TruckAudioComponent::HandleOnCollisionEnter(const Contact& collision) {
    collisionAndScrapeAudioSystem->HandleOnCollisionEnter(collision);
}

void TruckAudioComponent::HandleOnCollisionStay(const Contact& collision) {
    collisionAndScrapeAudioSystem->HandleOnCollisionStay(collision);
}

void TruckAudioComponent::HandleOnCollisionExit(const Contact& collision) {
    collisionAndScrapeAudioSystem->HandleOnCollisionExit(collision);
}

// --- Brakes that press on ---

void TruckAudioComponent::StartBrakeSound() {
    constexpr float slow = 15.0f / 3.6f; // m/s
    if (_brakeSoundMode != BrakeSoundMode::ContinuousRamp) {
        return;
    }
    if (!_brakeAudioSource || brakeAudioClips.empty()) {
        Log::Error("[BrakeAudio] No brake clips assigned.");
        return;
    }
    // A single clip serves all speeds. The choice is made once, when the brakes come on, so a bus
    // that slows below 15 km/h keeps the clip it began with.
    _brakeAudioSource->clip = brakeAudioClips[_vehicle->GetSpeed() < slow || brakeAudioClips.size() == 1 ? 0 : 1];
    _brakeAudioSource->loops = true;
    _brakeAudioSource->volume = 0.0f;
    // A routine left from an earlier press would write to the same source, so it has to end before
    // the new one starts.
    StopRoutine(_brakeSoundRoutine);
    _brakeSoundRoutine = StartRoutine(RampBrakeSound());
}

// Runs when the brakes are let go and when the component is disabled. In the one-shot mode it does
// nothing, so a sound once started plays on after the pedal is released.
void TruckAudioComponent::StopBrakeSound() {
    if (_brakeSoundMode == BrakeSoundMode::ContinuousRamp && _brakeAudioSource) {
        StopRoutine(_brakeSoundRoutine);
        _brakeAudioSource->Stop();
        _brakeAudioSource->loops = false;
        _brakeAudioSource->volume = 0.0f;
    }
}

// A touch of the pedal isn't heard, and they fall silent just before the bus stands.
Routine TruckAudioComponent::RampBrakeSound() {
    constexpr double delay = 0.2;      // seconds
    constexpr float standstill = 1.0f; // m/s
    constexpr float topSpeed = 100.0f; // m/s, at which they would sing highest
    co_await Seconds(delay);
    // The time counts from the end of the delay, not from the press. By default the volume is 0.35
    // + 0.45 * 0.5 = 0.575 after 1.5 s, and at 20 m/s the pitch is 0.8 + 0.7 * 0.2 = 0.94.
    for (float time = 0.0f; _vehicle->input.GetBrake() > 0.0f && _vehicle->GetSpeed() >= standstill;
         time += Time::GetDelta()) {
        _brakeAudioSource->pitch = 0.8f + 0.7f * Clamp01(_vehicle->GetSpeed() / topSpeed);
        _brakeAudioSource->volume = Lerp(_minBrakeVolume, _maxBrakeVolume, Clamp01(time / _maxBrakeDelay));
        if (!_brakeAudioSource->IsPlaying()) {
            _brakeAudioSource->Play();
        }
        co_await NextFrame();
    }
    // Leaves the source as StopBrakeSound does. If the bus stands with the pedal still down, the
    // sound returns only when the brakes are activated anew.
    _brakeAudioSource->loops = false;
    _brakeAudioSource->Stop();
    _brakeAudioSource->volume = 0.0f;
}

// --- One sound for each press ---

void TruckAudioComponent::FollowPedal() {
    constexpr float pressed = 0.05f;
    const bool isBraking = _vehicle->input.GetBrake() > pressed;
    if (isBraking && !_wasBrakingOneShot && _vehicle->GetSpeed() * 3.6f >= _oneShotMinSpeedKmh &&
        Time::GetNow() - _lastOneShotTime >= _oneShotCooldown) {
        PlayOneShot();
    }
    // Noted even if no sound was played: a press that came too slow or too soon isn't made up for
    // while the pedal stays down.
    _wasBrakingOneShot = isBraking;
}

void TruckAudioComponent::PlayOneShot() {
    // Deceleration is left out here, as the smoothed value still comes from before the press. It
    // is cleared below for the same reason, so that only this braking can raise the sound.
    const float intensity = _scaleVolumeWithIntensity ? GetIntensity(false) : 0.0f;
    _oneShotBaseVolume = _scaleVolumeWithIntensity ? GetOneShotVolume(intensity) : _oneShotVolume;
    _smoothedDecel = 0.0f;
    _lastOneShotTime = Time::GetNow();
    _oneShotRiseUntilTime = Time::GetNow() + _intensityRiseWindow;
    _brakeAudioSource->clip = brakeAudioClips.front();
    _brakeAudioSource->loops = false;
    _brakeAudioSource->volume = _oneShotBaseVolume;
    _brakeAudioSource->pitch = 1.0f + intensity * _intensityPitchRange;
    _brakeAudioSource->Play();
}

void TruckAudioComponent::LetOneShotRise() {
    if (!_scaleVolumeWithIntensity || !_useDecelerationForIntensity || !_brakeAudioSource->IsPlaying() ||
        Time::GetNow() > _oneShotRiseUntilTime) {
        return;
    }
    const float intensity = GetIntensity(true);
    // The maximum lets the sound only rise: easing off the pedal within the window doesn't make it
    // quieter.
    _brakeAudioSource->volume = std::max({_brakeAudioSource->volume, _oneShotBaseVolume, GetOneShotVolume(intensity)});
    _brakeAudioSource->pitch = std::max(_brakeAudioSource->pitch, 1.0f + intensity * _intensityPitchRange);
}

float TruckAudioComponent::GetOneShotVolume(float intensity) const {
    // By default, 40 km/h gives intensity 0.5 and so a volume of 1.0 * 0.55.
    return _oneShotVolume * Lerp(_lightBrakeVolume, _harshBrakeVolume, intensity);
}

// The strongest cue wins; they aren't added up. By default a deceleration of 3.5 m/s² counts as
// 3.5 / 7 * 0.5 = 0.25, and even the harshest as no more than 0.5. A pedal at 0.6 counts as 0.4 /
// 0.8 = 0.5.
float TruckAudioComponent::GetIntensity(bool withDeceleration) const {
    float intensity = InverseLerp(_lightBrakeSpeedKmh, _harshBrakeSpeedKmh, _vehicle->GetSpeed() * 3.6f);
    if (withDeceleration && _useDecelerationForIntensity && _harshDeceleration > 0.0f) {
        intensity = std::max(intensity, Clamp01(_smoothedDecel / _harshDeceleration) * _decelerationInfluence);
    }
    if (_useBrakeInputForIntensity) {
        constexpr float light = 0.2f; // of the pedal
        intensity = std::max(intensity, InverseLerp(light, 1.0f, _vehicle->input.GetBrake()));
    }
    return Clamp01(intensity);
}

void TruckAudioComponent::EachPhysicsStep() {
    constexpr float hardest = 20.0f; // m/s²; more is a crash
    constexpr float follow = 10.0f;  // a second
    const float step = Time::physicsStep;
    if (!_vehicle) {
        return;
    }
    const float speed = _vehicle->GetSpeed();
    // Speeding up counts as zero, and the upper limit keeps a crash from passing for very hard
    // braking.
    const float deceleration = std::clamp((_prevSpeedMps - speed) / step, 0.0f, hardest);
    // The exponential makes the smoothing follow at the same rate whatever the length of the step;
    // at 0.02 s it closes about 18 % of the gap.
    _smoothedDecel += (deceleration - _smoothedDecel) * (1.0f - std::exp(-follow * step));
    _prevSpeedMps = speed;
}

} // namespace vehicle
