// Rain on the windscreen, and what the wipers leave of it.

#include "game/weather/WindscreenDrops.h"

#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/wipers/WiperRotation.h"
#include "game/world/dressing/Roof.h"

#include <gtest/gtest.h>

using namespace engine;

namespace weather {
namespace {

// Follows the rain on a player bus's windscreen through one long scene: in the open, under moving
// wipers, after they stop, in lighter rain and under a roof. GetRainSinceWiped is read at a turn
// between 0 and 1 along the blade's way. Each stage goes on from the glass and wipers that the one
// before has left, so their order matters.
TEST(WindscreenDropsTest, GatherInTheOpenUntilABladePasses) {
    World::Clear();
    SceneObject::Create("Ground").AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {100, 1, 100});
    auto& bus = vehicle::MakePlayerBus(world::AddBus(SceneObject::Create("Street"), "Bus")).busController->GetObject();
    WindscreenDrops& drops = WindscreenDrops::Attach(bus);
    drops.SetRain(1.0f);
    auto& wipers = *bus.GetComponentInChildren<vehicle::WiperReference>();
    const float stroke = wipers._wiperAnimations.front()->WiperSpeed;
    World::StepFor(1);
    const float soaked = drops.GetRainSinceWiped(0.5f);
    EXPECT_GT(soaked, 10.0f) << "it rained before";

    wipers.SwitchOn(true);
    // Two strokes pass before the first check, so that the blade has been everywhere once.
    World::StepFor(2 * stroke);
    for (float time = 0.0f; time < 4 * stroke; time += 0.05f) {
        World::StepFor(0.05);
        for (const float turn : {0.02f, 0.5f, 0.98f}) { // at its ends a blade is back after two strokes
            // At full rain the amount equals seconds, so with a stroke of 1 s the limit is 2.2;
            // the 0.2 leaves room for the coarse steps.
            EXPECT_LT(drops.GetRainSinceWiped(turn), 2 * stroke + 0.2f) << turn;
        }
    }
    wipers.SwitchOn(false);
    World::StepFor(5);
    // Less than the full 5 is asked for, since the blade may still pass on its way to rest.
    EXPECT_GT(drops.GetRainSinceWiped(0.5f), 3.0f);
    EXPECT_LT(drops.GetRainSinceWiped(1.0f), 0.1f) << "there it rests";
    drops.SetRain(0.5f);
    const float before = drops.GetRainSinceWiped(0.5f);
    World::StepFor(2);
    // 2 s at a rain of 0.5 add 1.0.
    EXPECT_NEAR(drops.GetRainSinceWiped(0.5f) - before, 1.0f, 0.1f) << "half the rain";

    world::Roof& roof = SceneObject::Create("Roof").AddComponent<world::Roof>();
    roof.bounds = {{0, 3, 0}, {5, 3, 20}};
    const float underRoof = drops.GetRainSinceWiped(0.5f);
    World::StepFor(1);
    // Exact equality: under the roof nothing at all is added, but what has gathered stays.
    EXPECT_EQ(drops.GetRainSinceWiped(0.5f), underRoof);
    roof.GetObject().SetPosition({0, 0, 100});
    World::StepFor(1);
    EXPECT_GT(drops.GetRainSinceWiped(0.5f), underRoof);
    World::Clear();
}

} // namespace
} // namespace weather
