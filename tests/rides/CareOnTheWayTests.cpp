// A bus that is stuck on the road is towed to a workshop, mended there, and drives on: each for what was shown.

#include "engine/core/Console.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/facilities/care/RepairAreaUI.h"
#include "game/facilities/care/RepairBayItem.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/wash/WashAreaUI.h"
#include "game/facilities/wash/WashRigAnimator.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/GroundSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/garage/condition/BusConditionEffects.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/people/voices/PassengerVoiceSystem.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/TimerController.h"
#include "tests/rides/WholeRide.h"

#include <cmath>
#include <set>

namespace rides {
namespace {

class CareOnTheWay : public WholeRide {
protected:
    static garage::BusConditionTracker& Condition() { return *Ride().care->PlayerBusConditionTracker; }
    // On a road with a workshop, and without traffic.
    static gameflow::RideDriver& BeginRide(std::uint64_t seed = 2, bool needsRest = false); // a route with a workshop
    static Vector3 DriveToRestStop(); // until it is near; says where
    static void AskForTow() {
        Await("the ride goes on", 10, [] { return Ride().attention->IsFree(); });
        Ride().care->RequestTowService();
        AwaitWords("Tow service", 5);
        Wait();
    }
    static void DrivePast(Vector3 place);
};

// The bus rolls past a place, on the highway: behind the entry the way there leads round the block.
void CareOnTheWay::DrivePast(Vector3 place) {
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> around;
    roads->GetWaypointsInRadius(place, 30, around, {.typeMask = traffic::WaypointType::Vehicle});
    constexpr int yardLimit = 30; // km/h
    const auto leadsAway = std::ranges::find_if(around, [&](int lane) {
        return roads->TryGetWaypoint(lane)->speedLimitKmh > yardLimit &&
               gameflow::BusWay::Find(lane, gameflow::FindLane(place)).length > 200.0f;
    });
    ASSERT_NE(leadsAway, around.end());
    const traffic::RuntimeWaypoint& beside = *roads->TryGetWaypoint(*leadsAway);
    Body& body = *Bus().GetComponent<Body>();
    body.Teleport(beside.worldPosition + Vector3{0, 0.3f, 0}, Quaternion::LookRotation(beside.GetForward()));
    World::StepFor(2.5, [&] {
        body.SetVelocity(beside.GetForward() * 3.0f);
        return false;
    });
}

gameflow::RideDriver& CareOnTheWay::BeginRide(std::uint64_t seed, bool needsRest) {
    StartGame();
    gameflow::GameData& ride = *gameflow::GameData::Load();
    Random::Shared().Seed(seed);
    ride.BeginRide();
    ride.playableRouteData.source = world::TerrainID::Chennai;
    ride.playableRouteData.destination = world::TerrainID::Vellore;
    ride.playableRouteData.needToVisitRestStop = needsRest;
    ride.passengerCount = 4;
    ride.quickJobStartCondition = 60;
    ride.HandOver();
    gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(gameflow::SceneIndex::Ride));
    Boot();
    StartEngine();
    for (const Ref<traffic::TrafficSpawnSystem>& spawner : Ride().traffic->_spawners) {
        spawner->SetMaxAgents(0); // nobody holds the bus up or runs into it
        spawner->DespawnAll();
    }
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    return driver;
}

Vector3 CareOnTheWay::DriveToRestStop() {
    gameflow::RideDriver& driver = BeginRide(1, true);
    Await("the rest stop is near", 400, [] {
        return Ride().detours->GetCurrentDetour() == gameflow::DetourType::RestStop &&
               Ride().gps->MeasureWay(Ride().destination->DestinationPosition) < 300.0f;
    });
    driver.GiveBack();
    return Ride().destination->DestinationPosition;
}

// Once for each time that it stands there, and not before others have waited for a while.
TEST_F(CareOnTheWay, WhoStandsAcrossTheLanesIsOfferedTheFreeWayBack) {
    constexpr const char* offer = "Back to the road?";
    gameflow::RideDriver& driver = BeginRide();
    const float start = driver.GetDistance();
    Await("the bus is on its way", 90, [&] { return driver.GetDistance() > start + 300.0f; });
    driver.SetResting(true);
    Await("the bus stands", 30, [] { return Bus().GetCurrentSpeed() < 0.1f; });
    driver.GiveBack();
    Wait(50);
    EXPECT_FALSE(Sees(offer)) << "it stands in its lane";

    const int cash = GetCash();
    const SceneObject& bus = Bus().GetObject();
    SceneObject& lorry = SceneObject::Create("Lorry"); // that is stuck
    lorry.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    lorry.SetPose(bus.TransformPoint({0, 1.5f, 12}), bus.GetRotation());
    lorry.AddComponent<Body>().SetKinematic(true);
    lorry.AddComponent<BoxCollider>().SetBox({}, {2.4f, 2, 8});
    Ride().attention->Take(gameflow::Distraction::Pump);
    Wait(50);
    Ride().attention->Release(gameflow::Distraction::Pump);
    Wait(10);
    EXPECT_FALSE(Sees(offer)) << "he couldn't have driven on either";
    AwaitWords("The vehicle ahead isn't moving", 90);
    Tap("No");
    lorry.Destroy();
    Input::InjectKey(Key::W, true);
    Wait(1);
    Input::InjectKey(Key::W, false);
    Await("the bus stands once more", 30, [] { return Bus().GetCurrentSpeed() < 0.1f; });
    Wait(31);

    const Vector3 lane = bus.GetForward();
    const auto turnAcross = [&] {
        const Vector3 offKerb = bus.GetRight() * 1.5f; // a lamp post there would tip the bus over
        bus.GetComponent<Body>()->Teleport(bus.GetPosition() + offKerb + Vector3{0, 0.1f, 0},
                                           Quaternion::LookRotation(lane) * Quaternion::Euler(0, 35, 0));
    };
    turnAcross();
    AwaitWords(offer, 5);
    Tap("No");
    Wait(40);
    EXPECT_FALSE(Sees(offer)) << "asked twice";
    EXPECT_LT(Dot(bus.GetForward(), lane), 0.9f) << "moved unasked";

    Input::InjectKey(Key::W, true);
    Wait(1);
    Input::InjectKey(Key::W, false);
    Await("the bus stands again", 30, [] { return Bus().GetCurrentSpeed() < 0.1f; });
    turnAcross();
    AwaitWords(offer, 40);
    Tap("Yes");
    Wait(5);
    EXPECT_GT(Dot(bus.GetForward(), lane), 0.95f);
    EXPECT_EQ(GetCash(), cash);

    bus.GetComponent<Body>()->Teleport(bus.GetPosition() + Vector3{0, 0.1f, 0}, Quaternion::LookRotation(lane * -1.0f));
    AwaitWords("Wrong side!", 8);
    Wait(6);
    Ride().detours->BeginDetour(gameflow::DetourType::FuelStation);
    Ride().detours->PutBusBack();
    Wait(0.5);
    EXPECT_FALSE(Sees("Wrong side!"));
    Wait(3);
    EXPECT_FALSE(Sees("Take your passengers to the terminus")) << "he wants fuel first";
    Ride().detours->EndDetour(gameflow::DetourType::FuelStation);
    AwaitWords("Take your passengers to the terminus", 5);
}

// The ride stands still until he has decided.
TEST_F(CareOnTheWay, AWornBusIsSlowAndDrivesOn) {
    const LogRecorder log;
    gameflow::RideDriver& driver = BeginRide(1); // without a hill, on which it would roll faster
    const float start = driver.GetDistance();
    Await("the bus is on its way", 60, [&] { return driver.GetDistance() > start + 100.0f; });
    Condition().SetCondition(2.5f);
    AwaitWords("BUS CONDITION CRITICAL", 2);
    Wait();
    EXPECT_EQ(Time::GetScale(), 0);
    EXPECT_FALSE(Sees("km/h"));
    Tap("SKIP");
    EXPECT_EQ(Time::GetScale(), 1);
    EXPECT_TRUE(Sees("km/h"));
    EXPECT_NEAR(Condition().GetCondition(), 5, 0.1f);
    const float top = Bus().GetComponent<garage::BusConditionEffects>()->CappedTopSpeedKph();
    float fastest = 0.0f;
    Await("the bus drives on", 400, [&] {
        fastest = std::max(fastest, Bus().GetCurrentSpeed());
        return driver.GetDistance() > start + 1500.0f;
    });
    EXPECT_GT(fastest, top - 15);
    EXPECT_LT(fastest, top + 3);
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(CareOnTheWay, AStuckBusIsTowedAndMendedForWhatWasShown) {
    gameflow::RideDriver& driver = BeginRide();
    career::PlayerData::Instance()->cash = 9000;

    Await("a workshop is near", 300, [] { return Ride().care->TryFindRecoverTarget().has_value(); });
    AskForTow();
    EXPECT_EQ(Time::GetScale(), 0);
    PressBack();
    EXPECT_EQ(Time::GetScale(), 1);
    EXPECT_EQ(GetCash(), 9000);

    driver.SetResting(true);
    AskForTow();
    Tap("5,000");
    EXPECT_EQ(GetCash(), 4000);
    Ride().care->RequestTowService(); // an impatient player
    EXPECT_TRUE(Ride().attention->IsFree());
    AwaitWords("NEED REPAIR", 10);
    Wait();
    EXPECT_EQ(std::lround(Condition().GetCondition()), 60) << "towing mends nothing";
    const Label& price = *Ride().care->_repairAreaUI->_payButton->GetComponentInChildren<Label>();
    std::string digits = price.GetText();
    std::erase(digits, ',');
    const int cost = std::stoi(digits);
    const Ref<Sprite> wornBus = Ride().care->_repairAreaUI->_busImage->GetSprite();
    ASSERT_TRUE(wornBus);
    Input::InjectTap(GetMiddle(price));
    Wait();
    EXPECT_EQ(GetCash(), 4000 - cost);
    EXPECT_NEAR(Condition().GetCondition(), 100, 0.01f);
    AwaitWords("REPAIR COMPLETE", 5);
    EXPECT_FALSE(wornBus) << "the screen still shows the bus with its dents";
    Wait();
    Tap("Take your bus");
    Condition().SetCondition(97);
    std::string answer;
    ASSERT_TRUE(Console::Run("ride.show repair", answer)) << answer;
    AwaitWords("LIGHT WEAR", 2);
    Wait();
    TapIcon("Close");
    driver.SetResting(false);
    const float halt = driver.GetDistance();
    Await("the bus drives on", 60, [&] { return driver.GetDistance() > halt + 100.0f; });
    EXPECT_EQ(Ride().GetState(), GameState::Playing);
}

TEST_F(CareOnTheWay, ABusThatWasLeftInAWorkshopIsStillOfferedItsRepair) {
    const LogRecorder log;
    StartGame();
    BuyBusAndOffice();
    TakeOwnWay();
    Boot();
    StartEngine();
    gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    Board(driver);
    Condition().SetCondition(60);
    career::PlayerData::Instance()->cash = 9000;
    Await("a workshop is near", 400, [] {
        const auto station = Ride().care->TryFindRecoverTarget();
        return station && station->isRepairBay;
    });
    driver.GiveBack();
    AskForTow();
    Tap("5,000");
    AwaitWords("NEED REPAIR", 10);
    Wait();
    TapIcon("Close");
    LeaveRide();
    Tap("Back to your ride");
    Boot();
    StartEngine();
    Wait(2); // until its button has come
    Tap("Repair");
    AwaitWords("NEED REPAIR", 5);
    Wait();
    TapIcon("Close");

    const SceneObject& bus = Bus().GetObject();
    const Vector3 workshop = bus.GetPosition();
    const Quaternion stand = bus.GetRotation();
    Ride().checkPoints->RepositionToLastCheckpoint();
    Wait(1);
    Bus().GetComponent<Body>()->Teleport(workshop, stand);
    AwaitWords("Repair", 3);
    EXPECT_FALSE(Sees("NEED REPAIR")) << "he was only put there";
    Tap("Repair");
    AwaitWords("NEED REPAIR", 5); // less than until it would be offered to who drives in
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(CareOnTheWay, WhoAsksForAWashIsDrivenThere) {
    using gameflow::DetourType;
    const LogRecorder log;
    BeginRide().GiveBack();
    garage::VehicleDirt& dirt = *Bus().GetComponent<garage::VehicleDirt>();
    dirt.SetVisibility(0.0f);
    PressKey(Key::Digit6);
    AwaitWords("Your bus is clean", 2);
    EXPECT_FALSE(Sees("Go To The Nearest Wash"));

    dirt.SetVisibility(0.8f);
    const auto askForWay = [] {
        PressKey(Key::Digit6);
        AwaitWords("Go To The Nearest Wash", 5);
        Tap("Yes");
        EXPECT_EQ(Ride().detours->GetCurrentDetour(), DetourType::Wash);
    };
    askForWay();
    PressKey(Key::Digit6);
    EXPECT_EQ(Ride().detours->GetCurrentDetour(), DetourType::None) << "a second press takes it back";
    askForWay();
    PressKey(Key::M);
    AwaitWords("Go To The Nearest Fuel Station", 5);
    Tap("Yes");
    PressKey(Key::M); // no: it lasts
    AwaitWords("Go To The Nearest Wash", 5);
    Tap("Yes");
    PressKey(Key::Y);
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    Await("the bus is in the yard of the wash", 400, [&] {
        return Ride().gps->MeasureWay(Ride().destination->DestinationPosition) < 100.0f &&
               IsInYard(*roads, gameflow::FindLane(Bus().GetObject().GetPosition()));
    });
    gameflow::RideDriver::TakeWheel().SetResting(true); // as behind somebody at a pump
    Bus().GetComponent<Body>()->SetVelocity({});
    Await("it waits", 20, [] { return Bus().GetCurrentSpeed() < 0.1f; });
    ASSERT_FALSE(Ride().attention->IsTakenBy(gameflow::Distraction::Wash));
    const auto getTime = [] { return Ride().stops->GetTimer()->GetElapsedSinceStart(); };
    const auto expectNoTimePasses = [&] {
        const float before = getTime();
        Wait(5);
        EXPECT_NEAR(getTime(), before, 0.2f) << "time runs while others are served";
    };
    expectNoTimePasses();
    Ride().detours->EndDetour(DetourType::Wash); // as if he had turned off by himself
    expectNoTimePasses();
    Ride().detours->BeginDetour(DetourType::Wash);
    gameflow::RideDriver::TakeWheel().SetResting(false);
    Await("the bus stands in the wash", 400, [] { return Ride().attention->IsTakenBy(gameflow::Distraction::Wash); });
    EXPECT_EQ(Ride().detours->GetCurrentDetour(), DetourType::None);
    EXPECT_EQ(Ride().GetState(), GameState::Playing);
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(CareOnTheWay, WhoGoesOnWithARideIsStillLedWhereHeWanted) {
    using gameflow::DetourType;
    StartGame();
    BuyBusAndOffice();
    TakeOwnWay();
    Boot();
    StartEngine();
    Board(gameflow::RideDriver::TakeWheel());
    const auto goOn = [](const std::function<void(gameflow::RideSoFar&)>& change) {
        LeaveRide();
        change(gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem->soFar);
        Tap("Back to your ride");
        Boot();
        StartEngine();
        Wait(5);
    };
    Ride().destination->SetRestDone(true); // he has passed the one that the job asks for: it may come first
    Ride().destination->SetNeedToVisitRestStop(false);
    for (const DetourType detour : {DetourType::Wash, DetourType::FuelStation, DetourType::None}) {
        Ride().detours->EndDetour(Ride().detours->GetCurrentDetour());
        Ride().detours->BeginDetour(detour);
        goOn([](gameflow::RideSoFar& /*left*/) {});
        EXPECT_EQ(Ride().detours->GetCurrentDetour(), detour);
    }
    Ride().rest->PlanBreak();
    goOn([](gameflow::RideSoFar& /*left*/) {});
    EXPECT_TRUE(Ride().rest->IsBreakPlanned());
    Ride().hudController->OnFuelClicked.Raise();
    AwaitWords("Go To The Nearest Fuel Station", 5);
    goOn([](gameflow::RideSoFar& /*left*/) {});
    AwaitWords("Go To The Nearest Fuel Station", 5); // he hasn't answered
    PressKey(Key::Escape);
    goOn([](gameflow::RideSoFar& left) { // he has rested, and wants to once more
        left.isRestDone = left.isRestVisited = left.isBreakPlanned = true;
    });
    EXPECT_TRUE(Ride().rest->IsBreakPlanned());
}

TEST_F(CareOnTheWay, ADirtyBusIsWashedOnceForWhatWasShown) {
    const LogRecorder log;
    gameflow::RideDriver& driver = BeginRide();
    const auto& bays = Ride().stations->GetWashBays();
    const auto isOnTheWay = [](const Ref<facilities::WashRigAnimator>& rig) {
        const Vector3 end = Ride().destination->DestinationPosition;
        return gameflow::BusWay::Find(rig->busPoint->GetPosition(), end).length < infinity;
    };
    Await("a wash bay is near", 300, [&] { return std::ranges::any_of(bays, isOnTheWay); });
    const SceneObject& bay = *(*std::ranges::find_if(bays, isOnTheWay))->busPoint;
    driver.SetResting(true);
    const Vector3 entry = Bus().GetObject().GetPosition();
    garage::VehicleDirt& dirt = *Bus().GetComponent<garage::VehicleDirt>();
    Body& body = *Bus().GetComponent<Body>();
    const auto halt = [&](float share) {
        dirt.SetVisibility(share);
        body.SetVelocity({});
        body.Teleport(bay.GetPosition() + bay.GetForward() * 40, bay.GetRotation());
        Wait(0.5);
        body.SetVelocity({});
        body.Teleport(bay.GetPosition() + bay.GetForward(), bay.GetRotation());
        Wait(1.5);
    };
    dirt.SetVisibility(0.8f);
    std::string& owned = Ride()._gameData->vehicleSpawnData.uniqueID;
    const auto getWayFromPump = [&] { // to which he is led
        Ride().detours->BeginDetour(gameflow::DetourType::FuelStation);
        const Vector3 pump = Ride().detours->UpdatePlace().value_or(Vector3());
        Ride().detours->EndDetour(gameflow::DetourType::FuelStation);
        EXPECT_LT(Distance(pump, bay.GetPosition()), 60.0f) << "to another station";
        return gameflow::BusWay::Find(pump, bay.GetPosition()).length;
    };
    owned = "his own";
    EXPECT_LT(getWayFromPump(), 40.0f);
    body.Teleport(bay.TransformPoint({8, 0.3f, -42}), bay.GetRotation()); // into the lane beside it
    Wait(0.5);
    EXPECT_GT(getWayFromPump(), 40.0f);
    owned.clear();
    const auto workshops = Scenes::FindAll<facilities::RepairBayItem>();
    int ways = 0;
    for (const Ref<facilities::PetrolBunkItem>& pump : Ride().stations->GetPetrolBunkItems()) {
        const Vector3 place = pump->stopMarker->GetObject().GetPosition();
        const gameflow::BusWay way = gameflow::BusWay::Find(entry, place);
        if (way.length < infinity && Ride().stations->IsBehindWorkshop(*pump)) {
            ++ways;
            EXPECT_TRUE(std::ranges::any_of(workshops, [&](const Ref<facilities::RepairBayItem>& workshop) {
                return way.GetDistanceTo(workshop->stopMarker->GetObject().GetPosition()) < 1.0f;
            })) << "he doesn't come by the mechanic";
        }
    }
    EXPECT_GT(ways, 0);

    halt(0.04f);
    EXPECT_TRUE(Sees("Your bus is already clean!"));
    Tap("Ok");
    EXPECT_TRUE(Ride().attention->IsFree());

    career::PlayerData::Instance()->cash = 6000;
    halt(0.8f);
    EXPECT_TRUE(Sees("DIRTY"));
    EXPECT_FALSE(Sees("km/h"));
    Tap("6,400");
    Wait();
    EXPECT_TRUE(Sees("DIRTY")) << "he hasn't that much";
    PressBack();
    EXPECT_TRUE(Sees("km/h"));
    EXPECT_TRUE(Ride().attention->IsFree());
    EXPECT_EQ(GetCash(), 6000);
    EXPECT_NEAR(dirt.GetVisibility(), 0.8f, 1e-4f);

    career::PlayerData::Instance()->cash = 20000;
    halt(0.8f);
    facilities::PlayerParameter& needs = *Ride().driver->needs;
    needs.GetObject().SetActive(true);
    const float food = needs.GetAmount(facilities::PlayerParameterType::Hungry);
    TapTwice("6,400"); // an impatient player
    EXPECT_EQ(GetCash(), 13600);
    EXPECT_GT(dirt.GetVisibility(), 0.5f) << "the brushes have just begun";
    AwaitWords("WASH COMPLETE", 40);
    Wait();
    EXPECT_FALSE(Ride().wash->IsWashing()) << "the gantry still rolls";
    EXPECT_NEAR(needs.GetAmount(facilities::PlayerParameterType::Hungry), food, 0.005f) << "the hour stands still";
    Tap("Take your bus");
    EXPECT_TRUE(Ride().attention->IsFree());
    EXPECT_NEAR(dirt.GetVisibility(), 0.0f, 1e-4f);
    EXPECT_EQ(GetCash(), 13600);

    halt(0.8f); // and once by somebody who doesn't want to wait
    Tap("6,400");
    AwaitWords("WASHING", 2);
    PressBack();
    EXPECT_TRUE(Ride().attention->IsFree());
    EXPECT_FALSE(Ride().wash->IsWashing());
    EXPECT_NEAR(dirt.GetVisibility(), 0.0f, 1e-4f);
    EXPECT_EQ(GetCash(), 7200);
    EXPECT_TRUE(Sees("km/h"));

    driver.SetResting(false);
    const float start = driver.GetDistance();
    Await("the bus drives on", 60, [&] { return driver.GetDistance() > start + 100.0f; });
    EXPECT_EQ(Ride().GetState(), GameState::Playing);
    EXPECT_EQ(log.CountErrors(), 0);
}

TEST_F(CareOnTheWay, WhoMissedTheEntryToAStationIsTowedBeforeItOrToItsPumps) {
    gameflow::RideDriver& driver = BeginRide();
    const auto& pumps = Ride().stations->GetPetrolBunkItems();
    const auto isOnTheWay = [](const Ref<facilities::PetrolBunkItem>& pump) {
        return Ride().gps->MeasureWay(pump->stopMarker->GetObject().GetPosition()) < 400.0f;
    };
    Await("a fuel station is near", 300, [&] { return std::ranges::any_of(pumps, isOnTheWay); });
    Ride().detours->BeginDetour(gameflow::DetourType::FuelStation);
    const Vector3 pump = Ride().destination->DestinationPosition;
    driver.GiveBack();
    DrivePast(pump);
    Ride().detours->PutBusBack();
    Wait(2);
    EXPECT_LT(Ride().gps->MeasureWay(pump), 200.0f);

    DrivePast(pump);
    Condition().SetCondition(Condition().GetCapacity()); // so that a workshop has nothing to do
    career::PlayerData::Instance()->cash = 9000;
    AskForTow();
    Tap("5,000");
    Await("the pump asks how much he wants", 10,
          [] { return Ride().attention->IsTakenBy(gameflow::Distraction::Pump); });
    EXPECT_FALSE(Sees("NEED REPAIR"));
    EXPECT_EQ(GetCash(), 4000);
    Wait();
    TapIcon("Close");
    Ride().detours->PutBusBack();
    Wait(3);
    const int lane = gameflow::FindLane(Bus().GetObject().GetPosition());
    EXPECT_FALSE(traffic::IsInYard(*traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery(), lane))
        << "he wants nothing more there";
}

TEST_F(CareOnTheWay, WhoPassedTheRestStopIsPutBackBeforeItAndLedThere) {
    const Vector3 stop = DriveToRestStop();
    DrivePast(stop);
    const Vector3 behind = Bus().GetObject().GetPosition();
    AwaitWords("You have passed the rest stop. Esc", 20);
    EXPECT_FALSE(Ride().destination->GetNeedToVisitRestStop());
    Ride().detours->PutBusBack();
    Wait(3);
    EXPECT_LT(Ride().gps->MeasureWay(stop), 350.0f);
    EXPECT_EQ(Ride().detours->GetCurrentDetour(), gameflow::DetourType::RestStop);
    EXPECT_TRUE(Ride().detours->IsBeyondRestStop(behind)); // a tow truck rather takes him elsewhere
    EXPECT_FALSE(Ride().detours->IsBeyondRestStop(Bus().GetObject().GetPosition()));

    Ride().detours->BeginDetour(gameflow::DetourType::FuelStation); // for which the rest stop comes first
    Wait(3);
    ASSERT_EQ(Ride().detours->GetCurrentDetour(), gameflow::DetourType::RestStop);
    DrivePast(stop);
    Await("he is led to the pumps", 20,
          [] { return Ride().detours->GetCurrentDetour() == gameflow::DetourType::FuelStation; });
    Ride().detours->PutBusBack();
    Wait(3);
    EXPECT_EQ(Ride().detours->GetCurrentDetour(), gameflow::DetourType::RestStop);
    Ride().checkPoints->GetSerializer()->KeepNow();
    EXPECT_FALSE(gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem->soFar.isRestDone)
        << "who leaves the ride now isn't led there later";
}

// From the bay he gets onto the road beside it: the box in which he has stood means nothing any more.
TEST_F(CareOnTheWay, WhoIsPutBackAfterTheRestIsLedOnFromThere) {
    gameflow::RideDriver& driver = BeginRide(1, true);
    Play(RideSteps::DriveUntil("the bus stands at the rest stop", &RideSteps::IsAtRestStop));
    Play(RideSteps::OpenDoor());
    Play(RideSteps::AwaitCommission());
    Play(RideSteps::TakeCommission());
    driver.GiveBack();
    Ride().detours->PutBusBack();
    Wait(4);
    EXPECT_FALSE(Sees("Wrong lane!"));
}

// The only station may lie behind it. What is left of the way is known at once, and no longer changes while he stands.
TEST_F(CareOnTheWay, WhoIsTowedBeyondTheRestStopCanGoBackToIt) {
    gameflow::RideDriver& driver = BeginRide(1, true);
    Await("the rest stop is near", 400, [] {
        return Ride().detours->GetCurrentDetour() == gameflow::DetourType::RestStop &&
               Ride().gps->MeasureWay(Ride().destination->DestinationPosition) < 300.0f;
    });
    const Vector3 stop = Ride().destination->DestinationPosition;
    driver.GiveBack();
    const gameflow::BusWay way = gameflow::BusWay::Find(stop, Ride().destination->GetRouteEnd());
    constexpr float behind = 400.0f; // metres
    ASSERT_GT(way.length, behind + 20.0f);
    const Vector3 place = way.GetPlace(behind);
    Ride().checkPoints->TowTo(place, Quaternion::LookRotation(way.GetPlace(behind + 5.0f) - place));
    Wait(6);
    std::set<float> shares;
    const auto counting =
        vehicle::BusEvents::OnTripProgressUpdated.Add([&](float share) { shares.insert(std::round(share * 1000.0f)); });
    AwaitWords("You have passed the rest stop. Esc", 20);
    EXPECT_LE(shares.size(), 2U) << "it runs by itself";
    vehicle::BusEvents::OnTripProgressUpdated.Remove(counting);

    Ride().detours->PutBusBack();
    Wait(3);
    EXPECT_LT(Ride().gps->MeasureWay(stop), 350.0f);
    EXPECT_EQ(Ride().detours->GetCurrentDetour(), gameflow::DetourType::RestStop);
}

// Nothing leads there from the wrong side of the median; and who has really passed it may come back to its box.
TEST_F(CareOnTheWay, ARestStopIsPassedOnlyBehindItAndStillLetsPassengersOutThen) {
    const Vector3 stop = DriveToRestStop();
    const SceneObject& bus = Bus().GetObject();
    const gameflow::BusWay there = gameflow::BusWay::Find(bus.GetPosition(), stop);
    for (float along = 0.0f; along + 2.0f < there.length; along += 4.0f) {
        const Quaternion ahead = Quaternion::LookRotation(there.GetPlace(along + 2.0f) - there.GetPlace(along));
        for (const float aside : {-1.5f, 1.5f}) { // lanes fork there, and some lead to the other side of the platform
            bus.GetComponent<Body>()->Teleport(there.GetPlace(along) + ahead * Vector3{aside, 0.3f, 0}, ahead);
            EXPECT_LT(Ride().gps->MeasureWay(stop), infinity) << along << " m on, " << aside << " m aside";
        }
    }
    bus.GetComponent<Body>()->Teleport(there.GetPlace(0),
                                       Quaternion::LookRotation(there.GetPlace(5) - there.GetPlace(0)));
    const Vector3 forward = bus.GetForward();
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> around;
    roads->GetWaypointsInRadius(bus.GetPosition(), 30, around, {.typeMask = traffic::WaypointType::Vehicle});
    const auto comesTowards = std::ranges::find_if(
        around, [&](int lane) { return Dot(roads->TryGetWaypoint(lane)->GetForward(), forward) < -0.9f; });
    ASSERT_NE(comesTowards, around.end());
    Body& body = *bus.GetComponent<Body>();
    const auto haltAt = [&](Vector3 place, Quaternion rotation) {
        body.SetVelocity({});
        body.Teleport(place + Vector3{0, 0.3f, 0}, rotation);
    };
    haltAt(roads->TryGetWaypoint(*comesTowards)->worldPosition, bus.GetRotation());
    ASSERT_EQ(Ride().gps->MeasureWay(stop), infinity);
    Wait(10);
    EXPECT_TRUE(Ride().destination->GetNeedToVisitRestStop());
    EXPECT_FALSE(Sees("You have passed the rest stop"));
    const Vector3 beside = bus.GetPosition();
    Ride().detours->PutBusBack();
    Wait(3);
    EXPECT_LT(Distance(bus.GetPosition(), beside), 60.0f) << "he was spared the way to the rest stop";
    EXPECT_LT(Ride().gps->MeasureWay(stop), infinity);

    DrivePast(stop);
    AwaitWords("You have passed the rest stop", 20);
    const int lane = gameflow::FindLane(stop);
    const int aboard = Bus().GetCurrentPassengerCount();
    haltAt(stop, Quaternion::LookRotation(roads->TryGetWaypoint(lane)->GetForward()));
    Await("the door may be opened", 15, [] { return Bus().CanOpenDoor(); });
    PressDoorButton();
    Await("somebody has got out", 60, [&] { return Bus().GetCurrentPassengerCount() < aboard; });
}

// He loses his way. And as on a winding road its tile has come, and goes once more before he is there.
TEST_F(CareOnTheWay, WhoGetsFartherFromTheRestStopAheadIsStillLedThere) {
    gameflow::RideDriver& driver = BeginRide(1, true);
    const SceneObject& bus = Bus().GetObject();
    Await("the bus is on the tile before it", 300, [] { return Ride().checkPoints->GetTerrainIDIndex() == 1; });
    const Vector3 place = bus.GetPosition();
    const Quaternion rotation = bus.GetRotation();
    const auto isLedThere = [] { return Ride().detours->GetCurrentDetour() == gameflow::DetourType::RestStop; };
    Await("the rest stop's tile has come", 400, isLedThere);
    driver.SetResting(true);
    Body& body = *bus.GetComponent<Body>();
    const Vector3 left = bus.GetPosition(); // across the median and off the road, from where no way leads there
    body.Teleport(bus.TransformPoint({30, 0.4f, 0}), bus.GetRotation() * Quaternion::Euler(0, 90, 0));
    World::StepFor(4, [&] {
        body.SetVelocity(bus.GetForward() * 2.0f);
        return false;
    });
    Ride().detours->PutBusBack();
    Wait(3);
    EXPECT_LT(Distance(bus.GetPosition(), left), 100.0f) << "he was spared the way to the rest stop";
    EXPECT_LT(Ride().gps->MeasureWay(Ride().rest->GetPlaces().front()), infinity) << "he still stands in the field";
    EXPECT_TRUE(isLedThere());

    body.Teleport(place + Vector3{0, 0.3f, 0}, rotation);
    Await("the tile has gone", 60, [] { return !Ride().rest->IsAnyLoaded(); });
    Wait(8);
    EXPECT_TRUE(Ride().destination->GetNeedToVisitRestStop());
    EXPECT_FALSE(Sees("You have passed the rest stop"));
    driver.SetResting(false);
    Rest();
    EXPECT_FALSE(Ride().destination->GetNeedToVisitRestStop());
}

// He keeps the throttle down.
TEST_F(CareOnTheWay, WhoDrivesOverAFieldGetsSlowHearsItAndIsOfferedTheWayBack) {
    gameflow::RideDriver& driver = BeginRide(1);
    const float start = driver.GetDistance();
    Await("the bus is on a highway", 300,
          [&] { return driver.GetDistance() > start + 900.0f && Bus().GetCurrentSpeed() > 45.0f; });
    const auto voices = Scenes::FindFirst<people::PassengerVoiceSystem>();
    std::set<std::string> protests;
    for (const people::DialogueLine& line : voices->reactionPack->offRoadReactions) {
        protests.insert(line.subtitleText);
    }
    int heard = 0;
    people::PassengerVoiceSystem::OnDialogueTriggered.Add(
        voices.Get(), [&](const std::string& text, float /*seconds*/) { heard += protests.contains(text) ? 1 : 0; });

    EXPECT_FALSE(Ride().care->TryOfferWayBack("")) << "a bus that drives itself finds back";
    driver.GiveBack();
    Await("he has the wheel for himself", 10, [&] { return !driver.IsActiveAndEnabled(); }); // else it leads him back
    Input::InjectKey(Key::W, true);
    const SceneObject& bus = Bus().GetObject();
    const Vector3 field = bus.GetPosition() - bus.GetRight() * 16 + Vector3{0, 0.5f, 0};
    Bus().GetComponent<Body>()->Teleport(field, bus.GetRotation());
    Await("somebody protests", 8, [&] { return heard > 0; });
    AwaitWords("Your bus has left the road", 12);
    Input::InjectKey(Key::W, false);
    EXPECT_LT(Bus().GetCurrentSpeed(), 40.0f);
    Wait();
    Tap("Yes");
    Await("the bus is on the road again", 10, [] { return Ride().attention->IsFree() && !Ride().ground->IsOffRoad(); });
}

} // namespace
} // namespace rides
