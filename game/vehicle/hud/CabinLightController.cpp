/*
 * Links a button to the CabinLightManager: a click asks the manager to toggle, and its OnChanged
 * recolours the icon, so changes made elsewhere show too.
 */
#include "game/vehicle/hud/CabinLightController.h"

#include "engine/ui/Button.h"
#include "game/ui/Theme.h"

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

COMPONENT_CODE(CabinLightController)

CabinLightController& CabinLightController::Add(Button& button) {
    auto& controller = button.GetObject().AddComponent<CabinLightController>();
    controller.icon = button.GetObject().GetChild(0).GetComponent<Image>();
    button.OnClicked.Add(&controller, &CabinLightController::Toggle);
    return controller;
}

void CabinLightController::Init(CabinLightManager& manager) {
    // Kept before the first Show, which asks it for the interior light.
    _manager = &manager;
    manager.OnChanged.Add(this, &CabinLightController::Show);
    manager.WatchForEvening();
    Show(manager.IsOn());
}

void CabinLightController::Toggle() {
    // Clicks before Init do nothing.
    if (_manager) {
        _manager->Toggle();
    }
}

void CabinLightController::Show(bool isOn) {
    // Snow is off, sky the interior, leaf any other light.
    icon->SetColor(!isOn ? colors::snow : _manager->IsInteriorOn() ? colors::sky : colors::leaf);
}

} // namespace vehicle
