#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/StateLooks.h"
#include "game/world/map/WorldMap.h"
#include "game/world/streaming/AssignedTerrainInfo.h"
#include "game/world/streaming/RouteLooks.h"
#include "game/world/tiles/dressing/CityBoards.h"
#include "game/world/tiles/dressing/TownTables.h"
#include "game/world/tiles/markers/TileBoard.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace world;
using Side = TerrainMergeDirection;

TEST(RouteLooks, EachBoardNamesTheCityToWhichItsRoadLeads) {
    World::Clear();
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
                  std::vector<std::shared_ptr<Material>>{GetCityBoards(each.city)})
            << "tile " << each.tile << ", " << ToText(each.exit);
    }
    World::Clear();
}

TEST(RouteLooks, EveryCityOfTheMapHasItsTables) {
    const StateLooks& looks = StateLooks::Get();
    for (const MapCity& city : Resources::Load<WorldMap>("World/Map")->cities) {
        SCOPED_TRACE(ToText(city.city));
        EXPECT_NE(looks.GetLocalName(city.city), "");
        EXPECT_EQ(looks.states[looks.Find(city.state)].state, city.state);
        EXPECT_EQ(TownTables::Find(city.size).size, city.size);
    }
    EXPECT_EQ(looks.Find(StateID::Kerala), 0u) << "states without a look take the default one";
}
