#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/StateBoards.h"
#include "game/world/builders/StateLooks.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/map/WorldMap.h"
#include "game/world/names/LocalizationManager.h"
#include "game/world/regions/AreaTypeData.h"
#include "game/world/streaming/AssignedTerrainInfo.h"
#include "game/world/streaming/RouteLooks.h"
#include "game/world/tiles/dressing/CityBoards.h"
#include "game/world/tiles/markers/TileBoard.h"

#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>

using namespace engine;
using namespace world;
using Side = TerrainMergeDirection;

TEST(RouteLooks, EachBoardNamesTheCityToWhichItsRoadLeads) {
    struct Stop {
        const char* place;
        TerrainType type;
        Side entry, exit;
        int rotation;
    };
    const Stop stops[] = {{"Vellore", TerrainType::CitySmall, Side::None, Side::Top, 0},
                          {"NH_2", TerrainType::Highway, Side::Bottom, Side::Right, 180},
                          {"Krishnagiri", TerrainType::CitySmall, Side::Left, Side::Top, 90},
                          {"Bengaluru", TerrainType::CityLarge, Side::Bottom, Side::None, 0}};
    std::vector<Ref<AssignedTerrainInfo>> route;
    for (const Stop& stop : stops) {
        auto& info = SceneObject::Create(stop.place).AddComponent<AssignedTerrainInfo>();
        info.terrainID = stop.place;
        info.terrainType = stop.type;
        info.entryDirection = stop.entry;
        info.exitDirection = stop.exit;
        info.rotation = stop.rotation;
        route.push_back(&info);
    }
    // Boards speak the language of where they stand: here the border lies before Krishnagiri.
    route[1]->GetObject().AddComponent<AreaTypeItem>().area = {AreaType::State, static_cast<int>(StateID::Karnataka)};
    const StateID states[] = {StateID::Tamil_Nadu, StateID::Karnataka, StateID::Tamil_Nadu, StateID::Karnataka};
    RouteLooks looks;
    looks.Begin(route);

    // The board's side is that of the tile as it was designed, before it was turned.
    struct Case {
        std::size_t tile;
        Side exit;
        CityID city;
    };
    const Case cases[] = {
        {0, Side::None, CityID::Vellore},       {0, Side::Top, CityID::Krishnagiri},
        {1, Side::Top, CityID::Vellore},        {1, Side::Left, CityID::Krishnagiri},
        {2, Side::None, CityID::Krishnagiri},   {2, Side::Left, CityID::Bengaluru},
        {2, Side::Bottom, CityID::Vellore},     {2, Side::Top, CityID::Salem}, // where the route doesn't go
        {3, Side::Bottom, CityID::Krishnagiri}, {3, Side::None, CityID::Bengaluru},
    };
    for (const Case& each : cases) {
        SceneObject& tile = SceneObject::Create("Tile");
        SceneObject& board = tile.AddChild("Boards").AddChild("Face");
        board.AddComponent<MeshRenderer>();
        board.AddComponent<TileBoard>().exit = each.exit;
        tile.SetActive(false); // as long as it is being laid
        looks.NameBoards(tile, *route[each.tile]);
        EXPECT_EQ(board.GetComponent<MeshRenderer>()->materials,
                  std::vector<std::shared_ptr<Material>>{GetCityBoards(each.city, states[each.tile])})
            << "tile " << each.tile << ", " << ToText(each.exit);
    }
    World::Clear();
}

// Krishnagiri lies on the way from Salem to Bengaluru, so that no other road leads there.
TEST(RouteLooks, PanelsOverAJunctionNameEachCityOnceAndGoWhenThereIsNone) {
    std::vector<Ref<AssignedTerrainInfo>> route;
    for (const char* city : {"Salem", "Bengaluru"}) {
        auto& info = SceneObject::Create(city).AddComponent<AssignedTerrainInfo>();
        info.terrainID = city;
        info.terrainType = TerrainType::CityLarge;
        info.exitDirection = Side::Left;
        route.push_back(&info);
    }
    RouteLooks looks;
    looks.Begin(route);
    SceneObject& tile = SceneObject::Create("Tile");
    SceneObject& boards = tile.AddChild("Boards");
    for (const Side side : {Side::Left, Side::Top, Side::Right, Side::Bottom, Side::Top}) {
        SceneObject& panel = boards.AddChild("Panel");
        panel.AddComponent<MeshRenderer>();
        panel.AddComponent<TileBoard>().exit = side;
        panel.GetComponent<TileBoard>()->needsCity = true;
    }
    looks.NameBoards(tile, *route[0]);
    const CityID expected[] = {CityID::Bengaluru, CityID::Mysore, CityID::Attur, CityID::Default, CityID::Mysore};
    for (int i = 0; i < 5; ++i) {
        const SceneObject& panel = boards.GetChild(i);
        EXPECT_EQ(panel.GetComponent<MeshRenderer>()->materials[0], GetCityBoards(expected[i], StateID::Tamil_Nadu))
            << i;
        EXPECT_EQ(panel.IsActive(), expected[i] != CityID::Default) << i;
    }
    World::Clear();
}

