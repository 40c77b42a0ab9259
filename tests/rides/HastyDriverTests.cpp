// A driver who halts wherever something is sold, presses whatever he finds, and does two things at once.

#include "engine/physics/Body.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/rest/RestStopMapItem.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/facilities/toll/TollController.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/ride/TollSystem.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/services/ads/AdController.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/ui/ride/ButtonKey.h"
#include "tests/rides/HastyFingers.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

class HastyDriver : public WholeRide {
protected:
    // Over a road that has everything, without traffic.
    static void BeginRide() {
        StartGame();
        career::PlayerData::Instance()->isFirstTime = false; // a driver with needs
        career::PlayerData::Instance()->cash = 30'000;
        gameflow::GameData& ride = *gameflow::GameData::Load();
        ride.BeginRide();
        ride.passengerCount = 6;
        gameflow::JobHandOver::TrySetCuratedRoute(2, ride);
        ride.playableRouteData.needToVisitRestStop = false;
        ride.HandOver();
        gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(2);
        Boot();
        StartEngine();
        for (const Ref<traffic::TrafficSpawnSystem>& spawner : Ride().traffic->_spawners) {
            spawner->SetMaxAgents(0);
            spawner->DespawnAll();
        }
    }

    // Boxes at pumps, wash bays, workshops, weighbridges, rest stops and booms that lie on his way.
    static std::vector<Ref<SceneObject>> FindHalts() {
        constexpr float farthest = 700.0f; // metres
        std::vector<Ref<SceneObject>> halts;
        for (const auto& marker : Scenes::FindAll<facilities::StopMarker>()) {
            halts.push_back(&marker->GetObject());
        }
        for (const auto& stop : Scenes::FindAll<facilities::RestStopMapItem>()) {
            halts.push_back(&stop->_restStopPoint->GetBay());
        }
        for (const auto& plaza : Ride().tolls->GetTollControllers()) {
            for (const auto& lane : plaza->_tollPointReference->tollStopPointDatas) {
                halts.push_back(lane.stopPoint);
            }
        }
        std::erase_if(halts, [](const Ref<SceneObject>& halt) {
            const Vector3 place = halt->GetPosition();
            return Ride().gps->MeasureWay(place) > farthest ||
                   gameflow::BusWay::Find(place, Ride().destination->DestinationPosition).length == infinity;
        });
        return halts;
    }

    static void HaltSomewhere(Random& random) {
        const std::vector<Ref<SceneObject>> halts = FindHalts();
        if (halts.empty() || Bus().IsDoorOpen() || Time::GetScale() == 0 || Bus().GetComponent<Body>()->IsKinematic()) {
            return;
        }
        const SceneObject& place = *halts[static_cast<std::size_t>(random.Range(0, static_cast<int>(halts.size())))];
        Log::Info("[Hasty player] halts at " + place.GetPath());
        Ride().checkPoints->TowTo(place.GetPosition(), place.GetRotation());
        Wait(2);
    }

    static void DoSomething(Random& random) {
        constexpr Key keys[] = {Key::Escape, Key::F, Key::M, Key::T, Key::Tab, Key::R, Key::Enter};
        const int kind = random.Range(0, 10);
        if (kind == 0) {
            HaltSomewhere(random);
        } else if (kind < 4) {
            const Key key = keys[random.Range(0, static_cast<int>(std::size(keys)))];
            Log::Info("[Hasty player] presses " + std::string(ToText(key)));
            PressKey(key);
        } else if (kind == 4) {
            Log::Info("[Hasty player] calls the tow service");
            PressKey(Key::Tab);
            Wait(0.4);
            PressKey(Key::T);
        } else {
            PressAnyButton(random, {"Start again", "Give up the ride", "Brake", "Engine"}); // another story
        }
        World::StepFor(random.Range(0.0f, 1.5f));
    }

    static std::string GetShownWords() {
        std::string words;
        for (const Ref<Label>& label : Scenes::FindAll<Label>()) {
            words += GroupState::At(label->GetObject()).alpha > 0.5f ? label->GetLayout().plainText + " " : "";
        }
        return words;
    }

