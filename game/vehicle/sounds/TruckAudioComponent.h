#pragma once
// TruckAudioComponent: what is heard of the player's bus beside its engine and the road: brakes, and what it touches.
// The key U mutes the whole bus.

#include "engine/audio/AudioSource.h"

#include <vector>

namespace engine {
struct Contact;
class VehicleController;
} // namespace engine

namespace vehicle {

class LayerBasedCollisionAndScrapeAudioSystem;

// A loop that presses on while one brakes, or one sound for each press of the pedal.
GAME_ENUM(BrakeSoundMode, int, ContinuousRamp, OneShot)

class TruckAudioComponent : public engine::Component {
    COMPONENT(TruckAudioComponent, Component)

public:
    static constexpr const char* BrakeGainParameter = "brakeGain"; // of the mixer
    static constexpr const char* brakeGroup = "Master/Vehicle/Road/Brakes";

    BrakeSoundMode _brakeSoundMode = BrakeSoundMode::ContinuousRamp;
    engine::Ref<engine::AudioSource> _brakeAudioSource;
    std::vector<engine::Ref<engine::AudioClip>> brakeAudioClips; // as a loop: below 15 km/h, from there on
    float _brakeVolumeGain = 1.4f;

    // The loop.
    float _maxBrakeDelay = 3.0f; // seconds until it is loudest
    float _minBrakeVolume = 0.35f;
    float _maxBrakeVolume = 0.8f;

    // One sound for each press.
    float _oneShotCooldown = 0.5f;    // seconds between two
    float _oneShotMinSpeedKmh = 3.0f; // silent below
    float _oneShotVolume = 1.0f;
    bool _scaleVolumeWithIntensity = true; // how hard one brakes, 0..1
    float _lightBrakeVolume = 0.25f;       // at 0
    float _harshBrakeVolume = 0.85f;       // at 1
    float _lightBrakeSpeedKmh = 20.0f;     // up to which it is 0
    float _harshBrakeSpeedKmh = 60.0f;     // from which on it is 1
    bool _useDecelerationForIntensity = false;
    float _harshDeceleration = 7.0f; // m/s² that count as 1
    float _decelerationInfluence = 0.5f;
    float _intensityRiseWindow = 0.7f; // seconds in which it may still get louder
    float _intensityPitchRange = 0.08f;
    bool _useBrakeInputForIntensity = false;

    FIELDS(_brakeSoundMode, _brakeAudioSource, brakeAudioClips, _brakeVolumeGain, _maxBrakeDelay, _minBrakeVolume,
           _maxBrakeVolume, _oneShotCooldown, _oneShotMinSpeedKmh, _oneShotVolume, _scaleVolumeWithIntensity,
           _lightBrakeVolume, _harshBrakeVolume, _lightBrakeSpeedKmh, _harshBrakeSpeedKmh, _useDecelerationForIntensity,
           _harshDeceleration, _decelerationInfluence, _intensityRiseWindow, _intensityPitchRange,
           _useBrakeInputForIntensity, collisionAndScrapeAudioSystem)

    // Finds or makes what is heard when the bus touches something, below `controllers`.
    void ConfigureSetup(engine::SceneObject& controllers);
    void HandleOnCollisionEnter(const engine::Contact& collision);
    void HandleOnCollisionStay(const engine::Contact& collision);
    void HandleOnCollisionExit(const engine::Contact& collision);

    void ToggleVehicleAudio();

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void EachPhysicsStep();
    void ApplyBrakeGain() const;

    void StartBrakeSound();
    void StopBrakeSound();
    engine::Routine RampBrakeSound();

    void FollowPedal();
    void PlayOneShot();
    void LetOneShotRise();
    float GetIntensity(bool withDeceleration) const;
    float GetOneShotVolume(float intensity) const;

    engine::Ref<LayerBasedCollisionAndScrapeAudioSystem> collisionAndScrapeAudioSystem;
    engine::Ref<engine::VehicleController> _vehicle;
    engine::RoutineRef _brakeSoundRoutine;
    bool _isVehicleAudioMuted = false;
    bool _wasBrakingOneShot = false;
    double _lastOneShotTime = -999.0;
    double _oneShotRiseUntilTime = 0.0;
    float _oneShotBaseVolume = 0.0f;
    float _prevSpeedMps = 0.0f;
    float _smoothedDecel = 0.0f; // m/s²
};

} // namespace vehicle
