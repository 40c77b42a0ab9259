#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/SharedSeed.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/map/WorldMap.h"
#include "game/world/routes/CuratedTerrainGeneration.h"
#include "game/world/routes/DrivingTime.h"
#include "game/world/routes/RouteSaveData.h"
#include "game/world/routes/TerrainRouteGenerator.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/StoredRecords.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <span>
#include <tuple>

using namespace engine;
using namespace world;
using Side = TerrainMergeDirection;
using Helper = TerrainMergeDirectionsHelper;
using Route = TerrainRouteGenerator::Route;
using Code = TerrainRouteGenErrorCode;

class RouteTest : public testing::Test {
protected:
    void SetUp() override {
        WorldMap::RegisterResources();
        TerrainPrefabInfo::Register();
        SceneObject& root = Instantiate(*Resources::LoadTemplate("World/Map Places"));
        map = root.GetComponent<RouteInfo>();
        map->Init();
        map->TryGetAllCitiesTerrainItem(cities);
        generator = &TerrainRouteGenerator::Add(root, cities);
        generator->Init();
    }
    void TearDown() override {
        World::Clear();
        std::filesystem::remove_all(Files::GetDataFolder());
        foundation::saving::SaveTextFile::Reset();
    }

    TerrainRouteGenerator::Places GetPlaces(TerrainID from, TerrainID to) {
        NodePath path;
        map->TryGetPathInstant(from, to, path);
        TerrainRouteGenerator::Places places;
        for (const Ref<NodeItem>& node : path) {
            places.push_back(node->GetComponent<TerrainItem>());
        }
        return places;
    }

    Route Plan(TerrainID from, TerrainID to, int tiles, bool isStored = true, bool hasRestStop = false) {
        Route route;
        EXPECT_EQ(generator->TryGenerateTerrainGenData(GetPlaces(from, to), tiles, route, isStored, false, hasRestStop),
                  Code::None);
        return route;
    }

    Ref<RouteInfo> map;
    Ref<TerrainRouteGenerator> generator;
    RouteInfo::Places cities;
};

// What a job's card tells must be what its ride leads over, and nobody has ridden there yet.
TEST_F(RouteTest, IsForeseenWithoutATrace) {
    const TerrainRouteGenerator::Places way = GetPlaces(TerrainID::Chennai, TerrainID::Salem);
    const auto getTiles = [](const Route& route) {
        std::vector<std::string> tiles;
        std::ranges::transform(route, std::back_inserter(tiles), &TerrainGenData::GetLayout);
        return tiles;
    };
    const auto countTiles = [] {
        int count = 0;
        for (const TerrainSelectionData& tile : RouteSaveData::Instance()->terrainSelectionDatas) {
            count += tile.weight;
        }
        return count;
    };
    for (const int tiles : {7, 8}) { // the second time the stored way doesn't fit
        Route foreseen;
        {
            const SharedSeed seed(5);
            foreseen = generator->Foresee(way, tiles, true);
        }
        const int counted = tiles == 7 ? 0 : 7;
        EXPECT_EQ(countTiles(), counted);
        EXPECT_EQ(RouteSaveData::Instance()->terrainGenSaveData.size(), counted > 0);
        RouteSaveData::Instance()->ForgetRoute("Chennai", "Salem"); // as a ride does with one that doesn't fit
        const SharedSeed seed(5);
        EXPECT_EQ(getTiles(foreseen), getTiles(Plan(TerrainID::Chennai, TerrainID::Salem, tiles, true, true)));
        EXPECT_EQ(countTiles(), counted + tiles);
        EXPECT_EQ(getTiles(foreseen), getTiles(generator->Foresee(way, tiles, true))) << "it is stored now";
    }
}

