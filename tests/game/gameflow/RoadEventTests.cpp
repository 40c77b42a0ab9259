// Road events: which tiles of a ride get them, what stands there when a tile or a ride is gone on with, and how their
// parts come to stand.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "game/facilities/events/RoadEventScenes.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/RoadEventManager.h"
#include "game/world/roads/TerrainExitDirectionsMarker.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/ui/Player.h"

#include <gmock/gmock.h>

using namespace player;
using facilities::RoadEventSlot;
using world::TerrainMergeDirection;

namespace gameflow {
namespace {

// Most tests plan a ride from a list of ids, hand tiles to the manager one by one and read from
// their layouts what was put there. An id shown must be one of the plan; it may come again with
// another tile object, which is how a tile that is loaded anew is played. The last ones take the
// real tiles from the catalogue and use their own points.
class RoadEventTest : public testing::Test {
protected:
    RoadEventTest() {
        // Choices are drawn from the shared generator, so a fixed seed makes each test run the
        // same way every time. It comes before anything is planned.
        Random::Shared().Seed(4);
        events = &RoadEventManager::Add(SceneObject::Create("Road Events"));
    }
    ~RoadEventTest() override { World::Clear(); }

    // With a point each 100 m.
    static SceneObject& AddTile(float at, int points, std::vector<RoadEventType> allowed = {RoadEventType::Barricade}) {
        SceneObject& tile = SceneObject::Create("Tile");
        tile.SetPosition({0, 0, at});
        for (int i = 0; i < points; ++i) {
            SceneObject& point = tile.AddChild("Point");
            // Point i lies at the tile's z plus 100 times i: a tile at 1300 with 5 points has them
            // from 1300 to 1700.
            point.SetLocalPosition({0, 0, 100.0f * static_cast<float>(i)});
            point.AddComponent<RoadEventPoint>()._allowedEvents = allowed;
        }
        return tile;
    }
    // Gives each event as its name and the index of its point, such as "X at 3", so that two tiles
    // can be compared by what stands where. An event hangs below its point, and points are the
    // only children of a tile made by AddTile.
    static std::vector<std::string> Describe(const SceneObject& tile) {
        std::vector<std::string> found;
        for (const auto& layout : tile.GetComponentsInChildren<facilities::RoadEventLayout>()) {
            const SceneObject& event = layout->GetObject();
            found.push_back(Format("{0} at {1}", event.GetName(), event.GetParent()->GetSiblingIndex()));
        }
        return found;
    }
    // Plays a tile that is entered at the bottom and left at the top.
    void Show(const std::string& id, SceneObject& tile, bool isCity = false) {
        events->OnTileReady(id, &tile, nullptr, isCity, TerrainMergeDirection::Bottom, TerrainMergeDirection::Top);
    }

