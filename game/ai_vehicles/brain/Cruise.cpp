/*
 * Decides how fast the driver wants to go and where it has to stop for its route. ChooseSpeed
 * opens a new round of intents, so it has to run before whatever else submits to the arbiter in
 * that round. It aims at the route, submits a stop for the route's end, and lowers the cruise
 * speed to what signs, bends and the physics' level of detail allow. The results go to the Wishes
 * and Control boards. Looking ahead can change the route itself, by extending it or by choosing
 * another branch.
 */
#include "game/ai_vehicles/brain/Cruise.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/Closures.h"
#include "game/ai_vehicles/brain/LaneChange.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/RoutePlanner.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace ai_vehicles {

using engine::infinity;

namespace {

constexpr float kmhToMs = 1.0f / 3.6f;
constexpr float hardBrakes = 0.8f;             // of the full ones, for limits that it doesn't see coming,
constexpr float gentleBrakes = 0.3f;           // and for bends
constexpr float straight = 0.001f;             // radians; what turns less is no bend
constexpr float unknownDeceleration = 6.8670f; // m/s²
constexpr float worthAnotherWay = 5.0f;        // m/s too fast for the branch ahead
constexpr int mostExtensions = 4;              // of the route, in one look ahead

float GetTwiceDeceleration(float braking, float share) {
    return 2 * share * (braking > 0 ? braking : unknownDeceleration);
}

} // namespace

Cruise::Cruise(OwnVehicle& own, OwnRoute& route, TightPass& tightPass, Leads& leads, PassGeometry& passes,
               RoutePlanner& planner, Closures& closures, LaneChange& laneChange)
    : DriverPart(own), _route(route), _tightPass(tightPass), _leads(leads), _passes(passes), _planner(planner),
      _closures(closures), _laneChange(laneChange) {
    _stretches.reserve(24);
}

bool Cruise::ChooseSpeed() {
    // Read before Begin opens the new round, so this tells of the control stop that the round
    // before ended with.
    _bb.Control.StopAhead = _bb.Arbiter.HasControlStop;
    _bb.Arbiter.Begin();
    // An overtaking past its deadline ends only when the road ahead is clear and no standing lead
    // is being passed. One that keeps its lane, or a free pass, isn't ended here.
    if (const ManeuverState& maneuver = _bb.Maneuver;
        maneuver.Overtaking && !maneuver.KeepsLane && !_bb.FreePass.Overtaking &&
        engine::Time::GetNow() > _bb.Pass.Deadline && _leads.RoadAheadClear() && !_passes.PassingStandingLead()) {
        _passes.SetOvertaking(false);
    }

    WishState& wishes = _bb.Wishes;
    // Everything below uses the query and at least two waypoints without asking again, so this has
    // to return early. It stops where it is, and the timers for slow leads and wedging start
    // afresh.
    if (_bb.Route.Complete || _route.GetWaypoints().size() < 2 || !_route.EnsureQuery()) {
        wishes.Target = wishes.Next = _own.GetPosition();
        wishes.DesiredSpeed = wishes.BaseCruiseSpeed = 0;
        _bb.Control.PassBlocked = _bb.Control.BlocksPass = false;
        _bb.Held.SlowLeadTime = _bb.Held.WedgedTime = 0;
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Cruise, _own.GetPosition(), 0, "no route"));
        return false;
    }
    _route.AimAtRoute();
    // A target behind it and out of reach would make it turn back, so the route's target is chosen
    // anew. In a tight pass it is left alone.
    if (_settings.ArriveDistance > 0 && !_tightPass.IsUnderWay() && _route.TargetIsBehind() &&
        Distance(wishes.Target, _own.GetPosition()) > _settings.ArriveDistance) {
        _planner.RefreshRouteTarget();
    }
    StopAtRouteEnd();
    LimitSpeed();
    _bb.Control.PassBlocked = ComputePassBlockedByControl();
    return true;
}

void Cruise::StopAtRouteEnd() {
    const char* reason = nullptr;
    Vector3 place = _route.GetEnd();
    float gap = 0;
    if (_route.GetIndex() >= static_cast<int>(_route.GetWaypoints().size()) - 1) {
        _bb.Wishes.Target = _bb.Wishes.Next = _route.GetEnd();
        reason = "end of the route";
    } else if (_closures.RouteEndBlocked()) {
        reason = "closed road";
        // It halts at the last line before the closed end if that still lies ahead. Once past the
        // line, or without one, it goes up to the end itself.
        if (const int line = _route.FindLineBeforeEnd(); line >= _route.GetIndex()) {
            place = _route.WaypointPos(line);
            gap = _own.GetStopLineGap();
        }
    } else if (_route.HasDestination() && _route.IsRouteEndWithin(_own.BrakeNoticeDistance(_settings.ArriveDistance))) {
        reason = "destination";
    }
    if (reason) {
        _bb.Arbiter.Submit(DrivingIntent::StopAt(IntentPriority::Cruise, place, gap, reason));
    }
}

