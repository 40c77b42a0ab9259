// People on foot: along their paths, past each other, and over the road.

#include "engine/World.h"
#include "engine/core/Time.h"
#include "engine/navigation/NavAgent.h"
#include "engine/physics/Body.h"
#include "game/foundation/Layers.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/movers/MoverBase.h"
#include "game/traffic/movers/MoverManager.h"

#include <gtest/gtest.h>

namespace traffic {
namespace {

using engine::SceneObject;
using engine::Vector2;

class TestMover : public MoverBase {
    COMPONENT(TestMover, MoverBase)

public:
    int arrivals = 0; // made at run time
    bool isOnRoad = false;
    bool MindsVehicles() const override { return isOnRoad; }

protected:
    void OnPathComplete() override { ++arrivals; }
};

COMPONENT_CODE(TestMover)

class MoverTest : public testing::Test {
protected:
    void SetUp() override {
        auto& path = engine::CreateAsset<LocalPathAsset>("footpath");
        path.waypointType = WaypointType::Pedestrian;
        for (int i = 0; i < 10; ++i) {
            path.waypoints.push_back(
                {.packedLocalId = i, .localPosition = {0, 0, 5 * static_cast<float>(i)}, .localEuler = {}});
        }
        const int pathId = LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Footpath"));
        for (int i = 0; i < 10; ++i) {
            waypoints.push_back(GlobalWaypointIdUtility::Pack(pathId, i));
        }
    }
    void TearDown() override { engine::World::Clear(); }

    static TestMover& AddMover(float x, float z) {
        SceneObject& object = SceneObject::Create("Mover");
        object.SetPosition({x, 0, z});
        return object.AddComponent<TestMover>();
    }
    static void Run(double seconds) {
        for (const double end = engine::Time::GetNow() + seconds; engine::Time::GetNow() < end;) {
            engine::World::Step(0.033);
        }
    }