TEST_F(RouteTest, TakesLongerOverHillsAndThroughSignals) {
    const TerrainPrefabVariants variants = TerrainPrefabInfo::Load()->GetAllTerrainPrefabData();
    const auto estimate = [&](std::initializer_list<std::pair<TerrainPrefabID, Side>> tiles) { // and their ways out
        Route route;
        Side entry = Side::None;
        for (const auto& [id, exit] : tiles) {
            TerrainGenData& tile = route.emplace_back();
            tile.terrainPrefabData = *std::ranges::find_if(
                variants, [&](const auto& each) { return each->terrainPrefabID == ToText(id) && each->rotation == 0; });
            tile.entryDirection = entry;
            tile.exitDirection = exit;
            entry = Helper::GetOppositeDirection(exit);
        }
        return EstimateDriving(route);
    };
    using enum TerrainPrefabID;
    const float plain = estimate({{Plus1, Side::Top}, {Vertical, Side::Top}, {Plus, Side::None}});
    const float hills = estimate({{Plus1, Side::Top}, {Horizontal, Side::Top}, {Plus, Side::None}});
    const float signals = estimate({{Plus1, Side::Bottom}, {Vertical, Side::Bottom}, {Plus, Side::None}});
    EXPECT_GT(plain, 100);
    EXPECT_LT(plain, 200);
    EXPECT_GT(hills, plain + 60) << "nearly twice as far, in bends";
    EXPECT_GT(signals, plain + 60) << "through both towns";
}

TEST(TileSides, TurnToTheRight) {
    const std::pair<Vector3, Side> cases[] = {{{1, 0, 1}, Side::Top},   {{0, 5, 0}, Side::Top},
                                              {{0, 0, 0}, Side::None},  {{3, 0, 1}, Side::Right},
                                              {{-3, 0, 1}, Side::Left}, {{0, 0, -1}, Side::Bottom}};
    for (const auto& [vector, side] : cases) {
        EXPECT_EQ(Helper::GetDirectionFromVector(vector), side);
    }
    TerrainPrefab& prefab = CreateAsset<TerrainPrefab>("End");
    prefab.terrainMergeDatas = {{Side::Left, ConnectingRoadType::FourLane, {-512, 0, 0}}};
    const Side sides[] = {Side::Left, Side::Top, Side::Right, Side::Bottom};
    const Vector3 places[] = {{-512, 0, 0}, {0, 0, 512}, {512, 0, 0}, {0, 0, -512}};
    const TerrainPrefabVariants variants = prefab.InitializeTerrainPrefabData();
    for (std::size_t i = 0; i < 4; ++i) {
        EXPECT_EQ(variants[i]->rotation, static_cast<int>(i) * 90);
        EXPECT_EQ(variants[i]->terrainMergeDatas[0].mergeDirection, sides[i]);
        EXPECT_LT(Distance(variants[i]->terrainMergeDatas[0].connectionPosition, places[i]), 0.01f);
    }
    EXPECT_EQ(prefab.GetRandomExitDirectionOtherThan(std::array{Side::Left}), Side::None);
    DestroyAsset(prefab);
}

