#include "game/gameflow/ride/DetourQuestions.h"

#include "engine/assets/Resources.h"
#include "game/facilities/detours/ReRouteUI.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourGoal.h"
#include "game/gameflow/ride/DetourOffers.h"
#include "game/gameflow/ride/DetourPlaces.h"
#include "game/gameflow/ride/DetourWay.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/ride/WayToRestStop.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/GamePlayerNotificationDataSO.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/PassengerDetailsController.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"
#include "game/world/routes/DrivingTime.h"

using namespace engine;
using facilities::ReRouteType;

namespace gameflow {

// The question counts for more than the way that can be called off, and covers it.
void DetourQuestions::AddToScreen() {
    const auto add = [this](RidePanel panel, bool isQuestion) {
        GetRide().screen->Add(
            panel, [=, this] { return isQuestion ? _card->IsAsking() : _card->IsLeading(); },
            [=, this](bool isHidden) {
                if (_card->IsAsking() == isQuestion) {
                    _card->SetHidden(isHidden);
                }
            });
    };
    add(RidePanel::Question, true);
    add(RidePanel::Detour, false);
}

bool DetourQuestions::CanChooseWay() const {
    return GetRide().GetState() == GameState::Playing && GetRide().attention->IsDriving();
}

bool DetourQuestions::IsBusClean() const {
    const auto dirt = GetRide().bus->TruckTransform->GetComponent<garage::VehicleDirt>();
    return !dirt || dirt->IsClean();
}

// --- What he asks for ---

void DetourQuestions::Seek(DetourType station) {
    vehicle::SlideInOptionsUI::CloseAny(); // the drawer leads here, too, and would hide the question
    if (IsAsking()) {
        return;
    }
    if (!GetRide().destination->IsUnderWay()) {
        return ui::ShowToast(DestinationSystem::passengersFirst);
    }
    const bool isOnDetour = _goal.GetKind() != DetourType::None && GetRide().attention->IsDriving();
    if (!CanChooseWay() && !isOnDetour) {
        return;
    }
    if (station == _goal.GetKind()) {
        return CallOff();
    }
    if (station == DetourType::Wash && IsBusClean()) {
        return ui::ShowToast("Your bus is clean.");
    }
    if (station == _way.GetNext()) {
        return _way.TellOrder();
    }
    if (station == DetourType::Wash && _goal.GetKind() == DetourType::FuelStation) {
        return PutWashAfterFuel();
    }
    AskOrTellNoneLeft(station);
}

// He may get there from another pump only.
void DetourQuestions::PutWashAfterFuel() {
    ui::ShowToast("The fuel station comes first.");
    _offers.Add(DetourType::Wash);
    _goal.ChoosePumpAgain();
}

// --- What he is asked ---

bool DetourQuestions::IsAsking() const { return _card && _card->IsAsking(); }

void DetourQuestions::AskNext() {
    const bool drivesItself = GetRide().attention->IsTakenBy(Distraction::Cinematic);
    if (_offers.IsEmpty() || !CanChooseWay() || drivesItself || !_card || IsAsking()) {
        return;
    }
    const DetourType detour = _offers.TakeFirst();
    if (!IsStillOfUse(detour)) {
        return;
    }
    detour == DetourType::Wash ? AskOrTellNoneLeft(detour) : Ask(detour);
}

void DetourQuestions::WarnOfLowFuel() {
    ui::GamePlayNotification::OnGamePlayNotification.Raise(
        Resources::Load<ui::GamePlayerNotificationDataSO>("Ride/Notifications/LowFuel"), false);
    const bool isLedPastPumps = _goal.GetKind() == DetourType::Wash && GetRide().attention->IsDriving();
    isLedPastPumps && !IsAsking() ? Ask(DetourType::FuelStation) : _offers.Add(DetourType::FuelStation);
}

// It may have come to nothing meanwhile.
bool DetourQuestions::IsStillOfUse(DetourType detour) const {
    return detour == DetourType::RestStop ? _places.CanPlanBreak() : detour != DetourType::Wash || !IsBusClean();
}

void DetourQuestions::AskOrTellNoneLeft(DetourType station) {
    _places.IsAnyLeft(station) ? Ask(station) : _places.TellNoneLeft(station);
}

// His passengers' seats lie there as long as he looks at them.
void DetourQuestions::Ask(DetourType detour) {
    _offers.Drop(detour);
    GetRide().hudController->GetComponent<vehicle::BusHUDController>()->_passengerDetailsController->SetOpen(false);
    const std::string late = IsTimeShort() ? " (You may come late)" : "";
    if (detour == DetourType::RestStop) {
        _card->Initialize(ReRouteType::RestStop, "Go To The Nearest Rest Stop" + late);
    } else if (detour == DetourType::Wash) {
        _card->Initialize(ReRouteType::Wash, "Go To The Nearest Wash" + DescribeWayToWash() + late);
    } else {
        _card->Initialize(ReRouteType::FuelStation, "Go To The Nearest Fuel Station" + late);
    }
}

// His map tells how far it is to fuel and to a rest, but not this. Nothing where no way is known yet.
std::string DetourQuestions::DescribeWayToWash() const {
    const float toNearest = _places.MeasureToNearest(DetourType::Wash);
    const float way = toNearest < infinity ? toNearest : _places.MeasureToLaterStation();
    return way < infinity ? "\n" + GetRide().gps->DescribeWay(way) : "";
}

// No time passes while he halts, but the way there and back takes some.
bool DetourQuestions::IsTimeShort() const {
    constexpr float thereAndBack = 30.0f; // seconds
    const float onTheWay =
        (1.0f - GetRide().gps->way->GetProgress()) * world::EstimateDriving(GetRide().route->GetFullRoute());
    return GetRide()._gameData->rideDuration > 0.0f &&
           GetRide().hudController->GetComponent<vehicle::BusHUDController>()->GetTimeLeft() < onTheWay + thereAndBack;
}

static DetourType ToDetour(ReRouteType way) {
    return way == ReRouteType::RestStop      ? DetourType::RestStop
           : way == ReRouteType::Wash        ? DetourType::Wash
           : way == ReRouteType::FuelStation ? DetourType::FuelStation
                                             : DetourType::None;
}

std::vector<DetourType> DetourQuestions::ListOpen() const {
    std::vector<DetourType> open = _offers.GetAll();
    if (IsAsking()) {
        open.insert(open.begin(), ToDetour(_card->GetQuestion()));
    }
    return open;
}

// --- What he answers ---

// A rest stop may come before a station: he is told so at once.
void DetourQuestions::Answer(ReRouteType yes) {
    _toRestStop.FollowAtOnce();
    if (yes == ReRouteType::RestStop) {
        return _toRestStop.Plan();
    }
    const DetourType station = ToDetour(yes);
    if (_places.IsPastEntryOf(station) && _places.IsAnyLeft(station)) {
        ui::ShowToast("Too late to turn off here: your way leads to the next one.");
    }
    _way.Begin(station);
    _way.FollowAtOnce();
}

// Only what the button stands for: a driver who wants no fuel may still want to rest.
void DetourQuestions::CallOff() {
    if (!_way.End(DetourType::FuelStation) && !_way.End(DetourType::Wash)) {
        GetRide().rest->CancelBreak();
    }
}

void DetourQuestions::Withdraw(DetourType detour) {
    _offers.Drop(detour);
    if (IsAsking() && ToDetour(_card->GetQuestion()) == detour) {
        _card->Close();
    }
}

void DetourQuestions::WithdrawAll() {
    if (_card) {
        _offers.Clear();
        _card->Close();
        _card->ShowWay(ReRouteType::None);
    }
}

} // namespace gameflow
