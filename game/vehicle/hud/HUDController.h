#pragma once
// HUDController: the driver's half of the ride's HUD: speed and gear, what is switched on, how the bus is, and the
// first start of the engine. BusHUDController beside it has the way and the passengers. AddRideHud in RideHud.h builds
// both.
//
// Its object stays active for the whole ride; SetHUDStatus shows and hides what is on it.

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/vehicle/VehicleController.h"
#include "game/vehicle/hud/BusStatsFillBar.h"

#include <vector>

namespace foundation {
struct SettingsSaveData;
}

namespace vehicle {

class CabinLightController;

GAME_ENUM(HUDStatus, int, ShowHUD, OnlyEngineStartBtnShow, HideAll)

class IHudStatusResolver {
public:
    engine::Event<bool> OnHUDStatusUpdated; // whether what one drives with is shown

protected:
    ~IHudStatusResolver() = default;
};

class HUDController : public engine::Component, public IHudStatusResolver {
    COMPONENT(HUDController, Component)

public:
    static constexpr bool isOnePerObject = true;

    // Once a ride, when its bus has been made.
    void Init(engine::VehicleController& bus);
    engine::Ref<engine::VehicleController> GetBus() const { return _vehicleController; }
    bool IsEngineRunning() const { return _vehicleController && _vehicleController->engine.IsRunning(); }

    void SetHUDStatus(HUDStatus status);
    // Hides all of it, or shows again what the ride needs now: the start button as long as it waits for that.
    void SetHUDStatus(bool isShown);
    HUDStatus GetHUDStatus() const { return _status; }
    // To look at, not to touch: over a ride that is held, the player sees what he sets. SetHUDStatus ends it.
    void ShowSample();
    // Once a ride, whatever started the engine: the button, a key or a gamepad. The rest of the HUD comes up with it.
    engine::Event<> OnInitialEngineStart;

    // Buttons for what others do: the next view of the bus, a pause, the ways to fuel, to a rest stop and to a wash,
    // and the tow service.
    engine::Event<> OnViewClicked;
    engine::Event<> OnPauseClicked;
    engine::Event<> OnFuelClicked;
    engine::Event<> OnRestClicked;
    engine::Event<> OnWashClicked;
    engine::Event<> OnTowClicked;

    void SetCondition(float share) { UpdateBar(BusStatUIType::Health, share); }
    void FlashCondition();                                                     // a hit has cost some of it
    void SetComfort(float share) { UpdateBar(BusStatUIType::Comfort, share); } // how the passengers feel

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::CanvasGroup> _hudCanvasGroup;     // what one drives with
    engine::Ref<engine::CanvasGroup> _forFingers;         // wheel and pedals, as a part of that
    engine::Ref<engine::SceneObject> steeringGameobject;  // the wheel
    engine::Ref<engine::SceneObject> rightLeftController; // buttons in its place
    engine::Ref<engine::CanvasGroup> _engineStartContainer;
    engine::Ref<engine::Label> _speedText;
    engine::Ref<engine::Image> _speedRing;
    engine::Ref<engine::Image> _rpmFillbar;
    engine::Ref<engine::Label> _gearNumberTxt;
    engine::Ref<CabinLightController> cabinLight;
    std::vector<engine::Ref<BusStatsFillBar>> _busStatsFillbars;
    FIELDS(OnInitialEngineStart, OnViewClicked, OnPauseClicked, OnFuelClicked, OnRestClicked, OnWashClicked,
           OnTowClicked, _container, _hudCanvasGroup, _forFingers, steeringGameobject, rightLeftController,
           _engineStartContainer, _speedText, _speedRing, _rpmFillbar, _gearNumberTxt, cabinLight, _busStatsFillbars)

    // The icon has this colour while the bus says so.
    using IsSwitchedOn = bool (*)(engine::VehicleController& bus);
    void AddSwitch(engine::Image& icon, engine::Color lit, IsSwitchedOn isOn) {
        _switches.push_back({&icon, lit, isOn});
    }

    // For their buttons.
    void StartEngine();
    void ToggleHandbrake() { _isHandbrakeSet = !_isHandbrakeSet; }
    bool IsHandbrakeSet() const { return _isHandbrakeSet; }

private:
    struct Switch {
        engine::Ref<engine::Image> icon;
        engine::Color lit;
        IsSwitchedOn isOn;
    };

    void WhenStarted();
    void OnControllerUpdated(const foundation::SettingsSaveData& settings);
    void EachLateFrame();
    void ShowSpeed();
    void ShowControlsForFingers();
    void HandleEngineStarted();
    void ModifyInput();
    void HoldHandbrake();
    void KeepEngineOn();
    void UpdateBar(BusStatUIType type, float share);

    engine::Ref<engine::VehicleController> _vehicleController;
    HUDStatus _status = HUDStatus::HideAll;
    bool _awaitsIgnition = false;
    bool _isHandbrakeSet = false;
    bool _wasHandbrakePressed = false;
    double _startedAt = 0.0; // game time
    float _fingersAlpha = 1.0f;
    int _lastDisplaySpeed = -1; // km/h
    float _shownRpmFill = -1.0f;
    std::vector<Switch> _switches;
};

} // namespace vehicle
