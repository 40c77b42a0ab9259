#include "game/vehicle/hud/CruiseControlManager.h"

#include "engine/core/Format.h"
#include "engine/input/Input.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"

#include <cmath>

using namespace engine;
using ui::ButtonKind;
using ui::Icon;

namespace vehicle {

COMPONENT_CODE(CruiseControlManager)

float CruiseControlManager::GetTopSpeedInKPH(const VehicleController& bus) {
    const float ratio = bus.transmission.gears->back() * bus.transmission.finalGearRatio;
    return bus.GetWheels().front()->radius * bus.engine.revLimiterRpm / rpmPerRadian / ratio * 3.6f;
}

static float RoundTo(float step, float value) { return std::nearbyint(value / step) * step; }

void CruiseControlManager::Init(VehicleController& bus) {
    _maxSpeedKPH = RoundTo(10.0f, GetTopSpeedInKPH(bus));
    _minSpeedKPH = std::max(10.0f, RoundTo(10.0f, 0.2f * _maxSpeedKPH));
    _cruise = bus.GetComponent<CruiseControl>();
    _container->Show(false);
    if (_cruise) {
        _cruise->OnSwitched.Add(this, &CruiseControlManager::HandleSwitched);
        _cruise->OnRefused.Add(this, [] {
            SlideInOptionsUI::CloseAny(); // messages wait behind it
            ui::ShowToast("Cruise control works from <b>20 km/h</b> on");
        });
    }
}

// It holds the nearest step to the speed at which the driver has let go. A pedal switches it off, too: who only wanted
// to go a little faster reads that from now on he has to hold the speed himself.
void CruiseControlManager::HandleSwitched(bool isOn) {
    constexpr const char* switchedOff = "Cruise control off";
    _container->Show(isOn);
    if (isOn) {
        SetTargetSpeedKPH(RoundTo(SPEED_STEP_KPH, GetTargetSpeedKPH()));
        ui::WithdrawToast(switchedOff);
    } else {
        ui::ShowToast(switchedOff);
    }
}

void CruiseControlManager::SetTargetSpeedKPH(float speed) {
    const float held = Clamp(speed, _minSpeedKPH, _maxSpeedKPH);
    _cruise->targetSpeed = held / 3.6f;
    _targetSpeed->SetText(Format("{0:F0}", held));
}

void CruiseControlManager::EachFrame() {
    if (!_cruise || !_cruise->IsOn() || !GroupState::At(_container->GetObject()).interactable) {
        return;
    }
    const GamepadButton slower = *ui::GetPlan(ui::RideKey::Slower).button;
    const GamepadButton faster = *ui::GetPlan(ui::RideKey::Faster).button;
    if (Input::WasPressed(slower)) {
        DecreaseCruiseControlSpeed();
    } else if (Input::WasPressed(faster)) {
        IncreaseCruiseControlSpeed();
    }
    Input::TakePress(slower); // which else shift gears
    Input::TakePress(faster);
}

CruiseControlManager& CruiseControlManager::Add(SceneObject& hud, SceneObject& screen) {
    constexpr float aboveSpeed = 252.0f;
    CruiseControlManager& cruise = hud.AddComponent<CruiseControlManager>();
    LinearLayout& panel = ui::AddGlass(screen, "Cruise Control", false, 14.0f, {12, 10, 12, 10});
    panel.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, aboveSpeed}, {316, 108});
    cruise._container = &panel.GetObject().AddComponent<CanvasGroup>();
    const auto addButton = [&](Icon icon, ui::RideKey key, void (CruiseControlManager::*change)()) {
        Button& button = ui::AddIconButton(panel.GetObject(), icon, ButtonKind::Dark, 88.0f);
        button.OnClicked.Add(&cruise, change);
        ui::AnswerKeys(button, key);
        ui::AddEdgeKeyCap(button.GetObject(), key);
    };
    addButton(Icon::Minus, ui::RideKey::Slower, &CruiseControlManager::DecreaseCruiseControlSpeed);
    cruise._targetSpeed =
        &ui::AddLine(panel.GetObject(), "", 50.0f, ui::colors::leaf, true, HorizontalAlignment::Center);
    ui::FixSize(*cruise._targetSpeed, {88, 88});
    addButton(Icon::Plus, ui::RideKey::Faster, &CruiseControlManager::IncreaseCruiseControlSpeed);
    return cruise;
}

} // namespace vehicle
