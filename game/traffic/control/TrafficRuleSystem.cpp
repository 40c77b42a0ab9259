/*
 * Keeps the register of traffic controls and answers what a road user has to do at a waypoint and
 * which control or junction lies ahead. Controls enter through static calls that find or create
 * the one service; from them it derives the lists of tickables and boxes and a map from waypoint
 * to control. The map is rebuilt lazily: a dirty flag is checked in the update and before a
 * lookup. Each update binds latecomers, refreshes the map, ticks the controls and then expires
 * entries in the boxes, in that order.
 */
#include "game/traffic/control/TrafficRuleSystem.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/control/UncontrolledIntersection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>

namespace traffic {

using engine::Ref;
using engine::Vector3;

COMPONENT_CODE(TrafficRuleSystem)

static Ref<TrafficRuleSystem> current;
static bool isQuitting = false;

// --- Its life ---

Ref<TrafficRuleSystem> TrafficRuleSystem::GetInstance() {
    // Once quitting has begun no new service is made, so objects that are torn down late get null
    // instead of a fresh one.
    if (!current && !isQuitting) {
        foundation::MakePersistentService<TrafficRuleSystem>("TrafficRuleSystem");
    }
    return TryGetInstance();
}

// Gives null while quitting even if the service still exists, which turns a late UnregisterControl
// into a no-op.
Ref<TrafficRuleSystem> TrafficRuleSystem::TryGetInstance() { return isQuitting ? Ref<TrafficRuleSystem>() : current; }

void TrafficRuleSystem::WhenCreated() {
    // The first instance stays in charge; a second one destroys itself and never becomes current.
    if (current) {
        Destroy();
        return;
    }
    current = this;
}

void TrafficRuleSystem::WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }

void TrafficRuleSystem::WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

void TrafficRuleSystem::WhenDestroyed() {
    // A surplus instance also passes through here when it goes, and must not clear the one in
    // charge.
    if (current == this) {
        current = nullptr;
        isQuitting = false; // whoever plays again starts anew
    }
}

void TrafficRuleSystem::WhenQuitting() { isQuitting = true; }

void TrafficRuleSystem::ManagedUpdate(float deltaTime) {
    BindLateOnes(deltaTime);
    if (_bindingsDirty) {
        RebuildBindingsNow();
    }
    // Runs over a copy, because a tick may register or remove controls and so change _tickables
    // during the loop.
    for (const Ref<ITrafficControlTickable>& control : std::vector(_tickables)) {
        if (control) {
            control->TickControl(deltaTime);
        }
    }
    for (const Ref<IntersectionCoordinator>& box : _boxes) {
        if (box) {
            box->Expire(engine::Time::GetNow());
        }
    }
}

void TrafficRuleSystem::BindLateOnes(float deltaTime) {
    constexpr float interval = 0.5f; // seconds
    // The wait starts at zero when the list was empty, so a first request is tried about half a
    // second later, not at once.
    _lateBindTimer = _lateBinders.empty() ? 0.0f : _lateBindTimer + deltaTime;
    if (_lateBindTimer >= interval) {
        _lateBindTimer = 0.0f;
        // The list is taken out before the calls, so a binder that requests another bind appends
        // to the emptied member and not to the vector being walked. Binders that return true are
        // dropped; the rest go back behind any new ones and are tried again after the next
        // interval.
        std::vector<std::function<bool()>> waiting = std::exchange(_lateBinders, {});
        std::erase_if(waiting, [](const auto& tryBind) { return tryBind(); });
        std::ranges::move(waiting, std::back_inserter(_lateBinders));
    }
}

// --- Controls come and go ---

void TrafficRuleSystem::RegisterControl(Ref<ITrafficControl> control) {
    const Ref<TrafficRuleSystem> rules = control ? GetInstance() : nullptr;
    if (rules) {
        rules->AddControl(control);
    }
}

void TrafficRuleSystem::UnregisterControl(Ref<ITrafficControl> control) {
    // Uses TryGetInstance, so that leaving never creates a service merely to be removed from it.
    const Ref<TrafficRuleSystem> rules = TryGetInstance();
    if (control && rules) {
        rules->RemoveControl(control);
    }
}

void TrafficRuleSystem::RequestLateBind(std::function<bool()> tryBind) {
    const Ref<TrafficRuleSystem> rules = tryBind ? GetInstance() : nullptr;
    if (rules) {
        rules->_lateBinders.push_back(std::move(tryBind));
    }
}

