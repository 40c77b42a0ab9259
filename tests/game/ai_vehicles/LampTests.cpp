/*
 * Feeds made-up states to a saloon's lamp module, frame by frame, and compares the lamps that are
 * lit at the end. Each check gets a car of its own, which first runs unbraked at a steady speed
 * and then in the state under test, so that the brake lamps answer only to what happens there. The
 * sets are compared exactly: a lamp too many fails like one too few.
 */
#include "game/ai_vehicles/modules/VehicleLampModule.h"
#include "tests/game/ai_vehicles/VehicleTest.h"

namespace ai_vehicles {
namespace {

namespace Lamps = world::VehicleLamps;

class LampTest : public VehicleTest {
protected:
    // Which lamps are lit after so many seconds in this state.
    static std::uint32_t Light(const VehicleModuleState& state, float seconds, float deceleration = 0) {
        PhysicsVehicleController& car = Add(world::VehicleKind::Saloon);
        auto& lamps = *car.GetComponent<VehicleLampModule>();
        VehicleModuleState now = state;
        now.SpeedMS = 20;
        for (int i = 0; i < 100; ++i) { // so that it has no past
            now.IsBraking = false;
            lamps.TickModule(now, 0.02f);
            now.Time += 0.02;
        }
        const double start = now.Time = 8;
        for (now.IsBraking = state.IsBraking; now.Time < start + seconds; now.Time += 0.02) {
            // The speed falls only in this part: within 0.3 s, 0.5 m/s² takes 0.15 m/s off the 20,
            // and 6 m/s² takes off 1.8.
            now.SpeedMS -= deceleration * 0.02f;
            lamps.TickModule(now, 0.02f);
        }
        const std::uint32_t lit = car.GetAppearance()->GetLamps();
        car.GetObject().DestroyNow();
        return lit;
    }
};

TEST_F(LampTest, TheyShowWhatItDoes) {
    EXPECT_EQ(Light({}, 0.2f), 0u);
    EXPECT_EQ(Light({.Headlights = true}, 0.2f), Lamps::head | Lamps::tail);
    EXPECT_EQ(Light({.PassFlash = true}, 0.2f), Lamps::head | Lamps::highBeam);
    EXPECT_EQ(Light({.IsReversing = true}, 0.2f), Lamps::reverse);
    EXPECT_EQ(Light({.Blinker = BlinkerState::Left}, 0.2f), Lamps::left);
    // Looked at after 0.2, 0.6 and 1.0 s, a blinker is on, off and on again.
    EXPECT_EQ(Light({.Blinker = BlinkerState::Left}, 0.6f), 0u);
    EXPECT_EQ(Light({.Blinker = BlinkerState::Hazard}, 1.0f), Lamps::left | Lamps::right);
}

TEST_F(LampTest, OnlyRealBrakingIsShown) {
    EXPECT_EQ(Light({.IsBraking = true}, 0.3f, 0.5f), 0u) << "a speed that is trimmed";
    EXPECT_EQ(Light({.IsBraking = true}, 0.8f, 0.5f), Lamps::brake);
    EXPECT_EQ(Light({.IsBraking = true}, 0.3f, 6), Lamps::brake);
    // After 4 s at 5 m/s² nothing is left of the 20 m/s, and the lamps burn although nobody
    // brakes.
    EXPECT_EQ(Light({.IsBraking = false}, 4, 5), Lamps::brake) << "it stands";
}

} // namespace
} // namespace ai_vehicles
