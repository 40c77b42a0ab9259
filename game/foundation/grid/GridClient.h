#pragma once
// GridClient: makes its object a neighbour of others: see SpatialGridManager. Boxes lie along the world's axes.

#include "engine/scene/Component.h"

#include <vector>

namespace foundation {

class GridClient : public engine::Component {
    COMPONENT(GridClient, Component)

public:
    engine::Vector3 extents;   // half the size of its own box, metres
    engine::Vector3 searchMin; // where it looks for others, from its place on
    engine::Vector3 searchMax;
    bool shouldUpdateSelf = true;           // whether it moves
    bool shouldUpdateNearbyClients = false; // whether it wants to know its neighbours

    FIELDS(extents, searchMin, searchMax, shouldUpdateSelf, shouldUpdateNearbyClients)

    std::vector<engine::Ref<GridClient>> nearByClients; // made at run time, with each update

    // The box under which it is filed.
    engine::Vector3 GetMin() const { return _min; }
    engine::Vector3 GetMax() const { return _max; }
    engine::Vector3 GetSearchMin() const { return GetObject().GetPosition() + searchMin; }
    engine::Vector3 GetSearchMax() const { return GetObject().GetPosition() + searchMax; }

    // Takes the box from where it is now. Only while it isn't filed.
    void UpdateClient();
    void CopyDetails(const GridClient& other);

private:
    engine::Vector3 _min;
    engine::Vector3 _max;
};

} // namespace foundation
