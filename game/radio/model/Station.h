#pragma once
// Station: somebody who sends music all day, by his address. Track: a file of the player's own music.

#include "engine/core/Fields.h"

#include <string>

namespace radio {

struct Station {
    std::string Id = {}; // 32 hexadecimal digits
    std::string Name = {};
    std::string Url = {};
    bool Favorite = false;
    bool IsPlaylist = false; // the address is that of a list of addresses
    RECORD(Station, Id, Name, Url, Favorite, IsPlaylist)
};

// The game's own station. It needs no network, and always plays.
inline constexpr const char* ownStationUrl = "marigold:fm";

struct Track {
    std::string Id = {}; // its path
    std::string Uri = {};
    std::string Title = {};
    std::string Artist = {};
    bool Favorite = false;
    RECORD(Track, Id, Uri, Title, Artist, Favorite)
};

} // namespace radio
