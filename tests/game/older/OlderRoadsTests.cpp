/*
 * Checks how the older roads are laid, loaded and dressed, on the real map and its tables.
 * TileLaying turns a path of places into tiles, whose sides must meet and whose lanes must let a
 * bus through. TerrainLoader then keeps the tiles near a target loaded, with DummyTerrainLoader
 * filling in roads beside the way. MapModifier puts houses, props and trees on a tile and notes
 * the houses in RouteSaveData, but only for a place that has a saved route. The three fixtures
 * follow these stages, and the one for loading builds on the one for laying.
 */
#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/StaticTile.h"
#include "engine/render/MeshRenderer.h"
#include "game/career/places/BusPlaces.h"
#include "game/devtools/proving/SignalController.h"
#include "game/older/roads/DummyTerrainLoader.h"
#include "game/older/roads/FactoryModifer.h"
#include "game/older/roads/MapModifier.h"
#include "game/older/roads/TerrainAdDisplayManager.h"
#include "game/older/roads/TerrainLoader.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/world/dressing/SceneAssetModifier.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/roads/BuildingIdentifier.h"
#include "game/world/routes/RouteSaveData.h"
#include "game/world/routes/TileWay.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/career/CareerTest.h"

#include <cmath>
#include <set>
#include <tuple>

using namespace engine;
using namespace devtools;
using namespace older;
using namespace world;
using Directions = TerrainMergeDirectionsHelper;
using Side = TerrainMergeDirection;

// The real map, with tiles on which nothing stands.
class OlderRoadsTest : public career::CareerTest {
protected:
    // Under the scene index of each prefab stands a scene with just a TerrainRoot, so tiles can be
    // loaded by index without their houses. The map is initialized last, before any test asks it
    // for a path.
    void SetUp() override {
        for (const Ref<TerrainPrefab>& prefab : TerrainPrefabInfo::Load()->GetTerrainPrefabs()) {
            Scenes::Register({.buildIndex = prefab->GetSceneIndex(), .name = "tile", .build = [](Scene& scene) {
                                  scene.AddObject("Tile").AddComponent<TerrainRoot>();
                              }});
        }
        map = Instantiate(*Resources::LoadTemplate("World/Map Places")).GetComponent<RouteInfo>();
        map->Init();
    }

    // Looks up the path between two places, turns its nodes into terrain items and has them laid
    // in that order. With the default input the saved tiles take part; the tests that want a fresh
    // laying switch that off.
    TileLaying::Tiles Lay(TerrainID from, TerrainID to, const TerrainLoaderInput& input = {}) {
        NodePath path;
        map->TryGetPathInstant(from, to, path);
        std::vector<TileLaying::Place> places;
        for (const Ref<NodeItem>& node : path) {
            places.push_back(node->GetComponent<TerrainItem>());
        }
        return TileLaying(input).Lay(places);
    }

    // One line of text per tile, so that two layings can be compared whole and a failure prints
    // which place differs.
    static std::vector<std::string> Describe(const TileLaying::Tiles& tiles) {
        std::vector<std::string> layouts;
        for (const TerrainGenData& tile : tiles) {
            layouts.push_back(tile.terrainID + " " + tile.GetLayout());
        }
        return layouts;
    }

    Ref<RouteInfo> map;
};

