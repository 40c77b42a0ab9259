#pragma once
// TrafficSignal: the lights for one lane. A TrafficIntersection changes them; it reads from each signal who comes
// towards it.

#include "game/traffic/control/TrafficControl.h"

#include <map>

namespace traffic {

class TrafficSignal : public TrafficControl {
    COMPONENT(TrafficSignal, TrafficControl)

public:
    engine::Ref<engine::SceneObject> _stopLine; // where vehicles stop; none is the signal itself
    WaypointType _waypointType = WaypointType::Vehicle;
    int _stopLineTagMask = 0;     // only a waypoint with one of these tags; 0 asks for none
    float _searchDistance = 8.0f; // metres from the stop line
    SignalPhase _initialPhase = SignalPhase::Red;
    FIELDS(_stopLine, _waypointType, _stopLineTagMask, _searchDistance, _initialPhase)

    TrafficControlType GetControlType() const override { return TrafficControlType::Signal; }
    // Green for people: it holds none of them back.
    SignalPhase GetPhase(TrafficAgentKind kind) const override;
    SignalPhase GetPhase() const { return _phase; }
    void SetPhase(SignalPhase phase);
    engine::Vector3 GetStopPosition() const;

    // Whole seconds until it changes, for its lamps.
    bool HasTimer() const { return _hasTimer; }
    int GetTimerSeconds() const { return _timerSeconds; }
    void SetTimer(float seconds);
    void ClearTimer();

    engine::Event<SignalPhase> PhaseChanged;
    engine::Event<int> TimerChanged; // seconds, or -1 when there is no countdown

    // --- Who comes ---

    struct Demand {
        int agents = 0;
        int queued = 0;                          // of them, standing
        bool player = false;                     // is among them
        float playerDistance = engine::infinity; // metres; he counts from any
        float playerWait = -engine::infinity;    // seconds; below 0 he is still on his way to the line
    };

    // `now` is the game's clock. An agent that is silent for 1.5 s is forgotten.
    void ReportApproach(int agentId, float distance, bool stopped, bool isPlayer, double now);
    Demand CountApproaching(float range, double now);

protected:
    void FindWaypoints(const IPathQueryService& roads) override;

private:
    struct Approach {
        double stamp = 0.0;
        float distance = 0.0f;
        double waitsFrom = 0.0;
        bool stopped = false;
        bool player = false;
    };

    void WhenCreated();

    SignalPhase _phase = SignalPhase::Green;
    bool _phaseSet = false; // by its junction, which may wake first
    int _timerSeconds = 0;
    bool _hasTimer = false;
    bool _isBindingKnown = false;         // whether it found a waypoint, which is said once
    std::map<int, Approach> _approaching; // by agent
};

} // namespace traffic
