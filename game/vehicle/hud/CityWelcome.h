#pragma once
// CityWelcome: greets the driver for three seconds when the bus comes into a city. It sits on the HUD's object.

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

#include <string>

namespace vehicle {

class CityWelcome : public engine::Component {
    COMPONENT(CityWelcome, Component)

public:
    // With a sound where the ride leads to. A second city takes the first one's place.
    void Show(const std::string& city, bool playSound);

    engine::Ref<engine::Label> _welcomeText;
    engine::Ref<engine::CanvasGroup> _welcomeTextCanvas;
    FIELDS(_welcomeText, _welcomeTextCanvas)

private:
    engine::Routine Greet();

    engine::RoutineRef _welcomeRoutine;
};

CityWelcome& AddCityWelcome(engine::SceneObject& canvas, engine::SceneObject& screen);

} // namespace vehicle
