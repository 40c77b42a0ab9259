// A bus of another company at a shelter beside the highway: people get in and out, and it drives on.

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/stops/InHouseBusBridgeBootstrap.h"
#include "game/facilities/buses/AIBus.h"
#include "game/facilities/buses/AIBusFacility.h"
#include "game/facilities/fuel/FuelHose.h"
#include "game/facilities/fuel/PetrolBunkItem.h"
#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/people/passengers/Passenger.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/ui/Player.h"

using namespace player;
using ai_vehicles::BehaviourTreeVehicleBrain;
using vehicle::BusState;

namespace facilities {
namespace {

class OtherBusesTest : public testing::Test {
protected:
    OtherBusesTest() {
        Random::Shared().Seed(5);
        SceneObject::Create("Bridge").AddComponent<ai_vehicles::InHouseBusBridgeBootstrap>();
        SceneObject& eyes = SceneObject::Create("Camera");
        eyes.SetTag("MainCamera");
        eyes.AddComponent<Camera>();
    }
    ~OtherBusesTest() override { World::Clear(); }

    // Goes on until one of the tile's stops wants a bus: the last one, as a long way leads there.
    template <class T>
    void Open(const char* tile) {
        Instantiate(world::TileTemplates::Prepare(tile));
        World::Step();
        stop = Scenes::FindAll<T>().back();
        SceneObject& eyes = Camera::GetMain()->GetObject();
        eyes.SetPose(stop->GetBusStandPosition() + Vector3{0, 3, -140}, Quaternion::Euler(0, 180, 0)); // looks away
        World::StepFor(26);
    }

    // All ask by turns, and whoever comes may be past before this one does.
    static void LetOnlyAsk(const Ref<AIBusFacility>& one) {
        for (const Ref<AIBusFacility>& each : Scenes::FindAll<AIBusFacility>()) {
            each->SetEnabled(each == one);
        }
    }

    // So far before the stop, on its side of the road. No other stop wants it.
    AIBus& AddBus(float before) {
        LetOnlyAsk(stop);
        return *Add(world::VehicleKind::Bus, before).GetComponent<AIBus>();
    }
    SceneObject& Add(world::VehicleKind kind, float before) {
        const auto graph = traffic::RuntimePathMergeSystem::GetInstance();
        const Ref<traffic::IPathQueryService> roads = graph->GetPathQuery();
        const SceneObject& bay = *stop->_stop.front().stopPoint;
        std::vector<int> lanes;
        roads->GetWaypointsInRadius(bay.GetPosition() - bay.GetForward() * before, 25, lanes,
                                    {.typeMask = traffic::WaypointType::Vehicle});
        const int lane = *std::ranges::find_if(
            lanes, [&](int id) { return Dot(roads->TryGetWaypoint(id)->GetForward(), bay.GetForward()) > 0.8f; });
        const traffic::RuntimeWaypoint& from = *roads->TryGetWaypoint(lane);
        SceneObject& vehicle =
            Instantiate(*ai_vehicles::LoadTrafficTemplate(kind), from.worldPosition, from.worldRotation);
        auto& brain = *vehicle.GetComponent<BehaviourTreeVehicleBrain>();
        brain.OnSpawned(from, {});
        brain.SetInitialSpeed(2);
        return vehicle;
    }

    int CountWaiting() const { return static_cast<int>(stop->_passengerSpawnSystem->GetSpawnedPassengers().size()); }
    // From nearby: nobody may appear or vanish there from now on.
    void Look() const {
        SceneObject& eyes = Camera::GetMain()->GetObject();
        eyes.SetPosition(stop->GetBusStandPosition() + Vector3{16, 4, -16});
        eyes.LookAt(stop->GetBusStandPosition());
    }

