#pragma once
// SunFlareWeatherGate: lets the sun shine into the lens only by day, from a clear sky and over a dry road. The shine
// comes and goes within some seconds.

#include "engine/scene/Component.h"

namespace weather {

class SunFlareWeatherGate : public engine::Component {
    COMPONENT(SunFlareWeatherGate, Component)

public:
    float _fadeSeconds = 3.0f;
    float _maxWetness = 0.05f; // a wetter road counts as one below clouds
    FIELDS(_fadeSeconds, _maxWetness)

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    bool IsBlocked() const;
};

} // namespace weather
