#pragma once
// CruiseControlManager: lets the driver choose the speed that the bus holds by itself, in steps of 5 km/h. It shows
// above the speedometer while the bus does so, and then the gamepad's shoulders change it, and no gear. A pedal pressed
// hard takes over.

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleModules.h"

namespace vehicle {

class CruiseControlManager : public engine::Component {
    COMPONENT(CruiseControlManager, Component)

public:
    static constexpr float SPEED_STEP_KPH = 5.0f;
    static constexpr int executionOrder = -120; // before the bus asks for its gear

    // Above the speedometer of a screen.
    static CruiseControlManager& Add(engine::SceneObject& hud, engine::SceneObject& screen);
    // Once a ride.
    void Init(engine::VehicleController& bus);

    // At the rev limit in the top gear.
    static float GetTopSpeedInKPH(const engine::VehicleController& bus);

    void IncreaseCruiseControlSpeed() { SetTargetSpeedKPH(GetTargetSpeedKPH() + SPEED_STEP_KPH); }
    void DecreaseCruiseControlSpeed() { SetTargetSpeedKPH(GetTargetSpeedKPH() - SPEED_STEP_KPH); }

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Label> _targetSpeed;
    FIELDS(_container, _targetSpeed)

private:
    void EachFrame();
    void HandleSwitched(bool isOn);
    float GetTargetSpeedKPH() const { return _cruise->targetSpeed * 3.6f; }
    void SetTargetSpeedKPH(float speed);

    engine::Ref<engine::CruiseControl> _cruise;
    float _minSpeedKPH = 40.0f;
    float _maxSpeedKPH = 0.0f;
};

} // namespace vehicle