    Ref<AIBusFacility> stop;
};

TEST_F(OtherBusesTest, PeopleGetInAndOutBeforeTheDoorClosesAndTheBusDrivesOn) {
    Open<AIBusIntermediateStop>("highway");
    AIBus& bus = AddBus(180);
    const auto& brain = *bus.GetComponent<BehaviourTreeVehicleBrain>();
    ASSERT_TRUE(World::StepFor(30, [&] { return bus.GetCurrentPassengerCount() > 0; }));
    const int riders = bus.GetCurrentPassengerCount(), waiting = CountWaiting();
    ASSERT_GT(waiting, 0);
    Look();

    ASSERT_TRUE(World::StepFor(30, [&] { return bus.HasState(BusState::DoorOpened); }));
    const auto& lamps = *bus.GetComponent<ai_vehicles::PhysicsVehicleController>();
    EXPECT_EQ(lamps.GetBlinker(), ai_vehicles::BlinkerState::Left);
    EXPECT_LT(brain.GetSpeed(), 0.1f);
    const Vector3 place = bus.GetObject().GetPosition();
    std::set<Ref<people::Passenger>> arrived;
    World::StepFor(60, [&] {
        for (const Ref<people::Passenger>& passenger : Scenes::FindAll<people::Passenger>()) {
            if (passenger->GetCurrentActionId() == "GotoFinalDestination") {
                arrived.insert(passenger);
            }
        }
        return !bus.HasState(BusState::DoorOpened);
    });
    EXPECT_EQ(arrived.size(), riders);
    EXPECT_EQ(bus.GetCurrentPassengerCount(), waiting);
    EXPECT_EQ(CountWaiting(), 0) << "somebody appeared before all eyes";
    EXPECT_LT(Distance(bus.GetObject().GetPosition(), place), 0.2f) << "it rolled with its door open";
    World::StepFor(0.5);
    EXPECT_EQ(lamps.GetBlinker(), ai_vehicles::BlinkerState::Right);
    EXPECT_TRUE(World::StepFor(15, [&] { return Distance(bus.GetObject().GetPosition(), place) > 30; }));
    EXPECT_FALSE(brain.IsScripted());
}

TEST_F(OtherBusesTest, WhoseBusIsCalledAwayTakesTheNextOne) {
    Open<AIBusIntermediateStop>("highway");
    AIBus& first = AddBus(180);
    ASSERT_TRUE(World::StepFor(30, [&] { return first.GetCurrentPassengerCount() > 0; })); // it is on its way
    const int waiting = CountWaiting();
    Look();
    first.GetComponent<BehaviourTreeVehicleBrain>()->AssignAgenda(nullptr);
    World::StepFor(45); // until the shelter wants another one
    ASSERT_EQ(CountWaiting(), waiting);
    AIBus& next = AddBus(180);
    EXPECT_TRUE(World::StepFor(90, [&] { return next.GetCurrentPassengerCount() >= waiting && CountWaiting() == 0; }));
}

// Both of a stand's berths lie in one lane: nobody may have to pass another bus.
TEST_F(OtherBusesTest, ASecondBusComesToAStandBehindTheFirstOne) {
    Open<AIBusTerminal>("town");
    ASSERT_EQ(stop->_stop.size(), 2U);
    const auto getOffer = [this]() -> std::string {
        std::vector<ai_vehicles::StopDetails> berths;
        if (!stop->TryGetStops(berths)) {
            return "none";
        }
        return berths.size() > 1 ? "both" : berths[0].stopPoint == stop->_stop[0].stopPoint ? "front" : "rear";
    };
    SceneObject& first = SceneObject::Create("First");
    SceneObject& second = SceneObject::Create("Second");
    first.SetPosition({0, 0, 5000});
    EXPECT_EQ(getOffer(), "front");
    stop->OnAIBusAssigned(first);
    EXPECT_EQ(getOffer(), "none") << "the first one may still come behind others";
    first.SetPosition(stop->_stop[0].stopPoint->GetPosition());
    EXPECT_EQ(getOffer(), "rear");
    stop->OnAIBusAssigned(second);
    EXPECT_EQ(getOffer(), "none");
    stop->OnAIBusRemoved(first);
    EXPECT_EQ(getOffer(), "none") << "the second one stands in the way";
    stop->OnAIBusRemoved(second);
    EXPECT_EQ(getOffer(), "front");
}

TEST_F(OtherBusesTest, BusesAlsoHaltAtRestStops) {
    Open<AIReststop>("rest");
    AIBus& bus = AddBus(180);
    EXPECT_TRUE(World::StepFor(60, [&] { return bus.HasState(BusState::DoorOpened); }));
    EXPECT_TRUE(World::StepFor(90, [&] { return bus.GetComponent<BehaviourTreeVehicleBrain>()->GetSpeed() > 5; }));
}

TEST_F(OtherBusesTest, ScootersFillTheirTanksToo) {
    Open<AIPetrolBunk>("highway");
    LetOnlyAsk(stop);
    SceneObject& scooter = Add(world::VehicleKind::Scooter, 180);
    const auto& brain = *scooter.GetComponent<BehaviourTreeVehicleBrain>();
    const auto isAtPump = [&] {
        return brain.GetSpeed() < 0.1f && Distance(scooter.GetPosition(), stop->GetBusStandPosition()) < 8;
    };
    const FuelHose& hose = *stop.As<AIPetrolBunk>()->pump->hose;
    EXPECT_TRUE(World::StepFor(60, isAtPump));
    EXPECT_TRUE(World::StepFor(2, [&] { return hose.IsInUse(); }));
    EXPECT_TRUE(World::StepFor(60, [&] { return brain.GetSpeed() > 5; }));
    EXPECT_FALSE(hose.IsInUse());
}

class YardExitTest : public OtherBusesTest {
protected:
    YardExitTest() {
        Open<AIPetrolBunk>("highway");
        LetOnlyAsk(nullptr);
        exit = stop->_stop.front().resumePoint;
    }

