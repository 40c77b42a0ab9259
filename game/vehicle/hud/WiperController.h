#pragma once
// WiperController: the switch of the wipers on the ride's HUD. Every ride begins with them off, and one that is gone on
// with as it was left.

#include "engine/ui/Button.h"
#include "game/vehicle/wipers/WiperRotation.h"

namespace vehicle {

class WiperController : public engine::Component {
    COMPONENT(WiperController, Component)

public:
    std::vector<engine::Ref<engine::Button>> _buttons;
    FIELDS(_buttons)

    void Init(WiperReference& wipers);

    bool GetIsWiperOn() const { return _isWiperOn; }
    void SetIsWiperOn(bool isOn);
    void Toggle();
    engine::Event<bool> OnWiperTurned; // by a press

private:
    engine::Ref<WiperReference> _wiperReference;
    bool _isWiperOn = false;
};

} // namespace vehicle