void TrafficRuleSystem::AddControl(Ref<ITrafficControl> control) {
    // Registering twice has no effect: no second entry and no second event.
    if (std::ranges::find(_controls, control) != _controls.end()) {
        return;
    }
    _controls.push_back(control);
    if (const auto tickable = control.As<ITrafficControlTickable>()) {
        _tickables.push_back(tickable);
    }
    const auto junction = control.As<IIntersectionBox>();
    // The coordinator is asked for once, at registration, so a junction must have it by then or
    // its box is not listed. The search keeps a coordinator that several controls share from being
    // listed twice.
    if (junction && junction->GetCoordinator() &&
        std::ranges::find(_boxes, junction->GetCoordinator()) == _boxes.end()) {
        _boxes.push_back(junction->GetCoordinator());
    }
    RebuildBindings();
    ControlRegistered.Raise(control);
}

void TrafficRuleSystem::RemoveControl(Ref<ITrafficControl> control) {
    // A control that was not registered ends here, without an event.
    if (std::erase(_controls, control) == 0) {
        return;
    }
    std::erase(_tickables, control.As<ITrafficControlTickable>());
    if (const auto junction = control.As<IIntersectionBox>()) {
        std::erase(_boxes, junction->GetCoordinator());
    }
    RebuildBindings();
    ControlUnregistered.Raise(control);
}

void TrafficRuleSystem::RebuildBindingsNow() {
    _bindingsDirty = false;
    _waypointToControl.clear();
    for (const Ref<ITrafficControl>& control : _controls) {
        for (const int waypoint : control->GetBoundWaypointIds()) {
            // The lookup adds an empty holder for a waypoint seen for the first time. If controls
            // A and B both name waypoint 12, in that order of registration, B replaces A and the
            // warning names both. A control that lists a waypoint twice causes no warning.
            Ref<ITrafficControl>& holder = _waypointToControl[waypoint];
            if (holder && holder != control) {
                engine::Log::Warning(engine::Format(
                    "[TrafficRules] Waypoint {0} is claimed by BOTH {1}({2}) and {3}({4}) — the first is silently "
                    "unenforced at this waypoint. Move a stop line.",
                    waypoint, engine::ToText(holder->GetControlType()), holder->GetControlId(),
                    engine::ToText(control->GetControlType()), control->GetControlId()));
            }
            holder = control;
        }
    }
}

// --- What a control asks for ---

RuleAction TrafficRuleSystem::MapAction(SignalPhase phase, TrafficAgentKind kind) {
    switch (phase) {
    case SignalPhase::Green:
        return RuleAction::Proceed;
    case SignalPhase::Yellow:
        return kind == TrafficAgentKind::Vehicle ? RuleAction::Prepare : RuleAction::Stop;
    case SignalPhase::Red:
        break;
    }
    return RuleAction::Stop;
}

Ref<ITrafficControl> TrafficRuleSystem::TryGetControl(int waypointId) {
    // A lookup between a registration and the next update would otherwise read the outdated map.
    if (_bindingsDirty) {
        RebuildBindingsNow();
    }
    const auto found = _waypointToControl.find(waypointId);
    return found != _waypointToControl.end() ? found->second : nullptr;
}

bool TrafficRuleSystem::TryEvaluate(int waypointId, TrafficAgentKind kind, TrafficRuleResult& result) {
    const Ref<ITrafficControl> control = TryGetControl(waypointId);
    if (!control) {
        // The caller's result is reset, so nothing from an earlier query survives a waypoint
        // without a control.
        result = {};
        return false;
    }
    const SignalPhase phase = control->GetPhase(kind);
    result = {true, MapAction(phase, kind), phase, control->GetControlId(), control->GetControlType()};
    return true;
}

void TrafficRuleSystem::ReportStopLineDemand(int waypointId, int agentId, float distance, bool stopped, bool isPlayer) {
    // Demand counts for signals alone; reports at other kinds of control are dropped.
    if (const auto signal = TryGetControl(waypointId).As<TrafficSignal>()) {
        signal->ReportApproach(agentId, distance, stopped, isPlayer, engine::Time::GetNow());
    }
}

// --- What is near ---

Ref<IntersectionCoordinator> TrafficRuleSystem::TryGetIntersectionBoxAt(Vector3 place) const {
    const auto found = std::ranges::find_if(_boxes, [place](const auto& box) { return box && box->Contains(place); });
    return found != _boxes.end() ? *found : nullptr;
}

