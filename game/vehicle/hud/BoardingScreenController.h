#pragma once
// BoardingScreenController: what is seen while people board at a stand: how many are in, on which seats, and the time
// until departure. Once all are aboard, the button to drive off takes the countdown's place.

#include "engine/core/Event.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/ui/ride/Amounts.h"
#include "game/vehicle/hud/RideInfo.h"

namespace world {
struct BusModel;
}

namespace vehicle {

class HUDController;
class PassengerDetailsController;

class BoardingScreenController : public engine::Component {
    COMPONENT(BoardingScreenController, Component)

public:
    // On the canvas of the ride, hidden.
    static BoardingScreenController& Add(engine::SceneObject& canvas, HUDController& hud);

    // Once a ride.
    void Initialize(const RideInfo& ride, const world::BusModel& bus);
    void Open(); // also begins the countdown
    void Close();
    bool IsOpen() const { return _isOpen; }
    float GetCoveredWidth() const;              // on the right side of the screen
    float GetWait() const { return _timeLeft; } // seconds until those who are missing should be in
    // While passengers take a break nobody can drive off, whoever is aboard.
    void SetResting(bool isResting);
    void HandleOnPassengerUpdated(int count);
    void ShowTimeLeft(const std::string& time); // of the ride; none passes meanwhile
    void Skip();                                // nobody is waited for any more

    engine::Event<> OnStartTrip;

    float _departTimer = 60.0f; // seconds until those who wait should be in
    float _restTimer = 60.0f;   // or back from their break, and more for each passenger
    float _restTimerEach = 1.8f;

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> _canvasGroup;
    engine::Ref<engine::Label> _routeTxt;
    engine::Ref<engine::Label> _distanceTxt;
    engine::Ref<engine::Image> _weatherIcon;
    engine::Ref<engine::Label> _temperatureTxt;
    engine::Ref<engine::Label> _timeLeftTxt;
    engine::Ref<engine::SceneObject> _rivals; // a row each is added to it
    engine::Ref<engine::Label> _heading;
    engine::Ref<engine::Label> _passengersTxt;
    engine::Ref<ui::PreviewBar> _passengersBar;
    engine::Ref<PassengerDetailsController> _passengerDetailsController;
    engine::Ref<engine::SceneObject> _timerObject;
    engine::Ref<engine::Label> _timerCaption;
    engine::Ref<engine::Label> _deportTimerTxt;
    engine::Ref<engine::Button> _startTripButton;
    engine::Ref<engine::Button> _skipButton;
    engine::Ref<engine::Label> _skipHint; // what it does
    engine::Ref<foundation::GameEventSO> _skipEvent;
    FIELDS(OnStartTrip, _departTimer, _restTimer, _restTimerEach, _canvasGroup, _routeTxt, _distanceTxt, _weatherIcon,
           _temperatureTxt, _timeLeftTxt, _rivals, _heading, _passengersTxt, _passengersBar,
           _passengerDetailsController, _timerObject, _timerCaption, _deportTimerTxt, _startTripButton, _skipButton,
           _skipHint, _skipEvent)

private:
    void EachLateFrame();
    void ShowWait();
    void StartForHasty();
    void AddRival(const RivalInfo& rival);

    bool _isOpen = false;
    bool _isResting = false;
    bool _hasSkipped = false;
    bool _isInHaste = false; // has pressed the button to drive off before it could be
    float _timeLeft = 0.0f;  // seconds
    int _requiredPassengers = 0;
    int _currentPassengers = 0;
};

} // namespace vehicle
