#pragma once
// AmbientBedPlayer: what is heard all around during a ride: birds at dawn, the hum of a city, crickets at night. Each
// bed goes over into the next one.
//
//   AmbientBedPlayer::Install(true);     // the ride begins in a city

#include "engine/assets/DataAsset.h"
#include "engine/audio/AudioSource.h"
#include "game/vehicle/BusEvents.h"

#include <array>

namespace vehicle {

// The data asset "Audio/AmbientBeds".
class AmbientBedSet : public engine::DataAsset {
    DATA_ASSET(AmbientBedSet, DataAsset)

public:
    struct Slot {
        std::string name;
        float startHour = 0.0f; // 0..24, until the next slot begins
        std::string city;       // beds of Ambience.h
        std::string highway;
        RECORD(Slot, name, startHour, city, highway)
    };

    std::string output = "Master/World"; // mixer group
    float volume = 1.0f;
    float changeFadeSeconds = 6.0f; // from one bed to another
    float loopFadeSeconds = 1.5f;   // from its end to its beginning
    std::vector<Slot> slots;
    FIELDS(output, volume, changeFadeSeconds, loopFadeSeconds, slots)

    // Empty when there is none.
    std::string GetBed(float hour, bool isInCity) const;
};

class AmbientBedPlayer : public engine::Component {
    COMPONENT(AmbientBedPlayer, Component)

public:
    static constexpr const char* SetPath = "Audio/AmbientBeds";
    static constexpr float RecheckSeconds = 1.0f;

    // One plays at a time; a second call only tells where the bus is.
    static void Install(bool startInCity);

    const std::string& GetBed() const { return _bed; } // the one that was chosen last

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void HandleAreaChanged(ZELAreaType area);
    void Choose(bool isForced);
    engine::Routine Draw(std::string bed);
    void CrossFade(float seconds);
    bool IsLoopEnding() const;

    static inline engine::Ref<AmbientBedPlayer> _instance;

    engine::Ref<AmbientBedSet> _set;
    std::array<engine::Ref<engine::AudioSource>, 2> _sources;
    std::array<std::shared_ptr<engine::AudioClip>, 2> _clips; // theirs
    std::string _bed;
    engine::RoutineRef _drawing;
    std::size_t _active = 0; // the source that fades in or plays
    float _fade = 1.0f;      // 1: nothing fades
    float _fadeSeconds = 1.0f;
    bool _city = false;
    float _recheck = 0.0f; // seconds until it chooses again
};

} // namespace vehicle