Ref<IntersectionCoordinator> TrafficRuleSystem::TryGetIntersectionBoxAhead(Vector3 place, Vector3 forward,
                                                                           float lookahead) const {
    constexpr float beside = 4.0f; // metres that the way may miss a box by
    Ref<IntersectionCoordinator> nearest;
    float best = engine::infinity;
    for (const Ref<IntersectionCoordinator>& box : _boxes) {
        if (!box) {
            continue;
        }
        const Vector3 way = Flat(box->GetCenter() - place);
        const float distance = way.Length();
        // With forward of length 1, the length of the cross product is how far the centre lies
        // beside the way. For a radius of 10 and a lookahead of 20, a centre 25 m ahead and 12 m
        // aside counts: it is 27.7 m away, within 30, and 12 is within 14.
        const bool isAhead = Dot(forward, way) > 0 && distance <= box->GetRadius() + lookahead &&
                             Cross(forward, way).Length() <= box->GetRadius() + beside;
        if (isAhead && distance < best) {
            best = distance;
            nearest = box;
        }
    }
    return nearest;
}

namespace {

// Keeps the nearest of the places that lie before somebody.
class AheadSearch {
public:
    AheadSearch(Vector3 place, Vector3 forward, float range, float leastFacing)
        : _place(place), _forward(forward), _best(range), _leastFacing(leastFacing) {}

    // Has a side effect: a place that passes becomes the new limit, so call it last, after the
    // other conditions. The limit starts at the range, which is why a place beyond it never wins.
    // A place exactly as far as the best one replaces it.
    bool IsBetter(Vector3 line) {
        const Vector3 way = Flat(line - _place);
        const float distance = way.Length();
        if (distance > _best || Dot(way.Normalized(), _forward) < _leastFacing) {
            return false;
        }
        _best = distance;
        return true;
    }

private:
    Vector3 _place;
    Vector3 _forward;
    float _best; // metres
    float _leastFacing;
};

} // namespace

// In the middle of a junction the nearest line ahead is that of those who come towards him.
static bool IsFor(const ITrafficControl& control, Vector3 forward) {
    // For unit vectors this means less than 60 degrees between the line's direction and his.
    constexpr float leastAlike = 0.5f;
    const Ref<IPathQueryService> roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const std::vector<int>& lines = control.GetBoundWaypointIds();
    // A control bound to no waypoint has no direction to compare and is let through; ids that the
    // road network does not know are passed over.
    return lines.empty() || std::ranges::any_of(lines, [&](int id) {
               const RuntimeWaypoint* line = roads->TryGetWaypoint(id);
               return line && Dot(line->GetForward(), forward) > leastAlike;
           });
}

Ref<TrafficSignal> TrafficRuleSystem::TryGetSignalAhead(Vector3 place, Vector3 forward, float range) const {
    // 0.7 admits signals up to about 45 degrees off his heading; the search for junctions below
    // uses 0.5, about 60 degrees.
    AheadSearch search(place, forward, range, 0.7f);
    Ref<TrafficSignal> nearest;
    for (const Ref<ITrafficControl>& control : _controls) {
        const auto signal = control.As<TrafficSignal>();
        // IsFor must stand before IsBetter: a nearer signal for oncoming traffic would otherwise
        // shorten the limit and shut out the right one behind it.
        if (signal && IsFor(*signal, forward) && search.IsBetter(signal->GetStopPosition())) {
            nearest = signal;
        }
    }
    return nearest;
}

Ref<UncontrolledIntersection> TrafficRuleSystem::TryGetUncontrolledAhead(Vector3 place, Vector3 forward,
                                                                         float range) const {
    AheadSearch search(place, forward, range, 0.5f);
    Ref<UncontrolledIntersection> nearest;
    for (const Ref<ITrafficControl>& control : _controls) {
        const auto junction = control.As<UncontrolledIntersection>();
        if (!junction) {
            continue;
        }
        if (search.IsBetter(junction->GetObject().GetPosition())) { // over his line he is still before it
            nearest = junction;
        }
        // Centre and stop lines compete in the same search. With a centre at 25 m and a line at 15
        // m the limit drops to 15, so another junction has to offer a place at least that near to
        // win.
        for (const Ref<engine::SceneObject>& line : junction->_approachStopLines) {
            if (line && search.IsBetter(line->GetPosition())) {
                nearest = junction;
            }
        }
    }
    return nearest;
}

} // namespace traffic