    static std::string GetDistractions() {
        std::string names;
        for (int value = 0; value <= static_cast<int>(gameflow::Distraction::Cinematic); ++value) {
            const auto distraction = static_cast<gameflow::Distraction>(value);
            names += Ride().attention->IsTakenBy(distraction) ? std::string(ToText(distraction)) + " " : "";
        }
        return names;
    }

    // What anybody would try who wants to drive on.
    static void GoOn() {
        const auto drives = [] {
            return Ride().attention->IsFree() && Time::GetScale() == 1 && Sees("km/h") && !Sees("Back to the road") &&
                   !services::AdController::IsFullscreenAdShowing();
        };
        const auto keepsDriving = [&] { // also when what he has begun has come to its end
            return World::StepFor(4, drives) && !World::StepFor(3, [&] { return !drives(); });
        };
        for (int tries = 0; tries < 40 && !keepsDriving(); ++tries) {
            const std::array answers = {"SKIP", "Take your bus", "Okay", "Ok", "OK", "Drive on", "Start trip"};
            const auto answer = std::ranges::find_if(answers, [](const char* words) { return Sees(words); });
            Log::Info("[Hasty player] answers " + std::string(answer != answers.end() ? *answer : "nothing"));
            if (answer != answers.end()) {
                Tap(*answer);
            } else if (Sees("Commission")) {
                Input::InjectTap(GetMiddle(*Ride().rest->_commissionScreenController->_totalCommissionText));
            } else if (ui::ButtonKey::IsAwaited(Key::Escape) || Sees("Settings") ||
                       Ride().attention->IsTakenBy(gameflow::Distraction::Photo)) {
                PressBack();
            } else if (Ride().attention->IsTakenBy(gameflow::Distraction::Cinematic)) {
                PressKey(Key::Y);
            }
        }
        if (Bus().IsDoorOpen()) {
            PressDoorButton();
        }
        ASSERT_TRUE(drives()) << "he can't get rid of " << GetDistractions() << "\"" << GetShownWords() << "\"";
    }
};

TEST_F(HastyDriver, CanAlwaysDriveOn) {
    for (int seed = 1; seed <= 3; ++seed) {
        SCOPED_TRACE(seed);
        BeginNewGame(static_cast<std::uint64_t>(seed));
        career::PreparePlayer();
        BeginRide();
        const LogRecorder log;
        gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
        Board(driver);
        const int aboard = Bus().GetCurrentPassengerCount();
        Random random(static_cast<std::uint64_t>(seed));
        for (int tile = 1; tile <= 4; ++tile) {
            Await("the next tile is reached", 400, [&] { return Ride().checkPoints->GetTerrainIDIndex() >= tile; });
            driver.SetResting(true);
            Ride().care->PlayerBusConditionTracker->SetCondition(50);
            Bus().GetComponent<garage::VehicleDirt>()->SetVisibility(0.7f);
            FuelTank& tank = *Bus().GetComponent<FuelTank>();
            tank.amount = 0.5f * tank.capacity;
            HaltSomewhere(random);
            for (int i = 0; i < 20 && GameManager::GetInstance() && !World::IsQuitting(); ++i) {
                DoSomething(random);
            }
            ASSERT_TRUE(GameManager::GetInstance());
            GoOn();
            if (HasFatalFailure()) {
                return;
            }
            EXPECT_EQ(Bus().GetCurrentPassengerCount(), aboard);
            Ride().rest->CancelBreak(); // he goes nowhere else any more
            Ride().detours->EndDetour(gameflow::DetourType::FuelStation);
            gameflow::RideDriver::TakeWheel().SetResting(false); // after a film the player has it
            const float halt = driver.GetDistance();
            Await("the bus drives on", 60, [&] { return driver.GetDistance() > halt + 30.0f; });
        }
        EXPECT_LE(GetCash(), 30'000);
        EXPECT_EQ(log.CountErrors(), 0);
    }
}

} // namespace
} // namespace rides
