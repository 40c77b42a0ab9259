#pragma once
// MediaLibrary: the player's own music. He names the folder himself; nothing else on his machine is looked at.

#include "game/radio/model/Station.h"

#include <vector>

namespace radio {

class MediaLibrary {
public:
    static constexpr std::size_t mostTracks = 2000;
    static constexpr int deepest = 4; // folders within folders

    static std::string GetFolder(); // empty when there is none
    // Throws std::invalid_argument with one sentence when it is none.
    static void SetFolder(const std::string& folder);
    static bool HasPermission() { return !GetFolder().empty(); }

    // By name. May take a moment: on any thread.
    static std::vector<Track> Scan(const std::string& folder);
};

} // namespace radio