TEST_F(OlderRoadsTest, EachPlaceOfTheWayGetsATileThatItsRoadRunsThrough) {
    RouteInfo::Places cities;
    map->TryGetAllCitiesTerrainItem(cities);
    std::set<std::tuple<std::string, int, Side, Side>> seen; // tiles, as they lie and are passed
    // One counter runs through all ordered pairs: with 3 cities, 5 means from 5 / 3 = 1 to 5 % 3 =
    // 2. A city paired with itself is among them and has to give a tile too.
    for (std::size_t i = 0; i < cities.size() * cities.size(); ++i) {
        const std::string &from = cities[i / cities.size()]->terrainID, &to = cities[i % cities.size()]->terrainID;
        SCOPED_TRACE(from + " to " + to);
        const TileLaying::Tiles tiles =
            Lay(ZelIdShims::ToTerrainID(from), ZelIdShims::ToTerrainID(to), {.useSaveData = false});
        ASSERT_FALSE(tiles.empty());
        EXPECT_EQ(tiles.back().terrainID, to) << "the road ends before it";
        std::set<std::pair<int, int>> cells;
        // The side by which the tile before was left. None stands for no road, so the first tile
        // has no entry and the last no exit.
        Side last = Side::None;
        for (const TerrainGenData& tile : tiles) {
            EXPECT_TRUE(cells.emplace(tile.position.x, tile.position.y).second) << tile.terrainID << " lies on another";
            // Two neighbours share an edge: a tile that is left by one side is followed by one
            // entered from the opposite side.
            EXPECT_EQ(tile.entryDirection, last == Side::None ? last : Directions::GetOppositeDirection(last));
            last = tile.exitDirection;
            const TerrainPrefabData& variant = *tile.terrainPrefabData;
            // Searching a way through a plan is the costly part, so each tile is searched once for
            // each turn and pair of sides. A city paired with itself is left out, as no road
            // enters or leaves it.
            if (from != to &&
                seen.emplace(variant.terrainPrefabID, variant.rotation, tile.entryDirection, last).second) {
                const TilePlan& plan = *TileTemplates::GetPlan(FindTileByID(variant.terrainPrefabID)->name);
                const std::vector<int> way = TileWay::Find(plan, variant.rotation, tile.entryDirection, last).waypoints;
                EXPECT_FALSE(way.empty())
                    << "no bus gets through " << plan.description.name << " at " << tile.terrainID;
                // Only a tile in the middle of the way is held to this. The first and the last may
                // use service lanes, as the bus starts or ends there.
                const bool isPassing = tile.entryDirection != Side::None && last != Side::None;
                EXPECT_FALSE(isPassing &&
                             std::ranges::any_of(way, [&](int each) { return plan.lanes.At(each).isServiceLane; }))
                    << "through a yard of " << plan.description.name;
            }
        }
        EXPECT_EQ(last, Side::None);
    }
}

TEST_F(OlderRoadsTest, APlaceKeepsItsTileOnWhateverWay) {
    const std::vector<std::string> first = Describe(Lay(TerrainID::Chennai, TerrainID::Madurai));
    Restart();
    EXPECT_EQ(Describe(Lay(TerrainID::Chennai, TerrainID::Madurai)), first);

    // Vellore lies on the way just laid, so its tile is in the record by now.
    ASSERT_TRUE(RouteSaveData::Instance()->TryGetRouteSaveItem("Vellore"));
    // A copy, so that laying the second way can't change what it is compared with.
    const RouteSaveItemData vellore = *RouteSaveData::Instance()->TryGetRouteSaveItem("Vellore");
    const TileLaying::Tiles other = Lay(TerrainID::Vellore, TerrainID::Bengaluru);
    EXPECT_EQ(other[0].terrainPrefabData->terrainPrefabID, vellore.terrainPrefabID);
    EXPECT_EQ(other[0].terrainPrefabData->rotation, vellore.rotation);
}

TEST_F(OlderRoadsTest, WhereNothingFitsTheRoadEnds) {
    // Lays three given tiles, of which only the middle one varies, and returns how many were laid
    // before the road ended.
    const auto lay = [this](int sceneOfHighway) {
        std::vector<std::pair<TileLaying::Place, FirstLevelRouteItem>> items;
        for (const FirstLevelRouteItem& item :
             {FirstLevelRouteItem{TerrainID::Chennai, GetTileSceneIndex("city"), Side::Left},
              {TerrainID::NH_1, sceneOfHighway, Side::Left},
              {TerrainID::Vellore, GetTileSceneIndex("market-town"), Side::Bottom}}) {
            TileLaying::Place place;
            map->TryGetTerrainItem(item.terrainID, place);
            items.emplace_back(place, item);
        }
        return TileLaying({.useSaveData = false}).LayPredefined(items).size();
    };
    // Has to exist before the first laying, as the count of errors below speaks of what was logged
    // since.
    LogRecorder log;
    EXPECT_EQ(lay(GetTileSceneIndex("highway")), 3u);
    EXPECT_EQ(log.CountErrors(), 0);
    // Chennai alone is left: the tile that doesn't fit is dropped, and Vellore behind it isn't
    // laid either.
    EXPECT_EQ(lay(GetTileSceneIndex("bend")), 1u) << "a bend doesn't lead straight on";
    EXPECT_TRUE(log.Contains("doesn't fit at NH_1"));
    EXPECT_EQ(lay(-1), 1u);
}

