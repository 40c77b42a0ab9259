// Drives a bus with a passenger, gently and roughly, and asks what he thinks of it.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/gameflow/score/BusTriggerSensors.h"
#include "game/gameflow/score/JobRideReputationController.h"
#include "game/gameflow/score/PassengerComfortSystem.h"
#include "game/gameflow/score/SpeedLimitController.h"
#include "game/gameflow/score/TripScoreDirector.h"
#include "game/people/voices/PassengerVoiceSystem.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"
#include "game/vehicle/collisions/VehicleCollisionHandler.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"
#include "game/world/GivesWay.h"

#include <gtest/gtest.h>

#include <set>

using namespace engine;
using vehicle::BusEvents;
using vehicle::ZELAreaType;

namespace gameflow {
namespace {

// Has no behaviour of its own. Being a Component lets a test find it again with Scenes::FindFirst,
// and being an IPassenger lets the bridge of the bus take it aboard and put it off.
class Rider : public engine::Component, public vehicle::IPassenger {
    COMPONENT(Rider, Component)
};

COMPONENT_CODE(Rider)

class ScoreTest : public testing::Test {
protected:
    // Sets up ground, bus, passenger and ride in that order, because the reputation controller and
    // the director are both initialized with the collision counter of a bus that must exist by
    // then. The engine starts last, once the listener that works the pedals is in place.
    ScoreTest() {
        SceneObject& ground = SceneObject::Create("Ground");
        ground.SetLayer(static_cast<int>(foundation::Layer::Road));
        // The box is one metre thick and centred at -0.5, so its top lies at y = 0. The cone, the
        // walls and the lorries have boxes that stand on or above that height.
        ground.AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {4000, 1, 4000});
        vehicle::PlayerVehicleManager& bus =
            vehicle::MakePlayerBus(world::AddBus(SceneObject::Create("Street"), "Bus"));
        const Ref<vehicle::IPassenger> rider = &SceneObject::Create("Rider").AddComponent<Rider>();
        bus.GetObject().GetComponentInChildren<vehicle::BusPassengerBridgeBase>(true)->AddPassenger(rider);
        SceneObject& ride = SceneObject::Create("Ride");
        reputation = &ride.AddComponent<JobRideReputationController>();
        reputation->Initialize(*bus.playerCollisionCounter);
        director = &ride.AddComponent<TripScoreDirector>();
        director->Initialize(jobs::JobType::Quick, *bus.playerCollisionCounter);
        // Notifications without data are passed over. The others leave their text in the set that
        // the tests compare with what they expect.
        ui::GamePlayNotification::OnGamePlayNotification.Add(
            &ride, [this](const ui::GamePlayNotification::Data& banner, bool) {
                if (banner) {
                    banners.insert(banner->text);
                }
            });
        // The speeds in the tests are chosen around this limit: 45 km/h keeps to it, 70 km/h
        // breaks it.
        bus.GetObject().AddComponent<BusTriggerSensors>().speedLimit = 50;
        drive = bus.GetPhysicsController();
        // The throttle is either full or off, so the speed swings closely around wantedSpeed. The
        // brake takes the larger of the two values, so that a brake key pressed in a test isn't
        // overwritten by the field, which is then 0.
        drive->input.OnModify.Add([this] {
            const float speed = drive->GetSpeed() * 3.6f;
            drive->input.values.throttle = brake > 0.0f || speed > wantedSpeed ? 0.0f : 1.0f;
            drive->input.values.brake = std::max(drive->input.values.brake, brake);
        });
        drive->engine.Start();
    }
    // This body runs before the fields are destroyed, so the world is cleared while the banners
    // and refs that the listeners reach through this still exist.
    ~ScoreTest() override { World::Clear(); }