// As fast as it likes to, as signs allow, and as it can take the bends.
void Cruise::LimitSpeed() {
    const float topSpeed = _own.HasController() ? std::max(_own.GetController()->GetTopSpeedMS(), 1.0f) : 1.0f;
    const float base = _settings.CruiseSpeedKMH > 0 ? _settings.CruiseSpeedKMH * kmhToMs : topSpeed;
    float speed = base * std::max(_settings.DesiredSpeedRatio, 0.1f);
    _bb.Wishes.SpeedLimitCapMS = infinity;
    if (_settings.ObeySpeedLimits) {
        if (int kmh; _route.GetQuery()->TryGetWaypointSpeedLimit(_route.GetCurrentWaypoint(), kmh) && kmh >= 1) {
            _bb.Wishes.SpeedLimitCapMS = static_cast<float>(kmh) * kmhToMs * _settings.SpeedLimitScale;
        }
        // This may swap the branch ahead, so it comes before SpeedLimitAheadCap, which then judges
        // the route that is really driven. A route with a destination keeps its branches.
        if (!_route.HasDestination()) {
            AvoidUnbrakeableBranch();
        }
        // Looks ahead from the actual speed when that is higher than the wish, since the braking
        // distance depends on how fast it goes now.
        speed = std::min(speed, SpeedLimitAheadCap(std::max(speed, _bb.Vehicle.Speed)));
    }
    speed = std::min(speed, BendAheadCap(std::max(speed, _bb.Vehicle.Speed)));
    const Ref<VehiclePhysicsManager> physics = VehiclePhysicsManager::TryGetInstance();
    const float lodRatio = physics ? std::clamp(physics->GetLod().aiSpeedRatio, 0.1f, 1.0f) : 1.0f;
    // The cap from outside comes after the ratio for the level of detail, so it isn't scaled down
    // by it.
    _bb.Wishes.DesiredSpeed = _bb.Wishes.BaseCruiseSpeed = std::min(lodRatio * speed, _settings.CruiseCapMS);
}

