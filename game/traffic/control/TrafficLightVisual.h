#pragma once
// TrafficLightVisual: tells lamps and countdowns what a signal shows. TrafficLightVisualWrapper lights those of the
// game's own signal heads by it.

#include "engine/maths/Color.h"
#include "game/traffic/control/TrafficSignal.h"

#include <array>

namespace traffic {

// SetActive: it switches the lamps' objects on and off. Callback: it only raises LampsChanged.
GAME_ENUM(LampDriveMode, int, SetActive, Callback)

using LampObjects = std::vector<engine::Ref<engine::SceneObject>>;

class TrafficLightVisual : public engine::Component {
    COMPONENT(TrafficLightVisual, Component)

public:
    engine::Ref<TrafficSignal> _signal;
    LampObjects _redObjects, _yellowObjects, _greenObjects;
    LampDriveMode _lampMode = LampDriveMode::SetActive;
    bool _updateTimer = false; // also raises the events of the countdown
    engine::Color _redTimerColor{1, 0, 0, 1};
    engine::Color _yellowTimerColor{1, 0.92156863f, 0.015686275f, 1};
    engine::Color _greenTimerColor{0, 1, 0, 1};
    FIELDS(_signal, _redObjects, _yellowObjects, _greenObjects, _lampMode, _updateTimer, _redTimerColor,
           _yellowTimerColor, _greenTimerColor)

    void SetSignal(engine::Ref<TrafficSignal> signal);
    void SetObjectsExternal(LampObjects red, LampObjects yellow, LampObjects green);

    engine::Event<bool, bool, bool> LampsChanged; // red, yellow and green are lit; none without a signal
    engine::Event<std::string> SetTimerString;    // empty without a countdown
    engine::Event<engine::Color> SetTimerColor;

    // Raises all that it has to say at the moment.
    void ApplyCurrentState();

private:
    void WhenEnabled();
    void WhenDisabled();
    void Subscribe();
    void Unsubscribe();
    void Apply(SignalPhase phase);
    void ApplyTimer(int seconds);
    void SetLamps(bool red, bool yellow, bool green);
    engine::Color GetTimerColor(SignalPhase phase) const;

    bool _warnedNoSignal = false;
};

} // namespace traffic