// --- What is loaded ---

class OlderStreamTest : public OlderRoadsTest {
protected:
    void SetUp() override {
        // The base makes the map, which the path at the end of this method needs.
        OlderRoadsTest::SetUp();
        target = &SceneObject::Create("Bus").AddComponent<CustomBounds>();
        target->bounds.extents = {1100, 1100, 1100};
        loader = &SceneObject::Create("Loader").AddComponent<TerrainLoader>();
        (void)map->InitializePath(TerrainID::Chennai, TerrainID::Madurai);
    }

    // One letter for each tile of the way, in its order: "xx-------" means nine tiles with the
    // first two loaded.
    std::string GetLoaded() const {
        std::string loaded;
        for (const BoundsAndTerrainInfo& tile : loader->GetBoundsAndTerrainInfos()) {
            loaded += tile.assignedTerrainInfo->loadedScene ? 'x' : '-';
        }
        return loaded;
    }

    // Puts the target on the tile in one leap and then gives the loader time to react. Seconds
    // counts, as loading and letting go take a while.
    void DriveTo(int tile, double seconds) {
        const auto& place = loader->GetBoundsAndTerrainInfos()[static_cast<std::size_t>(tile)].assignedTerrainInfo;
        target->GetObject().SetPosition(place->GetObject().GetPosition());
        World::StepFor(seconds);
    }

    Ref<CustomBounds> target;
    Ref<TerrainLoader> loader;
};

TEST_F(OlderStreamTest, TheTileThatOneIsOnAndItsNeighboursOnTheWayAreThere) {
    loader->Initialize(map->GetFullRoute(), target, {});
    // Initialize only sets the tiles out; the loader follows the target after this call.
    loader->SetUpdateBool();
    World::StepFor(1);
    EXPECT_EQ(GetLoaded(), "xx-------") << "the third one is touched, but not next to it";
    DriveTo(1, 1);
    EXPECT_EQ(GetLoaded(), "xxx------");
    DriveTo(2, 1);
    // One second on the third tile is just a stop on the way. The 12 seconds on the fourth are for
    // the first tile to be let go.
    DriveTo(3, 12);
    EXPECT_EQ(GetLoaded(), "-xxxx----") << "behind the bend the second one is near";
}