float Cruise::SpeedLimitAheadCap(float cruise) {
    const float twice = GetTwiceDeceleration(_own.BrakingDeceleration(), ComfortableBrakes);
    const float window = std::max(_settings.SpeedLimitAverageWindow, 1.0f);
    const float brakingDistance = cruise * cruise / twice;
    _stretches.clear();

    const std::vector<int>& route = _bb.Route.Waypoints;
    Vector3 last = _own.GetPosition();
    float walked = 0;
    int extensions = 0;
    for (int i = _route.GetIndex(); walked < brakingDistance + window; ++i) {
        if (i >= static_cast<int>(route.size())) {
            if (_route.HasDestination() || extensions++ == mostExtensions) {
                break;
            }
            const int indexBefore = _route.GetIndex();
            _planner.ExtendRoute();
            // Extending can move the current index, for example when waypoints already passed are
            // dropped. Shifting i by the same amount keeps it on the same place, so no leg is
            // skipped or measured twice.
            i += _route.GetIndex() - indexBefore;
            if (i >= static_cast<int>(route.size())) {
                break;
            }
        }
        int kmh = 0;
        _route.GetQuery()->TryGetWaypointSpeedLimit(route[static_cast<std::size_t>(i)], kmh);
        const Vector3 position = _route.WaypointPos(i);
        const float start = walked;
        walked += Distance(last, position);
        last = position;
        // The leg up to a waypoint takes that waypoint's limit, and 0 stands for no limit.
        _stretches.push_back(
            {start, walked, kmh >= 1 ? static_cast<float>(kmh) * kmhToMs * _settings.SpeedLimitScale : 0});
    }

    float cap = infinity;
    for (std::size_t i = 0; i < _stretches.size() && _stretches[i].Begin <= brakingDistance; ++i) {
        const float from = _stretches[i].Begin;
        // Farther on even a limit of 0 would allow more than the cap found so far, as distances
        // only grow, so nothing there can lower it.
        if (twice * from > cap * cap) {
            break; // it could even stop there
        }
        float limited = 0; // metres
        float sum = 0;
        for (std::size_t k = i; k < _stretches.size() && _stretches[k].Begin < from + window; ++k) {
            const LimitedStretch& stretch = _stretches[k];
            // Limits are averaged over the window by length, without the unlimited metres. In a
            // window of 30 m, 10 m at 8 m/s and 20 m at 14 give 360 / 30 = 12 m/s, so a short slow
            // stretch doesn't count in full.
            const float overlap = stretch.Limit > 0 ? std::min(stretch.End, from + window) - stretch.Begin : 0;
            limited += overlap;
            sum += stretch.Limit * overlap;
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
float Cruise::BendAheadCap(float cruise) const {
    if (!_own.HasController()) {
        return infinity;
    }
    const float twice = GetTwiceDeceleration(_own.BrakingDeceleration(), gentleBrakes);
    const float cornering = _own.GetController()->GetConfig().CorneringAccel;
    const std::vector<int>& route = _bb.Route.Waypoints;
    Vector3 last = _route.WaypointPos(_route.GetIndex());
    float cap = infinity, walked = Distance(_own.GetPosition(), last);
    Vector3 way = _route.WaypointForward(_route.GetCurrentWaypoint(), _own.GetBodyForward());
    for (int i = _route.GetIndex() + 1; i < static_cast<int>(route.size()) && walked < cruise * cruise / twice; ++i) {
        const Vector3 onward = _route.WaypointForward(route[static_cast<std::size_t>(i)], way);
        const Vector3 position = _route.WaypointPos(i);
        const float leg = Distance(last, position);
        const float turn = Angle(way, onward) * engine::degreesToRadians;
        // Leg by turn is the radius, and cornering times radius the square of the speed in the
        // bend. A turn of 0.5 radians over 10 m has a radius of 20, which at a cornering of 5
        // allows 10 m/s. From 25 m before it, with twice the deceleration at 4, the cap is the
        // root of 100 + 100, about 14 m/s. The smallest turn keeps a straight road from dividing
        // by zero.
        cap = std::min(cap, std::sqrt(cornering * leg / std::max(turn, straight) + twice * walked));
        walked += leg;
        last = position;
        way = onward;
    }
    return cap;
}

void Cruise::AvoidUnbrakeableBranch() {
    const float twice = GetTwiceDeceleration(_own.BrakingDeceleration(), hardBrakes);
    const std::vector<int>& route = _bb.Route.Waypoints;
    Vector3 last = _own.GetPosition();
    float walked = 0;
    for (int i = _route.GetIndex();
         i < static_cast<int>(route.size()) && walked < _bb.Vehicle.Speed * _bb.Vehicle.Speed / twice; ++i) {
        const Vector3 position = _route.WaypointPos(i);
        walked += Distance(last, position);
        last = position;
        int kmh = 0;
        _route.GetQuery()->TryGetWaypointSpeedLimit(route[static_cast<std::size_t>(i)], kmh);
        const float limit = static_cast<float>(kmh) * kmhToMs * _settings.SpeedLimitScale;
        // Only a limit that it exceeds by 5 m/s or more and can't brake down to in time matters.
        // At 20 m/s with twice the deceleration at 10, a limit of 10 m/s in 25 m is too near: 400
        // is more than 250 + 100.
        if (kmh <= 0 || _bb.Vehicle.Speed - limit < worthAnotherWay ||
            _bb.Vehicle.Speed * _bb.Vehicle.Speed <= twice * walked + limit * limit) {
            continue;
        }
        // Goes back from the slow waypoint to the nearest fork that has another open way. That one
        // decides: if its limit is no higher, the route stays as it is, and earlier forks aren't
        // tried.
        for (int branch = i - 1; branch >= _route.GetIndex(); --branch) {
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

int Cruise::AlternativeEdge(int index, int& bestKmh) const {
    bestKmh = -1;
    const std::vector<int>& route = _bb.Route.Waypoints;
    const auto getId = [&route](int i) {
        return i >= 0 && i < static_cast<int>(route.size()) ? route[static_cast<std::size_t>(i)] : noWaypoint;
    };
    const auto edges = _route.GetEdges(getId(index));
    if (edges.size() < 2) {
        return noWaypoint;
    }
    int best = noWaypoint;
    for (const traffic::RuntimeWaypointEdge& edge : edges) {
        const int candidate = edge.toGlobalId;
        // Neither the way already chosen, nor the way back, nor a closed one is an alternative.
        if (candidate == getId(index + 1) || candidate == getId(index - 1) || _route.NodeClosed(candidate)) {
            continue;
        }
        int kmh = 0;
        _route.GetQuery()->TryGetWaypointSpeedLimit(candidate, kmh);
        // No limit counts as the highest one, so an unlimited branch wins over each limited one.
        // Among equals the first edge stays.
        kmh = kmh > 0 ? kmh : std::numeric_limits<int>::max();
        if (kmh > bestKmh) {
            bestKmh = kmh;
            best = candidate;
        }
    }
    return best;
}

void Cruise::RepickBranch(int index) {
    int kmh;
    const int other = AlternativeEdge(index, kmh);
    if (other < 0) {
        return;
    }
    std::vector<int>& route = _bb.Route.Waypoints;
    // Keeps the fork and drops what follows it. The fork is never before the current index, so
    // that index stays valid.
    route.resize(static_cast<std::size_t>(index) + 1);
    route.push_back(other);
    _planner.ExtendRoute();
    // Next may have been on the part that was dropped. At the end of the route it falls back to
    // the last waypoint.
    _bb.Wishes.Next = _route.WaypointPos(std::min(_route.GetIndex() + 1, static_cast<int>(route.size()) - 1));
}

bool Cruise::ComputePassBlockedByControl() {
    const PerceptionHit& lead = GetLead();
    const bool hasLead = lead.Has && _bb.Situation.LeadIsVehicleLike;
    // Also leaves its answer on the board. A lead that stands in a queue blocks the pass too, but
    // then BlocksPass stays false, so the two reasons can be told apart.
    _bb.Control.BlocksPass = hasLead && _laneChange.ControlInPassWindow(lead);
    return _bb.Control.BlocksPass || (hasLead && Leads::LeadInQueue(lead));
}

} // namespace ai_vehicles
