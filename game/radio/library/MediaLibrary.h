#pragma once
// MediaLibrary: the player's own music. He names the folder himself, and single songs by a file or a page; nothing else
// on his machine is looked at.

#include "game/radio/model/Station.h"

#include <vector>

namespace radio {

class MediaLibrary {
public:
    static constexpr std::size_t mostTracks = 2000;
    static constexpr int deepest = 4; // folders within folders
    static constexpr std::size_t longestTitle = 24;

    static std::string GetFolder(); // empty when there is none
    // Throws std::invalid_argument with one sentence when it is none.
    static void SetFolder(const std::string& folder);
    static bool HasPermission() { return !GetFolder().empty(); }

    // By name. May take a moment: on any thread.
    static std::vector<Track> Scan(const std::string& folder);

    // --- Songs that he has added, in that order ---

    static std::vector<Track> GetLinkedSongs();
    // Throws std::invalid_argument with one sentence for what is neither a page nor a file.
    static void AddSong(const std::string& title, const std::string& link);
    static void RemoveSong(const std::string& link);
};

} // namespace radio
