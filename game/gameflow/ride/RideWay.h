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
class RouteGenTerrainLoader;
}

namespace gameflow {

class RideWay : public engine::Component {
    COMPONENT(RideWay, Component)

public:
    // For a scene that is being built.
    static RideWay& Add(engine::Scene& scene, engine::Ref<world::RouteGenTerrainLoader> loader,
                        engine::Ref<vehicle::HUDController> hud);

    // Leads this bus to the route's end, from where it is now.
    void Lead(engine::Ref<engine::SceneObject> bus);
    float GetDistance() const; // metres to the end
    void ShowArrows(bool isShown) { _arrows->SetActive(isShown); }

    engine::Ref<traffic::GPSController> _gps;
    engine::Ref<traffic::RouteGuide> _guide;
    engine::Ref<engine::SceneObject> _arrows;
    engine::Ref<vehicle::HUDController> _hud;
    FIELDS(_gps, _guide, _arrows, _hud)

private:
    void EachFrame();
    void ShowSpeedLimit();

    float _wholeWay = 0.0f; // metres
    int _speedLimit = 0;    // km/h, as it is shown
};

} // namespace gameflow
