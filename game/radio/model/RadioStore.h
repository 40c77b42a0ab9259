#pragma once
// RadioStore: the stations that the player has added, and his favourite tracks, in corvane_radio.json in the data
// folder. Each change is written at once.

#include "game/radio/model/Station.h"

#include <filesystem>
#include <vector>

namespace radio {

class RadioStore {
public:
    void Load(); // a file that can't be read is kept under another name
    void Save() const;

    const std::vector<Station>& GetStations() const { return _data.Stations; }
    Station* Find(const std::string& id); // null when there is none; save what you change
    void AddStation(Station station);
    void RemoveStation(const std::string& id);

    bool IsTrackFavorite(const std::string& trackId) const;
    void SetTrackFavorite(const std::string& trackId, bool favorite);

private:
    struct Data {
        std::vector<Station> Stations = {};
        std::vector<std::string> FavoriteTrackIds = {};
        RECORD(Data, Stations, FavoriteTrackIds)
    };

    static std::filesystem::path GetPath();
    void OfferSomething(); // the game's own station when there is no other

    Data _data;
};

} // namespace radio