    // Drives for 40 seconds, then brakes for 20 seconds at most, ending early below 0.1 m/s. Only
    // the pedal is let go at the end: wantedSpeed stays, so the bus pulls away again as soon as
    // the world steps on, unless the test changes it.
    void DriveAndHalt(float speed, float pedal) {
        wantedSpeed = speed;
        World::StepFor(40);
        brake = pedal;
        World::StepFor(20, [this] { return drive->GetSpeed() < 0.1f; });
        brake = 0.0f;
    }

    // The ride has to be completed first, since that call brings in whether he was late, and the
    // report is generated after it.
    RideReviewReport Judge(bool isLate) {
        reputation->RideCompleted(isLate);
        return reputation->GenerateReviewReport();
    }

    Ref<JobRideReputationController> reputation;
    Ref<TripScoreDirector> director;
    Ref<VehicleController> drive;
    // Being a set, it doesn't tell how often a text was shown. Tests clear it to look at a later
    // stretch of the ride alone.
    std::set<std::string> banners;
    // The throttle is off only above this speed, so 0 would still give full throttle at an exact
    // standstill. Tests that want the bus to stay put set it to -1.
    float wantedSpeed = 0.0f; // km/h
    float brake = 0.0f;
};

TEST_F(ScoreTest, AGentleDriverIsPraised) {
    DriveAndHalt(45, 0.35f);
    DriveAndHalt(45, 0.35f);
    // Praise has to wait for the checkpoint: two good halts alone show nothing.
    EXPECT_TRUE(banners.empty());
    BusEvents::OnBusReachedCheckPoint.Raise();
    // The banners needn't all come in the same step, so they are gathered over eight seconds.
    World::StepFor(8);
    EXPECT_EQ(banners, (std::set<std::string>{"No scratches", "You kept to the limits", "You braked gently"}));
    const RideReviewReport report = Judge(false);
    EXPECT_EQ(report.stars, 5.0f);
    ASSERT_FALSE(report.entries.empty());
    for (const RideReviewEntry& review : report.entries) {
        EXPECT_TRUE(review.isPositive);
        EXPECT_EQ(review.stars, 5.0f) << "who gave less?";
    }
}

// Drives 20 km/h above the limit and halts with a full pedal, twice. The reproaches must come
// while he drives, and the checkpoint must then leave out the praise for what he did badly.
TEST_F(ScoreTest, ARoughDriverHearsOfItAtOnceAndAtTheEnd) {
    for (int i = 0; i < 2; ++i) {
        DriveAndHalt(70, 1.0f);
    }
    EXPECT_TRUE(banners.contains("Too fast for this road"));
    EXPECT_TRUE(banners.contains("Too hard: passengers lose their hold"));
    // Without this the reproaches from the road would still be in the set, and the exact
    // comparison after the checkpoint would fail.
    banners.clear();
    BusEvents::OnBusReachedCheckPoint.Raise();
    World::StepFor(8);
    // He sped and braked hard but touched nothing, so one of the three praises is left.
    EXPECT_EQ(banners, std::set<std::string>{"No scratches"});
    const RideReviewReport report = Judge(true);
    EXPECT_LE(report.stars, 3.0f);
    ASSERT_FALSE(report.entries.empty());
    // The ride is judged as late, and the report has to close with something negative.
    EXPECT_FALSE(report.entries.back().isPositive);
}

// A stray every second must keep starting the wait for praise anew, so 40 seconds at a lawful
// speed bring none. Twelve seconds without a stray then bring exactly one, which also shows that
// the praise isn't repeated within that time.
TEST_F(ScoreTest, NobodyPraisesHimWhileHeDrivesOnTheWrongSide) {
    int praises = 0;
    const Token counter = BusEvents::OnSpeedMaintained.Add([&praises] { ++praises; });
    wantedSpeed = 45;
    for (int second = 0; second < 40; ++second) {
        World::StepFor(1);
        BusEvents::OnStray.Raise();
    }
    EXPECT_EQ(praises, 0);
    World::StepFor(12);
    EXPECT_EQ(praises, 1);
    // The event is static and outlives the test, while the listener holds a reference to the local
    // counter.
    BusEvents::OnSpeedMaintained.Remove(counter);
}

// However well he drives after it.
TEST_F(ScoreTest, AHitIsRememberedByThoseWhoWereThere) {
    World::StepFor(0.1);
    const Ref<vehicle::PlayerCollisionCounter> collisions = Scenes::FindFirst<vehicle::PlayerCollisionCounter>();
    // Hides the fixture's drive: here nothing moves, and the events are raised by hand. One hit is
    // followed by six rounds of everything that earns praise, so that the good marks have a fair
    // chance to bury it.
    const auto drive = [&] {
        collisions->OnPlayerCollisionEvent.Raise(static_cast<int>(foundation::Layer::Environment));
        for (int i = 0; i < 6; ++i) {
            reputation->OnCheckpointReached();
            BusEvents::OnSpeedMaintained.Raise();
            BusEvents::OnIndicatorCorrect.Raise();
            BusEvents::OnBusParked.Raise(1.0f);
        }
    };
    const auto passengers =
        Scenes::FindFirst<vehicle::PlayerVehicleManager>()->GetComponentInChildren<vehicle::BusPassengerBridgeBase>(
            true);
    const Ref<vehicle::IPassenger> rider = Scenes::FindFirst<Rider>();
    // With nobody aboard the same events must leave no penalty behind. The rider then gets in
    // again, and the second round counts.
    passengers->RemovePassenger(rider);
    drive();
    EXPECT_FALSE(reputation->HasAnyPenalty()) << "nobody was there";
    passengers->AddPassenger(rider);
    drive();
    const RideReviewReport report = Judge(false);
    // Six rounds of praise don't bring back the full five stars.
    EXPECT_EQ(report.stars, 4.5f);
    for (const RideReviewEntry& review : report.entries) {
        EXPECT_NE(review.type, ReputationType::NoEnvironmentCollisionAtCheckpoint);
        // A review is positive exactly when it gives at least as many stars as the report as a
        // whole, here 4.5.
        EXPECT_EQ(review.stars >= report.stars, review.isPositive);
    }
    EXPECT_EQ(report.entries.back().type, ReputationType::HitEnvironmentObject);
}

// A key says only that he brakes: down to a red light that is no fault, from the speed of a highway it is.
TEST_F(ScoreTest, WhoHoldsTheBrakeKeyHaltsSoonAndInTownGently) {
    struct Case {
        float speed; // km/h
        // An upper bound. 50 km/h is 13.9 m/s, and halting from it within 24 metres takes about 4
        // m/s² on average (13.9² / 48); the other two rows ask for about 3.5 and 4.5.
        float halt;  // metres
        bool isTooHard;
    };
    for (const auto& [speed, halt, isTooHard] : {Case{30, 10, false}, Case{50, 24, false}, Case{80, 55, true}}) {
        SCOPED_TRACE(speed);
        // The cases share one bus and one set, so a reproach from one case mustn't be seen in the
        // next.
        banners.clear();
        wantedSpeed = speed;
        World::StepFor(40);
        wantedSpeed = -1; // no foot on the throttle
        // Taken before the key goes down, so the distance includes whatever time the brake needs
        // to build up.
        const Vector3 from = drive->GetObject().GetPosition();
        // The fixture's brake field stays 0 here, so the pedal is worked by the key alone.
        Input::InjectKey(Key::S, true);
        World::StepFor(10, [this] { return drive->GetSpeed() < 0.1f; });
        Input::InjectKey(Key::S, false);
        EXPECT_LT(Distance(from, drive->GetObject().GetPosition()), halt);
        EXPECT_EQ(banners.contains("Too hard: passengers lose their hold"), isTooHard);
    }
}

// The bus runs into a car of four tonnes that stands free. The jolt slows it suddenly, which could
// be mistaken for a foot on the brake.
TEST_F(ScoreTest, AHitIsAHitAndNotHardBrakingToo) {
    SceneObject& car = SceneObject::Create("Car");
    car.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    car.AddComponent<BoxCollider>().SetBox({0, 1, 0}, {2, 1.6f, 4});
    car.AddComponent<Body>().mass = 4000;
    car.SetPosition({0, 0, 200});
    wantedSpeed = 45;
    // Ends at the first banner, so that the speed is read right after the hit and before the bus
    // has picked up again.
    World::StepFor(30, [this] { return !banners.empty(); });
    EXPECT_GT(drive->GetSpeed() * 3.6f, 25) << "it only slows the bus down";
    // Gives a second reproach time to appear; the comparison then allows none but the one for the
    // hit.
    World::StepFor(3);
    EXPECT_EQ(banners, std::set<std::string>{"You hit another vehicle"});
}

// Carries the complaints from one director to the next, as when a ride is broken off and taken up
// again.
TEST_F(ScoreTest, WhoHitATreeBeforeABreakIsNotPraisedForNoScratchesAfterIt) {
    const Ref<vehicle::PlayerCollisionCounter> collisions = Scenes::FindFirst<vehicle::PlayerCollisionCounter>();
    collisions->OnPlayerCollisionEvent.Raise(static_cast<int>(foundation::Layer::Environment));
    const std::vector<Complaints> before = director->GetComplaints();
    // Both directors would listen to the same static events, so the first one is shut down before
    // the second begins.
    director->Shutdown();
    banners.clear();
    auto& later = SceneObject::Create("Later").AddComponent<TripScoreDirector>();
    later.Initialize(jobs::JobType::Quick, *collisions);
    later.GoOn(before);
    BusEvents::SignalRuleFollowed.Raise();
    // Shows that the new director does answer to events, so that the missing praise further down
    // isn't mere silence.
    EXPECT_EQ(banners, std::set<std::string>{"You minded the signal"});
    banners.clear();
    BusEvents::OnBusReachedCheckPoint.Raise();
    World::StepFor(8);
    // The hit was noted by the first director, yet it costs the praise for no scratches here,
    // because GoOn handed it over.
    EXPECT_EQ(banners, (std::set<std::string>{"You kept to the limits", "You braked gently"}));
    banners.clear();
    BusEvents::OnBusReachedCheckPoint.Raise();
    World::StepFor(8);
    EXPECT_TRUE(banners.empty()) << "he has only closed his door and opened it again";
}

// The cone is on the same layer as the wall of the next test, but it carries GivesWay. It has to
// be pushed more than a metre, which proves that the bus met it, without an accident or a counted
// collision.
TEST_F(ScoreTest, AConeCostsNothing) {
    SceneObject& cone = SceneObject::Create("Cone");
    cone.SetLayer(static_cast<int>(foundation::Layer::Environment));
    cone.AddComponent<BoxCollider>().SetBox({0, 0.4f, 0}, {0.4f, 0.8f, 0.4f});
    cone.AddComponent<world::GivesWay>().mass = 8;
    cone.SetPosition({0, 0, 60});
    int crashes = 0;
    BusEvents::OnAccident.Add(&cone, [&] { ++crashes; });
    Scenes::FindFirst<vehicle::PlayerCollisionCounter>()->OnPlayerCollisionEvent.Add(&cone, [&](int) { ++crashes; });
    wantedSpeed = 30;
    // At 30 km/h, or 8.3 m/s, fifteen seconds are enough for 125 metres, so the cone at 60 is
    // reached even with the time to gather speed.
    World::StepFor(15);
    EXPECT_GT(Distance(cone.GetPosition(), {0, 0, 60}), 1.0f);
    EXPECT_EQ(crashes, 0);
}

// A driver who is wedged in isn't fined for as long as he tries to get out.
TEST_F(ScoreTest, ACrashCountsOnceHoweverLongTheBusPushes) {
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(static_cast<int>(foundation::Layer::Environment));
    wall.AddComponent<BoxCollider>().SetBox({0, 2, 0}, {8, 4, 1});
    wall.SetPosition({0, 0, 60});
    int crashes = 0;
    int hits = 0;
    BusEvents::OnAccident.Add(&wall, [&] { ++crashes; });
    const Ref<vehicle::PlayerCollisionCounter> counter = Scenes::FindFirst<vehicle::PlayerCollisionCounter>();
    counter->OnPlayerCollisionEvent.Add(&wall, [&](int) { ++hits; });
    wantedSpeed = 30;
    World::StepFor(15);
    EXPECT_LT(drive->GetSpeed(), 2.0f); // it leans against the wall, springily
    for (int i = 0; i < 60; ++i) {      // pushes, falls back a little and pushes again
        // Odd rounds push at 1.5 m/s and even ones fall back at 0.5. Over 60 rounds of half a
        // second the contact may break and close many times, and it must remain one crash.
        drive->GetBody()->SetVelocity(drive->GetObject().GetForward() * (i % 2 ? 1.5f : -0.5f));
        World::StepFor(0.5);
    }
    // Six metres back, a rest of eight seconds and a return at 12 km/h still belong to the same
    // crash.
    drive->GetObject().SetPosition(drive->GetObject().GetPosition() - Vector3{0, 0, 6}); // he backs off
    drive->GetBody()->SetVelocity({});
    wantedSpeed = -1;
    World::StepFor(8);
    const float before = drive->GetObject().GetPosition().z;
    wantedSpeed = 12;
    World::StepFor(8);
    // The bus must have covered most of the gap. Otherwise the counts would stay at 1 simply
    // because it never came near the wall.
    EXPECT_GT(drive->GetObject().GetPosition().z, before + 4) << "he doesn't touch it again";
    EXPECT_EQ(crashes, 1);
    EXPECT_EQ(hits, 1);
    wantedSpeed = 30;

    // Back to the start of the road, 60 metres from the wall and at the same height. This is far
    // enough for the next contact to be a crash of its own.
    drive->GetObject().SetPosition({0, drive->GetObject().GetPosition().y, 0});
    World::StepFor(20);
    EXPECT_EQ(crashes, 2) << "who has left and comes again";
    EXPECT_EQ(hits, 2);
}

// The lorry comes from ahead, from behind and from the side, and pushes the bus into the wall beside it.
TEST_F(ScoreTest, NobodyIsBlamedForWhoRunsIntoHisStandingBus) {
    DriveAndHalt(30, 0.35f);
    wantedSpeed = -1; // no foot on the throttle
    const Vector3 bus = drive->GetObject().GetPosition();
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(static_cast<int>(foundation::Layer::Environment));
    wall.AddComponent<BoxCollider>().SetBox({0, 2, 0}, {1, 4, 40});
    // The wall is one metre thick, so its near face is two metres from the middle of the bus. It
    // is 40 metres long to stay beside the bus when the lorry shoves it forwards or backwards.
    wall.SetPosition(bus + Vector3{-2.5f, 0, 0});
    SceneObject& lorry = SceneObject::Create("Lorry");
    lorry.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    lorry.AddComponent<BoxCollider>().SetBox({0, 1.5f, 0}, {2.4f, 2.4f, 7});
    Body& body = lorry.AddComponent<Body>();
    body.mass = 12'000;
    int touches = 0, crashes = 0, hits = 0;
    // Counts contacts with the lorry alone. Those with the wall or the ground would hide a run in
    // which the lorry missed.
    drive->GetComponent<vehicle::VehicleCollisionHandler>()->OnCollisionEnterHandler.Add(
        [&](const Contact& contact) { touches += contact.otherObject == Ref(&lorry); });
    BusEvents::OnAccident.Add(&wall, [&] { ++crashes; });
    Scenes::FindFirst<vehicle::PlayerCollisionCounter>()->OnPlayerCollisionEvent.Add(&wall, [&](int) { ++hits; });
    // Each vector points from the bus to where the lorry starts: ahead, behind, and to the side a
    // little towards the front.
    for (const Vector3 from : {Vector3{0, 0, 1}, Vector3{0, 0, -1}, Vector3{1, 0, 0.2f}}) {
        // Read anew for each run, since the last one may have pushed the bus away.
        const Vector3 now = drive->GetObject().GetPosition();
        // For the run from the side this is 9 metres across and 3.2 ahead (0.2 * 16). The velocity
        // of (-12, 0, -2.4) covers the 9 metres in 0.75 seconds, and the lorry faces the way it
        // moves.
        body.Teleport({now.x + from.x * 9, bus.y, now.z + from.z * 16}, Quaternion::LookRotation(-from));
        body.SetVelocity(from * -12);
        const int before = touches;
        World::StepFor(6);
        EXPECT_GT(touches, before) << "the lorry missed";
    }
    EXPECT_EQ(crashes, 0);
    EXPECT_EQ(hits, 0);
    EXPECT_FALSE(reputation->HasAnyPenalty());
    EXPECT_TRUE(banners.empty());
}

// It is faster, and comes over from the next lane before he is past.
TEST_F(ScoreTest, NobodyIsBlamedForWhoCutsInBeforeHim) {
    // 11 km/h is about 3.1 m/s, a little slower than the 3.5 m/s at which the lorry goes forward.
    wantedSpeed = 11;
    World::StepFor(8);
    SceneObject& lorry = SceneObject::Create("Lorry");
    lorry.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    lorry.AddComponent<BoxCollider>().SetBox({0, 1.5f, 0}, {2.4f, 2.4f, 7});
    Body& body = lorry.AddComponent<Body>();
    body.mass = 12'000;
    body.Teleport(drive->GetObject().GetPosition() + Vector3{3.6f, 0, 5}, Quaternion::Identity());
    int crashes = 0, touches = 0;
    BusEvents::OnAccident.Add(&lorry, [&] { ++crashes; });
    drive->GetComponent<vehicle::VehicleCollisionHandler>()->OnCollisionEnterHandler.Add(
        [&](const Contact& contact) { touches += contact.otherObject == Ref(&lorry); });
    // The condition also steers: it sets the velocity again at each step, so that nothing slows
    // the lorry before it touches. At 1.5 m/s sideways it crosses the 3.6 metres between the
    // centres in 2.4 seconds, well within the five.
    World::StepFor(5, [&] {
        body.SetVelocity({-1.5f, 0, 3.5f});
        return touches > 0;
    });
    // Blame might come only some time after the contact, so one more second passes before the
    // counts are read.
    World::StepFor(1);
    EXPECT_GT(touches, 0);
    EXPECT_EQ(crashes, 0);
    EXPECT_TRUE(banners.empty());
}

TEST_F(ScoreTest, APolicemanProtestsOnceWhenTheBusDrivesThroughTheLaneThatHeHasClosed) {
    SceneObject& check = Instantiate(*Resources::LoadTemplate("Road Events/PoliceCheck/Car"));
    const Vector3 gate = check.FindChild("Gate2")->GetPosition();
    // Takes the gate's own offset away from the bus's x, so that the bus meets the gate by driving
    // straight on. The offset is read before the move.
    check.SetPosition(drive->GetObject().GetPosition() + Vector3{-gate.x, 0, 90});
    // A vector and not a set, so that a protest made twice would fail the comparison.
    std::vector<std::string> words;
    people::PassengerVoiceSystem::OnDialogueTriggered.Add(
        &check, [&](const std::string& text, float /*seconds*/) { words.push_back(text); });
    wantedSpeed = 30;
    // Sixteen seconds at 30 km/h are at most 133 metres, enough to pass the check that stands 90
    // metres ahead.
    World::StepFor(16);
    EXPECT_GT(drive->GetObject().GetPosition().z, check.GetPosition().z) << "it never came there";
    EXPECT_EQ(words, std::vector<std::string>{"Halt! This lane is closed. Use the other one!"});
}

// The lever comes back after the first half of a hairpin; a driver who holds it there still indicates.
TEST_F(ScoreTest, AnIndicatorThatIsSetAgainInALongBendBlinksOn) {
    const VehicleLights& lights = *drive->GetComponent<VehicleLights>();
    wantedSpeed = 20;
    World::StepFor(10);
    int times = 0; // that he sets it
    drive->input.OnModify.Add([&] {
        drive->input.values.steering = 0.6f;
        // Sets the lever only while the light is off, so each count in times is a moment at which
        // the light had gone out or had not yet come on.
        drive->input.values.rightBlinker = !lights.BlinksRight();
        times += drive->input.values.rightBlinker;
    });
    int frames = 0;
    int dark = 0;
    // The condition is used as a counter for each step; returning false lets the whole 15 seconds
    // run.
    World::StepFor(15, [&] {
        ++frames;
        dark += lights.BlinksRight() ? 0 : 1;
        return false;
    });
    // More than one means that the lever did come back during the bend. Without that the share of
    // dark frames would prove nothing.
    EXPECT_GT(times, 1);
    // Of 900 frames, say, fewer than 90 may be dark.
    EXPECT_LT(dark, frames / 10);
}

// Keeps the left indicator on while the wheel goes left, right and left for 1.2 seconds each. The
// short swing to the right must pass as a correction, but three seconds to the right with the same
// indicator must not.
TEST_F(ScoreTest, WhoCorrectsATurnHasIndicatedRightAllTheSame) {
    const VehicleLights& lights = *drive->GetComponent<VehicleLights>();
    wantedSpeed = 20;
    World::StepFor(10);
    float steering = 0.0f;
    drive->input.OnModify.Add([&] {
        drive->input.values.steering = steering;
        drive->input.values.leftBlinker = !lights.BlinksLeft();
    });
    // Only what is said about the steering matters, not what was shown on the way up to speed.
    banners.clear();
    for (const float way : {-0.6f, 0.6f, -0.6f}) {
        steering = way;
        World::StepFor(1.2);
    }
    EXPECT_FALSE(banners.contains("That was the wrong indicator"));
    steering = 0.6f;
    World::StepFor(3);
    EXPECT_TRUE(banners.contains("That was the wrong indicator"));
}

TEST_F(ScoreTest, PassengersFeelAtOnceHowTheBusIsDriven) {
    PassengerComfortSystem& comfort = SceneObject::Create("Comfort").AddComponent<PassengerComfortSystem>();
    float shown = 0.0f;
    comfort.OnComfortChanged.Add([&](float points) { shown = points; });
    for (int i = 0; i < 12; ++i) {
        BusEvents::OnSuddenBrake.Raise();
    }
    // The points start at 100, and the 40 that are lost over eight counted events make five for
    // each. The other four brakings change nothing.
    EXPECT_EQ(shown, 60.0f) << "eight of them count";
    EXPECT_EQ(comfort.GetLedger().GetTallies().front().occurrenceCount, 8);
    EXPECT_EQ(comfort.GetLedger().GetRatingLabel(), "Great");
    for (int i = 0; i < 12; ++i) {
        BusEvents::SignalRuleBraked.Raise();
        BusEvents::OnOverspeed.Raise();
    }
    EXPECT_EQ(shown, 0.0f);
    EXPECT_EQ(comfort.GetLedger().GetRatingLabel(), "Very Poor");
    comfort.ResetTrip();
    // This variable is written by the listener alone, so ResetTrip has to report the new points
    // and not merely store them.
    EXPECT_EQ(shown, 100.0f);
}

TEST_F(ScoreTest, TheReportPraisesAndBlamesInShares) {
    ComfortEventSO& smooth = CreateAsset<ComfortEventSO>("Smooth");
    smooth.scoreImpact = 10;
    smooth.passengerQuotes = {"So smooth"};
    ComfortEventSO& crash = CreateAsset<ComfortEventSO>("Crash");
    crash.scoreImpact = -50;
    TripScoreLedger ledger;
    // Returns how many cards there are and how many of them praise. The crash has no quotes, so
    // the quote "So smooth" marks a card as praise.
    const auto count = [&](int cards, FeedbackCompositionMode mode) { // those that praise
        const EndOfTripReport report = BuildReport(ledger, cards, FeedbackRatingMode::PerEventImpact, mode);
        return std::pair<int, int>(std::ssize(report.feedbacks),
                                   std::ranges::count(report.feedbacks, "So smooth", &ComfortCard::quote));
    };
    using enum FeedbackCompositionMode;
    EXPECT_EQ(count(5, StarTable), std::pair(0, 0)) << "nobody noticed anything";
    ledger.Record(&smooth);
    // A single event fills all five cards: the number asked for is reached by using it again.
    EXPECT_EQ(count(5, StarTable), std::pair(5, 5));
    EXPECT_EQ(count(5, ShowAllTriggered), std::pair(5, 5));
    ledger.Record(&crash);
    // 2.5 of 5 stars is half, and half of five cards is 2.5, of which two whole cards praise.
    EXPECT_EQ(count(5, RatingSplit), std::pair(5, 2)) << "2.5 stars";
    EXPECT_EQ(count(4, StarTable), std::pair(4, 3));

    ledger.Reset(80);
    ledger.Record(&smooth);
    // 80 + 10 - 50 = 40 points, and 40 of 100 are 2 of 5 stars.
    ledger.Record(&crash); // 40 points
    // The two numbers are the stars of the first and the second card. With DistributedAverage the
    // cards differ, yet their mean (4 + 0) / 2 is the final rating of 2.
    const std::pair<FeedbackRatingMode, std::pair<float, float>> cases[] = {
        {FeedbackRatingMode::PerEventImpact, {5, 0}},
        {FeedbackRatingMode::SameAsFinalRating, {2, 2}},
        {FeedbackRatingMode::DistributedAverage, {4, 0}}};
    for (const auto& [mode, stars] : cases) {
        const EndOfTripReport report = BuildReport(ledger, 2, mode, ShowAllTriggered);
        EXPECT_EQ(report.finalScore, 40);
        EXPECT_NEAR(report.feedbacks[0].displayRating, stars.first, 0.001f) << ToText(mode);
        EXPECT_NEAR(report.feedbacks[1].displayRating, stars.second, 0.001f) << ToText(mode);
    }
    DestroyAsset(smooth);
    DestroyAsset(crash);
}

// The limit of the road counts; off the roads that of the area, and after a stop that around it.
TEST_F(ScoreTest, TheSpeedLimitFollowsRoadAndArea) {
    SpeedLimitController& limits = SceneObject::Create("Limits").AddComponent<SpeedLimitController>();
    struct Case {
        ZELAreaType area;
        int roadLimit;
        int limit;
    };
    // The rows run on one controller, so their order matters: None comes after BusStand and brings
    // back the 80 of the highway before it. In the fifth row the road's 60 beats the highway's 80,
    // and the 0 in the sixth withdraws it, leaving the 40 of the area.
    const Case cases[] = {{ZELAreaType::CityLarge, 0, 50}, {ZELAreaType::Highway, 0, 80},
                          {ZELAreaType::BusStand, 0, 20},  {ZELAreaType::None, 0, 80},
                          {ZELAreaType::Highway, 60, 60},  {ZELAreaType::CityHill, 0, 40}};
    for (const Case& each : cases) {
        BusEvents::OnAreaChanged.Raise(each.area);
        limits.SetRoadLimit(each.roadLimit);
        EXPECT_EQ(limits.GetLimit(), each.limit) << ToText(each.area);
    }
}

} // namespace
} // namespace gameflow
