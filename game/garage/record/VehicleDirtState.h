#pragma once
// VehicleDirtState: how dirty a bus is. It is part of the bus's record, so that it stays between rides. Levels are
// shares.

#include "engine/core/Fields.h"

#include <cstdint>

namespace garage {

struct VehicleDirtState {
    static constexpr float ThresholdKm = 800.0f; // of dry road, until a clean bus can't get any dirtier
    static constexpr float IdleGainPerDay = 0.1f;
    static constexpr float MudguardLead = 1.5f; // low down it is dirty first

    float mudguard = 0.0f;
    float body = 0.0f;
    float glass = 0.0f;
    float wiper = 0.0f;       // how clear of that the wipers keep the windscreen
    bool rainResidue = false; // rain has washed some off since the last wash
    float visibility = 0.0f;  // of the whole bus; the others follow it
    std::int64_t idleDay = 0; // when it was last seen; 0 is never
    RECORD(VehicleDirtState, mudguard, body, glass, wiper, rainResidue, visibility, idleDay)

    static std::int64_t Today(); // on the player's calendar

    // Dust settles on a bus that stands. True when the record has changed.
    bool ProcessIdleDays(std::int64_t today);
    void AddDriving(float km);
    // Washes dust off, and throws mud against what is low down.
    void RunRain(float rain, float seconds); // 0..1
    void AddDrivingInRain(float km);
    void RunWipers(float seconds);
    void GatherOnWindscreen(float dirt); // while the wipers rest
    void SetVisibility(float share);
    void Wash(std::int64_t today);

    // What is there to be washed off: rain leaves the mud that it throws up.
    float GetShare() const;

    // What shaders read. Body: six bits each for mudguards, body, glass and wipers, the highest one for rain.
    std::uint32_t Pack() const;
    // Mudguards and body, and a bit that says it is a wheel.
    std::uint32_t PackWheels() const;

private:
    void SyncLayers();
};

} // namespace garage
