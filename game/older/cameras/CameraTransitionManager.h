#pragma once
// CameraTransitionManager: flies the camera from one angle of a bus to another, along the way that somebody has laid
// for the two. CameraSweep: the held shots and fades of older rides, on a CameraController.

#include "engine/scene/Routine.h"
#include "game/cameras/SimCameraLegacySweep.h"
#include "game/older/cameras/CameraController.h"

#include <span>

namespace older {

class CameraTransitionManager : public engine::Component {
    COMPONENT(CameraTransitionManager, Component)

public:
    void Initialize(engine::Ref<engine::Camera> camera, engine::Ref<vehicle::CameraAngles> angles);
    void TransitionToAngle(cameras::CameraAngleEnum angle); // nothing for one without an anchor
    cameras::CameraAngleEnum GetCurrentAngle() const { return _currentAngle; }

    // Of the first four points. Throw std::invalid_argument for fewer.
    static engine::Vector3 CalculateCubicBezierPoint(std::span<const engine::Vector3> points, float t);
    static engine::Vector3 CalculateCubicBezierFirstDerivative(std::span<const engine::Vector3> points, float t);

private:
    engine::Routine Fly(cameras::CameraAngleEnum to);

    engine::Ref<engine::Camera> _mainCamera;
    engine::Ref<vehicle::CameraAngles> _cameraAngles;
    cameras::CameraAngleEnum _currentAngle = cameras::CameraAngleEnum::Cabin;
    engine::RoutineRef _flight;
};

class CameraSweep : public engine::Component, public cameras::ICameraSweep {
    COMPONENT(CameraSweep, Component)

public:
    engine::Ref<CameraController> cameraController;
    engine::Ref<engine::SceneObject> frontTransform; // from where the bus is seen before it leaves
    engine::Ref<ui::FadeUI> fadeUI;
    float speed = 10.0f; // metres a second along the way round the bus
    FIELDS(cameraController, frontTransform, fadeUI, speed)

    // Along the way that the bus has for it; ends at once on a bus without one.
    engine::Routine SweepCam(engine::Ref<vehicle::CameraAngles> angles);
    void FadeCamera() { StartRoutine(StartFade(frontTransform)); }
    engine::Routine StartFade(engine::Ref<engine::SceneObject> frontPoint) override;
    engine::Routine ContinueStartFade(bool shouldSwitchToFollow) override;
    void ReleaseHold() override {}
    engine::Routine EndFade(engine::Ref<engine::SceneObject> frontPoint) override;
    engine::Routine RestStopStartFade(engine::Ref<engine::SceneObject> point);

private:
    void Cut(const engine::SceneObject& point, float fieldOfView);
};

} // namespace older
