// Towns, each with a bus stand for those who come and for those who go, and a depot before each stand.

#include "game/world/tiles/catalogue/TileSets.h"

namespace world {

using namespace exits;

namespace {

// A back street from one arm of a town's main cross to another, round a block.
TileRoad Block(float x, float z) {
    return {.course = {{{0, z}}, {{x, z}, 26}, {{x, 0}}}, .section = streetSection, .speedLimit = 30};
}

// A back street that leaves the main road, which runs from bottom to top, and comes back to it.
TileRoad Loop(float x, float from, float to) {
    return {
        .course = {{{0, from}}, {{x, from}, 26}, {{x, to}, 26}, {{0, to}}}, .section = streetSection, .speedLimit = 30};
}

// The same from and to the road that crosses it.
TileRoad SideLoop(float from, float to, float z) {
    return {
        .course = {{{from, 0}}, {{from, z}, 26}, {{to, z}, 26}, {{to, 0}}}, .section = streetSection, .speedLimit = 30};
}

// On both sides of the main road, with the middles of the stands at these distances: buses come out of a depot right
// before its stand. Stands lie near the middle of the town.
std::vector<TileForecourt> PutStandsAndDepots(float leftStand, float rightStand) {
    constexpr float between = 154.0f, depot = 24.0f; // metres; two yards can't be nearer to each other
    return {{ForecourtKind::BusStand, 0, -1, leftStand},
            {ForecourtKind::BusStand, 0, 1, rightStand},
            {ForecourtKind::Depot, 0, -1, leftStand - between, depot},
            {ForecourtKind::Depot, 0, 1, rightStand + between, depot}};
}

TileDescription MakeCity() {
    return {.name = "city",
            .id = TerrainPrefabID::Plus,
            .type = TerrainType::CityLarge,
            .roads = {{.course = {{bottom}, {top}}, .townFrom = 60, .townTo = 900},
                      {.course = {{left}, {right}}, .townFrom = 150, .townTo = 874},
                      Block(138, 112),
                      Block(-146, 138),
                      Block(-138, -126),
                      SideLoop(120, 262, -126),
                      Block(272, 318),
                      Block(-286, 276)},
            .crossings = {{0, 1}},
            .forecourts = PutStandsAndDepots(276, 239),
            .parks = {{{66, 74}, 36, true}, {{-208, 196}, 30}, {{-72, -64}, 22}, {{228, -60}, 26}, {{-230, -150}, 24}},
            .townReach = 350,
            .seed = 3};
}

// Its long blocks lie to the left and before the cross.
TileDescription MakeBazaarCity() {
    return {.name = "bazaar-city",
            .id = TerrainPrefabID::Plus5,
            .type = TerrainType::CityLarge,
            .roads = {{.course = {{bottom}, {top}}, .townFrom = 60, .townTo = 900},
                      {.course = {{left}, {right}}, .townFrom = 150, .townTo = 874},
                      Block(104, 110),
                      Block(-188, 96),
                      Block(-112, -100),
                      SideLoop(140, 262, -118),
                      Block(236, 306),
                      Block(-300, 236)},
            .crossings = {{0, 1}},
            .forecourts = PutStandsAndDepots(276, 239),
            .parks = {{{-94, 50}, 28, true}, {{160, 214}, 30}, {{104, -58}, 26}, {{-242, 166}, 26}, {{-196, -170}, 24}},
            .townReach = 350,
            .seed = 91};
}

// Small blocks round the cross, gardens behind them.
TileDescription MakeGardenCity() {
    return {.name = "garden-city",
            .id = TerrainPrefabID::Plus6,
            .type = TerrainType::CityLarge,
            .roads = {{.course = {{bottom}, {top}}, .townFrom = 60, .townTo = 900},
                      {.course = {{left}, {right}}, .townFrom = 150, .townTo = 874},
                      Block(196, 96),
                      Block(-104, 108),
                      Block(-214, -122),
                      SideLoop(106, 236, -104),
                      Block(304, 310),
                      Block(-206, 320)},
            .crossings = {{0, 1}},
            .forecourts = PutStandsAndDepots(276, 239),
            .parks = {{{-152, 214}, 40, true}, {{98, 50}, 26}, {{-108, -62}, 30}, {{230, 168}, 34}, {{170, -150}, 30}},
            .townReach = 350,
            .seed = 92};
}

TileDescription MakeMediumCity() {
    return {.name = "town",
            .id = TerrainPrefabID::Plus1,
            .type = TerrainType::CityMedium,
            .roads = {{.course = {{bottom}, {top}}, .townFrom = 170, .townTo = 900},
                      {.course = {{left}, {right}}, .townFrom = 250, .townTo = 774},
                      Block(150, -162),
                      Block(-164, -150),
                      SideLoop(-110, -230, 112)},
            .crossings = {{0, 1}},
            .forecourts = PutStandsAndDepots(786, 664),
            .parks = {{{-74, -80}, 30, true}, {{90, 84}, 34}, {{74, -86}, 20}},
            .townReach = 255,
            .hills = 4,
            .seed = 41};
}

TileDescription MakeMillTown() {
    return {.name = "mill-town",
            .id = TerrainPrefabID::Plus7,
            .type = TerrainType::CityMedium,
            .roads = {{.course = {{bottom}, {top}}, .townFrom = 170, .townTo = 900},
                      {.course = {{left}, {right}}, .townFrom = 250, .townTo = 774},
                      Block(104, -110),
                      Block(-184, -112),
                      SideLoop(-96, -230, 140),
                      Block(196, -204)},
            .crossings = {{0, 1}},
            .forecourts = PutStandsAndDepots(786, 664),
            .parks = {{{-92, -56}, 28, true}, {{150, -150}, 24}, {{-170, 90}, 26}},
            .townReach = 255,
            .hills = 4,
            .seed = 93};
}

TileDescription MakeSmallCity() {
    return {.name = "small-town",
            .id = TerrainPrefabID::Two_Way_1,
            .type = TerrainType::CitySmall,
            .roads = {{.course = {{bottom}, {top}}, .townFrom = 150, .townTo = 900, .zebras = {410, 460}},
                      Loop(-96, -180, -20),
                      Loop(108, -150, 60)},
            .forecourts = PutStandsAndDepots(746, 676),
            .parks = {{{-44, -100}, 26, true}, {{54, -40}, 20}},
            .townReach = 200,
            .hills = 5,
            .seed = 51};
}

// Two highways meet in a market square.
TileDescription MakeMarketTown() {
    return {.name = "market-town",
            .id = TerrainPrefabID::Plus4,
            .type = TerrainType::CitySmall,
            .roads = {{.course = {{bottom}, {top}}, .townFrom = 210, .townTo = 850},
                      {.course = {{left}, {right}}, .townFrom = 350, .townTo = 690},
                      Block(-104, -112)},
            .crossings = {{0, 1}},
            .forecourts = PutStandsAndDepots(786, 664),
            .parks = {{{72, 66}, 30, true}, {{-62, -64}, 24}},
            .townReach = 185,
            .hills = 4,
            .seed = 55};
}

// On a hilltop, to which the road climbs from both sides. A road over the hills may have no room for services, so that
// the town has them.
TileDescription MakeHillTown() {
    return {.name = "hill-town",
            .id = TerrainPrefabID::Vertical3,
            .type = TerrainType::CityInHill,
            .roads = {{.course = {{bottom}, {{0, -210}, 340, 10}, {{-70, 20}, 240, 12}, {{0, 250}, 340, 9}, {top}},
                       .speedLimit = 60,
                       .townFrom = 110,
                       .townTo = 800,
                       .townLimit = 40,
                       .zebras = {560}}},
            .forecourts = PutStandsAndDepots(460, 340), // where the road is nearly level
            .parks = {{{70, 90}, 28, true}},
            .mountains = {{{-215, -330}, 74, 90}, // rock on one side, a valley on the other
                          {{-280, -120}, 80, 90},
                          {{-230, 110}, 86, 90},
                          {{-190, 330}, 70, 90},
                          {{190, -330}, -22, 90},
                          {{205, -110}, -26, 90},
                          {{215, 300}, -24, 90}},
            .townReach = 230,
            .hills = 6,
            .peaks = 120,
            .seed = 61};
}

} // namespace

std::vector<TileDescription> DescribeTowns() {
    return {MakeCity(),     MakeBazaarCity(), MakeGardenCity(), MakeMediumCity(),
            MakeMillTown(), MakeSmallCity(),  MakeMarketTown(), MakeHillTown()};
}

} // namespace world
