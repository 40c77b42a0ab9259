/*
 * Turns the phase and countdown of a TrafficSignal into lamp states, timer text and timer colour.
 * While the component is enabled it listens to the signal's events, and ApplyCurrentState supplies
 * the state that was reached before it began to listen. Phases run through Apply to SetLamps,
 * seconds through ApplyTimer, and both end in events for whoever draws the light.
 */
#include "game/traffic/control/TrafficLightVisual.h"

#include "engine/core/Log.h"

#include <utility>

namespace traffic {

using engine::Ref;

COMPONENT_CODE(TrafficLightVisual)

void TrafficLightVisual::WhenEnabled() {
    Subscribe();
    ApplyCurrentState();
}

void TrafficLightVisual::WhenDisabled() { Unsubscribe(); }

void TrafficLightVisual::SetSignal(Ref<TrafficSignal> signal) {
    if (signal == _signal) {
        return;
    }
    // While disabled nothing is subscribed, so storing the signal is enough: WhenEnabled
    // subscribes to it and applies its state.
    if (!IsActiveAndEnabled()) {
        _signal = signal;
        return;
    }
    // Unsubscribe works on _signal, so it has to run before the new one is stored, or the old
    // signal would go on calling this component.
    Unsubscribe();
    _signal = signal;
    Subscribe();
    ApplyCurrentState();
}

void TrafficLightVisual::SetObjectsExternal(LampObjects red, LampObjects yellow, LampObjects green) {
    _redObjects = std::move(red);
    _yellowObjects = std::move(yellow);
    _greenObjects = std::move(green);
    if (IsActiveAndEnabled()) {
        ApplyCurrentState();
    }
}

void TrafficLightVisual::Subscribe() {
    if (_signal) {
        _signal->PhaseChanged.Add(this, &TrafficLightVisual::Apply);
        if (_updateTimer) {
            _signal->TimerChanged.Add(this, &TrafficLightVisual::ApplyTimer);
        }
    }
}

void TrafficLightVisual::Unsubscribe() {
    if (_signal) {
        _signal->PhaseChanged.Remove(this, &TrafficLightVisual::Apply);
        // Removed whatever _updateTimer says now, since it may have been switched off after
        // Subscribe added the handler.
        _signal->TimerChanged.Remove(this, &TrafficLightVisual::ApplyTimer);
    }
}

void TrafficLightVisual::ApplyCurrentState() {
    if (!_signal) {
        SetLamps(false, false, false);
        // The flag is set as it is read, so the warning comes once per component, however often
        // the state is applied.
        if (!std::exchange(_warnedNoSignal, true)) {
            engine::Log::Warning("[TrafficLightVisual] '" + GetObject().GetName() +
                                 "' has no TrafficSignal assigned — all lamps off until one is wired.");
        }
        return;
    }
    Apply(_signal->GetPhase());
    if (_updateTimer) {
        // -1 stands for no countdown: ApplyTimer turns it into an empty text, while 0 still shows
        // as "0".
        ApplyTimer(_signal->HasTimer() ? _signal->GetTimerSeconds() : -1);
    }
}

void TrafficLightVisual::Apply(SignalPhase phase) {
    SetLamps(phase == SignalPhase::Red, phase == SignalPhase::Yellow, phase == SignalPhase::Green);
    if (_updateTimer) {
        SetTimerColor.Raise(GetTimerColor(phase));
    }
}

void TrafficLightVisual::ApplyTimer(int seconds) {
    SetTimerString.Raise(seconds < 0 ? std::string() : std::to_string(seconds));
}

void TrafficLightVisual::SetLamps(bool red, bool yellow, bool green) {
    if (_lampMode == LampDriveMode::SetActive) {
        for (const auto& [lamps, isLit] :
             {std::pair{&_redObjects, red}, {&_yellowObjects, yellow}, {&_greenObjects, green}}) {
            for (const Ref<engine::SceneObject>& lamp : *lamps) {
                if (lamp) {
                    lamp->SetActive(isLit);
                }
            }
        }
    }
    // Raised in both lamp modes; in Callback mode the loop above is skipped and this is the sole
    // output for the lamps.
    LampsChanged.Raise(red, yellow, green);
}

engine::Color TrafficLightVisual::GetTimerColor(SignalPhase phase) const {
    switch (phase) {
    case SignalPhase::Green:
        return _greenTimerColor;
    case SignalPhase::Yellow:
        return _yellowTimerColor;
    case SignalPhase::Red:
        break;
    }
    return _redTimerColor;
}

} // namespace traffic
