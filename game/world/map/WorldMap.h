#pragma once
// WorldMap: the one list of all cities: where they lie, how large they are, and which neighbours a road leads to. The
// places of the map, the highways between them and the table of regions follow from it.
//
// To add a city, add a line at the end of content/World/Map.json. It names those of its neighbours that stand above it.
// Highways are numbered in this order, and stored routes know them by their numbers.

#include "engine/assets/DataAsset.h"
#include "engine/maths/Vector.h"
#include "game/world/ids/WorldIds.h"
#include "game/world/tiles/TerrainTypes.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class SceneObject;
}

namespace world {

class RegionSO;

struct MapCity {
    CityID city = CityID::Default;
    StateID state = StateID::Default;
    TerrainType size = TerrainType::CitySmall;
    engine::Vector2 place; // x east, y north; 28 to a degree. The lengths of routes follow from it
    std::vector<CityID> neighbours;
    std::string busStand; // what boards call its main one; empty where there is only one
    RECORD(MapCity, city, state, size, place, neighbours, busStand)
};

struct MapRegion {
    RegionType region = RegionType::Default;
    int levelRequired = 1; // of the headquarters, before a company can begin here
    std::vector<StateID> states;
    RECORD(MapRegion, region, levelRequired, states)
};

class WorldMap : public engine::DataAsset {
    DATA_ASSET(WorldMap, DataAsset)

public:
    std::vector<MapRegion> regions;
    std::vector<MapCity> cities;
    FIELDS(regions, cities)

    static const WorldMap& Get();

    // "World/Map Places" is the template of the map, with a RouteInfo on top. "World/Regions" is the RegionSO.
    static void RegisterResources();

    // What a developer calls a city. Throws std::invalid_argument with all names when it isn't on the map.
    static TerrainID FindCity(std::string_view name);

private:
    void WhenLoaded() override;
    void BuildPlaces(engine::SceneObject& root) const;
    std::unique_ptr<RegionSO> MakeRegions() const;
    const MapCity& At(CityID city) const;
};

} // namespace world
