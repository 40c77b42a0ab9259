#include "game/gameflow/tutorial/FirstTutorialEvent.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/vehicle/VehicleController.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/end/EndScreenControllerV2.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/AutopilotCinematicLink.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/CinematicFeatureGate.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/ui/guide/SimpleGuide.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/hud/BoardingScreenController.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"

#include <algorithm>
#include <map>

using namespace engine;
using analytics::AnalyticsManagerWrapper;
using analytics::ProgressionEventArgs;
using analytics::ProgressionStatus;
using career::PlayerData;
using foundation::CashFormatUtility;

namespace gameflow {

COMPONENT_CODE(FirstTutorialEvent)

static void Report(const std::string& step) {
    AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::OnboardingStepEventArgs{
        .stepName = step, .timeSinceInstallSec = PlayerData::GetSecondsSinceInstall()});
}

void FirstTutorialEvent::Bind() {
    GetRide().stops->OnCheckpoint.Add(this, &FirstTutorialEvent::ReportCheckpoint);
    if (GetRide()._gameData->IsTutorial()) { // later she has no lessons, only hints
        GetRide().screen->Add(RidePanel::Lesson, *guide);
    }
}

void FirstTutorialEvent::Tick() {
    if (_hasBegun || !GetRide()._gameData->IsTutorial() || GetRide().GetState() != GameState::EngineStartWait) {
        return;
    }
    _hasBegun = true;
    StartRoutine(ReportLastDoor());
    StartRoutine(AwaitEnd());
    if (!GetRide().IsResumed()) { // else he knows all this
        StartRoutine(Teach());
    }
}

Routine FirstTutorialEvent::Teach() {
    const Ref<vehicle::BusController> bus = GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>();
    Report("level_0_start");
    AnalyticsManagerWrapper::GetInstance().LogEvent(
        ProgressionEventArgs::Log(ProgressionStatus::Start, "Tutorial", "FirstRide"));
    guide->Ask(ui::ForHands("Tap the ignition to start your bus.", "Press {Engine} to start your bus."));
    co_await Until([this] { return GetRide().GetState() != GameState::EngineStartWait; });
    Report("level_0_engine_start");
    guide->Leave();
    co_await Until([this] { return GetRide().attention->IsTakenBy(Distraction::CameraShot); });
    co_await Until([this] { return GetRide().attention->IsFree(); }); // the camera has come round
    co_await ChooseGears();

    co_await AwaitOpenDoor(bus);
    Report("first_door_open");
    guide->Leave();
    const auto boarding = GetRide().hudController->GetComponent<vehicle::BusHUDController>()->_boardingScreenController;
    co_await Until([this, boarding] { return GetRide().destination->IsSourceBoardingDone() && !boarding->IsOpen(); });
    guide->Ask("Close the doors before moving.");
    co_await Until([bus] { return !bus->IsDoorOpen(); });
    Report("first_door_close");
    guide->Ask(ui::ForHands(
        "Now follow the arrows. {Throttle} {SteerLeft} {Brake} {SteerRight} drive, or the pedals and the wheel.",
        "Now follow the arrows. {Throttle} drives, {Brake} brakes, {SteerLeft} and {SteerRight} steer.",
        "Now follow the arrows. The right trigger drives, the left one brakes."));
    co_await Until([this] { return GetRide().bus->GetVehicleController()->GetSpeed() > 1.0f; });
    Report("level_0_accelerator_pressed");
    guide->Say({"They are waiting for you up there!"});
    co_await TellOfSelfDriving();
}

// Where the road is long and straight enough that he may want to look on. He may have found it out himself.
Routine FirstTutorialEvent::TellOfSelfDriving() {
    bool knowsIt = !CinematicFeatureGate::IsEnabled();
    co_await Until([this, &knowsIt] {
        knowsIt |= GetRide().cinematic->IsOn();
        return knowsIt || (GetRide().checkPoints->GetSerializer()->IsOnHighway() && GetRide().attention->IsFree() &&
                           !guide->IsSpeaking());
    });
    if (!knowsIt) {
        guide->Say({ui::ForHands("A long road! Tap the steering wheel up there, and the bus drives by itself.",
                                 "A long road! Press {SelfDriving}, and the bus drives by itself.")});
    }
}

