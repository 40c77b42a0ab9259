#include "game/world/streaming/RouteAvaialablityTracker.h"

#include "engine/core/Log.h"

#include <algorithm>

namespace world {

using engine::Log;

COMPONENT_CODE(RouteAvaialablityTracker)

void RouteAvaialablityTracker::Initialize(std::vector<TerrainGenData> fullRoutes, int destinationIndex) {
    _fullRoute = std::move(fullRoutes);
    _destinationIndex = destinationIndex;
    _loadedRoutes.clear();
}

int RouteAvaialablityTracker::FindIndex(std::string_view generatedTerrainID) const {
    const auto tile = std::ranges::find(_fullRoute, generatedTerrainID, &TerrainGenData::generatedTerrainID);
    return tile == _fullRoute.end() ? -1 : static_cast<int>(tile - _fullRoute.begin());
}

void RouteAvaialablityTracker::RegisterRouteAsLoaded(std::string_view generatedTerrainID) {
    if (const int index = FindIndex(generatedTerrainID); index >= 0) {
        _loadedRoutes.push_back(index);
    }
}

void RouteAvaialablityTracker::UnregisterRouteAsLoaded(std::string_view generatedTerrainID) {
    std::erase(_loadedRoutes, FindIndex(generatedTerrainID));
}

int RouteAvaialablityTracker::GetLastLoadedIndex() const {
    const auto last = std::ranges::max_element(_loadedRoutes);
    return last == _loadedRoutes.end() ? -1 : *last;
}

DestinationStatus RouteAvaialablityTracker::TryGetPossibleDestinationTerrainItem(const TerrainGenData*& dest) const {
    const int last = GetLastLoadedIndex();
    dest = last < 0 ? nullptr : &_fullRoute[static_cast<std::size_t>(last)];
    if (!dest) {
        Log::Warning("[RouteGenTerrainLoader/TryGetPossibleDestinationTerrainItem]: Possible path count is zero!");
        return DestinationStatus::None;
    }
    if (_destinationIndex < 0 || _destinationIndex >= static_cast<int>(_fullRoute.size())) {
        Log::Error("[RouteAvailabilityTracker/TryGetPossibleDestinationTerrainItem]: Destination index is not set!");
        return DestinationStatus::None;
    }
    if (last == _destinationIndex) {
        return DestinationStatus::RealDestination;
    }
    return dest->hasRestStop ? DestinationStatus::RestStop : DestinationStatus::IntermediaryDestinations;
}

float RouteAvaialablityTracker::GetRemainingTerrainLength() const {
    const int count = static_cast<int>(_fullRoute.size());
    float length = 0.0f;
    for (int index = GetLastLoadedIndex() + 1; index < count; ++index) {
        const bool isEnd = index == 0 || index == count - 1;
        length += AVERAGE_LENGTH_SCALED_TO_REAL_DISTANCE * (isEnd ? 0.5f : 1.0f);
    }
    return length;
}

// --- Tiles of the route ---

const TerrainGenData* RouteAvaialablityTracker::TryGetTerrainGenData(std::string_view generatedTerrainID) const {
    const int index = FindIndex(generatedTerrainID);
    if (index < 0) {
        Log::Error("[RouteGenTerrainLoader/TryGetTerrainItem]:Terrain Item is not present for generatedTerrainID " +
                   std::string(generatedTerrainID));
        return nullptr;
    }
    return &_fullRoute[static_cast<std::size_t>(index)];
}

const TerrainGenData* RouteAvaialablityTracker::TryGetTerrainGenDataByTerrainID(std::string_view terrainID) const {
    if (terrainID.empty()) {
        return nullptr;
    }
    const auto tile = std::ranges::find(_fullRoute, terrainID, &TerrainGenData::terrainID);
    if (tile == _fullRoute.end()) {
        Log::Error("[RouteGenTerrainLoader/TryGetTerrainItem]:Terrain Item is not present for terrainID  " +
                   std::string(terrainID));
        return nullptr;
    }
    return &*tile;
}

} // namespace world
