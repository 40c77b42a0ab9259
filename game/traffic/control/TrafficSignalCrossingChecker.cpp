/*
 * While checking is on, each managed update compares the object's place with the stop lines of the
 * signals that have a waypoint, and raises OnSignalCrossed with the phase shown as a line is
 * passed. RefreshSignals rebuilds the list from time to time; DetectCrossing works on it. A line
 * acts like a trigger: it is armed some way before it and fires once beyond it. Leaving the
 * approach, switching the checking or a refresh of the paths disarms it.
 */
#include "game/traffic/control/TrafficSignalCrossingChecker.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <optional>
#include <utility>

namespace traffic {

using engine::Ref;
using engine::Time;
using engine::Vector3;

COMPONENT_CODE(TrafficSignalCrossingChecker)

void TrafficSignalCrossingChecker::WhenEnabled() {
    foundation::ManagedUpdateHub::Register(this);
    RefreshSoon();
}

void TrafficSignalCrossingChecker::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    if (_roads) {
        _roads->RuntimePathRefreshCompleted().Remove(this, &TrafficSignalCrossingChecker::HandlePathRefreshed);
    }
    // Without a service RefreshSignals fetches it and subscribes anew after the next enabling;
    // were it kept, no path refresh would be heard again.
    _roads = nullptr;
    Disarm();
}

void TrafficSignalCrossingChecker::SetChecking(bool isChecking) {
    if (isChecking != std::exchange(_checking, isChecking)) {
        Disarm();
        RefreshSoon();
    }
}

void TrafficSignalCrossingChecker::Disarm() {
    for (auto& [id, tracked] : _signals) {
        tracked.isArmed = false;
    }
}

// Tiles have come or gone.
void TrafficSignalCrossingChecker::HandlePathRefreshed() {
    Disarm();
    RefreshSoon();
}

void TrafficSignalCrossingChecker::ManagedUpdate(float /*deltaTime*/) {
    if (_checking) {
        if (Time::GetUnscaledNow() >= _nextRefreshTime) {
            RefreshSignals();
        }
        DetectCrossing();
    }
}

void TrafficSignalCrossingChecker::RefreshSignals() {
    constexpr double retryAfter = 1.0, rescanAfter = 10.0; // seconds
    _rules = TrafficRuleSystem::TryGetInstance();
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::TryGetInstance();
    // Only a missing service is fetched, so the handler is added once and not with each rescan.
    if (graph && !_roads) {
        _roads = graph->GetPathQuery();
        _roads->RuntimePathRefreshCompleted().Add(this, &TrafficSignalCrossingChecker::HandlePathRefreshed);
    }
    if (!_rules || !_roads) {
        _nextRefreshTime = Time::GetUnscaledNow() + retryAfter;
        return;
    }
    _nextRefreshTime = Time::GetUnscaledNow() + rescanAfter;
    // Armed lines are carried over by control id, or a rescan between arming and crossing would
    // swallow the crossing. Signals that have no waypoint now drop out.
    std::map<int, TrackedSignal> before = std::exchange(_signals, {});
    for (const Ref<ITrafficControl>& control : _rules->GetControls()) {
        const auto signal = control.As<TrafficSignal>();
        const RuntimeWaypoint* waypoint = signal && !signal->GetBoundWaypointIds().empty()
                                              ? _roads->TryGetWaypoint(signal->GetBoundWaypointIds().front())
                                              : nullptr;
        if (waypoint) {
            TrackedSignal& tracked = _signals[signal->GetControlId()];
            tracked = before[signal->GetControlId()];
            tracked.signal = signal;
            tracked.stopPosition = signal->GetStopPosition();
            tracked.roadForward = Flat(waypoint->GetForward()).Normalized();
        }
    }
}

void TrafficSignalCrossingChecker::Measure(TrackedSignal& tracked, Vector3 heading) const {
    // With a lane along +z and its line at the origin, a bus at (3, 0, -5) has along = -5 and
    // beside = 3: five metres to go, three to the side.
    const Vector3 way = Flat(GetObject().GetPosition() - tracked.stopPosition);
    tracked.along = Dot(way, tracked.roadForward);
    tracked.beside = (way - tracked.roadForward * tracked.along).Length();
    tracked.isOnApproach = tracked.signal && tracked.signal->IsActiveAndEnabled() && way.Length() <= _detectionRange &&
                           tracked.beside <= _maximumLateralDistance &&
                           Dot(heading, tracked.roadForward) >= _minimumFacingDot;
}

float TrafficSignalCrossingChecker::GetCrossedDistance(const TrafficSignal& signal) const {
    return signal.GetPhase() == SignalPhase::Red ? _crossedAtRedDistance : _crossedLineDistance;
}

// Lanes lie side by side: the line that counts is that of the nearest one.
void TrafficSignalCrossingChecker::DetectCrossing() {
    const Vector3 heading = Flat(GetObject().GetForward()).Normalized();
    const TrackedSignal* nearest = nullptr;
    for (auto& [id, tracked] : _signals) {
        Measure(tracked, heading);
        // After this an armed line is also on approach, so its signal exists and may be
        // dereferenced below.
        tracked.isArmed &= tracked.isOnApproach;
        if (tracked.isOnApproach && (!nearest || tracked.beside < nearest->beside)) {
            nearest = &tracked;
        }
    }
    std::optional<SignalPhase> crossed;
    for (auto& [id, tracked] : _signals) {
        // With the default distances a line is armed at along = -2 and fires at 0.25; a bus that
        // first turns up at -1 raises nothing.
        if (tracked.isOnApproach && tracked.along <= -_armBeforeLineDistance) {
            tracked.isArmed = true;
        } else if (tracked.isArmed && tracked.along >= GetCrossedDistance(*tracked.signal)) {
            // Spent even when another lane is nearer, so that a later swerve cannot report this
            // line after the fact.
            tracked.isArmed = false;
            if (&tracked == nearest) {
                crossed = tracked.signal->GetPhase();
            }
        }
    }
    // Raised after the loops, so a handler that calls back does not meet a half-finished pass.
    if (crossed) {
        OnSignalCrossed.Raise(*crossed);
    }
}

} // namespace traffic
