/*
 * Lets a vehicle with real physics follow a lane to its end, and then go on along another one that
 * is registered while it stands there. The stages build on each other: ground and first lane come
 * before the car, which must reach its speed and then run out of road before the second lane
 * appears. There is no fixture, so the test clears the world itself.
 */
#include "game/ai_vehicles/PathFollowingDriver.h"

#include "engine/World.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/AIVehicleBuilder.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/foundation/Layers.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <gtest/gtest.h>

namespace ai_vehicles {
namespace {

using engine::SceneObject;
using engine::World;

// A straight lane of ten waypoints, 10 m apart.
void AddLane(int pathId, float start) {
    auto& path = engine::CreateAsset<traffic::LocalPathAsset>("lane");
    for (int i = 0; i < 10; ++i) {
        traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
        waypoint.packedLocalId = i;
        waypoint.localPosition = {0, 0, start + 10 * static_cast<float>(i)};
        // Only neighbours are linked, so the tenth waypoint leads nowhere and the lane ends at
        // start + 90.
        if (i > 0) {
            path.localLinks.push_back({i - 1, i});
        }
    }
    traffic::RuntimePathMergeSystem::GetInstance()->RegisterPath(&path, &SceneObject::Create("lane"), pathId);
}

TEST(PathFollowingDriverTest, HeDrivesToTheEndOfTheLaneAndFindsAnotherWhenTheRoadsChange) {
    RegisterVehicleTemplates();
    SceneObject& ground = SceneObject::Create("Ground");
    ground.SetLayer(static_cast<int>(foundation::Layer::Road));
    // Its top lies at height 0 and reaches 200 m each way, past the end of the second lane at 179.
    ground.AddComponent<engine::BoxCollider>().SetBox({0, -1, 0}, {400, 2, 400});
    AddLane(1, 0);
    SceneObject& car = Instantiate(*LoadVehicleTemplate(world::VehicleKind::Hatchback));
    auto& driver = car.AddComponent<PathFollowingDriver>();
    driver.loop = false;
    driver.minPathLength = driver.maxPathLength = 30;
    driver.cruiseSpeedKMH = 36;
    const auto step = [](int frames) {
        for (int i = 0; i < frames; ++i) {
            World::Step(engine::Time::physicsStep);
        }
    };
    step(400);
    EXPECT_NEAR(driver.GetComponent<PhysicsVehicleController>()->GetCurrentSpeed(), 10, 0.1f);
    step(600);
    // The last waypoint is at 90: he stops with his front axle about 1.5 m before it.
    EXPECT_NEAR(driver.GetComponent<PhysicsVehicleController>()->GetFrontAxlePosition().z, 88.5f, 0.3f);

    // No link joins the two lanes. This one starts half a metre ahead of where his front axle
    // stands.
    AddLane(2, 89);
    step(500);
    EXPECT_GT(driver.GetComponent<PhysicsVehicleController>()->GetFrontAxlePosition().z, 120);
    World::Clear();
}

} // namespace
} // namespace ai_vehicles
