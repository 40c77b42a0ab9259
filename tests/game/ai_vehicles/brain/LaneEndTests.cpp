// Where two lanes become one, beside the player's bus.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/ai_vehicles/boards/MergeRequests.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"
#include "tests/game/ai_vehicles/VehicleTest.h"

#include <tuple>

namespace ai_vehicles {
namespace {

using engine::Body;
using engine::SceneObject;
using engine::Vector3;
using world::VehicleKind;

constexpr float fastLane = 3.5f;
constexpr int kerbWaypoints = 80, fastWaypoints = 25; // 8 m apart

class LaneEndTest : public VehicleTest {
protected:
    void SetUp() override {
        VehicleTest::SetUp();
        RegisterTrafficTemplates();
        _first = LayRoad(0.0f, 0);
    }

    // So far to the right; the fast lane has these tags. Returns the kerb lane's first waypoint.
    static int LayRoad(float aside, int fastTags) {
        auto& path = engine::CreateAsset<traffic::LocalPathAsset>(engine::Format("road {0}", aside));
        for (int i = 0; i < kerbWaypoints + fastWaypoints; ++i) {
            const bool isKerb = i < kerbWaypoints;
            const int step = isKerb ? i : i - kerbWaypoints;
            traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
            waypoint.packedLocalId = i;
            waypoint.localPosition = {aside + (isKerb ? 0 : fastLane), 0, 8.0f * static_cast<float>(step)};
            waypoint.tags = isKerb ? 0 : fastTags;
            waypoint.speedLimitKmh = 50;
            waypoint.halfWidthLeft = waypoint.halfWidthRight = 1.75f;
            if (step > 0) {
                path.localLinks.push_back({i - 1, i});
            }
        }
        path.localLinks.push_back({kerbWaypoints + fastWaypoints - 1, fastWaypoints + 2});
        const int road = traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Road"));
        return traffic::GlobalWaypointIdUtility::Pack(road, 0);
    }

    static Body& AddPlayer(float z, float x = 0.0f) {
        SceneObject& bus = SceneObject::Create("Bus");
        bus.SetLayer(static_cast<int>(foundation::Layer::Player));
        bus.SetPosition({x, 0, z});
        bus.AddComponent<engine::BoxCollider>().SetBox({0, 1.6f, 0}, {2.5f, 3, 12});
        auto& body = bus.AddComponent<Body>();
        engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player")->SetPlayer(&bus);
        return body;
    }

    BehaviourTreeVehicleBrain& AddDriverInFastLane(int step, float speed) {
        return AddDriver(_first + kerbWaypoints + step, speed);
    }

    static BehaviourTreeVehicleBrain& AddDriver(int place, float speed) {
        const auto& waypoint = *traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(place);
        SceneObject& car =
            engine::Instantiate(*LoadTrafficTemplate(VehicleKind::Saloon), {0, 0, -100}, waypoint.worldRotation);
        auto& brain = *car.GetComponent<BehaviourTreeVehicleBrain>();
        brain.OnSpawned(waypoint, {});
        brain.SetInitialSpeed(speed);
        return brain;
    }

