#pragma once
// DriverPanel: what the driver has before him on the screen: speed and gear, the bus's switches, and for fingers and
// the mouse a steering wheel and pedals, which step aside for players with a keyboard or a gamepad. Advice leads who
// has never driven until the bus moves.

#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/vehicle/VehicleLights.h"

#include <vector>

namespace engine {
class VehicleController;
}

namespace street {

class DriverPanel : public engine::Component {
    COMPONENT(DriverPanel, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Canvas>;

    // Builds it for this bus.
    static DriverPanel& Add(engine::Scene& scene, engine::VehicleController& bus);
    // From now on each ride has one, once its bus stands in its place.
    static void AddToRides();

private:
    void EachLateFrame();
    void ShowSpeed();
    void ShowSwitches();
    void ShowAdvice();
    void ShowControlsForFingers();

    void BuildGauge(engine::SceneObject& row);
    void BuildSwitches();
    void BuildSteeringWheel();
    void BuildPedals();
    void BuildViewButton();
    void BuildAdvice();

    engine::Ref<engine::VehicleController> _bus;
    engine::Ref<engine::VehicleLights> _lights;
    engine::Ref<engine::Image> _speedRing;
    engine::Ref<engine::Label> _speed;
    engine::Ref<engine::Label> _gear;
    engine::Ref<engine::SceneObject> _advice;
    engine::Ref<engine::Label> _adviceText;
    bool _hasDriven = false;
    engine::Ref<engine::CanvasGroup> _forFingers; // wheel and pedals
    bool _wantsFingers = true;
    float _timeWithoutKeys = engine::infinity; // seconds

    struct Switch {
        engine::Ref<engine::Image> icon;
        bool (*isOn)(const DriverPanel&);
        engine::Color color;
    };

    std::vector<Switch> _switches;
};

} // namespace street
