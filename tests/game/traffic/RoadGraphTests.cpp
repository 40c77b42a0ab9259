// The road graph as tiles come and go, and ways over it.

#include "engine/World.h"
#include "engine/core/Log.h"
#include "game/traffic/graph/FacilityPathInjector.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/tiles/TilePaths.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <set>
#include <utility>

namespace traffic {
namespace {

using engine::Quaternion;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

// Lanes and footpaths of a tile without its houses.
SceneObject& LayTile(std::string_view name, Vector3 position, float yaw = 0) {
    // Each tile name gets its path assets once, and later tiles of that name share them, across
    // tests too. The keys are views and own no text, so a name passed in must outlive the map, as
    // string literals do.
    static std::map<std::string_view, std::vector<PathEntry>> made;
    std::vector<PathEntry>& entries = made[name];
    if (entries.empty()) {
        const auto plan = world::TileTemplates::GetPlan(name);
        auto& roads = engine::CreateAsset<LocalPathAsset>("roads");
        auto& footpaths = engine::CreateAsset<LocalPathAsset>("footpaths");
        TilePaths::FillRoads(*plan, roads);
        TilePaths::FillFootpaths(*plan, footpaths);
        // The order matters: tests read _entries[0] when they want the path of the roads, so the
        // footpaths have to stay second.
        entries = {{&roads}, {&footpaths}};
    }
    SceneObject& tile = SceneObject::Create(std::string(name));
    tile.SetPose(position, Quaternion::Euler(0, yaw, 0));
    // The collection gets its entries while the tile is inactive, so they are in place when the
    // tile wakes. Tests then expect the paths to be in the graph at once, with no step of the
    // world between.
    tile.SetActive(false);
    tile.AddComponent<LocalPathCollection>()._entries = entries;
    tile.SetActive(true);
    return tile;
}

class RoadGraphTest : public testing::Test {
protected:
    // The graph belongs to the world and not to the fixture, so clearing before and after keeps
    // one test's waypoints out of the next one's counts.
    void SetUp() override { engine::World::Clear(); }
    void TearDown() override { engine::World::Clear(); }

    static RuntimePathMergeSystem& GetGraph() { return *RuntimePathMergeSystem::GetInstance(); }
    static IPathQueryService& GetRoads() { return *GetGraph().GetPathQuery(); }

    struct Join {
        Vector3 from, to;
    };

    // Collects the edges between separate paths by going through each waypoint of each chunk. A
    // pair joined both ways gives two entries, one for each direction. The lookups are
    // dereferenced unchecked, so an id listed in a chunk must be known to the query as well.
    static std::vector<Join> FindJoins() {
        std::vector<Join> joins;
        for (const auto& [pathId, chunk] : GetGraph().GetChunksByPathId()) {
            for (const int id : chunk.Waypoints) {
                for (const RuntimeWaypointEdge& edge : *GetRoads().TryGetEdges(id)) {
                    if (edge.isMergedExternalEdge) {
                        joins.push_back({GetRoads().TryGetWaypoint(id)->worldPosition,
                                         GetRoads().TryGetWaypoint(edge.toGlobalId)->worldPosition});
                    }
                }
            }
        }
        return joins;
    }

