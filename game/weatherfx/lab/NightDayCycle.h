#pragma once
// NightDayCycle: a window that turns the hour of the sky, and lets days run by.

#include "game/weatherfx/lab/NightUI.h"

namespace weatherfx {

class NightDayCycle : public engine::Component {
    COMPONENT(NightDayCycle, Component)

public:
    float timeOfDay = 0.6667f; // 0..1, 0.5 is noon
    float autoSpeed = 0.0f;    // degrees that the sun goes on in a second
    bool showSlider = true;
    FIELDS(timeOfDay, autoSpeed, showSlider)

    void Apply();
    static std::string TimeLabel(float timeOfDay); // "16:00"

private:
    void WhenStarted();
    void EachFrame();
    void WhenDisabled() { NightUI::Close(_window); }

    engine::Ref<NightUI> _window;
};

} // namespace weatherfx
