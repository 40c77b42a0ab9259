// People at a shelter beside the highway: each asks for a ticket, and nobody keeps the bus.

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/vehicle/VehicleController.h"
#include "game/facilities/StopEvents.h"
#include "game/facilities/events/RoadEventWarning.h"
#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/facilities/intermediate/IntermediateTicketScreen.h"
#include "game/facilities/stops/MapMark.h"
#include "game/foundation/events/EventID.h"
#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/passengers/PassengerModuleWrapper.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/ui/Player.h"

using namespace player;
using foundation::EventBus;
using Passengers = foundation::EventID::IntermediatePaasenger;

namespace facilities {
namespace {

// As the ride does it.
struct Conductor : Component {
    COMPONENT(Conductor, Component)

public:
    void WhenCreated() {
        EventBus::Subscribe(Passengers::ON_PASSENGER_REACH_BUS_DOOR, this, &Conductor::HandleDoor);
        EventBus::Subscribe(Passengers::On_ALL_PASSENGERS_RESLOVED, this, &Conductor::HandleResolved);
        EventBus::Subscribe(Passengers::On_SKIP_ALL_PASSENGERS, this, &Conductor::HandleSkip);
        EventBus::Subscribe(foundation::EventID::ExtraIncome::OnExtraIncomeEarned, this, &Conductor::HandleIncome);
    }
    void HandleDoor(const PassengerDoorReach& reach) { screen->Open(reach.passengerAgent, reach.totalPassengers); }
    void HandleResolved() { screen->Close(); }
    void HandleSkip() { stop->SkipAll(); }
    void HandleIncome(const ExtraIncome& earned) { income += static_cast<int>(earned.extraIncomeAmount); }

    Ref<IntermediateTicketScreen> screen;
    Ref<IntermediatePoint> stop;
    int income = 0;
};

COMPONENT_CODE(Conductor)

class RoadsideStopTest : public testing::Test {
protected:
    static constexpr int count = 4;
    static constexpr int fare = 40;

    RoadsideStopTest() {
        Random::Shared().Seed(5);
        Scenes::Register({.buildIndex = 906, .name = "tickets", .build = [](Scene& scene) {
                              IntermediateTicketScreen::Add(scene);
                          }});
        Scenes::Load("tickets");
        World::Step();
        Instantiate(world::TileTemplates::Prepare("highway"));
        point = Scenes::FindFirst<IntermediatePassengerPoint>();
        bus = vehicle::MakePlayerBus(world::AddBus(SceneObject::Create("Road"), "Bus")).busController;
        World::StepFor(0.2);
        conductor = &SceneObject::Create("Conductor").AddComponent<Conductor>();
        conductor->screen = Scenes::FindFirst<IntermediateTicketScreen>();
        conductor->stop = point->intermediatePoint;
        conductor->screen->Initialize(fare, 0, 42);
        point->Initialize(bus->GetObject(), count);
        const SceneObject& bay = point->intermediatePoint->GetBay();
        bus->GetComponent<Body>()->Teleport(bay.GetPosition(), bay.GetRotation());
        World::StepFor(1);
        EXPECT_TRUE(bus->CanOpenDoor());
        bus->GetComponentInChildren<vehicle::PassengerModuleWrapper>()->OnDoorBtnClicked();
    }
    ~RoadsideStopTest() override { World::Clear(); }

    bool AwaitPassenger() {
        return World::StepFor(
            60, [this] { return conductor->screen->IsOpen() && conductor->screen->_usualFare->IsInteractable(); });
    }

