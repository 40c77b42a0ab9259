#pragma once
// BusWallSlide: lets a bus that grazes a wall run along it, neither stuck nor thrown off. With a foot on the throttle
// it scrubs along at up to 35 km/h, less the steeper it leans into the wall. Steering away frees it at once, and
// whoever hits the wall head-on is left to physics. Backwards it only rolls along.

#include "engine/core/Event.h"
#include "engine/maths/Curve.h"
#include "engine/physics/Body.h"

namespace engine {
class VehicleController;
}

namespace vehicle {

class BusWallSlide : public engine::Component {
    COMPONENT(BusWallSlide, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<engine::Body>;

    engine::LayerMask barrierLayers = 0; // of the walls along which it slides
    float minSpeed = 1.5f;               // m/s
    float maxNormalY = 0.3f;             // what is flatter is ground, or a kerb
    float maintainMaxInto = 0.6f;        // share of the speed that goes into the wall, from which on it is a crash
    bool driveAlongWall = true;
    float driveThrottle = 0.1f;  // from which on he accelerates
    float maxDriveSpeed = 9.7f;  // m/s
    float driveAccel = 1.8f;     // m/s²
    float impactSlowdown = 2.5f; // m/s that it may lose at once, as at the end of a wall
    engine::Curve angleToSlideSpeed = engine::Curve::Smooth({{0, 1, 0, 0},
                                                             {25, 1, 0, 0},
                                                             {35, 0.7f, 0, 0},
                                                             {40, 0.5f, 0, 0},
                                                             {60, 0.3f, 0, 0},
                                                             {70, 0.1f, 0, 0},
                                                             {90, 0, 0, 0}}); // share of the speed, by degrees
    float exitReleaseDot = 0.15f; // how far its nose must turn away: 0 along the wall, 1 straight off it

    FIELDS(barrierLayers, minSpeed, maxNormalY, maintainMaxInto, driveAlongWall, driveThrottle, maxDriveSpeed,
           driveAccel, impactSlowdown, angleToSlideSpeed, exitReleaseDot)

    float GetSlideSpeed() const { return _slideSpeed; } // m/s along the wall; 0 while it doesn't slide

private:
    void WhenCreated();
    void EachPhysicsStep();
    void WhenTouched(const engine::Contact& contact) { TrySlide(contact); }
    void WhileTouching(const engine::Contact& contact) { TrySlide(contact); }

    void TrySlide(const engine::Contact& contact);
    void Coast(engine::Vector3 normal);
    void DriveAlong(engine::Vector3 normal, engine::Vector3 along, float fastest);

    engine::Ref<engine::Body> _body;
    engine::Ref<engine::VehicleController> _vehicle;
    float _slideSpeed = 0.0f;
    double _lastSlideTime = -99.0;
    bool _hasRamped = false;       // in this step: several walls may touch at once
    float _preContactSpeed = 0.0f; // m/s over the ground, before this step's contacts
};

} // namespace vehicle
