#pragma once
// GPSMarker: a place to which the GPS leads by its kind: the next pump, the next rest stop.

#include "engine/scene/Component.h"
#include "game/traffic/gps/GPSTypes.h"

#include <vector>

namespace traffic {

class GPSMarker : public engine::Component {
    COMPONENT(GPSMarker, Component)

public:
    GPSMarkerType markerType = GPSMarkerType::Destination;
    FIELDS(markerType)

    // Those of a kind, nearest to a place first.
    static std::vector<engine::Vector3> FindPlaces(GPSMarkerType type, engine::Vector3 from);

private:
    void WhenEnabled() { _all.emplace_back(this); }
    void WhenDisabled() { std::erase(_all, engine::Ref<GPSMarker>(this)); }

    static inline std::vector<engine::Ref<GPSMarker>> _all;
};

} // namespace traffic