    std::vector<int> waypoints;
};

TEST_F(MoverTest, SomebodyFollowsHisPathAndWaitsWhenHeIsHeld) {
    TestMover& mover = AddMover(0, 0);
    EXPECT_FALSE(mover.SetPath({}));
    ASSERT_TRUE(mover.SetPath({waypoints.begin(), waypoints.begin() + 5}));
    Run(5);
    const float reached = mover.GetObject().GetPosition().z;
    EXPECT_NEAR(reached, 5 * mover._maxSpeed, 1.0f);
    mover.SetHold(true);
    Run(5);
    EXPECT_NEAR(mover.GetObject().GetPosition().z, reached, 0.5f);
    mover.SetHold(false);
    Run(15);
    EXPECT_EQ(mover.arrivals, 1);
    EXPECT_FALSE(mover.HasActivePath());
    EXPECT_NEAR(mover.GetObject().GetPosition().z, 20, 0.6f);
    Run(1);
    EXPECT_EQ(mover.arrivals, 1);

    mover.GetObject().SetActive(false);
    EXPECT_TRUE(MoverManager::GetMovers().empty());
}

TEST_F(MoverTest, TwoWhoMeetWalkPastEachOther) {
    TestMover &north = AddMover(0.05f, 0), &south = AddMover(0, 20), &standing = AddMover(0, 33);
    north.SetPath(waypoints);
    south.SetPath({waypoints.rbegin() + 5, waypoints.rend()});
    float nearest = engine::infinity;
    const auto measure = [&](const MoverBase& other) {
        nearest = std::min(nearest, Distance(north.GetObject().GetPosition(), other.GetObject().GetPosition()));
    };
    for (int i = 0; i < 1400; ++i) {
        engine::World::Step(0.033);
        measure(south);
        measure(standing);
    }
    EXPECT_GT(nearest, 0.5f);
    EXPECT_EQ(north.arrivals, 1);
    EXPECT_EQ(south.arrivals, 1);
    EXPECT_NEAR(standing.GetObject().GetPosition().z, 33, 0.01f) << "others walk round him";
}

TEST_F(MoverTest, SomebodyTurnsBeforeHeGoesAndWalksRoundWhoWaitsForABus) {
    SceneObject& waiting = SceneObject::Create("Waiting");
    waiting.SetPosition({0.1f, 0, 12});
    waiting.AddComponent<engine::NavAgent>().SetEnabled(false);
    TestMover& mover = AddMover(0, 20); // looks the other way
    SceneObject& self = mover.GetObject();
    mover.SetPath({waypoints.rbegin() + 5, waypoints.rend()});
    float nearest = engine::infinity, fastestTurn = 0;
    while (mover.HasActivePath()) {
        const engine::Quaternion before = self.GetRotation();
        engine::World::Step(0.033);
        fastestTurn = std::max(fastestTurn, Angle(before, self.GetRotation()) / engine::Time::GetDelta());
        nearest = std::min(nearest, Distance(self.GetPosition(), waiting.GetPosition()));
    }
    EXPECT_LT(fastestTurn, 250.0f);
    EXPECT_GT(nearest, 0.45f);
}

// A pair doesn't drift apart, and others don't walk between them.
TEST(ObstacleAvoidanceTest, WhoWalkTogetherStayTogether) {
    ObstacleAvoidance avoidance;
    std::vector<AvoidanceAgent> agents(3);
    for (int i = 0; i < 3; ++i) {
        agents[static_cast<std::size_t>(i)].id = i + 1;
    }
    agents[1].companionId = 1;
    agents[1].position = {0.5f, 0};
    agents[2].position = {0.2f, 8};
    float nearest = engine::infinity;
    for (int frame = 0; frame < 300; ++frame) {
        agents[0].velocity = {0, 1};
        agents[1].velocity = agents[0].velocity + (agents[0].position + Vector2{0.6f, 0} - agents[1].position) * 2;
        agents[2].velocity = {0, -1};
        avoidance.Update(agents, agents.size(), 0.033f);
        for (AvoidanceAgent& agent : agents) {
            agent.position += agent.velocity * 0.033f;
        }
        for (std::size_t i = 0; i < 2; ++i) {
            nearest = std::min(nearest, Distance(agents[i].position, agents[2].position));
        }
    }
    EXPECT_LT(Distance(agents[0].position, agents[1].position), 0.8f);
    EXPECT_GT(nearest, 0.5f);
}

TEST_F(MoverTest, WhoMeetsAVehicleWalksRoundItOrWaitsUntilItHasGone) {
    SceneObject& vehicle = SceneObject::Create("Vehicle");
    vehicle.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    vehicle.SetPosition({0.3f, 0, 9});
    auto& body = vehicle.AddComponent<engine::Body>();
    body.SetKinematic(true);
    vehicle.AddComponent<engine::BoxCollider>().SetBox({0, 0.9f, 0}, {1.8f, 1.8f, 4.2f});
    TestMover& mover = AddMover(0, 0);
    mover.SetPath({waypoints.begin(), waypoints.begin() + 5});
    const auto isInside = [&] {
        const engine::Vector3 place = vehicle.InverseTransformPoint(mover.GetCurrentPosition());
        return std::fabs(place.x) < 0.9f && std::fabs(place.z) < 2.1f;
    };
    for (int i = 0; i < 900 && mover.HasActivePath(); ++i) {
        engine::World::Step(0.033);
        ASSERT_FALSE(isInside()) << mover.GetCurrentPosition().z;
    }
    EXPECT_EQ(mover.arrivals, 1);

    // On the way back it drives across his path.
    mover.SetPath({waypoints.rbegin() + 5, waypoints.rend()});
    vehicle.SetPose({-1, 0, 14}, engine::Quaternion::Euler(0, 90, 0));
    body.SetKinematic(false);
    body.usesGravity = false;
    for (int i = 0; i < 900 && mover.HasActivePath(); ++i) {
        body.SetVelocity({1, 0, 0});
        engine::World::Step(0.033);
        ASSERT_FALSE(isInside()) << mover.GetCurrentPosition().z;
    }
    EXPECT_EQ(mover.arrivals, 2);
}

TEST_F(MoverTest, NobodyGoesThroughABenchToItsFrontNorIntoAWallForOthers) {
    struct Thing {
        engine::Vector3 place, size;
    };
    constexpr Thing bench{{0, 0.5f, 12}, {1.6f, 1, 0.4f}}, wall{{0.85f, 1, 35}, {1, 2, 12}};
    for (const Thing& thing : {bench, wall}) {
        SceneObject& object = SceneObject::Create("Thing");
        object.SetLayer(static_cast<int>(foundation::Layer::Environment));
        object.AddComponent<engine::BoxCollider>().SetBox(thing.place, thing.size);
    }
    const auto isInside = [](const MoverBase& mover, const Thing& thing) {
        const engine::Vector3 way = mover.GetCurrentPosition() - thing.place;
        return std::fabs(way.x) < 0.5f * thing.size.x + 0.1f && std::fabs(way.z) < 0.5f * thing.size.z + 0.1f;
    };
    TestMover &guest = AddMover(0, 5), &north = AddMover(0.1f, 25), &south = AddMover(0.1f, 45);
    guest.SetPath({waypoints[2]}, engine::Vector3{0, 0, 12.6f});
    north.SetPath({waypoints.begin() + 5, waypoints.end()});
    south.SetPath({waypoints.rbegin(), waypoints.rbegin() + 5});
    for (int i = 0; i < 900; ++i) {
        engine::World::Step(0.033);
        ASSERT_FALSE(isInside(guest, bench)) << guest.GetCurrentPosition().x << ", " << guest.GetCurrentPosition().z;
        ASSERT_FALSE(isInside(north, wall)) << north.GetCurrentPosition().x << ", " << north.GetCurrentPosition().z;
        ASSERT_FALSE(isInside(south, wall)) << south.GetCurrentPosition().x << ", " << south.GetCurrentPosition().z;
    }
    for (const TestMover* each : {&guest, &north, &south}) {
        EXPECT_EQ(each->arrivals, 1) << each->GetCurrentPosition().x << ", " << each->GetCurrentPosition().z;
    }
}

// It stands across his way, and its end lies farther aside than what he goes to lies ahead.
TEST_F(MoverTest, WhoMeetsALongBusWalksRoundItsEnd) {
    SceneObject& bus = SceneObject::Create("Bus");
    bus.SetLayer(static_cast<int>(foundation::Layer::Player));
    bus.SetPose({0.5f, 0, 12.5f}, engine::Quaternion::Euler(0, 80, 0));
    bus.AddComponent<engine::Body>().SetKinematic(true);
    bus.AddComponent<engine::BoxCollider>().SetBox({0, 1.6f, 0}, {2.6f, 3.2f, 12});
    TestMover& mover = AddMover(0, 5);
    mover.SetPath({waypoints.begin() + 1, waypoints.begin() + 4});
    Run(40);
    EXPECT_EQ(mover.arrivals, 1) << mover.GetCurrentPosition().x << ", " << mover.GetCurrentPosition().z;
}

// Vehicles cross his way one after the other, and none of them brakes.
TEST_F(MoverTest, WhoCrossesARoadKeepsClearOfThoseWhoDriveThere) {
    struct Lane {
        float z, speed; // m/s, to the right
    };
    const Lane lanes[] = {{8, 9}, {12, 14}, {17, -6}};
    std::vector<engine::Body*> vehicles;
    while (vehicles.size() < std::size(lanes)) {
        SceneObject& vehicle = SceneObject::Create("Vehicle");
        vehicle.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
        vehicle.AddComponent<engine::BoxCollider>().SetBox({0, 0.9f, 0}, {1.8f, 1.8f, 4.2f});
        vehicles.push_back(&vehicle.AddComponent<engine::Body>());
        vehicles.back()->usesGravity = false;
    }
    TestMover& mover = AddMover(0, 0);
    mover.isOnRoad = true;
    for (int start = 0; start < 12; ++start) { // he meets them each time in another place
        mover.GetObject().SetPosition({0, 0, 0});
        mover.SetPath({waypoints.begin(), waypoints.begin() + 5});
        for (int i = 0; mover.HasActivePath(); ++i) {
            ASSERT_LT(i, 1800) << "he never gets across";
            for (std::size_t k = 0; k < vehicles.size(); ++k) {
                const Lane& lane = lanes[k];
                SceneObject& vehicle = vehicles[k]->GetObject();
                if (i == 0 || std::fabs(vehicle.GetPosition().x) > 60) { // the next one comes
                    const float from = i == 0 ? 60.0f - 5 * static_cast<float>(start) : 60.0f;
                    vehicle.SetPose({std::copysign(from, -lane.speed), 0, lane.z},
                                    engine::Quaternion::Euler(0, std::copysign(90.0f, lane.speed), 0));
                }
                vehicles[k]->SetVelocity({lane.speed, 0, 0});
                const engine::Vector3 place = vehicle.InverseTransformPoint(mover.GetCurrentPosition());
                ASSERT_FALSE(std::fabs(place.x) < 1.1f && std::fabs(place.z) < 2.3f) << start << ", lane " << k;
            }
            engine::World::Step(0.033);
        }
    }
    EXPECT_EQ(mover.arrivals, 12);
}

TEST(ObstacleAvoidanceTest, ACrowdWithOppositeGoalsUntangles) {
    constexpr int count = 12;
    constexpr float radius = 10.0f, step = 1 / 30.0f;
    ObstacleAvoidance avoidance;
    std::vector<AvoidanceAgent> agents(count);
    std::vector<Vector2> goals;
    for (int i = 0; i < count; ++i) {
        const float angle = 2 * engine::pi * static_cast<float>(i) / count;
        agents[static_cast<std::size_t>(i)].position = Vector2{std::cos(angle), std::sin(angle)} * radius;
        goals.push_back(agents[static_cast<std::size_t>(i)].position * -1);
    }
    float nearest = engine::infinity;
    for (int frame = 0; frame < 60 * 30; ++frame) {
        for (std::size_t i = 0; i < agents.size(); ++i) {
            const Vector2 way = goals[i] - agents[i].position;
            agents[i].velocity = way.Length() > 1 ? way.Normalized() : way;
        }
        avoidance.Update(agents, agents.size(), step);
        for (AvoidanceAgent& agent : agents) {
            EXPECT_LE(agent.velocity.Length(), agent.maxSpeed + 0.01f);
            agent.position += agent.velocity * step;
        }
        for (std::size_t i = 0; i < agents.size(); ++i) {
            for (std::size_t j = 0; j < i; ++j) {
                nearest = std::min(nearest, Distance(agents[i].position, agents[j].position));
            }
        }
    }
    EXPECT_GT(nearest, 0.45f) << "shoulders may touch";
    for (std::size_t i = 0; i < agents.size(); ++i) {
        EXPECT_LT(Distance(agents[i].position, goals[i]), 1.0f);
    }
}

TEST(ObstacleAvoidanceTest, WhoStandInEachOtherStepApart) {
    ObstacleAvoidance avoidance;
    std::vector<AvoidanceAgent> agents(2);
    for (int frame = 0; frame < 60; ++frame) {
        avoidance.Update(agents, agents.size(), 0.033f);
        for (AvoidanceAgent& agent : agents) {
            agent.position += agent.velocity * 0.033f;
            agent.velocity = {};
        }
    }
    EXPECT_GT(Distance(agents[0].position, agents[1].position), 0.55f);
}

} // namespace
} // namespace traffic
