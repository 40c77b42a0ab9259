/*
 * Drives the test bus through whole manoeuvres and holds the results against limits: times,
 * distances, shifts, lean and rest. The tests share one pattern of building a bus, pressing
 * pedals, stepping the world and then measuring. Many limits have two sides, so that a bus which
 * never moves can't pass. The last tests turn to copies, failures, refused vehicles and the
 * gearbox by itself.
 */
#include "tests/engine/vehicle/TestBus.h"

#include "engine/core/Log.h"

#include <gtest/gtest.h>

#include <cstring>

using namespace engine;

// The world is shared, so each test gets an empty one and leaves none of its objects behind.
class VehicleTest : public testing::Test {
protected:
    void SetUp() override { World::Clear(); }
    void TearDown() override { World::Clear(); }
};

TEST_F(VehicleTest, PullsAwayLikeTwelveTonnesAndStopsWhereYouExpect) {
    const TestBus bus;
    World::StepFor(1);
    bus.Press(1, 0);
    World::StepFor(1);
    EXPECT_LT(bus.GetKmh(), 0.1f); // nobody started the engine
    bus.Press(0, 0);
    bus.StartEngine();
    bus.Press(1, 0);
    // The time to 50 km/h is put together from three parts: up to 1 km/h, the second in which the
    // jerk is checked, and the rest. From 1 to 11 km/h in that second would be about 2.8 m/s².
    float toFifty = bus.MeasureTimeTo(1);
    World::StepFor(1);
    EXPECT_LT(bus.GetKmh(), 11); // nobody on board falls over
    toFifty += 1 + bus.MeasureTimeTo(50);
    EXPECT_GT(toFifty, 8);
    EXPECT_LT(toFifty, 10);
    bus.MeasureTimeTo(80);
    const float start = bus.GetPosition().z;
    bus.Press(0, 1);
    World::StepFor(20, [&] { return bus.GetKmh() < 0.1f; });
    // From 80 km/h, or 22.2 m/s, a stop within 45 metres needs about 5.5 m/s² on average, the
    // response of the brakes included.
    EXPECT_LT(bus.GetPosition().z - start, 45);
    World::StepFor(3);
    EXPECT_LT(std::abs(bus.GetKmh()), 0.05f); // a held brake keeps it from rolling backwards
    EXPECT_GE(bus.vehicle->transmission.GetGear(), 0);
}

TEST_F(VehicleTest, HoldsOnASlopeWithTheBrake) {
    const TestBus bus(18);
    bus.Press(0, 1);
    World::StepFor(5);
    const Vector3 start = bus.GetPosition();
    // Ten minutes bring out a slow creep that a few seconds would hide: less than a millimetre is
    // allowed.
    World::StepFor(600);
    EXPECT_LT(Distance(start, bus.GetPosition()), 0.001f);

    bus.StartEngine();
    bus.Press(1, 0);
    World::StepFor(10);
    EXPECT_GT(bus.GetKmh(), 8); // and climbs it

    bus.Press(0, 0); // without pedals it comes to a halt and stays there
    World::StepFor(6);
    const Vector3 halt = bus.GetPosition();
    World::StepFor(60);
    EXPECT_LT(Distance(halt, bus.GetPosition()), 0.001f);
}

TEST_F(VehicleTest, ClimbsWithoutHuntingBetweenGears) {
    for (const float slope : {5.0f, 10.0f, 15.0f}) {
        World::Clear();
        const TestBus bus(slope);
        int shifts = 0;
        // Counts every shift from the start on, so a gearbox that goes to and fro on the hill soon
        // exceeds the limit.
        bus.vehicle->transmission.OnShifted.Add([&shifts](int) { ++shifts; });
        bus.StartEngine();
        bus.Press(1, 0);
        World::StepFor(60);
        EXPECT_LE(shifts, 4) << slope;
        EXPECT_GT(bus.GetKmh(), 15) << slope;
    }
}

// The engine of an old bus: what the first gears leave of its speed must do for the next one, too.
TEST_F(VehicleTest, AWeakBusDoesntStayInItsFirstGearOnAHill) {
    // Slope in degrees and the speed to be passed after a minute. The speeds fall with the slope,
    // from 45 km/h at 3 degrees to 27 at 5.
    for (const auto& [slope, least] : {std::pair(3.0f, 45.0f), std::pair(4.0f, 33.0f), std::pair(5.0f, 27.0f)}) {
        World::Clear();
        const TestBus bus(slope);
        bus.vehicle->engine.maxPower = 120.0f;
        int shifts = 0;
        bus.vehicle->transmission.OnShifted.Add([&shifts](int) { ++shifts; });
        bus.StartEngine();
        bus.Press(1, 0);
        World::StepFor(60);
        EXPECT_GT(bus.GetKmh(), least) << slope;
        EXPECT_LE(shifts, 5) << slope;
    }
}

