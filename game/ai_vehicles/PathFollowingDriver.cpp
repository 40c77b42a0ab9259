#include "game/ai_vehicles/PathFollowingDriver.h"

#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Vector3;
using vehicle::DriveCommand;

COMPONENT_CODE(PathFollowingDriver)

void PathFollowingDriver::WhenCreated() { _controller = GetComponent<PhysicsVehicleController>(); }

void PathFollowingDriver::WhenEnabled() {
    _controller->WaypointNeeded.Add(this, &PathFollowingDriver::OnWaypointNeeded);
    foundation::ManagedUpdateHub::Register(this);
}

void PathFollowingDriver::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    if (_controller) {
        _controller->WaypointNeeded.Remove(this, &PathFollowingDriver::OnWaypointNeeded);
    }
    if (_query) {
        _query->RuntimePathRefreshCompleted().Remove(this, &PathFollowingDriver::OnGraphRefreshed);
        _query = nullptr;
    }
    _route.clear();
}

void PathFollowingDriver::ManagedUpdate(float deltaTime) {
    _retryTimer -= deltaTime;
    if (!_route.empty() || _retryTimer > 0) {
        return;
    }
    _retryTimer = 0.5f;
    if (EnsureServices()) {
        TryBuildRoute();
    }
}

bool PathFollowingDriver::EnsureServices() {
    const auto graph = _query ? nullptr : traffic::RuntimePathMergeSystem::TryGetInstance();
    if (graph) {
        _query = graph->GetPathQuery();
        _query->RuntimePathRefreshCompleted().Add(this, &PathFollowingDriver::OnGraphRefreshed);
    }
    return static_cast<bool>(_query);
}

bool PathFollowingDriver::TryBuildRoute() {
    const auto physics = VehiclePhysicsManager::TryGetInstance();
    int start = traffic::noWaypoint, next = traffic::noWaypoint;
    if (!physics || !physics->IsRegistered(_controller->GetVehicleId()) ||
        !_query->TryGetNearestWaypoint(_controller->GetFrontAxlePosition(), nearestSearchDistance, start,
                                       waypointType)) {
        return false;
    }
    if (!_query->TryFillRandomPathFromWaypoint(start, minPathLength, maxPathLength, _route)) {
        _route.clear();
        if (!_query->TryGetRandomNextWaypoint(start, next)) {
            return false;
        }
        _route = {start, next};
    }
    _index = 1;
    PushCommand();
    return true;
}

void PathFollowingDriver::PushCommand() {
    const auto physics = VehiclePhysicsManager::TryGetInstance();
    Vector3 target, next;
    if (!physics || !_query->TryGetWaypointPosition(_route[_index], target)) {
        return;
    }
    if (!_query->TryGetWaypointPosition(_route[std::min(_index + 1, _route.size() - 1)], next)) {
        next = target;
    }
    const float speed = cruiseSpeedKMH > 0 ? cruiseSpeedKMH / 3.6f : std::max(_controller->GetTopSpeedMS(), 1.0f);
    DriveCommand command = DriveCommand::ForwardTo(target, next, speed);
    if (!loop && _index + 1 == _route.size()) {
        command.StopPosition = target;
        command.DistanceToStop = 1.5f;
        command.TargetSpeed = 0;
    }
    physics->SetDriveCommand(_controller->GetVehicleId(), command);
}

void PathFollowingDriver::OnWaypointNeeded() {
    if (_route.empty()) {
        return;
    }
    if (_index + 1 < _route.size()) {
        ++_index;
        PushCommand();
    } else if (loop) {
        _route.clear();
        TryBuildRoute();
    }
}

// Waypoints have other ids when tiles come and go.
void PathFollowingDriver::OnGraphRefreshed() { _route.clear(); }

} // namespace ai_vehicles
