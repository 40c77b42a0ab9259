#pragma once
// TileDescription: the one record of a tile. Whoever designs a tile writes this and nothing else, in catalogue/;
// TilePlan has all that follows from it: lanes, kerbs, stop lines, building slots, spots for trees.
//
//   {.name = "highway",
//    .roads = {{.course = {{bottom}, {{0, -300}, 560}, {{70, 0}, 380}, {{0, 300}, 560}, {top}}}},
//    .forecourts = {{ForecourtKind::RestStop, 0, -1, 470, 60}}}
//
// Metres, x right and z forward from the tile's middle. Traffic keeps left.

#include "engine/core/Enum.h"
#include "engine/maths/Vector.h"
#include "game/world/ids/WorldIds.h"
#include "game/world/tiles/TerrainTypes.h"

#include <cstdint>
#include <string>
#include <vector>

namespace world {

inline constexpr float tileSize = 1024.0f;
inline constexpr float tileReach = tileSize * 0.5f; // from the middle to an edge

// A road across, symmetrical about its middle line: median, strip, lanes, paved shoulder.
struct RoadSection {
    float median = 1.5f; // half of it; 0 is an undivided road
    float margin = 0.5f; // between the median and the first lane
    int lanes = 2;       // each way
    float laneWidth = 3.5f;
    float shoulder = 2.0f; // where vehicles park in towns

    constexpr bool IsDivided() const { return median > 0; }
    // Metres from the middle line to the middle of a lane; lane 0 is the fast one.
    constexpr float GetLane(int lane) const { return median + margin + laneWidth * (static_cast<float>(lane) + 0.5f); }
    // Metres from the middle line to the end of the asphalt.
    constexpr float GetEdge() const { return median + margin + laneWidth * static_cast<float>(lanes) + shoulder; }
};

// What every road that leaves a tile looks like at the edge, in all tiles: level, at a right angle, in the side's
// middle.
inline constexpr RoadSection trunkSection{};
inline constexpr RoadSection streetSection{.median = 0, .margin = 0, .lanes = 1, .shoulder = 1};

// A corner of the line of straights that a road follows; the first and the last one are its ends.
struct CoursePoint {
    engine::Vector2 place;
    float radius = 0.0f; // of the bend that rounds the corner
    float height = 0.0f; // metres above the tile's edges at which the road passes it; it climbs evenly in between
};

// Ends on the tile's edge are exits; ends on the middle line of a divided road are side streets, left in and left out.
struct TileRoad {
    std::vector<CoursePoint> course;
    RoadSection section = trunkSection;
    int speedLimit = 80;                  // km/h
    float townFrom = 0.0f, townTo = 0.0f; // metres along it, with kerbs and footpaths
    int townLimit = 50;                   // km/h, between these
    std::vector<float> zebras = {};       // metres along it, where people cross away from signals
    // Metres after its beginning and before its end between which it has one lane each way and no median; 0 is nowhere.
    // It narrows and widens within `taper`.
    float narrowAfter = 0.0f, narrowBefore = 0.0f;

    static constexpr float taper = 72.0f;
    static constexpr float narrowEdge = 4.6f; // metres from the middle line to the end of the asphalt
};

// Two divided roads that cross at a right angle, with signals for each approach in turn.
struct TileCrossing {
    int first = 0;
    int second = 1;
};

// See YardKinds.h. Depot: where buses begin their day, before the stand on the same side of the road.
GAME_ENUM(ForecourtKind, int, BusStand, RestStop, FuelStation, Weighbridge, Depot)

// A yard beside a divided road, entered and left by slip roads: buses drive through and never reverse. Those who come
// the other way need one on their own side, so a city has a stand on both.
struct TileForecourt {
    ForecourtKind kind = ForecourtKind::BusStand;
    int road = 0;
    float side = -1.0f;     // -1 is left of the road's course, 1 right
    float middle = 0.0f;    // metres along the road; below 0 they count from its end
    float platform = 36.0f; // length on which vehicles stand
};

// A row of booths across a divided road: one beside each lane, on the median and on the shoulders.
struct TileToll {
    int road = 0;
    float at = 0.0f; // metres along it; the road must be straight there
};

// Open ground in a town, with trees, and with a temple in its middle if asked for.
struct TilePark {
    engine::Vector2 middle;
    float radius = 30.0f;
    bool hasTemple = false;
};

// A mountain or a valley beside a road that climbs: the land around the place lies so high.
struct TileHill {
    engine::Vector2 place;
    float height = 0.0f; // metres above the tile's edges
    float reach = 40.0f; // metres
};

// A river, a lake or the sea: all land so near to the line lies below its water, and roads cross it on bridges.
struct TileWater {
    std::vector<engine::Vector2> line;
    float reach = 60.0f;  // metres
    float level = -3.0f;  // metres above the tile's edges
    float slope = 0.3f;   // of its banks
    bool isSalty = false; // clear, with waves
};

// What is seen from afar and remembered. Viaduct: with a train on it. Ghats: the bank of a river where people come to
// the water; what they have there, and whether there are a Houseboat and a SteelBridge, depends on the part of the
// country.
GAME_ENUM(LandmarkKind, int, WindTurbine, TempleTower, WaterTemple, Ghats, FishingBoat, BeachedBoat, Lighthouse,
          Viaduct, Houseboat, SteelBridge, Pavilion)

float GetLandmarkRoom(LandmarkKind kind); // metres around it that are free

struct TileLandmark {
    LandmarkKind kind = LandmarkKind::TempleTower;
    engine::Vector2 place;
    float turn = 0.0f; // degrees
    float scale = 1.0f;
};

struct TileDescription {
    std::string name;
    TerrainPrefabID id = TerrainPrefabID::None; // by which routes name it
    TerrainType type = TerrainType::Highway;
    std::vector<TileRoad> roads = {};
    std::vector<TileCrossing> crossings = {};
    std::vector<TileForecourt> forecourts = {};
    std::vector<TileToll> tolls = {};
    std::vector<TilePark> parks = {};
    std::vector<TileHill> mountains = {};
    std::vector<TileWater> waters = {};
    std::vector<TileLandmark> landmarks = {};
    // Where the tile fits; none is everywhere but in the hills.
    std::vector<TerrainPresetType> landscapes = {};
    float woods = 0.0f;     // 0..1, how densely trees stand beside roads
    float avenue = 1.0f;    // 0..1, how many of the trees that line a road are there
    float growth = 1.0f;    // how much grows wild, against elsewhere
    float townReach = 0.0f; // metres from the middle to where houses end
    float hills = 3.0f;     // metres that roads rise and fall; all edges are level
    float peaks = 26.0f;    // metres that the land rises away from roads
    float range = 200.0f;   // metres from one of its hills to the next
    float tables = 0.0f;    // metres at which these hills end flat, above a wall of rock; 0: none does
    std::uint64_t seed = 1;

    bool HasForecourt(ForecourtKind kind) const;
    bool HasTempleTower() const; // that of its region, which one sees from the next tile
    bool FitsInto(TerrainPresetType landscape) const;
    // Beside a highway, so that it has no stand.
    bool IsVillage() const { return type == TerrainType::Highway && townReach > 0; }
    // A road through tea and mist.
    bool IsInHills() const { return !roads.empty() && landscapes == std::vector{TerrainPresetType::Hill_Station}; }
};

} // namespace world
