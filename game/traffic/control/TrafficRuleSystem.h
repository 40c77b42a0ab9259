#pragma once
// TrafficRuleSystem: knows all traffic controls and answers those who drive or walk.
//
//   const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance();   // none where no control ever stood
//   TrafficRuleResult rule;
//   if (rules && rules->TryEvaluate(waypoint, TrafficAgentKind::Vehicle, rule) && rule.RequiresStop()) ...
//   const auto junction = rules->TryGetControl(waypoint).As<UncontrolledIntersection>();
//
// Signals change by what comes towards them: report yourself with ReportStopLineDemand, some times a second. Controls
// come and go with their tiles. Main thread only.

#include "game/foundation/updates/IManagedUpdatable.h"
#include "game/traffic/control/TrafficControl.h"

#include <functional>
#include <unordered_map>

namespace traffic {

class TrafficSignal;
class UncontrolledIntersection;

class TrafficRuleSystem : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(TrafficRuleSystem, Component)

public:
    static constexpr int executionOrder = -95;

    static engine::Ref<TrafficRuleSystem> GetInstance();    // made at first use; none while the game quits
    static engine::Ref<TrafficRuleSystem> TryGetInstance(); // never makes one

    // --- What a control asks for ---

    static RuleAction MapAction(SignalPhase phase, TrafficAgentKind kind);

    // None when the waypoint has no control.
    engine::Ref<ITrafficControl> TryGetControl(int waypointId);
    bool TryEvaluate(int waypointId, TrafficAgentKind kind, TrafficRuleResult& result);

    // Tells the signal at a waypoint who comes. `distance` is that to the stop line.
    void ReportStopLineDemand(int waypointId, int agentId, float distance, bool stopped, bool isPlayer);

    // --- What is near; none when nothing is ---

    engine::Ref<IntersectionCoordinator> TryGetIntersectionBoxAt(engine::Vector3 place) const;
    engine::Ref<IntersectionCoordinator> TryGetIntersectionBoxAhead(engine::Vector3 place, engine::Vector3 forward,
                                                                    float lookahead) const;
    engine::Ref<TrafficSignal> TryGetSignalAhead(engine::Vector3 place, engine::Vector3 forward, float range) const;
    engine::Ref<UncontrolledIntersection> TryGetUncontrolledAhead(engine::Vector3 place, engine::Vector3 forward,
                                                                  float range) const;

    // --- For controls ---

    static void RegisterControl(engine::Ref<ITrafficControl> control);
    static void UnregisterControl(engine::Ref<ITrafficControl> control);
    // Called twice a second until it returns true.
    static void RequestLateBind(std::function<bool()> tryBind);
    // The waypoints of some control have changed.
    void RebuildBindings() { _bindingsDirty = true; }

    const std::vector<engine::Ref<ITrafficControl>>& GetControls() const { return _controls; }
    engine::Event<engine::Ref<ITrafficControl>> ControlRegistered;
    engine::Event<engine::Ref<ITrafficControl>> ControlUnregistered;

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void WhenDestroyed();
    void WhenQuitting();

    int GetUpdateOrder() const override { return -10; }
    void ManagedUpdate(float deltaTime) override;
    void BindLateOnes(float deltaTime);

    void AddControl(engine::Ref<ITrafficControl> control);
    void RemoveControl(engine::Ref<ITrafficControl> control);
    void RebuildBindingsNow();

    std::vector<engine::Ref<ITrafficControl>> _controls; // in the order in which they came
    std::vector<engine::Ref<ITrafficControlTickable>> _tickables;
    std::vector<engine::Ref<IntersectionCoordinator>> _boxes;
    std::unordered_map<int, engine::Ref<ITrafficControl>> _waypointToControl;
    bool _bindingsDirty = false;
    std::vector<std::function<bool()>> _lateBinders;
    float _lateBindTimer = 0.0f; // seconds
};

} // namespace traffic
