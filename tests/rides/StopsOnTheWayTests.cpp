// Halts between the first stand and the last one: fuel and rest. Every price is compared with the wallet.

#include "engine/maths/Flat.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/detours/ReRouteUI.h"
#include "game/facilities/driver/PlayerParameterUI.h"
#include "game/facilities/events/RoadEventPoint.h"
#include "game/facilities/foot/BaseInteraction.h"
#include "game/facilities/foot/PlayerCharacterController.h"
#include "game/facilities/foot/ThirdPersonController.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/facilities/intermediate/IntermediateTicketScreen.h"
#include "game/facilities/rest/CommissionScreenController.h"
#include "game/facilities/rest/RestStopMenu.h"
#include "game/facilities/toll/TollController.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/facilities/weighing/WeightCheckMenu.h"
#include "game/facilities/weighing/WeightTollController.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/IntermediateStopSystem.h"
#include "game/gameflow/ride/OnFootSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/gameflow/ride/RoadEventSystem.h"
#include "game/gameflow/ride/TollSystem.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

using foundation::CashFormatUtility;

class StopsOnTheWay : public WholeRide {
protected:
    static constexpr int pay = 9000;
    static constexpr int fare = 40;
    static constexpr int tollRoad = 4; // among the curated routes: it has a plaza, fuel and a place to rest

    // A contract in a lent bus, over a road with a place to rest.
    static void BeginRide(bool needsRest, int curatedRoute = -1) {
        StartGame();
        career::PlayerData::Instance()->isFirstTime = false; // a driver with needs
        Random::Shared().Seed(1);                            // a route with a fuel station
        gameflow::GameData& ride = *gameflow::GameData::Load();
        ride.BeginRide();
        ride.playableRouteData.source = world::TerrainID::Chennai;
        ride.playableRouteData.destination = world::TerrainID::Vellore;
        ride.playableRouteData.needToVisitRestStop = needsRest;
        ride.jobType = jobs::JobType::Freight;
        ride.passengerCount = 8;
        ride.ticketPrice = fare;
        ride.levelEndReward = pay;
        if (curatedRoute >= 0) {
            gameflow::JobHandOver::TrySetCuratedRoute(curatedRoute, ride);
            ride.playableRouteData.needToVisitRestStop = needsRest;
        }
        ride.HandOver();
        gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(2);
        Boot();
        StartEngine();
        Ride().shelters->_maxIntermediateStopsPerRide = 0; // not before the rest stop
        for (const Ref<traffic::TrafficSpawnSystem>& spawner : Ride().traffic->_spawners) {
            spawner->SetMaxAgents(0); // nobody holds the bus up or runs into it
            spawner->DespawnAll();
        }
    }

    // By keys: he looks where he goes, and slides along what stands in his way.
    static void WalkTo(Vector3 place, const std::string& name) {
        constexpr float reach = 1.2f; // metres
        const facilities::ThirdPersonController& legs = *Ride().foot->character->thirdPersonController;
        const auto hold = [](Key key, bool isHeld) { Input::InjectKey(key, isHeld); };
        const auto steer = [&] {
            const Vector3 way = place - legs.GetObject().GetPosition();
            const Vector3 view = legs.view->GetForward();
            const float aside = way.x * view.z - way.z * view.x; // to the right
            const float ahead = way.x * view.x + way.z * view.z;
            hold(Key::W, ahead > 0.3f * std::fabs(aside));
            hold(Key::S, ahead < -2.0f * std::fabs(aside));
            hold(Key::D, aside > 0.2f * std::fabs(ahead));
            hold(Key::A, aside < -0.2f * std::fabs(ahead));
            return Flat(way).Length() < reach;
        };
        Await("he has walked to " + name, 60, steer);
        for (const Key key : {Key::W, Key::S, Key::D, Key::A}) {
            hold(key, false);
        }
    }

