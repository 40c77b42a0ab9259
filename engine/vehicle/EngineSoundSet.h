#pragma once
// EngineSoundSet: an engine of several loops, each recorded or drawn at one speed: with the foot off the pedal, and
// under full throttle. Whatever the engine does lies between four of them. All keep step, so that it sounds like one
// engine.

#include "engine/audio/AudioSource.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace engine {

struct EngineLoop {
    Ref<AudioClip> clip; // a whole number of cycles, which begins as the first cylinder fires
    float turnsPerMinute = 600.0f;
    Ref<AudioSource> source; // made when it is first heard
    RECORD(EngineLoop, clip, turnsPerMinute, source)
};

class EngineSoundSet : public Component {
    COMPONENT(EngineSoundSet, Component)

public:
    std::vector<EngineLoop> turning; // slowest first
    std::vector<EngineLoop> pulling; // at the same speeds
    EngineLoop worn;                 // whose cylinders don't pull alike any more, for all speeds
    Ref<AudioClip> charger;          // its whistle at full speed; none for an engine without one
    std::string group = "Master/Vehicle/Engine";
    float volume = 1.0f;
    float idleDecibels = -9.0f; // below full throttle at the highest speed
    float speedDecibels = 4.0f; // that the speed adds
    float chargerVolume = 0.06f;
    float fadeSeconds = 0.25f; // to another set

    // Whoever drives the vehicle says in each frame how it runs.
    float rpm = 0.0f;
    float load = 0.0f; // 0..1
    float wear = 0.0f; // 0..1, how rough it runs
    bool isHeard = false;

    FIELDS(turning, pulling, worn, charger, group, volume, idleDecibels, speedDecibels, chargerVolume, fadeSeconds, rpm,
           load, wear, isHeard)

private:
    void WhenDisabled();
    void EachFrame();
    void Play(EngineLoop& loop, float share, float gain);
    void FollowCharger(float gain);
    AudioSource& CreateSource(const std::string& name, Ref<AudioClip> clip);

    float _share = 0.0f;  // of the fade
    float _rpm = 0.0f;    // as it is heard: the flywheel is heavy
    float _load = 0.0f;   // as it is heard
    float _charge = 0.0f; // how fast the charger turns, 0..1
    double _cycles = 0.0; // that the engine has made
    Ref<AudioSource> _whistle;
};

} // namespace engine