    Ref<RoadEventManager> events;
};

TEST_F(RoadEventTest, ATileWithoutRoomLeavesItsEventToALaterOne) {
    // Both entries are for Short. The test needs two events, one that stands on "a" and one that
    // "b" can't place, so the entry with 2 has to be the one that counts.
    events->_budgets = {{jobs::DistanceType::Short, {1, 1}}, {jobs::DistanceType::Short, {2, 2}}};
    events->PlanRide({"first", "a", "b", "last"}, {true, false, false, true}, jobs::DistanceType::Short);
    SceneObject& end = AddTile(0, 3);
    // The city where the ride begins stays empty although it has three points.
    Show("first", end);
    EXPECT_THAT(Describe(end), testing::IsEmpty());
    SceneObject& a = AddTile(1000, 1);
    Show("a", a);
    EXPECT_EQ(Describe(a).size(), 1u);
    SceneObject& b = AddTile(1300, 2); // 300 and 400 m from that one
    Show("b", b);
    EXPECT_THAT(Describe(b), testing::IsEmpty());
    // The event isn't lost: the plan keeps it for a tile with more room.
    EXPECT_EQ(events->GetPlan().carried, 1);

    SceneObject& later = AddTile(1300, 5); // the last two are far enough
    // The same id with a longer tile. Measured from the event at 1000, its points are 300 to 700 m
    // away; the event lands on a far one, and nothing is carried any more.
    Show("b", later);
    ASSERT_EQ(Describe(later).size(), 1u);
    EXPECT_GE(later.GetComponentInChildren<facilities::RoadEventLayout>()->GetObject().GetPosition().z, 1500.0f);
    EXPECT_EQ(events->GetPlan().carried, 0);
}

// Also when the ride was left in between.
TEST_F(RoadEventTest, ATileThatComesAgainShowsTheSame) {
    const std::vector<std::string> route{"first", "a", "last"};
    // Two kinds on eight points leave many choices, so the same result can hardly come about by
    // chance.
    const std::vector<RoadEventType> all{RoadEventType::Barricade, RoadEventType::Breakdown};
    events->_budgets = {{jobs::DistanceType::Long, {1, 1}}};
    events->PlanRide(route, {true, false, true}, jobs::DistanceType::Long);
    SceneObject& tile = AddTile(0, 8, all);
    Show("a", tile);
    const std::vector<std::string> before = Describe(tile);
    ASSERT_EQ(before.size(), 1u);
    // A copy, as the manager's own plan is replaced further down.
    const RoadEventPlan kept = events->GetPlan();
    for (int i = 0; i < 6; ++i) {
        // The first three times the tile comes back within the same ride. From then on the ride is
        // planned anew first, as after a return from the menu, and Resume puts the kept plan in
        // place of the new one; it has to come after PlanRide, which would overwrite it.
        if (i > 2) {
            events->PlanRide(route, {true, false, true}, jobs::DistanceType::Long);
            events->Resume(kept);
        }
        SceneObject& again = AddTile(0, 8, all);
        Show("a", again);
        EXPECT_EQ(Describe(again), before);
    }
}

TEST_F(RoadEventTest, EachThatTheBusComesToCountsOnce) {
    events->PlanRide({"first", "a", "last"}, {true, false, true}, jobs::DistanceType::Short);
    SceneObject& tile = AddTile(0, 2); // 100 m from each other
    // Both points are forced, since events 100 m apart would be too close to each other for the
    // usual choice.
    tile.GetChild(0).GetComponent<RoadEventPoint>()->_alwaysSpawn = true;
    tile.GetChild(1).GetComponent<RoadEventPoint>()->_alwaysSpawn = true;
    Show("a", tile);
    for (int pass = 0; pass < 2; ++pass) {
        // Goes by the first event twice, from 100 m before it to 20 m behind it, and stays 80 m
        // short of the second. Steps of 10 m meet 0 exactly, so in each pass there is one report
        // of 2 s at a crawl: 4 s of delay in all, and one event reached, not two.
        for (float z = -100.0f; z < 30.0f; z += 10.0f) {
            events->TrackPlayer({0, 0, z}, z == 0.0f ? 0.5f : 10.0f, 2.0f);
        }
    }
    EXPECT_EQ(events->GetReachedCount(), 1);
    EXPECT_EQ(events->GetDelay(), 4.0f) << "what it stood there";
    // Beyond the second event, which now counts as well. It is passed at speed.
    events->TrackPlayer({0, 0, 120}, 10.0f, 2.0f);
    EXPECT_EQ(events->GetReachedCount(), 2);
}

TEST_F(RoadEventTest, NothingComesUponABusThatGoesOnWithItsRide) {
    events->_budgets = {{jobs::DistanceType::Short, {2, 2}}};
    events->PlanRide({"first", "a", "b", "last"}, {true, false, false, true}, jobs::DistanceType::Short);
    // The tile on which the bus goes on stays empty, but its event is kept. "b" takes the one that
    // is its own and not both, so one is still carried at the end.
    events->LeaveOut("a");
    SceneObject& a = AddTile(0, 8);
    Show("a", a);
    EXPECT_THAT(Describe(a), testing::IsEmpty());
    SceneObject& b = AddTile(2000, 8);
    Show("b", b);
    EXPECT_EQ(Describe(b).size(), 1u);
    EXPECT_EQ(events->GetPlan().carried, 1);
}

TEST_F(RoadEventTest, PartsFollowTheLaneAndStandOnTheRoad) {
    constexpr float height = 3.0f;
    SceneObject& road = SceneObject::Create("Road");
    road.SetLayer(static_cast<int>(foundation::Layer::Road));
    // The middle of the box is 2.5 m high and the box 1 m thick, so the road's surface lies at 3
    // m.
    road.AddComponent<BoxCollider>().SetBox({0, height - 0.5f, 0}, {200, 1, 200});
    SceneObject& tile = AddTile(0, 1);
    RoadEventPoint& point = *tile.GetComponentInChildren<RoadEventPoint>();
    // One metre above the road and turned by a quarter, so that a part placed by the point's
    // height or without its turn shows up below.
    point.GetObject().SetPose({0, height + 1.0f, 0}, Quaternion::Euler(0, 90, 0));
    // Two entries for the same part: the first one counts, and 9, 9, 9 must not.
    point._slots = {{RoadEventSlot::Gate2, {4, 0, 10}, {0, 0, 0, 0}}, {RoadEventSlot::Gate2, {9, 9, 9}, {}}};
    const SceneObject& event = events->Spawn(point, *Resources::LoadTemplate("Road Events/Breakdown/Truck"), "a");
    const SceneObject& gate = *event.FindChild("Gate2");
    EXPECT_LT(Distance(gate.GetLocalPosition(), {4, 0, 10}), 0.01f);
    const SceneObject& truck = *gate.FindChild("Truck");
    // The quarter turn takes 4, 0, 10 to x = 10 and z = -4; the 1.1 m are the truck's own place in
    // its gate. The height is that of the road, 3 m, and not the 4 m of the point.
    EXPECT_LT(Distance(truck.GetPosition(), {10, height, -4 + 1.1f}), 0.15f);
}

// Wherever it comes from and goes to; and nobody stands on a way that it doesn't take.
TEST_F(RoadEventTest, PoliceCheckARideThatPassesACity) {
    for (const char* name : {"city", "town", "small-town", "hill-town"}) {
        const SceneObject& sample = world::TileTemplates::Prepare(name);
        const auto& exits = sample.GetComponent<world::PlannedTile>()->plan->exits;
        for (const world::PlannedExit& entry : exits) {
            for (const world::PlannedExit& exit : exits) {
                if (entry.side == exit.side) {
                    continue;
                }
                // Nothing is budgeted, so what stands there comes from the city on the way and not
                // from the usual share of events.
                events->_budgets.clear();
                events->PlanRide({"first", "a", "last"}, {true, true, true}, jobs::DistanceType::Short);
                SceneObject& tile = Instantiate(sample);
                // Points that are switched off are found, too, and all are switched on. The
                // manager then has to choose by the sides of entry and exit, as none is ruled out
                // by being inactive.
                for (const auto& point : tile.GetComponentsInChildren<RoadEventPoint>(true)) {
                    point->GetObject().SetActive(true);
                }
                events->OnTileReady("a", &tile, nullptr, true, entry.side, exit.side);
                const auto found = tile.GetComponentInChildren<facilities::RoadEventLayout>();
                ASSERT_TRUE(found) << name << " from " << ToText(entry.side) << " to " << ToText(exit.side);
                EXPECT_THAT(found->GetObject().GetName(), testing::AnyOf("Car(Clone)", "Post(Clone)"));
                // Removed at once, before the next pair of sides gets its own copy of the town.
                tile.DestroyNow();
            }
        }
    }
}

// The other lane stays free on every tile, in bends, too.
TEST_F(RoadEventTest, ABusGetsPastOnAllTiles) {
    // Counts the points that were looked at, so that the test can't pass because no tile has one.
    int places = 0;
    for (const world::TileDescription& description : world::GetTileCatalogue()) {
        const Ref<world::PlannedTile> planned =
            Instantiate(world::TileTemplates::Prepare(description.name)).GetComponent<world::PlannedTile>();
        events->_spawnAtEveryPoint = true;
        events->PlanRide({"a"}, {false}, jobs::DistanceType::Short);
        for (const auto& point : planned->GetObject().GetComponentsInChildren<RoadEventPoint>(true)) {
            // A point without an entry or exit side could not be matched with the way of a ride.
            const auto marker = point->GetComponent<world::TerrainExitDirectionsMarker>();
            EXPECT_FALSE(marker->_entryDirections.empty() || marker->_exitDirections.empty());
            point->GetObject().SetActive(true);
            ++places;
        }
        Show("a", planned->GetObject());
        for (const world::PlannedEventPlace& place : planned->plan->eventPlaces) {
            // Every 5 m from 45 m before the event to 25 m behind it, measured the way the traffic
            // goes. The way turns both the distance and the side, so events on either side of the
            // road are checked alike.
            for (float along = -45.0f; along < 30.0f; along += 5.0f) {
                const float at = place.at + place.way * along;
                const float lane = planned->plan->GetRoad(place.road).road.section.GetLane(0);
                const Vector3 middle = planned->plan->Beside(place.road, at, -place.way * lane);
                // The box is about as big as the front of a bus. Its middle is 1.8 m above the
                // road, so the road itself doesn't count as in the way.
                EXPECT_TRUE(Physics::IsBoxFree(middle + Vector3{0, 1.8f, 0}, {1.4f, 1.2f, 2.5f},
                                               planned->plan->LookAlong(place.road, at, place.way),
                                               {.layers = foundation::MaskOf({foundation::Layer::Environment})}))
                    << description.name << " road " << place.road << " at " << at;
            }
        }
        // Otherwise its parts would still stand there when the next tile is tested in the same
        // place.
        planned->GetObject().DestroyNow();
    }
    EXPECT_GE(places, 20);
}

// Ways are shown and driven by the road graph: it must know the other lane as free, in bends, too.
TEST_F(RoadEventTest, AWayLeadsPastEachOnAllTiles) {
    int places = 0;
    for (const world::TileDescription& description : world::GetTileCatalogue()) {
        const Ref<world::PlannedTile> planned =
            Instantiate(world::TileTemplates::Prepare(description.name)).GetComponent<world::PlannedTile>();
        const world::TilePlan& plan = *planned->plan;
        for (const auto& point : planned->GetObject().GetComponentsInChildren<RoadEventPoint>(true)) {
            // A point doesn't say which planned place it belongs to, so the nearest one is taken.
            const auto place = std::ranges::min_element(plan.eventPlaces, {}, [&](const auto& each) {
                return Distance(each.position, point->GetObject().GetPosition());
            });
            const world::PlannedRoad& road = plan.GetRoad(place->road);
            // Gives the lane at a distance along the event's way, before it if negative, on the
            // side of those who drive that way.
            const auto findLane = [&](int lane, float along) {
                return FindLane(plan.Beside(place->road, place->at + place->way * along,
                                            -place->way * road.road.section.GetLane(lane)));
            };
            const int from = findLane(1, -65), to = findLane(1, 65);
            // Measured while the point is still switched off and the road free; this is what the
            // way past an event is compared with.
            const float before = BusWay::Find(from, to).length;
            point->GetObject().SetActive(true);
            for (const char* name : {"Barricade/Barriers", "Breakdown/Car"}) {
                SceneObject& event =
                    events->Spawn(*point, *Resources::LoadTemplate(std::string("Road Events/") + name), "a");
                // The road graph has to take the new event in before it is asked again.
                World::Step();
                const float length = BusWay::Find(from, to).length;
                // Changing lanes may cost up to 30 m. If the graph took the road for closed, the
                // length would be that of a long way round or infinite, and either fails here.
                EXPECT_LT(length, before + 30.0f) << name << " on " << description.name << ", road " << place->road
                                                  << " at " << place->at << ", way " << place->way;
                // The second kind must find the road free of the first, or both would be measured
                // together.
                event.DestroyNow();
                ++places;
            }
        }
        planned->GetObject().DestroyNow();
    }
    // Each point counts twice here, once for each kind of event, so ten points are enough.
    EXPECT_GE(places, 20);
}

} // namespace
} // namespace gameflow