// Whoever comes to a hill in a high gear climbs it as fast as whoever sets out there.
TEST_F(VehicleTest, ShiftsDownWhereAHighGearClimbsSlowly) {
    for (const float slope : {2.0f, 3.0f, 4.0f, 5.0f, 6.0f, 8.0f}) {
        // Gives the speed after 40 seconds at full throttle. With 0 the bus sets out from rest,
        // otherwise it arrives at that speed in its top gear.
        const auto climb = [slope](float speed) {
            World::Clear();
            const TestBus bus(slope);
            bus.StartEngine();
            if (speed > 0.0f) {
                bus.vehicle->transmission.ShiftInto(bus.vehicle->transmission.GetForwardGearCount(), true);
                bus.vehicle->GetBody()->SetVelocity(bus.vehicle->GetObject().GetForward() * (speed / 3.6f));
            }
            bus.Press(1, 0);
            World::StepFor(40);
            return bus.GetKmh();
        };
        // C++ doesn't fix which of the two climbs runs first. Each clears the world and builds its
        // own bus, so the order makes no difference.
        EXPECT_GT(climb(80.0f), climb(0.0f) - 3.0f) << slope;
    }
}

// As after a brake: else it would crawl on in its top gear.
TEST_F(VehicleTest, ShiftsDownWhenThePedalGoesDown) {
    const TestBus bus;
    const int top = bus.vehicle->transmission.GetForwardGearCount();
    bus.StartEngine();
    bus.Press(1, 0);
    bus.MeasureTimeTo(50);
    bus.vehicle->transmission.ShiftInto(top, true);
    bus.Press(0.3f, 0);
    World::StepFor(2);
    // Makes sure of the premise: light throttle alone keeps the top gear. Otherwise the shift down
    // below would prove nothing about the pedal.
    ASSERT_EQ(bus.vehicle->transmission.GetGear(), top);
    int shifts = 0;
    // Added after the bus was put into top gear, so only the gearbox's own shifts count, down and
    // up again.
    bus.vehicle->transmission.OnShifted.Add([&shifts](int) { ++shifts; });
    bus.Press(1, 0);
    World::StepFor(1.5);
    EXPECT_LT(bus.vehicle->transmission.GetGear(), top);
    World::StepFor(20);
    EXPECT_LE(shifts, 4);
}

TEST_F(VehicleTest, LeansButDoesntFallOver) {
    const TestBus bus;
    bus.StartEngine();
    bus.Press(1, 0);
    bus.MeasureTimeTo(50);
    float mostRoll = 0;
    bus.Press(0.5f, 0, 1);
    World::StepFor(8, [&] {
        // Roll is the angle between the bus's right side and the same direction laid flat. The
        // largest value of the whole curve is kept.
        mostRoll = std::max(mostRoll, Angle(bus.vehicle->GetObject().GetRight(),
                                            ProjectOnPlane(bus.vehicle->GetObject().GetRight(), Vector3::Up())));
        return false;
    });
    // The lower limit asks for a visible lean, as a body without any roll would be wrong too.
    EXPECT_GT(mostRoll, 0.8f);
    EXPECT_LT(mostRoll, 8.0f);
    EXPECT_GT(bus.vehicle->GetObject().GetUp().y, 0.99f);
}

TEST_F(VehicleTest, ReversesOnlyAfterTheBrakeWasLetGo) {
    const TestBus bus;
    bus.StartEngine();
    bus.Press(1, 0);
    World::StepFor(3);
    bus.Press(0, 1);
    World::StepFor(6);
    // Six seconds of brake last beyond the halt, and the pedal held on must not turn into a wish
    // for reverse.
    EXPECT_GE(bus.vehicle->transmission.GetGear(), 0);
    bus.Press(0, 0);
    World::StepFor(0.5);
    // Let go and pressed again at a standstill, the same pedal now drives backwards.
    bus.Press(0, 1);
    World::StepFor(3);
    EXPECT_LT(bus.GetKmh(), -3);
    EXPECT_EQ(bus.vehicle->transmission.GetGearName(), "R");
    bus.Press(1, 0); // brakes first, then drives on
    World::StepFor(6);
    EXPECT_GT(bus.GetKmh(), 3);
}

TEST_F(VehicleTest, TheSameInputsGiveTheSameTrace) {
    std::vector<Vector3> traces[2];
    for (std::vector<Vector3>& trace : traces) {
        World::Clear();
        const TestBus bus(3);
        bus.StartEngine();
        for (int i = 0; i < 900; ++i) {
            // In every 200 frames there are 150 of full throttle, 20 of coasting and 30 of full
            // brake, while the steering swings like a sine. The comparisons become 1 or 0.
            bus.Press(i % 200 < 150, i % 200 >= 170, std::sin(static_cast<float>(i) * 0.02f));
            World::Step();
            trace.push_back(bus.GetPosition());
        }
    }
    // Compares bits, not rounded values: one differing last digit in 900 frames fails. This relies
    // on Vector3 being floats without padding.
    EXPECT_EQ(std::memcmp(traces[0].data(), traces[1].data(), traces[0].size() * sizeof(Vector3)), 0);
    // Two buses that stood still would also match, so the trace must lead somewhere.
    EXPECT_GT(traces[0].back().z, 20);
}

