#pragma once
// CabinLightController: the switch of the cabin light. Its colour tells what is lit.

#include "engine/ui/Image.h"
#include "game/vehicle/lights/CabinLightManager.h"

namespace engine {
class Button;
}

namespace vehicle {

class CabinLightController : public engine::Component {
    COMPONENT(CabinLightController, Component)

public:
    // To its button.
    static CabinLightController& Add(engine::Button& button);

    // Once a ride, when its bus has been made.
    void Init(CabinLightManager& manager);

    engine::Ref<engine::Image> icon;
    FIELDS(icon)

private:
    void Toggle();
    void Show(bool isOn);

    engine::Ref<CabinLightManager> _manager;
};

} // namespace vehicle
