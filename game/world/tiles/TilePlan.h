#pragma once
// TilePlan: all that follows from a TileDescription, as plain data in the tile's own frame. Meshes, colliders, traffic,
// people and dressing are made from it, and none of them asks another one.
//
//   const std::shared_ptr<const TilePlan> plan = TileTemplates::GetPlan("city");
//   for (const PlannedBay& bay : plan->forecourts[0].bays) ...
//
// Numbers of roads, waypoints and the like are places in the lists of the same plan.

#include "engine/core/Enum.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"
#include "game/world/builders/RoadBuilder.h"
#include "game/world/tiles/LaneNet.h"
#include "game/world/tiles/TileCurve.h"
#include "game/world/tiles/TileDescription.h"

#include <array>
#include <set>
#include <utility>
#include <vector>

namespace world {

inline constexpr float footpathWidth = 2.6f;
inline constexpr float footpathBack = footpathWidth + 0.12f; // from the kerb's edge to what lies behind
inline constexpr float footpathHeight = 0.17f;               // above the asphalt, where people walk
inline constexpr float crossingCorner = 12.0f;               // kerb radius: what a 12 m bus turns left by
inline constexpr float mouthCorner = 12.0f;                  // where a street meets a divided road
inline constexpr float connectorInset = 0.4f;                // metres from a lane's end to the tile's edge
inline constexpr float stopBack = 7.0f;                      // metres from a crossing's end back to its stop lines

inline constexpr float clearanceStep = 8.0f; // metres between the places where clearance is known
inline constexpr float groundSquare = 64.0f; // metres of land with the same distance between its corners
inline constexpr std::size_t clearanceRows = static_cast<std::size_t>(tileSize / clearanceStep) + 1;

// A yard beside a divided road, in metres from the road's middle line.
namespace yard {
inline constexpr float taper = 64.0f;   // length of each slip road
inline constexpr float opening = 52.0f; // of that, where the kerb swings out
inline constexpr std::array<float, 2> lanes{17.0f, 25.0f};
inline constexpr float edge = 26.8f;
inline constexpr float apron = footpathBack + 1.5f; // from there to the building behind it
inline constexpr float overlap = 0.5f;              // of what paves that and the asphalt
inline constexpr std::array<float, 2> separator{11.7f, 14.1f};
inline constexpr std::array<float, 2> platform{18.8f, 22.0f};
inline constexpr float middle = (platform[0] + platform[1]) * 0.5f; // of the platform
inline constexpr float bay = 8.0f;      // metres along it from its middle to that of each bay
inline constexpr float wash = 24.0f;    // the same to where buses are washed, in the outer lane of fuel stations
inline constexpr float repair = -24.0f; // and to where they are mended there, in the lane nearer to the road
// On the platform: metres along it, between the doors of the buses that halt there, and from its middle line to the
// road.
inline constexpr std::array<float, 3> benches{2.0f, 4.6f, 7.0f};
inline constexpr float benchAside = 0.3f;
inline constexpr std::array<float, 2> bins{-13.6f, 13.6f}; // metres along the platform, in its middle
// Gates across both lanes: metres from the platform's end, and where their posts stand.
inline constexpr float gate = 7.0f;
inline constexpr std::array<float, 2> gatePosts{12.9f, 27.2f};
inline constexpr float gateLeaf = (gatePosts[1] - gatePosts[0]) * 0.5f - 0.3f;
inline constexpr float fence = 10.0f; // length of a piece, on the separator
// Earth on which lorries rest, to the left and right of the building: metres from its asphalt and along it.
inline constexpr engine::Vector2 trodden{13.0f, 92.0f};
} // namespace yard

// --- Roads ---

struct PaintedStretch {
    float from = 0.0f; // metres along the road
    float to = 0.0f;
    RoadPaint paint = RoadPaint::Bare;
    float side = 0.0f; // 0 is both
};

struct PlannedRoad {
    TileCurve curve;
    TileRoad road;
    std::vector<std::pair<float, float>> cuts; // metres along it, where a junction makes the surface
    std::vector<PaintedStretch> paint;
    std::set<float> rows; // distances at which its surface has corners

