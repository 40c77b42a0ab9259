#pragma once
// SignalController: the signals of a junction as older roads had them: one approach after the other gets green, by a
// clock of its own. Those of rides are ruled by TrafficSignal.

#include "engine/scene/Routine.h"
#include "game/traffic/control/TrafficLightVisualWrapper.h"

#include <vector>

namespace devtools {

GAME_ENUM(SignalState, int, Red, Yellow, Green)
GAME_ENUM(SignalType, int, Normal, Highway, Free, None)

class SignalController;

class SignalItem : public engine::Component {
    COMPONENT(SignalItem, Component)

public:
    engine::Ref<SignalController> signalController;
    engine::Ref<traffic::SignalVisual> lamps;
    SignalState state = SignalState::Red;
    FIELDS(signalController, lamps, state)

    void Show(SignalState newState);
    void StartSignalTimer(int seconds); // counts down to 0
    int GetSecondsLeft() const { return _secondsLeft; }

private:
    engine::Routine CountDown(int seconds);

    int _secondsLeft = 0;
    engine::RoutineRef _countdown;
};

class SignalController : public engine::Component {
    COMPONENT(SignalController, Component)

public:
    static constexpr int GREEN_AND_RED_WAIT_TIME_IN_SECONDS = 10;
    static constexpr int YELLOW_WAIT_TIME_IN_SECONDS = 3;

    std::vector<engine::Ref<SignalItem>> items; // in their turn
    SignalType signalType = SignalType::None;
    FIELDS(items, signalType)

    void SetState(int head, SignalState state) { items.at(static_cast<std::size_t>(head))->Show(state); }
    void SetAllSignals(SignalState state);
    bool TryGetIndexOf(const SignalItem& head, int& index) const; // -1 for one of another junction

private:
    void WhenStarted();
    engine::Routine Rotate();
    engine::Routine KeepFree();
};

} // namespace devtools
