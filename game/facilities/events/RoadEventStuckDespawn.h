#pragma once
// RoadEventStuckDespawn: on each road event. Takes AI vehicles away that have got wedged at it, so that no jam grows
// there.

#include "engine/maths/Vector.h"
#include "engine/scene/Component.h"

namespace ai_vehicles {
class BehaviourTreeVehicleBrain;
}

namespace facilities {

class RoadEventStuckDespawn : public engine::Component {
    COMPONENT(RoadEventStuckDespawn, Component)

public:
    // The box in which it looks, in the event's own space.
    engine::Vector3 _zoneCenter{0, 1.5f, 0};
    engine::Vector3 _zoneHalfExtents{7, 2.5f, 50};
    float _stuckSeconds = 3.0f;            // without hope
    float _closureLegStuckSeconds = 15.0f; // the same for whoever is on his way round a closed lane
    FIELDS(_zoneCenter, _zoneHalfExtents, _stuckSeconds, _closureLegStuckSeconds)

private:
    void EachFrame();
    bool IsWedged(const ai_vehicles::BehaviourTreeVehicleBrain& brain) const;
    void Remove(ai_vehicles::BehaviourTreeVehicleBrain& brain) const;

    double _nextScan = 0.0;
};

} // namespace facilities
