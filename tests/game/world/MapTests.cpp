/*
 * Checks the route graph, from which cities, paths, distances and neighbours are read. The fixture
 * builds the map from its template, initialises it and collects its cities; the tests then compare
 * the answers of different queries with each other and with known places. The last two tests need
 * no map: one checks the conversion between distance, tiles and time, the other runs the path
 * search on five hand-made nodes.
 */
#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/map/WorldMap.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

using namespace engine;
using namespace world;

class MapTest : public testing::Test {
protected:
    // The order matters: resources are registered before the template is loaded, and the map is
    // initialised before it is queried. A failed ASSERT here keeps the test body from running with
    // no cities.
    void SetUp() override {
        WorldMap::RegisterResources();
        map = Instantiate(*Resources::LoadTemplate("World/Map Places")).GetComponent<RouteInfo>();
        map->Init();
        ASSERT_TRUE(map->TryGetAllCitiesTerrainItem(cities));
    }
    void TearDown() override { World::Clear(); }

    // The result is dereferenced at once, so a city's terrainID has to be the text of a TerrainID.
    static TerrainID GetId(const RouteInfo::Place& place) { return *FromText<TerrainID>(place->terrainID); }

    Ref<RouteInfo> map;
    RouteInfo::Places cities;
};

// The length of a route grows faster than the way on the map and differs by direction: only measuring tells.
TEST_F(MapTest, RoadsLeadEverywhereAndEachRegionHasRoutesOfEveryLength) {
    EXPECT_GE(cities.size(), 50u);
    RegionSO* regions = &RegionSO::Get();
    // City and terrain ids share their names, so the terrain's text is parsed as a CityID here. If
    // the lookup fails, the region stays 0 and the expectation reports it.
    const auto findRegion = [&](const auto& city) {
        int region = 0;
        EXPECT_TRUE(regions->TryGetRegionOfCity(static_cast<int>(*FromText<CityID>(city->terrainID)), region));
        return region;
    };
    // Distinct tile counts by region. The set is sorted, so its first entry is the shortest route
    // and its last the longest.
    std::map<int, std::set<int>> lengths;
    for (const auto& from : cities) {
        for (const auto& to : cities) {
            NodePath path;
            if (from == to) {
                continue;
            }
            // An ASSERT, since path[1] is read below and needs a path with at least two nodes.
            ASSERT_TRUE(map->TryGetPathInstant(GetId(from), GetId(to), path)) << from->terrainID << to->terrainID;
            const int tiles = RouteInfo::GetNoOfTerrainsFromPath(path);
            EXPECT_EQ(tiles, map->GetNoOfTerrainBetween(GetId(from), GetId(to)));
            // The node after the start is a highway, so no two cities may be linked directly.
            EXPECT_TRUE(path[1]->GetComponent<TerrainItem>()->terrainType == TerrainType::Highway);
            // Pairs are visited in both directions, so a route that differs on the way back adds
            // both of its lengths.
            if (findRegion(from) == findRegion(to)) {
                lengths[findRegion(from)].insert(tiles);
            }
        }
    }
    EXPECT_EQ(lengths.size(), 5u);
    for (const auto& [region, found] : lengths) {
        EXPECT_EQ(*found.begin(), 3) << region;
        EXPECT_GE(found.size(), 3u) << region;
        // At the rate checked further down, 240 s for three tiles, eighteen tiles take 24 minutes.
        EXPECT_LE(*found.rbegin(), 18) << region << ": nobody drives for more than half an hour";
    }
}

TEST_F(MapTest, EveryCityHasASmallNeighbour) {
    for (const auto& city : cities) {
        bool hasSmallNeighbour = false;
        for (const auto& other : cities) {
            NodePath path;
            map->TryGetPathInstant(GetId(city), GetId(other), path);
            // The node's type depends on the lambda's auto parameter, so the template keyword is
            // needed to parse the call.
            const auto isCity = [](const auto& node) { return node->template GetComponent<TerrainItem>()->IsCity(); };
            // Two cities on the path are just its ends, so no third one lies between. An empty
            // path counts zero and doesn't qualify.
            hasSmallNeighbour |= other != city && other->terrainType == TerrainType::CitySmall &&
                                 std::ranges::count_if(path, isCity) == 2;
        }
        EXPECT_TRUE(hasSmallNeighbour) << city->terrainID;
    }
}