TEST_F(OlderStreamTest, RoadsThatTheWayDoesntTakeGoOnBesideIt) {
    auto& fillers = loader->GetObject().AddComponent<DummyTerrainLoader>();
    fillers.dummyRoadDatas = {{ConnectingRoadType::FourLane, "Vertical"}};
    loader->Initialize(map->GetFullRoute(), target, {});
    // Comes after the loader's own Initialize, because the fillers are placed around the tiles
    // that it has set out.
    fillers.Initialize(loader, target);
    const std::vector<BoundsAndTerrainInfo>& way = loader->GetBoundsAndTerrainInfos();
    for (const BoundsAndTerrainInfo& tile : way) {
        fillers.InitializeDummyTerrain(*tile.assignedTerrainInfo);
    }
    std::set<std::pair<int, int>> cells;
    // Notes the cell of a tile and returns false if it was taken. Rounding matters: a place of
    // 2.9999 tiles has to count as cell 3, not 2.
    const auto add = [&](const BoundsAndTerrainInfo& tile) {
        const Vector3 place = tile.assignedTerrainInfo->GetObject().GetPosition() / tileSize;
        return cells.emplace(static_cast<int>(std::lround(place.x)), static_cast<int>(std::lround(place.z))).second;
    };
    // Also fills the set with the cells of the way, so the fillers below are checked against the
    // way as well as against one another.
    EXPECT_TRUE(std::ranges::all_of(way, add));
    ASSERT_GE(fillers.GetBoundsAndTerrainInfos().size(), 3u) << "of Chennai, whose roads lead to all sides";
    for (const BoundsAndTerrainInfo& filler : fillers.GetBoundsAndTerrainInfos()) {
        EXPECT_TRUE(add(filler)) << "two tiles in one cell";
        const AssignedTerrainInfo& info = *filler.assignedTerrainInfo;
        EXPECT_TRUE(
            TerrainGenData::HasMergeData(info.terrainMergeDatas, info.entryDirection, ConnectingRoadType::FourLane))
            << "its road doesn't meet that of " << info.terrainID;
        EXPECT_TRUE(fillers.TryGetModifierInputData(info.generatedTerrainID));
        EXPECT_FALSE(RouteSaveData::Instance()->TryGetMapHolders(info.generatedTerrainID))
            << "its houses would be written down as those of " << info.terrainID;
    }
    fillers.SetUpdateBool();
    World::StepFor(1);
    // The target hasn't moved from the start, so the first filler is near enough to be loaded and
    // the last is not.
    EXPECT_TRUE(fillers.GetBoundsAndTerrainInfos().front().assignedTerrainInfo->loadedScene);
    EXPECT_FALSE(fillers.GetBoundsAndTerrainInfos().back().assignedTerrainInfo->loadedScene);
}

TEST_F(OlderStreamTest, WhoMayBeInterruptedTakesABreakOnceATile) {
    // The popup has to exist, and one step has to pass, before its screen is fetched.
    ui::CommonPopup::Create();
    World::Step();
    const Ref<ui::ConfirmationScreen> popup = ui::CommonPopup::GetInstance()->GetConfirmationScreen();
    career::PlayerData::Instance()->canPlayAdAtTerrrainLoading = true;
    loader->terrainAdDisplayManager = &loader->GetObject().AddComponent<TerrainAdDisplayManager>();
    loader->Initialize(map->GetFullRoute(), target, {});
    loader->SetUpdateBool();
    World::StepFor(2);
    EXPECT_EQ(GetLoaded(), "xx-------");
    EXPECT_FALSE(popup->IsOpen()) << "in the first seconds";
    // Makes 22 seconds in all, enough to be past the first ones in which no break is offered. The
    // move to the next tile then brings it.
    World::StepFor(20);
    DriveTo(1, 1);
    ASSERT_TRUE(popup->IsOpen());
    // The game stands still while the question is open and goes on only after the answer.
    EXPECT_EQ(Time::GetScale(), 0);
    popup->ConformBtnFun();
    World::StepFor(1);
    EXPECT_EQ(Time::GetScale(), 1);
    // Asks the manager directly, without the loader; after the break just taken no second one may
    // open.
    loader->terrainAdDisplayManager->PlayAdOnTerrainLoading(TerrainID::Vellore);
    EXPECT_FALSE(popup->IsOpen());
}

// --- Dressing ---