    // He gets out, too, looks round, and is back at the wheel after his passengers.
    static void StretchLegs() {
        using facilities::BaseInteraction;
        const facilities::PlayerCharacterController& driver = *Ride().foot->character;
        SceneObject& body = driver.GetObject();
        Tap("Get out");
        Wait(1);
        EXPECT_TRUE(driver.IsWalking());
        EXPECT_FALSE(Sees("km/h"));
        const Vector3 door = body.GetPosition();
        const auto use = [&](Vector3 place, const std::string& name) {
            WalkTo(place, name);
            World::StepFor(1.0);
            PressKey(Key::E);
            World::StepFor(0.5);
        };
        const std::vector<Ref<BaseInteraction>> spots = Ride().rest->GetSpots();
        ASSERT_EQ(spots.size(), 3u);
        EXPECT_TRUE(Sees("Tea"));
        EXPECT_FALSE(Sees("Cash box")) << "it is empty";
        EXPECT_TRUE(Sees("0 of ")) << "nothing says how many of his passengers are back";
        for (const Ref<BaseInteraction>& spot : spots) {
            const bool isCash = bool(spot.As<facilities::CashCollectionInteraction>());
            use(spot->GetWorldPosition(), std::string(spot->GetType().name));
            EXPECT_EQ(Ride().driver->restMenu->IsOpen(), !isCash) << spot->GetType().name;
            if (!isCash) {
                PressBack();
                World::StepFor(0.5);
            }
        }
        Await("his passengers are back", 200, [] { return Bus().HasState(vehicle::BusState::ReadyToLeaveReststop); });
        EXPECT_FALSE(Sees("Commission")) << "nobody has fetched it";
        EXPECT_TRUE(Sees("Cash box"));
        use(door, "his bus");
        EXPECT_FALSE(driver.IsWalking());
    }

    // Returns what both cost.
    static int EatAndSleep() {
        using facilities::PlayerParameterType;
        const int before = GetCash();
        facilities::PlayerParameter& needs = *Ride().driver->needs;
        const facilities::RestStopMenu& menu = *Ride().driver->restMenu;
        needs.SetAmount(PlayerParameterType::Hungry, 0.5f);
        needs.SetAmount(PlayerParameterType::Sleep, 0.5f);
        Tap("Eat");
        Input::InjectTap(GetMiddle(*menu._foodMenu->_foodCards[0].addButton)); // coffee
        Wait();
        TapTwice(*menu._foodMenu->_buyButton);
        EXPECT_GT(needs.GetAmount(PlayerParameterType::Hungry), 0.7f);
        const auto kept = gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem;
        EXPECT_GT(kept->soFar.food, 0.7f);
        AwaitWords("Your break", 5);
        Tap("Sleep");
        menu._sleepSlider->SetValue(0.5f);
        Wait();
        TapTwice(*menu._sleepWithoutAdButton);
        EXPECT_GT(needs.GetAmount(PlayerParameterType::Sleep), 0.95f);
        EXPECT_GT(kept->soFar.sleep, 0.95f);
        EXPECT_EQ(before - GetCash(), 40 + 105);
        return before - GetCash();
    }

    static vehicle::BusHUDController& GetHud() {
        return *Ride().hudController->GetComponent<vehicle::BusHUDController>();
    }
    // Of the whole way, by its line; and to where he is led, as it stands above the road.
    static float GetKilometresLeft() { return (1.0f - GetShownWay()) * Ride().route->GetDistance() / 1000.0f; }
    static float GetShownKilometres() {
        const std::string text = GetHud()._distanceTxt->GetText();
        return std::stof(text) / (text.ends_with("km") ? 1.0f : 1000.0f);
    }

    static FuelTank& Tank() { return *Ride().bus->TruckTransform->GetComponent<FuelTank>(); }

    static void FillUp() {
        AwaitWords("Fuel station", 400);
        const int before = GetCash();
        Tap("Full");
        const facilities::PetrolBunkUI& screen = *Ride().stations->_petrolBunkUI;
        const int price = screen.GetCashFromPetrolSlider();
        EXPECT_NEAR(price, (Tank().capacity - Tank().amount) * 50.0f, 10.0f); // the engine runs meanwhile
        Tap(CashFormatUtility::ToCashFormat(price));
        Tap(CashFormatUtility::ToCashFormat(price)); // an impatient player
        Await("the tank is full", 5, [] { return !Ride().attention->IsTakenBy(gameflow::Distraction::Pump); });
        EXPECT_EQ(GetCash(), before - price);
        EXPECT_EQ(Ride().stations->GetMoneySpentedInFuel(), price);
        EXPECT_GT(Tank().GetShare(), 0.99f);
    }

