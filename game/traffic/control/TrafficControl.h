#pragma once
// TrafficControl: what tells road users to wait or to go: a signal, a crossing for people, a junction. It joins the
// TrafficRuleSystem while it is enabled, and holds the waypoints at its stop lines, which it finds again whenever tiles
// come or go. Drivers ask the rule system, not the controls.

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "game/traffic/graph/IPathQueryService.h"

#include <vector>

namespace traffic {

GAME_ENUM(SignalPhase, int, Green, Yellow, Red)

// Prepare: it is about to turn red. Vehicles that can still stop comfortably should.
GAME_ENUM(RuleAction, int, Proceed, Prepare, Stop, Yield)

GAME_ENUM(TrafficControlType, int, Signal, Crosswalk, Intersection)
GAME_ENUM(TrafficAgentKind, int, Vehicle, Pedestrian)

class ITrafficControl {
public:
    virtual int GetControlId() const = 0; // its component's instance id
    virtual TrafficControlType GetControlType() const = 0;
    virtual SignalPhase GetPhase(TrafficAgentKind kind) const = 0;
    virtual const std::vector<int>& GetBoundWaypointIds() const = 0;
    virtual void CallForWalk() {} // somebody on foot waits at it

protected:
    ~ITrafficControl() = default;
};

// Of controls that run by the clock: called once a frame.
class ITrafficControlTickable {
public:
    virtual void TickControl(float deltaTime) = 0;

protected:
    ~ITrafficControlTickable() = default;
};

class IntersectionCoordinator;

// Of junctions, whose middle must stay free.
class IIntersectionBox {
public:
    virtual engine::Ref<IntersectionCoordinator> GetCoordinator() const = 0;

protected:
    ~IIntersectionBox() = default;
};

// What the control at a waypoint asks for.
struct TrafficRuleResult {
    bool HasControl = false;
    RuleAction Action = RuleAction::Proceed;
    SignalPhase Phase = SignalPhase::Green;
    int ControlId = 0;
    TrafficControlType ControlType = TrafficControlType::Signal;

    bool RequiresStop() const { return Action == RuleAction::Stop || Action == RuleAction::Yield; }
};

struct TrafficEvents {
    // The signal's control id; raised for all signals of a junction whenever one of them changes.
    static inline engine::Event<int, SignalPhase> OnSignalPhaseUpdated;
};

class TrafficControl : public engine::Component, public ITrafficControl {
    COMPONENT(TrafficControl, Component)

public:
    int GetControlId() const override { return GetInstanceId(); }
    TrafficControlType GetControlType() const override { return TrafficControlType::Intersection; }
    SignalPhase GetPhase(TrafficAgentKind /*kind*/) const override { return SignalPhase::Green; }
    const std::vector<int>& GetBoundWaypointIds() const override { return _bound; }

protected:
    virtual void WhenEnabled();
    virtual void WhenDisabled();

    // Fills _bound, which is empty. Called again after each change of the road graph.
    virtual void FindWaypoints(const IPathQueryService& /*roads*/) {}
    // Adds the nearest one to a place, if there is any that isn't bound already.
    void BindNearest(const IPathQueryService& roads, engine::Vector3 place, WaypointType type, float within);

    std::vector<int> _bound;

private:
    bool Subscribe(); // false while there is no road graph
    void Bind();

    engine::Ref<IPathQueryService> _query;
};

} // namespace traffic