class OlderDressingTest : public career::CareerTest {
protected:
    void SetUp() override {
        // Salem is the one place with inputs here, as a small city; Dress looks it up by this
        // name.
        inputs.Initialize({{"Salem", {AreaType::City, static_cast<int>(CityID::Salem)}, TerrainType::CitySmall}},
                          RegionSO::Get(), ResourceTableInfo::Get(), EnvironmentPresetInfo::Get());
    }
    // Builds a market town from its template, has it dressed as Salem and returns it when a second
    // of the world has passed. The stand given is the one asked for; None leaves the choice to the
    // inputs.
    SceneObject& Dress(ResourceID stand = ResourceID::None) {
        // Under a sleeping parent the new tile doesn't start its components. Expect has to be
        // called on the modifier before they wake, which SetActive(true) then lets them do.
        SceneObject& parent = SceneObject::Create("Asleep");
        parent.SetActive(false);
        SceneObject& tile = Instantiate(TileTemplates::Prepare("market-town"), {}, Quaternion::Identity(), &parent);
        tile.GetComponent<SceneAssetModifier>()->Expect();
        parent.SetActive(true);
        MapModifier& modifier = MapModifier::Add(tile);
        // Added before Init, so that the end of the dressing can't be missed.
        modifier.OnBuildingsCreated.Add(&tile, [this](MapModifier&) { ++timesFinished; });
        modifier.Init({"Salem", inputs.TryGetModifierInputData("Salem"), {}, stand});
        World::StepFor(1);
        return tile;
    }

    // Each mesh becomes its x, its z and the address of its mesh, which tells houses apart within
    // one run but not between runs. A multiset, since the order of creation doesn't matter and two
    // equal things must count twice.
    static std::multiset<std::string> Describe(const SceneObject& tile, const char* layer) {
        std::multiset<std::string> things;
        for (const Ref<MeshRenderer>& renderer : tile.FindChild(layer)->GetComponentsInChildren<MeshRenderer>()) {
            const Vector3 place = renderer->GetObject().GetPosition();
            things.insert(std::to_string(place.x) + " " + std::to_string(place.z) + " " +
                          std::to_string(reinterpret_cast<std::uintptr_t>(renderer->mesh.get())));
        }
        return things;
    }

    GOModifierInputGenerator inputs;
    int timesFinished = 0;
};

TEST_F(OlderDressingTest, ATownHasTheSameHousesWhenItIsDressedAgain) {
    // Houses are only written down for a place with a saved route, and the second dressing is to
    // find them there.
    RouteSaveData::Instance()->SaveRoute("Salem", "Plus4", Side::Top, "", 0);
    SceneObject& tile = Dress();
    EXPECT_EQ(timesFinished, 1);
    const std::multiset<std::string> houses = Describe(tile, "Buildings");
    EXPECT_GT(houses.size(), 100u);
    EXPECT_GT(Describe(tile, "Props").size(), 20u);
    EXPECT_GT(Describe(tile, "Trees").size(), 100u);
    EXPECT_TRUE(tile.FindChild("Buildings")->GetComponent<StaticTile>()) << "one drives through houses";
    // The first tile has to be gone before the second is built in the same place.
    tile.DestroyNow();

    EXPECT_EQ(Describe(Dress(), "Buildings"), houses);
}

TEST_F(OlderDressingTest, WhatTheRecordSaysStandsThere) {
    RouteSaveData::Instance()->SaveRoute("Salem", "Plus4", Side::Top, "", 0);
    const std::vector<BuildingSlot>& plots = TileTemplates::GetPlan("market-town")->slots;
    // Only dressed so that a record gets written, which is then changed by hand.
    Dress().DestroyNow();
    std::vector<MapHoldersData> record = *RouteSaveData::Instance()->TryGetMapHolders("Salem");
    // In the order of holderID record[i] belongs to plots[i], which the comparison of plots below
    // relies on.
    std::ranges::sort(record, {}, &MapHoldersData::holderID);
    const auto isLike = [&](std::size_t i) { // another house on a plot of the same kind
        // Width, row and side of the 0.5 in density have to agree: 0.6 goes with 0.9, but 0.4
        // doesn't. The house must differ, or the swap would change nothing.
        return plots[i].width == plots[0].width && plots[i].isBehind == plots[0].isBehind &&
               (plots[i].density > 0.5f) == (plots[0].density > 0.5f) && record[i].resourceID != record[0].resourceID;
    };
    std::size_t other = 1;
    while (other < plots.size() && !isLike(other)) {
        ++other;
    }
    // The search may run off the end, and the swap below would then reach past the record.
    ASSERT_LT(other, plots.size());
    // Only the houses change places; each holderID stays with its plot.
    std::swap(record[0].resourceID, record[other].resourceID);
    RouteSaveData::Instance()->SaveMapHolders("Salem", record);
    Dress();
    std::vector<MapHoldersData> now = *RouteSaveData::Instance()->TryGetMapHolders("Salem");
    std::ranges::sort(now, {}, &MapHoldersData::holderID);
    // Compares house by house in the order of holderID, and fails too if the number of houses has
    // changed.
    EXPECT_TRUE(std::ranges::equal(now, record, {}, &MapHoldersData::resourceID, &MapHoldersData::resourceID));
}