    // A scooter on its way out, and farther along the road.
    void SetOut() {
        scooter = &Add(world::VehicleKind::Scooter, -45);
        const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
        auto& driver = *scooter->GetComponent<BehaviourTreeVehicleBrain>()->GetContext();
        int lane = 0;
        ASSERT_TRUE(
            roads->TryGetNearestWaypoint(exit->TransformPoint({0, 0, 60}), 9, lane, traffic::WaypointType::Vehicle));
        ASSERT_TRUE(driver.orders.SetDestination(lane, true));
        driver.planner.ClearDestination(); // but the way remains
    }
    // Metres from the road's lane.
    float GetBeside() const { return std::abs(exit->InverseTransformPoint(scooter->GetPosition()).x); }
    void ExpectToHaveWaited() const {
        EXPECT_LT(exit->InverseTransformPoint(scooter->GetPosition()).z, 0) << "it has gone";
        EXPECT_GT(GetBeside(), 10) << "the player's bus can't get past it";
        EXPECT_TRUE(World::StepFor(40, [&] { return GetBeside() < 2; })) << "it never joins the road";
    }

    Ref<SceneObject> exit, scooter;
};

TEST_F(YardExitTest, WhoComesOutLetsThoseOnTheRoadPassFirst) {
    SceneObject& car = Add(world::VehicleKind::Saloon, 105);
    car.GetComponent<BehaviourTreeVehicleBrain>()->SetInitialSpeed(17);
    const auto getWayToExit = [&] { return -exit->InverseTransformPoint(car.GetPosition()).z; };
    ASSERT_TRUE(World::StepFor(20, [&] { return getWayToExit() < 110; })); // some drive slowly
    SetOut();
    World::StepFor(60, [&] { return getWayToExit() < 0; });
    ExpectToHaveWaited();
}

class PlayerInYardTest : public YardExitTest {
protected:
    PlayerInYardTest() {
        Resources::Load<foundation::RuntimePlayerData>("Ride/Player")->SetPlayer(&body->GetObject());
        SetOut();
    }

    // His bus is in a lane of the yard, so many metres before the road.
    void Put(float lane, float left, float speed) const {
        body->Teleport(exit->TransformPoint({lane, 0, -left}), exit->GetRotation());
        body->SetVelocity(exit->GetForward() * speed);
    }

