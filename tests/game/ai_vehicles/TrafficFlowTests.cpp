// The traffic that comes by itself: whether one gets on in it.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/world/tiles/TileTemplates.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

using namespace engine;

namespace ai_vehicles {
namespace {

// In km/h, of somebody who drives north along a tile's road among the traffic that a ride has.
float MeasurePace(const char* tile, std::uint64_t seed) {
    constexpr float from = -250.0f, to = 250.0f; // metres
    Random::Shared().Seed(seed);
    for (const int row : {-1, 0, 1}) {
        Instantiate(world::TileTemplates::Prepare(row == 0 ? tile : "highway"),
                    {0, 0, static_cast<float>(row) * world::tileSize}, {});
    }
    const auto spawner =
        Instantiate(*Resources::LoadTemplate("Traffic/Vehicle Spawner")).GetComponent<traffic::TrafficSpawnSystem>();
    World::Step();
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> lanes;
    roads->GetWaypointsInRadius({0, 0, -500}, 20, lanes, {.typeMask = traffic::WaypointType::Vehicle});
    const int lane =
        *std::ranges::find_if(lanes, [&](int id) { return roads->TryGetWaypoint(id)->GetForward().z > 0.8f; });
    const Ref<SceneObject> driver = spawner->TrySpawnAt(LoadTrafficTemplate(world::VehicleKind::Saloon), lane);
    spawner->SetPlayer(driver);
    spawner->SpawnInitialBunch(true);
    World::StepFor(120, [&] { return driver->GetPosition().z > from; });
    const double begun = Time::GetNow();
    World::StepFor(120, [&] { return driver->GetPosition().z > to; });
    const float pace = (driver->GetPosition().z - from) / static_cast<float>(Time::GetNow() - begun) * 3.6f;
    World::Clear();
    return pace;
}

// 60 km/h are allowed on its single lane.
TEST(TrafficFlowTest, NoColumnCreepsAlongTheCoast) {
    const float pace = (MeasurePace("coast", 1) + MeasurePace("coast", 2) + MeasurePace("coast", 3)) / 3.0f;
    EXPECT_GT(pace, 47.0f);
}

} // namespace
} // namespace ai_vehicles
