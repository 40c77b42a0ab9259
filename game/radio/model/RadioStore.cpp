/*
 * Keeps the stations and the favorite tracks in memory and in one JSON file. Load comes first;
 * after that each change writes the whole file through Save. OfferSomething makes sure that
 * neither loading nor removing leaves the list of stations empty.
 */
#include "game/radio/model/RadioStore.h"

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"

#include <algorithm>

using engine::Files;
using engine::Json;
using engine::Log;

namespace radio {

// Fixed, so that a stored id of this station still finds it after it has been offered again.
static constexpr const char* ownStationId = "00000000000000000000000000000001";

std::filesystem::path RadioStore::GetPath() { return Files::GetDataFolder() / "corvane_radio.json"; }

void RadioStore::Load() {
    _data = {};
    const auto text = Files::Read(GetPath());
    Json json;
    std::string error;
    // A missing or empty file is no failure. One that can't be parsed is set aside, and the data
    // is reset, because reading may have filled a part of it.
    if (text && !text->empty() && (!Json::TryParse(*text, json, error) || !engine::FromJson(json, _data, error))) {
        Log::Warning("[Radio] store load failed, resetting: " + error);
        Files::SetAside(GetPath());
        _data = {};
    }
    OfferSomething();
}

// Changes only the memory; RemoveStation saves afterwards, Load doesn't.
void RadioStore::OfferSomething() {
    if (_data.Stations.empty()) {
        _data.Stations.push_back({.Id = ownStationId, .Name = "Marigold FM", .Url = ownStationUrl});
    }
}

// A failure is only logged, and the change stays in memory.
void RadioStore::Save() const {
    std::string error;
    if (!Files::WriteSafely(GetPath(), engine::ToJson(_data).Print(), error)) {
        Log::Error("[Radio] store save failed: " + error);
    }
}

// The pointer leads into the list itself, so don't keep it across AddStation or RemoveStation.
Station* RadioStore::Find(const std::string& id) {
    const auto found = std::ranges::find(_data.Stations, id, &Station::Id);
    return found == _data.Stations.end() ? nullptr : &*found;
}

void RadioStore::AddStation(Station station) {
    _data.Stations.push_back(std::move(station));
    Save();
}

void RadioStore::RemoveStation(const std::string& id) {
    std::erase_if(_data.Stations, [&](const Station& station) { return station.Id == id; });
    OfferSomething();
    Save();
}

bool RadioStore::IsTrackFavorite(const std::string& trackId) const {
    return std::ranges::find(_data.FavoriteTrackIds, trackId) != _data.FavoriteTrackIds.end();
}

void RadioStore::SetTrackFavorite(const std::string& trackId, bool favorite) {
    // Removed first, so that an id is in the list once at most; marking it again moves it to the
    // end.
    std::erase(_data.FavoriteTrackIds, trackId);
    if (favorite) {
        _data.FavoriteTrackIds.push_back(trackId);
    }
    Save();
}

} // namespace radio