    static constexpr float cityBoard = 110.0f; // metres before its ends, with the name of the next city

    bool IsCut(float distance, float reach = 0.0f) const;
    // Where it is narrow, see TileRoad; both 0 for a road that is nowhere.
    std::pair<float, float> GetNarrows() const;
    // 0 where the road is as its section says, 1 where it has one lane each way and no median.
    float GetNarrowness(float distance) const;
    // Metres from the middle line to the middle of a lane, and to the end of the asphalt without yards.
    float GetLane(float distance, int lane) const;
    float GetEdge(float distance) const;
    // The fast lane ends where the road narrows.
    bool HasLane(float distance, int lane) const;
    // The median from one opening to the next.
    std::vector<std::pair<float, float>> GetMedians() const;
};

// From there on it holds for those whom the sign looks at.
struct LimitSign {
    float distance = 0.0f; // metres along the road
    int limit = 0;         // km/h
};

// Where a road leaves the tile.
struct PlannedExit {
    TerrainMergeDirection side = TerrainMergeDirection::None;
    ConnectingRoadType roadType = ConnectingRoadType::FourLane;
    engine::Vector3 position = {}; // on the edge, in the road's middle
    int road = 0;
    bool isAtEnd = false; // of the road's course
    // Waypoints by lane, the fast one first.
    std::vector<int> in = {};
    std::vector<int> out = {};
};

struct PlannedCrossing {
    std::array<int, 2> roads{};
    std::array<float, 2> at{}; // metres along each
    float reach = 0.0f;        // metres from the middle to its ends

    // Metres beyond its ends in which nobody parks: a bus comes out of a turn beside its lane, and needs so long to get
    // back into it.
    static constexpr float outOfTurn = 30.0f;
};

// Where a street meets a divided road: left in, left out, and the street gives way.
struct PlannedMouth {
    int street = 0;
    bool isAtEnd = false; // of the street
    int trunk = 0;
    float at = 0.0f; // along the divided road
    float side = 1.0f;
    float halfWidth = 3.5f;
    int giveWay = 0; // the street's last waypoint before it
    int before = 0;  // that of the divided road, in the kerb lane
};

// One for each lane that comes to a crossing.
struct PlannedSignal {
    engine::Vector3 stopLine; // in the lane's middle
    engine::Vector3 forward;
    int crossing = 0;
    int phase = 0; // signals of one crossing with the same phase go together; there are four, in turn
    int waypoint = 0;
    engine::Vector3 pole;
};

// A zebra over a road.
struct PlannedZebra {
    engine::Vector3 from; // on the footpaths of both sides
    engine::Vector3 to;
    int crossing = -1;       // -1 has no signals
    int phase = -1;          // of the vehicles that wait before it; others turn into its road and give way
    bool takesTurns = false; // away from junctions: vehicles stop when somebody wants to cross
};

// A raised slab on the asphalt.
struct PlannedIsland {
    int road = 0;
    float from = 0.0f, to = 0.0f;     // along the road
    float inner = 0.0f, outer = 0.0f; // metres from its middle line, negative on the left
    bool isPlatform = false;
};

// --- Yards ---

// A place for one vehicle of up to 12 m to stand, reached and left driving forwards.
struct PlannedBay {
    engine::Vector3 position; // of the middle of the vehicle
    engine::Quaternion rotation;
    int waypoint = 0;
    engine::Vector3 waitingPlace; // on the platform, beside the front door
};

// A building that belongs to a place, or any other that stands there: looks along its rotation at its street.
struct BuildingSlot {
    engine::Vector3 position; // of the plot's middle
    engine::Quaternion rotation;
    int width = 10, depth = 10; // whole metres
    bool isBehind = false;      // a second row, without a street
    float density = 1.0f;       // 1 in the middle of a town, 0 where it ends
};

struct PlannedForecourt {
    ForecourtKind kind = ForecourtKind::BusStand;
    int road = 0;
    float side = -1.0f;
    float middle = 0.0f;               // metres along the road
    engine::Vector3 position = {};     // of its platform's middle, at the height of the asphalt
    engine::Quaternion rotation = {};  // along the way that vehicles take through it
    float platform = 0.0f;             // length
    std::vector<PlannedBay> bays = {}; // two in each lane, the rear one first; the lane nearer to the road comes first
    PlannedBay washBay = {};           // of fuel stations, behind the pumps
    PlannedBay repairBay = {};         // and before them
    int entry = 0;                     // waypoints in the kerb lane where the slip roads begin and end
    int exit = 0;
    BuildingSlot building = {}; // behind the yard, looks at the road
};

// --- Places on the way ---

// A lane of a toll plaza.
struct PlannedTollLane {
    engine::Vector3 stopPoint; // of a vehicle's front
    engine::Vector3 forward;
    engine::Vector3 booth; // beside the driver or on the shoulder
    int waypoint = 0;
};

struct PlannedToll {
    engine::Vector3 position; // in the road's middle
    engine::Quaternion rotation;
    std::vector<PlannedTollLane> lanes;
};

// An empty stretch of shoulder where something may happen: a police check, a broken-down car.
struct PlannedEventPlace {
    engine::Vector3 position;
    engine::Quaternion rotation; // along the traffic
    float length = 20.0f;
    int waypoint = 0; // beside it, in the kerb lane
    int road = 0;
    float at = 0.0f;  // metres along the road
    float way = 1.0f; // of the traffic: -1 is against the road's course
};

// A shelter beside a highway, where a bus may halt on the shoulder.
struct PlannedShelter {
    engine::Vector3 position;    // of the middle of the bus
    engine::Quaternion rotation; // along the traffic
    engine::Vector3 pavement;    // its middle, at the height of the asphalt