// Who rolls out of the box instead reads how to come back into it.
Routine FirstTutorialEvent::AwaitOpenDoor(Ref<vehicle::BusController> bus) {
    while (!bus->IsDoorOpen()) {
        const bool isInBox = bus->CanOpenDoor();
        if (isInBox) {
            guide->Ask("Open the doors. Don’t make them wait — time is money!");
        } else {
            guide->Leave();
        }
        co_await Until([bus, isInBox] { return bus->IsDoorOpen() || bus->CanOpenDoor() != isInBox; });
    }
}

Routine FirstTutorialEvent::ChooseGears() {
    const Ref<ui::CanvasScreenControllerSO> screens = ui::GetScreenController("Ride");
    GetRide().attention->Take(Distraction::Gearbox, [screens] {
        screens->UpdateScreen(ui::screens::gears, ui::ScreenParameter::CloseAdditive()); // the present one stays
    });
    screens->UpdateScreenAsync(ui::screens::gears, ui::ScreenParameter::OpenAdditive());
    co_await Until([screens] { return screens->IsScreenOpened(ui::screens::gears); });
    co_await Until([screens] { return !screens->IsScreenOpened(ui::screens::gears); });
    GetRide().attention->Release(Distraction::Gearbox);
}

// For the passengers to get out.
Routine FirstTutorialEvent::ReportLastDoor() {
    const Ref<vehicle::BusController> bus = GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>();
    co_await Until([bus] { return bus->HasState(vehicle::BusState::AtTerminusPoint) && bus->IsDoorOpen(); });
    Report("bus_stop_door_open");
}

Routine FirstTutorialEvent::AwaitEnd() {
    co_await Until([this] { return GetRide().GetState() == GameState::RideCompleted; });
    AnalyticsManagerWrapper::GetInstance().LogEvent(
        ProgressionEventArgs::Log(ProgressionStatus::Complete, "Tutorial", "FirstRide"));
    Report("level_0_complete");
    AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::TutorialCompleteEventArgs{
        .timeSinceInstallSec = PlayerData::GetSecondsSinceInstall(),
        .hqState = std::string(ToText(PlayerData::Instance()->onBoardingStep)),
        .cloudSaveChoice = StoredSettings::GetText("zel_cloud_save_choice", "unavailable")});
    co_await PraisePay();
    Report("level_0_continue_clicked");
}

// Once all of it has been counted, and beside it.
Routine FirstTutorialEvent::PraisePay() {
    constexpr Vector2 besideThePaper{-300.0f, 746.0f}; // and above the page's headline
    const Ref<ui::CanvasScreenControllerSO> screens = ui::GetScreenController("Ride");
    const Ref<RideRewards> rewards = GetRide().end->rewards;
    co_await Until([&] {
        const auto screen = screens->TryGetScreen<EndScreenControllerV2>(ui::screens::rideEnd);
        return screen && screen->continueButton->GetObject().IsActive();
    });
    const int pay = std::max(rewards->GetEndScreenInput().GetRemainingCash(), 0);
    guide->SayAt(besideThePaper, Format("You earned {0} cash. The better you drive, the more you earn!",
                                        CashFormatUtility::ToCashFormat(pay)));
    co_await Until([&] { return rewards->IsRewardTaken(); });
    guide->Leave();
}

// The checkpoints that all rides report have other names in this one, whose bus has left its depot when it begins: it
// sets out from the stand.
void FirstTutorialEvent::ReportCheckpoint(const std::string& checkpoint) {
    static const std::map<std::string, const char*> steps = {{"boarding_enter", "level_0_boarding_enter"},
                                                             {"boarding_complete", "level_0_pickup_boarding"},
                                                             {"boarding_exit", "level_0_depo_exit"},
                                                             {"destination_enter", "level_0_destination_enter"},
                                                             {"destination_drop", "level_0_destination_drop"}};
    if (const auto step = steps.find(checkpoint); GetRide()._gameData->IsTutorial() && step != steps.end()) {
        Report(step->second);
    }
}

} // namespace gameflow
