// Cruise: where to steer and how fast, when nobody is in the way.

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/VehicleContext.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::infinity;

namespace {

constexpr float kmhToMs = 1.0f / 3.6f;
constexpr float comfortableShare = 0.6f;       // of the full brake, for limits that it sees coming
constexpr float hardShare = 0.8f;              // for those that it doesn't
constexpr float gentleShare = 0.3f;            // for bends
constexpr float straight = 0.001f;             // radians; what turns less is no bend
constexpr float unknownDeceleration = 6.8670f; // m/s²
constexpr float worthAnotherWay = 5.0f;        // m/s too fast for the branch ahead
constexpr int mostExtensions = 4;              // of the route, in one look ahead

float GetTwiceDeceleration(float braking, float share) {
    return 2 * share * (braking > 0 ? braking : unknownDeceleration);
}

} // namespace

NodeStatus VehicleContext::Cruise() {
    _bb.Control.StopAhead = _bb.Arbiter.HasControlStop;
    _bb.Arbiter.Begin();

    ManeuverState& maneuver = _bb.Maneuver;
    const double now = engine::Time::GetNow();
    if (maneuver.Overtaking && !maneuver.KeepsLane && !_bb.FreePass.Overtaking && now > _bb.Pass.Deadline &&
        RoadAheadClear() && !PassingStandingLead()) {
        maneuver.Overtaking = false;
    }

    const RouteState& route = _bb.Route;
    if (route.Complete || route.Waypoints.size() < 2 || !EnsureQuery()) {
        _bb.Wishes.Target = _bb.Wishes.Next = GetPosition();
        _bb.Wishes.DesiredSpeed = _bb.Wishes.BaseCruiseSpeed = 0;
        _bb.Control.PassBlocked = _bb.Control.BlocksPass = false;
        _bb.Held.SlowLeadTime = _bb.Held.WedgedTime = 0;
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Cruise, GetPosition(), 0, "no route"));
        return NodeStatus::Success;
    }

    const auto getLast = [&route] { return static_cast<int>(route.Waypoints.size()) - 1; };
    _bb.Wishes.Target = WaypointPos(GetIndex());
    _bb.Wishes.Next = WaypointPos(std::min(GetIndex() + 1, getLast()));
    if (ArriveDistance > 0 && !IsInTightPass() && TargetIsBehind() &&
        Distance(_bb.Wishes.Target, GetPosition()) > ArriveDistance) {
        RefreshRouteTarget();
    }
    if (GetIndex() >= getLast()) {
        _bb.Wishes.Target = _bb.Wishes.Next = WaypointPos(getLast());
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Cruise, _bb.Wishes.Target, 0, "end of the route"));
    } else if (RouteEndBlocked()) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Cruise, WaypointPos(getLast()), 0, "closed road"));
    } else if (HasDestination() && IsRouteEndWithin(BrakeNoticeDistance(ArriveDistance))) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Cruise, WaypointPos(getLast()), 0, "destination"));
    }

    const float topSpeed = _hasController ? std::max(_controller->GetTopSpeedMS(), 1.0f) : 1.0f;
    const float base = CruiseSpeedKMH > 0 ? CruiseSpeedKMH * kmhToMs : topSpeed;
    _bb.Wishes.DesiredSpeed = base * std::max(DesiredSpeedRatio, 0.1f);
    _bb.Wishes.SpeedLimitCapMS = infinity;
    if (ObeySpeedLimits) {
        if (int kmh; _query->TryGetWaypointSpeedLimit(GetCurrentWaypoint(), kmh) && kmh >= 1) {
            _bb.Wishes.SpeedLimitCapMS = static_cast<float>(kmh) * kmhToMs * SpeedLimitScale;
        }
        if (!HasDestination()) {
            AvoidUnbrakeableBranch();
        }
        _bb.Wishes.DesiredSpeed =
            std::min(_bb.Wishes.DesiredSpeed, SpeedLimitAheadCap(std::max(_bb.Wishes.DesiredSpeed, _bb.Vehicle.Speed)));
    }
    _bb.Wishes.DesiredSpeed =
        std::min(_bb.Wishes.DesiredSpeed, BendAheadCap(std::max(_bb.Wishes.DesiredSpeed, _bb.Vehicle.Speed)));
    const Ref<VehiclePhysicsManager> physics = VehiclePhysicsManager::TryGetInstance();
    const float lodRatio = physics ? std::clamp(physics->GetLod().aiSpeedRatio, 0.1f, 1.0f) : 1.0f;
    _bb.Wishes.DesiredSpeed = std::min(lodRatio * _bb.Wishes.DesiredSpeed, CruiseCapMS);
    _bb.Wishes.BaseCruiseSpeed = _bb.Wishes.DesiredSpeed;

    _bb.Control.PassBlocked = ComputePassBlockedByControl();
    TickStillBlocked();
    TickSlowLead();
    TickWedge();
    TickGraphPassStall();
    return NodeStatus::Success;
}

