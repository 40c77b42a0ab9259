#pragma once
// BusPhysicsDebugPanel: shows how hard a bus hits something and how much speed it keeps, and changes how its hull
// slides and bounces while one drives. The small one shows the bounce alone.

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/vehicle/VehicleController.h"

#include <memory>
#include <utility>
#include <vector>

namespace devtools {

class BusPhysicsDebugPanel : public engine::Component {
    COMPONENT(BusPhysicsDebugPanel, Component)

public:
    static BusPhysicsDebugPanel& Add(engine::SceneObject& screen, bool withFriction);
    static engine::Ref<BusPhysicsDebugPanel> GetInstance() { return _instance; }

    // m/s; the second is that against the surface.
    void ReportImpact(float impactSpeed, float normalSpeed);
    void ClearReadings();
    void ResetBus(); // to where it stood at first, at rest

private:
    void WhenCreated() { _instance = this; }
    void WhenDestroyed();
    void EachFrame();
    void EachPhysicsStep();
    void ResolveVehicle();

    // All made at run time.
    static inline engine::Ref<BusPhysicsDebugPanel> _instance;
    std::shared_ptr<engine::PhysicsMaterial> _runtimeMaterial; // of the bus's hull, while the panel is there
    float _usualThreshold = 0.0f;                              // m/s, of the whole world
    std::vector<std::pair<engine::Ref<engine::Collider>, std::shared_ptr<engine::PhysicsMaterial>>> _usualMaterials;
    engine::Ref<engine::VehicleController> _activeVehicle;
    engine::Vector3 _startPosition;
    engine::Quaternion _startRotation;
    engine::Ref<engine::Image> _impactBar;
    engine::Ref<engine::Label> _busName, _speed, _impact, _rebound, _verdict;
    float _meter = 0.0f; // 0..1
    float _lastImpactSpeed = 0.0f;
    int _reboundCountdown = -1; // steps; -1 is idle
};

// On each body of the bus.
class BusPhysicsImpactRelay : public engine::Component {
    COMPONENT(BusPhysicsImpactRelay, Component)

private:
    void WhenTouched(const engine::Contact& contact);
};

} // namespace devtools
