#include "game/devtools/testlab/RideSteps.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/facilities/rest/CommissionScreenController.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/ui/console/TapCommand.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/vehicle/BusController.h"

#include <stdexcept>

using namespace engine;
using gameflow::BundleSceneLoader;
using gameflow::GameManager;
using gameflow::GameState;
using ui::RideKey;
using ui::TapWords;
using vehicle::BusController;
using vehicle::BusState;

namespace devtools {

void RideSteps::Log(const std::string& phase, const std::string& detail) {
    const std::string line = "[TestLab] " + phase + ": " + detail;
    const bool wasEnabled = engine::Log::IsEnabled();
    const LogLevel lowest = engine::Log::GetLowestLevel();
    engine::Log::SetEnabled(true); // the game switches it off
    engine::Log::SetLowestLevel(LogLevel::Info);
    engine::Log::Write(phase == "fail" ? LogLevel::Error : LogLevel::Info, line);
    engine::Log::SetLowestLevel(lowest);
    engine::Log::SetEnabled(wasEnabled);
}

bool RideSteps::Sees(std::string_view words) { return bool(ui::FindShownText(words)); }

Ref<BusController> RideSteps::FindBus() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    return ride && ride->bus->TruckTransform ? ride->bus->TruckTransform->GetComponent<BusController>()
                                             : Ref<BusController>();
}

static Ref<gameflow::RideDriver> FindDriver() {
    const Ref<BusController> bus = RideSteps::FindBus();
    return bus ? bus->GetComponent<gameflow::RideDriver>() : Ref<gameflow::RideDriver>();
}

static void SetResting(bool isResting) {
    if (const Ref<gameflow::RideDriver> driver = FindDriver()) {
        driver->SetResting(isResting);
    }
}

std::string RideSteps::DescribeRide() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    const Ref<gameflow::RideDriver> driver = FindDriver();
    return !ride
               ? "no ride"
               : Format("phase {0}, state {1}, waits for {2}", ToText(ride->GetPhase()), ToText(ride->GetState()),
                        ride->GetStep()) +
                     (driver ? Format(", the bus at {0}, {1}", driver->GetObject().GetPosition(), driver->DescribeWay())
                             : "");
}

static std::runtime_error MakeError(const std::string& step, double limit) {
    return std::runtime_error(
        Format("\"{0}\" didn't come within {1:F0} s ({2})", step, limit, RideSteps::DescribeRide()));
}

Routine RideSteps::Await(std::string step, double limit, Condition isDone) {
    constexpr double glance = 0.1; // seconds; to read all that is shown takes long
    const double end = Time::GetRealNow() + limit;
    while (!isDone()) {
        if (Time::GetRealNow() > end) {
            throw MakeError(step, limit);
        }
        co_await RealSeconds(glance);
    }
}

Routine RideSteps::Press(RideKey key) {
    Input::InjectKey(ui::GetPlan(key).key, true);
    co_await NextFrame();
    Input::InjectKey(ui::GetPlan(key).key, false);
    co_await NextFrame();
}

// --- In the menu ---

// The screen of a new level may cover the menu at once.
Routine RideSteps::AwaitMenu() {
    co_await Await("the menu is there", 60, [] {
        return !GameManager::GetInstance() && !BundleSceneLoader::GetInstance()->IsLoadingScreenOpen() &&
               (Sees("Jobs") || Sees("Take Job") || Sees("You have reached master level "));
    });
}

// After a ride it opens by itself, as soon as the menu is there.
Routine RideSteps::OpenJobBoard() {
    co_await RealSeconds(1.0f);
    if (!Sees("Take Job")) {
        co_await TapWords("Jobs");
    }
    co_await SkipLengthQuestion();
}

// Who sees the quick jobs may be asked how far he wants to drive.
Routine RideSteps::SkipLengthQuestion() {
    if (Sees("Show me the board")) {
        co_await TapWords("Show me the board");
    }
}

Routine RideSteps::ConfirmJob() {
    for (const char* step : {"Take Regular Job", "Confirm", "Start Trip"}) { // the last two are of a contract
        if (Sees(step)) {
            co_await TapWords(step);
        }
    }
}

Routine RideSteps::TakeJob() {
    co_await OpenJobBoard();
    co_await TapWords("Take Job");
    co_await ConfirmJob();
}

Routine RideSteps::AwaitRide() {
    co_await Await("the ride has loaded", 120, [] {
        return GameManager::GetInstance() && GameManager::GetInstance()->GetState() == GameState::EngineStartWait &&
               !BundleSceneLoader::GetInstance()->IsLoadingScreenOpen();
    });
}

