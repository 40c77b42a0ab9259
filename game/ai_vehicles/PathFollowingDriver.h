#pragma once
// PathFollowingDriver: the simplest driver of an AI vehicle. He follows any way that the road graph offers, at one
// speed, and minds nobody: neither signals nor whoever is in front of him.

#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/traffic/graph/IPathQueryService.h"

namespace ai_vehicles {

class PathFollowingDriver : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(PathFollowingDriver, Component)

public:
    using RequiredComponents = engine::ComponentList<PhysicsVehicleController>;

    traffic::WaypointType waypointType = traffic::WaypointType::Vehicle;
    int minPathLength = 8; // waypoints
    int maxPathLength = 40;
    float nearestSearchDistance = 60.0f; // metres
    bool loop = true;                    // at the end of a way he chooses another one, instead of stopping
    float cruiseSpeedKMH = 0.0f;         // 0 for the vehicle's top speed
    FIELDS(waypointType, minPathLength, maxPathLength, nearestSearchDistance, loop, cruiseSpeedKMH)

    void ManagedUpdate(float deltaTime) override;
    const std::vector<int>& GetRoute() const { return _route; } // waypoints; empty while he looks for a way

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();

    bool EnsureServices();
    bool TryBuildRoute();
    void PushCommand();
    void OnWaypointNeeded();
    void OnGraphRefreshed();

    engine::Ref<PhysicsVehicleController> _controller;
    engine::Ref<traffic::IPathQueryService> _query;
    std::vector<int> _route;
    std::size_t _index = 0; // in the route: where he is going
    float _retryTimer = 0.0f;
};

} // namespace ai_vehicles