    // From the road's lane.
    static constexpr float ownLane = -9.7f, theirLane = -17.7f;
    Ref<Body> body = &SceneObject::Create("Player").AddComponent<Body>();
};

TEST_F(PlayerInYardTest, HisBusLeavesBeforeThem) {
    constexpr float pace = 4.0f; // m/s
    for (float left = 70; left > 10; left -= pace * Time::GetDelta()) {
        Put(ownLane, left, pace);
        World::Step();
    }
    Put(0, -200, 0);
    ExpectToHaveWaited();
}

TEST_F(PlayerInYardTest, WhoeverIsBeforeHimInHisLaneDoesntWaitLongForAFreeRoad) {
    SceneObject& car = Add(world::VehicleKind::Saloon, 105);
    const auto getWait = [&](float lane) {
        const double begun = Time::GetNow();
        World::StepFor(60, [&] {
            Put(lane, 75, 0);
            car.GetComponent<Body>()->Teleport(exit->TransformPoint({0, 0, -60}), exit->GetRotation());
            car.GetComponent<Body>()->SetVelocity(exit->GetForward() * 20);
            return GetBeside() < 2;
        });
        return Time::GetNow() - begun;
    };
    EXPECT_LT(getWait(theirLane), 20);
    SetOut();
    const double wait = getWait(ownLane);
    EXPECT_GT(wait, 25) << "he can get past it";
    EXPECT_LT(wait, 45);
}

TEST_F(OtherBusesTest, TheyKeepAwayFromWhereThePlayerHalts) {
    Instantiate(world::TileTemplates::Prepare("highway"));
    World::Step();
    stop = Scenes::FindAll<AIBusIntermediateStop>().back();
    const auto isFree = [this] {
        std::vector<AIBusFacility::Details> berths;
        return stop->TryGetStops(berths);
    };
    ASSERT_TRUE(isFree());
    const Ref<IntermediatePassengerPoint> place = stop->GetComponent<IntermediatePassengerPoint>();
    place->InitializeStopMarker(place->_stopPoint);
    EXPECT_FALSE(isFree()) << "his box is there";
    place->intermediatePoint->DeInitializeMarker();
    EXPECT_TRUE(isFree());

    SceneObject& bus = SceneObject::Create("Player");
    Resources::Load<foundation::RuntimePlayerData>("Ride/Player")->SetPlayer(&bus);
    const SceneObject& bay = *stop->GetObject().FindChild("Bay");
    for (const auto& [across, along, isLeftFree] :
         {std::tuple{0.0f, 0.0f, false}, {0.5f, -9.0f, false}, {3.6f, 0.0f, true}, {0.0f, -20.0f, true}}) {
        bus.SetPosition(bay.TransformPoint({across, 0, along}));
        EXPECT_EQ(isFree(), isLeftFree) << across << " " << along;
    }
}

TEST_F(OtherBusesTest, WhenTheirStopDisappearsNobodyStaysBehindAndTheBusShutsItsDoor) {
    Open<AIBusIntermediateStop>("highway");
    AIBus& bus = AddBus(180);
    ASSERT_TRUE(World::StepFor(60, [&] { return bus.HasState(BusState::DoorOpened); }));
    World::StepFor(5); // some are on the steps
    stop->GetObject().Destroy();
    World::StepFor(3);
    EXPECT_FALSE(bus.HasState(BusState::DoorOpened));
    for (const Ref<people::Passenger>& passenger : Scenes::FindAll<people::Passenger>()) {
        const bool isAboard = passenger->GetObject().IsChildOf(bus.GetObject());
        const bool isElsewhere = Distance(passenger->GetObject().GetPosition(), bus.GetObject().GetPosition()) > 18;
        EXPECT_TRUE(isAboard || isElsewhere) << passenger->GetCurrentActionId();
    }
    bus.GetObject().SetActive(false); // taken from the road with all who are in it
    World::Step();
    EXPECT_EQ(bus.GetCurrentPassengerCount(), 0);
}

class OtherStandTest : public testing::Test {
protected:
    OtherStandTest() {
        Random::Shared().Seed(5);
        Instantiate(world::TileTemplates::Prepare("city"));
        Instantiate(world::TileTemplates::Prepare("highway"), {0, 0, -world::tileSize}, {}); // from where buses come
        spawner = Instantiate(*Resources::LoadTemplate("Traffic/Vehicle Spawner"))
                      .GetComponent<traffic::TrafficSpawnSystem>();
        World::Step();
        stands = Scenes::FindAll<AIBusTerminal>();
    }
    ~OtherStandTest() override { World::Clear(); }

    void PutPlayer(Vector3 place) const {
        SceneObject& player = SceneObject::Create("Player");
        player.SetPosition(place);
        player.LookAt(stands[0]->GetBusStandPosition());
        spawner->SetPlayer(&player);
    }
    static int CountBoarding(const AIBusTerminal& stand) {
        return static_cast<int>(std::ranges::count_if(Scenes::FindAll<AIBus>(), [&stand](const Ref<AIBus>& bus) {
            return bus->HasState(BusState::DoorOpened) &&
                   Distance(bus->GetObject().GetPosition(), stand.GetBusStandPosition()) < 25;
        }));
    }

    Ref<traffic::TrafficSpawnSystem> spawner;
    std::vector<Ref<AIBusTerminal>> stands;
};

TEST_F(OtherStandTest, ABusStandsThereAlreadyWhenARideBegins) {
    ASSERT_EQ(stands.size(), 2);
    PutPlayer(stands[0]->GetBusStandPosition());
    spawner->SpawnInitialBunch(true);
    EXPECT_TRUE(World::StepFor(12, [&] { return CountBoarding(*stands[1]) > 0; }));
}

// Nobody else is on the road.
TEST_F(OtherStandTest, TwoBusesBoardTogetherWhereThePlayerComesNear) {
    PutPlayer(stands[0]->GetBusStandPosition() + Vector3{0, 0, 300});
    spawner->SetMaxAgents(0);
    spawner->SpawnInitialBunch();
    spawner->SetMaxAgents(4);
    spawner->_reservedAgentSlots = 4;
    EXPECT_TRUE(World::StepFor(90, [&] { return CountBoarding(*stands[0]) == 2; }));
}

} // namespace
} // namespace facilities