TEST_F(MapTest, TheTableOfRegionsAndTheIdsFollowFromTheSameList) {
    RegionSO* regions = &RegionSO::Get();
    EXPECT_GE(regions->GetAllStates().size(), 2u);
    // Adds up the cities over the states. A city missing from its state, or listed under two,
    // makes the sum differ from the number on the map.
    std::size_t listed = 0;
    for (const State* state : regions->GetAllStates()) {
        std::vector<TerrainID> terrains;
        EXPECT_TRUE(map->TryGetTerrainIdOfTheState(state->stateID, *regions, terrains));
        listed += terrains.size();
    }
    EXPECT_EQ(listed, cities.size());

    CityID city{};
    TerrainID terrain{};
    EXPECT_TRUE(map->TryGetCityId(TerrainID::Salem, city) && map->TryGetTerrainId(city, terrain));
    EXPECT_EQ(terrain, TerrainID::Salem);
    // A highway has a terrain id but no city id.
    EXPECT_FALSE(map->TryGetCityId(TerrainID::NH_1, city));
    EXPECT_EQ(map->GetNoOfTerrainBetween(TerrainID::Salem, TerrainID::Udaipur), 0); // not on the map yet
    // Without a route the tile count is 0 but the depth is 3, so the depth can't tell whether a
    // route exists.
    EXPECT_EQ(map->GetDepth(TerrainID::Salem, TerrainID::Udaipur), 3);
}

static std::vector<std::string> GetNames(const RouteInfo::Nearby& nearby) {
    std::vector<std::string> names;
    for (const TerrainItemAndDistance& city : nearby->cities) {
        names.push_back(city.terrainItem->terrainID);
    }
    return names;
}

