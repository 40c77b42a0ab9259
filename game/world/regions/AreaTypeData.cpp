/*
 * Turns an area into a name or a city id; an area that is no city sets the id to 0 and answers
 * false.
 */
#include "game/world/regions/AreaTypeData.h"

namespace world {

COMPONENT_CODE(AreaTypeItem)

std::string AreaTypeData::GetName() const {
    if (areaType == AreaType::Default) {
        return "Default";
    }
    return engine::ToText(areaType).empty() ? "None" : std::to_string(value);
}

bool AreaTypeData::TryGetCityID(int& cityID) const {
    const bool isCity = areaType == AreaType::City;
    cityID = isCity ? value : 0;
    return isCity;
}

} // namespace world
