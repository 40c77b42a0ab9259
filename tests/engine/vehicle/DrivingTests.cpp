// What drivers of heavy vehicles count on.

#include "engine/physics/StaticTile.h"
#include "engine/vehicle/VehicleModules.h"
#include "tests/engine/vehicle/TestBus.h"

#include <gtest/gtest.h>

using namespace engine;

// The world is shared by the whole process, so it is emptied on both sides of a test: neither a
// leftover bus nor a second ground may take part in the next one.
class DrivingTest : public testing::Test {
protected:
    void SetUp() override { World::Clear(); }
    void TearDown() override { World::Clear(); }
};

TEST_F(DrivingTest, ReverseIsRefusedWhileTheBusRollsForward) {
    const TestBus bus;
    bus.StartEngine();
    bus.Press(1, 0);
    bus.MeasureTimeTo(45);
    bus.Press(0, 0);
    // The gear is asked for while the bus still rolls at about 45 km/h, and half a second later a
    // forward gear must still be in.
    bus.vehicle->input.values.shiftInto = -1;
    World::StepFor(0.5);
    EXPECT_GT(bus.vehicle->transmission.GetGear(), 0);
    // In reverse the brake pedal drives the bus backwards, so this also shows that the pedals kept
    // their meaning: a second of full brake has to take off some 10 km/h.
    bus.Press(0, 1);
    World::StepFor(1);
    EXPECT_LT(bus.GetKmh(), 35) << "the brake accelerates";
}

TEST_F(DrivingTest, ABusThatWasSetDownSetsOffInFirstGear) {
    const TestBus bus;
    bus.StartEngine();
    bus.Press(1, 0);
    bus.MeasureTimeTo(60);
    // The hold takes the speed away while the gearbox is still in the gear for 60 km/h and the
    // throttle stays down. Reaching 8 km/h within 1.5 seconds of the release needs a low gear
    // again.
    bus.vehicle->GetBody()->SetKinematic(true);
    World::StepFor(1);
    bus.vehicle->GetBody()->SetKinematic(false);
    World::StepFor(1.5);
    EXPECT_GT(bus.GetKmh(), 8);
}

TEST_F(DrivingTest, AHeldBusStartsItsEngineAndDoesntSetOffBackwards) {
    const TestBus bus;
    // Held before the engine starts, so the engine has to run up and fall back to idle without the
    // bus moving at all.
    bus.vehicle->GetBody()->SetKinematic(true);
    bus.StartEngine();
    EXPECT_TRUE(bus.vehicle->engine.IsRunning());
    bus.Press(1, 0);
    World::StepFor(2);
    EXPECT_GT(bus.vehicle->engine.GetRpm(), 2000);
    bus.Press(0, 0);
    World::StepFor(4);
    EXPECT_NEAR(bus.vehicle->engine.GetRpm(), bus.vehicle->engine.idleRpm, 20);

    bus.Press(0, 1); // what ends the hold at a stop
    bus.vehicle->GetBody()->SetKinematic(false);
    World::StepFor(2);
    // At a standstill the brake pedal can also ask for reverse. Pressed during the hold, it must
    // not count as that wish.
    EXPECT_GE(bus.vehicle->transmission.GetGear(), 0);
}

TEST_F(DrivingTest, GearboxesShiftAlsoWhenTheirSpeedsLieBeyondTheEngine) {
    const TestBus bus;
    bus.vehicle->transmission.SetUpshiftRpm(2800);
    bus.vehicle->transmission.SetDownshiftRpm(1800);
    int shifts = 0;
    bus.vehicle->transmission.OnShifted.Add([&shifts](int) { ++shifts; });
    bus.StartEngine();
    bus.Press(1, 0);
    // MeasureTimeTo gives about 60 when the speed is never reached, so a gearbox stuck in a low
    // gear fails here.
    EXPECT_LT(bus.MeasureTimeTo(60), 20);
    EXPECT_GE(bus.vehicle->transmission.GetGear(), 3);
    EXPECT_LE(shifts, 5) << "hunts between its gears";
}

TEST_F(DrivingTest, OnlyTheDriversSteeringIsLimitedBySpeed) {
    for (const bool isFree : {false, true}) {
        World::Clear();
        const TestBus bus;
        bus.StartEngine();
        bus.vehicle->GetBody()->SetVelocity({0, 0, 15});
        bus.Press(0, 0, 0.1f);
        if (isFree) {
            // The handler refers to the local bus. That holds because no frame runs between the
            // end of this pass and the next World::Clear.
            bus.vehicle->input.OnModify.Add([&bus] { bus.vehicle->input.SteerFreely(0.1f); });
        }
        World::StepFor(0.5);
        // A tenth of the wheel's travel at 15 m/s, which is 54 km/h. Steered freely the wheels
        // reach the full tenth of maxAngle, while the driver's input must stay below 30 percent of
        // that.
        const float full = 0.1f * bus.vehicle->steering.maxAngle;
        if (isFree) {
            EXPECT_NEAR(bus.vehicle->steering.GetAngle(), full, 0.1f);
        } else {
            EXPECT_LT(bus.vehicle->steering.GetAngle(), full * 0.3f);
        }
    }
}

