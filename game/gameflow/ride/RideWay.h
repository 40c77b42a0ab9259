#pragma once
// RideWay: shows the driver his way: on the round map, as arrows on the road, and as the progress and the speed limit
// of the HUD.

#include "game/traffic/gps/Gps.h"

namespace traffic {
class RouteGuide;
}

namespace vehicle {
class HUDController;
}

namespace world {
class ITerrainLoader;
}

namespace gameflow {

class RideWay : public engine::Component {
    COMPONENT(RideWay, Component)

public:
    // For a scene that is being built.
    static RideWay& Add(engine::Scene& scene, engine::Ref<world::ITerrainLoader> loader,
                        engine::Ref<vehicle::HUDController> hud);

    // Once a ride, when the bus stands on its road.
    void Begin(engine::Ref<engine::SceneObject> bus);
    traffic::RouteGuide& GetGuide() const { return *_guide; } // says where to

    // Off until the ride sets out: the HUD's line stands still up to the first stand.
    void CountProgress(bool isOn) { _countsProgress = isOn; }
    float GetProgress() const { return _progress; }

    engine::Ref<traffic::GPSController> _gps;
    engine::Ref<traffic::RouteGuide> _guide;
    engine::Ref<engine::SceneObject> _arrows;
    engine::Ref<vehicle::HUDController> _hud;
    FIELDS(_gps, _guide, _arrows, _hud)

private:
    void EachFrame();
    void CountMetres(float moved);
    void ShowSpeedLimit(float moved);

    bool _countsProgress = false;
    float _progress = 0.0f; // share of the way
    float _driven = 0.0f;   // metres, since it began to count or the bus was towed
    float _wholeWay = 0.0f; // metres; 0 before the ride began
    engine::Vector3 _place; // of the bus
    int _nearestLimit = -1; // km/h, of the nearest lane
    float _metresInLimit = 0.0f;
};

} // namespace gameflow
