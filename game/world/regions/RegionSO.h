#pragma once
// RegionSO: which states a region of the country has, and which cities a state. Everything that is offered by place
// (jobs, offices, buildings, signs) asks here.
//
// Ids are plain numbers with the values of RegionType, StateID and CityID. Ids that aren't listed are no error: the
// Try functions answer false, the lists are empty.

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/world/regions/AreaTypeData.h"

#include <map>
#include <vector>

namespace world {

struct State {
    int stateID = 0;
    std::vector<int> cityID;
    RECORD(State, stateID, cityID)
};

struct Region {
    int regionType = 0;
    std::vector<State> _state;
    engine::Ref<engine::Sprite> regionSprite;
    int levelRequired = 0; // of the headquarters, before a company can begin here
    RECORD(Region, regionType, _state, regionSprite, levelRequired)
};

class RegionSO : public engine::DataAsset {
    DATA_ASSET(RegionSO, DataAsset)

public:
    std::vector<Region> regions;
    FIELDS(regions)

    // "World/Regions", made from the map.
    static RegionSO& Get();

    // The records handed out live as long as this asset.
    bool TryGetState(int cityID, const State*& state);
    bool TryGetRegion(int regionType, const Region*& region);
    bool TryGetRegionOfState(int stateID, int& regionType);
    bool TryGetRegionOfCity(int cityID, int& regionType);
    bool TryGetCitiesOfTheRegion(int regionType, std::vector<int>& cityIDs);
    bool TryGetStatesOfTheRegion(int regionType, std::vector<const State*>& states);

    bool IsCityDataPresent(int cityID);
    bool IsCityOftheState(int cityID, int stateID);
    bool AreCitiesUnderSameState(int cityID, int otherCityID);
    bool DoesStateContainMoreThanTwoCity(int stateID);
    std::vector<int> GetCitiesOfTheStates(int stateID);
    std::vector<const State*> GetAllStates();

    // The area and those around it, the smallest first: city, state, region. Content is looked up in this order.
    std::vector<AreaTypeData> GetAreas(const AreaTypeData& area);
    // The area itself and, of a state, its cities.
    std::vector<AreaTypeData> GetAllAreasBelow(const AreaTypeData& area);

private:
    void WhenLoaded() override { _cacheInitialized = false; }
    void InitializeCache();
    const State* FindState(int stateID);

    bool _cacheInitialized = false;
    std::vector<int> _stateIds; // in the order in which they are first listed
    std::map<int, const State*> _cityToStateCache;
    std::map<int, const State*> _stateIdToStateCache;
    std::map<int, int> _stateToRegionCache;
    std::map<int, int> _cityToRegionCache;
    std::map<int, std::vector<int>> _regionCitiesCache;
    std::map<int, std::vector<const State*>> _regionStatesCache;
};

} // namespace world
