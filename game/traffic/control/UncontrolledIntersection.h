#pragma once
// UncontrolledIntersection: a junction without signals. All who come near put a receiver into its contest and ask the
// others whether they may go: a request of type "GiveWay" with a ClaimPriority.

#include "game/foundation/ai/Request.h"
#include "game/traffic/control/IntersectionCoordinator.h"
#include "game/traffic/control/TrafficControl.h"

#include <memory>

namespace traffic {

class UncontrolledIntersection : public TrafficControl, public IIntersectionBox {
    COMPONENT(UncontrolledIntersection, TrafficControl)

public:
    std::vector<engine::Ref<engine::SceneObject>> _approachStopLines; // where each approach gives way
    std::vector<engine::Ref<engine::SceneObject>> _sideStreetLines;   // those of them where the main road goes first
    WaypointType _waypointType = WaypointType::Vehicle;
    float _searchDistance = 8.0f; // metres
    float _boxRadius = 0.0f;      // metres; 0 is worked out from the stop lines
    FIELDS(_approachStopLines, _sideStreetLines, _waypointType, _searchDistance, _boxRadius)

    bool IsSideStreet(engine::Vector3 entry) const; // for vehicles that enter there

    foundation::ReceiverContainer Contest; // made at run time
    engine::Ref<IntersectionCoordinator> GetCoordinator() const override { return _coordinator.get(); }

protected:
    void WhenEnabled() override;
    void WhenDisabled() override;
    void FindWaypoints(const IPathQueryService& roads) override;

private:
    std::unique_ptr<IntersectionCoordinator> _coordinator;
};

} // namespace traffic