TEST_F(OlderDressingTest, OneApproachOfAJunctionAfterTheOtherHasGreen) {
    SceneObject& tile = Dress();
    const auto approaches = tile.GetComponentsInChildren<SignalItem>();
    ASSERT_EQ(approaches.size(), 4u);
    std::set<ObjectId> went;
    // Four turns of 13.1 seconds, each with exactly one green. As the set holds four at the end,
    // no approach had its turn twice.
    for (int turn = 0; turn < 4; ++turn) {
        int green = 0;
        for (const Ref<SignalItem>& approach : approaches) {
            const bool isGreen = approach->state == SignalState::Green;
            green += isGreen ? 1 : 0;
            ASSERT_FALSE(approach->lamps->green.empty());
            for (const Ref<SceneObject>& lamp : approach->lamps->green) {
                // A lamp counts as lit only if its object is active and its mesh is drawn, and
                // that has to agree with the state both ways.
                EXPECT_EQ(lamp->IsActive() && lamp->GetComponentInChildren<MeshRenderer>()->IsEnabled(), isGreen);
            }
            if (isGreen) {
                went.insert(approach.GetId());
            }
        }
        EXPECT_EQ(green, 1);
        World::StepFor(13.1);
    }
    EXPECT_EQ(went.size(), 4u);
}

TEST_F(OlderDressingTest, OnlyTheStandThatABannerIsForFliesIt) {
    const auto stands = Resources::Load<career::FactoryInfo>("Career/Factories")->factoryDatas;
    const auto second = std::ranges::find(stands, ResourceID::BusStand_02, &career::FactoryItemSO::GetResourceID);
    ASSERT_NE(second, stands.end());
    SceneObject& tile = Dress(ResourceID::BusStand_02);
    tile.AddComponent<FactoryModifer>().Initialize(**second);
    for (const Ref<BuildingIdentifier>& stand : tile.GetComponentsInChildren<BuildingIdentifier>()) {
        // Counts the parts in the banner's colour: two on the stand that it is for, none on the
        // others.
        int colored = 0;
        for (const Ref<MeshRenderer>& part : stand->GetObject().GetComponentsInChildren<MeshRenderer>()) {
            colored += part->materials.at(0)->values.GetColor("_Color") == (*second)->GetFactoryColor() ? 1 : 0;
        }
        EXPECT_EQ(colored, stand->typeOfBuilding == ResourceID::BusStand_02 ? 2 : 0);
    }
}

TEST_F(OlderDressingTest, ATownGetsTheBusStandThatWasAskedFor) {
    const ResourceID own = inputs.TryGetModifierInputData("Salem")->yards.busStand;
    // Always another stand than the town's own: 03 becomes 02 and anything else becomes 03.
    // Otherwise the town would pass without heeding the wish.
    const ResourceID wanted = own == ResourceID::BusStand_03 ? ResourceID::BusStand_02 : ResourceID::BusStand_03;
    SceneObject& tile = Dress(wanted);
    const auto buildings = tile.GetComponentsInChildren<BuildingIdentifier>(true);
    EXPECT_EQ(std::ranges::count_if(
                  buildings,
                  [wanted](const Ref<BuildingIdentifier>& building) { return building->typeOfBuilding == wanted; }),
              1);
    // Unlike the tests above, this one saves no route for Salem before dressing it.
    EXPECT_FALSE(RouteSaveData::Instance()->TryGetMapHolders("Salem")) << "no way leads there, so nothing is kept";
}
