#include "game/gameflow/ride/AutopilotCinematicLink.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/maths/Flat.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/cameras/SimCameraDirector.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/facilities/detours/ReRouteUI.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/facilities/intermediate/IntermediateTicketScreen.h"
#include "game/foundation/events/EventID.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CinematicFeatureGate.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/IntermediateStopSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/RideKeys.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;
using cameras::SimViewId;
using facilities::PlayerParameterType;

namespace gameflow {

COMPONENT_CODE(AutopilotCinematicLink)

static constexpr const char* noWayOn = "NoWayOn"; // a message of the ride: it names a key

std::string AutopilotCinematicLink::FindRefusal() const {
    constexpr float farthest = 25.0f; // metres
    constexpr float widest = 60.0f;   // degrees
    constexpr float ahead = 12.0f;    // metres
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    if (bus.GetComponent<vehicle::BusController>()->IsDoorOpen()) {
        return "Close the door first.";
    }
    const BusWay way =
        BusWay::FindAhead(bus.GetPosition(), bus.GetForward(), FindLane(GetRide().destination->DestinationPosition));
    if (way.places.size() < 2) {
        const bool isBeside = Distance(bus.GetPosition(), GetRide().destination->DestinationPosition) < farthest;
        return isBeside ? "The place is right beside you. Back up a little first." : noWayOn;
    }
    const float distance = Flat(way.places.front() - bus.GetPosition()).Length();
    if (distance > farthest) {
        return Format("Too far from the route ({0:F0} m). Drive back onto the road.", distance);
    }
    const float turn = Angle(Flat(bus.GetForward()), Flat(way.GetPlace(ahead) - way.places.front()));
    return turn > widest ? Format("Facing the wrong way ({0:F0}° off route). Turn around first.", turn) : "";
}

static constexpr const char* givenBack = "You have the wheel again";
static constexpr const char* givenBackBehindSomebody = "You have the wheel again, right behind somebody";

void AutopilotCinematicLink::Begin() {
    constexpr double longestShot = 6.0; // seconds
    const Attention& attention = *GetRide().attention;
    const bool isTakenBack = Time::GetNow() < std::exchange(_wantedUntil, 0.0);
    if (attention.IsTakenBy(Distraction::CameraShot)) {
        _wantedUntil = isTakenBack ? 0.0 : Time::GetNow() + longestShot;
        return;
    }
    if (attention.IsTakenBy(Distraction::Tickets)) {
        GetRide().shelters->_ticketScreen->Fold(); // or nothing would tell him that the door is open
    }
    if (IsOn() || !CinematicFeatureGate::IsEnabled() || !GetRide().bus->TruckTransform || !attention.IsFree() ||
        !attention.IsDriving()) {
        return;
    }
    vehicle::SlideInOptionsUI::CloseAny(); // it has the button for this, and would hide the answer
    if (const std::string refusal = FindRefusal(); !refusal.empty()) {
        OnRefused.Raise();
        if (refusal == noWayOn) {
            foundation::EventBus::Publish(foundation::EventID::InGameMessage::Show, refusal,
                                          ui::MessageDisplayPriority::Medium);
        } else {
            ui::ShowToast(refusal);
        }
        return;
    }
    cameras::SimCameraDirector& director = *GetRide().rideCamera->GetDirector();
    _returnTo = TurnToRoad(director.GetCurrentView());
    _driver = &RideDriver::TakeWheel();
    _held = _driver->AskPlayer();
    if (const Ref<facilities::ReRouteUI> question = GetRide().detours->_reRouteUI) {
        question->Close(); // it would be an old one once he has the wheel again
    }
    GetRide().attention->Take(Distraction::Cinematic);
    director.SetView(SimViewId::Cinematic);
    ui::WithdrawToast(givenBack);
    ui::WithdrawToast(givenBackBehindSomebody);
    _knowsNeeds = false;
}

void AutopilotCinematicLink::End() {
    if (!IsOn()) {
        return;
    }
    const bool isAtStop = HasArrived() && GetRide().GetState() != GameState::NavigateToFuelStation;
    const char* const news = isAtStop ? "You are there" : _driver->HidesLead() ? givenBackBehindSomebody : givenBack;
    std::exchange(_driver, nullptr)->GiveBack();
    _gaveBackAt = GetRide().bus->TruckTransform->GetPosition();
    cameras::SimCameraDirector& director = *GetRide().rideCamera->GetDirector();
    const bool isDriving = director.GetCycleSet() == cameras::SimCycleSet::Normal;
    if (director.GetCurrentView() == SimViewId::Cinematic || isDriving) { // a tap on the button led to the next view
        director.SetView(_returnTo);
    }
    GetRide().attention->Release(Distraction::Cinematic);
    if (!GetRide().attention->IsDriving()) {
        return; // something else has him
    }
    ui::ShowToast(news);
}

bool AutopilotCinematicLink::IsDrivenByHim() const {
    constexpr float ownWay = 100.0f; // metres
    return !IsOn() && (!_gaveBackAt || Distance(*_gaveBackAt, GetRide().bus->TruckTransform->GetPosition()) > ownWay);
}

// The wash has a question for the driver.
void AutopilotCinematicLink::Bind() { GetRide().wash->OnLedHere.Add(this, &AutopilotCinematicLink::End); }

void AutopilotCinematicLink::Unbind() {
    GetRide().wash->OnLedHere.Remove(this, &AutopilotCinematicLink::End);
    _driver = nullptr;
}

static constexpr float leastSteering = 0.06f; // a third of the stick's way
static constexpr float leastBrake = 0.15f;

// What he holds when it begins isn't meant for it, until he has let go.
void AutopilotCinematicLink::ForgetWhatHeLetGo() {
    const VehicleInputValues his = _driver->AskPlayer();
    _held.steering = std::abs(his.steering) > leastSteering ? _held.steering : 0.0f;
    _held.brake = his.brake > leastBrake ? _held.brake : 0.0f;
}

bool AutopilotCinematicLink::IsTouched() const {
    const VehicleInputValues his = _driver->AskPlayer();
    const bool isTapped = std::ranges::count(Input::GetTouches(), TouchPhase::Began, &Touch::phase) > 0;
    using enum ui::RideKey;
    constexpr std::array keys{SteerLeft, SteerRight, Brake, Handbrake}; // turn slowly, as arrows do
    const auto isKeyPressed = [](ui::RideKey id) {
        const ui::RideKeyPlan& plan = ui::GetPlan(id);
        return Input::WasKeyPressed(plan.key) || (plan.arrow && Input::WasKeyPressed(*plan.arrow));
    };
    const bool isViewChanged = ui::WasPressed(View) && !Input::isTyping;
    return isTapped || isViewChanged || std::ranges::any_of(keys, isKeyPressed) ||
           (std::abs(his.steering) > leastSteering && his.steering * _held.steering <= 0.0f) ||
           (his.brake > leastBrake && _held.brake == 0.0f);
}

bool AutopilotCinematicLink::HasArrived() const {
    constexpr float reach = 12.0f;     // metres
    constexpr float standstill = 0.5f; // m/s
    const VehicleController& bus = *GetRide().bus->GetVehicleController();
    return _driver->HasHalted() ||
           (bus.GetSpeed() < standstill &&
            Distance(bus.GetObject().GetPosition(), GetRide().destination->DestinationPosition) < reach);
}

// Others who take the driver leave him nothing to watch.
bool AutopilotCinematicLink::MustEnd() const {
    return IsTouched() || HasArrived() || !GetRide().attention->IsDriving() ||
           _driver->GetComponent<FuelTank>()->amount <= 0.0f ||
           GetRide().rideCamera->GetDirector()->GetCurrentView() != SimViewId::Cinematic;
}

// Whoever lets it drive right before them, would lose their fares without a word.
void AutopilotCinematicLink::HaltForPeople() {
    const std::optional<Vector3> place = GetRide().shelters->FindWaiting();
    if (!_driver->HaltAt(place) && std::exchange(_passes, place) != place) {
        ui::ShowToast("Too late to halt by itself at the shelter: brake, if you want to.");
    }
}

// Its button is hidden. As the bus rolls into the box it counts as soon as that stands.
void AutopilotCinematicLink::AnswerDoorKey() {
    if (ui::WasPressed(ui::RideKey::Doors)) {
        GetRide().hudController->GetComponent<vehicle::BusHUDController>()->OnDoorButtonClicked();
    }
}

void AutopilotCinematicLink::TellNeeds() {
    const facilities::PlayerParameter& needs = *GetRide().driver->needs;
    if (needs.GetObject().IsActiveSelf() && needs.IsRestOrSleepNeeded() && !std::exchange(_knowsNeeds, true)) {
        const bool isHungry = needs.GetAmount(PlayerParameterType::Hungry) <= facilities::PlayerParameter::low;
        ui::ShowToast(isHungry ? "You are hungry" : "You are tired");
    }
}

void AutopilotCinematicLink::Tick() {
    if (GetRide().attention->IsTakenBy(Distraction::Photo) || GetRide().attention->IsTakenBy(Distraction::Pause)) {
        return; // the film goes on after it
    }
    if (IsOn()) {
        ForgetWhatHeLetGo();
    }
    if (ui::WasPressed(ui::RideKey::SelfDriving) && !Input::isTyping) {
        IsOn() ? End() : Begin();
    } else if (Time::GetNow() < _wantedUntil && GetRide().attention->IsFree()) {
        Begin();
    } else if (IsOn() && MustEnd()) {
        ui::TakePress(ui::RideKey::View); // it ends the film, and leads to no other view
        End();
    } else if (IsOn()) {
        HaltForPeople();
        TellNeeds();
        AnswerDoorKey();
    }
}

} // namespace gameflow