    Ref<IntermediatePassengerPoint> point;
    Ref<vehicle::BusController> bus;
    Ref<Conductor> conductor;
};

// He is to halt on the left first.
TEST(RoadEventWarning, TellsOfAClosedLaneOnceTheDriverHasPassedTheShelterBeforeIt) {
    constexpr const char* warning = "Breakdown ahead: take the right lane";
    constexpr float shelter = 60, breakdown = 160; // metres along the road
    const Ref<vehicle::BusController> bus =
        vehicle::MakePlayerBus(world::AddBus(SceneObject::Create("Road"), "Bus")).busController;
    Body& body = *bus->GetComponent<Body>();
    body.usesGravity = false;
    SceneObject& people = SceneObject::Create("Shelter");
    people.SetPosition({0, 0, shelter});
    SceneObject& mark = MapMark::Add(people, MapMarkKind::People);
    SceneObject& event = SceneObject::Create("Breakdown");
    event.SetPosition({0, 0, breakdown});
    RoadEventWarning::Attach(event, RoadEventType::Breakdown);
    float place = 0;
    const auto driveTo = [&](float end) {
        World::StepFor(20, [&] {
            place += 10.0f * static_cast<float>(Time::GetDelta());
            body.Teleport({0, 0, place}, {});
            body.SetVelocity({0, 0, 10});
            return place >= end;
        });
        return Sees(warning);
    };
    EXPECT_FALSE(driveTo(shelter - 5));
    EXPECT_FALSE(driveTo(shelter + 5)) << "he still halts there";
    mark.Destroy(); // he has been there
    EXPECT_TRUE(driveTo(shelter + 10));
    World::Clear();
}

// Where others come towards him in the next lane he can't take it yet.
TEST(RoadEventWarning, TellsOfAClosedLaneOnceThereIsAnotherOne) {
    constexpr float narrow = 60; // metres along the road
    auto& path = engine::CreateAsset<traffic::LocalPathAsset>("road");
    for (int i = 0; i < 40; ++i) {
        const bool comesBack = i % 2 != 0 && i < 20;
        traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
        waypoint.packedLocalId = i;
        waypoint.localPosition = {comesBack ? 3.5f : 0.0f, 0, 6.0f * static_cast<float>(i / 2)};
        waypoint.localEuler = {0, comesBack ? 180.0f : 0.0f, 0};
        waypoint.halfWidthLeft = waypoint.halfWidthRight = 1.75f;
    }
    traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Roads"));
    const Ref<vehicle::BusController> bus =
        vehicle::MakePlayerBus(world::AddBus(SceneObject::Create("Road"), "Bus")).busController;
    Body& body = *bus->GetComponent<Body>();
    body.usesGravity = false;
    SceneObject& event = SceneObject::Create("Breakdown");
    event.SetPosition({0, 0, 160});
    RoadEventWarning::Attach(event, RoadEventType::Breakdown);
    for (const float place : {40.0f, 90.0f}) {
        World::StepFor(1, [&] {
            body.Teleport({0, 0, place}, {});
            body.SetVelocity({0, 0, 10});
            return false;
        });
        EXPECT_EQ(Sees("Breakdown ahead: take the right lane"), place > narrow) << place;
    }
    World::Clear();
}

TEST_F(RoadsideStopTest, WhoPaysComesAlongAndWhoIsAskedForTooMuchStays) {
    int refused = 0;
    for (int i = 0; i < count; ++i) {
        ASSERT_TRUE(AwaitPassenger()) << i;
        Wait();
        const bool isHigher = i == 1;
        EXPECT_TRUE(Sees("Only 6 of 100 pay 52")) << "nothing warns him";
        EXPECT_EQ(Sees("1 refused 52: you lost 40"), i > 1) << "nothing says what it has cost him";
        Tap(isHigher ? "52" : "40");
        Tap(isHigher ? "52" : "40"); // counts once
        refused += Sees("next passenger") ? 1 : 0;
        World::StepFor(2.5);
    }
    ASSERT_TRUE(World::StepFor(60, [this] { return !conductor->screen->IsOpen(); }));
    EXPECT_EQ(point->intermediatePoint->CountWaiting(), 0);
    EXPECT_EQ(refused, 1);
    EXPECT_EQ(bus->GetCurrentPassengerCount(), count - 1);
    EXPECT_EQ(conductor->income, (count - 1) * fare);
    EXPECT_TRUE(bus->CanCloseDoor());
}

TEST_F(RoadsideStopTest, WhoHasATicketIsNotLeftBehindByADriverInAHurry) {
    ASSERT_TRUE(AwaitPassenger());
    Wait();
    Tap("40");
    World::StepFor(2.5);
    ASSERT_TRUE(AwaitPassenger());
    EXPECT_EQ(point->intermediatePoint->CountWaiting(), count - 1);
    const int aboard = 1 + (count - 1) / 2;
    conductor->screen->SkipAllPassengers();
    World::StepFor(1);
    EXPECT_EQ(bus->GetCurrentPassengerCount(), aboard);
    EXPECT_EQ(conductor->income, aboard * fare);
}

TEST_F(RoadsideStopTest, ADriverInAHurryTakesHalfOfThem) {
    ASSERT_TRUE(AwaitPassenger());
    Wait();
    World::StepFor(6); // nobody is offered it at once
    Tap("Skip: 2 get in, 2 stay here");
    World::StepFor(1);
    EXPECT_EQ(bus->GetCurrentPassengerCount(), count / 2);
    EXPECT_EQ(point->intermediatePoint->CountWaiting(), 0);
    EXPECT_EQ(conductor->income, count / 2 * fare);
}

TEST_F(RoadsideStopTest, EverybodyPaysTheUsualFareWithOnePress) {
    conductor->screen->OnSoldToAll.Add(&*conductor, [this](int) { conductor->stop->SkipAllPassengersToBus(); });
    ASSERT_TRUE(AwaitPassenger());
    Wait();
    Tap("All 4: 160");
    World::StepFor(1);
    EXPECT_EQ(bus->GetCurrentPassengerCount(), count);
    EXPECT_EQ(conductor->income, count * fare);
    EXPECT_FALSE(conductor->screen->IsOpen());
}

// The driver may look at his road, and drive off without them.
TEST_F(RoadsideStopTest, WhoIsPutOffWaitsUntilTheCardIsTakenUpAgain) {
    const IntermediateTicketScreen& screen = *conductor->screen;
    ASSERT_TRUE(AwaitPassenger());
    Wait();
    Tap("40");
    PressBack(); // before the next one asks
    World::StepFor(80);
    EXPECT_FALSE(Sees("New passengers")) << "the card came back unasked";
    EXPECT_EQ(point->intermediatePoint->CountWaiting(), count - 1);
    EXPECT_EQ(bus->GetCurrentPassengerCount(), 1);
    Tap("Sell tickets");
    Wait();
    Tap("40");
    World::StepFor(20);
    EXPECT_EQ(bus->GetCurrentPassengerCount(), 2);
    PressBack();
    conductor->screen->Close(); // he drives off
    EXPECT_FALSE(Sees("Sell tickets"));
    EXPECT_FALSE(screen.IsFolded());
    EXPECT_EQ(conductor->income, 2 * fare);
}

// Before the next one asks, and before the screen goes, there is time for more taps.
TEST_F(RoadsideStopTest, SkipAnswersOnlyWhoStandsAtTheDoorAndOnce) {
    EventBus::Unsubscribe(Passengers::On_SKIP_ALL_PASSENGERS, &*conductor, &Conductor::HandleSkip);
    IntermediateTicketScreen& screen = *conductor->screen;
    const auto skipThrice = [&screen] {
        for (int i = 0; i < 3; ++i) {
            screen.SkipAllPassengers();
        }
    };
    screen.Open({}, 5);
    screen.OnTicketCardClicked(false);
    EXPECT_FALSE(screen._skipBtn->IsInteractable()) << "Enter would press what is left";
    skipThrice();
    World::StepFor(3);
    screen.Open({}, 4);
    EXPECT_TRUE(screen._skipBtn->IsInteractable());
    skipThrice();
    World::StepFor(3);
    screen.Close();
    EXPECT_EQ(conductor->income, fare + 2 * fare);
}

} // namespace
} // namespace facilities
