// The player's bus at the stands of a town: it drives into the box, people get in, ride along and get out.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/navigation/WalkArea.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/buses/FacilityBayService.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/facilities/stops/BusStandController.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/foundation/Layers.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/people/places/SitPoint.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"
#include "game/vehicle/passengers/PassengerModuleWrapper.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/ui/Player.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;
using vehicle::BusState;

namespace facilities {
namespace {

// Stands in for whoever listens to the fuel events. It is a component because the events are
// subscribed to with an object and one of its methods, and two of them tell an early listener from
// a late one.
struct FuelWatcher : Component {
    COMPONENT(FuelWatcher, Component)

public:
    void CountWarning() { ++warnings; }
    void CountEmpty() { ++empty; }
    int warnings = 0;
    int empty = 0;
};

COMPONENT_CODE(FuelWatcher)

class StandTest : public testing::Test {
protected:
    // Builds a whole town for each test. The tiles have to be there before the stands are looked
    // for, and the box needs the bus's controller, so it is initialized last. The fixed seed makes
    // random choices come out alike in each run.
    StandTest() {
        Random::Shared().Seed(5);
        Instantiate(world::TileTemplates::Prepare("town"));
        stands = Scenes::FindAll<BusStandMapItem>();
        box = &SceneObject::Create("Stop Point").AddComponent<StopPoint>();
        controller = &SceneObject::Create("Bus Stands").AddComponent<BusStandController>();
        // The handlers only note what was reported. The tests read these notes after stepping the
        // world.
        controller->OnBusParkedOrExitStop.Add(controller.Get(), [this](bool parked) { isParked = parked; });
        controller->OnAllPassengersBoarded.Add(controller.Get(), [this] { ++boarded; });
        controller->OnPassengersDroppedAtLastStop.Add(controller.Get(), [this] { ++dropped; });
        bus = vehicle::MakePlayerBus(world::AddBus(SceneObject::Create("Street"), "Bus")).busController;
        drive = bus->GetComponent<VehicleController>();
        drive->input.isAutomatic = true;
        // The pedals are worked out anew each time the input is modified, so a test steers the bus
        // merely by setting isDriving.
        drive->input.OnModify.Add([this] { Drive(); });
        button = bus->GetComponentInChildren<vehicle::PassengerModuleWrapper>();
        box->Initialize(drive);
    }
    ~StandTest() override { World::Clear(); }

    // Straight on, and to a halt in the middle of the box.
    void Drive() {
        // The wanted speed falls with the distance left along the bus's nose: 20 m give the full 4
        // m/s, 5 m give 3, and at or past the middle it is 0. Up to 0.2 m/s above it neither pedal
        // is pressed, which keeps them from alternating. Without isDriving the wanted speed is 0,
        // so a rolling bus is braked.
        const Vector3 way = box->GetObject().GetPosition() - bus->GetObject().GetPosition();
        const float wanted = isDriving ? std::clamp(Dot(way, bus->GetObject().GetForward()) * 0.6f, 0.0f, 4.0f) : 0.0f;
        drive->input.values.throttle = isDriving && drive->GetSpeed() < wanted ? 0.5f : 0.0f;
        drive->input.values.brake = drive->GetSpeed() > wanted + 0.2f ? 0.6f : 0.0f;
    }

    // Makes a stand the current one and brings the one shared box to it. With isFirst people get
    // in there, without it those on board get out. It may be called again for the same stand, and
    // several tests rely on that.
    void Open(BusStandMapItem& stand, int passengers, bool isFirst) {
        controller->AddBusStand(&stand);
        stand.Initialize(passengers, isFirst);
        stand.InitializeStopMarker(box);
    }

    // Puts the bus on the box's axis, facing as the box does, and gives it a second to settle.
    // With 0 it stands in the box.
    void PlaceBusBehindBox(float metres) {
        const SceneObject& place = box->GetObject();
        const Vector3 position = place.GetPosition() - place.GetForward() * metres;
        bus->GetComponent<Body>()->Teleport(position, place.GetRotation());
        World::StepFor(1);
    }

    // The engine gets two seconds to start before a pedal is used. A failed ASSERT in here leaves
    // only this helper, and the test itself goes on.
    void DriveIntoBox() {
        drive->engine.Start();
        World::StepFor(2);
        isDriving = true;
        ASSERT_TRUE(World::StepFor(30, [this] { return bus->CanOpenDoor(); })) << bus->GetObject().GetPosition().z;
        isDriving = false;
    }

