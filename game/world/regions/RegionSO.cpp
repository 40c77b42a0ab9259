/*
 * Answers questions about regions, states and cities from maps that InitializeCache fills from the
 * regions list at the first lookup after loading. The maps point into that list, so changing it
 * later without resetting _cacheInitialized leaves old answers or dangling pointers. New lookups
 * that read the maps have to call InitializeCache first; TryGetRegion searches the list itself and
 * needs no cache.
 */
#include "game/world/regions/RegionSO.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace world {

DATA_ASSET_CODE(RegionSO)

RegionSO& RegionSO::Get() { return *engine::Resources::Load<RegionSO>("World/Regions"); }

// Looks a value up; a missing one is the type's empty value.
template <class Value>
static bool TryFind(const std::map<int, Value>& map, int key, Value& value) {
    const auto place = map.find(key);
    value = place == map.end() ? Value{} : place->second;
    return place != map.end();
}

// A city or state listed twice belongs where it is listed last.
void RegionSO::InitializeCache() {
    if (_cacheInitialized) {
        return;
    }
    // WhenLoaded only resets the flag, so after another load the maps still hold pointers to the
    // former records until they are cleared here.
    _stateIds.clear();
    _cityToStateCache.clear();
    _stateIdToStateCache.clear();
    _stateToRegionCache.clear();
    _cityToRegionCache.clear();
    _regionCitiesCache.clear();
    _regionStatesCache.clear();
    for (const Region& region : regions) {
        std::vector<int> cities;
        std::vector<const State*> states;
        for (const State& state : region._state) {
            // Has to be asked before the map gets the id below; otherwise no id would ever enter
            // _stateIds. A state listed twice keeps its first position there, while the map holds
            // its last record.
            if (!_stateIdToStateCache.contains(state.stateID)) {
                _stateIds.push_back(state.stateID);
            }
            states.push_back(&state);
            _stateIdToStateCache[state.stateID] = &state;
            _stateToRegionCache[state.stateID] = region.regionType;
            for (const int city : state.cityID) {
                _cityToStateCache[city] = &state;
                _cityToRegionCache[city] = region.regionType;
                // Not filtered: a city listed under two states of the region appears twice in the
                // region's list.
                cities.push_back(city);
            }
        }
        // Assigned, not appended: of a region type listed twice only the last record's cities and
        // states remain.
        _regionCitiesCache[region.regionType] = std::move(cities);
        _regionStatesCache[region.regionType] = std::move(states);
    }
    _cacheInitialized = true;
}

const State* RegionSO::FindState(int stateID) {
    InitializeCache();
    const State* state = nullptr;
    TryFind(_stateIdToStateCache, stateID, state);
    return state;
}

bool RegionSO::TryGetState(int cityID, const State*& state) {
    InitializeCache();
    return TryFind(_cityToStateCache, cityID, state);
}

// Finds the first record of that type, and sets region to null when there is none.
bool RegionSO::TryGetRegion(int regionType, const Region*& region) {
    const auto place = std::ranges::find(regions, regionType, &Region::regionType);
    region = place == regions.end() ? nullptr : &*place;
    return region != nullptr;
}

bool RegionSO::TryGetRegionOfState(int stateID, int& regionType) {
    InitializeCache();
    return TryFind(_stateToRegionCache, stateID, regionType);
}

bool RegionSO::TryGetRegionOfCity(int cityID, int& regionType) {
    InitializeCache();
    return TryFind(_cityToRegionCache, cityID, regionType);
}

bool RegionSO::TryGetCitiesOfTheRegion(int regionType, std::vector<int>& cityIDs) {
    InitializeCache();
    return TryFind(_regionCitiesCache, regionType, cityIDs);
}

bool RegionSO::TryGetStatesOfTheRegion(int regionType, std::vector<const State*>& states) {
    InitializeCache();
    return TryFind(_regionStatesCache, regionType, states);
}

bool RegionSO::IsCityDataPresent(int cityID) {
    const State* state = nullptr;
    return TryGetState(cityID, state);
}

bool RegionSO::IsCityOftheState(int cityID, int stateID) {
    const State* state = nullptr;
    return TryGetState(cityID, state) && state->stateID == stateID;
}

// Compares state ids, not records. A city that isn't listed shares a state with no city, not even
// with itself.
bool RegionSO::AreCitiesUnderSameState(int cityID, int otherCityID) {
    const State* state = nullptr;
    return TryGetState(cityID, state) && IsCityOftheState(otherCityID, state->stateID);
}

bool RegionSO::DoesStateContainMoreThanTwoCity(int stateID) { return GetCitiesOfTheStates(stateID).size() > 2; }

std::vector<int> RegionSO::GetCitiesOfTheStates(int stateID) {
    const State* state = FindState(stateID);
    return state ? state->cityID : std::vector<int>{};
}

std::vector<const State*> RegionSO::GetAllStates() {
    InitializeCache();
    std::vector<const State*> states;
    for (const int id : _stateIds) {
        // Each id in _stateIds was put into the map in the same pass, so the brackets find it and
        // add no null entry.
        states.push_back(_stateIdToStateCache[id]);
    }
    return states;
}

// Climbs one level at a time from the last area found. City 7 in state 3 of region 2 gives city 7,
// state 3, region 2; a state starts at the second step. A city without a state stays alone, as the
// last area is then no state, and so does a region or Default.
std::vector<AreaTypeData> RegionSO::GetAreas(const AreaTypeData& area) {
    std::vector<AreaTypeData> areas{area};
    const State* state = nullptr;
    if (area.areaType == AreaType::City && TryGetState(area.value, state)) {
        areas.push_back({AreaType::State, state->stateID});
    }
    int region = 0;
    if (areas.back().areaType == AreaType::State && TryGetRegionOfState(areas.back().value, region)) {
        areas.push_back({AreaType::Region, region});
    }
    return areas;
}

std::vector<AreaTypeData> RegionSO::GetAllAreasBelow(const AreaTypeData& area) {
    std::vector<AreaTypeData> areas{area};
    if (area.areaType == AreaType::State) {
        for (const int city : GetCitiesOfTheStates(area.value)) {
            areas.push_back({AreaType::City, city});
        }
    }
    return areas;
}

} // namespace world