    int _first = 0;
};

// A faster one comes up to him where its lane ends.
TEST_F(LaneEndTest, NobodySqueezesInBesideThePlayer) {
    constexpr float speed = 7;
    for (const float start : {120.0f, 126.0f, 132.0f, 138.0f, 144.0f}) {
        SCOPED_TRACE(engine::Format("the bus begins at {0:F0}", start));
        Body& player = AddPlayer(start);
        BehaviourTreeVehicleBrain& car = AddDriverInFastLane(10, 13);
        float closest = 100; // to the side, while they are beside each other
        Vector3 way;
        engine::World::StepFor(30, [&] {
            player.SetVelocity({0, 0, speed});
            way = car.GetObject().GetPosition() - player.GetObject().GetPosition();
            if (std::abs(way.z) < 8) {
                closest = std::min(closest, way.x);
            }
            return way.x < 1.0f;
        });
        EXPECT_GT(closest, 2.5f);
        EXPECT_LT(way.x, 1.0f) << "stands where its lane ends";
        car.GetObject().DestroyNow();
        player.GetObject().DestroyNow();
    }
}

// Its lane is closed, and its new route begins in that of the player, who is close behind.
TEST_F(LaneEndTest, WhoLeavesAClosedLaneLetsThePlayerPass) {
    constexpr int step = 20;
    constexpr float aside = 2.8f;
    traffic::RuntimeWaypoint waypoint =
        *traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(_first + step);
    for (const float behind : {20.0f, 26.0f, 32.0f}) {
        SCOPED_TRACE(behind);
        Body& player = AddPlayer(8.0f * step - behind);
        SceneObject& car =
            engine::Instantiate(*LoadTrafficTemplate(VehicleKind::Saloon), {0, 0, -100}, waypoint.worldRotation);
        auto& brain = *car.GetComponent<BehaviourTreeVehicleBrain>();
        brain.OnSpawned(waypoint, {});
        car.SetPosition(waypoint.worldPosition + Vector3{aside, 0, 0});
        float closest = 100; // to the side, while they are beside each other
        Vector3 way;
        engine::World::StepFor(30, [&] {
            player.SetVelocity({0, 0, 10});
            way = car.GetPosition() - player.GetObject().GetPosition();
            if (std::abs(way.z) < 8) {
                closest = std::min(closest, way.x);
            }
            return way.z < -20.0f;
        });
        EXPECT_GT(closest, 2.3f);
        EXPECT_TRUE(engine::World::StepFor(20, [&] { return car.GetPosition().x < 1.0f; })) << "stays there";
        car.DestroyNow();
        player.GetObject().DestroyNow();
    }
}

// The bus gets faster while he is on his way over: he would stand across the line between both lanes.
TEST_F(LaneEndTest, WhoHasBegunToComeOverDoesntHaltInTheWayOfThePlayer) {
    constexpr float begun = 3.2f, over = 1.0f; // metres beside the lane
    for (const float behind : {24.0f, 30.0f, 36.0f}) {
        SCOPED_TRACE(behind);
        Body& player = AddPlayer(160 - behind);
        BehaviourTreeVehicleBrain& car = AddDriverInFastLane(20, 6);
        car.SetCruiseCap(6);
        const SceneObject& object = car.GetObject();
        float slowest = 6, speed = 5;
        EXPECT_TRUE(engine::World::StepFor(20, [&] {
            if (object.GetPosition().x < begun) {
                speed = 10;
                slowest = std::min(slowest, car.GetSpeed());
            }
            player.SetVelocity({0, 0, speed});
            return object.GetPosition().x < over;
        }));
        EXPECT_GT(slowest, 4);
        EXPECT_GT(object.GetPosition().z - player.GetObject().GetPosition().z, 12);
        car.GetObject().DestroyNow();
        player.GetObject().DestroyNow();
    }
}

// He is beside the bus's nose, as seen from there.
TEST_F(LaneEndTest, WhoDrivesAheadInABendDoesntBrakeForThePlayer) {
    constexpr float radius = 100, speed = 12, ahead = 20; // metres and m/s
    const Vector3 middle{1000, 0, 0};
    const auto getPlace = [&](float along) {
        const float angle = along / radius;
        return middle + Vector3{-radius * std::cos(angle), 0, radius * std::sin(angle)};
    };
    auto& path = engine::CreateAsset<traffic::LocalPathAsset>("bend");
    for (int i = 0; i < 50; ++i) {
        traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
        waypoint.packedLocalId = i;
        waypoint.localPosition = getPlace(8.0f * static_cast<float>(i));
        waypoint.speedLimitKmh = 50;
        waypoint.halfWidthLeft = waypoint.halfWidthRight = 1.75f;
        if (i > 0) {
            path.localLinks.push_back({i - 1, i});
        }
    }
    const int road = traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Bend"));
    const int first = traffic::GlobalWaypointIdUtility::Pack(road, 5);
    const traffic::RuntimeWaypoint waypoint =
        *traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(first);
    float slowest[] = {speed, speed}; // alone, and before the bus
    for (const bool isFollowed : {false, true}) {
        SceneObject& car =
            engine::Instantiate(*LoadTrafficTemplate(VehicleKind::Saloon), {0, 0, -100}, waypoint.worldRotation);
        auto& brain = *car.GetComponent<BehaviourTreeVehicleBrain>();
        brain.OnSpawned(waypoint, {});
        brain.SetInitialSpeed(speed);
        Body& player = AddPlayer(-500);
        const double begin = engine::Time::GetNow();
        engine::World::StepFor(12, [&] {
            if (isFollowed) {
                const Vector3 way = car.GetPosition() - middle;
                const float along = radius * std::atan2(way.z, -way.x) - ahead;
                const Vector3 forward = (getPlace(along + 0.5f) - getPlace(along - 0.5f)).Normalized();
                player.Teleport(getPlace(along), engine::Quaternion::LookRotation(forward));
                player.SetVelocity(forward * brain.GetSpeed());
            }
            if (engine::Time::GetNow() > begin + 1) {
                slowest[isFollowed] = std::min(slowest[isFollowed], brain.GetSpeed());
            }
            return false;
        });
        car.DestroyNow();
        player.GetObject().DestroyNow();
    }
    EXPECT_GT(slowest[0], 6);
    EXPECT_NEAR(slowest[1], slowest[0], 0.5f);
}

// As out of a stand. Nobody waits for a bus that has only halted there, nor for ever.
TEST_F(LaneEndTest, AStandingPlayerWhoIndicatesIsLetOut) {
    constexpr float halt = 190;     // right before that end
    constexpr double moment = 12.0; // seconds, in which a car that doesn't wait is past the bus
    for (const bool indicates : {false, true}) {
        SCOPED_TRACE(indicates);
        Body& player = AddPlayer(halt);
        player.SetKinematic(true);
        player.GetObject().AddComponent<engine::VehicleLights>().SetIndicators(
            indicates ? engine::IndicatorState::Right : engine::IndicatorState::None);
        const BehaviourTreeVehicleBrain& car = AddDriverInFastLane(22, 1);
        const auto isPast = [&] { return car.GetObject().GetPosition().z > halt + 12; };
        EXPECT_EQ(engine::World::StepFor(moment, isPast), !indicates);
        EXPECT_TRUE(engine::World::StepFor(30, isPast));
        car.GetObject().DestroyNow();
        player.GetObject().DestroyNow();
    }
}

// The player comes out of a yard, and his slip road ends in their lane. Whoever is soon past him drives on, whoever
// isn't stays behind him, and nobody halts beside his nose.
TEST_F(LaneEndTest, ThoseOnTheRoadDriveOnPastASlipRoadOrStayBehindWhoComesOutOfIt) {
    constexpr float aside = 300, end = 208; // metres
    const int first = LayRoad(aside, traffic::GetYardTag());
    for (const auto& [speed, start, step, isPassed] : {std::tuple{3.0f, 175.0f, 14, true}, {8.0f, 94.0f, 10, false}}) {
        SCOPED_TRACE(speed);
        Body& player = AddPlayer(start, aside + fastLane);
        const BehaviourTreeVehicleBrain& car = AddDriver(first + step, 12);
        float slowest = 12, ahead = 0;
        const double begin = engine::Time::GetNow();
        engine::World::StepFor(30, [&] {
            player.SetVelocity({0, 0, speed});
            const float place = player.GetObject().GetPosition().z;
            if (!isPassed) { // else he has asked too late
                MergeRequests::Post(VehicleId{player.GetInstanceId()},
                                    {.landing = first + static_cast<int>(place / 8) + 2,
                                     .rear = {aside, 0, place - 12},
                                     .forward = Vector3::Forward(),
                                     .speed = speed,
                                     .length = 18});
            }
            ahead = car.GetObject().GetPosition().z - place;
            if (engine::Time::GetNow() > begin + 0.5) {
                slowest = std::min(slowest, car.GetSpeed());
            }
            return place > end;
        });
        EXPECT_EQ(ahead > 9, isPassed) << ahead;
        EXPECT_EQ(ahead < -9, !isPassed) << ahead;
        EXPECT_GT(slowest, isPassed ? 11 : 3);
        car.GetObject().DestroyNow();
        player.GetObject().DestroyNow();
    }
}

// From beside it, or where his own lane ends. Not for ever, either.
TEST_F(LaneEndTest, WhoAsksForRoomInTheNextLaneIsLetIn) {
    constexpr float halt = 100;
    constexpr int landing = 13;     // waypoints into the fast lane, right beside the bus
    constexpr double moment = 10.0; // seconds, in which a car that doesn't wait is past the bus
    for (const bool asks : {false, true}) {
        SCOPED_TRACE(asks);
        Body& player = AddPlayer(halt);
        player.SetKinematic(true);
        const BehaviourTreeVehicleBrain& car = AddDriverInFastLane(2, 10);
        const auto isPast = [&] {
            if (asks) {
                MergeRequests::Post(VehicleId{player.GetInstanceId()},
                                    {_first + kerbWaypoints + landing, {0, 0, halt - 6}, Vector3::Forward()});
            }
            return car.GetObject().GetPosition().z > halt;
        };
        EXPECT_EQ(engine::World::StepFor(moment, isPast), !asks);
        EXPECT_TRUE(engine::World::StepFor(40, isPast));
        car.GetObject().DestroyNow();
        player.GetObject().DestroyNow();
    }
}

} // namespace
} // namespace ai_vehicles