TEST_F(DrivingTest, SpringsSuitTheWeight) {
    for (const float mass : {7'000.0f, 12'000.0f, 18'000.0f}) {
        World::Clear();
        const TestBus bus;
        // The mass changes after the bus was activated, so the springs have to follow it later on.
        // From 7 to 18 tonnes they must settle between 0.135 and 0.205.
        bus.vehicle->GetBody()->mass = mass;
        World::StepFor(4);
        for (const Ref<VehicleWheel>& wheel : bus.vehicle->GetWheels()) {
            EXPECT_NEAR(wheel->GetCompression(), 0.17f, 0.035f) << mass << " kg";
        }
        EXPECT_LT(bus.vehicle->GetBody()->GetVelocity().Length(), 0.01f) << mass << " kg";
    }
}

TEST_F(DrivingTest, InGearItDoesntRunAwayDownhill) {
    const TestBus bus(-4.0f); // seven metres on a hundred
    bus.StartEngine();
    bus.Press(0.3f, 0);
    bus.MeasureTimeTo(20);
    // Without pedals only the engine in gear holds the bus back. It may neither stop it on the way
    // down nor let it pass 40 km/h in a minute.
    bus.Press(0, 0);
    World::StepFor(60);
    EXPECT_GT(bus.GetKmh(), 5);
    EXPECT_LT(bus.GetKmh(), 40);
}

// On the same plane, which is a road at first, and then a field.
TEST_F(DrivingTest, SoftGroundHoldsItBackAndShakesIt) {
    // Drives 30 seconds at full throttle to reach a steady speed, then gives that speed and how
    // far the height varied over 5 more seconds. On a level plane the variation comes from the
    // shaking alone.
    const auto drive = [](bool isField) {
        World::Clear();
        const TestBus bus;
        if (isField) {
            // The entry covers every layer, so the same plane counts as field without any change
            // to the scene.
            bus.vehicle->grounds = {{.layers = allLayers, .grip = 0.7f, .drag = 0.15f, .roughness = 0.13f}};
        }
        bus.StartEngine();
        bus.Press(1, 0);
        World::StepFor(30);
        float lowest = bus.GetPosition().y, highest = lowest;
        // StepFor ends early as soon as its callback returns true. Returning false makes it a look
        // at each frame for the full time.
        World::StepFor(5, [&] {
            lowest = std::min(lowest, bus.GetPosition().y);
            highest = std::max(highest, bus.GetPosition().y);
            return false;
        });
        return std::pair(bus.GetKmh(), highest - lowest);
    };
    const auto [onRoad, smooth] = drive(false);
    const auto [onField, rough] = drive(true);
    EXPECT_GT(onRoad, 80);
    EXPECT_LT(onField, 45);
    EXPECT_GT(onField, 12) << "it finds its way back";
    EXPECT_LT(smooth, 0.01f);
    EXPECT_GT(rough, 0.02f);

    World::Clear();
    const TestBus bus(5); // up a bank of sand
    bus.vehicle->grounds = {{.layers = allLayers, .grip = 0.55f, .drag = 0.19f, .roughness = 0.08f}};
    bus.StartEngine();
    bus.Press(1, 0);
    World::StepFor(6);
    EXPECT_GT(bus.GetKmh(), 4) << "stuck";
}

// As whoever sets it to the limit of the road.
TEST_F(DrivingTest, CruiseControlIsNeverFasterThanAsked) {
    for (const float slope : {-2.0f, 0.0f, 2.0f}) {
        SCOPED_TRACE(slope);
        const TestBus bus(slope);
        CruiseControl& cruise = bus.vehicle->GetObject().AddComponent<CruiseControl>();
        bus.StartEngine();
        bus.Press(1, 0);
        bus.MeasureTimeTo(30);
        bus.Press(0, 0);
        // The cruise control only engages on a moving bus, which is why it is brought to 30 km/h
        // first.
        bus.vehicle->input.values.cruiseControl = true;
        World::Step();
        ASSERT_TRUE(cruise.IsOn());
        for (const float kmh : {35.0f, 50.0f}) {
            // The target is in metres per second: 35 km/h is about 9.7. The second target is set
            // while the control is on, so it must take up the change without overshooting by half
            // a km/h.
            cruise.targetSpeed = kmh / 3.6f;
            float fastest = 0.0f;
            World::StepFor(30, [&] {
                fastest = std::max(fastest, bus.GetKmh());
                bus.Press(0, 0); // as his feet do in each frame
                return false;
            });
            EXPECT_LT(fastest, kmh + 0.5f);
            EXPECT_NEAR(bus.GetKmh(), kmh, 1.0f);
        }
        World::Clear();
    }
}

TEST_F(DrivingTest, CruiseControlHoldsTheSpeedAtWhichItIsSwitchedOn) {
    const TestBus bus;
    CruiseControl& cruise = bus.vehicle->GetObject().AddComponent<CruiseControl>();
    // The flag is never set back here, so a frame has to use it up. If it stayed set, the next
    // press could not be told from this one.
    const auto pressSwitch = [&bus] {
        bus.vehicle->input.values.cruiseControl = true;
        World::Step();
    };
    bus.StartEngine();
    pressSwitch();
    EXPECT_FALSE(cruise.IsOn()) << "drives off by itself";
    bus.Press(1, 0);
    bus.MeasureTimeTo(50);
    bus.Press(0, 0);
    pressSwitch();
    EXPECT_TRUE(cruise.IsOn());
    World::StepFor(30);
    EXPECT_NEAR(bus.GetKmh(), 50, 3);
    pressSwitch();
    EXPECT_FALSE(cruise.IsOn());
    bus.Press(0, 0.2f);
    // A press under the brake isn't lost: it stays off while the pedal is down, and the control
    // comes on once the pedal is let go, as checked a second later.
    pressSwitch();
    EXPECT_FALSE(cruise.IsOn()) << "he brakes";
    World::StepFor(0.5);
    bus.Press(0, 0);
    World::StepFor(0.5);
    EXPECT_TRUE(cruise.IsOn());
    const Ref<Body> body = bus.vehicle->GetComponent<Body>(); // a tow puts it down
    // Being held must end the cruise control for good, or the bus would set off as soon as it is
    // put down.
    body->SetKinematic(true);
    World::StepFor(1);
    body->SetKinematic(false);
    World::StepFor(1);
    EXPECT_FALSE(cruise.IsOn()) << "drives off by itself";
}

// Along the road, as far to the right of the bus's middle.
static void AddKerb(float place) {
    // Each edge of the profile gives two points, one at either end of the road, so 0 and 1 are the
    // foot of the face, 2 and 3 its upper edge, 4 and 5 the far side. The foot lies 0.1 below the
    // ground to leave no gap, and the top 0.165 above it.
    std::vector<Vector3> points;
    for (const Vector2 edge : {Vector2{0.0f, -0.1f}, {0.03f, 0.165f}, {3.0f, 0.165f}}) {
        points.push_back({place + edge.x, edge.y, -20});
        points.push_back({place + edge.x, edge.y, 100});
    }
    // Two triangles for the face and two for the top. The order of corners matters: the cross
    // product of the first two sides points to the road for the face and upwards for the top.
    const std::vector<std::uint32_t> corners{0, 1, 2, 2, 1, 3, 2, 3, 4, 4, 3, 5};
    SceneObject::Create("Kerb").AddComponent<StaticTile>().SetShapes(
        std::make_shared<StaticShapes>(std::vector<StaticBox>{}, CookTriangles(points, corners)));
}

// It has come too far to the right, and its driver holds the wheel a little to the left.
TEST_F(DrivingTest, NoKerbTurnsItTowardsItself) {
    // The right front wheel's middle is at 1.05, so the kerbs begin from just inside it to almost
    // half a metre outside it.
    for (const float place : {1.0f, 1.1f, 1.2f, 1.3f, 1.4f, 1.5f}) {
        SCOPED_TRACE(place);
        World::Clear();
        const TestBus bus;
        AddKerb(place);
        bus.StartEngine();
        constexpr float heading = 3.0f; // degrees
        SceneObject& object = bus.vehicle->GetObject();
        object.SetEulerAngles({0, heading, 0});
        // The velocity is taken from the forward direction after the turn, so the bus rolls
        // straight ahead at 45 km/h and doesn't slide at the start.
        bus.vehicle->GetBody()->SetVelocity(object.GetForward() * 12.5f);
        bus.Press(0.3f, 0, -0.1f);
        float most = 0.0f;
        World::StepFor(4, [&] {
            // The x of the forward direction is the sine of the heading, positive to the right.
            // From 3 degrees it may reach 4 at most, even for one frame.
            most = std::max(most, std::asin(object.GetForward().x) * radiansToDegrees);
            return false;
        });
        EXPECT_LT(most, heading + 1.0f);
    }
}

TEST_F(DrivingTest, SoftGroundUnderOneSideHoldsItAndDoesNotTurnIt) {
    constexpr int field = 13; // the layer
    const TestBus bus;
    SceneObject& verge = SceneObject::Create("Verge");
    verge.SetLayer(field);
    // The box spans x from 0 to 4 and its top is at 0.005, just above the plane. So the right
    // wheels stand on the field's layer and the left ones on the plain ground.
    verge.AddComponent<BoxCollider>().SetBox({2.0f, -0.5f, 40.0f}, {4.0f, 1.01f, 200.0f});
    bus.vehicle->grounds = {{.layers = MaskOf({field}), .drag = 0.2f}};
    bus.StartEngine();
    bus.vehicle->GetBody()->SetVelocity({0, 0, 12});
    World::StepFor(3);
    EXPECT_LT(bus.vehicle->GetForwardSpeed(), 10.0f);
    // Drag on the right alone would pull the nose to that side. The bus has to slow from 12 to
    // below 10 m/s and still point ahead within 0.3 degrees.
    EXPECT_NEAR(std::asin(bus.vehicle->GetObject().GetForward().x) * radiansToDegrees, 0.0f, 0.3f);
}