    // Waits for the controller's report, not just for the door, since the tests go on to check
    // what follows from it.
    void OpenDoor() {
        button->OnDoorBtnClicked();
        ASSERT_TRUE(World::StepFor(3, [this] { return isParked; }));
        EXPECT_TRUE(bus->IsDoorOpen());
    }

    std::vector<Ref<BusStandMapItem>> stands;
    Ref<StopPoint> box;
    Ref<BusStandController> controller;
    Ref<vehicle::BusController> bus;
    Ref<VehicleController> drive;
    Ref<vehicle::PassengerModuleWrapper> button;
    bool isDriving = false;
    // The last value that the controller reported, so it stays true until a report of the
    // contrary.
    bool isParked = false;
    // These count how often the event came, not how many people: six who get in make it 1.
    int boarded = 0;
    int dropped = 0;
};

TEST_F(StandTest, PeopleWalkRoundBenchesAndGetToEachSeat) {
    const std::vector<Ref<people::SitPoint>> seats = Scenes::FindAll<people::SitPoint>();
    ASSERT_FALSE(seats.empty());
    for (const Ref<people::SitPoint>& seat : seats) {
        const SceneObject& place = seat->GetObject();
        // The spot where one sits down has to lie on the walkable ground, within 5 cm, or nobody
        // could reach it.
        EXPECT_LT(Distance(*WalkArea::FindNearest(seat->GetTargetPosition(), 1), seat->GetTargetPosition()), 0.05f);
        std::vector<Vector3> way;
        Vector3 corner = place.TransformPoint({0, 0, 1});
        // From 1 m on one side of the seat to 0.8 m on the other, so that the straight line would
        // lead through the bench.
        ASSERT_TRUE(WalkArea::FindWay(corner, place.TransformPoint({0, 0, -0.8f}), way));
        for (const Vector3 next : way) {
            // Looks at points along each leg of the way, a twentieth of it apart, in the seat's
            // own space. The limits are half sizes: a block of 0.9 by 0.5 m is forbidden,
            // whichever way the bench is turned.
            for (float share = 0.0f; share <= 1.0f; share += 0.05f) {
                const Vector3 step = place.InverseTransformPoint(Lerp(corner, next, share));
                EXPECT_FALSE(std::fabs(step.x) < 0.45f && std::fabs(step.z) < 0.25f) << "he walks through the bench";
            }
            corner = next;
        }
    }
}

TEST_F(StandTest, PeopleGetInAtTheFirstStandAndOutAtTheLastOne) {
    ASSERT_GE(stands.size(), 2U);
    constexpr int count = 6;
    Open(*stands[0], count, true);
    // A stand that is added twice must not report twice: boarded is still 1 at the end.
    controller->AddBusStand(stands[0]); // again
    PlaceBusBehindBox(20);
    ASSERT_EQ(stands[0]->SpawnPassengers(bus->busPassengerBridge), count);
    // From 20 m away the door stays shut; it can be opened once the bus has halted in the box.
    EXPECT_FALSE(bus->CanOpenDoor());
    DriveIntoBox();
    OpenDoor();
    // The driver can't shut the door on those who are still getting in.
    EXPECT_FALSE(bus->CanCloseDoor());
    ASSERT_TRUE(World::StepFor(120, [this] { return boarded > 0; })) << bus->GetCurrentPassengerCount();
    EXPECT_EQ(bus->GetCurrentPassengerCount(), count);

    // Leaving is reported when the door closes, not when the box moves: isParked stays true until
    // the button has been pressed again.
    Open(*stands[1], count, false); // takes the box away while the door is still open
    World::StepFor(0.5);
    EXPECT_TRUE(isParked);
    ASSERT_TRUE(bus->CanCloseDoor());
    button->OnDoorBtnClicked();
    World::StepFor(2);
    EXPECT_FALSE(isParked);
    EXPECT_FALSE(bus->IsDoorOpen());

    PlaceBusBehindBox(0);
    isDriving = true; // a pedal ends the hold
    ASSERT_TRUE(World::StepFor(5, [this] { return bus->CanOpenDoor(); }));
    OpenDoor();
    // The last stop reports as soon as the bus is parked with its door open, before those on board
    // have got out. That is why the passenger count is awaited separately, and the report must not
    // come a second time.
    EXPECT_EQ(dropped, 1);
    ASSERT_TRUE(World::StepFor(120, [this] { return bus->GetCurrentPassengerCount() == 0; }));
    EXPECT_EQ(boarded, 1);
    EXPECT_EQ(dropped, 1);
}

// He was led there first, and halts elsewhere: else his ride would end there.
TEST_F(StandTest, AStopThatHasLostTheBoxHearsNothingOfTheBus) {
    Open(*stands[0], 0, false);
    PlaceBusBehindBox(0);
    // Both stands are last stops without passengers, so either would report a drop if it heard of
    // the bus. The box goes from the first to the second, back and to the second again, which
    // would leave a forgotten listener behind at the first one.
    Open(*stands[1], 0, false); // while the bus still stands at the first one
    World::StepFor(0.5);
    Open(*stands[0], 0, false); // before it has come to the second one
    Open(*stands[1], 0, false);
    PlaceBusBehindBox(0);
    isDriving = true;
    ASSERT_TRUE(World::StepFor(5, [this] { return bus->CanOpenDoor(); }));
    OpenDoor();
    // It would be 2 if the first stand still listened.
    EXPECT_EQ(dropped, 1);
}

TEST_F(StandTest, ADriverWhoSkipsTheBoardingHasAllOnBoardAndNobodyLeftToWait) {
    Open(*stands[0], 8, true);
    PlaceBusBehindBox(0);
    stands[0]->SpawnPassengers(bus->busPassengerBridge);
    World::StepFor(1);
    OpenDoor();
    // Pressed a second after the people were spawned. All eight must count as passengers a second
    // later, without the long wait that walking in needs, and boarding is reported just once.
    button->OnSkipButtonClicked();
    World::StepFor(1);
    EXPECT_EQ(boarded, 1);
    EXPECT_EQ(bus->GetCurrentPassengerCount(), 8);
    EXPECT_TRUE(
        stands[0]->_departurePoint->GetComponent<people::PassengerSpawnSystem>()->GetSpawnedPassengers().empty());
}

TEST_F(StandTest, TheBoxGoesIntoABayThatIsFree) {
    DeparturePoint& departure = *stands[0]->_departurePoint;
    const std::vector<PlayerStopPointData> bays = departure._stopPointTransform;
    ASSERT_EQ(bays.size(), 2U);
    // With two bays the free one is 1 - taken, so the box has to go to bay 1, then 0, then 1.
    for (const std::size_t taken : {0U, 1U, 0U}) {
        const Ref<SceneObject> bay = bays[taken].playerStopPoint;
        EXPECT_TRUE(FacilityBayService::TryReserve(bay));
        // A bay can be reserved once: a second try fails until it is released.
        EXPECT_FALSE(FacilityBayService::TryReserve(bay));
        Open(*stands[0], 1, true);
        EXPECT_EQ(&departure.GetBay(), bays[1 - taken].playerStopPoint.Get());
        EXPECT_LT(Distance(box->GetObject().GetPosition(), departure.GetBay().GetPosition()), 0.01f);
        // The box has to leave its bay before the next round, which reserves that very one: the
        // box stands in bay 1 at first, and then bay 1 is taken.
        departure.DeInitializeMarker();
        FacilityBayService::Release(bay);
    }
}

TEST_F(StandTest, TheBoxStaysInItsBayWhileTheBusDrivesUpToIt) {
    Open(*stands[0], 0, false);
    const Vector3 bay = box->GetObject().GetPosition();
    for (int i = 0; i < 10; ++i) {
        Open(*stands[0], 0, false); // as whenever tiles come or go
        // Exactly the same place, not just a near one: a box that changed bays would lead the
        // driver astray on his way there.
        EXPECT_EQ(box->GetObject().GetPosition(), bay);
    }
}

TEST_F(StandTest, ABusThatStandsInABayKeepsIt) {
    // The other tests do without this: here the bus has to be known as the player's, so that its
    // place can count when a bay is chosen.
    Resources::Load<foundation::RuntimePlayerData>("Ride/Player")->SetPlayer(&bus->GetObject());
    DeparturePoint& departure = *stands[0]->_departurePoint;
    // Changes and repeats are mixed, so that neither a fixed bay nor one that alternates would
    // pass.
    for (const std::size_t taken : {0U, 1U, 0U, 0U, 1U, 1U}) {
        const SceneObject& bay = *departure._stopPointTransform[taken].playerStopPoint;
        // No step follows before the stand is opened, so the choice has to rest on where the bus
        // is and not on what physics reports later.
        bus->GetComponent<Body>()->Teleport(bay.GetPosition() + Vector3::Up(), bay.GetRotation());
        Open(*stands[0], 1, true);
        EXPECT_EQ(&departure.GetBay(), &bay);
        departure.DeInitializeMarker();
    }
}

TEST_F(StandTest, WhoHaltsBesideTheBoxHearsWhichWayItIs) {
    box->GetObject().AddComponent<StopPointHighlight>();
    Open(*stands[0], 4, true);
    constexpr float rolling = 2.0f; // m/s
    // Lets the bus roll along the box's axis and brakes it, for the hint comes after a halt and
    // not for a bus that was merely put there. The place is in the box's space, with z ahead and x
    // to the right, and turn is in degrees.
    const auto halt = [&](Vector3 place, float turn = 0.0f) {
        Body& body = *bus->GetComponent<Body>();
        body.Teleport(box->GetObject().TransformPoint(place),
                      box->GetObject().GetRotation() * Quaternion::Euler(0, turn, 0));
        body.SetVelocity(box->GetObject().GetForward() * rolling);
        World::StepFor(4);
    };
    // The same distance as in the next case, but the bus hasn't rolled, so nothing is said yet.
    PlaceBusBehindBox(14); // as where a ride begins
    World::StepFor(3);
    EXPECT_FALSE(player::Sees("yellow box"));
    halt({0, 0, -14});
    EXPECT_TRUE(player::Sees("14 m farther, into the yellow box"));
    SceneObject& post = SceneObject::Create("Post");
    post.SetLayer(static_cast<int>(foundation::Layer::Environment));
    post.AddComponent<BoxCollider>().SetBox({0, 2, 0}, {0.4f, 4, 0.4f});
    const float nose = bus->GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    // With the middle of the bus 14 m behind the box, the post's middle is 1.5 m ahead of its nose
    // and 1 m to the right, still within the width of the bus.
    post.SetPosition(box->GetObject().TransformPoint({1, 0, nose - 12.5f}));
    halt({0, 0, -14});
    EXPECT_TRUE(player::Sees("Something is in the way: back up"));
    post.SetLayer(static_cast<int>(foundation::Layer::Obstacle)); // a table, which one can't see from here
    halt({0, 0, -14});
    EXPECT_TRUE(player::Sees("14 m farther, into the yellow box"));
    // What the driver can't see isn't announced beforehand. He is told once the bus has pushed
    // against it.
    drive->engine.Start();
    isDriving = true;
    World::StepFor(4);
    isDriving = false;
    World::StepFor(1);
    EXPECT_TRUE(player::Sees("Something is in the way: back up"));
    // Once the post is gone and the bus moves on, the hint has to vanish by itself.
    post.SetPosition(box->GetObject().TransformPoint({20, 0, 0}));
    isDriving = true;
    World::StepFor(3);
    EXPECT_FALSE(player::Sees("Something is in the way")) << "he has got past it";
    isDriving = false;
    post.SetLayer(static_cast<int>(foundation::Layer::Environment));
    // The bus is 3 m left of the box's axis and the post 1.5 m before its nose, so he has to go
    // back first and then steer right, to where the box is.
    post.SetPosition(box->GetObject().TransformPoint({-2.5f, 0, nose - 28.5f}));
    halt({-3, 0, -30});
    EXPECT_TRUE(player::Sees("then steer right")) << "the platform begins there";
    halt({3.5f, 0, 0});
    // The text ends after the first digit, so the exact number of metres is left open.
    EXPECT_TRUE(player::Sees("The box is on your left: back up 1"));
    // Turned by 60 degrees he is told to steer against the turn: left for a positive angle, right
    // for a negative one.
    for (const float turn : {60.0f, -60.0f}) {
        halt({0, 0, -12}, turn);
        EXPECT_TRUE(player::Sees("You stand across: back up 11 m"));
        EXPECT_TRUE(player::Sees(turn > 0 ? "then steer left" : "then steer right"));
    }
    halt({0, 0, 9});
    EXPECT_TRUE(player::Sees("Too far: back up 9 m"));
    World::StepFor(30);
    EXPECT_TRUE(player::Sees("Too far: back up 9 m")) << "he stands there, and nobody says a word";
}

TEST_F(StandTest, WhoWasPutBeforeTheBoxIsntHeldThereByWhatHePushedAgainstElsewhere) {
    box->GetObject().AddComponent<StopPointHighlight>();
    Open(*stands[0], 4, true);
    SceneObject& post = SceneObject::Create("Table");
    post.SetLayer(static_cast<int>(foundation::Layer::Obstacle));
    post.AddComponent<BoxCollider>().SetBox({0, 2, 0}, {0.4f, 4, 0.4f});
    const float nose = bus->GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    // The bus starts 29 m behind the box, which puts the table 2.5 m ahead of its nose. On this
    // layer it is noticed by pushing against it.
    post.SetPosition(box->GetObject().TransformPoint({1, 0, nose - 26.5f}));
    drive->engine.Start();
    PlaceBusBehindBox(29);
    isDriving = true;
    World::StepFor(6);
    ASSERT_TRUE(player::Sees("Something is in the way"));
    isDriving = false;
    // Now the table is far behind the bus, so what was learnt there has to be forgotten.
    PlaceBusBehindBox(15);
    World::StepFor(2);
    EXPECT_TRUE(player::Sees("15 m farther, into the yellow box"));
    isDriving = true;
    // A bus that sets out hardly moves although the throttle is down, much as one that pushes
    // against something. StepFor returns true as soon as the hint shows, so false means that it
    // didn't within two seconds.
    EXPECT_FALSE(World::StepFor(2, [] { return player::Sees("Something is in the way"); })) << "he only starts";
}

TEST_F(StandTest, TheBoxSaysHowWellTheBusStands) {
    struct Case {
        const char* what;
        Vector3 place; // in the box
        float turn;
        float accuracy;
    };
    Open(*stands[0], 1, true);
    const SceneObject& frame = box->GetObject();
    // Direction doesn't matter as long as the bus lies along the box: 180 degrees give 1 like 0
    // does. Touching the side line costs more than sticking out at the back, 0.6 against 0.8, and
    // wholly outside it is 0.
    for (const Case& each :
         {Case{"in the middle", {}, 0, 1.0f}, Case{"the other way round", {}, 180, 1.0f}, Case{"across", {}, 90, 0.6f},
          Case{"half out at the back", {0, 0, -6.4f}, 0, 0.8f}, Case{"on its side line", {1.69f, 0, 0}, 0, 0.6f},
          Case{"partly beside it", {2.4f, 0, 0}, 0, 0.6f}, Case{"in the next lane", {3.5f, 0, 0}, 0, 0.0f},
          Case{"behind it", {0, 0, -8}, 0, 0.0f}, Case{"far away", {0, 0, -40}, 0, 0.0f}}) {
        bus->GetComponent<Body>()->Teleport(frame.TransformPoint(each.place),
                                            frame.GetRotation() * Quaternion::Euler(0, each.turn, 0));
        // One step is enough for the box to judge the bus anew.
        World::Step();
        EXPECT_NEAR(box->GetLastParkingAccuracy(), each.accuracy, 0.03f) << each.what;
    }
    // The last case left the bus 40 m away, so it must not count as being at the stop.
    EXPECT_FALSE(bus->HasState(BusState::AtStopPoint));
}

TEST_F(StandTest, TheDriverIsWarnedOnceEachTimeThatLittleFuelIsLeft) {
    FuelChecker& fuel = *bus->GetComponent<FuelChecker>();
    FuelTank& tank = *bus->GetComponent<FuelTank>();
    FuelWatcher& first = SceneObject::Create("First").AddComponent<FuelWatcher>();
    FuelWatcher& late = SceneObject::Create("Late").AddComponent<FuelWatcher>();
    fuel.WhenLow(&first, &FuelWatcher::CountWarning);
    World::StepFor(0.2);
    struct Step {
        const char* what;
        float litres;
        int warnings;
    };
    // The amounts are added, and negative ones drain the tank. From a full one they leave 0.5, 0.2
    // and 0.25 of it; then it is filled to the brim, and 0.1 is left. The warning comes on falling
    // to 0.2, not again at 0.25, and once more after the refill.
    for (const Step& each : {Step{"enough", -0.5f * tank.capacity, 0}, Step{"little", -0.3f * tank.capacity, 1},
                             Step{"still little", 0.05f * tank.capacity, 1}, Step{"filled up", 9999.0f, 1},
                             Step{"little again", -0.9f * tank.capacity, 2}}) {
        fuel.AddFuel(each.litres);
        World::StepFor(0.2);
        EXPECT_EQ(first.warnings, each.warnings) << each.what;
        // 9999 litres must not overfill the tank, or the last step would not bring it down to
        // little again.
        EXPECT_LE(tank.amount, tank.capacity) << each.what;
    }
    // Whoever subscribes while fuel is already low is warned at once, without a step of the world.
    fuel.WhenLow(&late, &FuelWatcher::CountWarning);
    EXPECT_EQ(late.warnings, 1);

    fuel.OnEmptyTank.Add(&late, &FuelWatcher::CountEmpty);
    drive->engine.Start();
    World::StepFor(2);
    // Emptied while the engine runs, so that both can be seen: the report comes once and the
    // engine stops.
    fuel.SetFuelAmount(0);
    World::StepFor(1);
    EXPECT_EQ(late.empty, 1);
    EXPECT_FALSE(drive->engine.IsRunning());
}

} // namespace
} // namespace facilities