    // A path of waypoints 10 m apart in a row, by their tags, with links as they are given.
    static int AddPath(const std::vector<int>& tags, const std::vector<std::pair<int, int>>& links,
                       const std::vector<std::pair<int, int>>& laneLinks = {}) {
        // The place of a tag in the list becomes the local id of its waypoint, and the links use
        // these numbers. Four tags give the ids 0 to 3 at z = 0, 10, 20 and 30.
        auto& path = engine::CreateAsset<LocalPathAsset>("path");
        for (std::size_t i = 0; i < tags.size(); ++i) {
            path.waypoints.push_back({.packedLocalId = static_cast<int>(i),
                                      .localPosition = {0, 0, 10 * static_cast<float>(i)},
                                      .localEuler = {},
                                      .tags = tags[i]});
        }
        for (const auto& [from, to] : links) {
            path.localLinks.push_back({from, to});
        }
        for (const auto& [from, to] : laneLinks) {
            path.laneLinks.push_back({from, to, LaneSide::Left});
        }
        // The path is registered directly for a bare root, without a collection component, and the
        // path id that comes back is what tests pack with a local id to get a global one.
        return LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Root"));
    }
};

TEST_F(RoadGraphTest, LanesOfNeighboursJoinInWhateverOrderTheyCome) {
    const auto layHighway = [] { return Ref(&LayTile("highway", {0, 0, 0})); };
    // The city lies one tile to the north and is turned by a quarter, so its lanes meet those of
    // the highway only if the rotation of the tile is applied to its waypoints.
    const auto layCity = [] { return Ref(&LayTile("city", {0, 0, world::tileSize}, 90)); };
    for (const bool isCityFirst : {false, true}) {
        SCOPED_TRACE(isCityFirst);
        Ref<SceneObject> city = isCityFirst ? layCity() : nullptr;
        const Ref<SceneObject> highway = layHighway();
        // Only the round in which the highway comes first can test that a lone tile has no joins.
        // In the other round the city is there already, and the second operand lets the check
        // pass.
        EXPECT_TRUE(FindJoins().empty() || isCityFirst);
        city = city ? city : layCity();

        const std::vector<Join> joins = FindJoins();
        EXPECT_EQ(joins.size(), 4u) << "two lanes each way";
        for (const Join& join : joins) {
            EXPECT_LT(Distance(join.from, join.to), 1.0f);
            // North is +z. A join at x = -2 has to go to a greater z, and one at x = 2 to a
            // smaller z. Comparing the two truth values tests both directions in one line.
            const bool leadsNorth = join.from.x < 0; // traffic keeps left
            EXPECT_EQ(join.to.z > join.from.z, leadsNorth);
        }

        const int version = GetRoads().GetGraphVersion();
        city->DestroyNow();
        // The highway is still there, so its own edges to the city must go together with the
        // city's waypoints, or they would lead to ids that no longer exist.
        EXPECT_TRUE(FindJoins().empty());
        EXPECT_GT(GetRoads().GetGraphVersion(), version);
        highway->DestroyNow();
        EXPECT_EQ(GetRoads().GetTotalWaypointCount(), 0);
    }
}

TEST_F(RoadGraphTest, PathIdsComeBackWhateverGoesFirst) {
    // Earlier tests may have logged errors, so the count at the start is kept and only a
    // difference matters at the end.
    const int errors = engine::Log::GetErrorCount();
    int lastVersion = 0;
    std::vector<int> firstIds;
    // Each ride registers 12 tiles with two paths each. Over 50 rides that makes 1200 placements,
    // enough to show ids that are not given back.
    for (int ride = 0; ride < 50; ++ride) {
        std::vector<Ref<SceneObject>> tiles;
        std::vector<int> ids;
        for (int i = 0; i < 12; ++i) {
            tiles.push_back(&LayTile("highway", {0, 0, world::tileSize * static_cast<float>(i)}));
            const Ref<LocalPathCollection> paths = tiles.back()->GetComponent<LocalPathCollection>();
            ASSERT_EQ(paths->GetRegisteredCount(), 2);
            ids.push_back(LocalPathCollection::GetPlacementPathId(paths->_entries[0].asset, tiles.back()));
        }
        // The first ride sets the pattern and the later ones are held against it, id by id and in
        // the same order.
        firstIds = firstIds.empty() ? ids : firstIds;
        EXPECT_EQ(ids, firstIds) << "traffic would begin in another order";
        const int version = GetRoads().GetGraphVersion();
        // The exchange stores this ride's version and hands back that of the ride before. The
        // number has to grow although the graph itself is destroyed between rides, so it can't
        // start again with each new graph. Whoever keeps ids can tell by it that they are out of
        // date.
        EXPECT_GT(version, std::exchange(lastVersion, version)) << "the same ids now name other waypoints";
        if (ride % 2 == 0) { // a ride may end in any order
            // On even rides the graph goes before the tiles, which then have nothing left to
            // unregister from. They must neither log an error nor bring a new graph to life. On
            // odd rides the tiles go first.
            GetGraph().GetObject().DestroyNow();
        }
        for (const Ref<SceneObject>& tile : tiles) {
            tile->DestroyNow();
        }
        EXPECT_FALSE(ride % 2 == 0 && RuntimePathMergeSystem::TryGetInstance()) << "made anew while a ride ended";
        engine::World::Clear();
    }
    EXPECT_EQ(engine::Log::GetErrorCount(), errors);
}

TEST_F(RoadGraphTest, APathThatTheGraphRefusesIsNotCalledRegistered) {
    auto& path = engine::CreateAsset<LocalPathAsset>("twins");
    path.waypoints.resize(2); // both with the id 0
    SceneObject& root = SceneObject::Create("Root");
    // The root is active already when the entries are set, so the test calls RegisterAll itself.
    root.AddComponent<LocalPathCollection>()._entries = {{&path}};
    const Ref<LocalPathCollection> paths = root.GetComponent<LocalPathCollection>();
    paths->RegisterAll();
    EXPECT_EQ(paths->GetRegisteredCount(), 0);
    EXPECT_EQ(LocalPathCollection::GetPlacementPathId(&path, &root), -1);

    // With one waypoint left the ids are unique, and the same collection can register the path it
    // failed with before. A refusal must not be remembered as final.
    path.waypoints.resize(1);
    paths->RegisterAll();
    const int version = GetRoads().GetGraphVersion();
    // A second call must change nothing: the count stays at 1, and so does the version, or all who
    // watch it would throw away good ids.
    paths->RegisterAll(); // again
    EXPECT_EQ(paths->GetRegisteredCount(), 1);
    EXPECT_EQ(GetRoads().GetGraphVersion(), version);
    paths->UnregisterAll();
    EXPECT_EQ(GetRoads().GetTotalWaypointCount(), 0);
}

// Traffic drives by what the graph says, so no tile may leave anything out.
TEST_F(RoadGraphTest, EveryTileFillsAllThatTrafficNeeds) {
    const Ref<WaypointSystemDefinition> tags = WaypointSystemRegistry::Get("Vehicle");
    for (const world::TileDescription& description : world::GetTileCatalogue()) {
        SCOPED_TRACE(description.name);
        const auto plan = world::TileTemplates::GetPlan(description.name);
        // Far from the origin and turned round, a tile shows up code that mixes local with world
        // coordinates. At the origin without a turn both would be the same.
        SceneObject& tile = LayTile(description.name, {3000, 0, -2000}, 180);
        const int closedToBuses = WaypointSystemRegistry::GetBlockedTagsFor(tags->AgentBit("Bus"));
        int starts = 0, ends = 0, spawnPoints = 0;
        std::set<LaneSide> sides;
        for (const auto& [pathId, chunk] : GetGraph().GetChunksByPathId()) {
            for (const int id : chunk.Waypoints) {
                const RuntimeWaypoint& waypoint = *GetRoads().TryGetWaypoint(id);
                float leftWidth = 0, rightWidth = 0;
                ASSERT_TRUE(GetRoads().TryGetHalfWidths(id, leftWidth, rightWidth));
                ASSERT_GT(waypoint.speedLimitKmh, 0);
                ASSERT_NE(waypoint.tags, 0);
                const RuntimeWorldConnector* connector = GetGraph().TryGetConnector(id);
                // The tile stands alone, so its outgoing lanes have no neighbour to join and no
                // edges at their ends. That is allowed only where a one-way connector waits for
                // the next tile.
                ASSERT_TRUE(!GetRoads().TryGetEdges(id)->empty() || (connector && connector->oneWayConnection))
                    << "a dead end at " << waypoint.worldPosition.x << ", " << waypoint.worldPosition.z;
                // What comes before this holds for footpaths too; the checks after it are for
                // lanes only.
                if (waypoint.waypointType != WaypointType::Vehicle) {
                    continue;
                }
                starts += (waypoint.tags & tags->TagBit("JunctionStart")) != 0;
                ends += (waypoint.tags & tags->TagBit("JunctionEnd")) != 0;
                spawnPoints += waypoint.isSpawnPoint;
                if (const std::vector<RuntimeLaneLink>* links = GetRoads().TryGetLaneLinks(id)) {
                    sides.insert(links->front().side);
                }
                for (const RuntimeWaypointEdge& edge : *GetRoads().TryGetEdges(id)) {
                    const Vector3 way = GetRoads().TryGetWaypoint(edge.toGlobalId)->worldPosition;
                    // A positive product means that the next waypoint lies less than 90 degrees
                    // off the heading. One at the same spot gives 0 and fails too.
                    ASSERT_GT(Dot(way - waypoint.worldPosition, waypoint.GetForward()), 0) << "a lane looks back";
                }
                // A waypoint open to buses needs a connector or at least one next waypoint that is
                // open to them as well. One that is closed to buses is excused by the assertion
                // below, as no bus gets there.
                const bool leadsBusesOn =
                    connector || std::ranges::any_of(*GetRoads().TryGetEdges(id), [&](const RuntimeWaypointEdge& edge) {
                        return (GetRoads().TryGetWaypoint(edge.toGlobalId)->tags & closedToBuses) == 0;
                    });
                ASSERT_TRUE(leadsBusesOn || (waypoint.tags & closedToBuses) != 0)
                    << "a bus would stand at " << waypoint.worldPosition.x << ", " << waypoint.worldPosition.z;
            }
        }
        const bool hasRoads = !plan->lanes.waypoints.empty();
        // Each planned signal must have exactly one waypoint tagged as a start, so a lane without
        // its tag shows as a difference in the counts.
        EXPECT_EQ(starts, static_cast<int>(plan->signals.size()));
        // Junction ends are expected exactly when the tile has junction starts or mouths, which
        // means that a plain stretch of road must have none.
        EXPECT_EQ(ends > 0, starts > 0 || !plan->mouths.empty());
        EXPECT_EQ(sides, hasRoads ? std::set({LaneSide::Left, LaneSide::Right}) : std::set<LaneSide>());
        EXPECT_EQ(spawnPoints > 10, hasRoads);

        // Buses get from each exit to all others and to every yard.
        const int roads =
            LocalPathCollection::GetPlacementPathId(tile.GetComponent<LocalPathCollection>()->_entries[0].asset, &tile);
        // Only success counts, and the route is dropped. Lane changes are allowed, so it is enough
        // to test one lane of each exit: the others can be reached from it.
        const auto canDrive = [&](int from, int to) {
            std::vector<RoutePathStep> route;
            return GetRoads().TryFindPath(
                GlobalWaypointIdUtility::Pack(roads, from), GlobalWaypointIdUtility::Pack(roads, to), route,
                {.includeLaneChanges = true,
                 .blockedTags = WaypointSystemRegistry::GetBlockedTagsFor(tags->AgentBit("Bus"))});
        };
        for (const world::PlannedExit& entry : plan->exits) {
            for (const world::PlannedExit& exit : plan->exits) {
                // All ordered pairs are tried, each exit with itself too. With three exits on
                // different sides that makes nine searches: six must succeed, and the three back
                // to the same side must fail, since a bus may not turn round inside a tile.
                EXPECT_EQ(canDrive(entry.in[0], exit.out[0]), entry.side != exit.side);
            }
        }
        for (const world::PlannedForecourt& court : plan->forecourts) {
            for (const world::PlannedBay& bay : court.bays) {
                EXPECT_TRUE(canDrive(court.entry, bay.waypoint) && canDrive(bay.waypoint, court.exit));
            }
        }
        // The next tile is laid at the same place, and the loops above go through the whole graph,
        // so this one has to be gone first.
        tile.DestroyNow();
    }
}

// 0 > 1 > 2 > 3, and from 0 by a change of lane to 4, which leads to 3 as well.
TEST_F(RoadGraphTest, WaysKeepToWhatIsOpen) {
    const int slow = 1 << 4, red = 1 << 7; // the former is a service lane: dearer, and blocked unless it is asked for
    // Waypoint 0 is closed by red and waypoint 2 is slow. The straight way thus passes a slow
    // place, while the way by lane 4 avoids it.
    const int path = AddPath({red, 0, slow, 0, 0}, {{0, 1}, {1, 2}, {2, 3}, {4, 3}}, {{0, 4}});
    const auto id = [path](int index) { return GlobalWaypointIdUtility::Pack(path, index); };
    // Writes a route as digits, with a bar before a waypoint reached by a change of lane: "0|43"
    // is 0, over to 4, on to 3. The result of the search is ignored, so a failed one must leave
    // the route empty. Local ids have to stay below 10 to be readable.
    const auto find = [&](const RouteOptions& options, int to = 3) {
        std::vector<RoutePathStep> route;
        std::string text;
        GetRoads().TryFindPath(id(0), id(to), route, options);
        for (const RoutePathStep& step : route) {
            text +=
                (step.viaLaneChange ? "|" : "") + std::to_string(GlobalWaypointIdUtility::UnpackLocalId(step.globalId));
        }
        return text;
    };
    // By default the slow place is blocked and lanes aren't changed, so neither way is left.
    EXPECT_EQ(find({}), "");
    EXPECT_EQ(find({.blockedTags = 0}), "0123");
    EXPECT_EQ(find({.includeLaneChanges = true}), "0|43");
    EXPECT_EQ(find({.includeLaneChanges = true, .blockedTags = 0}), "0123") << "a change of lane costs 50 m";
    // Taken as it stands, a cost of -99 would make the way by 4 the cheaper one. The expected
    // route shows that a negative cost earns no discount. Waypoint 0 is red and blocked here, but
    // it is the start.
    EXPECT_EQ(find({.includeLaneChanges = true, .laneChangeCost = -99, .blockedTags = red}), "0123")
        << "who stands on a closed place may leave";
    EXPECT_EQ(find({.blockedTags = 0, .allowedTags = slow}), "");
    EXPECT_EQ(find({.blockedTags = 0, .typeMask = WaypointType::Pedestrian}), "");
    // Three links of 10 m come to 30 even before anything is added for the slow place, so a limit
    // of 29 rules the way out.
    EXPECT_EQ(find({.blockedTags = 0, .maxCost = 29}), "");
    EXPECT_EQ(find({}, 0), "0");
    // Here 0 is start and goal at once. The leave given to a blocked start doesn't extend to the
    // goal, not even when they are the same waypoint.
    EXPECT_EQ(find({.blockedTags = red}, 0), "") << "the goal must be open";

    EXPECT_TRUE(GetRoads().Disable(id(1)));
    EXPECT_EQ(find({.blockedTags = 0}), "");
    EXPECT_TRUE(GetRoads().Enable(id(1)));
    EXPECT_EQ(find({.blockedTags = 0}), "0123");
}

TEST_F(RoadGraphTest, WalksEndWhereNothingLeadsOn) {
    const int path = AddPath({0, 0, 0, 0}, {{0, 1}, {1, 0}, {1, 2}, {3, 3}});
    const auto id = [path](int index) { return GlobalWaypointIdUtility::Pack(path, index); };
    std::vector<int> walk;
    EXPECT_TRUE(GetRoads().TryFillRandomPathFromWaypoint(id(0), 9, 9, walk));
    // Waypoint 1 leads to 0 and 2, but the walk has just come from 0 and may not turn back, so the
    // random choice has one outcome. At 2 nothing follows, and the shorter walk still counts as a
    // success.
    EXPECT_THAT(walk, testing::ElementsAre(id(0), id(1), id(2)));
    EXPECT_FALSE(GetRoads().TryFillRandomPathFromWaypoint(id(0), 1, 1, walk));
    int next = 0;
    EXPECT_FALSE(GetRoads().TryGetRandomNextWaypoint(id(3), next)) << "only back to itself";
    // With 2 disabled, 0 is all that is left after 1. A single step knows nothing of where the
    // walker came from, so here going back is allowed.
    GetRoads().Disable(id(2));
    EXPECT_TRUE(GetRoads().TryGetRandomNextWaypoint(id(1), next));
    EXPECT_EQ(next, id(0));
}

// A connector of a new path at 3 m, against one that was there.
// From 3 m beside the middle of a way of 20 m, and from 5 m beside one of its ends.
TEST_F(RoadGraphTest, WhatAnObjectBringsMeetsTheRoadsAroundIt) {
    auto& road = engine::CreateAsset<LocalPathAsset>("road");
    road.waypoints = {{.packedLocalId = 0, .localPosition = {0, 0, 0}, .localEuler = {}},
                      {.packedLocalId = 1, .localPosition = {0, 0, 20}, .localEuler = {}}};
    road.localLinks = {{0, 1}};
    const int roadId = LocalPathCollection::RegisterPlacement(&road, &SceneObject::Create("Road"));
    const int begin = GlobalWaypointIdUtility::Pack(roadId, 0), end = GlobalWaypointIdUtility::Pack(roadId, 1);

    auto& own = engine::CreateAsset<LocalPathAsset>("own");
    own.waypoints = {{.packedLocalId = 0, .localPosition = {0, 0, 0}, .localEuler = {}},
                     {.packedLocalId = 1, .localPosition = {30, 0, 0}, .localEuler = {}}};
    own.localLinks = {{0, 1, twoWayLink}};
    own.worldConnectionWaypoints = {{.sourcePackedLocalId = 0, .maxConnectionDistance = 25}};
    struct Case {
        float z;
        std::size_t steps; // from the road's begin to the object's far end
    };
    // Beside the middle, at x = 3 and z = 10, the way is begin, a new point on the road, the
    // object's 0 and its 1: four steps. Beside the begin, at x = 5 and z = 0, the road's own
    // waypoint serves and three are enough.
    for (const Case& each : {Case{10, 4}, {0, 3}}) {
        SCOPED_TRACE(each.z);
        SceneObject& object = SceneObject::Create("Object");
        object.SetPosition({each.z == 0 ? 5.0f : 3.0f, 0, each.z});
        auto& injector = object.AddComponent<FacilityPathInjector>();
        // The object is active already, but the injector registers only in the next step, so there
        // is still time to set its path.
        injector._path = &own;
        EXPECT_LT(injector.GetRegisteredPathId(), 0);
        engine::World::Step();
        ASSERT_GE(injector.GetRegisteredPathId(), 0);
        std::vector<RoutePathStep> route;
        const int far = GlobalWaypointIdUtility::Pack(injector.GetRegisteredPathId(), 1);
        ASSERT_TRUE(GetRoads().TryFindPath(begin, far, route, {}));
        EXPECT_EQ(route.size(), each.steps);
        EXPECT_TRUE(GetRoads().TryFindPath(far, end, route, {})) << "and back onto the road";
        object.DestroyNow();
        // Any point that was put into the road for the object has to go with it, or each object
        // that comes and goes would leave the road more broken up.
        EXPECT_EQ(GetGraph().GetWaypointCount(), 2);
        EXPECT_EQ(GetRoads().TryGetEdges(begin)->size(), 1u) << "only its own";
    }
}

TEST_F(RoadGraphTest, ConnectorsJoinOnlyWhatFits) {
    struct Case {
        const char* name;
        WorldConnectionWaypoint old, added;
        // The numbers are the edges expected from the old waypoint to the new one and back.
        int toNew, toOld;
        float turn = 180;
    };
    const WorldConnectionWaypoint plain{.maxConnectionDistance = 5};
    const auto with = [&](const std::function<void(WorldConnectionWaypoint&)>& change) {
        WorldConnectionWaypoint connection = plain;
        change(connection);
        return connection;
    };
    // The two stand 3 m apart, so a reach of 5 joins them and one of 2 doesn't. Without a turn of
    // its own, a case has the new one face the old one at 180 degrees. In the last two it is 59
    // and 61 degrees off that, on either side of the limit.
    const Case cases[] = {
        {"both ways", plain, plain, 1, 1},
        {"the smaller reach counts", plain, with([](auto& c) { c.maxConnectionDistance = 2; }), 0, 0},
        {"only people", with([](auto& c) { c.allowedTypeMask = WaypointType::Pedestrian; }), plain, 0, 0},
        {"new one only receives", plain, with([](auto& c) { c.receiveOnly = true; }), 1, 0},
        {"new one only leaves", plain, with([](auto& c) { c.oneWay = true; }), 0, 1},
        {"looks at it", with([](auto& c) { c.requireDirectionCheck = true; }), plain, 1, 1, 180 - 59},
        {"looks elsewhere", with([](auto& c) { c.requireDirectionCheck = true; }), plain, 0, 0, 180 - 61},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        const auto add = [](const WorldConnectionWaypoint& connection, Vector3 place, float yaw) {
            auto& path = engine::CreateAsset<LocalPathAsset>("path");
            // One waypoint without links has no edges of its own, so every edge counted below
            // comes from the connectors.
            path.waypoints.resize(1);
            path.worldConnectionWaypoints = {connection};
            SceneObject& root = SceneObject::Create("Root");
            root.SetPose(place, Quaternion::Euler(0, yaw, 0));
            return GlobalWaypointIdUtility::Pack(LocalPathCollection::RegisterPlacement(&path, &root), 0);
        };
        const int old = add(test.old, {}, 0);
        const int added = add(test.added, {0, 0, 3}, test.turn);
        EXPECT_EQ(GetRoads().TryGetEdges(old)->size(), static_cast<std::size_t>(test.toNew));
        EXPECT_EQ(GetRoads().TryGetEdges(added)->size(), static_cast<std::size_t>(test.toOld));
        // The roots stay in the world, but their paths go with the graph. Otherwise the next case,
        // at the same places, would join those of this one too.
        GetGraph().GetObject().DestroyNow();
    }
}

} // namespace
} // namespace traffic
