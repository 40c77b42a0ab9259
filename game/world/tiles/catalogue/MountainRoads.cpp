// Roads over mountains, through tea. They begin and end level, as all tiles do, with services where they are still
// wide.

#include "game/world/tiles/catalogue/TileSets.h"

namespace world {

using namespace exits;

namespace {

// Up in hairpins, down in long bends.
TileDescription MakeGhat() {
    return {.name = "ghat",
            .id = TerrainPrefabID::Horizontal,
            .roads = {{.course = {{bottom},
                                  {{0, -323}, 50, 4},
                                  {{125, -319}, 19, 10.5f},
                                  {{125, -267}, 19, 12.5f},
                                  {{-125, -259}, 19, 25.5f},
                                  {{-125, -207}, 19, 27.5f},
                                  {{125, -199}, 19, 40.5f},
                                  {{125, -147}, 19, 42.5f},
                                  {{-190, -128}, 60, 45},
                                  {{-210, 95}, 90, 32.2f},
                                  {{50, 205}, 70, 13.3f},
                                  {{0, 345}, 110, 4},
                                  {top}},
                       .speedLimit = 40,
                       .narrowAfter = 30,
                       .narrowBefore = 30}},
            .forecourts = PutStations(98, 112),
            .mountains = {{{-40, -20}, 111, 60},
                          {{60, 60}, 84, 50},
                          {{-390, -90}, 4, 70},
                          {{-370, 120}, 2, 70},
                          {{-180, 330}, 0, 80},
                          {{260, 270}, 0, 80},
                          {{330, -250}, 0, 60},
                          {{-330, -300}, 0, 60}},
            .landscapes = {TerrainPresetType::Hill_Station},
            .avenue = 0.25f,
            .hills = 0,
            .peaks = 20,
            .seed = 71};
}

// Two hairpins up, and round the mountain to the side.
TileDescription MakeGhatBend() {
    return {.name = "ghat-bend",
            .id = TerrainPrefabID::TopLeftCornor,
            .roads = {{.course = {{bottom},
                                  {{0, -323}, 50, 4},
                                  {{125, -319}, 19, 10.5f},
                                  {{125, -267}, 19, 12.5f},
                                  {{-125, -259}, 19, 23.5f},
                                  {{-125, -207}, 19, 24.8f},
                                  {{130, -193}, 60, 25},
                                  {{180, -14}, 110, 14},
                                  {{340, 0}, 300, 4.8f},
                                  {right}},
                       .speedLimit = 40,
                       .narrowAfter = 30,
                       .narrowBefore = 30}},
            .forecourts = PutStations(-112, -98),
            .mountains = {{{-20, -50}, 90, 70}, {{330, -240}, 0, 70}, {{-330, -330}, 0, 60}, {{-260, 220}, 10, 80}},
            .landscapes = {TerrainPresetType::Hill_Station},
            .avenue = 0.25f,
            .hills = 0,
            .peaks = 20,
            .seed = 79};
}

} // namespace

std::vector<TileDescription> DescribeMountainRoads() { return {MakeGhat(), MakeGhatBend()}; }

} // namespace world
