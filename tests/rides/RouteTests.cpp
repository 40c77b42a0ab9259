// Lets a bus drive from one city to another over streamed tiles.

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/RouteDriver.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"
#include "game/world/streaming/SurroundingLand.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/tiles/dressing/DressingModels.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <optional>

using namespace engine;

namespace {

// How far the feet of the barriers that close a tile's other roads are from the road; none when there are no barriers.
std::optional<float> GetWorstGapUnderBarriers() {
    std::optional<float> worst;
    for (const Ref<world::RoadBlock>& block : Scenes::FindAll<world::RoadBlock>()) {
        for (const SceneObject* barrier : block->GetObject().GetChildren()) {
            if (barrier->GetName() != "Barrier") {
                continue; // the bank behind them
            }
            const Vector3 foot = barrier->GetPosition();
            Hit hit;
            // The ray begins half a metre above the foot and is 2 m long, so it finds a road down
            // to 1.5 m below, and also one into which the foot has sunk a little. Without a hit
            // the gap counts as infinity, which no later barrier can lower.
            const Ray down{foot + Vector3::Up() * 0.5f, Vector3::Down()};
            const bool isOverRoad =
                Physics::Raycast(down, 2.0f, hit, {.layers = foundation::MaskOf({foundation::Layer::Road})});
            worst = std::max(worst.value_or(0.0f), isOverRoad ? std::abs(hit.point.y - foot.y) : infinity);
        }
    }
    return worst;
}

// Clear comes first, as an earlier test may have left a world behind. The seed is set after the
// start-up and right before the route, so that what the start-up draws doesn't matter. ASSERT_TRUE
// leaves just this function: the caller goes on even when the command has failed.
void StartRoute(const std::string& route) {
    World::Clear();
    StartUp::Run(StartUpWave::BeforeFirstScene);
    Random::Shared().Seed(3);
    std::string output;
    ASSERT_TRUE(Console::Run("route.start " + route, output)) << output;
}

// Where the bus is, every second, until the next tile comes: other threads make it, and take the time that they need.
std::vector<Vector3> DriveOnFirstTiles() {
    StartRoute("Madurai Chennai 4");
    std::vector<Vector3> trace;
    for (int second = 0; second < 40; ++second) {
        World::StepFor(1);
        const Ref<gameflow::RouteDriver> driver = Scenes::FindFirst<gameflow::RouteDriver>();
        // Without a driver the origin is noted, so that the trace keeps its 40 entries and index
        // 10 exists for the test.
        trace.push_back(driver ? driver->GetObject().GetPosition() : Vector3{});
    }
    World::Clear();
    return trace;
}

} // namespace

TEST(Route, TheSameRideIsTheSameToTheLastBit) {
    const std::vector<Vector3> trace = DriveOnFirstTiles();
    // Two buses that stand still would match as well. So this one first has to be more than 150 m
    // from where it was after 11 seconds.
    EXPECT_GT(Distance(trace.back(), trace[10]), 150.0f);
    EXPECT_EQ(DriveOnFirstTiles(), trace);
}

TEST(Route, IsDrivenFromStandToStand) {
    StartRoute("Madurai Chennai 4");
    LogRecorder log;
    World::StepFor(3);
    const std::optional<float> gap = GetWorstGapUnderBarriers();
    EXPECT_TRUE(gap && *gap < 0.05f) << "a closed road of the first city has no barriers on it";
    const Ref<world::SurroundingLand> land = Scenes::FindFirst<world::SurroundingLand>();
    EXPECT_GE(land->GetCount(), 7);
    const world::ModelAssets& groves = world::DressingModels::Get().Find("Groves/Dry");
    EXPECT_TRUE(
        std::ranges::any_of(land->GetObject().GetComponentsInChildren<MeshRenderer>(),
                            [&](const auto& renderer) { return renderer->mesh == groves.front().levels.front(); }))
        << "other trees grow beside the route than on it";
    EXPECT_TRUE(std::ranges::any_of(land->GetObject().GetComponentsInChildren<world::PlannedTile>(),
                                    [](const auto& tile) { return tile->plan->description.name == "tables"; }))
        << "no table mountains stand about dry plains";

    const Ref<gameflow::RouteDriver> driver = Scenes::FindFirst<gameflow::RouteDriver>();
    float farthestOffCourse = 0.0f, progress = 0.0f;
    vehicle::BusEvents::OnTripProgressUpdated.Add(&*land, [&progress](float share) { progress = share; });
    float shortestLimit = infinity;
    Vector3 lastSign = driver->GetObject().GetPosition();
    // Each new limit is measured from the place of the one before, which exchange hands out while
    // it stores the new one. The first is measured from where the bus is now. Limits at 100 m, 400
    // m and 405 m would leave 5 m and fail below.
    vehicle::BusEvents::OnSpeedLimitUpdate.Add(&*land, [&](int /*limit*/) {
        const Vector3 place = driver->GetObject().GetPosition();
        shortestLimit = std::min(shortestLimit, Distance(std::exchange(lastSign, place), place));
    });
    std::size_t mostScenes = 0;
    // Looks at the ride all the way, as neither a short swerve nor a tile that is unloaded late
    // would show at the end. Arrival ends it before the 400 seconds are over.
    World::StepFor(400, [&] {
        farthestOffCourse = std::max(farthestOffCourse, std::abs(driver->GetDistanceOffCourse()));
        mostScenes = std::max(mostScenes, Scenes::GetLoaded().size());
        return driver->HasArrived();
    });
    EXPECT_TRUE(driver->HasArrived());
    EXPECT_LT(farthestOffCourse, 3.0f); // as far as from one lane to the next, where it changes
    EXPECT_GT(progress, 0.99f) << "the HUD's distance doesn't count down";
    EXPECT_GT(shortestLimit, 10.0f) << "the speed limit flickers";
    EXPECT_LE(mostScenes, 5u) << "tiles stay behind the bus";
    EXPECT_EQ(log.CountErrors(), 0);
    World::Clear();
}