// Buses are made from templates, which are copied.
TEST_F(VehicleTest, ACopyDrivesLikeTheOriginal) {
    TestBus bus;
    // Values are changed from what a new bus has, so a copy that fell back to defaults would show.
    bus.vehicle->engine.maxPower = 90;
    bus.vehicle->transmission.gears->back() = 0.5f;
    bus.vehicle->transmission.SetUpshiftRpm(1900);
    bus.vehicle->steering.steeringWheel = &bus.vehicle->GetObject().AddChild("Steering Wheel");
    const SceneObject& copy = Instantiate(bus.vehicle->GetObject());
    const Ref<VehicleController> vehicle = copy.GetComponent<VehicleController>();
    EXPECT_EQ(vehicle->engine.maxPower, 90);
    EXPECT_EQ(*vehicle->transmission.gears, *bus.vehicle->transmission.gears);
    EXPECT_EQ(vehicle->transmission.GetUpshiftRpm(), 1900);
    // The reference has to point to the copy's own steering wheel, not to the one of the bus it
    // was made from.
    EXPECT_EQ(vehicle->steering.steeringWheel, copy.FindChild("Steering Wheel"));
}

TEST_F(VehicleTest, ObeysWhateverFailsAroundIt) {
    // The failures below are meant to happen, so their messages are kept out of the log until the
    // end.
    Log::SetEnabled(false);
    const TestBus wreck;
    // TestBus puts each bus at the same spot. This one is moved aside before a frame runs, or the
    // two would stand inside each other.
    wreck.vehicle->GetObject().SetPosition({20, 0.1f, 0});
    const TestBus bus;
    wreck.vehicle->GetWheels()[0]->GetObject().DestroyNow();
    // Throws whenever the handler is called, and the bus must still obey throttle and brake.
    bus.vehicle->input.OnModify.Add([] { throw std::runtime_error("no opinion"); });
    bus.StartEngine();
    bus.Press(1, 0);
    World::StepFor(4);
    EXPECT_GT(bus.GetKmh(), 8);
    bus.Press(0, 1);
    World::StepFor(4);
    EXPECT_LT(bus.GetKmh(), 0.1f);
    Log::SetEnabled(true);
}

TEST_F(VehicleTest, RefusesWhatCantBeDriven) {
    LogRecorder log;
    SceneObject& cart = SceneObject::Create("Cart");
    // This object is active, so the check runs within AddComponent and the controller is already
    // disabled when it returns.
    EXPECT_FALSE(cart.AddComponent<VehicleController>().IsEnabled());
    EXPECT_TRUE(log.Contains("Cart can't be driven: it has no wheels"));

    // Built inactive, so that mass, wheel and gears are in place when the check runs on
    // activation, and only the intended fault is reported.
    const auto build = [](const char* name, float mass, std::vector<float> gears) {
        SceneObject& object = SceneObject::Create(name);
        object.SetActive(false);
        object.AddComponent<Body>().mass = mass;
        TestBus::AddWheel(object, {}, true);
        *object.AddComponent<VehicleController>().transmission.gears = std::move(gears);
        object.SetActive(true);
    };
    build("Ghost", 0, {-3, 3});
    build("Sledge", 100, {});
    EXPECT_TRUE(log.Contains("Ghost can't be driven: it has no mass"));
    EXPECT_TRUE(log.Contains("Sledge can't be driven: its gearbox has no gears"));
    // The refused vehicles stay in the world and must get through ordinary frames as well.
    World::StepFor(0.5);
}

TEST(Gearbox, KnowsItsGears) {
    Transmission box;
    // The first entry is reverse, gear -1, and the forward gears 1 to 3 follow.
    box.gears = std::make_shared<std::vector<float>>(std::vector{-4.5f, 6.2f, 3.1f, 1.0f});
    box.finalGearRatio = 2;
    // Asking for gear 9 ends in the highest there is. Its ratio of 1.0 times the final 2 gives 2.
    box.ShiftInto(9, true);
    EXPECT_EQ(box.GetGear(), 3);
    EXPECT_FLOAT_EQ(box.GetTotalRatio(), 2);
    box.ShiftInto(-1);
    EXPECT_TRUE(box.IsShifting());
    // The ratio is that of the new gear while the shift is still going on: -4.5 times 2.
    EXPECT_FLOAT_EQ(box.GetTotalRatio(), -9);
    (*box.gears)[0] = -5; // the record's list is the gearbox's
    EXPECT_FLOAT_EQ(box.GetTotalRatio(), -10);
}
