// Plain highways, and the land that lies beside every route.

#include "game/world/tiles/catalogue/TileSets.h"

namespace world {

using namespace exits;

namespace {

TileDescription MakeLand() { return {.name = "land", .type = TerrainType::None, .hills = 0, .peaks = 92, .seed = 5}; }

// What one sees from afar where the road leads on, until its tile comes: nothing that would vanish with it.
TileDescription MakePlain() {
    return {.name = "plain", .type = TerrainType::None, .hills = 0, .peaks = 16, .seed = 11};
}

// What lies around roads in the hills.
TileDescription MakeMountains() {
    return {.name = "mountains",
            .type = TerrainType::None,
            .landscapes = {TerrainPresetType::Hill_Station},
            .hills = 0,
            .peaks = 500,
            .range = 520,
            .seed = 9};
}

// Table mountains, as they stand about the dry plains.
TileDescription MakeTables() {
    return {.name = "tables",
            .type = TerrainType::None,
            .landscapes = {TerrainPresetType::Deccan, TerrainPresetType::Dry},
            .hills = 0,
            .peaks = 235,
            .range = 240,
            .tables = 78,
            .seed = 10};
}

// What lies beyond a coast.
TileDescription MakeSea() {
    return {.name = "sea",
            .type = TerrainType::None,
            .waters = {{.line = {{0, -900}, {0, 900}}, .reach = 2000, .level = 0.15f, .slope = 0.07f, .isSalty = true}},
            .hills = 0,
            .peaks = 0,
            .seed = 6};
}

TileDescription MakeStraight() {
    return {.name = "highway",
            .id = TerrainPrefabID::Vertical,
            .roads = {{.course = {{bottom}, {{0, -300}, 560}, {{70, 0}, 380}, {{0, 300}, 560}, {top}}}},
            .forecourts = PutStations(720, 650),
            .seed = 7};
}

// Nothing but land on both sides.
TileDescription MakeOpenRoad() {
    return {.name = "open-road",
            .id = TerrainPrefabID::Vertical4,
            .roads = {{.course = {{bottom}, {{0, -270}, 640}, {{-64, 30}, 420}, {{0, 330}, 640}, {top}}}},
            .seed = 12};
}

TileDescription MakeOpenBend() {
    return {.name = "open-bend",
            .id = TerrainPrefabID::BottomRightCornor5,
            .roads = {{.course = {{bottom}, {{0, -262}, 260}, {{262, 0}, 260}, {right}}}},
            .seed = 13};
}

TileDescription MakeBend() {
    return {.name = "bend",
            .id = TerrainPrefabID::BottomRightCornor,
            .roads = {{.course = {{bottom}, {{0, 0}, 340}, {right}}}},
            .forecourts = PutStations(-330, -110),
            .seed = 11};
}

TileDescription MakeTollRoad() {
    return {.name = "toll-road",
            .id = TerrainPrefabID::Vertical2,
            .roads = {{.course = {{bottom}, {top}}}},
            .forecourts = {{ForecourtKind::Weighbridge, 0, -1, 760}, {ForecourtKind::Weighbridge, 0, 1, 264}},
            .tolls = {{0, 512}},
            .seed = 31};
}

} // namespace

std::vector<TileForecourt> PutStations(float left, float right) {
    return {{ForecourtKind::FuelStation, 0, -1, left, 64}, {ForecourtKind::FuelStation, 0, 1, right, 64}};
}

std::vector<TileDescription> DescribeHighways() {
    return {MakeLand(),     MakePlain(), MakeMountains(), MakeTables(),   MakeSea(),
            MakeStraight(), MakeBend(),  MakeTollRoad(),  MakeOpenRoad(), MakeOpenBend()};
}

} // namespace world
