// Highways with a rest stop for each way. The shortest rides have no other tile between their towns, so all of these
// have a fuel station with a mechanic, too, and there are several for each shape of a route.

#include "game/world/tiles/catalogue/TileSets.h"

namespace world {

using namespace exits;

namespace {

// With the rest stops opposite each other, so far along the road.
std::vector<TileForecourt> PutStationsAndRest(float left, float right, float middle) {
    std::vector<TileForecourt> courts = PutStations(left, right);
    courts.push_back({ForecourtKind::RestStop, 0, -1, middle, 60});
    courts.push_back({ForecourtKind::RestStop, 0, 1, middle, 60});
    return courts;
}

TileDescription MakeRest() {
    return {.name = "rest",
            .id = TerrainPrefabID::Vertical1,
            .roads = {{.course = {{bottom}, {{0, -260}, 900}, {{-40, 60}, 560}, {{0, 320}, 700}, {top}}}},
            .forecourts = {{ForecourtKind::FuelStation, 0, -1, 250, 64},
                           {ForecourtKind::RestStop, 0, -1, 560, 60},
                           {ForecourtKind::FuelStation, 0, 1, 330, 64},
                           {ForecourtKind::RestStop, 0, 1, 640, 60}},
            .seed = 8};
}

// Whoever comes from a town drives for a while before he rests.
TileDescription MakeRestInBend() {
    return {.name = "rest-bend",
            .id = TerrainPrefabID::TopRightCoror,
            .roads = {{.course = {{top}, {{0, 0}, 340}, {right}}}},
            .forecourts = {{ForecourtKind::FuelStation, 0, -1, 110, 64},
                           {ForecourtKind::RestStop, 0, -1, 690, 60},
                           {ForecourtKind::FuelStation, 0, 1, 690, 64},
                           {ForecourtKind::RestStop, 0, 1, 400, 60}},
            .seed = 21};
}

// Over a pass between tea gardens, with the rest stops on its top.
TileDescription MakePassRest() {
    return {.name = "pass-rest",
            .id = TerrainPrefabID::Single_Entry_Exit_1,
            .roads = {{.course = {{bottom},
                                  {{0, -340}, 180, 6},
                                  {{-80, -150}, 160, 19},
                                  {{6, 0}, 300, 24},
                                  {{80, 150}, 160, 19},
                                  {{0, 340}, 180, 6},
                                  {top}},
                       .speedLimit = 60}},
            .forecourts = PutStationsAndRest(-112, -98, 545),
            .mountains = {{{-210, 60}, 78, 90}, {{220, -70}, 60, 80}, {{-330, -230}, 0, 70}, {{330, 240}, 0, 70}},
            .landscapes = {TerrainPresetType::Hill_Station},
            .avenue = 0.25f,
            .hills = 0,
            .peaks = 40,
            .seed = 83};
}

// Up to a saddle, and round the mountain to the side.
TileDescription MakePassRestBend() {
    return {.name = "pass-rest-bend",
            .id = TerrainPrefabID::Three_Way_1,
            .roads = {{.course = {{bottom},
                                  {{0, -330}, 150, 8},
                                  {{-120, -150}, 130, 18},
                                  {{100, 110}, 130, 21},
                                  {{330, 0}, 180, 8},
                                  {right}},
                       .speedLimit = 60}},
            .forecourts = PutStationsAndRest(98, 112, 520),
            .mountains = {{{170, -150}, 80, 90}, {{-260, 190}, 0, 90}, {{-330, -330}, 0, 60}},
            .landscapes = {TerrainPresetType::Hill_Station},
            .avenue = 0.25f,
            .hills = 0,
            .peaks = 40,
            .seed = 84};
}

// Tea and a view over a lake with a temple in it.
TileDescription MakeLakeRest() {
    return {.name = "lake-rest",
            .id = TerrainPrefabID::Single_Entry_Exit_6,
            .roads = {{.course = {{bottom}, {{0, -290}, 700, 2}, {{40, 0}, 640, 3}, {{0, 290}, 700, 2}, {top}}}},
            .forecourts = PutStationsAndRest(-98, -112, 515),
            .waters = {{.line = {{-370, -130}, {-285, -50}, {-285, 50}, {-360, 140}},
                        .reach = 190,
                        .level = -1,
                        .slope = 0.25f}},
            .landmarks = {{LandmarkKind::WaterTemple, {-180, 10}, 110, 1.25f},
                          {LandmarkKind::FishingBoat, {-140, -70}, 30},
                          {LandmarkKind::FishingBoat, {-160, 80}, 100}},
            .avenue = 0.5f,
            .hills = 0,
            .peaks = 60,
            .seed = 81};
}

// Round a temple in a grove.
TileDescription MakeTempleRest() {
    return {.name = "temple-rest",
            .id = TerrainPrefabID::BottomRightCornor1,
            .roads = {{.course = {{bottom}, {{0, 0}, 340}, {right}}}},
            .forecourts = {{ForecourtKind::FuelStation, 0, -1, 180, 64},
                           {ForecourtKind::RestStop, 0, -1, 560, 60},
                           {ForecourtKind::FuelStation, 0, 1, 380, 64},
                           {ForecourtKind::RestStop, 0, 1, 700, 60}},
            .landmarks = {{LandmarkKind::TempleTower, {216, -106}, 332}},
            .woods = 0.35f,
            .seed = 82};
}

} // namespace

std::vector<TileDescription> DescribeRestStops() {
    return {MakeRest(), MakeRestInBend(), MakePassRest(), MakePassRestBend(), MakeLakeRest(), MakeTempleRest()};
}

} // namespace world
