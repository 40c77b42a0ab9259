#pragma once
// VehicleWheel: one wheel of a vehicle. Its object stands where the wheel's middle is with the spring pressed in fully;
// the wheel hangs below it by up to the travel of the spring.

#include "engine/physics/Layers.h"
#include "engine/scene/Component.h"
#include "engine/vehicle/WheelSolver.h"

#include <span>

namespace engine {

class Body;

// A ground that is softer or rougher than a road.
struct GroundSurface {
    LayerMask layers = 0;   // of the colliders that it is made of
    float grip = 1.0f;      // share of that on a road
    float drag = 0.0f;      // share of the wheel's load that holds it back
    float roughness = 0.0f; // metres that it rises and falls under the tyre
};

class VehicleWheel : public Component {
    COMPONENT(VehicleWheel, Component)
    friend class VehicleController;

public:
    float radius = 0.5f;  // metres
    float travel = 0.32f; // metres that the spring gives
    // For each kg of the vehicle, so that springs suit it however heavy it is.
    float stiffness = 14.2f; // N/m
    float damping = 1.85f;   // N s/m
    float friction = 0.9f;
    LayerMask groundLayers = allLayers & ~MaskOf({ignoreRaycastLayer}); // what it rolls on
    bool isSteered = false;
    bool isDriven = false;
    float brakeShare = 1.0f;     // of the brakes' torque
    float handbrakeShare = 0.0f; // of the handbrake's
    float damage = 0.0f;         // 0..1: takes grip away

    // The model that turns, steers and moves with the spring; below the wheel's object.
    Ref<SceneObject> model;

    bool IsGrounded() const { return _contact.isGrounded; }
    Vector3 GetHitPoint() const { return _contact.point; }
    // What it stands on; none in the air.
    Ref<Component> GetGround() const { return _ground; }
    float GetLoad() const { return _contact.load; }               // N
    float GetAngularVelocity() const { return _angularVelocity; } // radians a second
    void SetAngularVelocity(float velocity) { _angularVelocity = velocity; }
    float GetCompression() const { return _contact.compression; } // metres

    // Made at run time: set by the vehicle each step, readable and writable between.
    float motorTorque = 0.0f; // N m
    float brakeTorque = 0.0f;

    // Forgets the impulses that hold it in its place.
    void Wake();

    FIELDS(radius, travel, stiffness, damping, friction, groundLayers, isSteered, isDriven, brakeShare, handbrakeShare,
           damage, model)

private:
    void FindGround(const Ref<Body>& vehicle, std::span<const GroundSurface> grounds);
    void Feel(const GroundSurface& ground);
    void AfterStep(float seconds);
    void PlaceModel(float seconds);

    WheelContact _contact;
    Ref<Component> _ground;
    float _angularVelocity = 0.0f;
    float _turn = 0.0f; // degrees
    float _shownDrop = 0.0f;
};

} // namespace engine
