#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"

#include "engine/core/Log.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointBlocker.h"
#include "tests/game/ai_vehicles/VehicleTest.h"

namespace ai_vehicles {
namespace {

using engine::SceneObject;
using engine::Vector3;
using engine::World;

class BrainTest : public VehicleTest {
protected:
    void SetUp() override {
        VehicleTest::SetUp();
        RegisterTrafficTemplates();
    }

    // Through these places, with a waypoint each 8 m. Returns the first one's id.
    static int AddLane(const std::vector<Vector3>& corners) {
        auto& path = engine::CreateAsset<traffic::LocalPathAsset>("lane");
        for (std::size_t i = 1; i < corners.size(); ++i) {
            const Vector3 way = corners[i] - corners[i - 1];
            for (float along = 0; along < way.Length(); along += 8) {
                traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
                waypoint.packedLocalId = static_cast<int>(path.waypoints.size()) - 1;
                waypoint.localPosition = corners[i - 1] + way.Normalized() * along;
                waypoint.localEuler = engine::Quaternion::LookRotation(way).ToEuler();
                waypoint.speedLimitKmh = 40;
                if (waypoint.packedLocalId > 0) {
                    path.localLinks.push_back({waypoint.packedLocalId - 1, waypoint.packedLocalId});
                }
            }
        }
        const int id = traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Lane"));
        return traffic::GlobalWaypointIdUtility::Pack(id, 0);
    }

    static BehaviourTreeVehicleBrain& AddDriver(int waypoint) {
        SceneObject& car = engine::Instantiate(*LoadTrafficTemplate(world::VehicleKind::Saloon));
        auto& brain = *car.GetComponent<BehaviourTreeVehicleBrain>();
        brain.OnSpawned(*traffic::RuntimePathMergeSystem::GetInstance()->TryGetWaypoint(waypoint), {});
        return brain;
    }
};

TEST_F(BrainTest, IndicatesBeforeItTurns) {
    BehaviourTreeVehicleBrain& brain = AddDriver(AddLane({{0, 0, 0}, {0, 0, 80}, {80, 0, 80}}));
    const auto car = brain.GetComponent<PhysicsVehicleController>();
    float indicatedAt = 0;
    World::StepFor(30, [&] {
        const float place = car->GetObject().GetPosition().z;
        EXPECT_NE(car->GetBlinker(), BlinkerState::Left);
        if (indicatedAt == 0 && car->GetBlinker() == BlinkerState::Right) {
            indicatedAt = place;
        }
        return car->GetObject().GetPosition().x > 30;
    });
    EXPECT_GT(indicatedAt, 45);
    EXPECT_LT(indicatedAt, 65);
    EXPECT_GT(car->GetObject().GetPosition().x, 30);
    EXPECT_NEAR(car->GetObject().GetPosition().z, 80, 1.5f);
    EXPECT_EQ(car->GetBlinker(), BlinkerState::Off);
}

TEST_F(BrainTest, StopsBeforeAClosedRoadAndGoesOnWhenItOpens) {
    BehaviourTreeVehicleBrain& brain = AddDriver(AddLane({{0, 0, 0}, {0, 0, 240}}));
    SceneObject& barrier = SceneObject::Create("Barrier");
    barrier.SetPosition({0, 0, 121});
    barrier.AddComponent<traffic::WaypointBlocker>();
    World::StepFor(25);
    EXPECT_LT(brain.GetSpeed(), 0.1f);
    EXPECT_GT(brain.GetObject().GetPosition().z, 90);
    EXPECT_LT(brain.GetObject().GetPosition().z, 120);
    barrier.Destroy();
    World::StepFor(15);
    EXPECT_GT(brain.GetObject().GetPosition().z, 140);
}

TEST_F(BrainTest, WhatIsBothAllowedAndBlockedIsBlocked) {
    std::string warnings;
    const int sink = engine::Log::AddSink([&](const engine::LogLine& line) { warnings += line.text; });
    struct Case {
        int blocked, allowed, left;
    };
    for (const Case& c : {Case{0b0100, 0b0011, 0b0011}, Case{0b0110, 0b0011, 0b0001}, Case{0b0011, 0b0011, 0}}) {
        warnings.clear();
        SceneObject& car = SceneObject::Create("Car");
        car.SetActive(false);
        auto& brain = car.AddComponent<BehaviourTreeVehicleBrain>();
        brain._blockedWaypointMask = c.blocked;
        brain._allowedWaypointMask = c.allowed;
        car.SetActive(true);
        EXPECT_EQ(brain.GetContext()->allowedMask, c.left);
        EXPECT_EQ(!warnings.empty(), c.left != c.allowed) << warnings;
    }
    engine::Log::RemoveSink(sink);
}

TEST_F(BrainTest, AStyleLastsUntilItIsRestored) {
    BehaviourTreeVehicleBrain& brain = AddDriver(AddLane({{0, 0, 0}, {0, 0, 80}}));
    const float usual = brain.GetContext()->StopGap;
    DrivingStyle style = brain.CurrentDrivingStyle();
    style.StopGap = 9;
    brain.ApplyDrivingStyle(style);
    EXPECT_EQ(brain.GetContext()->StopGap, 9);
    brain.OnDespawned();
    EXPECT_EQ(brain.GetContext()->StopGap, usual);
}

} // namespace
} // namespace ai_vehicles
