#pragma once
// GPSUIController: what hour it is on the ride, and what sky is over it, on the upper rim of the map.

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace vehicle {

class GPSUIController : public engine::Component {
    COMPONENT(GPSUIController, Component)

public:
    static constexpr float ClockInterval = 1.0f; // seconds from one look at the sky to the next

    static GPSUIController& Add(engine::SceneObject& map);
    // "7:05 PM", or "19:05". Hours beyond a day begin anew.
    static std::string GetClock(float hour, bool isTwelveHour);

    engine::Ref<engine::Label> _clockText;
    engine::Ref<engine::Image> _weatherIcon;
    bool _twelveHourClock = true;
    FIELDS(_clockText, _weatherIcon, _twelveHourClock)

private:
    void WhenEnabled() { _clockTimer = ClockInterval; }
    void EachFrame();

    float _clockTimer = ClockInterval;
};

} // namespace vehicle
