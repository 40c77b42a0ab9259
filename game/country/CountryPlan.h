#pragma once
// CountryPlan: what the map of the country shows, as lines and places: coasts, hills, rivers, states, cities and roads.
//
// Lengths are those of World/Map.json, 28 to a degree; x goes east and y north. It holds plain data, so that any thread
// may draw by it.

#include "engine/ui/RectTransform.h"
#include "game/country/Geography.h"
#include "game/world/map/WorldMap.h"

#include <vector>

namespace country {

using Line = std::vector<engine::Vector2>;

struct Ridge {
    Line line;
    HillRange range;
};

struct StatePlace {
    world::StateID state = world::StateID::Default;
    engine::Vector2 place;
};

struct CountryRoad {
    world::CityID from = world::CityID::Default;
    world::CityID to = world::CityID::Default;
    Line way; // smooth, a point for each unit or so
};

struct CountryPlan {
    CountryPlan(const world::WorldMap& map, const Geography& geography);

    std::vector<Line> coasts;
    std::vector<Ridge> hills;
    std::vector<Line> rivers;
    std::vector<StatePlace> states;
    std::vector<world::MapCity> cities;
    std::vector<CountryRoad> roads;
    engine::Rect area;   // of all cities
    float detail = 1.0f; // how much larger towns, trees and roads are drawn, so that one sees them on a large map

    const world::MapCity* FindCity(world::CityID city) const;
    float GetTownRadius(const world::MapCity& city) const;
    // Where its name stands.
    engine::Vector2 GetMiddle(world::StateID state) const;

    const CountryRoad* FindRoad(world::CityID from, world::CityID to) const;
    // By road from each of these cities to the next one; empty when none joins two of them.
    Line JoinWays(const std::vector<world::CityID>& cities) const;
};

} // namespace country
