#pragma once
// BusHUDController: the ride's half of its HUD: the next stop and the way there, the time that is left, the speed
// limit, who is aboard and what the doors ask for. It sits beside HUDController.

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/ride/RouteLine.h"
#include "game/ui/ride/SpeedSign.h"
#include "game/vehicle/hud/DoorButton.h"
#include "game/vehicle/hud/RideInfo.h"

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
    // The road is many times shorter than the journey for which it stands. Farther away, what the driver reads of a
    // way runs down with that; near a place, he reads the metres that he drives.
    float ToJourney(float roadMetres) const;
    // Of the whole way, and of what is left of it from its rest stop on; 0 without one.
    void SetRoadLength(float metres, float fromRestStop = 0.0f) {
        _roadLength = metres;
        _fromRestStop = fromRestStop;
    }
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
    engine::Ref<DoorButton> _doorBtn;
    engine::Ref<foundation::GameEventSO> _doorBtnEvent;
    engine::Ref<PassengerDetailsController> _passengerDetailsController;
    engine::Ref<BoardingScreenController> _boardingScreenController;
    FIELDS(_canvasGroup, _wayGroup, _filmHint, _currentDestinationTxt, _distanceTxt, _routeLine, _timerObject,
           _tripProgressTxt, _tripTimerTxt, _speedLimitSign, _speedometerHighLighter, _passengersTxt, _doorBtn,
           _doorBtnEvent, _passengerDetailsController, _boardingScreenController)

    // For their buttons.
    void OnDoorButtonClicked();
    void TogglePassengerDetails();

private:
    void WhenCreated();
    void EachLateFrame();

    void ListenToBus();
    void UpdateSpeedLimitUI(int limit);
    void UpdateTripProgressUI(float share);
    float ToWholeJourney(float roadMetres) const;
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
    void OnBusParkedStatusUpdated(bool isParked);
    void OnBusParkedAtRestStop(bool isParked);
    void DisableBoardingScreen();

    engine::Ref<HUDController> _hud;
    engine::Ref<BusController> _busController;
    engine::Ref<engine::VehicleController> _vehicle;
    RideInfo _ride;
    int _totalSeats = 0;
    float _roadLength = 0.0f;        // metres; 0 when it is as long as the journey
    float _fromRestStop = 0.0f;      // metres of it
    float _maxTripProgress01 = 0.0f; // the bus never goes back on its line
    bool _isLedElsewhere = false;    // the distance is that to another stop than the last one
    bool _isDrivingShown = false;    // what HUDController says
    int _currentSpeedLimit = 0;      // km/h; 0 as long as nobody has named one
    bool _isTimerRunning = false;
    float _timeLeft = 0.0f;
    bool _isExpectedToOpen = false;                    // the bus stands where people wait for that
    double _lastOpenDoorToastTime = -engine::infinity; // game time
    double _refusedDoorAt = -engine::infinity;         // game time
    ui::FirstLook _openDoorLook;                       // at a door that has opened by itself
};

} // namespace vehicle