    static constexpr engine::Vector2 pavementSize{5.3f, 15.0f}; // across and along
};

// Earth beside a highway on which lorries rest and somebody sells tea.
struct PlannedLayBy {
    engine::Vector3 position;    // of the middle of its edge at the asphalt
    engine::Quaternion rotation; // along the traffic, which passes on the right

    static constexpr engine::Vector2 size{10.0f, 46.0f}; // away from the road and along it
};

// --- What may stand somewhere ---

// Avenue: beside a highway. Street: on a footpath. Garden and Park: in towns. Wild: in the country. Grove: several at
// once, far from roads. Median: low and in blossom. Grass: a patch of it beside a highway. Field: a plot of crops
// behind that.
GAME_ENUM(PlantKind, int, Avenue, Street, Garden, Park, Wild, Bush, Grove, Median, Grass, Field, Wood, Undergrowth)
inline constexpr engine::Vector2 plotSize{20.0f, 16.0f}; // metres along the road and away from it
inline constexpr engine::Vector2 vergePatch{5.6f, 7.2f}; // of grass: metres away from the road and along it

struct PlantSpot {
    PlantKind kind = PlantKind::Wild;
    engine::Vector3 position;
    engine::Quaternion rotation;
    float room = 1.5f; // metres around it that are free
};

// What people have built among the fields of a highway, which tells one part of the country from another. Small: a hut,
// a stall, haystacks. Sight: something large, one a tile, placed where those who drive see it. Wall: a piece of one
// that runs before the fields.
GAME_ENUM(WaysideKind, int, Small, Sight, Wall)

struct WaysideSpot {
    WaysideKind kind = WaysideKind::Small;
    engine::Vector3 position;
    engine::Quaternion rotation; // looks at the road; a wall lies along it
    float room = 9.0f;           // metres around it that are free
};

// The ground between a sight and the stretch of road from which one looks at it. Nothing tall stands there.
struct PlannedView {
    engine::Vector2 from, to; // on the road's middle line
    engine::Vector2 sight;
};

// A pole for wires, in towns with a lamp over the road. They reach to the pole before.
struct PoleSpot {
    engine::Vector3 position;
    engine::Quaternion rotation; // along the road
    bool hasLamp = false;
    int before = -1; // the pole from which wires come
};

// A lamp on the median of a town's main road, with an arm over each carriageway.
struct MedianLampSpot {
    engine::Vector3 position;
    engine::Quaternion rotation; // along the road
};

// CityAhead: names the place that lies beyond an exit. Town: names this one, where it begins. RestStop: beside the way
// into its yard.
GAME_ENUM(BoardKind, int, CityAhead, Town, SpeedLimit, Narrows, Milestone, Billboard, RestStop)

struct BoardSpot {
    BoardKind kind = BoardKind::CityAhead;
    engine::Vector3 position;
    engine::Quaternion rotation; // looks at those who come
    TerrainMergeDirection exit = TerrainMergeDirection::None;
    int speedLimit = 0; // km/h
};

// Panels over the lanes that lead to a crossing, each with the side of the tile to which one gets by turning there.
struct GantrySpot {
    engine::Vector3 position;    // of its column, beside the kerb
    engine::Quaternion rotation; // looks at those who come
    TerrainMergeDirection left = TerrainMergeDirection::None;
    TerrainMergeDirection ahead = TerrainMergeDirection::None;
    TerrainMergeDirection right = TerrainMergeDirection::None;