bool VehicleContext::IsRouteEndWithin(float distance) const {
    Vector3 last = GetPosition();
    for (int i = GetIndex(); i < static_cast<int>(GetRoute().size()); ++i) {
        const Vector3 position = WaypointPos(i);
        distance -= Distance(last, position);
        last = position;
        if (distance < 0) {
            return false;
        }
    }
    return true;
}

// The road ahead as stretches of (start, end, limit); no limit is 0.
float VehicleContext::SpeedLimitAheadCap(float cruise) {
    const float twice = GetTwiceDeceleration(BrakingDeceleration(), comfortableShare);
    const float window = std::max(SpeedLimitAverageWindow, 1.0f);
    const float brakingDistance = cruise * cruise / twice;
    _limitSegments.clear();

    const std::vector<int>& route = _bb.Route.Waypoints;
    Vector3 last = GetPosition();
    float walked = 0;
    int extensions = 0;
    for (int i = GetIndex(); walked < brakingDistance + window; ++i) {
        if (i >= static_cast<int>(route.size())) {
            if (HasDestination() || extensions++ == mostExtensions) {
                break;
            }
            const int indexBefore = GetIndex();
            ExtendRoute();
            i += GetIndex() - indexBefore;
            if (i >= static_cast<int>(route.size())) {
                break;
            }
        }
        int kmh = 0;
        _query->TryGetWaypointSpeedLimit(route[static_cast<std::size_t>(i)], kmh);
        const Vector3 position = WaypointPos(i);
        const float start = walked;
        walked += Distance(last, position);
        last = position;
        _limitSegments.push_back({start, walked, kmh >= 1 ? static_cast<float>(kmh) * kmhToMs * SpeedLimitScale : 0});
    }

    float cap = infinity;
    for (std::size_t i = 0; i < _limitSegments.size() && _limitSegments[i].x <= brakingDistance; ++i) {
        const float from = _limitSegments[i].x;
        float limited = 0; // metres
        float sum = 0;
        for (std::size_t k = i; k < _limitSegments.size() && _limitSegments[k].x < from + window; ++k) {
            const Vector3 segment = _limitSegments[k];
            const float overlap = segment.z > 0 ? std::min(segment.y, from + window) - segment.x : 0;
            limited += overlap;
            sum += segment.z * overlap;
        }
        if (limited > 0.01f) {
            const float limit = sum / limited;
            cap = std::min(cap, std::sqrt(twice * from + limit * limit));
        }
    }
    return cap;
}

// From which it slows down gently to what the bends ahead allow. Lanes beside each other lead the same way: changing
// between them is no bend.
float VehicleContext::BendAheadCap(float cruise) const {
    if (!_hasController) {
        return infinity;
    }
    const float twice = GetTwiceDeceleration(BrakingDeceleration(), gentleShare);
    const float cornering = _controller->GetConfig().CorneringAccel;
    const std::vector<int>& route = _bb.Route.Waypoints;
    float cap = infinity, walked = Distance(GetPosition(), WaypointPos(GetIndex()));
    Vector3 way = WaypointForward(GetCurrentWaypoint(), GetBodyForward());
    for (int i = GetIndex() + 1; i < static_cast<int>(route.size()) && walked < cruise * cruise / twice; ++i) {
        const Vector3 onward = WaypointForward(route[static_cast<std::size_t>(i)], way);
        const float leg = Distance(WaypointPos(i - 1), WaypointPos(i));
        const float turn = Angle(way, onward) * engine::degreesToRadians;
        cap = std::min(cap, std::sqrt(cornering * leg / std::max(turn, straight) + twice * walked));
        walked += leg;
        way = onward;
    }
    return cap;
}

