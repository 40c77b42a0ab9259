// Whether somebody may appear at a place, and how fast he drives then.

#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"

#include <algorithm>
#include <cmath>

namespace traffic {

using engine::Body;
using engine::Physics;
using engine::Random;
using engine::Ref;
using engine::Time;
using engine::Vector3;

namespace {

constexpr float toMetres = 1 / 3.6f;       // a second, from km/h
constexpr float laneHalfWidth = 3.0f;      // metres
constexpr float brakeDeceleration = 3.0f;  // m/s²
constexpr float gapMargin = 12.0f;         // metres that stay between two after braking
constexpr Vector3 vehicleRoom{3, 2.5f, 8}; // half of the largest one, with some air

// Metres to a place in the same lane; infinite for one that lies elsewhere.
float GetLaneGap(Vector3 from, Vector3 forward, Vector3 to) {
    const float along = Dot(forward, to - from);
    // Taking the forward part out of the way leaves the offset across the lane, height included,
    // so a road 4 m above counts as elsewhere. `forward` must have length 1 for this.
    const bool isInLane = (to - from - forward * along).SquareLength() <= laneHalfWidth * laneHalfWidth;
    return along > 0 && isInLane ? along : engine::infinity;
}

// `closing` is how much faster he is than whoever drives so far ahead, in m/s.
bool CanStop(float gap, float closing) {
    // Braking from v takes v² / 2a metres. Closing at 12 m/s needs 144 / 6 = 24 m, and with the
    // margin a gap of 36 m. An infinite gap passes.
    return closing <= 0 || gap - gapMargin >= closing * closing / (2 * brakeDeceleration);
}

} // namespace

// --- The player ---

Vector3 TrafficSpawnSystem::GetOrigin() const { return _player ? _player->GetPosition() : Vector3::Zero(); }

float TrafficSpawnSystem::GetPlayerSpeed() const {
    // The body is looked for upwards from the player's object, so it may belong to something that
    // carries him. Without one he counts as standing.
    const Ref<Body> body = _player ? _player->GetComponentInParents<Body>() : nullptr;
    return body ? body->GetVelocity().Length() : 0.0f;
}

bool TrafficSpawnSystem::StandsFreely() const {
    constexpr float standing = 0.5f; // m/s
    constexpr float ahead = 25.0f;   // metres from its middle
    constexpr float beside = 2.5f;
    return _player && GetPlayerSpeed() < standing &&
           std::ranges::none_of(
               _active,
               [&](const ActiveAgent& agent) {
                   // In the player's own space x is sideways and z ahead. Somebody who stands
                   // before him there means that he waits in a queue and hasn't parked. The
                   // objects must still exist: SweepAgents drops dead entries before it asks.
                   const Vector3 place = _player->InverseTransformPoint(agent.obj->GetPosition());
                   const Ref<Body> body = agent.obj->GetComponent<Body>();
                   return std::abs(place.x) < beside && place.z > 0 && place.z < ahead &&
                          (!body || body->GetVelocity().Length() < standing);
               });
}

bool TrafficSpawnSystem::HasPlayerParked() const {
    constexpr double patience = 15.0; // seconds
    // While he doesn't stand freely, SweepAgents keeps _parkedSince at infinity, which makes the
    // difference negative and the answer no.
    return Time::GetNow() - _parkedSince > patience;
}

SpawnZone TrafficSpawnSystem::RollZone() const {
    // One roll is shared out: with 0.3 behind and 0.4 ahead, 0.2 gives Behind, 0.5 gives Ahead and
    // 0.8 gives Any.
    const float chance = Random::Shared().Value();
    return !IsForVehicles() || !_player                    ? SpawnZone::Any
           : chance < _behindSpawnShare                    ? SpawnZone::Behind
           : chance < _behindSpawnShare + _aheadSpawnShare ? SpawnZone::Ahead
                                                           : SpawnZone::Any;
}

SpawnZone TrafficSpawnSystem::GetZone(Vector3 place, Vector3 forward) const {
    if (!_player) {
        return SpawnZone::Any;
    }
    const Vector3 heading = Flat(_player->GetForward()).Normalized();
    const Vector3 way = Flat(place - _player->GetPosition());
    const float along = Dot(heading, way);
    // A cosine of 0.5 allows 60 degrees between the two directions, so a bend still counts as his
    // road but oncoming lanes don't. The second test limits the distance sideways from the line on
    // which he looks.
    const bool isOnHisRoad =
        Dot(heading, Flat(forward).Normalized()) >= 0.5f && (way - heading * along).Length() <= _playerRoadHalfWidth;
    return !isOnHisRoad ? SpawnZone::Any : along < 0 ? SpawnZone::Behind : SpawnZone::Ahead;
}

// --- Speed ---

// Those behind the player catch up with him, and those ahead let him catch up.
TrafficSpawnSystem::SpawnPlan TrafficSpawnSystem::PlanSpeed(const RuntimeWaypoint& waypoint) const {
    Random& random = Random::Shared();
    // The zone comes from the waypoint itself and not from the one that was rolled, since a
    // candidate from another zone may have been taken in the end.
    switch (GetZone(waypoint.worldPosition, waypoint.GetForward())) {
    case SpawnZone::Behind:
        return {CapSpeed(waypoint, GetPlayerSpeed() + random.Range(0.0f, _chaseSpeedBonusKmh) * toMetres)};
    case SpawnZone::Ahead: {
        const float cruise = std::max(_aheadMinSpeedKmh * toMetres,
                                      GetPlayerSpeed() * random.Range(_aheadSpeedRatio.x, _aheadSpeedRatio.y));
        // CapSpeed cuts the speed at which he starts, but the cruise cap goes along uncut, as the
        // gap that slows him at first may open later.
        return {CapSpeed(waypoint, cruise), cruise};
    }
    case SpawnZone::Any:
        break;
    }
    return {CapSpeed(waypoint, random.Range(_initialSpeedRangeKmh.x, _initialSpeedRangeKmh.y) * toMetres)};
}

// No faster than the limit, and so that he can stop behind whoever is ahead.
float TrafficSpawnSystem::CapSpeed(const RuntimeWaypoint& waypoint, float speed) const {
    const Vector3 place = waypoint.worldPosition, forward = waypoint.GetForward();
    float gap = _player ? GetLaneGap(place, forward, _player->GetPosition()) : engine::infinity;
    for (const ActiveAgent& agent : _active) {
        // Measured to the rear of whoever is ahead, so that a trailer shortens the gap.
        gap = agent.obj ? std::min(gap, GetLaneGap(place, forward, FindRear(agent))) : gap;
    }
    const float limit =
        waypoint.speedLimitKmh > 0 ? static_cast<float>(waypoint.speedLimitKmh) * toMetres : engine::infinity;
    // The braking rule of CanStop turned round, with whoever is ahead taken as standing: a gap of
    // 36 m leaves 24 m to brake, so sqrt(24 * 6) = 12 m/s. At 12 m or less the result is 0, and an
    // infinite gap sets no limit.
    const float stoppable = std::sqrt(std::max(gap - gapMargin, 0.0f) * 2 * brakeDeceleration);
    return std::min({speed, limit, stoppable});
}

bool TrafficSpawnSystem::CanFollowersStop(const RuntimeWaypoint& waypoint, int poolIndex, float speed) const {
    const Vector3 forward = waypoint.GetForward();
    // Those who follow meet the end of the trailer first, so the gap ends there and not at the
    // waypoint.
    const Vector3 rear = waypoint.worldPosition - forward * GetEntry(poolIndex).towedAt;
    return std::ranges::none_of(_active, [&](const ActiveAgent& agent) {
        const Ref<Body> body = agent.obj ? agent.obj->GetComponent<Body>() : nullptr;
        const float gap = body ? GetLaneGap(agent.obj->GetPosition(), forward, rear) : engine::infinity;
        // The gap is finite only if there is a body, so this test also keeps a missing one from
        // being used. The newcomer's planned speed counts in his favour: a follower at 15 m/s
        // closes on one who starts at 10 with just 5.
        const float closing = gap < engine::infinity ? Dot(forward, body->GetVelocity()) - speed : 0.0f;
        return !CanStop(gap, closing);
    });
}

bool TrafficSpawnSystem::CanStopBehindPlayer(const engine::SceneObject& agent, Vector3 place) const {
    const Ref<Body> body = agent.GetComponent<Body>();
    // Those who aren't behind him on his road pass at once. For the others `place` counts as
    // standing still, so their whole speed must be braked away.
    return !body || GetZone(agent.GetPosition(), agent.GetForward()) != SpawnZone::Behind ||
           CanStop(Distance(agent.GetPosition(), place), body->GetVelocity().Length());
}

// --- Room ---

Vector3 TrafficSpawnSystem::FindRear(const ActiveAgent& agent) const {
    return agent.obj->GetPosition() - agent.obj->GetForward() * GetEntry(agent.poolIndex).towedAt;
}

bool TrafficSpawnSystem::HasRoom(const RuntimeWaypoint& waypoint, int poolIndex) const {
    const float towedAt = GetEntry(poolIndex).towedAt;
    // What tows something needs a second free box where the towed part will stand. With towedAt at
    // 0 both boxes would be the same, so the second is skipped.
    return IsFree(waypoint.worldPosition, waypoint.worldRotation) &&
           (towedAt == 0.0f ||
            IsFree(waypoint.worldPosition - waypoint.GetForward() * towedAt, waypoint.worldRotation));
}

bool TrafficSpawnSystem::IsFree(Vector3 place, engine::Quaternion rotation) const {
    // Never less than half the length of the box, even if the spacing is set smaller.
    const float spacing = std::max(_spawnCheckHalfExtents.z, _minAgentSpacing);
    const bool isFar = std::ranges::none_of(_active, [&](const ActiveAgent& agent) {
        return agent.obj &&
               (Distance(agent.obj->GetPosition(), place) < spacing || Distance(FindRear(agent), place) < spacing);
    });
    // Raised by half its height and 10 cm more, the box hangs just above the waypoint, so that the
    // road surface itself doesn't block it.
    return isFar && Physics::IsBoxFree(place + rotation * Vector3{0, _spawnCheckHalfExtents.y + 0.1f, 0},
                                       _spawnCheckHalfExtents, rotation, {.layers = _spawnBlockerMask});
}

// Whoever comes from rest just before a barrier has nowhere to go.
bool TrafficSpawnSystem::IsClosureAhead(const RuntimeWaypoint& waypoint) const {
    constexpr float reach = 50.0f; // metres
    constexpr int mostSteps = 64;
    // Waypoints still to be visited, each with the metres walked to it. Visited ones aren't
    // remembered, so a loop may be walked again; the reach and the number of steps end that. When
    // the steps run out, the answer is no.
    std::vector<std::pair<int, float>> open{{waypoint.globalId, 0.0f}};
    for (int step = 0; step < mostSteps && !open.empty(); ++step) {
        const auto [id, walked] = open.back();
        open.pop_back();
        const RuntimeWaypoint* here = _roads->TryGetWaypoint(id);
        // The start is tested as well, so a waypoint that is itself disabled counts as closed.
        if (!here || _roads->IsDisabled(id)) {
            return true;
        }
        for (const RuntimeWaypointEdge& edge : *_roads->TryGetEdges(id)) {
            const RuntimeWaypoint* next = _roads->TryGetWaypoint(edge.toGlobalId);
            const float distance = next ? walked + Distance(here->worldPosition, next->worldPosition) : 0.0f;
            if (next && distance <= reach) {
                open.emplace_back(edge.toGlobalId, distance);
            }
        }
    }
    return false;
}

// --- Sight ---

Ref<engine::Camera> TrafficSpawnSystem::FindCamera() const {
    return _spawnCamera && _spawnCamera->IsActiveAndEnabled() ? _spawnCamera : engine::Camera::GetMain();
}

bool TrafficSpawnSystem::IsInPicture(Vector3 place, float within) const {
    const Ref<engine::Camera> camera = FindCamera();
    if (!camera || Distance(camera->GetObject().GetPosition(), place) > within) {
        return false;
    }
    // The half length serves for both horizontal sides, which makes the box large enough for any
    // heading.
    const float reach = vehicleRoom.z; // whichever way it looks
    return IsBoxInside(camera->GetFrustum(), {place + Vector3{0, vehicleRoom.y, 0}, {reach, vehicleRoom.y, reach}});
}

bool TrafficSpawnSystem::IsSpawnPointVisible(Vector3 place) const {
    const Ref<engine::Camera> camera = FindCamera();
    // SpawnInitialBunch sets the flag while the picture is hidden; then even places right before
    // the camera may be used.
    if (_viewHidden || !camera) {
        return false;
    }
    if (IsForVehicles()) {
        return IsInPicture(place, camera->farClip * _spawnViewDistanceRatio);
    }
    // For people the direction of the camera doesn't matter: near and without a wall between is
    // enough to count as visible, as the player may turn round.
    return Distance(camera->GetObject().GetPosition(), place) <= _noSpawnInViewDistance && !IsBehindWall(place);
}

// Whoever is hidden by a pole is seen a moment later.
bool TrafficSpawnSystem::IsBehindWall(Vector3 place) const {
    // The camera is used unchecked: both callers get here only after they have found one.
    const Vector3 eyes = FindCamera()->GetObject().GetPosition(), way = Flat(eyes - place).Normalized();
    const auto isHidden = [&](float aside) {
        const Vector3 across = Vector3{way.z, 0, -way.x} * aside;
        return Physics::IsLineBlocked(place + across + Vector3{0, 1.2f, 0}, eyes + across,
                                      {.layers = _visibilityBlockerMask});
    };
    // Three parallel lines, 1.5 m apart, must all be blocked. A pole stops one of them, a wall
    // stops the three.
    return isHidden(0.0f) && isHidden(-1.5f) && isHidden(1.5f);
}

bool TrafficSpawnSystem::IsAgentVisible(const ActiveAgent& agent, float hiddenBeyond) const {
    const Vector3 place = agent.obj->GetPosition();
    // Zero or less sets no limit, so that distance alone never hides him.
    const float within = hiddenBeyond > 0 ? hiddenBeyond : engine::infinity;
    if (!IsInPicture(place, within)) {
        return false;
    }
    if (!IsForVehicles()) {
        return !IsBehindWall(place);
    }
    // Only what stands for good hides it.
    const Vector3 eyes = FindCamera()->GetObject().GetPosition(), middle = place + Vector3{0, 1.5f, 0};
    const float distance = Distance(eyes, middle);
    engine::Hit hit;
    // A hit that has a body may move away the next moment, so he still counts as visible. `hit` is
    // read only after the ray has struck something.
    return !Physics::Raycast({eyes, (middle - eyes) / distance}, distance, hit, {.layers = _visibilityBlockerMask}) ||
           hit.body;
}

} // namespace traffic
