#pragma once
// EngineClips: how the engine of a bus sounds at four speeds, with the foot off the pedal and under full throttle,
// heard from outside and from inside. Drawing them takes most of a second: in the background.

#include "engine/audio/AudioClip.h"

#include <array>
#include <memory>
#include <string>

namespace vehicle {

struct EngineClips {
    static constexpr std::array<int, 4> speeds = {600, 950, 1450, 2200}; // turns a minute

    static constexpr int wornSpeed = 950;

    struct Loops {
        std::array<std::unique_ptr<engine::AudioClip>, speeds.size()> turning;
        std::array<std::unique_ptr<engine::AudioClip>, speeds.size()> pulling;
        std::unique_ptr<engine::AudioClip> worn; // at `wornSpeed`, of one that is due for repair
    };
    Loops outside;
    Loops inside;
    std::unique_ptr<engine::AudioClip> charger; // its whistle at full speed; none for an engine without one

    // "Plain Four", "Charged Six" or "Strong Six". One with more power than others of its kind is larger and deeper.
    static bool IsKnown(const std::string& kind);
    static int CountCylinders(const std::string& kind); // of a known one
    static std::shared_ptr<const EngineClips> Draw(const std::string& kind, float kilowatts);
};

} // namespace vehicle
