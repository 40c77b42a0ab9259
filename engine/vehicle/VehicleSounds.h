#pragma once
// VehicleSounds: what is heard of a vehicle: engine, starter, horn, gears, crashes, and the beep of those in reverse. A
// kind without clips is silent.

#include "engine/audio/AudioSource.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace engine {

struct Contact;
class VehicleController;

struct VehicleSound {
    std::vector<Ref<AudioClip>> clips; // one of them is picked each time
    float baseVolume = 0.5f;
    bool isEnabled = true;
    Ref<AudioSource> source; // made when the kind is first heard

    RECORD(VehicleSound, clips, baseVolume, isEnabled, source)
};

struct EngineRunningSound : VehicleSound {
    float volumeRange = 0.35f; // added under full load
    float pitchRange = 1.3f;   // added at the rev limit
    float pitchOffset = 0.0f;
    float smoothing = 0.08f;     // seconds that it lags behind the engine
    float maxDistortion = 0.25f; // 0..1, how rough it sounds under full load

    RECORD(EngineRunningSound, clips, baseVolume, isEnabled, source, volumeRange, pitchRange, pitchOffset, smoothing,
           maxDistortion)
};

class VehicleSounds : public Component {
    COMPONENT(VehicleSounds, Component)

public:
    static constexpr bool isOnePerObject = true;

    float masterVolume = 1.0f;
    std::string engineGroup = "Master/Vehicle/Engine";
    std::string otherGroup = "Master/Vehicle/Other";

    EngineRunningSound engineRunning;
    VehicleSound engineStart;
    VehicleSound horn;
    VehicleSound reverseBeep;
    VehicleSound gearChange;
    VehicleSound crash;

    // A further sound that moves with the vehicle.
    AudioSource& CreateSource(std::string name, std::string group, bool loops);

    FIELDS(masterVolume, engineGroup, otherGroup, engineRunning, engineStart, horn, reverseBeep, gearChange, crash)

private:
    void WhenStarted();
    void WhenDisabled();
    void EachFrame();
    void WhenTouched(const Contact& contact);

    // None when the kind has nothing to play.
    Ref<AudioSource> Prepare(VehicleSound& sound, const char* name, bool loops);
    void PlayOnce(VehicleSound& sound, const char* name, float volume = 1.0f);
    void Hold(VehicleSound& sound, const char* name, bool isOn);
    void FollowEngine();
    void FollowRoughness(float load);

    Ref<VehicleController> _vehicle;
    bool _wasStarting = false;
    float _rpmShare = 0.0f; // 0 idle, 1 at the limiter
    float _load = 0.0f;

    // The engine's clip once more, overdriven, which is mixed in by the load.
    std::unique_ptr<AudioClip> _roughClip;
    Ref<AudioClip> _roughOf;
    Ref<AudioSource> _roughSource;
};

} // namespace engine
