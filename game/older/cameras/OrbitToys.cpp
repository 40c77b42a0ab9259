/*
 * Turns touches and the mouse wheel into camera movement round a target, or on the spot. In each
 * frame a component takes one OrbitDrag, scales its pixels by its own speeds, and feeds them to an
 * OrbitView, which keeps yaw, pitch and distance within limits and can place the camera from them.
 * OrbitCamForGarage keeps its own angles in radians instead, and lets the shown ones run after the
 * wanted ones. MouseOrbit's touchRestricted is shared by its instances and outlasts the frame.
 */
#include "game/older/cameras/OrbitToys.h"

#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "game/cameras/menu/CameraInput.h"
#include "game/foundation/helpers/Placing.h"
#include "game/vehicle/collisions/VehicleCollisionHandler.h"

#include <cmath>

using namespace engine;
using cameras::CameraInput;

namespace older {

COMPONENT_CODE(MouseOrbit)
COMPONENT_CODE(CamRotate)
COMPONENT_CODE(OrbitCamForGarage)
COMPONENT_CODE(TruckCameraController)

// --- What they share ---

void OrbitView::Turn(float yawBy, float pitchBy) {
    // Yaw isn't wrapped: with infinite limits it goes on growing past 360 degrees.
    yaw = Clamp(yaw + yawBy, yawLimits.x, yawLimits.y);
    pitch = Clamp(pitch + pitchBy, pitchLimits.x, pitchLimits.y);
}

// A positive amount comes closer: from 10 metres, 2 gives 8, and 7 gives 5 where that is the lower
// limit.
void OrbitView::Zoom(float nearer) { distance = Clamp(distance - nearer, distanceLimits.x, distanceLimits.y); }

void OrbitView::Show(SceneObject& camera, Vector3 middle) const {
    const Quaternion turn = Quaternion::Euler(pitch, yaw, 0);
    // The same turn serves for the offset and for the view, so the middle stays in the centre of
    // the picture.
    camera.SetPose(middle + turn * Vector3{0, 0, -distance}, turn);
}

OrbitDrag OrbitDrag::Read() {
    const std::span<const Touch> touches = Input::GetTouches();
    OrbitDrag drag;
    drag.fingers = static_cast<int>(touches.size());
    // The wheel is converted to pixels so that one sensitivity does for wheel and pinch. Two
    // fingers replace this value below.
    drag.spread = Input::GetMouseWheel() * CameraInput::wheelPixels;
    if (touches.size() == 1) {
        drag.turn = touches[0].delta;
        drag.first = touches[0].position;
    } else if (touches.size() == 2) {
        // Taking the deltas away gives the gap of the frame before: fingers now 300 pixels apart
        // that each moved 10 outwards were 280 apart, so the spread is 20. The turn stays zero, so
        // a pinch doesn't rotate the view.
        const Vector2 now = touches[0].position - touches[1].position;
        drag.spread = now.Length() - (now - (touches[0].delta - touches[1].delta)).Length();
    }
    return drag;
}

// --- Each in its own way ---

void MouseOrbit::EachLateFrame() {
    const OrbitDrag drag = OrbitDrag::Read();
    const float width = Window::GetSize().x;
    if (drag.fingers == 1) {
        // Judged by where the finger is now: on a screen 1000 pixels wide, beyond 750, or below
        // 250 while both sides are kept clear. Without exactly one finger the last answer stands.
        touchRestricted = drag.first.x > width * 0.75f || (leftOrRight == 0 && drag.first.x < width * 0.25f);
    }
    if (!Target) {
        return;
    }
    if (!touchRestricted) {
        view.Turn(drag.turn.x * speed.x, -drag.turn.y * speed.y);
    }
    view.Zoom(drag.spread * pinchZoomSensitivity);
    view.Show(GetObject(), Target->GetPosition());
}

void CamRotate::Initialize(SceneObject& bus) {
    // Has to be set before the handler is added, because OnCollision reads the speed from it.
    _vehicleController = bus.GetComponent<VehicleController>();
    if (const auto collisions = bus.GetComponent<vehicle::VehicleCollisionHandler>()) {
        collisions->OnCollisionEnterHandler.Add(this, &CamRotate::OnCollision);
    }
}

void CamRotate::OnCollision(const Contact& /*contact*/) {
    const float speed = _vehicleController->GetSpeed() * 3.6f; // km/h
    if (speed >= 15.0f && !_shake) {
        // A harder hit shakes for longer: 80 km/h lies halfway between 10 and 150, which gives 0.3
        // seconds.
        const float duration = Lerp(0.1f, 0.5f, InverseLerp(10.0f, 150.0f, speed));
        _shake = StartRoutine(foundation::ShakeRoutine(&GetObject(), duration, 0.05f, 1.0f));
    }
}

void CamRotate::EachFrame() {
    const OrbitDrag drag = OrbitDrag::Read();
    if (drag.fingers == 1) {
        view.Turn(drag.turn.x * speed.x, -drag.turn.y * speed.y);
        GetObject().SetLocalEulerAngles({view.pitch, view.yaw, 0});
    }
}

Routine CamRotate::CamReset() {
    constexpr int steps = 20;
    co_await Seconds(resetTimer);
    // Read after the wait, so that turns made meanwhile count. A turn during the glide is
    // overwritten by its next step.
    const float yaw = view.yaw, pitch = view.pitch;
    for (int step = steps - 1; step >= 0; --step) {
        // Runs from 0.95 down to exactly 0 in 20 frames, whatever their length: a yaw of 40 goes
        // to 38, 36 and so on.
        const float share = static_cast<float>(step) / steps;
        view.yaw = yaw * share;
        view.pitch = pitch * share;
        GetObject().SetLocalEulerAngles({view.pitch, view.yaw, 0});
        co_await NextFrame();
    }
}

void OrbitCamForGarage::WhenStarted() {
    // Starting at the target avoids a swing from zero in the first frames.
    _azimuth = TargetAzimuth;
    _inclination = TargetInclination;
}

void OrbitCamForGarage::EachFrame() {
    constexpr float radiansPerPixel = 0.004f;
    if (!_target) {
        return;
    }
    const OrbitDrag drag = OrbitDrag::Read();
    _radius = Clamp(_radius - drag.spread * _zoomSpeed, _minRadius, _maxRadius);
    TargetAzimuth -= drag.turn.x * radiansPerPixel;
    TargetInclination = Clamp(TargetInclination + drag.turn.y * radiansPerPixel, _minInclination, _maxInclination);
    // At most this much in one frame: 0.02 radians at a speed of 1 and a frame of 0.02 seconds.
    // The clamp also lets the angle arrive without passing its target.
    const float step = _rotationSpeed * Time::GetDelta();
    _azimuth += Clamp(TargetAzimuth - _azimuth, -step, step);
    _inclination += Clamp(TargetInclination - _inclination, -step, step);
    const Vector3 away{std::sin(_inclination) * std::cos(_azimuth), std::cos(_inclination),
                       std::sin(_inclination) * std::sin(_azimuth)};
    GetObject().SetPosition(_target->GetPosition() + away * _radius);
    GetObject().LookAt(_target->GetPosition());
}

void OrbitCamForGarage::GoToTargetAngle(float azimuth, float inclination) {
    // Picks the full turn that lies nearest to the shown angle: from 13.0 to 1.57 the quotient
    // 1.82 rounds to 2, so the target is 14.14, a short way on instead of almost two turns back.
    TargetAzimuth = std::nearbyint((_azimuth - azimuth) / (2.0f * pi)) * 2.0f * pi + azimuth;
    TargetInclination = Clamp(inclination, _minInclination, _maxInclination);
}

// --- Shots of one vehicle ---

void TruckCameraController::CycleCameraMode() {
    // After the last mode, 6, comes (6 + 1) % 7 = 0 again. This relies on values that run from 0
    // without gaps.
    cameraMode = static_cast<ShowcaseMode>((static_cast<int>(cameraMode) + 1) % memberCount<ShowcaseMode>);
    // Drags add to this yaw even in shots that don't show it, so it must not carry over into the
    // next one.
    look.yaw = 0.0f;
    GetObject().SetEulerAngles({});
}

// At a place of the vehicle; the player turns the view.
void TruckCameraController::Stand(const Ref<SceneObject>& place) {
    if (place) {
        GetObject().SetPose(place->GetPosition(), truck->GetRotation() * Quaternion::Euler(0, look.yaw, 0));
    }
}

void TruckCameraController::EachLateFrame() {
    if (!truck) {
        return;
    }
    SceneObject& eye = GetObject();
    const OrbitDrag drag = OrbitDrag::Read();
    const Vector3 middle = truck->GetPosition();
    const Vector3 hood = middle + truck->GetForward() * hood_forward + Vector3{0, 2, 0};
    if (cameraMode != ShowcaseMode::Exterior360) {
        look.Turn(drag.turn.x * speed.x, 0);
    }
    switch (cameraMode) {
    case ShowcaseMode::Exterior360:
        view.Turn(drag.turn.x * speed.x, -drag.turn.y * speed.y);
        view.Zoom(drag.spread * 0.02f);
        // Beside it the middle of its side is looked at, so that all of it stays in the picture.
        view.Show(eye, middle + truck->GetRight() * (std::sin(view.yaw * degreesToRadians) * truckLength * 0.1f));
        break;
    case ShowcaseMode::Interior:
        Stand(interiorTarget);
        break;
    case ShowcaseMode::SideDoor:
        Stand(side_door_Target);
        break;
    case ShowcaseMode::Exterior:
        // Covers a share of what is left: at a speed of 2 and a frame of 0.02 seconds, 4 percent.
        // So it starts fast and settles slowly.
        eye.SetPosition(
            Lerp(eye.GetPosition(), truck->TransformPoint(exteriorOffset), exterior_smoothSpeed * Time::GetDelta()));
        eye.LookAt(middle);
        break;
    case ShowcaseMode::ExteriorEagle:
        // A distance of 15 gives a height of 30 metres. Looking straight down, world up would be
        // parallel to the view, so the vehicle's forward serves as the upper edge.
        eye.SetPose(middle + Vector3{0, 2.0f * view.distance, 0},
                    Quaternion::LookRotation(-Vector3::Up(), truck->GetForward()));
        break;
    case ShowcaseMode::Hood:
        eye.SetPose(hood, Quaternion::LookRotation(-truck->GetForward()));
        break;
    case ShowcaseMode::FrontWithRotation:
        eye.SetPose(hood, Quaternion::LookRotation(-truck->GetForward()) * Quaternion::Euler(0, look.yaw, 0));
        break;
    }
}

} // namespace older
