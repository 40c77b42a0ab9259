#pragma once
// GPSArrowManager: a row of arrows on the road ahead, along a smooth curve through the route. They stay where they are
// while the bus drives over them, and have the colour of the traffic light on their way through its junction.

#include "engine/render/MeshRenderer.h"
#include "game/traffic/gps/GPSTypes.h"

#include <optional>

namespace traffic {

class TrafficSignal;

class GPSArrowManager : public engine::Component, public IGPSUpdateReciver {
    COMPONENT(GPSArrowManager, Component)

public:
    int _gpsArrowCount = 30;
    float _arrowSpacing = 8.0f; // metres
    FIELDS(_gpsArrowCount, _arrowSpacing)

    void OnGPSUpdate(const GPSInfoData& info) override;

private:
    void WhenCreated();

    void Draw();
    void Follow(const std::shared_ptr<const GPSRoute>& route);
    void Place(int arrow, engine::Vector3 position, engine::Vector3 forward);
    void ShowSignals() const;

    std::vector<engine::Ref<engine::MeshRenderer>> _arrows;                // made once, shown as they are needed
    std::vector<engine::Ref<TrafficSignal>> _signals;                      // for each arrow; none outside junctions
    std::shared_ptr<const GPSRoute> _route = std::make_shared<GPSRoute>(); // the one that is drawn
    std::optional<engine::Vector3> _before;                                // the point behind its first one
    float _arrowPhase = 0.0f; // metres from the last arrow to its first point
};

} // namespace traffic