    static void AskToDriveOn() {
        PressKey(Key::Y);
        AwaitWords("Close the door first", 3);
    }

    // No means no, and loses nothing. So does whoever wants to drive on.
    static void PutTicketsAside() {
        for (const auto& puts : {&PressBack, &AskToDriveOn}) {
            puts();
            Wait();
            EXPECT_FALSE(Sees("New passengers") || Sees("Paused"));
            EXPECT_TRUE(Sees("km/h"));
            Tap("Sell tickets");
            Wait();
            EXPECT_TRUE(Sees("New passengers"));
            EXPECT_FALSE(Sees("km/h"));
        }
    }

    // The bus halts for them by itself, and once only. Returns what the tickets have brought.
    static int TakeMore() {
        Ride().shelters->_intermediateStopChance = 1.0f;
        Ride().shelters->_maxIntermediateStopsPerRide = 1;
        Await("people wait at a shelter", 200, [] { return Ride().shelters->GetStopsThisRide() > 0; });
        const auto points = Scenes::FindAll<facilities::IntermediatePassengerPoint>();
        const auto point = *std::ranges::find_if(points, [](const auto& each) { return each->IsInUse(); });
        const int before = Bus().GetCurrentPassengerCount(), waiting = point->intermediatePoint->CountWaiting();
        const SceneObject& bay = point->intermediatePoint->GetBay();
        PressKey(Key::Y);
        AwaitWords("Your bus halts there", 200);
        AwaitWords("You are there", 60);
        Await("the door may be opened", 10, [] { return Bus().CanOpenDoor(); });
        Wait();
        const facilities::PlayerParameter& needs = *Ride().driver->needs;
        const int seconds = Ride().stops->GetSecondsIntoRide();
        const float sleep = needs.GetAmount(facilities::PlayerParameterType::Sleep);
        Wait(3);
        EXPECT_EQ(Ride().stops->GetSecondsIntoRide(), seconds) << "he hasn't looked yet, and comes late";
        EXPECT_EQ(needs.GetAmount(facilities::PlayerParameterType::Sleep), sleep) << "he hasn't looked yet, and tires";
        const facilities::IntermediateTicketScreen& screen = *Ride().shelters->_ticketScreen;
        PressKey(Key::Tab);
        PressDoorButton();
        Await("the tickets lie there", 2, [&] { return screen.IsOpen(); });
        PressKey(Key::Tab); // before anybody is at the door
        EXPECT_FALSE(vehicle::SlideInOptionsUI::IsAnyOpen()) << "he meant the tickets, not his switches";
        for (int i = 0; i < waiting; ++i) {
            Await("somebody asks for a ticket", 60,
                  [&] { return screen.IsOpen() && screen._usualFare->IsInteractable(); });
            EXPECT_TRUE(Ride().clock->IsHeld()) << "evening comes while they buy tickets";
            Wait();
            if (i == 1) {
                PutTicketsAside();
            }
            Tap(std::to_string(fare));
            Wait(2.5);
        }
        Await("the last one is in", 60, [] { return Sees("km/h"); });
        EXPECT_EQ(Bus().GetCurrentPassengerCount(), before + waiting);
        const auto kept = gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem;
        EXPECT_EQ(kept->passengerCount, before + waiting) << "he may leave before he closes the door";
        PressDoorButton();
        Await("the door is closed", 5, [] { return !Bus().IsDoorOpen(); });
        EXPECT_EQ(kept->extraIncome, Ride()._gameData->levelRewardData.extraIncome);
        for (const Key pedal : {Key::W, Key::Space}) {
            Input::InjectKey(pedal, true);
            Wait(1.5);
            Input::InjectKey(pedal, false);
        }
        EXPECT_FALSE(Bus().CanOpenDoor()) << "he only halts there once more";
        PressKey(Key::Y);
        Await("it drives on", 60, [&] { return bay.InverseTransformPoint(Bus().GetObject().GetPosition()).z > 30.0f; });
        PressKey(Key::S);
        gameflow::RideDriver::TakeWheel();
        return waiting * fare;
    }
};

