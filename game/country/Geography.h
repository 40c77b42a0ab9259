#pragma once
// Geography: where coasts, hills, rivers and states lie, as content/World/Geography.json says, in degrees east and
// north.

#include "engine/assets/DataAsset.h"
#include "game/world/ids/WorldIds.h"

#include <vector>

namespace country {

struct GeographyLine {
    std::vector<float> line; // east, north, east, north ...
    RECORD(GeographyLine, line)
};

struct HillRange {
    std::vector<float> ridge;
    float height = 1.0f; // units of the map, as all lengths
    float width = 1.0f;  // over which it falls away
    float woods = 0.0f;  // 0..1
    RECORD(HillRange, ridge, height, width, woods)
};

struct StateArea { // what lies nearest to one of its places
    world::StateID state = world::StateID::Default;
    std::vector<float> places;
    RECORD(StateArea, state, places)
};

class Geography : public engine::DataAsset {
    DATA_ASSET(Geography, DataAsset)

public:
    std::vector<GeographyLine> coasts; // closed, land inside
    std::vector<HillRange> hills;
    std::vector<GeographyLine> rivers;
    std::vector<StateArea> states; // "Default" is foreign land
    FIELDS(coasts, hills, rivers, states)
};

} // namespace country
