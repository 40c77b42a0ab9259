#pragma once
// Roadsides: what tells the roads of one part of the country from those of another: what grows, what people build, the
// colours of the ground and the mountains far away. It is the data asset "World/Roadsides", with a row for each part.
//
// A row lists all that grows there: it replaces what the landscape and the tables of its region have for these spots.
// What it says nothing about stays as it is. Models are named by their paths, the commonest first.

#include "game/world/content/GOModifierInputGenerator.h"

namespace world {

// Mountains that one only sees from afar. The sky draws them: see farmountains.glsl.
struct FarMountains {
    float height = 0.0f; // against their distance: 0.1 is nearly 6 degrees above the horizon, 0 a plain
    float rugged = 0.5f; // 0 rolls, 1 has peaks
    float snow = 0.0f;   // share of the height that is white
    float tables = 0.0f; // 1 cuts them off flat
    RECORD(FarMountains, height, rugged, snow, tables)
};

// As the bank of a river, or boats: see LandmarkModifier.
struct RegionalLandmark {
    LandmarkKind kind = LandmarkKind::Ghats;
    std::string model;
    RECORD(RegionalLandmark, kind, model)
};

struct Roadside {
    std::vector<StateID> states;
    bool isInHills = false; // this row is for their hills alone
    std::vector<std::string> median, avenue, wild, bushes, groves, fields;
    std::vector<std::string> parks;    // in towns; without any what grows wild
    std::vector<std::string> waysides; // small things between the fields
    std::vector<std::string> sights;   // large ones, one a tile
    std::vector<std::string> walls;    // before fields; none has none
    std::vector<std::string> tiles;    // those with water, woods or landmarks that its roads have; none has all
    std::vector<RegionalLandmark> landmarks;
    std::string shelter;               // where people wait for buses beside highways
    std::vector<engine::Color> ground; // soil, turf and crops, see TerrainTextures
    engine::Color harvest = engine::Color::Clear();
    float growth = 1.0f; // see TileDescription
    FarMountains mountains;
    RECORD(Roadside, states, isInHills, median, avenue, wild, bushes, groves, fields, parks, waysides, sights, walls,
           tiles, landmarks, shelter, ground, harvest, growth, mountains)

    void Dress(GOModifierInputData& input) const;
};

// What the name of a city promises, on the highways beside it.
struct CitySight {
    std::vector<CityID> cities;
    std::vector<std::string> tiles; // of the catalogue; none is any
    std::string model;              // of the sight; empty is one of the row's
    RECORD(CitySight, cities, tiles, model)
};

class RoadsideTable : public engine::DataAsset {
    DATA_ASSET(RoadsideTable, DataAsset)

public:
    std::vector<Roadside> rows;
    std::vector<CitySight> citySights;
    FIELDS(rows, citySights)

    static const RoadsideTable& Get();

    // In the hills that of the plains when there is no other; an empty one for a state without any.
    const Roadside& Find(StateID state, bool isInHills) const;
    const CitySight& FindSight(CityID city) const; // empty when the name promises nothing
};

} // namespace world