    // Metres from the column to the middle of each panel, from left to right.
    static constexpr std::array<float, 3> panels{1.9f, 5.0f, 8.1f};
};

// A crash barrier beside a road, where a vehicle would leave it.
struct PlannedRail {
    int road = 0;
    float side = 1.0f;            // -1 is left of the road's course
    float from = 0.0f, to = 0.0f; // metres along it
    bool isOfStone = false;       // painted blocks, as on hill roads

    static constexpr float away = 0.45f; // from the asphalt
};

// Where a road runs over water and its banks.
struct PlannedBridge {
    int road = 0;
    float from = 0.0f, to = 0.0f; // metres along it
};

// A space at the kerb.
struct ParkingSpot {
    engine::Vector3 position;
    engine::Quaternion rotation; // along the traffic
    float length = 5.0f;
};

// For benches, bins, carts and the like, on footpaths and platforms.
struct PropSpot {
    engine::Vector3 position;
    engine::Quaternion rotation; // looks at the road
    float width = 1.5f;
};

// --- All of it ---

// What stands on the tile.
struct TileFurniture {
    std::vector<PoleSpot> poles;
    std::vector<MedianLampSpot> medianLamps;
    std::vector<BoardSpot> boards;
    std::vector<GantrySpot> gantries;
    std::vector<PlannedRail> rails;

    std::vector<BuildingSlot> slots;
    std::vector<PlantSpot> plants;
    std::vector<WaysideSpot> waysides;
    std::vector<PlannedView> views;
    std::vector<ParkingSpot> parking;
    std::vector<PropSpot> props;
    std::vector<PropSpot> stalls; // of a village market, behind the footpaths
    // Lorries that rest beside yards and on lay-bys, and where their drivers get tea.
    std::vector<ParkingSpot> lorries;
    std::vector<PropSpot> teaStalls;
};

struct TilePlan : TileFurniture {
    TileDescription description;

    std::vector<PlannedRoad> roads;
    std::vector<PlannedExit> exits;
    std::vector<PlannedCrossing> crossings;
    std::vector<PlannedMouth> mouths;
    std::vector<PlannedSignal> signals;
    std::vector<PlannedZebra> zebras;
    std::vector<PlannedIsland> islands;
    LaneNet lanes;

    std::vector<EdgePath> kerbs; // the road on the left, the footpath on the right; closed round blocks
    LaneNet walks;               // both ways along footpaths, over zebras and on platforms