void VehicleContext::AvoidUnbrakeableBranch() {
    const float twice = GetTwiceDeceleration(BrakingDeceleration(), hardShare);
    const std::vector<int>& route = _bb.Route.Waypoints;
    Vector3 last = GetPosition();
    float walked = 0;
    for (int i = GetIndex();
         i < static_cast<int>(route.size()) && walked < _bb.Vehicle.Speed * _bb.Vehicle.Speed / twice; ++i) {
        const Vector3 position = WaypointPos(i);
        walked += Distance(last, position);
        last = position;
        int kmh = 0;
        _query->TryGetWaypointSpeedLimit(route[static_cast<std::size_t>(i)], kmh);
        const float limit = static_cast<float>(kmh) * kmhToMs * SpeedLimitScale;
        if (kmh <= 0 || _bb.Vehicle.Speed - limit < worthAnotherWay ||
            _bb.Vehicle.Speed * _bb.Vehicle.Speed <= twice * walked + limit * limit) {
            continue;
        }
        for (int branch = i - 1; branch >= GetIndex(); --branch) {
            int otherKmh;
            if (AlternativeEdge(branch, otherKmh) >= 0) {
                if (otherKmh > kmh) {
                    RepickBranch(branch);
                }
                return;
            }
        }
        return;
    }
}

int VehicleContext::AlternativeEdge(int index, int& bestKmh) const {
    bestKmh = -1;
    const std::vector<int>& route = _bb.Route.Waypoints;
    const auto getId = [&route](int i) {
        return i >= 0 && i < static_cast<int>(route.size()) ? route[static_cast<std::size_t>(i)] : noWaypoint;
    };
    const std::vector<traffic::RuntimeWaypointEdge>* edges = _query->TryGetEdges(getId(index));
    if (!edges || edges->size() < 2) {
        return noWaypoint;
    }
    int best = noWaypoint;
    for (const traffic::RuntimeWaypointEdge& edge : *edges) {
        const int candidate = edge.toGlobalId;
        if (candidate == getId(index + 1) || candidate == getId(index - 1) || NodeClosed(candidate)) {
            continue;
        }
        int kmh = 0;
        _query->TryGetWaypointSpeedLimit(candidate, kmh);
        kmh = kmh > 0 ? kmh : std::numeric_limits<int>::max();
        if (kmh > bestKmh) {
            bestKmh = kmh;
            best = candidate;
        }
    }
    return best;
}

void VehicleContext::RepickBranch(int index) {
    int kmh;
    const int other = AlternativeEdge(index, kmh);
    if (other < 0) {
        return;
    }
    std::vector<int>& route = _bb.Route.Waypoints;
    route.resize(static_cast<std::size_t>(index) + 1);
    route.push_back(other);
    ExtendRoute();
    _bb.Wishes.Next = WaypointPos(std::min(GetIndex() + 1, static_cast<int>(route.size()) - 1));
}

bool VehicleContext::RoadAheadClear() const {
    return !_bb.Situation.LeadIsVehicleLike || _bb.Perception.Snapshot.Forward.Distance > OvertakeClearDistance;
}

bool VehicleContext::ComputePassBlockedByControl() {
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    const bool hasLead = lead.Has && _bb.Situation.LeadIsVehicleLike;
    _bb.Control.BlocksPass = hasLead && ControlInPassWindow(lead);
    return _bb.Control.BlocksPass || (hasLead && LeadInQueue(lead));
}

} // namespace ai_vehicles
