#pragma once
// Cameras that circle something by themselves, each in its own way. All of them keep one record of where they are.

#include "engine/maths/Quaternion.h"
#include "engine/render/Camera.h"
#include "engine/scene/Routine.h"
#include "engine/vehicle/VehicleController.h"

#include <vector>

namespace older {

// A place on a ball round something that is looked at. Degrees and metres.
struct OrbitView {
    float yaw = 0.0f;
    float pitch = 15.0f;
    float distance = 10.0f;
    engine::Vector2 yawLimits{-engine::infinity, engine::infinity};
    engine::Vector2 pitchLimits{5.0f, 50.0f};
    engine::Vector2 distanceLimits{5.0f, 15.0f};
    RECORD(OrbitView, yaw, pitch, distance, yawLimits, pitchLimits, distanceLimits)

    void Turn(float yawBy, float pitchBy);
    void Zoom(float nearer); // metres
    void Show(engine::SceneObject& camera, engine::Vector3 middle) const;
};

// What fingers and mouse ask of such a camera in this frame.
struct OrbitDrag {
    engine::Vector2 turn;  // pixels
    float spread = 0.0f;   // pixels by which two fingers went apart, or the wheel turned
    int fingers = 0;       // a mouse button counts as one
    engine::Vector2 first; // where the first one is
    static OrbitDrag Read();
};

// One finger turns it, unless it lies at the sides of the screen, where the driver's controls are.
class MouseOrbit : public engine::Component {
    COMPONENT(MouseOrbit, Component)

public:
    static inline bool touchRestricted = false; // holds for all of them
    static inline int leftOrRight = 0;          // 0 keeps both sides clear, else only the right one

    engine::Ref<engine::SceneObject> Target;
    OrbitView view{.yawLimits = {-30, 30}, .pitchLimits = {0, 80}, .distanceLimits = {3, 20}};
    engine::Vector2 speed{0.4f, 0.2f}; // degrees for a pixel
    float pinchZoomSensitivity = 0.02f;
    FIELDS(Target, view, speed, pinchZoomSensitivity)

private:
    void EachLateFrame();
};

// Turns a camera where it hangs, and lets it glide back to straight ahead. It trembles when its vehicle hits something.
class CamRotate : public engine::Component {
    COMPONENT(CamRotate, Component)

public:
    OrbitView view{.pitch = 0, .yawLimits = {-60, 60}, .pitchLimits = {-20, 20}};
    engine::Vector2 speed{0.2f, 0.1f};
    float resetTimer = 5.0f; // seconds
    FIELDS(view, speed, resetTimer)

    void Initialize(engine::SceneObject& bus);
    engine::Routine CamReset();

private:
    void EachFrame();
    void OnCollision(const engine::Contact& contact);

    engine::Ref<engine::VehicleController> _vehicleController; // made at run time
    engine::RoutineRef _shake;
};

// Round a vehicle in a garage, smoothly. Angles in radians; an inclination of 0 is straight above.
class OrbitCamForGarage : public engine::Component {
    COMPONENT(OrbitCamForGarage, Component)

public:
    engine::Ref<engine::SceneObject> _target;
    float _rotationSpeed = 1.0f; // a second
    float _radius = 10.0f;
    float _minRadius = 5.0f;
    float _maxRadius = 20.0f;
    float _zoomSpeed = 0.02f;
    float _minInclination = 0.3f;
    float _maxInclination = 1.5f;
    float TargetAzimuth = 0.0f;
    float TargetInclination = 1.2f;
    FIELDS(_target, _rotationSpeed, _radius, _minRadius, _maxRadius, _zoomSpeed, _minInclination, _maxInclination,
           TargetAzimuth, TargetInclination)

    float GetAzimuth() const { return _azimuth; }
    void GoToTargetAngle(float azimuth, float inclination); // the nearest such angle

private:
    void WhenStarted();
    void EachFrame();

    float _azimuth = 0.0f;
    float _inclination = 0.0f;
};

GAME_ENUM(ShowcaseMode, int, Exterior360, Interior, Exterior, ExteriorEagle, SideDoor, Hood, FrontWithRotation)

// Seven kinds of shots of one vehicle, one after the other.
class TruckCameraController : public engine::Component {
    COMPONENT(TruckCameraController, Component)

public:
    ShowcaseMode cameraMode = ShowcaseMode::Exterior360;
    engine::Ref<engine::SceneObject> truck;
    engine::Ref<engine::SceneObject> interiorTarget;
    engine::Ref<engine::SceneObject> side_door_Target;
    OrbitView view{.yaw = 35, .distance = 15, .distanceLimits = {8, 25}};
    OrbitView look{.pitch = 0, .yawLimits = {-60, 60}}; // of the shots that stand
    engine::Vector2 speed{0.25f, 0.15f};                // degrees for a pixel
    float truckLength = 10.0f;
    float hood_forward = 9.0f; // metres before its middle
    engine::Vector3 exteriorOffset{-7, 4, 10};
    float exterior_smoothSpeed = 2.0f;
    FIELDS(cameraMode, truck, interiorTarget, side_door_Target, view, look, speed, truckLength, hood_forward,
           exteriorOffset, exterior_smoothSpeed)

    void CycleCameraMode();

private:
    void EachLateFrame();
    void Stand(const engine::Ref<engine::SceneObject>& place);
};

} // namespace older