    std::vector<PlannedForecourt> forecourts;
    std::vector<PlannedToll> tolls;
    std::vector<PlannedEventPlace> eventPlaces;
    std::vector<PlannedShelter> shelters;
    std::vector<PlannedLayBy> layBys;

    std::vector<PlannedBridge> bridges;

    // Metres to what is paved, every 8 m, row by row from the lowest corner.
    std::vector<float> clearances;
    // Metres that roads which climb lift the land, in the same places; empty without such roads.
    std::vector<float> reliefs;
    // Metres by which rock beside them stands higher or lower than that.
    std::vector<float> cliffs;

    // A road in the country, beside which nothing but fields, woods and a few houses lies.
    bool IsOpenRoad() const { return description.type == TerrainType::Highway && description.townReach == 0; }

    const PlannedRoad& GetRoad(int road) const { return roads.at(static_cast<std::size_t>(road)); }
    const PlannedExit* FindExit(TerrainMergeDirection side) const;
    // In the order in which those pass them who drive `way` along a divided road: 1 is along its course, -1 against it.
    // The first one stands where they enter the tile, as other limits may hold on the one before.
    std::vector<LimitSign> GetLimitSigns(int road, float way) const;

    // Metres from a road's middle line to the edge of its asphalt, yards included.
    float GetEdge(int road, float distance, float side) const;
    bool IsInTown(int road, float distance) const; // has kerbs and footpaths there
    bool IsInTown(engine::Vector2 place) const;    // the road that is nearest to it
    bool IsOnBridge(int road, float distance, float reach = 0.0f) const;
    bool IsUnderBridge(engine::Vector2 place) const;

    // Roads lie on this; it is 0 at all edges.
    float GetRoadHeight(engine::Vector2 place) const;
    float GetGroundHeight(engine::Vector2 place) const;
    // The ground is drawn as a grid, the coarser the farther from a road: metres between its corners there. From afar
    // they are twice as many.
    float GetGroundCell(engine::Vector2 place) const;
    // Metres from the shore of the nearest water: above 0 on land.
    float GetShoreDistance(engine::Vector2 place) const;
    float GetSand(engine::Vector2 place) const;      // how far it belongs to a beach, 0..1
    float GetSteepness(engine::Vector2 place) const; // of the ground: metres that it rises for each metre
    // Metres to what is paved, below 0 on it: exactly, and quickly from `clearances`.
    float GetClearance(engine::Vector2 place) const;
    float GetRoughClearance(engine::Vector2 place) const;
    float GetDensity(engine::Vector2 place) const; // 1 in the middle of a town

    engine::Vector3 Lift(engine::Vector2 place) const { return {place.x, GetRoadHeight(place), place.y}; }
    engine::Vector3 OnGround(engine::Vector2 place) const { return {place.x, GetGroundHeight(place), place.y}; }
    engine::Vector3 Beside(int road, float distance, float across) const {
        return Lift(GetRoad(road).curve.At(distance).Beside(across));
    }
    // The way that vehicles take on a side of a road, or against it with `way` -1.
    engine::Quaternion LookAlong(int road, float distance, float way) const;

    // In a yard: `along` counts from its middle in the way of travel, `across` from the middle of its road.
    engine::Vector3 InYard(const PlannedForecourt& court, float along, float across) const;
    // Whether nothing grows there, as lorries rest on it: beside yards, and on lay-bys.
    bool IsTrodden(engine::Vector2 place, float reach = 0.0f) const;
    engine::Quaternion LookThrough(const PlannedForecourt& court, float along) const;
};

// Works all of it out. Throws std::invalid_argument, with the tile's name, for roads that can't be built. On any
// thread.
TilePlan MakeTilePlan(const TileDescription& description);

// The same tile with other plots, fields and trees, `growth` times as much of what grows wild. Roads, boards, poles and
// all else that its template holds stay where they are. On any thread.
TilePlan Refurnish(TilePlan plan, std::uint64_t seed, float growth);

} // namespace world