TEST_F(StopsOnTheWay, TicketsRestAndAFullTankArePaidOnce) {
    const LogRecorder log;
    BeginRide(true);
    const int cash = GetCash();
    Tank().amount = 0.25f * Tank().capacity;
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    AwaitWords("Go To The Nearest Fuel Station", 10);
    Tap("No"); // first a break
    int meal = 0, seconds = 0;
    const int commission = Rest([&] {
        AskToDriveOn();
        seconds = Ride().stops->GetSecondsIntoRide();
        const float hour = Ride().clock->GetHour();
        meal = EatAndSleep();
        EXPECT_TRUE(Ride().clock->IsHeld()) << "the weather goes on without them";
        EXPECT_GT(Ride().clock->GetHour(), hour) << "evening may come";
        EXPECT_GT(std::stoi(GetHud()._tripProgressTxt->GetText()), 10) << "the way to the rest stop isn't counted";
    });
    EXPECT_FALSE(Ride().clock->IsHeld());
    EXPECT_NEAR(Ride().stops->GetSecondsIntoRide(), seconds, 5) << "a rest makes him late";
    AwaitWords("Go To The Nearest Fuel Station", 10);
    Tap("Yes");
    Await("he reads how far it is", 5, [] { return GetHud()._currentDestinationTxt->GetText() == "Fuel Station"; });
    const float left = GetKilometresLeft(), toPump = GetShownKilometres();
    FillUp();
    EXPECT_NEAR(left - GetKilometresLeft(), toPump, 0.3f) << "the pump was nearer or farther than he read";
    const int tickets = TakeMore();
    Drive(driver);
    AwaitWords("Collect", 40);
    const int spent = cash - GetCash();
    EXPECT_EQ(spent, meal + Ride().stations->GetMoneySpentedInFuel());
    TakePay(pay + tickets + commission);
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(StopsOnTheWay, WhoChangesHisMindPaysNothingAndDrivesOn) {
    const LogRecorder log;
    BeginRide(false);
    Tank().amount = 0.5f * Tank().capacity;
    const int cash = GetCash();
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    const auto askForWay = [] {
        Await("the ride goes on", 10, [] { return Ride().GetState() == GameState::Playing; });
        PressKey(Key::M);
        AwaitWords("Go To The Nearest Fuel Station", 5);
        Tap("Yes");
        Await("the way leads to fuel, or he is there", 5, [] {
            return Ride().GetState() == GameState::NavigateToFuelStation ||
                   Ride().attention->IsTakenBy(gameflow::Distraction::Pump);
        });
    };
    askForWay();
    TapIcon("Close");
    EXPECT_EQ(Ride().GetState(), GameState::Playing);
    EXPECT_TRUE(Sees("Vellore"));

    askForWay();
    AwaitWords("Fuel station", 400);
    const float litres = Tank().amount;
    const auto refuse = [] {
        Wait();
        TapIcon("Close");
        Await("the screen is gone", 5, [] { return !Ride().attention->IsTakenBy(gameflow::Distraction::Pump); });
    };
    driver.SetResting(true);
    refuse();
    askForWay(); // he still stands there
    AwaitWords("Fuel station", 5);
    driver.SetResting(false);
    refuse();
    const float halt = driver.GetDistance();
    Await("the bus drives on", 60, [&] { return driver.GetDistance() > halt + 100.0f; });
    EXPECT_EQ(Ride().GetState(), GameState::Playing);
    askForWay();
    Await("the one behind him doesn't count", 8,
          [] { return Sees("No fuel station is left") || (Sees("Fuel Station") && !Sees("Vellore") && Sees(" km")); });
    EXPECT_LE(Tank().amount, litres);
    EXPECT_EQ(GetCash(), cash);
    EXPECT_EQ(log.CountErrors(), 0);
}

// On a ride that needn't rest.
TEST_F(StopsOnTheWay, ATiredDriverIsLedToARestStopAndBackToHisWay) {
    const LogRecorder log;
    BeginRide(false, tollRoad);
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    Ride().driver->needs->SetAmount(facilities::PlayerParameterType::Sleep, 0.29f);
    AwaitWords("Go To The Nearest Rest Stop", 5);
    Tap("Yes");
    EXPECT_TRUE(Ride().destination->GetNeedToVisitRestStop());
    TapIcon("Close");
    EXPECT_FALSE(Ride().destination->GetNeedToVisitRestStop());
    EXPECT_EQ(Ride().GetState(), GameState::Playing);

    Ride().driver->needs->playerParameterUI->OnGetToNearestRestStop.Raise(); // he changes his mind
    AwaitWords("Go To The Nearest Rest Stop", 5);
    Tap("Yes");
    const int commission = Rest(StretchLegs);
    EXPECT_EQ(Ride().GetState(), GameState::Playing);
    EXPECT_TRUE(Sees("Vellore"));
    EXPECT_FALSE(Sees("Rest Stop"));
    Drive(driver);
    TakePay(pay + commission);
    EXPECT_LT(career::PlayerData::Instance()->sleepinessAmount, 0.29f);
    EXPECT_EQ(log.CountErrors(), 0);
}

// One question at a time, and whatever he calls off, he is still led to the other.
TEST_F(StopsOnTheWay, WhoNeedsFuelAndABreakIsAskedForBoth) {
    const LogRecorder log;
    BeginRide(false, tollRoad);
    Board(gameflow::RideDriver::TakeWheel());
    const auto wantsBreak = [] { return Ride().destination->GetNeedToVisitRestStop(); };
    const auto wantsFuel = [] { return Ride().detours->GetCurrentDetour() == gameflow::DetourType::FuelStation; };
    Ride().driver->needs->SetAmount(facilities::PlayerParameterType::Sleep, 0.29f);
    AwaitWords("Go To The Nearest Rest Stop", 5);
    Tank().amount = 0.29f * Tank().capacity;
    Wait(1);
    EXPECT_TRUE(Sees("Go To The Nearest Rest Stop"));
    Tap("Yes");
    AwaitWords("Go To The Nearest Fuel Station", 2);
    Tap("No");
    EXPECT_TRUE(wantsBreak());
    TapIcon("Close");
    EXPECT_FALSE(wantsBreak());

    Ride().driver->needs->playerParameterUI->OnGetToNearestRestStop.Raise();
    AwaitWords("Go To The Nearest Rest Stop", 2);
    Tap("Yes");
    PressKey(Key::M);
    AwaitWords("Go To The Nearest Fuel Station", 2);
    Tap("Yes");
    EXPECT_TRUE(wantsFuel());
    PressKey(Key::M); // once more
    EXPECT_FALSE(wantsFuel());
    EXPECT_TRUE(wantsBreak());
    PressKey(Key::Q);
    EXPECT_FALSE(wantsBreak());
    EXPECT_EQ(Ride().GetState(), GameState::Playing);
    EXPECT_EQ(log.CountErrors(), 0);
}

// Whoever closes the game before the boom has paid, too, and so has whoever stands across two lanes.
TEST_F(StopsOnTheWay, ATollIsPaidOnceAndTakenFromThePay) {
    const LogRecorder log;
    BeginRide(false, tollRoad);
    const int cash = GetCash();
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    Await("there is a toll plaza", 200, [] { return !Ride().tolls->GetTollControllers().empty(); });
    const facilities::TollController& plaza = *Ride().tolls->GetTollControllers().front();
    const auto countRaised = [&] {
        return std::ranges::count(plaza.GetTollGates(), facilities::TollGateState::Opened,
                                  [](const auto& gate) { return gate->GetTollGateState(); });
    };
    Await("the toll is asked for", 200, [] { return Ride().tolls->_tollMenu->IsOpen(); });
    driver.SetResting(true);
    for (int i = 0; i < 2; ++i) {
        Ride().checkPoints->RepositionToLastCheckpoint();
        Wait(3);
        EXPECT_TRUE(Ride().tolls->_tollMenu->IsOpen()) << "the bus was put behind the boom";
    }
    EXPECT_EQ(countRaised(), 0);
    const Vector3 atBoom = Bus().GetObject().GetPosition();
    Body& body = *Bus().GetComponent<Body>();
    body.Teleport(Bus().GetObject().TransformPoint({0, 0, -20}), Bus().GetObject().GetRotation());
    AwaitWords("Drive up to the boom", 5);
    body.Teleport(atBoom, Bus().GetObject().GetRotation());
    Await("the toll is asked for again", 5, [] { return Ride().tolls->_tollMenu->IsOpen(); });
    EXPECT_FALSE(Sees("Drive up to the boom"));
    SceneObject& follower = SceneObject::Create("Somebody behind him");
    follower.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    follower.AddComponent<BoxCollider>().SetBox({}, {1.8f, 1.5f, 4.0f});
    follower.SetPose(Bus().GetObject().TransformPoint({0, 1, -9}), Bus().GetObject().GetRotation());
    Wait(1.5);
    EXPECT_EQ(countRaised(), 0) << "it rises for whoever comes behind the bus";
    follower.Destroy();
    TapIcon("Close");
    Wait(1);
    EXPECT_FALSE(Ride().tolls->_tollMenu->IsOpen());
    float nextLane = 0.0f; // metres to the right
    for (const facilities::TollStopPointData& lane : plaza._tollPointReference->tollStopPointDatas) {
        const float aside = Bus().GetObject().InverseTransformPoint(lane.stopPoint->GetPosition()).x;
        const bool isNext = std::abs(aside) > 2.0f && std::abs(aside) < 5.0f;
        nextLane =
            isNext && Dot(lane.stopPoint->GetForward(), Bus().GetObject().GetForward()) > 0.0f ? aside : nextLane;
    }
    body.Teleport(Bus().GetObject().TransformPoint({0.5f * nextLane, 0, -2.5f}), Bus().GetObject().GetRotation());
    Await("who has moved is asked again", 5, [] { return Ride().tolls->_tollMenu->IsOpen(); });
    Wait(2);
    Tap("300");
    Input::InjectTap(GetMiddle(*Ride().tolls->_tollMenu->tollPayButton)); // an impatient player
    Await("both booms before it are up", 5, [&] { return countRaised() == 2; });
    const auto kept = gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem;
    EXPECT_EQ(kept->moneySpentedInToll, 300);
    EXPECT_TRUE(kept->isTollPaid);

    driver.SetResting(false);
    Await("the bus has passed", 60, [&] { return !plaza.IsPayed(); });
    Await("they are down again", 10, [&] { return countRaised() == 0; });
    EXPECT_FALSE(gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem->isTollPaid);
    Drive(driver);
    EXPECT_EQ(GetCash(), cash);
    EXPECT_EQ(Ride()._gameData->roadCharges.toll, 300);
    TakePay(pay);
    EXPECT_EQ(log.CountErrors(), 0);
}

// Neither touches what stands there, and others still come by when the bus has gone on.
TEST_F(StopsOnTheWay, TheBusAndOthersFindTheirWayRoundABreakdown) {
    const LogRecorder log;
    BeginRide(false, tollRoad);
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    Await("there is a place for it", 200, [] { return Scenes::FindFirst<facilities::RoadEventPoint>() != nullptr; });
    const SceneObject& event = Ride().roadEvents->PlaceAhead("Breakdown/Truck");
    const auto isBeyond = [&](const SceneObject& vehicle, float metres) {
        return event.InverseTransformPoint(vehicle.GetPosition()).z > metres;
    };
    Play(RideSteps::DriveUntil("the bus has passed it", [&] { return isBeyond(Bus().GetObject(), 25.0f); }));
    driver.SetResting(true);

    constexpr int count = 4;
    const int start = gameflow::FindLane(event.TransformPoint({0, 0, -105})); // in the lane that is closed
    traffic::TrafficSpawnSystem& spawner = *Ride().traffic->_spawners.front();
    spawner.SetMaxAgents(count);
    spawner._reservedAgentSlots = count;
    spawner._minAgentLifetime = 300.0f; // though the bus has left them behind
    std::vector<Ref<SceneObject>> others;
    Await("others come", 60, [&] {
        if (const auto other = spawner.TrySpawnAt(1, start)) {
            others.push_back(other);
        }
        return others.size() == count;
    });
    Await("all have passed it", 120,
          [&] { return std::ranges::all_of(others, [&](const auto& other) { return isBeyond(*other, 15.0f); }); });
    for (const auto& body : event.GetComponentsInChildren<Body>()) {
        ADD_FAILURE() << "somebody ran into " << body->GetObject().GetPath();
    }

    // A bus that gets stuck behind it all the same is put where it can drive on.
    Body& bus = *Bus().GetComponent<Body>();
    bus.Teleport(event.TransformPoint({2.55f, 0.5f, -20}), event.GetRotation());
    const double end = Time::GetNow() + 3.0;
    World::StepFor(10, [&] {
        bus.SetVelocity(event.GetForward() * 1.5f);
        return Time::GetNow() > end;
    });
    Ride().checkPoints->RepositionToLastCheckpoint();
    Wait(2);
    const SceneObject& put = Bus().GetObject();
    const auto way = gameflow::BusWay::Find(put.GetPosition(), Ride().destination->DestinationPosition);
    EXPECT_NEAR(put.InverseTransformPoint(way.places.front()).x, 0.0f, 0.5f) << "between two lanes";
    EXPECT_TRUE(Physics::IsBoxFree(put.TransformPoint({0, 1.5f, 10}), {1.3f, 0.8f, 16}, put.GetRotation(),
                                   {.layers = foundation::MaskOf({foundation::Layer::Environment})}));
    EXPECT_EQ(log.CountErrors(), 0);
}

// A driver who changes his mind is asked again, and pays once a ride.
TEST_F(StopsOnTheWay, ABusIsWeighedOnceARide) {
    const LogRecorder log;
    BeginRide(false, tollRoad);
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    Await("there is a weighbridge", 200, [] { return Scenes::FindAll<facilities::WeightTollItem>().size() > 1; });
    driver.SetResting(true);
    const auto bridges = Scenes::FindAll<facilities::WeightTollItem>();
    const facilities::WeightCheckMenu& menu = *Ride().tolls->_weightTollController->weightTollMenu;
    const auto halt = [](const SceneObject& place) {
        Bus().GetComponent<Body>()->Teleport(place.GetPosition() + Vector3{0, 0.3f, 0}, place.GetRotation());
        Bus().GetComponent<Body>()->SetVelocity({});
    };
    const Vector3 before = Bus().GetObject().GetPosition();
    const Quaternion way = Bus().GetObject().GetRotation();

    halt(bridges[0]->GetObject());
    Await("the bus is weighed", 10, [&] { return menu.IsOpen(); });
    menu.payCashButton->OnClicked.Raise(); // before there is a price
    EXPECT_EQ(Ride()._gameData->roadCharges.weightCheck, 0);
    menu.closeButton->OnClicked.Raise();
    EXPECT_FALSE(menu.IsOpen());
    Bus().GetComponent<Body>()->Teleport(before, way);
    Wait(1);

    halt(bridges[0]->GetObject());
    Await("the price is known", 10, [&] { return menu.payCashButton->IsInteractable(); });
    EXPECT_EQ(menu._totalCostText->GetText(), "100");
    menu.payCashButton->OnClicked.Raise();
    menu.payCashButton->OnClicked.Raise(); // an impatient player
    Await("the certificate is signed", 10, [&] { return !menu.IsOpen(); });
    halt(bridges.back()->GetObject()); // across the road, far from where the bus came onto the tile
    Wait(2);
    EXPECT_FALSE(menu.IsOpen());
    EXPECT_EQ(Ride()._gameData->roadCharges.weightCheck, 100);
    Ride().checkPoints->GetSerializer()->KeepNow();
    EXPECT_EQ(gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem->moneySpentedInWeightCheck, 100);
    EXPECT_EQ(log.CountErrors(), 0);
}

} // namespace
} // namespace rides
