#include "game/vehicle/hud/HUDController.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/KeyCap.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/CabinLightController.h"
#include "game/vehicle/hud/DriveOffHelp.h"
#include "game/vehicle/hud/GearKnob.h"
#include "game/vehicle/hud/HudSpriteLoader.h"
#include "game/vehicle/hud/WiperController.h"
#include "game/vehicle/input/AcceleratorInputController.h"
#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"
#include "game/world/builders/BusBuilder.h"

#include <cmath>
#include <utility>

using namespace engine;
using foundation::ControllerType;
using foundation::SettingsSaveData;

namespace vehicle {

COMPONENT_CODE(HUDController)

static constexpr float fastest = 100.0f; // km/h at which the ring is full

void HUDController::Init(VehicleController& bus) {
    _vehicleController = &bus;
    GetComponent<GearKnob>()->SetBus(&bus);
    const Ref<CustomMobileInputButton> throttle = GetComponent<CustomMobileVehicleInputProvider>()->throttleButton;
    throttle->GetComponent<AcceleratorInputController>()->SetVehicleController(&bus);
    GetComponent<WiperController>()->Init(*bus.GetComponent<PlayerVehicleManager>()->wiperReference);
    if (const world::BusModel* model = bus.GetComponent<PlayerVehicleManager>()->model) {
        GetComponent<HudSpriteLoader>()->Init(model->design);
    }
    cabinLight->Init(*bus.GetComponentInChildren<CabinLightManager>(true));
    GetComponent<DriveOffHelp>()->Init(bus);
    bus.engine.OnStarted.Add(this, &HUDController::HandleEngineStarted);
    bus.input.OnModify.Add(this, &HUDController::ModifyInput);
    SetHUDStatus(HUDStatus::ShowHUD);
}

// --- How the player steers ---

void HUDController::WhenStarted() {
    SettingsSaveData::OnChanged.Add(this, &HUDController::OnControllerUpdated);
    OnControllerUpdated(*SettingsSaveData::Instance());
}

void HUDController::OnControllerUpdated(const SettingsSaveData& settings) {
    steeringGameobject->SetActive(settings.GetSteering() == ControllerType::Steering);
    rightLeftController->SetActive(settings.GetSteering() == ControllerType::Button);
    _fingersAlpha = settings.transparencyValue;
    GetComponent<HudSpriteLoader>()->UpdateSprites(settings.isTransparentHUD);
    GetComponent<GearKnob>()->SetTransmissionMode(settings.transmissionMode == foundation::TransmissionMode::Automatic);
}

// --- What is shown ---

void HUDController::SetHUDStatus(HUDStatus status) {
    _status = status;
    _awaitsIgnition |= status == HUDStatus::OnlyEngineStartBtnShow && !IsEngineRunning();
    _container->Show(status != HUDStatus::HideAll);
    _engineStartContainer->Show(status == HUDStatus::OnlyEngineStartBtnShow);
    _hudCanvasGroup->Show(status == HUDStatus::ShowHUD);
    OnHUDStatusUpdated.Raise(status == HUDStatus::ShowHUD);
}

void HUDController::SetHUDStatus(bool isShown) {
    SetHUDStatus(!isShown          ? HUDStatus::HideAll
                 : _awaitsIgnition ? HUDStatus::OnlyEngineStartBtnShow
                                   : HUDStatus::ShowHUD);
}

void HUDController::ShowSample() {
    SetHUDStatus(HUDStatus::ShowHUD);
    _container->interactable = false;
    _container->blocksPointers = false;
}

// --- The engine ---

void HUDController::StartEngine() {
    if (!_vehicleController->engine.IsIgnitionOn()) {
        _vehicleController->engine.Start();
    }
}

void HUDController::HandleEngineStarted() {
    if (!std::exchange(_awaitsIgnition, false)) {
        return;
    }
    if (_status == HUDStatus::OnlyEngineStartBtnShow) {
        SetHUDStatus(HUDStatus::ShowHUD);
    }
    OnInitialEngineStart.Raise();
}

// --- Switches ---

void HUDController::ModifyInput() {
    HoldHandbrake();
    KeepEngineOn();
}

// The handbrake's own key or button releases what the switch has set.
void HUDController::HoldHandbrake() {
    VehicleInput& input = _vehicleController->input;
    float& handbrake = input.values.handbrake;
    const bool isPressed = input.isAutomatic && handbrake > 0.5f; // else it is what the switch did in the last frame
    const bool wasPressed = std::exchange(_wasHandbrakePressed, isPressed);
    _isHandbrakeSet &= !isPressed || wasPressed;
    handbrake = _isHandbrakeSet ? 1.0f : handbrake;
}

// Only a bus that stands is switched off. Whoever presses twice, before he sees that the engine runs or as he is still
// asked to start it, wants to drive.
void HUDController::KeepEngineOn() {
    constexpr float slowest = 1.0f;  // m/s
    constexpr double toNotice = 3.0; // seconds
    const VehicleEngine& engine = _vehicleController->engine;
    if (!engine.IsRunning()) {
        _startedAt = Time::GetNow();
    }
    const bool isSeenRunning = _status == HUDStatus::ShowHUD && Time::GetNow() - _startedAt > toNotice;
    if (engine.IsIgnitionOn() && (!isSeenRunning || _vehicleController->GetSpeed() > slowest)) {
        _vehicleController->input.values.engineStartStop = false;
    }
}

// --- While driving ---

void HUDController::EachLateFrame() {
    if (!_vehicleController || _status == HUDStatus::HideAll) {
        return;
    }
    ShowSpeed();
    for (const Switch& item : _switches) {
        item.icon->SetColor(item.isOn(*_vehicleController) ? item.lit : ui::colors::snow);
    }
    if (const Ref<FuelTank> tank = _vehicleController->GetComponent<FuelTank>()) {
        UpdateBar(BusStatUIType::Fuel, tank->GetShare());
    }
    ShowControlsForFingers();
}

void HUDController::ShowSpeed() {
    const float speed = _vehicleController->GetSpeed() * 3.6f;
    _speedRing->SetFillAmount(speed / fastest);
    if (const int shown = static_cast<int>(std::lrint(speed)); shown != _lastDisplaySpeed) {
        _lastDisplaySpeed = shown;
        _speedText->SetText(std::to_string(shown));
    }
    _gearNumberTxt->SetText(_vehicleController->transmission.GetGearName());
    constexpr float high = 0.9f; // of the engine's range
    const float revolutions = std::nearbyint(Clamp01(_vehicleController->engine.GetRpmShare()) * 100.0f) / 100.0f;
    if (revolutions != _shownRpmFill) {
        _shownRpmFill = revolutions;
        _rpmFillbar->SetFillAmount(revolutions);
        _rpmFillbar->SetColor(revolutions < high ? ui::colors::softSnow : ui::colors::berry);
    }
}

// Players with keys or a gamepad see the road instead.
void HUDController::ShowControlsForFingers() {
    constexpr float seconds = 0.25f; // to appear or go
    const bool areUsed = ui::GetHands() == ui::Hands::Fingers;
    _forFingers->blocksPointers = areUsed;
    _forFingers->alpha =
        MoveTowards(_forFingers->alpha, areUsed ? _fingersAlpha : 0.0f, Time::GetUnscaledDelta() / seconds);
}

void HUDController::UpdateBar(BusStatUIType type, float share) {
    for (const Ref<BusStatsFillBar>& bar : _busStatsFillbars) {
        if (bar->busStatUIType == type) {
            bar->UpdateFill(share);
        }
    }
}

void HUDController::FlashCondition() {
    for (const Ref<BusStatsFillBar>& bar : _busStatsFillbars) {
        if (bar->busStatUIType == BusStatUIType::Health) {
            bar->FlashHit();
            return;
        }
    }
}

} // namespace vehicle
