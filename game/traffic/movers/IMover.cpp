#include "game/traffic/movers/IMover.h"

#include "engine/maths/Flat.h"

namespace traffic {

using engine::Quaternion;
using engine::Vector3;

bool IMover::SetPath(std::vector<int> waypoints, std::optional<Vector3> end) {
    if (waypoints.empty()) {
        return false;
    }
    _currentPath = std::move(waypoints);
    _end = end;
    _currentWaypointIndex = 0;
    _hasActivePath = true;
    _isHeld = false;
    return true;
}

void IMover::ClearPath() {
    _hasActivePath = false;
    _isHeld = false;
    _velocity = {};
}

bool IMover::Follow(const IPathQueryService& roads, float deltaTime) {
    constexpr float sharpness = 5.0f; // of changes of speed, 1/s
    constexpr float slowest = 0.01f;  // m/s
    const float blend = engine::Clamp01(sharpness * deltaTime);
    if (Steer(deltaTime, _velocity)) {
        _velocity = MindVehicles(_velocity, deltaTime);
        return false;
    }
    if (!_hasActivePath) {
        _velocity = {};
        return false;
    }
    if (_isHeld) {
        _velocity = _velocity * (1 - blend);
        if (_velocity.Length() < slowest) {
            _velocity = {};
        }
        return false;
    }
    const bool isLast = _currentWaypointIndex + 1 >= static_cast<int>(_currentPath.size());
    if (isLast && _end) {
        _target = *_end;
    } else if (Vector3 next; roads.TryGetWaypointPosition(_currentPath[static_cast<std::size_t>(_currentWaypointIndex)],
                                                          next)) { // its tile may be gone
        _target = next;
    }
    const Vector3 way = _target - GetCurrentPosition();
    const float distance = Flat(way).Length();
    if (distance <= (isLast && _end ? endDistance : stopDistance) || IsPastTarget(roads, distance)) {
        if (isLast) {
            _velocity = {};
            _hasActivePath = false;
            return true;
        }
        ++_currentWaypointIndex;
        return false;
    }
    const Vector3 wanted = _wayRound.Choose(*this, way.Normalized() * GetMaxSpeed(), distance, deltaTime);
    _velocity = Lerp(_velocity, MindVehicles(wanted, deltaTime), blend);
    return false;
}

Vector3 IMover::MindVehicles(Vector3 wanted, float deltaTime) {
    if (!MindsVehicles()) {
        _lookout = {};
        return wanted;
    }
    return _lookout.Choose(*this, wanted, deltaTime);
}

// A vehicle may stand on a waypoint: whoever walks round it goes on to the next one.
bool IMover::IsPastTarget(const IPathQueryService& roads, float distance) const {
    constexpr float near = 3.0f; // metres: half a vehicle, and room for him
    const std::size_t next = static_cast<std::size_t>(_currentWaypointIndex) + 1;
    Vector3 after;
    if (!_wayRound.IsOnWayRound() || distance > near) {
        return false;
    }
    if (next >= _currentPath.size()) {
        return !_end; // a seat is only reached from its front
    }
    return !roads.TryGetWaypointPosition(_currentPath[next], after) ||
           Distance(GetCurrentPosition(), after) < Distance(_target, after);
}

// He looks where he goes, unless something else draws his gaze. Whoever is pushed aside or back in a crowd goes on
// looking where he did: he doesn't turn round with each push.
void IMover::Move(float deltaTime) {
    constexpr float shuffling = 0.3f; // m/s: small steps, for which nobody turns
    constexpr float getsOn = 0.3f;    // share of his movement that leads where he wants to go
    constexpr float aside = 0.15f;    // m/s
    Vector3 velocity = _velocity + _avoidanceVelocity;
    if (GetCompanionId() != 0 || (_hasActivePath && _avoidanceVelocity.Length() > aside)) {
        velocity = _wayRound.StayOutside(*this, velocity);
    }
    const Vector3 level = Flat(velocity);
    Vector3 facing;
    if (const std::optional<Vector3> gaze = GetGaze()) {
        facing = *gaze - GetCurrentPosition();
        facing.y = 0;
    } else if (level.Length() > shuffling && Dot(level.Normalized(), Flat(_velocity).Normalized()) > getsOn) {
        facing = level;
    }
    const Quaternion before = GetTransform().GetRotation();
    Quaternion rotation = before;
    if (facing.Length() > 0.01f) {
        const Quaternion wanted = Quaternion::LookRotation(facing);
        const float degrees = Angle(rotation, wanted);
        rotation = RotateTowards(rotation, wanted, std::min(degrees * turning, fastestTurn) * deltaTime);
        // He turns on the spot before he goes: nobody glides sideways.
        const float turned = Dot(rotation * Vector3::Forward(), facing.Normalized());
        velocity = velocity * (GetGaze() ? 1.0f : engine::SmoothStep(0.15f, 1.0f, engine::Clamp01(turned)));
    } else if (level.Length() > shuffling) {
        velocity = velocity * (shuffling / level.Length());
    }
    _movement = velocity;
    Vector3 place = GetCurrentPosition() + velocity * deltaTime;
    if (_ground) {
        constexpr float climbing = 0.9f, highestStep = 0.5f; // m/s, and metres: else he was put there
        const float rise = *_ground - place.y;
        place.y += std::fabs(rise) < highestStep ? std::clamp(rise, -climbing * deltaTime, climbing * deltaTime) : rise;
    }
    GetTransform().SetPose(place, rotation);
    constexpr float stepsOfTurn = 0.4f, sharpness = 10.0f; // m/s at the fastest turn, and 1/s
    const float turned = Angle(before, rotation) / (fastestTurn * std::max(deltaTime, 0.001f));
    _pace += (std::max(velocity.Length(), stepsOfTurn * turned) - _pace) * engine::Clamp01(sharpness * deltaTime);
}

} // namespace traffic
