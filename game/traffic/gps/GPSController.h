#pragma once
// GPSController: leads the player over the road graph. It follows him along the route, finds another one when he has
// left it, and tells its receivers what is left of the way.
//
//   gps.Initialize(RuntimePathMergeSystem::GetInstance()->GetPathQuery());
//   gps.SetDestination(stand.GetPosition());       // the nearest lane that can be reached
//   gps.ExtendRoute(waypoint);                     // once more tiles are there: the way so far stays as it is
//
// A destination that can't be reached yet, mostly because its tile is still to come, is tried again every other second
// until it can, or until there is another one. The route that there was stays meanwhile.

#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/foundation/updates/IManagedUpdatable.h"
#include "game/traffic/gps/GPSTypes.h"
#include "game/traffic/graph/IPathQueryService.h"

#include <optional>
#include <variant>

namespace traffic {

class GPSController : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(GPSController, Component)

public:
    engine::Ref<foundation::RuntimePlayerData> _runtimePlayerData;
    int _gpsAllowedTags = 0;           // a lane of a route has one of them; 0 lets all in
    float _noPathRetryInterval = 2.0f; // seconds
    WaypointType _routingType = WaypointType::Vehicle;
    FIELDS(_runtimePlayerData, _gpsAllowedTags, _noPathRetryInterval, _routingType)

    void Initialize(engine::Ref<IPathQueryService> pathSystem);

    void SetDestination(int globalWaypointId);
    void SetDestination(engine::Vector3 worldPosition);
    void SetDestination(GPSMarkerType markerType); // the nearest one that can be reached
    // Over all of these, in their order. Whoever leaves it is led back to it, not by another way. False when it can't
    // be driven yet; it is tried again.
    bool SetCustomRoute(std::vector<int> waypointIds);
    bool SetCustomRoute(std::vector<engine::Vector3> worldPositions);
    bool IsRouteLocked() const { return _isRouteLocked; }
    // Over another graph, to the same place.
    void SetRoutingType(WaypointType type);
    // Moves the end of the route. False when that would be a long way round, or there is no route.
    bool ExtendRoute(int globalWaypointId);
    // To the same place, for a player who was put somewhere else.
    void BeginFromHere();
    // Over the lane beside a place that the way passes, so that he can halt there: it may leave that lane before, as it
    // is closed farther on.
    void KeepBeside(engine::Vector3 place);
    bool TryGetRouteEnd(int& globalId) const;
    void ClearPath(); // and forgets the destination
    bool HasPath() const { return !_route->gpsPoints.empty(); }
    bool HasArrived() const { return !HasPath() && _currentDestinationId != noWaypoint && !_pendingReason; }
    float GetDistance() const; // metres along the route to its end; 0 without one

    void RegisterGPSUpdateReciver(engine::Ref<IGPSUpdateReciver> receiver);

    // The destination can't be reached yet: with each try that failed.
    engine::Event<GPSNoPathReason> NoPathAvailable;

    foundation::UpdateMode GetUpdateMode() const override { return foundation::UpdateMode::LateUpdate; }
    int GetUpdateOrder() const override { return 9; }
    void ManagedUpdate(float deltaTime) override;

private:
    using Destination =
        std::variant<int, engine::Vector3, GPSMarkerType, std::vector<int>, std::vector<engine::Vector3>>;
    using Failure = std::optional<GPSNoPathReason>;

    void WhenEnabled();
    void WhenDisabled();

    void Request(const Destination& destination);
    Failure TryRoute(const Destination& destination);
    Failure TryRouteTo(int globalWaypointId);
    Failure TryRouteTo(engine::Vector3 place);
    Failure TryRouteTo(GPSMarkerType markerType);
    Failure TryRouteTo(const std::vector<int>& waypointIds); // over all of them
    Failure TryRouteTo(const std::vector<engine::Vector3>& places);
    bool TryGoOn(GPSRoute& route, int from, int to) const;
    void BeginRoute(GPSRoute route, int destination, bool isLocked);
    std::vector<int> FindLanes(engine::Vector3 place) const;
    void TickNoPathRetry(float deltaTime);

    bool TryGetRouteStart(float way, int goal, int& globalId) const;
    bool LeavesTowards(int globalId, engine::Vector3 heading) const;
    bool IsInYardOf(int waypoint, int goal) const;
    int GetAllowedTags() const;
    bool TryFindPath(int from, int to, std::vector<RoutePathStep>& steps) const;
    void ChangeLanesInTime(std::vector<RoutePathStep>& steps) const;
    std::vector<RoutePathStep> FollowFastLane(int beside, int to) const;
    bool TryFindPathBeside(int goal, std::vector<RoutePathStep>& steps) const;

    void AdvanceRouteProgress(engine::Vector3 player);
    void AvoidClosures();
    bool HasLeftDestination(engine::Vector3 player) const;
    void SetRoute(GPSRoute route);
    void Tell(float distance, bool isFar);
    engine::Vector3 GetPlayerPosition() const; // zero without one

    engine::Ref<IPathQueryService> _pathSystem;
    std::vector<engine::Ref<IGPSUpdateReciver>> _recivers;
    std::shared_ptr<const GPSRoute> _route = std::make_shared<GPSRoute>();
    bool _positionMoved = false;

    std::optional<Destination> _destination; // as it was asked for last
    int _currentDestinationId = noWaypoint;  // where the route leads
    GPSMarkerType _currentMarkerType = GPSMarkerType::None;
    bool _isRouteLocked = false; // it was chosen point by point
    Failure _pendingReason;      // of the last try, while there are to be more
    int _requestCount = 0;
    int _graphVersion = 0;     // of the roads, when the route was last looked through
    float _noPathTimer = 0.0f; // seconds since then
};

} // namespace traffic
