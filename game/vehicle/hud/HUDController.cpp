#include "game/vehicle/hud/HUDController.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/foundation/events/EventID.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/ui/Theme.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/ride/KeyCap.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/CabinLightController.h"
#include "game/vehicle/hud/GearKnob.h"
#include "game/vehicle/hud/HudSpriteLoader.h"
#include "game/vehicle/hud/WiperController.h"
#include "game/vehicle/input/AcceleratorInputController.h"
#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"
#include "game/world/builders/BusBuilder.h"

#include <cmath>
#include <utility>

using namespace engine;
using Messages = foundation::EventID::InGameMessage;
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
    bus.engine.OnStarted.Add(this, &HUDController::HandleEngineStarted);
    bus.input.OnModify.Add(this, &HUDController::HoldHandbrake);
    SetHUDStatus(HUDStatus::ShowHUD);
}

// --- How the player steers ---

void HUDController::WhenStarted() {
    SettingsSaveData::OnChanged.Add(this, &HUDController::OnControllerUpdated);
    OnControllerUpdated(*SettingsSaveData::Instance());
}

void HUDController::OnControllerUpdated(const SettingsSaveData& settings) {
    steeringGameobject->SetActive(settings.controllerType == ControllerType::Steering);
    rightLeftController->SetActive(settings.controllerType == ControllerType::Button);
    _fingersAlpha = settings.transparencyValue;
    GetComponent<HudSpriteLoader>()->UpdateSprites(settings.isTransparentHUD);
    GetComponent<GearKnob>()->SetTransmissionMode(settings.transmissionMode == foundation::TransmissionMode::Automatic);
}

// --- What is shown ---

void HUDController::SetHUDStatus(HUDStatus status) {
    _status = status;
    _isSample = false;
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
    _isSample = true;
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
    StartRoutine(AdviseNewcomer());
    OnInitialEngineStart.Raise();
}

// Whether the door comes next, and not the throttle.
static bool IsDoorNext(const VehicleController& vehicle) {
    const Ref<BusController> bus = vehicle.GetComponent<BusController>();
    return bus && (bus->IsDoorOpen() || (bus->CanOpenDoor() && !bus->IsReadyToSetOut()));
}

// Until his first metres: whoever has only those left to do, and stands, may need a hint.
Routine HUDController::AdviseNewcomer() {
    constexpr double patience = 5.0;  // seconds
    constexpr float pullsAway = 1.5f; // m/s
    const auto drives = [this] { return !_vehicleController || _vehicleController->GetSpeed() >= pullsAway; };
    for (double standsFor = 0.0; standsFor < patience; standsFor += Time::GetDelta()) {
        co_await NextFrame();
        if (drives()) {
            co_return;
        }
        const bool isNext = _status == HUDStatus::ShowHUD && IsEngineRunning() && !IsDoorNext(*_vehicleController);
        standsFor = isNext ? standsFor : 0.0;
    }
    foundation::EventBus::Publish(Messages::Show, "DriveOff", ui::MessageDisplayPriority::Medium);
    co_await Until(drives);
    foundation::EventBus::Publish(Messages::Disable, "DriveOff");
}

// --- Switches ---

void HUDController::HoldHandbrake() {
    if (_isHandbrakeSet) {
        _vehicleController->input.values.handbrake = 1.0f;
    }
}

// A player who presses the throttle in vain may have touched a switch without noticing.
void HUDController::TellWhatHoldsBus() {
    constexpr float pressed = 0.5f;
    constexpr double patience = 1.0; // seconds
    const bool isOff = !_vehicleController->engine.IsIgnitionOn();
    const bool isInVain = (isOff || _isHandbrakeSet) && _vehicleController->input.values.throttle > pressed;
    const double before = std::exchange(_pressedInVain, isInVain ? _pressedInVain + Time::GetDelta() : 0.0);
    if (before < patience && _pressedInVain >= patience) {
        foundation::EventBus::Publish(Messages::Show, isOff ? "EngineOff" : "HandbrakeSet",
                                      ui::MessageDisplayPriority::High);
    }
}

// --- While driving ---

void HUDController::EachLateFrame() {
    if (!_vehicleController || _status == HUDStatus::HideAll) {
        return;
    }
    ShowSpeed();
    TellWhatHoldsBus();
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
    const bool areUsed = _isSample || ui::GetHands() == ui::Hands::Fingers;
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
