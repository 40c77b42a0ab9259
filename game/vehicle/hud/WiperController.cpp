#include "game/vehicle/hud/WiperController.h"

#include "engine/assets/Resources.h"

using namespace engine;

namespace vehicle {

COMPONENT_CODE(WiperController)

void WiperController::Init(WiperReference& wipers) {
    _wiperReference = &wipers;
    SetIsWiperOn(false);
    for (const Ref<WiperRotation>& wiper : wipers._wiperAnimations) {
        wiper->Initialize(Resources::Load<AudioClip>("Sounds/Bus/Wiper Up"),
                          Resources::Load<AudioClip>("Sounds/Bus/Wiper Down"));
    }
    for (const Ref<Button>& button : _buttons) {
        button->OnClicked.Add(this, &WiperController::Toggle);
    }
}

void WiperController::SetIsWiperOn(bool isOn) {
    _isWiperOn = isOn;
    if (_wiperReference) {
        _wiperReference->SwitchOn(isOn);
    }
}

void WiperController::Toggle() {
    SetIsWiperOn(!_isWiperOn);
    OnWiperTurned.Raise(_isWiperOn);
}

} // namespace vehicle
