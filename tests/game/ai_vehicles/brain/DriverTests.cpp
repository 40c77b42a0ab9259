// What a driver decides on a small road graph, without any vehicle around him.

#include "engine/World.h"
#include "engine/core/Log.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace ai_vehicles {
namespace {

struct Driver : VehicleContext {
    Driver() { // what the vehicle's template would say
        WaypointType = traffic::WaypointType::Vehicle;
        MinPathLength = 8;
        MaxPathLength = 40;
        NearestSearchDistance = 60.0f;
        ArriveDistance = 3.0f;
    }
    void Stand(Vector3 position) { own.HoldPose(position, Quaternion::Identity()); }
};

class DriverTest : public testing::Test {
protected:
    void SetUp() override { engine::World::Clear(); }
    void TearDown() override { engine::World::Clear(); }

    // Waypoints 10 m apart, straight on; the last leads back to the first. Returns that one's id.
    static int AddRing(int count, const std::vector<int>& limits = {}) {
        auto& path = engine::CreateAsset<traffic::LocalPathAsset>("ring");
        for (int i = 0; i < count; ++i) {
            traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
            waypoint.packedLocalId = i;
            waypoint.localPosition = {0, 0, 10.0f * static_cast<float>(i)};
            waypoint.speedLimitKmh = limits.empty() ? 0 : limits[static_cast<std::size_t>(i)];
            path.localLinks.push_back({i, (i + 1) % count});
        }
        const int id = traffic::LocalPathCollection::RegisterPlacement(&path, &engine::SceneObject::Create("Ring"));
        return traffic::GlobalWaypointIdUtility::Pack(id, 0);
    }
};

TEST_F(DriverTest, WhoHasNoDestinationDrivesOnForEver) {
    const int first = AddRing(10);
    Driver driver;
    driver.Stand({0, 0, 12});
    ASSERT_EQ(driver.NeedsRoute(), NodeStatus::Success);
    ASSERT_EQ(driver.AcquireRoute(), NodeStatus::Success);
    EXPECT_EQ(driver.NeedsRoute(), NodeStatus::Failure);
    std::vector<int> reached;
    driver.planner.WaypointReached.Add([&](int waypoint) { reached.push_back(waypoint - first); });
    for (int i = 0; i < 200; ++i) {
        const int next = driver.route.GetCurrentWaypoint();
        driver.Stand(driver.route.WaypointPos(driver.route.GetIndex()));
        ASSERT_EQ(driver.ReachedTarget(), NodeStatus::Success);
        driver.AdvanceOrLoop();
        ASSERT_EQ(driver.route.GetCurrentWaypoint() - first, (next - first + 1) % 10) << "after " << i;
    }
    EXPECT_EQ(reached.size(), 200u);
    EXPECT_FALSE(driver.planner.WantsDespawn());
    EXPECT_LT(driver.route.GetWaypoints().size(), 150u) << "what lies behind is forgotten";
}

TEST_F(DriverTest, AWaypointIsReachedNearItOrPastIt) {
    AddRing(10);
    Driver driver;
    driver.Stand({0, 0, 0});
    driver.AcquireRoute();
    driver.route.SetIndex(static_cast<int>(driver.route.GetWaypoints().size()) > 2 ? 1 : 0);
    const Vector3 target = driver.route.WaypointPos(driver.route.GetIndex());
    struct Case {
        Vector3 offset;
        NodeStatus isReached;
    };
    for (const Case& c : {Case{{0, 0, -4}, NodeStatus::Failure}, Case{{0, 0, -2}, NodeStatus::Success},
                          Case{{8, 0, 1}, NodeStatus::Success}, Case{{8, 0, -1}, NodeStatus::Failure}}) {
        driver.Stand(target + c.offset);
        EXPECT_EQ(driver.ReachedTarget(), c.isReached) << c.offset.x << " " << c.offset.z;
    }
}

TEST_F(DriverTest, SlowsDownInTimeForALowerLimit) {
    // 100 m without a limit, and then 30 km/h for longer than he looks ahead.
    std::vector<int> limits(40, 30);
    std::fill(limits.begin(), limits.begin() + 11, 0);
    const int first = AddRing(40, limits);
    Driver driver;
    driver.MinPathLength = driver.MaxPathLength = 39;
    driver.SpeedLimitAverageWindow = 1;
    driver.Stand({0, 0, 0});
    driver.route.EnsureQuery();
    driver.orders.SeedRoute(first);
    const float limit = 30 / 3.6f;
    EXPECT_NEAR(driver.cruise.SpeedLimitAheadCap(35), std::sqrt(8.2404f * 100 + limit * limit), 0.01f);
    EXPECT_EQ(driver.cruise.SpeedLimitAheadCap(15), engine::infinity) << "too far away to care yet";
    driver.Stand({0, 0, 150});
    driver.route.SetIndex(16);
    EXPECT_NEAR(driver.cruise.SpeedLimitAheadCap(15), limit, 0.01f);
}

TEST_F(DriverTest, TellsOfHisArrivalOnce) {
    const int first = AddRing(10);
    Driver driver;
    driver.Stand({0, 0, 0});
    EXPECT_FALSE(driver.orders.SetRoute({first, first + 2}));
    ASSERT_TRUE(driver.orders.SetRoute({first, first + 1, first + 2}));
    int arrivals = 0;
    driver.planner.DestinationReached.Add([&] { ++arrivals; });
    driver.route.SetIndex(2);
    driver.Stand({0, 0, 20});
    driver.AdvanceOrLoop();
    driver.AdvanceOrLoop();
    EXPECT_EQ(arrivals, 1);
    EXPECT_TRUE(driver.route.AtGoal());

    // A listener that gives him another route when he arrives hears nothing of the old one.
    ASSERT_TRUE(driver.orders.SetRoute({first + 2, first + 3}));
    driver.planner.WaypointReached.Add([&](int) { driver.orders.SetRoute({first + 3, first + 4}); });
    driver.route.SetIndex(1);
    driver.AdvanceOrLoop();
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(driver.route.GetDestination(), first + 4);
}

TEST_F(DriverTest, StandsAtAStopAsLongAsAsked) {
    const int first = AddRing(10);
    Driver driver;
    driver.Stand({0, 0, 0});
    driver.MinPathLength = driver.MaxPathLength = 2;
    driver.orders.SeedRoute(first + 5);
    EXPECT_FALSE(driver.orders.StopAndHold({.WaypointId = first + 2, .DwellSeconds = 2}))
        << "20 m away, and not on the way";
    ASSERT_TRUE(driver.orders.StopAndHold({.WaypointId = first + 1, .DwellSeconds = 2}));
    std::vector<AgendaEvent> events;
    driver.planner.AgendaEventRaised.Add([&](const AgendaEvent& event) { events.push_back(event); });
    driver.GetBlackboard().TickDelta = 0.5f;
    for (int i = 0; i < 10; ++i) {
        driver.AgendaConstraints(); // on his way, he isn't there yet
    }
    EXPECT_TRUE(events.empty());
    driver.Stand({0, 0, 9});
    for (int i = 0; i < 4; ++i) {
        driver.AgendaConstraints();
    }
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].Kind, AgendaEventKind::StopCompleted);
    EXPECT_FALSE(events[0].TimedOut);
}

TEST_F(DriverTest, HootsForASecondAndThenIsSilent) {
    Driver driver;
    driver.GetBlackboard().TickDelta = 0.1f;
    const auto countBlast = [&driver](int ticks) {
        int sounding = 0;
        for (int i = 0; i < ticks; ++i) {
            sounding += driver.output.GateHorn(true) ? 1 : 0;
        }
        driver.output.GateHorn(false);
        return sounding;
    };
    EXPECT_EQ(countBlast(30), 10);
    EXPECT_EQ(countBlast(30), 0) << "still tired of it";
    for (int i = 0; i < 80; ++i) {
        driver.output.GateHorn(false);
    }
    EXPECT_EQ(countBlast(30), 10);
}

} // namespace
} // namespace ai_vehicles
