/*
 * Turns what the bus, the HUD and the ride report into labels, signs and door prompts. Initialize
 * finds the bus, subscribes to its events and fills every display once; afterwards events bring
 * passengers, progress, limits and doors, while EachLateFrame polls speed, door and clock. Parking
 * opens the boarding screen and takes the controls from the driver, and that screen's OnStartTrip
 * gives them back. The driving panels show only if the HUD wants them and the boarding screen is
 * closed, so both sides go through ShowCanvas.
 */
#include "game/vehicle/hud/BusHUDController.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/events/EventID.h"
#include "game/ui/Theme.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/ride/KeyCap.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/BoardingScreenController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/PassengerDetailsController.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/TimerController.h"
#include "game/world/builders/BusBuilder.h"

#include <cmath>

using namespace engine;
using Messages = foundation::EventID::InGameMessage;
using foundation::EventBus;

namespace vehicle {

COMPONENT_CODE(BusHUDController)

void BusHUDController::WhenCreated() {
    // Subscribed at creation, ahead of Initialize, so a limit announced before the ride is set up
    // is kept.
    BusEvents::OnSpeedLimitUpdate.Add(this, &BusHUDController::UpdateSpeedLimitUI);
    BusEvents::OnTripProgressUpdated.Add(this, &BusHUDController::UpdateTripProgressUI);
}

// Order matters here: the bus comes from HUDController, the seat total from the model, and the
// displays further down read both.
void BusHUDController::Initialize(const RideInfo& ride) {
    _ride = ride;
    // Needed before the first UpdateTripProgressUI, which measures the share done against this
    // length.
    journey.length = ride.distance;
    _hud = GetComponent<HUDController>();
    _vehicle = _hud->GetBus();
    _busController = _vehicle->GetComponent<BusController>();
    _hud->OnHUDStatusUpdated.Add(this, &BusHUDController::SetCanvasStatus);
    _hud->OnInitialEngineStart.Add(this, &BusHUDController::StartTripTimer);
    ListenToBus();

    if (const world::BusModel* model = _vehicle->GetComponent<PlayerVehicleManager>()->model) {
        _totalSeats = static_cast<int>(model->seats.size());
        _passengerDetailsController->SetData(*model);
        _boardingScreenController->Initialize(ride, *model);
    }
    _boardingScreenController->OnStartTrip.Add(this, &BusHUDController::DisableBoardingScreen);
    _routeLine->SetStops(ride.stops);
    UpdateStop(ride.destination);
    // Progress that was reported before the ride was set up must not hold the line forward.
    _maxTripProgress01 = 0.0f;
    UpdateTripProgressUI(0.0f);
    _timerObject->SetActive(ride.duration > 0.0f);
    // Shows the full time at once; it stands still until the engine's first start sets the timer
    // running.
    SetTimeLeft(ride.duration);
    OfferSeatMap(ride.sellsSeats);
    // The first count is fetched rather than awaited. It has to follow the seat total, from which
    // the free seats are worked out.
    HandleOnPassengersUpdated(_busController->GetCurrentPassengerCount());
    SetCanvasStatus(_hud->GetHUDStatus() == HUDStatus::ShowHUD);
}

void BusHUDController::ListenToBus() {
    BusController& bus = *_busController;
    bus.OnBusDoorStatusUpdated.Add(this, &BusHUDController::OnDoorUpdated);
    bus.OnBusDoorNeedToBeClosed.Add(this, &BusHUDController::OnBusDoorNeedToBeClosed);
    bus.OnBusStoppedAtStop.Add(this, &BusHUDController::HighLightDoor);
    bus.OnPassengersCountUpdated.Add(this, &BusHUDController::HandleOnPassengersUpdated);
    bus.OnBusParkedAtBusStopUpdated.Add(this, &BusHUDController::OnBusParkedStatusUpdated);
    bus.OnBusParkedAtRestStopUpdated.Add(this, &BusHUDController::OnBusParkedAtRestStop);
}

// --- What is shown ---

void BusHUDController::SetCanvasStatus(bool isShown) {
    _isDrivingShown = isShown;
    ShowCanvas();
}

// The boarding screen stands alone, also after a pause: the panels for driving wait until it closes.
void BusHUDController::ShowCanvas() {
    const bool isShown = _isDrivingShown && !_boardingScreenController->IsOpen();
    // The panels slide in only when they come from fully hidden. The alpha is therefore looked at
    // before Show is called.
    if (isShown && _canvasGroup->alpha == 0.0f) {
        hud::SlidePanelsIn(_canvasGroup->GetObject());
    }
    _canvasGroup->Show(isShown);
}

// --- The way ---

void BusHUDController::UpdateStop(const std::string& nextStop) {
    _currentDestinationTxt->SetText(nextStop);
    // Told apart by name alone. While this is true, progress leaves the distance label to whoever
    // calls SetDistanceToStop.
    _isLedElsewhere = nextStop != _ride.destination;
}

// A new name alone would leave the other stop's distance standing, so the last known progress is
// run through again to rewrite it.
void BusHUDController::LeadToEnd() {
    UpdateStop(_ride.destination);
    UpdateTripProgressUI(_tripProgress01);
}

// The nearer the stop, the finer the step: 1234 m reads "1.2 km", 47 m reads "50 m", 12.4 m reads
// "12 m". Anything below 0 reads "0 m".
void BusHUDController::SetDistanceToStop(float metres) {
    constexpr float inKilometres = 1000.0f; // from here on
    constexpr float exact = 20.0f;          // where each metre counts
    const float shown = std::max(metres, 0.0f);
    _distanceTxt->SetText(shown >= inKilometres ? Format("{0:F1} km", shown / 1000.0f)
                          : shown >= exact      ? Format("{0} m", std::lround(shown / 10.0f) * 10)
                                                : Format("{0} m", std::lround(shown)));
}

// Road metres and journey metres differ, so both ends of the stretch are converted and subtracted.
// With a quarter of a 1000 m road done, 100 m ahead compares what is left at 750 and at 650. The
// result is positive for stretches behind the bus too.
float BusHUDController::ToJourney(float roadMetres) const {
    const float here = (1.0f - _tripProgress01) * journey.GetRoad();
    return std::abs(journey.GetLeft(here) - journey.GetLeft(here - roadMetres));
}

void BusHUDController::UpdateTripProgressUI(float share) {
    _tripProgress01 = Clamp01(share);
    // Line, percentage and distance follow the furthest point reached, so a smaller share never
    // moves them back. ToJourney uses the present share instead.
    _maxTripProgress01 = std::max(_maxTripProgress01, _tripProgress01);
    const float left = journey.GetLeft((1.0f - _maxTripProgress01) * journey.GetRoad());
    // A share of the journey, not of the road: with 50 left of 200 it is 0.75. Without a length,
    // the road's share stands in and nothing is divided by 0.
    const float done = journey.length > 0.0f ? Clamp01(1.0f - left / journey.length) : _maxTripProgress01;
    _routeLine->SetShare(done);
    // Cut off, not rounded: 0.999 still reads 99 %, and 100 % waits for the very end.
    _tripProgressTxt->SetText(Format("{0} %", static_cast<int>(done * 100.0f)));
    if (!_isLedElsewhere) {
        SetDistanceToStop(left);
    }
}

// --- Time ---

void BusHUDController::StartTripTimer() { _isTimerRunning = _ride.duration > 0.0f; }

// A value set from elsewhere lasts only while the timer stands still; a running one is worked out
// anew in EachLateFrame.
void BusHUDController::SetTimeLeft(float seconds) {
    _timeLeft = std::max(seconds, 0.0f);
    ShowTimeLeft();
}

void BusHUDController::ShowTimeLeft() {
    // Rounded up, so 0.4 s still reads 00:01, and zero with its red appears only when the time is
    // really over. 3725 s gives 1:02:05, 725 s gives 12:05.
    const int seconds = static_cast<int>(std::ceil(_timeLeft));
    const int hours = seconds / 3600;
    const int minutes = seconds / 60 % 60;
    const std::string time = hours > 0 ? Format("{0}:{1:00}:{2:00}", hours, minutes, seconds % 60)
                                       : Format("{0:00}:{1:00}", minutes, seconds % 60);
    _boardingScreenController->ShowTimeLeft(time);
    _tripTimerTxt->SetText(time);
    _tripTimerTxt->SetColor(seconds > 0 ? ui::colors::snow : ui::colors::berry);
}

// --- Speed ---

void BusHUDController::UpdateSpeedLimitUI(int limit) {
    _currentSpeedLimit = limit;
    _speedLimitSign->SetLimit(limit);
}

// Red comes and goes while the bus is too fast.
void BusHUDController::HighlightSpeed() {
    constexpr double seconds = 0.5;
    // From m/s to km/h, with the fraction dropped: at a limit of 50, 50.9 still passes and 51 is
    // too fast. A limit of 0 means none is known.
    const int speed = static_cast<int>(_vehicle->GetSpeed() * 3.6f);
    const bool isTooFast = _currentSpeedLimit > 0 && speed > _currentSpeedLimit;
    // One wave lasts half a second, from 0 to full red after 0.25 s and back. Unscaled time keeps
    // its pace whatever the game's time scale is.
    const double share = isTooFast ? 0.5 - 0.5 * std::cos(2.0 * pi * Time::GetUnscaledNow() / seconds) : 0.0;
    _speedometerHighLighter->SetColor(Lerp(ui::colors::sun, ui::colors::berry, static_cast<float>(share)));
}

void BusHUDController::EachLateFrame() {
    // Frames may pass before Initialize has found the bus.
    if (!_busController) {
        return;
    }
    HighlightSpeed();
    // A remembered press gets its chance before the driver is asked to press.
    OpenRefusedDoor();
    AskForOpenDoor();
    if (_isTimerRunning) {
        // Taken from the total elapsed time rather than summed up frame by frame, so no rounding
        // errors pile up.
        SetTimeLeft(_ride.duration - GetComponent<TimerController>()->GetElapsedSinceStart());
    }
}

// --- Doors ---

void BusHUDController::OnDoorButtonClicked() {
    // Presses are ignored until the first look at a freshly opened door is over; they would shut
    // it again.
    if (!_busController || !_openDoorLook.IsOver()) {
        return;
    }
    _doorBtn->TriggerOpenDoorWarning(false);
    if (_busController->CanOpenDoor() || _busController->CanCloseDoor()) {
        _doorBtnEvent->RaiseEvent();
    } else {
        _doorBtn->Refuse();
        // Remembered for OpenRefusedDoor, which may still carry it out.
        _refusedDoorAt = Time::GetNow();
    }
}

// Whoever presses as he still rolls into the box needn't do so again, and doesn't shut it if he does.
void BusHUDController::OpenRefusedDoor() {
    constexpr double patience = 8.0; // seconds
    // Refused at 100 s, a press still counts at 105 s but no longer at 108 s. It needs a stop
    // where the door is expected to open; elsewhere it simply lapses.
    if (_isExpectedToOpen && Time::GetNow() - _refusedDoorAt < patience && _busController->CanOpenDoor()) {
        // Used up, so that one press raises the event once.
        _refusedDoorAt = -infinity;
        _doorBtnEvent->RaiseEvent();
    }
}

// The gamepad's button also answers whoever gets in: pressed before he stands there, it would shut the door on him.
void BusHUDController::OnDoorUpdated(bool isOpen) {
    constexpr double toNotice = 1.0, untilHeIsThere = 3.0; // seconds
    if (isOpen) {
        _openDoorLook.Begin(ui::GetHands() == ui::Hands::Gamepad ? untilHeIsThere : toNotice);
    }
    _doorBtn->OnDoorUpdated(isOpen);
    // Names the prompt that has just been answered: "OpenDoor" once it is open, "CloseDoor" once
    // it is shut.
    EventBus::Publish(Messages::Disable, isOpen ? "OpenDoor" : "CloseDoor");
}

// Whoever halts once more before he has left the stand has everybody on board.
void BusHUDController::HighLightDoor(bool isStopped) {
    // Driving on passes false, which ends both the prompt and the wait for a refused press.
    _isExpectedToOpen = isStopped && !_busController->IsReadyToSetOut();
    _doorBtn->TriggerOpenDoorWarning(_isExpectedToOpen);
    AskForOpenDoor();
}

// As soon as it would open, and again and again: nothing else tells a driver what the bus waits for.
void BusHUDController::AskForOpenDoor() {
    constexpr double cooldown = 2.5; // seconds, less than a message shows: it stays until the door is open
    // Once the door has been seen open, the expectation is gone until the next halt; shutting it
    // doesn't bring the prompt back. It also keeps OpenRefusedDoor from acting on an open door.
    _isExpectedToOpen &= !_busController->IsDoorOpen();
    // A prompt shown at 10 s comes again only after 12.5 s. The starting value of minus infinity
    // lets the first one through.
    if (!_isExpectedToOpen || !_busController->CanOpenDoor() || Time::GetNow() - _lastOpenDoorToastTime <= cooldown) {
        return;
    }
    _lastOpenDoorToastTime = Time::GetNow();
    // The opposite request goes first, lest both be asked at once.
    EventBus::Publish(Messages::Withdraw, "CloseDoor");
    EventBus::Publish(Messages::Show, "OpenDoor", ui::MessageDisplayPriority::High);
}

void BusHUDController::SwitchState(bool enable) { _busController->ToggleVehicleInput(enable); }

// --- Passengers ---

void BusHUDController::HandleOnPassengersUpdated(int count) {
    _passengersTxt->SetText(Format("<b>{0}</b> / {1}", count, _totalSeats));
    _passengerDetailsController->UpdateSeatStatus(count, 0, _totalSeats - count);
    _boardingScreenController->HandleOnPassengerUpdated(count);
}

void BusHUDController::OfferSeatMap(bool isOffered) {
    _passengerContainerButton->SetInteractable(isOffered);
    _passengerContainerButton->GetComponentInChildren<ui::KeyCap>(true)->GetObject().SetActive(isOffered);
}

void BusHUDController::TogglePassengerDetails() {
    _passengerDetailsController->SetOpen(!_passengerDetailsController->IsOpen());
}

// Only the arrival is handled; the way back is DisableBoardingScreen. Open precedes ShowCanvas,
// which asks whether the screen is open.
void BusHUDController::OnBusParkedStatusUpdated(bool isParked) {
    if (isParked) {
        _passengerDetailsController->SetOpen(false);
        SwitchState(false); // keys press the screen's buttons now
        _boardingScreenController->Open();
        ShowCanvas();
    }
}

// All are aboard when it opens: it waits until they have been out.
void BusHUDController::OnBusParkedAtRestStop(bool isParked) {
    // Passed on in both cases: false ends the rest but leaves the screen open.
    _boardingScreenController->SetResting(isParked);
    OnBusParkedStatusUpdated(isParked);
}

// Close comes before ShowCanvas, or the driving panels would stay hidden.
void BusHUDController::DisableBoardingScreen() {
    _boardingScreenController->Close();
    SwitchState(true);
    ShowCanvas();
}

} // namespace vehicle