TEST(RouteLooks, EveryCityOfTheMapHasItsTables) {
    const StateLooks& looks = StateLooks::Get();
    std::set<LanguageType> languages; // of the boards that may name a city
    std::map<std::string, StateID> plates;
    for (const MapCity& city : WorldMap::Get().cities) {
        const std::string& plate = looks.GetLook(city.state).words.plate;
        EXPECT_EQ(plates.try_emplace(plate, city.state).first->second, city.state)
            << "vehicles of two states wear " << plate;
        languages.insert(LocalizationManager::GetLanguage(city.state));
        EXPECT_NE(looks.Find(city.state), 0u) << ToText(city.state) << " has no shop signs in StateLooks.json";
    }
    languages.erase(LanguageType::English); // needs no table
    for (const MapCity& city : WorldMap::Get().cities) {
        for (const LanguageType language : languages) {
            EXPECT_NE(LocalizationManager::GetRegionalName(ToText(city.city), language), "")
                << ToText(city.city) << " is missing in content/World/Names/" << ToText(language) << ".json";
        }
    }
    EXPECT_EQ(looks.Find(StateID::Sikkim), 0u) << "states without a look take the default one";
}

// He turns back while the words of the first state are still being painted.
TEST(StateBoards, WhoTurnsRoundAtABorderReadsTheWordsOfWhereHeIs) {
    const auto paintGround = [](const StateLook& /*look*/, int /*layer*/) {
        return SurfacePainter(16, Color::Black(), 1);
    };
    const auto write = [](SurfacePainter& painter, const StateLook& look, int layer, int text) {
        const auto letter = static_cast<float>(look.words.plate.at(static_cast<std::size_t>(text))) / 255.0f;
        painter.Rect({0.5f * static_cast<float>(text), 0}, {0.5f * static_cast<float>(text + 1), 1},
                     Color{letter, layer == 1 ? 1.0f : 0.0f, 0, 1});
    };
    const auto boards = MakeStateBoards({.width = 16,
                                         .height = 16,
                                         .layers = 2,
                                         .textsPerLayer = 2,
                                         .settings = {.isSrgb = false},
                                         .paint = paintGround,
                                         .write = write});
    ShowStateBoards(StateID::Kerala);
    World::Step();
    ShowStateBoards(StateID::Punjab);
    World::StepFor(1);
    for (const int layer : {0, 1}) {
        const Picture picture = boards->Read(layer);
        const std::string plate{static_cast<char>(std::lround(picture.GetPixel(3, 8).r * 255)),
                                static_cast<char>(std::lround(picture.GetPixel(12, 8).r * 255))};
        EXPECT_EQ(plate, "PB") << "layer " << layer;
        EXPECT_EQ(picture.GetPixel(3, 8).g > 0.5f, layer == 1);
    }
    EXPECT_EQ(GetShownLook().words.plate, "PB");
    World::Clear();
}

// The company moves, and its buses are on the road already.
TEST(StateBoards, PlatesOfThePlayersBusesAreThoseOfHisHome) {
    const auto readBoards = [] {
        return GetTownMaterial()->values.GetTexture("_Surfaces")->Read(static_cast<int>(Surface::BusBoards)).rgba;
    };
    RegisterBuses(StateID::Kerala);
    const auto inKerala = readBoards();
    RegisterBuses(StateID::Punjab);
    EXPECT_NE(readBoards(), inKerala);
    ShowStateBoards(StateID::Kerala); // only a ride there
    World::StepFor(1);
    EXPECT_NE(readBoards(), inKerala);
    RegisterBuses(StateID::Kerala);
    EXPECT_EQ(readBoards(), inKerala);
    World::Clear();
}

TEST(LocalizationManager, NamesCitiesInTheLanguageOfTheState) {
    const auto name = [](const char* city, StateID state) {
        return LocalizationManager::GetRegionalName(city, LocalizationManager::GetLanguage(state));
    };
    EXPECT_EQ(name("Salem", StateID::Tamil_Nadu), "சேலம்");
    EXPECT_EQ(name("Salem", StateID::Karnataka), "ಸೇಲಂ");
    EXPECT_EQ(name("Salem", StateID::Telangana), "సేలం");
    EXPECT_EQ(name("Salem", StateID::Delhi), "सेलम");
    EXPECT_EQ(name("Happy", StateID::Delhi), "शुभ यात्रा") << "a part of the name is enough in Hindi";
    EXPECT_EQ(name("Salem", StateID::Sikkim), "") << "English";
    EXPECT_EQ(name("Salem", StateID::Default), "");
    const LogRecorder log;
    EXPECT_EQ(name("Udaipur", StateID::Karnataka), "");
    EXPECT_TRUE(log.Contains("\"Udaipur\" has no name in Kannada"));
}
