// Vehicles on a flat road, commanded by hand.

#include "game/world/vehicles/VehicleClasses.h"
#include "tests/game/ai_vehicles/VehicleTest.h"

namespace ai_vehicles {
namespace {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;
using vehicle::DriveCommand;
using world::VehicleKind;

// This fixture adds the Tour helper to VehicleTest. Each test places its own vehicles, gives them
// commands, and then steps the physics and measures.
class VehiclePhysicsTest : public VehicleTest {
protected:
    // Drives a way at one speed, until its last place is reached.
    struct Tour {
        std::vector<Vector3> way;
        float speed;
        // Index of the place that the car is heading for now. Tests also read it to tell how far
        // the car has come.
        std::size_t next = 0;

        // True as soon as the last place has become the target. It is written as next + 1 so that
        // an empty way counts as over; size() - 1 would wrap round to a huge number there.
        bool IsOver() const { return next + 1 >= way.size(); }
        void Start(PhysicsVehicleController& car) {
            // The handler holds the addresses of this Tour and of the car, so the Tour must
            // neither be copied elsewhere nor end while the car can still ask for a waypoint.
            car.WaypointNeeded.Add(&car, [this, &car] {
                // At the end of the way the index stays where it is, and a further request gets
                // the last command again instead of reading past the end.
                next += IsOver() ? 0 : 1;
                Send(car);
            });
            // The first command is sent by hand, since the handler sends one only when the car
            // asks. The way must hold at least one place by now.
            Send(car);
        }
        void Send(const PhysicsVehicleController& car) const {
            // The second point is the place after the target. For the last place there is none, so
            // the target is given twice.
            Command(car, DriveCommand::ForwardTo(way[next], way[std::min(next + 1, way.size() - 1)], speed));
        }
    };
};

TEST_F(VehiclePhysicsTest, EveryKindStandsSpeedsUpAndStopsSoftlyWhereItIsTold) {
    for (const VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        SCOPED_TRACE(std::string(engine::ToText(kind)));
        // It starts 0.3 m above the road, so it has to drop and come to rest before its height and
        // speed are checked.
        PhysicsVehicleController& car = Add(kind, {0, 0.3f, 0});
        Step(150);
        EXPECT_NEAR(car.GetObject().GetPosition().y, 0, 0.01f);
        EXPECT_LT(car.GetCurrentSpeed(), 0.01f);

        // The target lies 100 m beyond the stop, so it must be the stop that halts the vehicle and
        // not the end of its way.
        DriveCommand command = DriveCommand::ForwardTo({0, 0, 400}, {0, 0, 410}, 12);
        // The front axle is to halt DistanceToStop before this point: 300 - 2 = 298, which is what
        // is checked below.
        command.StopPosition = {0, 0, 300};
        command.DistanceToStop = 2;
        // This is the speed at the stop. The 12 m/s given above remain the limit on the way there,
        // and the vehicle has to reach them.
        command.TargetSpeed = 0;
        Command(car, command);
        float last = 0, hardest = 0, fastest = 0;
        for (int i = 0; i < 600; ++i) {
            Step(5);
            const float speed = car.GetCurrentSpeed();
            // The loss of speed is averaged over the five steps, so a jerk within a single step
            // counts for a fifth here. BrakesNoHarderThanItTakes measures step by step.
            hardest = std::max(hardest, (last - speed) / (5 * engine::Time::physicsStep));
            fastest = std::max(fastest, speed);
            last = speed;
            // An upward axis of 0.99 allows a tilt of about 8 degrees, for scooters too.
            EXPECT_GT(car.GetObject().GetUp().y, 0.99f);
        }
        EXPECT_NEAR(fastest, 12, 0.1f);
        EXPECT_NEAR(car.GetFrontAxlePosition().z, 298, 0.15f);
        EXPECT_NEAR(car.GetObject().GetPosition().x, 0, 0.05f);
        // With 300 m to prepare for the stop, it may not use more than 65% of its brakes.
        EXPECT_LT(hardest, 0.65f * car.GetBrakeDecelMS2());
        // The next kind starts at the same place, so this one has to be gone at once.
        car.GetObject().DestroyNow();
    }
}

TEST_F(VehiclePhysicsTest, BrakesNoHarderThanItTakes) {
    // From 14 m/s, a stop within 22 m takes 14² / (2 * 22) = 4.5 m/s², and one within 14 m takes 7
    // m/s². The second number of each pair is the share of its full braking that the car may use.
    for (const auto& [room, hardest] : {std::pair{22.0f, 0.7f}, {14.0f, 1.05f}}) { // it is seen late, and too late
        PhysicsVehicleController& car = Add(VehicleKind::Saloon);
        DriveCommand command = DriveCommand::ForwardTo({0, 0, 800}, {0, 0, 810}, 14);
        Command(car, command);
        Step(900);
        // The braking distances hold for 14 m/s only, so the test ends here if that speed isn't
        // reached.
        ASSERT_NEAR(car.GetCurrentSpeed(), 14, 0.1f);
        // The room is counted from the front axle, because that is the part which halts at the
        // stop.
        const float place = car.GetFrontAxlePosition().z + room;
        // DistanceToStop is taken off again, so the 2 m added here bring the axle to rest exactly
        // at place.
        command.StopPosition = {0, car.GetFrontAxlePosition().y, place + 2};
        command.DistanceToStop = 2;
        command.TargetSpeed = 0;
        Command(car, command);
        float brakes = 0;
        for (int i = 0; i < 400; ++i) {
            const float last = car.GetCurrentSpeed();
            Step();
            // Taken over one physics step, so that even a short stab at the brakes shows.
            brakes = std::max(brakes, (last - car.GetCurrentSpeed()) / engine::Time::physicsStep);
        }
        EXPECT_LT(brakes, hardest * car.GetBrakeDecelMS2()) << room;
        EXPECT_NEAR(car.GetFrontAxlePosition().z, place, 0.5f) << room;
        car.GetObject().DestroyNow();
    }
}

// Around three quarters of a street corner's circle: the front wheels follow the lane, the rear ones roll behind them.
TEST_F(VehiclePhysicsTest, EveryKindKeepsItsLaneInATightBend) {
    // The circle's centre is at x = 16, z = 0, and the bend goes to the right. The 14 m/s asked
    // for below would need 14² / 16 = 12.25 m/s² sideways, which is more than gravity.
    constexpr float radius = 16;
    for (const VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        SCOPED_TRACE(std::string(engine::ToText(kind)));
        Tour tour{.way = {{0, 0, -15}, {0, 0, -8}}, .speed = 14};
        // A step of 4 / 16 = 0.25 rad puts the places 4 m apart along the arc. The two places
        // before them lead straight up to its beginning at the origin.
        for (float angle = 0; angle < 4.7f; angle += 4 / radius) {
            tour.way.push_back({radius * (1 - std::cos(angle)), 0, radius * std::sin(angle)});
        }
        PhysicsVehicleController& car = Add(kind, {0, 0, -40});
        tour.Start(car);
        float farthest = 0, slide = 0, lean = 0; // into the bend is above 0
        // The number of steps is limited so that a vehicle which gets stuck fails the check of
        // IsOver below instead of hanging the test.
        for (int i = 0; i < 4000 && !tour.IsOver(); ++i) {
            Step();
            const Vector3 front = car.GetFrontAxlePosition();
            // The rear axle's offset is measured along the vehicle's own forward axis, and
            // TransformPoint turns it into a place in the world.
            const Vector3 rear = car.GetObject().TransformPoint(world::GetAxles(kind).rear * Vector3::Forward());
            // The way into the bend isn't measured. With next at 5 the target is the place at 0.75
            // rad, so the vehicle is well on the arc.
            if (tour.next > 4) {
                // In a right bend, leaning inwards lowers the right side and makes GetRight().y
                // negative, hence the minus. The last value is kept here, not the greatest.
                lean = -car.GetObject().GetRight().y;
                // The centre is given the axle's own height, so that only the distance on the
                // ground is compared with the radius.
                farthest = std::max(farthest, std::fabs(Distance(front, {radius, front.y, 0}) - radius));
                // A wheel that just rolls has no speed across the vehicle, so what is left along
                // its right axis is sliding.
                slide =
                    std::max(slide, std::fabs(Dot(car.GetBody()->GetPointVelocity(rear), car.GetObject().GetRight())));
            }
        }
        EXPECT_TRUE(tour.IsOver());
        EXPECT_LT(farthest, 0.4f);
        EXPECT_LT(slide, 0.6f);
        const bool isScooter = kind == VehicleKind::Scooter;
        // A scooter must lean into the bend, by 0.25 to 0.55 or roughly 14 to 33 degrees. The
        // others must tip outwards a little, by 0.001 to 0.049, so that neither a stiff body nor
        // one that leans inwards passes.
        EXPECT_NEAR(lean, isScooter ? 0.4f : -0.025f, isScooter ? 0.15f : 0.024f);
        car.GetObject().DestroyNow();
    }
}

TEST_F(VehiclePhysicsTest, EveryKindChangesItsLaneWithoutSwinging) {
    for (const VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        SCOPED_TRACE(std::string(engine::ToText(kind)));
        Tour tour{.way = {}, .speed = 14};
        for (float z = 0; z < 500; z += 8) {
            // The places at 200, 208, 216 and 224 are left out. The vehicle goes from x = 0 at z =
            // 192 to x = 3.5 at z = 232, which gives it 40 m for the change.
            if (z < 200 || z > 226) {
                tour.way.push_back({z < 200 ? 0.0f : 3.5f, 0, z});
            }
        }
        PhysicsVehicleController& car = Add(kind, {0, 0, -10});
        tour.Start(car);
        float farthest = 0, up = 1;
        for (int i = 0; i < 4000 && !tour.IsOver(); ++i) {
            Step();
            // The greatest x shows whether it swings past its new lane: 3.6 allows 10 cm beyond
            // 3.5.
            farthest = std::max(farthest, car.GetFrontAxlePosition().x);
            up = std::min(up, car.GetObject().GetUp().y);
        }
        EXPECT_NEAR(car.GetFrontAxlePosition().x, 3.5f, 0.05f);
        EXPECT_LT(farthest, 3.6f);
        EXPECT_GT(up, 0.95f); // a scooter that leans over farther soon falls
        car.GetObject().DestroyNow();
    }
}

TEST_F(VehiclePhysicsTest, ItStopsBeforeItChangesGear) {
    PhysicsVehicleController& car = Add(VehicleKind::Saloon);
    Command(car, DriveCommand::ForwardTo({0, 0, 500}, {0, 0, 600}, 8));
    Step(300);
    // Where it is told to go back. It still rolls on from here before it can reverse.
    const float turningPoint = car.GetObject().GetPosition().z;
    DriveCommand back = DriveCommand::ForwardTo({0, 0, -500}, {0, 0, -600}, 20);
    back.TargetGear = -1;
    // Both places lie straight behind, so it is to back up without steering.
    back.SteerPercent = 0;
    Command(car, back);
    Step(20);
    // Shortly after the command it is still in its forward gear, since it has to lose its speed
    // first.
    EXPECT_EQ(car.GetCurrentGear(), 1);
    Step(400);
    EXPECT_EQ(car.GetCurrentGear(), -1);
    // Velocity along its own forward axis is negative when it goes backwards.
    EXPECT_NEAR(Dot(car.GetBody()->GetVelocity(), car.GetObject().GetForward()), -2, 0.05f); // a tenth
    EXPECT_LT(car.GetObject().GetPosition().z, turningPoint + 8);
}

// Else it stands for good where it would scrape along a wall as they are turned.
TEST_F(VehiclePhysicsTest, InATightPlaceItsWheelsTurnBeforeItMoves) {
    PhysicsVehicleController& car = Add(VehicleKind::Saloon);
    // The way leads off to the right, but at speed 0, so that the wheels can be watched without
    // the car driving.
    DriveCommand turn = DriveCommand::ForwardTo({20, 0, 5}, {40, 0, 6}, 0);
    Command(car, turn);
    Step(100);
    // The place alone doesn't turn the wheels of a standing car; SteerPercent, set next, does.
    EXPECT_EQ(car.GetCurrentTurnAngle(), 0);
    // A share of MaxSteer: 0.5 has to give half of the greatest angle.
    turn.SteerPercent = 0.5f;
    Command(car, turn);
    Step(100);
    EXPECT_NEAR(car.GetCurrentTurnAngle(), car.GetConfig().MaxSteer / 2, 0.5f);
    EXPECT_LT(car.GetObject().GetPosition().Length(), 0.1f);
}

TEST_F(VehiclePhysicsTest, WhoTurnsPushesNobodyAwayWhoStandsBesideIt) {
    // The truck starts behind this car and to its left, and is sent to the right, so turning at
    // once would sweep it across the parked car.
    PhysicsVehicleController& parked = Add(VehicleKind::Saloon, {1.85f, 0, 1});
    PhysicsVehicleController& truck = Add(VehicleKind::Truck, {-0.3f, 0, -3});
    Step(50);
    // Noted after both have settled, so that sinking onto their wheels isn't taken for a push.
    const Vector3 place = parked.GetObject().GetPosition();
    Command(truck, DriveCommand::ForwardTo({20, 0, 5}, {40, 0, 6}, 3));
    Step(500);
    EXPECT_LT(Distance(parked.GetObject().GetPosition(), place), 0.1f);
    // Without this check a truck that just stood still would pass as well.
    EXPECT_GT(truck.GetObject().GetPosition().x, 5); // it turned as soon as it was past
}

TEST_F(VehiclePhysicsTest, WhoSankIntoTheRoadStandsOnItAgain) {
    // It starts 2.5 m below the road and gets no command, so it has to be lifted without any
    // driving.
    PhysicsVehicleController& car = Add(VehicleKind::Saloon, {0, -2.5f, 0});
    Step(100);
    EXPECT_NEAR(car.GetObject().GetPosition().y, 0, 0.05f);
}

TEST_F(VehiclePhysicsTest, FarAwayItStandsStillUntilACameraComes) {
    SceneObject& camera = SceneObject::Create("Camera");
    GetPhysics().SetCameras({&camera});
    PhysicsVehicleController& car = Add(VehicleKind::Van);
    std::vector<int> bands;
    // Added before the first step, so the list begins with the band that the vehicle is first
    // given.
    car.LodChanged.Add(&car, [&](const VehicleLodState& state) { bands.push_back(state.Band); });
    Command(car, DriveCommand::ForwardTo({0, 0, 900}, {0, 0, 1000}, 15));
    Step(100);
    camera.SetPosition({0, 0, -120});
    Step(100);
    camera.SetPosition({0, 0, -600});
    // It gets a few steps to freeze before its place is noted.
    Step(20);
    const Vector3 place = car.GetObject().GetPosition();
    Step(100);
    // Compared exactly: a frozen vehicle may not even creep.
    EXPECT_EQ(car.GetObject().GetPosition(), place);
    EXPECT_TRUE(car.IsFrozen());
    EXPECT_TRUE(GetPhysics().ReadyToRemove(car.GetVehicleId()));
    camera.SetPosition({0, 0, 0});
    Step(100);
    // No new command is sent, so it must still have the one from before it froze.
    EXPECT_GT(car.GetObject().GetPosition().z, place.z + 1);
    // One entry for each place of the camera: near, 120 m behind, 600 m behind (-1, where it is
    // frozen), and near again.
    EXPECT_EQ(bands, (std::vector<int>{0, 2, -1, 0}));
}

// Less is worked out for it there, and again from the beginning whenever the camera comes and goes.
TEST_F(VehiclePhysicsTest, FarAwayEveryKindDrivesRoundBendsUprightAndWithoutJolts) {
    constexpr float radius = 16;
    // The road is tilted by 5 degrees. Its upper side at z = -10 is at about 3 + 0.25 + 0.87 = 4.1
    // m, so the vehicles set down at 4.2 m begin just above it.
    AddBox(foundation::Layer::Road, {0, 3, 0}, {200, 0.5f, 200}).SetRotation(Quaternion::Euler(5, 0, 0));
    SceneObject& camera = SceneObject::Create("Camera");
    GetPhysics().SetCameras({&camera});
    for (const VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        SCOPED_TRACE(std::string(engine::ToText(kind)));
        Tour tour{.way = {}, .speed = 10};
        // 25 rad are about four rounds, enough for the camera to come and go several times.
        for (float angle = 0; angle < 25; angle += 4 / radius) {
            tour.way.push_back({radius * (1 - std::cos(angle)), 0, radius * std::sin(angle)});
        }
        PhysicsVehicleController& car = Add(kind, {0, 4.2f, -10});
        tour.Start(car);
        float last = 0, jolt = 0, up = 1;
        for (int i = 0; i < 9000 && !tour.IsOver(); ++i) {
            constexpr std::array heights = {20.0f, 120.0f, 250.0f};
            // The height changes every 197 steps: 20 m for steps 0 to 196, 120 m up to 393, 250 m
            // up to 590, then 20 m again. The changes thus fall on different places of the circle.
            camera.SetPosition({0, heights[static_cast<std::size_t>(i / 197) % heights.size()], 0});
            Step();
            // The change of speed within one step, whether faster or slower. A change of detail
            // that lost or invented speed would show here.
            jolt = std::max(jolt, std::fabs(car.GetCurrentSpeed() - last));
            last = car.GetCurrentSpeed();
            up = std::min(up, car.GetObject().GetUp().y);
        }
        EXPECT_TRUE(tour.IsOver());
        EXPECT_LT(jolt, 1);
        EXPECT_GT(up, 0.75f); // scooters lean
        car.GetObject().DestroyNow();
    }
}

TEST_F(VehiclePhysicsTest, OthersKeepTheirCommandsWhenOneLeaves) {
    std::vector<PhysicsVehicleController*> cars;
    for (int i = 0; i < 4; ++i) {
        cars.push_back(&Add(VehicleKind::Scooter, {5.0f * static_cast<float>(i), 0, 0}));
        // The speeds 2, 3, 4 and 5 tell the commands apart, so one that ended up with the wrong
        // vehicle would be noticed.
        Command(*cars.back(), DriveCommand::ForwardTo({0, 0, 900}, {0, 0, 1000}, 2.0f + static_cast<float>(i)));
    }
    // Read first, as the controller is gone after the next line and cars[1] may not be used any
    // more.
    const VehicleId gone = cars[1]->GetVehicleId();
    cars[1]->GetObject().DestroyNow();
    EXPECT_FALSE(GetPhysics().TryGetDriveCommand(gone));
    for (const std::size_t i : {0u, 2u, 3u}) {
        const auto command = GetPhysics().TryGetDriveCommand(cars[i]->GetVehicleId());
        ASSERT_TRUE(command);
        EXPECT_EQ(command->MaxAllowedSpeed, 2.0f + static_cast<float>(i));
    }
}

TEST_F(VehiclePhysicsTest, TheEnvelopeKeepsItOffWhatIsAhead) {
    // One situation for the solver and the answer expected. The defaults leave creeping out and
    // put the hazard straight ahead.
    struct Case {
        const char* what;
        float speed, hazard, hazardSpeed; // m/s, m, m/s towards the vehicle
        float side = 0, creepGap = -1, creepSweep = 0;
        float cap;
        bool isEmergency = false;
    };
    // Where there is a finite cap, it is the speed from which BrakeDecel can still stop before the
    // gap. "far" leaves 30 - 5 = 25 m, and √(2 * 5 * 25) = 15.81; "creeping" leaves 0.5 m, and √5
    // = 2.236. In "too close" 7 m are left, but stopping from 10 m/s takes 10. In "beside" the
    // hazard is 2 m to the side, outside the 1.5 m that are swept.
    const Case cases[] = {
        {.what = "far", .speed = 10, .hazard = 30, .hazardSpeed = 0, .cap = 15.81f},
        {.what = "it comes nearer", .speed = 10, .hazard = 30, .hazardSpeed = 5, .cap = 0, .isEmergency = true},
        {.what = "too close", .speed = 10, .hazard = 12, .hazardSpeed = 0, .cap = 0, .isEmergency = true},
        {.what = "standing", .speed = 0, .hazard = 1, .hazardSpeed = 0, .cap = engine::infinity},
        {.what = "behind", .speed = 10, .hazard = -5, .hazardSpeed = 0, .cap = engine::infinity},
        {.what = "creeping", .speed = 1, .hazard = 5.5f, .hazardSpeed = 0, .creepGap = 5, .cap = 2.236f},
        {.what = "beside",
         .speed = 1,
         .hazard = 4,
         .hazardSpeed = 0,
         .side = 2,
         .creepGap = 5,
         .creepSweep = 1.5f,
         .cap = engine::infinity},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        PhysicsVehicleController& car = Add(VehicleKind::Saloon);
        // No step is taken in this test: the solver works from the places and speeds just as they
        // are set here.
        car.SetVelocity({0, 0, each.speed}, {});
        engine::Body& other = SceneObject::Create("Other").AddComponent<engine::Body>();
        other.GetObject().SetPosition({each.side, 0, each.hazard});
        other.SetVelocity({0, 0, -each.hazardSpeed});
        const SafetyEnvelopeResult result = SolveSafetyEnvelope({.HasHazard = true,
                                                                 .Gap = 5,
                                                                 .BrakeDecel = 5,
                                                                 .EmergencyTTC = 1,
                                                                 .EmergencyDistance = 2,
                                                                 .StationarySpeed = 0.3f,
                                                                 .HazardBody = &other,
                                                                 .CreepGap = each.creepGap,
                                                                 .CreepSweepHalfWidth = each.creepSweep},
                                                                *car.GetBody());
        // Infinity less infinity is not a number, so a tolerance has no meaning and the two are
        // compared directly.
        if (each.cap == engine::infinity) {
            EXPECT_EQ(result.cap, engine::infinity);
        } else {
            EXPECT_NEAR(result.cap, each.cap, 0.01f);
        }
        EXPECT_EQ(result.isEmergency, each.isEmergency);
        car.GetObject().DestroyNow();
        other.GetObject().DestroyNow();
    }
}

TEST_F(VehiclePhysicsTest, ATrailerFollowsItsTruckThroughBends) {
    Tour tour{.way = {{0, 0, -15}, {0, 0, -8}}, .speed = 12};
    // Half a circle of 18 m radius with a place every 0.25 rad, or 4.5 m.
    for (float angle = 0; angle < 3.1f; angle += 0.25f) {
        tour.way.push_back({18 * (1 - std::cos(angle)), 0, 18 * std::sin(angle)});
    }
    SceneObject& object = Instantiate(*LoadTruckWithTrailerTemplate(), {0, 0, -50}, {});
    auto& truck = *object.GetComponent<PhysicsVehicleController>();
    engine::Body& body = *truck.GetTrailerBody();
    const SceneObject& trailer = body.GetObject();
    tour.Start(truck);
    float apart = 0, bent = 0;
    for (int i = 0; i < 3000 && !tour.IsOver(); ++i) {
        Step();
        // Both hitches are turned into places in the world. They should be the same point, and may
        // drift apart by less than 5 cm.
        apart = std::max(
            apart, Distance(object.TransformPoint(world::truckHitch), trailer.TransformPoint(world::trailerHitch)));
        bent = std::max(bent, Angle(object.GetForward(), trailer.GetForward()));
        EXPECT_GT(trailer.GetUp().y, 0.99f);
    }
    EXPECT_TRUE(tour.IsOver());
    EXPECT_LT(apart, 0.05f);
    // The lower limit shows that the trailer really bends at the hitch, the upper one that it
    // doesn't fold up against the truck.
    EXPECT_GT(bent, 12);
    EXPECT_LT(bent, 30);

    // Lifted by 4 m and rolled by 90 degrees about its own long axis, since the turn is multiplied
    // on the right.
    body.Teleport(trailer.GetPosition() + Vector3::Up() * 4, trailer.GetRotation() * Quaternion::Euler(0, 0, 90));
    Step(100);
    EXPECT_GT(trailer.GetUp().y, 0.99f) << "it was turned over, and is put back into its place";
    EXPECT_LT(trailer.GetPosition().y, 0.1f);
}

TEST_F(VehiclePhysicsTest, OnlySomeTrucksTowATrailer) {
    int towing = 0;
    for (int i = 0; i < 40; ++i) {
        const PhysicsVehicleController& truck = Add(VehicleKind::Truck, {10.0f * static_cast<float>(i), 0, 0});
        towing += truck.GetTrailerBody() ? 1 : 0;
        Step();
        // After a step, the child object and the trailer's body must both be there or both be
        // missing.
        EXPECT_EQ(truck.GetObject().FindChild("Trailer") != nullptr, static_cast<bool>(truck.GetTrailerBody()));
    }
    EXPECT_GT(towing, 0);
    // At least one truck tows, but fewer than half of the 40.
    EXPECT_LT(towing, 20);
}

} // namespace
} // namespace ai_vehicles
