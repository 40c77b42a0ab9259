// Roads that one remembers: along water, through woods and villages, past landmarks.

#include "game/world/tiles/catalogue/TileSets.h"

namespace world {

using engine::Vector2;
using namespace exits;

namespace {

// An old bridge, only as wide as two buses, with bathing steps and a temple at its end.
TileDescription MakeRiver() {
    return {.name = "river",
            .id = TerrainPrefabID::Horizontal1,
            .roads = {{.course = {{bottom}, {top}}, .speedLimit = 50, .narrowAfter = 230, .narrowBefore = 230}},
            .forecourts = PutStations(98, 112),
            .waters = {{.line = {{-440, -70}, {-170, 12}, {150, -8}, {440, 60}}, .reach = 112, .level = -5}},
            .landmarks = {{LandmarkKind::Ghats, {-44, -160}, 4},
                          {LandmarkKind::TempleTower, {-104, -164}, 30},
                          {LandmarkKind::FishingBoat, {-48, -60}, 70},
                          {LandmarkKind::FishingBoat, {-66, -30}, 95},
                          {LandmarkKind::FishingBoat, {44, 10}, 30},
                          {LandmarkKind::FishingBoat, {90, -40}, 110},
                          {LandmarkKind::SteelBridge, {156, -6}},
                          {LandmarkKind::Ghats, {70, 170}, 184},
                          {LandmarkKind::Pavilion, {84, 212}, 210, 1.6f}},
            .avenue = 0.9f,
            .hills = 0,
            .peaks = 14,
            .seed = 72};
}

// The same river where the road turns to the side: it crosses between two bends.
TileDescription MakeRiverBend() {
    return {
        .name = "river-bend",
        .id = TerrainPrefabID::BottomRightCornor2,
        .roads = {{.course = {{bottom}, {{0, -230}, 170}, {{230, 0}, 170}, {right}},
                   .speedLimit = 50,
                   .narrowAfter = 230,
                   .narrowBefore = 230}},
        .forecourts = PutStations(-98, -112),
        .waters = {{.line = {{430, -420}, {270, -250}, {-40, 40}, {-200, 250}, {-430, 400}}, .reach = 92, .level = -5}},
        .landmarks = {{LandmarkKind::Ghats, {-8, -176}, 49},
                      {LandmarkKind::TempleTower, {-57, -140}, 75},
                      {LandmarkKind::FishingBoat, {39, -123}, 115},
                      {LandmarkKind::FishingBoat, {47, -89}, 140},
                      {LandmarkKind::FishingBoat, {153, -139}, 75},
                      {LandmarkKind::FishingBoat, {150, -207}, 155},
                      {LandmarkKind::SteelBridge, {225, -225}, 45},
                      {LandmarkKind::Ghats, {256, -72}, 229},
                      {LandmarkKind::Pavilion, {296, -53}, 255, 1.6f}},
        .avenue = 0.9f,
        .hills = 0,
        .peaks = 14,
        .seed = 85};
}

// The highway squeezes through a village on market day.
TileDescription MakeVillage() {
    return {.name = "village",
            .id = TerrainPrefabID::Single_Entry_Exit_2,
            .roads = {{.course = {{bottom}, {{0, -170}, 190}, {{-46, 10}, 150}, {{0, 190}, 190}, {top}},
                       .speedLimit = 60,
                       .townFrom = 330,
                       .townTo = 712,
                       .townLimit = 40,
                       .zebras = {430, 610},
                       .narrowAfter = 236,
                       .narrowBefore = 240}},
            .forecourts = PutStations(-112, -98),
            .parks = {{{40, -20}, 24, true}},
            .townReach = 215,
            .hills = 2,
            .seed = 73};
}

TileDescription MakeCoast() {
    return {.name = "coast",
            .id = TerrainPrefabID::Single_Entry_Exit_3,
            .roads = {{.course = {{bottom},
                                  {{0, -330}, 260, 2},
                                  {{56, -150}, 220, 4},
                                  {{30, 110}, 300, 4},
                                  {{0, 330}, 260, 2},
                                  {top}},
                       .speedLimit = 60,
                       .narrowAfter = 236,
                       .narrowBefore = 236}},
            .forecourts = PutStations(112, 98),
            .waters = {{.line = {{480, -900}, {455, -150}, {440, 120}, {480, 900}},
                        .reach = 374,
                        .level = 0.15f,
                        .slope = 0.07f,
                        .isSalty = true}},
            .landmarks = {{LandmarkKind::Lighthouse, {62, 250}, 250},
                          {LandmarkKind::BeachedBoat, {70, -210}, 60},
                          {LandmarkKind::BeachedBoat, {71, -201}, 75},
                          {LandmarkKind::BeachedBoat, {73, -190}, 66},
                          {LandmarkKind::BeachedBoat, {61, 30}, 80},
                          {LandmarkKind::BeachedBoat, {60, 40}, 62},
                          {LandmarkKind::FishingBoat, {92, -40}, 15},
                          {LandmarkKind::FishingBoat, {135, -100}, 20},
                          {LandmarkKind::FishingBoat, {160, -30}, 200},
                          {LandmarkKind::FishingBoat, {150, 60}, 340},
                          {LandmarkKind::FishingBoat, {230, 20}, 40},
                          {LandmarkKind::FishingBoat, {210, 170}, 150}},
            .landscapes = {TerrainPresetType::Coastal},
            .hills = 0,
            .seed = 74};
}

// Round a headland, with the sea before those who drive.
TileDescription MakeCoastBend() {
    return {.name = "coast-bend",
            .id = TerrainPrefabID::BottomRightCornor3,
            .roads = {{.course = {{bottom}, {{0, 0}, 340}, {right}},
                       .speedLimit = 60,
                       .narrowAfter = 236,
                       .narrowBefore = 236}},
            .forecourts = PutStations(-112, -98),
            .waters = {{.line = {{-900, -1400},
                                 {-895, -430},
                                 {-825, -28},
                                 {-698, 259},
                                 {-501, 501},
                                 {-259, 698},
                                 {28, 825},
                                 {430, 895},
                                 {1400, 900}},
                        .reach = 800,
                        .level = 0.15f,
                        .slope = 0.07f,
                        .isSalty = true}},
            .landmarks = {{LandmarkKind::Lighthouse, {268, 58}, 170},
                          {LandmarkKind::BeachedBoat, {45, -123}, 306},
                          {LandmarkKind::BeachedBoat, {52, -115}, 318},
                          {LandmarkKind::BeachedBoat, {60, -107}, 300},
                          {LandmarkKind::BeachedBoat, {168, -17}, 330},
                          {LandmarkKind::BeachedBoat, {177, -8}, 345},
                          {LandmarkKind::FishingBoat, {-40, -60}, 285},
                          {LandmarkKind::FishingBoat, {0, 10}, 290},
                          {LandmarkKind::FishingBoat, {64, 30}, 110},
                          {LandmarkKind::FishingBoat, {-120, -160}, 250},
                          {LandmarkKind::FishingBoat, {150, 110}, 310},
                          {LandmarkKind::FishingBoat, {30, 150}, 60}},
            .landscapes = {TerrainPresetType::Coastal},
            .hills = 0,
            .seed = 86};
}

TileDescription MakeForest() {
    return {.name = "forest",
            .id = TerrainPrefabID::Single_Entry_Exit_4,
            .roads = {{.course = {{bottom},
                                  {{0, -350}, 170, 3},
                                  {{-70, -190}, 115, 9},
                                  {{60, 0}, 115, 4},
                                  {{-50, 190}, 115, 10},
                                  {{0, 360}, 190, 3},
                                  {top}},
                       .speedLimit = 60,
                       .narrowAfter = 60,
                       .narrowBefore = 60}},
            .landscapes = {TerrainPresetType::Very_Green, TerrainPresetType::Green, TerrainPresetType::Light_Green},
            .woods = 0.8f,
            .avenue = 0.2f,
            .hills = 2,
            .seed = 75};
}

TileDescription MakeForestBend() {
    return {.name = "forest-bend",
            .id = TerrainPrefabID::BottomLeftCornor,
            .roads = {{.course = {{bottom}, {{0, -300}, 170, 4}, {{70, -90}, 110, 10}, {{200, 0}, 130, 5}, {right}},
                       .speedLimit = 60,
                       .narrowAfter = 60,
                       .narrowBefore = 60}},
            .landscapes = {TerrainPresetType::Very_Green, TerrainPresetType::Green, TerrainPresetType::Light_Green},
            .woods = 0.8f,
            .avenue = 0.2f,
            .hills = 2,
            .seed = 80};
}

// Round a lake with a temple in it.
TileDescription MakeLake() {
    return {.name = "lake",
            .id = TerrainPrefabID::Single_Entry_Exit_5,
            .roads = {{.course = {{bottom},
                                  {{0, -330}, 200, 2},
                                  {{120, -150}, 170, 2.5f},
                                  {{120, 130}, 170, 2.5f},
                                  {{0, 320}, 200, 2},
                                  {top}},
                       .speedLimit = 60,
                       .narrowAfter = 236,
                       .narrowBefore = 236}},
            .forecourts = PutStations(-98, -112),
            .waters = {{.line = {{-210, -120}, {-120, -60}, {-110, 40}, {-200, 120}},
                        .reach = 213,
                        .level = -1,
                        .slope = 0.25f}},
            .landmarks = {{LandmarkKind::WaterTemple, {2, 30}, 110, 1.25f},
                          {LandmarkKind::Houseboat, {50, -22}, 8},
                          {LandmarkKind::Houseboat, {40, 92}, 200},
                          {LandmarkKind::Houseboat, {-10, -66}, 60},
                          {LandmarkKind::FishingBoat, {32, -70}, 30},
                          {LandmarkKind::FishingBoat, {20, -92}, 70},
                          {LandmarkKind::FishingBoat, {-40, 100}, 10}},
            .avenue = 0.6f,
            .hills = 0,
            .peaks = 70,
            .seed = 76};
}

// Round the lake to the side, with its temple before those who drive.
TileDescription MakeLakeBend() {
    return {.name = "lake-bend",
            .id = TerrainPrefabID::BottomRightCornor4,
            .roads = {{.course = {{bottom}, {{0, 0}, 340}, {right}},
                       .speedLimit = 60,
                       .narrowAfter = 236,
                       .narrowBefore = 236}},
            .forecourts = PutStations(112, 98),
            .waters = {{.line = {{-211, -203}, {-143, -61}, {-49, 49}, {61, 143}, {203, 211}},
                        .reach = 170,
                        .level = -1,
                        .slope = 0.25f}},
            .landmarks = {{LandmarkKind::WaterTemple, {70, 5}, 142, 1.25f},
                          {LandmarkKind::Houseboat, {-54, -122}, 35},
                          {LandmarkKind::Houseboat, {164, 96}, 70},
                          {LandmarkKind::Houseboat, {-56, 56}, 120},
                          {LandmarkKind::FishingBoat, {20, -81}, 50},
                          {LandmarkKind::FishingBoat, {139, 23}, 80},
                          {LandmarkKind::FishingBoat, {-54, -181}, 10}},
            .avenue = 0.6f,
            .hills = 0,
            .peaks = 70,
            .seed = 87};
}

TileDescription MakeWindFarm() {
    TileDescription tile{
        .name = "wind-farm",
        .id = TerrainPrefabID::Plus2,
        .roads = {{.course = {{bottom}, {{0, -290}, 420, 4}, {{-60, 0}, 380, 19}, {{0, 300}, 420, 4}, {top}}}},
        .forecourts = PutStations(250, 520),
        .landscapes = {TerrainPresetType::Dry, TerrainPresetType::Deccan, TerrainPresetType::Light_Green},
        .avenue = 0.1f,
        .hills = 3,
        .seed = 77};
    for (const Vector2 place : {Vector2{-62, -330},
                                {52, -190},
                                {-118, -90},
                                {24, 20},
                                {-122, 110},
                                {66, 210},
                                {-70, 330},
                                {190, -290},
                                {170, -70},
                                {210, 120},
                                {-240, -200},
                                {-260, 20},
                                {-230, 230},
                                {200, 350}}) {
        tile.landmarks.push_back({LandmarkKind::WindTurbine, place, 205, 1.1f});
    }
    return tile;
}

// Below a railway.
TileDescription MakeViaductRoad() {
    return {.name = "viaduct",
            .id = TerrainPrefabID::Plus3,
            .roads = {{.course = {{bottom}, {{0, -300}, 420}, {{60, -60}, 300}, {{0, 200}, 420}, {top}}}},
            .forecourts = PutStations(-160, -130),
            .landmarks = {{LandmarkKind::Viaduct, {31, 60}, 12}},
            .hills = 2,
            .peaks = 40,
            .seed = 78};
}

} // namespace

std::vector<TileDescription> DescribeScenicRoads() {
    return {MakeRiver(),    MakeVillage(),     MakeCoast(),     MakeForest(),    MakeForestBend(), MakeLake(),
            MakeWindFarm(), MakeViaductRoad(), MakeRiverBend(), MakeCoastBend(), MakeLakeBend()};
}

} // namespace world
