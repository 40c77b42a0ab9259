/*
 * Flies a camera along a cubic Bezier curve between two anchors of a vehicle, and plays sweeps and
 * fades that take the camera from its CameraController for a while. Initialize has to come before
 * TransitionToAngle, which replaces the running flight with a new Fly. The angle reached is
 * recorded when a flight ends, and the next way is looked up from it. The shots switch the
 * controller off before they move the camera; SweepCam and ContinueStartFade switch it on again,
 * while EndFade and RestStopStartFade leave it off.
 */
#include "game/older/cameras/CameraTransitionManager.h"

#include "engine/core/Time.h"

#include <stdexcept>

using namespace engine;
using cameras::CameraAngleEnum;

namespace older {

COMPONENT_CODE(CameraTransitionManager)
COMPONENT_CODE(CameraSweep)

// --- Ways from angle to angle ---

static void NeedFour(std::span<const Vector3> points) {
    if (points.size() < 4) {
        throw std::invalid_argument("Cubic Bezier requires at least 4 points.");
    }
}

Vector3 CameraTransitionManager::CalculateCubicBezierPoint(std::span<const Vector3> points, float t) {
    NeedFour(points);
    // The weights add up to 1: at t = 0.5 they are 0.125, 0.375, 0.375 and 0.125. The curve starts
    // at the first point and ends at the fourth; the two between merely pull it.
    const float rest = 1.0f - t;
    return points[0] * (rest * rest * rest) + points[1] * (3.0f * rest * rest * t) + points[2] * (3.0f * rest * t * t) +
           points[3] * (t * t * t);
}

Vector3 CameraTransitionManager::CalculateCubicBezierFirstDerivative(std::span<const Vector3> points, float t) {
    NeedFour(points);
    const float rest = 1.0f - t;
    return (points[1] - points[0]) * (3.0f * rest * rest) + (points[2] - points[1]) * (6.0f * rest * t) +
           (points[3] - points[2]) * (3.0f * t * t);
}

void CameraTransitionManager::Initialize(Ref<Camera> camera, Ref<vehicle::CameraAngles> angles) {
    _mainCamera = camera;
    _cameraAngles = angles;
}

void CameraTransitionManager::TransitionToAngle(CameraAngleEnum angle) {
    Ref<SceneObject> anchor;
    if (_cameraAngles->TryGetCameraTarget(angle, anchor)) {
        // Two flights at once would both place the camera in each frame, so the old one stops
        // first.
        StopRoutine(_flight);
        _flight = StartRoutine(Fly(angle));
    }
}

Routine CameraTransitionManager::Fly(CameraAngleEnum to) {
    SceneObject& eye = _mainCamera->GetObject();
    Ref<vehicle::CameraTransition> way;
    Ref<SceneObject> anchor;
    // With fewer than four points the Bezier functions would throw, so such a way counts as none
    // and the camera jumps.
    if (!_cameraAngles->TryGetCameraTransition(_currentAngle, to, way) || way->pathPoints.size() < 4) {
        _cameraAngles->TryGetCameraTarget(to, anchor);
        eye.SetPose(anchor->GetPosition(), anchor->GetRotation()); // nothing to fly along
        _currentAngle = to;
        co_return;
    }
    for (float time = 0.0f; time < way->duration; co_await NextFrame()) {
        time += Time::GetDelta();
        // Read anew in each frame, since the points may move with the vehicle during the flight.
        std::vector<Vector3> points;
        for (const Ref<SceneObject>& point : way->pathPoints) {
            points.push_back(point->GetPosition());
        }
        // The last step may overshoot: 4.02 of 4 seconds is clamped to a share of 1.
        const float share = way->curve.Evaluate(Clamp01(time / way->duration));
        eye.SetPosition(CalculateCubicBezierPoint(points, share));
        const Vector3 ahead = CalculateCubicBezierFirstDerivative(points, share);
        // Where the curve has no direction, as between points that coincide, the camera keeps its
        // last rotation.
        if (ahead.Length() > 1e-5f) {
            eye.SetRotation(Quaternion::LookRotation(ahead));
        }
    }
    _currentAngle = to;
}

// --- Held shots ---

void CameraSweep::Cut(const SceneObject& point, float fieldOfView) {
    Camera& camera = *cameraController->GetCamera();
    camera.fieldOfView = fieldOfView;
    camera.GetObject().SetPose(point.GetPosition(), point.GetRotation());
}

Routine CameraSweep::SweepCam(Ref<vehicle::CameraAngles> angles) {
    if (!angles || !angles->dollyPath) {
        co_return;
    }
    cameraController->SetEnabled(false);
    SceneObject& eye = cameraController->GetCamera()->GetObject();
    const Ref<SceneObject> middle = cameraController->TryGetCameraTarget(CameraAngleEnum::Orbit);
    const float length = angles->dollyPath->GetLength();
    // Counted in metres along the path: 60 of them at a speed of 10 take about 6 seconds.
    for (float way = 0.0f; way < length; way += speed * Time::GetDelta()) {
        eye.SetPosition(angles->GetObject().TransformPoint(angles->dollyPath->GetAtDistance(way).position));
        eye.LookAt(middle->GetPosition());
        co_await NextFrame();
    }
    co_await Seconds(0.5);
    cameraController->SetEnabled(true);
}

Routine CameraSweep::StartFade(Ref<SceneObject> frontPoint) {
    cameraController->SetEnabled(false);
    Cut(*frontPoint, 53.0f);
    co_await NextFrame();
}

Routine CameraSweep::ContinueStartFade(bool shouldSwitchToFollow) {
    co_await Seconds(1);
    fadeUI->CanvasFadeIn(2.0f);
    co_await Seconds(1);
    cameraController->SetEnabled(true);
    cameraController->SetCurrentCameraAngle(shouldSwitchToFollow ? CameraAngleEnum::Follow : CameraAngleEnum::Cabin);
    fadeUI->CanvasFadeOut(0.5f);
}

Routine CameraSweep::EndFade(Ref<SceneObject> frontPoint) {
    cameraController->SetEnabled(false);
    co_await Seconds(0.5);
    fadeUI->CanvasFadeIn(0.5f);
    co_await Seconds(0.5);
    Cut(*frontPoint, 45.0f);
    fadeUI->CanvasFadeOut(0.5f);
}

Routine CameraSweep::RestStopStartFade(Ref<SceneObject> point) {
    cameraController->SetEnabled(false);
    co_await Seconds(2);
    fadeUI->CanvasFadeIn(2.0f);
    co_await Seconds(1);
    // Keeps the field of view, and leaves it to the caller to fade out again, as ShowRest does.
    Cut(*point, cameraController->GetCamera()->fieldOfView);
}

} // namespace older
