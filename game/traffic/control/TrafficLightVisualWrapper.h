#pragma once
// TrafficLightVisualWrapper: lights the lamps of a signal's heads and writes the countdown below them, as the
// TrafficLightVisual beside it says.

#include "game/traffic/control/CountdownDigits.h"
#include "game/traffic/control/TrafficLightVisual.h"

namespace traffic {

// The lamps of one head of a signal.
class SignalVisual : public engine::Component {
    COMPONENT(SignalVisual, Component)

public:
    LampObjects red, green, yellow;
    std::vector<engine::Ref<CountdownDigits>> timer;
    FIELDS(red, green, yellow, timer)
};

class TrafficLightVisualWrapper : public engine::Component {
    COMPONENT(TrafficLightVisualWrapper, Component)

public:
    using RequiredComponents = engine::ComponentList<TrafficLightVisual>;

    std::vector<engine::Ref<SignalVisual>> signalVisual;
    FIELDS(signalVisual)

private:
    using Lamps = std::vector<engine::Ref<engine::MeshRenderer>>;

    void WhenCreated();
    void OnLampsChanged(bool red, bool yellow, bool green);
    void OnTimerTextUpdate(std::string text);
    void OnTimerColorUpdate(engine::Color color);
    static Lamps CollectRenderers(const LampObjects& objects);

    Lamps _redLamps, _yellowLamps, _greenLamps;
};

} // namespace traffic
