#pragma once
// AreaTypeData: one area of the country: a region, a state, a city, or anywhere. Content tables are found by it.

#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "engine/scene/Component.h"

#include <string>

namespace world {

GAME_ENUM(AreaType, int, Default, Region, State, City)

struct AreaTypeData {
    AreaType areaType = AreaType::Default;
    int value = 0; // a RegionType, StateID or CityID; 0 for Default
    RECORD(AreaTypeData, areaType, value)

    bool operator==(const AreaTypeData&) const = default;

    std::string GetName() const; // "Default" or the number
    bool TryGetCityID(int& cityID) const;
};

// The area of a city node of the map or of a tile.
class AreaTypeItem : public engine::Component {
    COMPONENT(AreaTypeItem, Component)

public:
    AreaTypeData area;
    std::string generatedTerrainID; // which tile of the route this is; empty on the map
    FIELDS(area, generatedTerrainID)
};

} // namespace world