// Chennai, one highway, Vellore; from there one highway to Krishnagiri and two to Attur.
TEST_F(MapTest, NearbyCitiesAreListedByTheRoadsThatLeadThere) {
    // Depth counts map nodes here, highways included: Chennai to the highway is one step and to
    // Vellore two, which make 100 km.
    const auto near = map->GetNearbyCitiesFor(TerrainID::Chennai, 2);
    ASSERT_EQ(GetNames(near), (std::vector<std::string>{"Vellore"}));
    EXPECT_EQ(near->cities[0].distanceInMeters, 100'000.0f);
    EXPECT_EQ(near->tree.node->terrainID, "Chennai");
    // The tree keeps the highway as a node of its own, while the flat list holds cities alone.
    ASSERT_EQ(near->tree.children.size(), 1u);
    ASSERT_EQ(near->tree.children[0].children.size(), 1u);
    EXPECT_EQ(near->tree.children[0].children[0].node->terrainID, "Vellore");
    EXPECT_TRUE(near->tree.children[0].children[0].children.empty());
    EXPECT_EQ(map->GetNearbyCitiesFor(TerrainID::Chennai), near) << "the first answer is kept";

    // In layers, depth counts cities instead of nodes. Krishnagiri and Attur both fall into the
    // second layer, though Attur is two highways from Vellore.
    EXPECT_EQ(GetNames(map->GetNearbyCitiesInLayersFor(TerrainID::Chennai, nullptr, 2)),
              (std::vector<std::string>{"Vellore", "Krishnagiri", "Attur"}));
    // Without a limit the list holds the whole map except the start, so the answer for depth 2
    // above must not be reused.
    EXPECT_EQ(map->GetNearbyCitiesInLayersFor(TerrainID::Chennai)->cities.size(), cities.size() - 1);

    struct NoCity : Object, IRouteInfoNodeFilter {
        bool CanAddTerrainNodeToPath(TerrainItem& place) override { return !place.IsCity(); }
    } noCity;
    // Since the filter refuses cities as path nodes, none can be reached.
    EXPECT_TRUE(map->GetNearbyCitiesInLayersFor(TerrainID::Vellore, &noCity)->cities.empty());
    EXPECT_FALSE(map->GetNearbyCitiesFor(TerrainID::Udaipur)); // not on the map yet

    std::vector<RouteInfo::Nearby> found;
    map->StartRoutine(map->GetNearbyCitiesForAsync(
        TerrainID::Vellore, [&found](RouteInfo::Nearby nearby) { found.push_back(nearby); }, -1, nullptr, 3));
    // The search is spread over frames, so nothing may arrive in the first five.
    for (int frame = 0; frame < 5; ++frame) {
        World::Step(0.02f);
        EXPECT_TRUE(found.empty());
    }
    // Waits at most another 200 steps of 0.02 s, which is 4 s of game time, so a callback that
    // doesn't come fails the test instead of hanging it.
    for (int frame = 0; frame < 200 && found.empty(); ++frame) {
        World::Step(0.02f);
    }
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(GetNames(found[0]), GetNames(map->GetNearbyCitiesFor(TerrainID::Vellore)));
}

TEST_F(MapTest, OnlyCitiesWithAnOfficeArePassedOnTheWayToOthers) {
    // Salem and Madurai have offices too, but the ways there lead through cities without one, so
    // at first just Vellore is found. An office in Attur opens the way to Salem, while Madurai
    // stays cut off.
    std::set<TerrainID> offices{TerrainID::Vellore, TerrainID::Salem, TerrainID::Madurai};
    const auto find = [&](int maxDepth) {
        const std::vector<TerrainID> found = map->GetNearbyUnlockedCities(
            TerrainID::Chennai, maxDepth, [&](TerrainID city) { return offices.contains(city); });
        return std::set<TerrainID>(found.begin(), found.end());
    };
    EXPECT_EQ(find(-1), (std::set<TerrainID>{TerrainID::Vellore}));
    offices.insert(TerrainID::Attur);
    EXPECT_EQ(find(-1), (std::set<TerrainID>{TerrainID::Vellore, TerrainID::Attur, TerrainID::Salem}));

    // Round a ring of cities the short way counts, whichever way is tried first.
    for (const auto& city : cities) {
        offices.insert(GetId(city));
    }
    const auto near = map->GetNearbyCitiesFor(TerrainID::Chennai, 8);
    const std::set<TerrainID> unlocked = find(8);
    // With offices everywhere the lock has no effect. Equal sizes together with the containment
    // below show that both searches find the same cities.
    EXPECT_EQ(unlocked.size(), near->cities.size());
    for (const TerrainItemAndDistance& city : near->cities) {
        EXPECT_TRUE(unlocked.contains(GetId(city.terrainItem))) << city.terrainItem->terrainID;
    }
    LogRecorder log;
    EXPECT_TRUE(map->GetNearbyUnlockedCities(TerrainID::Udaipur, -1, [](TerrainID) { return true; }).empty());
    EXPECT_TRUE(log.Contains("Terrain item not found for Udaipur"));
}

TEST_F(MapTest, TheStableWayIsTheSameFromBothEnds) {
    NodePath there, back;
    int hops = 0;
    float distance = 0, distanceBack = 0;
    EXPECT_TRUE(map->TryGetStableRouteMetrics(TerrainID::Chennai, TerrainID::Vellore, there, hops, distance));
    // Hops count from city to city: the path of three nodes, with the highway in the middle, is
    // one hop.
    EXPECT_EQ(hops, 1);
    EXPECT_EQ(there.size(), 3u);
    EXPECT_TRUE(map->TryGetStableRouteMetrics(TerrainID::Chennai, TerrainID::Bengaluru, there, hops, distance));
    EXPECT_EQ(hops, 3);
    EXPECT_TRUE(map->TryGetStableRouteMetrics(TerrainID::Bengaluru, TerrainID::Chennai, back, hops, distanceBack));
    std::ranges::reverse(back);
    EXPECT_EQ(there, back);
    // Adding floats in the opposite order can round differently, hence the tolerance.
    EXPECT_NEAR(distance, distanceBack, 0.01f);
    // A city has no route to itself.
    EXPECT_FALSE(map->HasStableRoute(TerrainID::Chennai, TerrainID::Chennai));
    EXPECT_FALSE(map->HasStableRoute(TerrainID::Chennai, TerrainID::Udaipur));
}

TEST(RouteLengths, FollowTheDistance) {
    // A tile stands for 50 km and fractions are dropped: 649,999 m are 12 tiles. Shorter distances
    // are raised to three, and infinity gives three as well.
    const std::pair<float, int> cases[] = {
        {0.0f, 3}, {149'999.0f, 3}, {200'000.0f, 4}, {649'999.0f, 12}, {infinity, 3}};
    for (const auto& [metres, tiles] : cases) {
        EXPECT_EQ(RouteInfo::GetNoOfTerrainsFromDistance(metres), tiles) << metres;
    }
    EXPECT_EQ(RouteInfo::GetDistanceFromNoOfTerrains(3), 150'000.0f);
    EXPECT_EQ(RouteInfo::GetTravelTimeForDistance(150'000.0f), 240.0f);
}

// A -- 10 -- B -- 10 -- C and the long way round over D; E is only left, never reached.
TEST(PathFinding, TakesTheShortestWayThatIsAllowed) {
    const auto add = [](const char* name, float x, float z) {
        SceneObject& object = SceneObject::Create(name);
        object.SetPosition({x, 0, z});
        return Ref<NodeItem>(&object.AddComponent<NodeItem>());
    };
    const auto a = add("A", 0, 0), b = add("B", 10, 0), c = add("C", 20, 0), d = add("D", 10, 30), e = add("E", 0, 5);
    // Links work in one direction. A's link to D comes before the one to B, so a search that
    // settled for the first way found would return about 63 instead of 20.
    const std::pair<Ref<NodeItem>, Ref<NodeItem>> links[] = {{a, d}, {d, c}, {a, b}, {b, c}, {e, a}, {c, b}};
    for (const auto& [from, to] : links) {
        from->AddConnectRoadItemNode(to);
    }
    PathFinder& finder = SceneObject::Create("Finder").AddComponent<PathFinder>();

    EXPECT_EQ(finder.FindPath(a, c), (NodePath{a, b, c}));
    EXPECT_EQ(b->actualCost, 10.0f);
    EXPECT_EQ(c->actualCost, 20.0f);
    // The parents used to trace the path are cleared afterwards, so they can't leak into the next
    // search.
    EXPECT_FALSE(b->Parent || c->Parent);
    // An unreachable goal gives a path of the goal alone, the same shape as a search from a node
    // to itself. Callers can't detect failure by an empty path.
    EXPECT_EQ(finder.FindPath(a, e), (NodePath{e}));
    EXPECT_EQ(finder.FindPath(a, a), (NodePath{a}));

    struct Closed : Object, IPathFinderNodeInclusionCondition {
        Ref<NodeItem> node;
        bool CanAddNodeToPath(NodeItem& asked) override { return node != Ref<NodeItem>(&asked); }
    } closed;
    // This overload takes its ends from source and dest, so they are set first.
    finder.source = a;
    finder.dest = c;
    closed.node = b;
    EXPECT_EQ(finder.FindPath(&closed), (NodePath{a, d, c}));
    closed.node = c;
    EXPECT_EQ(finder.FindPath(&closed), (NodePath{c}));

    // A node that is gone while links still lead to it ends the search, with a word in the log.
    b->GetObject().DestroyNow();
    LogRecorder log;
    EXPECT_TRUE(finder.FindPath(a, c).empty());
    EXPECT_TRUE(log.Contains("Destination:C"));
    // Drops A's dead link to B. C still holds one, which doesn't disturb a search that ends there.
    a->RemoveNull();
    EXPECT_EQ(finder.FindPath(a, c), (NodePath{a, d, c}));
    // There is no fixture here to clear the objects away.
    World::Clear();
}