// --- From stand to stand ---

Routine RideSteps::StartEngine() {
    co_await TapWords("Start engine");
    co_await Await("the engine has started", 30, [] { return GameManager::GetInstance()->HasRideStarted(); });
}

Routine RideSteps::Board() {
    co_await AwaitFirstStand();
    co_await OpenDoor();
    co_await SetOut();
}

Routine RideSteps::AwaitFirstStand() {
    constexpr double fromDepot = 300.0; // it comes over a crossing
    co_await Await("the bus stands at the first stand", fromDepot,
                   [] { return FindBus()->HasState(BusState::AtDeparturePoint) && FindBus()->CanOpenDoor(); });
}

Routine RideSteps::OpenDoor() {
    co_await Press(RideKey::Doors);
    co_await Await("the door is open", 5, [] { return FindBus()->IsDoorOpen(); });
    SetResting(true);
}

Routine RideSteps::SetOut() {
    co_await Await("all are aboard", 240, [] { return Sees("Start trip"); });
    co_await TapWords("Start trip");
    co_await Press(RideKey::Doors);
    co_await Await("the door is closed", 5, [] { return !FindBus()->IsDoorOpen(); });
    SetResting(false);
}

bool RideSteps::IsAtRestStop() { return FindBus()->IsParkedAtRestStopAndNotReadyToLeave() && FindBus()->CanOpenDoor(); }

bool RideSteps::HasArrived() { return FindBus()->HasState(BusState::AtTerminusPoint) && FindBus()->CanOpenDoor(); }

// Closes first whatever else is open.
static Routine AskForWayBack() {
    for (int menus = 0; menus < 3 && !RideSteps::Sees("Back to the road"); ++menus) {
        co_await RideSteps::Press(RideKey::Pause);
        co_await RealSeconds(0.6);
    }
    co_await TapWords("Back to the road");
}

Routine RideSteps::DriveUntil(std::string step, Condition isDone) {
    constexpr double longestWay = 1800.0; // seconds
    constexpr double longestStandstill = 90.0;
    constexpr float least = 15.0f; // metres; a bus that rocks to and fro doesn't get on
    const double end = Time::GetRealNow() + longestWay;
    double lastMove = Time::GetRealNow();
    Vector3 lastPlace = FindBus()->GetObject().GetPosition();
    while (!isDone()) {
        if (Time::GetRealNow() > end) {
            throw MakeError(step, longestWay);
        }
        if (ui::CommonPopup::GetInstance()->GetConfirmationScreen()->IsOpen() && Sees("SKIP")) {
            co_await TapWords("SKIP"); // the bus was about to break down
        }
        const auto isFuelOffered = [] {
            return GameManager::GetInstance()->attention->IsTakenBy(gameflow::Distraction::Pump);
        };
        if (isFuelOffered() && Sees("Out of fuel")) {
            co_await TapWords(" free");
            co_await Await("the advertisement for it is over", 60, [=] { return !isFuelOffered(); });
        }
        const Vector3 place = FindBus()->GetObject().GetPosition();
        if (Distance(place, lastPlace) > least) {
            lastMove = Time::GetRealNow();
            lastPlace = place;
        } else if (Time::GetRealNow() - lastMove > longestStandstill) {
            std::string others;
            Console::Run(Format("traffic.near {0} {1} 25", place.x, place.z), others);
            Log("stuck", DescribeRide() + "; " + others);
            lastMove = Time::GetRealNow();
            co_await AskForWayBack();
        }
        co_await NextFrame();
    }
}

// --- Money ---

Routine RideSteps::AwaitCommission() {
    co_await Await("all are back from their rest", 300, [] { return Sees("Commission"); });
}

Routine RideSteps::TakeCommission() {
    co_await ui::TapOn(GameManager::GetInstance()->rest->_commissionScreenController->_totalCommissionText);
}

Routine RideSteps::AwaitPay() {
    co_await Await("the pay is shown", 120, [] { return Sees("Collect "); });
}

Routine RideSteps::TakePay() {
    co_await RealSeconds(1.0f); // the button takes no hasty tap
    co_await TapWords("Collect ");
    co_await AwaitMenu();
}

// --- Console ---

static Routine BoardByItself() {
    gameflow::RideDriver::TakeWheel();
    co_await RideSteps::Board();
}

void AddBoardCommand() {
    Console::Add("ride.board",
                 "the bus drives to its first stand by itself, lets everybody in and sets out; the taps after it wait",
                 [](const std::vector<std::string>&) {
                     ui::RunInTurn("ride.board", BoardByItself());
                     return std::string();
                 });
}

} // namespace devtools
