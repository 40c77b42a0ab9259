#include "game/traffic/movers/MoverBase.h"

#include "game/traffic/movers/MoverManager.h"

#include <algorithm>

namespace traffic {

using engine::Vector3;

COMPONENT_CODE(MoverBase)

void MoverBase::WhenEnabled() { MoverManager::Register(*this); }

void MoverBase::WhenDisabled() {
    MoverManager::Unregister(*this);
    ClearPath();
}

bool MoverBase::SetPath(std::vector<int> waypoints) {
    if (waypoints.empty()) {
        return false;
    }
    _path = std::move(waypoints);
    _waypointIndex = 0;
    _hasPath = true;
    _isHeld = false;
    return true;
}

void MoverBase::ClearPath() {
    _hasPath = false;
    _isHeld = false;
    _walkingVelocity = {};
}

bool MoverBase::Follow(const IPathQueryService& roads, float deltaTime) {
    constexpr float sharpness = 5.0f; // of changes of speed, 1/s
    constexpr float slowest = 0.01f;  // m/s
    const float blend = engine::Clamp01(sharpness * deltaTime);
    if (!_hasPath) {
        _walkingVelocity = {};
        return false;
    }
    if (_isHeld) {
        _walkingVelocity = _walkingVelocity * (1 - blend);
        if (_walkingVelocity.Length() < slowest) {
            _walkingVelocity = {};
        }
        return false;
    }
    roads.TryGetWaypointPosition(_path[static_cast<std::size_t>(_waypointIndex)], _target);
    const Vector3 way = _target - GetObject().GetPosition();
    if (Vector3{way.x, 0, way.z}.Length() <= _stopDistance && ++_waypointIndex >= static_cast<int>(_path.size())) {
        _walkingVelocity = {};
        _hasPath = false;
        return true;
    }
    _walkingVelocity = Lerp(_walkingVelocity, way.Normalized() * _maxSpeed, blend);
    return false;
}

// He looks where he wants to go, also while somebody pushes him aside.
void MoverBase::Move(Vector3 velocity, float deltaTime) {
    constexpr float standing = 0.03f; // m/s
    const Vector3 level{velocity.x, 0, velocity.z};
    engine::Quaternion rotation = GetObject().GetRotation();
    if (_walkingVelocity.Length() > standing && level.Length() > standing) {
        rotation = Slerp(rotation, engine::Quaternion::LookRotation(level), engine::Clamp01(_turning * deltaTime));
    }
    GetObject().SetPose(GetObject().GetPosition() + velocity * deltaTime, rotation);
}

} // namespace traffic