// Between all cities, at all lengths, with a rest stop or without.
TEST_F(RouteTest, RunsOverTilesThatFitAndNeverIntoItself) {
    LogRecorder log;
    int tiles = 3;
    for (const auto& from : cities) {
        for (const auto& to : cities) {
            if (from == to) {
                continue;
            }
            tiles = tiles == 12 ? 3 : tiles + 1;
            const bool hasRestStop = tiles % 2 == 0;
            const Route route = Plan(*FromText<TerrainID>(from->terrainID), *FromText<TerrainID>(to->terrainID), tiles,
                                     false, hasRestStop);
            EXPECT_FALSE(TerrainRouteGenerator::CheckValidityAndLogErrorsIfAny(route, tiles, true));
            std::set<std::pair<int, int>> cells;
            for (std::size_t i = 0; i < route.size(); ++i) {
                const TerrainGenData& tile = route[i];
                EXPECT_TRUE(cells.emplace(tile.position.x, tile.position.y).second) << "two tiles in one cell";
                EXPECT_EQ(tile.hasRestStop, hasRestStop && static_cast<int>(i) == (tiles + 1) / 2 - 1);
                EXPECT_EQ(tile.terrainPrefabData->hasRestStop, tile.hasRestStop);
                EXPECT_NE(tile.areaTypeData, AreaTypeData());
                if (i > 0) {
                    const TerrainGenData& before = route[i - 1];
                    EXPECT_EQ(tile.entryDirection, Helper::GetOppositeDirection(before.exitDirection));
                    EXPECT_EQ(tile.position, before.position + Helper::GetDirectionVector2Int(before.exitDirection));
                    TerrainMergeData road;
                    EXPECT_TRUE(tile.terrainPrefabData->TryGetTerrainMergeData(tile.entryDirection, road));
                    EXPECT_TRUE(before.terrainPrefabData->TryGetTerrainMergeData(before.exitDirection, road));
                }
            }
        }
    }
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(RouteTest, TurnsBesideItsCitiesWhereThatIsAskedFor) {
    for (int ride = 0; ride < 12; ++ride) {
        Route route;
        ASSERT_EQ(generator->TryGenerateTerrainGenData(GetPlaces(TerrainID::Chennai, TerrainID::Salem), 5, route, false,
                                                       true, ride % 2 == 0),
                  Code::None);
        EXPECT_FALSE(TerrainRouteGenerator::CheckValidityAndLogErrorsIfAny(route, 5, true)) << "a tile is missing";
        for (const std::size_t beside : {1, 3}) {
            EXPECT_NE(route[beside].exitDirection, Helper::GetOppositeDirection(route[beside].entryDirection));
        }
    }
}

// Whatever the way, however short, with a rest stop or without: no bus runs dry or breaks down for good.
TEST_F(RouteTest, HasFuelAndAWorkshopAndClimbsToTownsInTheHills) {
    for (const auto& [from, to, town] :
         {std::tuple{TerrainID::Madurai, TerrainID::Kodaikanal, TerrainPresetType::Hill_Station},
          std::tuple{TerrainID::Chennai, TerrainID::Vellore, TerrainPresetType::Coastal},
          std::tuple{TerrainID::Salem, TerrainID::Attur, TerrainPresetType::Dry}}) {
        std::set<std::string> seen;
        for (int ride = 0; ride < 24; ++ride) {
            std::set<ForecourtKind> offered;
            const Route route = Plan(from, to, 3 + ride / 2 % 4, false, ride % 2 == 0);
            const TileDescription* last = nullptr;
            for (const TerrainGenData& tile : std::span(route).subspan(1, route.size() - 2)) {
                last = FindTileByID(tile.terrainPrefabData->terrainPrefabID);
                ASSERT_TRUE(last);
                seen.insert(last->name);
                for (const TileForecourt& court : last->forecourts) {
                    offered.insert(court.kind);
                }
            }
            EXPECT_TRUE(offered.contains(ForecourtKind::FuelStation)) // where buses are mended, too
                << route.size() << " tiles, the last one " << last->name;
            const auto isHigh = [](const CoursePoint& point) { return point.height > 20; };
            EXPECT_TRUE(town != TerrainPresetType::Hill_Station || std::ranges::any_of(last->roads[0].course, isHigh))
                << last->name;
        }
        EXPECT_GE(seen.size(), 7u) << "one ride looks like the next";
    }
}

// On the left of whoever drives there, and back.
TEST_F(RouteTest, MeetsAFuelStationNowAndThen) {
    constexpr float firstTown = 500.0f, most = 6000.0f; // metres
    int ways = 0, beginWithOne = 0;
    for (int ride = 0; ride < 40; ++ride) {
        const Route route = Plan(TerrainID::Lucknow, TerrainID::Agra, 9, false, ride % 2 == 0);
        float sinceLast = firstTown;
        for (std::size_t i = 1; i + 1 < route.size(); ++i) {
            const TileDescription& tile = *FindTileByID(route[i].terrainPrefabData->terrainPrefabID);
            const std::shared_ptr<const TilePlan> plan = TileTemplates::GetPlan(tile.name);
            const float length = plan->GetRoad(0).curve.GetLength();
            const int turns = route[i].terrainPrefabData->rotation / 90;
            const auto side = Helper::RotateTerrainMergeDirection(route[i].entryDirection, 4 - turns);
            const bool isForward = !plan->FindExit(side)->isAtEnd;
            float passed = 0;
            for (const PlannedForecourt& court : plan->forecourts) {
                if (court.kind == ForecourtKind::FuelStation && (court.side < 0) == isForward) {
                    passed = isForward ? court.middle : length - court.middle;
                }
            }
            EXPECT_LT(sinceLast + (passed > 0 ? passed : length), most) << tile.name;
            ++ways;
            beginWithOne += passed > 0 && passed < 250 ? 1 : 0;
            sinceLast = passed > 0 ? length - passed : sinceLast + length;
        }
    }
    EXPECT_LT(beginWithOne * 4, ways) << "each tile begins in the same way";
}

// The sea, a river: also on the shortest way, on which there must be fuel, too, and where it bends. Only there, even
// when the way begins in such a town.
TEST_F(RouteTest, TheRoadToATownShowsWhatItsNamePromises) {
    for (const auto& [from, to, promised] : {std::tuple{TerrainID::Thrissur, TerrainID::Kochi, "coast"},
                                             std::tuple{TerrainID::Kollam, TerrainID::Kochi, "coast"},
                                             std::tuple{TerrainID::Gwalior, TerrainID::Agra, "river"},
                                             std::tuple{TerrainID::Ujjain, TerrainID::Bhopal, "lake"}}) {
        for (int ride = 0; ride < 12; ++ride) {
            const Route route = Plan(from, to, 3 + ride % 4, false);
            for (std::size_t i = 1; i + 1 < route.size(); ++i) {
                const std::string& name = FindTileByID(route[i].terrainPrefabData->terrainPrefabID)->name;
                EXPECT_EQ(name.starts_with(promised), i + 2 == route.size()) << promised << " " << i << " " << name;
            }
        }
    }
}

TEST_F(RouteTest, ATownIsTheSameWhicheverWayLeadsThere) {
    std::map<std::string, std::set<std::string>> plans; // by town
    for (const auto& to : cities) {
        for (const TerrainID from : {TerrainID::Chennai, TerrainID::Salem, TerrainID::Delhi}) {
            const auto town = *FromText<TerrainID>(to->terrainID);
            if (town != from && to->terrainType == TerrainType::CitySmall) {
                plans[to->terrainID].insert(Plan(from, town, 3, false).back().terrainPrefabData->terrainPrefabID);
            }
        }
    }
    std::map<std::string, int> towns; // by plan
    for (const auto& [town, own] : plans) {
        EXPECT_EQ(own.size(), 1u) << town;
        ++towns[*own.begin()];
    }
    EXPECT_EQ(towns.size(), 2u);
    EXPECT_TRUE(std::ranges::all_of(towns, [](const auto& plan) { return plan.second > 5; })) << "all towns look alike";
}

TEST_F(RouteTest, LeadsBackTheSameWayAlsoAfterARestart) {
    const Route there = Plan(TerrainID::Chennai, TerrainID::Salem, 6);
    foundation::saving::SaveTextFile::Reset();
    generator->Init();

    LogRecorder log;
    const Route back = Plan(TerrainID::Salem, TerrainID::Chennai, 9); // the map measures another length this way
    EXPECT_TRUE(
        log.Contains("Loading route from save data for source: Salem and destination: Chennai, isReversed: True"));
    ASSERT_EQ(back.size(), there.size());
    for (std::size_t i = 0; i < there.size(); ++i) {
        const TerrainGenData& tile = back[there.size() - 1 - i];
        EXPECT_EQ(tile.generatedTerrainID, there[i].generatedTerrainID);
        EXPECT_EQ(tile.position, there[i].position);
        EXPECT_EQ(tile.terrainPrefabData->rotation, there[i].terrainPrefabData->rotation);
        EXPECT_EQ(tile.entryDirection, there[i].exitDirection);
        EXPECT_EQ(tile.exitDirection, there[i].entryDirection);
        EXPECT_EQ(tile.loadTerrainInitially, i + 1 == there.size());
    }
}

TEST_F(RouteTest, OfTheFirstVersionIsStillDriven) {
    tests::PutStoredRecord("RouteSaveData2024");
    foundation::saving::SaveTextFile::Reset();
    LogRecorder log;
    const Route route = Plan(TerrainID::Bengaluru, TerrainID::Salem, 3);
    EXPECT_TRUE(log.Contains("Loading route from save data for source: Bengaluru and destination: Salem"));
    EXPECT_FALSE(log.Contains("Could not find terrain prefab"));
    ASSERT_EQ(route.size(), 3u);
    EXPECT_EQ(route[0].generatedTerrainID, "Salem,Bengaluru,2");
}

TEST_F(RouteTest, IsPlannedAnewWhenItsTilesAreGone) {
    Plan(TerrainID::Chennai, TerrainID::Vellore, 4);
    RouteSaveData& record = *RouteSaveData::Instance();
    ASSERT_EQ(record.terrainPrefabSaveData.size(), 4u);
    record.terrainPrefabSaveData[2].terrainPrefabID = "Gone";

    LogRecorder log;
    const Route route = Plan(TerrainID::Vellore, TerrainID::Chennai, 4);
    EXPECT_TRUE(log.Contains("Could not find terrain prefab for ID Gone"));
    EXPECT_FALSE(TerrainRouteGenerator::CheckValidityAndLogErrorsIfAny(route, 4, true));
    EXPECT_EQ(record.terrainGenSaveData.size(), 1u); // in place of the broken one
    EXPECT_EQ(record.terrainPrefabSaveData.size(), 4u);
    EXPECT_EQ(record.terrainGenSaveData[0].source, "Vellore");
}

TEST_F(RouteTest, PlacesOfTheMapKnowWhichRoadsLeaveThem) {
    RouteSaveData& record = *RouteSaveData::Instance();
    record.SaveRoute("Vellore", "Plus", Side::Top, "Salem", 90);
    record.SaveRoute("Chennai", "Plus1", Side::Left, "Salem", 0);
    const RouteSaveItemData* salem = record.TryGetRouteSaveItem("Salem");
    ASSERT_TRUE(salem);
    EXPECT_EQ(salem->terrainPrefabID, "") << "nobody has chosen its tile yet";
    Side side{};
    EXPECT_TRUE(salem->TryGetExitDirectionFor("Vellore", side));
    EXPECT_EQ(side, Side::Bottom);
    EXPECT_FALSE(salem->IsExitDirectionFree(Side::Right));
    EXPECT_TRUE(salem->IsExitDirectionFree(Side::Top));

    LogRecorder log;
    record.SaveRoute("Attur", "Plus", Side::Top, "Salem", 0);
    EXPECT_TRUE(log.Contains("the exit direction is already present!"));
    EXPECT_FALSE(record.TryGetRouteSaveItem("Salem")->TryGetExitDirectionFor("Attur", side));

    record.routeSaveItemDatas[0].mapHoldersDatas = {{1, 2}};
    record.DeleteMapItem("Vellore");
    EXPECT_TRUE(record.TryGetRouteSaveItem("Vellore")->mapHoldersDatas.empty());
}

TEST_F(RouteTest, IsTheDefaultOneWhenNoneCanBePlanned) {
    Route route;
    EXPECT_EQ(generator->TryGenerateTerrainGenData({cities[0]}, 5, route, true, false, false), Code::InputPathError);
    EXPECT_EQ(route.size(), 3u);
    EXPECT_FALSE(TerrainRouteGenerator::CheckValidityAndLogErrorsIfAny(route, 3, true));
    EXPECT_EQ(generator->TryGetTerrainGenData(route[0].generatedTerrainID), nullptr);
    generator->_terrainPrefabInfo = nullptr;
    EXPECT_EQ(generator->TryGenerateTerrainGenData(GetPlaces(TerrainID::Chennai, TerrainID::Salem), 5, route, true,
                                                   false, false),
              Code::ReferencesNotAssigendInInspector);
}

// --- Curated routes ---

TEST_F(RouteTest, EveryCuratedLevelCanBeRidden) {
    const auto levels = CuratedTerrainGenerationInfo::Load();
    std::set<int> indices;
    for (const Ref<CuratedTerrainGenerationSO>& level : levels->curatedTerrainGenerationSOs) {
        SCOPED_TRACE(level->GetName());
        EXPECT_TRUE(indices.insert(level->indexData).second);
        RouteLoadTypeData load;
        ASSERT_TRUE(level->TryGetRouteLoadTypeData(load));
        const Route& route = *load.terrainGenData;
        EXPECT_FALSE(
            TerrainRouteGenerator::CheckValidityAndLogErrorsIfAny(route, static_cast<int>(route.size()), true));
        EXPECT_EQ(std::ranges::count_if(route, &TerrainGenData::hasRestStop), level->needToVisitRestStop ? 1 : 0);
        for (std::size_t i = 0; i < route.size(); ++i) {
            int city = 0;
            EXPECT_EQ(route[i].loadTerrainInitially, i == 0);
            RouteInfo::Place place;
            EXPECT_TRUE(map->TryGetTerrainItem(*FromText<TerrainID>(route[i].terrainID), place));
            EXPECT_EQ(route[i].areaTypeData.TryGetCityID(city), place->IsCity());
            EXPECT_EQ(city, place->IsCity() ? static_cast<int>(*FromText<CityID>(route[i].terrainID)) : 0);
        }
    }
    LogRecorder log;
    Ref<CuratedTerrainGenerationSO> none;
    EXPECT_FALSE(levels->TryGetCuratedTerrainGenerationSOByIndexData(99, none));
    EXPECT_TRUE(log.Contains("No curated level with indexData=99"));
}

TEST_F(RouteTest, ACuratedLevelThatDoesNotFitTogetherIsRefused) {
    using Tiles = std::vector<CuratedTerrainGenerationData>;
    const auto tile = [](TerrainPrefabID prefab, Side side) {
        return CuratedTerrainGenerationData{prefab, side, {}, TerrainID::Salem};
    };
    const auto city = TerrainPrefabID::Plus, bend = TerrainPrefabID::BottomRightCornor,
               straight = TerrainPrefabID::Vertical;
    const struct {
        Tiles tiles;
        std::size_t built;
        const char* error;
    } cases[] = {
        {{tile(city, Side::Top), tile(bend, Side::Top), tile(city, Side::Left)}, 3, ""},
        {{}, 0, ""},
        {{tile(city, Side::Top), tile(straight, Side::Top), tile(city, Side::Left)},
         1,
         "Can't currate the terrain for : Top"},
        {{tile(city, Side::Left), tile(city, Side::Top)}, 0, "Can't currate the terrain for : Left"},
        {{tile(city, Side::Top), tile(TerrainPrefabID::None, Side::Top)}, 1, "Prefab Id : None"},
        {{tile(city, Side::Top), tile(bend, Side::Top), tile(bend, Side::Left), tile(bend, Side::Bottom),
          tile(city, Side::Right)},
         4,
         "Terrain Is Overlapping"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.error);
        auto& level = CreateAsset<CuratedTerrainGenerationSO>("Level");
        level.curatedTerrainGenerationDatas = each.tiles;
        LogRecorder log;
        CuratedTerrainGeneration(*TerrainPrefabInfo::Load()).CurateTerrain(level);
        EXPECT_EQ(log.Contains("errain"), *each.error != 0);
        EXPECT_TRUE(*each.error == 0 || log.Contains(each.error));
        EXPECT_EQ(level.routeLoadTypeData.terrainGenData->size(), each.built);
        RouteLoadTypeData load;
        EXPECT_EQ(level.TryGetRouteLoadTypeData(load), each.built == 3);
        EXPECT_EQ(level.TryGetTerrainGenData("Salem,Salem,0") != nullptr, each.built > 0);
        DestroyAsset(level);
    }
}
