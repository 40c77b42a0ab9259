#pragma once
// BusHUDController: the ride's half of its HUD: the next stop and the way there, the time that is left, the speed
// limit, who is aboard and what the doors ask for. It sits beside HUDController.

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/ride/RouteLine.h"
#include "game/ui/ride/SpeedSign.h"
#include "game/vehicle/hud/DoorButton.h"
#include "game/vehicle/hud/RideInfo.h"
#include "game/world/routes/Journey.h"

namespace engine {
class VehicleController;
}

namespace vehicle {

class BoardingScreenController;
class BusController;
class HUDController;
class PassengerDetailsController;

class BusHUDController : public engine::Component {
    COMPONENT(BusHUDController, Component)

public:
    static constexpr bool isOnePerObject = true;

    // Once a ride, after HUDController::Init.
    void Initialize(const RideInfo& ride);

    // The bus has another place ahead of it: the first stand, the rest stop or the destination.
    void UpdateStop(const std::string& nextStop);
    void SetDistanceToStop(float metres);
    // What the driver reads of the next metres of his road, or of the last ones, which are below 0.
    float ToJourney(float roadMetres) const;
    void LeadToEnd(); // to the destination, which counts its distance itself
    // The next stop, the way there and the time, while all else is hidden, as the bus drives by itself; and how he
    // takes the wheel again.
    void KeepWayInSight(bool isKept) {
        _wayGroup->ignoresParentGroups = isKept;
        _filmHint->Show(isKept);
    }

    // Begins with the first start of the engine. Without a limit there is no countdown.
    void StartTripTimer();
    void StopTripTimer() { _isTimerRunning = false; }
    float GetTimeLeft() const { return _timeLeft; } // seconds
    void SetTimeLeft(float seconds);

    // Whether the bus obeys pedals, wheel and keys. Off while people board.
    void SwitchState(bool enable);

    world::Journey journey; // made at run time: whoever leads the driver knows its road

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> _canvasGroup; // all that is hidden while people board
    engine::Ref<engine::CanvasGroup> _wayGroup;    // the next stop
    engine::Ref<engine::CanvasGroup> _filmHint;    // how to take the wheel again
    engine::Ref<engine::Label> _currentDestinationTxt;
    engine::Ref<engine::Label> _distanceTxt;
    engine::Ref<ui::RouteLine> _routeLine;
    engine::Ref<engine::SceneObject> _timerObject;
    engine::Ref<engine::Label> _tripProgressTxt; // the share of the way that is done
    engine::Ref<engine::Label> _tripTimerTxt;
    engine::Ref<ui::SpeedSign> _speedLimitSign;
    engine::Ref<engine::Image> _speedometerHighLighter;
    engine::Ref<engine::Label> _passengersTxt;
    engine::Ref<engine::Button> _passengerContainerButton; // opens the seat map
    engine::Ref<DoorButton> _doorBtn;
    engine::Ref<foundation::GameEventSO> _doorBtnEvent;
    engine::Ref<PassengerDetailsController> _passengerDetailsController;
    engine::Ref<BoardingScreenController> _boardingScreenController;
    FIELDS(_canvasGroup, _wayGroup, _filmHint, _currentDestinationTxt, _distanceTxt, _routeLine, _timerObject,
           _tripProgressTxt, _tripTimerTxt, _speedLimitSign, _speedometerHighLighter, _passengersTxt,
           _passengerContainerButton, _doorBtn, _doorBtnEvent, _passengerDetailsController, _boardingScreenController)

    // For their buttons.
    void OnDoorButtonClicked();
    void TogglePassengerDetails();

private:
    void WhenCreated();
    void EachLateFrame();

    void ListenToBus();
    void UpdateSpeedLimitUI(int limit);
    void UpdateTripProgressUI(float share);
    void HighlightSpeed();
    void ShowTimeLeft();
    void OpenRefusedDoor();
    void AskForOpenDoor();

    void SetCanvasStatus(bool isShown);
    void ShowCanvas();
    void OnDoorUpdated(bool isOpen);
    void OnBusDoorNeedToBeClosed(bool status) { _doorBtn->TriggerCloseDoorWarning(status); }
    void HighLightDoor(bool isStopped);
    void HandleOnPassengersUpdated(int count);
    void OfferSeatMap(bool isOffered);
    void OnBusParkedStatusUpdated(bool isParked);
    void OnBusParkedAtRestStop(bool isParked);
    void DisableBoardingScreen();

    engine::Ref<HUDController> _hud;
    engine::Ref<BusController> _busController;
    engine::Ref<engine::VehicleController> _vehicle;
    RideInfo _ride;
    int _totalSeats = 0;
    float _tripProgress01 = 0.0f;    // share of the road
    float _maxTripProgress01 = 0.0f; // the bus never goes back on its line
    bool _isLedElsewhere = false;    // the distance is that to another stop than the last one
    bool _isDrivingShown = false;    // what HUDController says
    int _currentSpeedLimit = 0;      // km/h; 0 as long as nobody has named one
    bool _isTimerRunning = false;
    float _timeLeft = 0.0f;
    bool _isExpectedToOpen = false;                    // the bus stands where people wait for that
    double _lastOpenDoorToastTime = -engine::infinity; // game time
    double _refusedDoorAt = -engine::infinity;         // game time
    ui::FirstLook _openDoorLook;                       // at a door that has opened
};

} // namespace vehicle
