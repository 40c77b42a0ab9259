/*
 * Holds a shot of the bus at each end of a ride and changes between it and the driving camera
 * behind a fade. HoldShot sets the field of view, lets GetPulledInShot find how near the camera
 * may stand, and hands that pose to the sweep component. During the hold, StandBack and Approach
 * move the sweep camera itself from a far pose to the held one, while LeaveRoomForPaper shifts the
 * end shot to free part of the picture. These work on a running hold, so HoldShot comes first.
 */
#include "game/cameras/SimCameraLegacySweep.h"

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <cmath>
#include <span>

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimCameraLegacySweep)

void SimCameraLegacySweep::WhenCreated() {
    if (!_bridge) {
        _bridge = GetComponentInChildren<SimCameraLegacyBridge>(true);
    }
    if (!_sweep) {
        _sweep = GetComponentInChildren<SimCameraSweep>(true);
    }
    if (!_bridge || !_sweep) {
        foundation::GameDebug::LogError(
            "[SimCameraLegacySweep] No bridge or sweep component. The intro sweep gates the "
            "boot, so this would hang the game at the ignition prompt.");
    }
}

void SimCameraLegacySweep::HoldShot(Ref<SceneObject> at, float fieldOfView) {
    if (!_bridge || !_sweep) {
        return; // said at creation; the ride goes on without the shot
    }
    if (const Ref<Camera> camera = _bridge->GetCamera()) {
        camera->fieldOfView = fieldOfView;
    }
    if (SceneObject* sweepCamera = _sweep->GetObject().FindChild("Sweep Camera")) {
        sweepCamera->GetComponent<VirtualCamera>()->lens.fieldOfView =
            fieldOfView; // the brain writes the lens each frame
    }
    // Comes after the lens is set, because Fits reads the field of view from it.
    _sweep->Hold(GetPulledInShot(at));
}

Routine SimCameraLegacySweep::StartFade(Ref<SceneObject> frontPoint) {
    HoldShot(frontPoint, _introFieldOfView);
    co_await NextFrame();
}

Routine SimCameraLegacySweep::ContinueStartFade(bool shouldSwitchToFollow) {
    const CameraAngleEnum angle =
        shouldSwitchToFollow ? SimCameraLegacyBridge::GetChosenAngle() : CameraAngleEnum::Cabin;
    if (_bridge && _sweep && !_sweep->IsHolding()) { // the driver sees the road already
        _bridge->SetCurrentCameraAngle(angle);
        co_return;
    }
    co_await Seconds(1.0);
    if (_fadeUI) {
        _fadeUI->CanvasFadeIn(2.0f);
    }
    co_await Seconds(1.0);
    // The order matters: the hold ends, the view is set, and Cut then makes the brain jump there
    // before the picture returns. With Cut first, the change of view could still show as a flight.
    ReleaseHold();
    if (_bridge) {
        _bridge->SetCurrentCameraAngle(angle);
    }
    Cut();
    if (_fadeUI) {
        _fadeUI->CanvasFadeOut(0.5f);
    }
}

void SimCameraLegacySweep::ReleaseHold() {
    if (_sweep) {
        _sweep->Release();
    }
}

Routine SimCameraLegacySweep::EndFade(Ref<SceneObject> frontPoint) {
    co_await Seconds(0.5);
    if (_fadeUI) {
        _fadeUI->CanvasFadeIn(0.5f);
    }
    co_await Seconds(0.5);
    HoldShot(frontPoint, _endFieldOfView);
    // Starts from the pose that the hold gave the sweep camera, so it follows HoldShot and comes
    // before the Cut.
    if (frontPoint) {
        LeaveRoomForPaper(*frontPoint);
    }
    Cut();
    if (_fadeUI) {
        _fadeUI->CanvasFadeOut(0.5f);
    }
}

void SimCameraLegacySweep::Cut() {
    const Ref<Camera> camera = _bridge ? _bridge->GetCamera() : Ref<Camera>();
    if (const Ref<CameraBrain> brain = camera ? camera->GetComponent<CameraBrain>() : nullptr) {
        brain->Cut();
    }
}

// --- The approach ---

Ref<SceneObject> SimCameraLegacySweep::GetSweepCamera() const {
    // HoldShot and Fits look up the same child, so a new name has to reach all three. A result
    // also proves that _sweep is there, which the callers rely on.
    return _sweep ? _sweep->GetObject().FindChild("Sweep Camera") : nullptr;
}

void SimCameraLegacySweep::StandBack() {
    constexpr float back = 13.0f, up = 5.5f, ahead = 9.0f; // metres; the bus stands so far before the camera
    constexpr float clearance = 0.8f;                      // share of the way to what stands there
    const Ref<SceneObject> camera = GetSweepCamera();
    if (!camera || !_sweep->IsHolding()) {
        return;
    }
    // Read from where the camera stands now, so call this once per hold: a second call would take
    // the far pose for the near one.
    _near = {camera->GetPosition(), camera->GetRotation()};
    // For a level camera this is 13 m back and 5.5 m up, about 14.1 m along the slant. If the ray
    // meets something after 10 m, the eye stops at 8 m.
    const Vector3 way = Vector3::Up() * up - camera->GetForward() * back;
    Hit hit;
    const bool isBlocked = Physics::Raycast({_near.position, way.Normalized()}, way.Length(), hit);
    const Vector3 eye = _near.position + way * (isBlocked ? clearance * hit.distance / way.Length() : 1.0f);
    _far = {eye, Quaternion::LookRotation(_near.position + camera->GetForward() * ahead - eye)};
    camera->SetPose(_far->position, _far->rotation);
}

Routine SimCameraLegacySweep::Approach() {
    constexpr float seconds = 6.0f;
    const Ref<SceneObject> camera = GetSweepCamera();
    // Without StandBack _far is empty and nothing moves. The hold is tested before each step, so
    // once it is released the approach no longer touches the camera.
    for (float time = 0.0f; camera && _far && time < seconds && _sweep->IsHolding(); time += Time::GetDelta()) {
        const float share = Curve::EaseInOut(0.0f, 0.0f, 1.0f, 1.0f).Evaluate(time / seconds);
        camera->SetPose(Lerp(_far->position, _near.position, share), Slerp(_far->rotation, _near.rotation, share));
        co_await NextFrame();
    }
}

// --- The shot ---

Ref<SceneObject> SimCameraLegacySweep::GetPulledInShot(Ref<SceneObject> at) {
    if (!at || _pullIn <= 0.0f) {
        return at;
    }
    if (!_shot) {
        _shot = &GetObject().AddChild("Sweep Shot");
    }
    float pull = _pullIn;
    Corners corners;
    if (_bridge->GetCamera() && TryMeasure(*at, corners)) {
        // Steps back by 0.25 m until all eight corners fit: if the bus fits at 2.25 m, then 3,
        // 2.75 and 2.5 are refused first. At 0 the point's own place is taken untested, and with
        // nothing to measure the full pull stands.
        while (pull > 0.0f && !Fits(at->GetPosition() + at->GetForward() * pull, at->GetRotation(), corners)) {
            pull = std::max(0.0f, pull - 0.25f);
        }
    }
    _shot->SetPose(at->GetPosition() + at->GetForward() * pull, at->GetRotation());
    return _shot;
}

// Not all that lies above the point: the ride that built the bus has its rain there, too.
static const SceneObject& GetBus(SceneObject& point) {
    const Ref<Body> body = point.GetComponentInParents<Body>();
    return body ? body->GetObject() : point.GetRoot();
}

bool SimCameraLegacySweep::TryMeasure(SceneObject& point, Corners& corners) {
    const SceneObject& bus = GetBus(point);
    // The box is built along the bus's own axes. Along the world's, a bus of 12 by 2.5 m standing
    // at 45 degrees would get a box about 10.3 m square, and the camera would stay needlessly far
    // off.
    const Matrix4x4 toBus = bus.GetWorldToLocal();
    std::optional<Bounds> box;
    for (const Ref<MeshRenderer>& renderer : bus.GetComponentsInChildren<MeshRenderer>()) {
        if (renderer->IsEnabled()) {
            const Bounds part = renderer->GetLocalBounds().Transformed(toBus * renderer->GetObject().GetLocalToWorld());
            box = box.value_or(part);
            box->Encapsulate(part);
        }
    }
    if (!box) {
        return false;
    }
    for (std::size_t i = 0; i < corners.size(); ++i) {
        // The three low bits of i choose the signs: 5 is 101 in binary, so +x, -y, +z.
        const Vector3 side{i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
        corners[i] = bus.TransformPoint(box->center + box->extents * side);
    }
    return true;
}

namespace {

// Of what the camera sees, in radians from its way ahead.
struct Outline {
    float left = infinity, right = -infinity, top = -infinity;
};

Outline FindOutline(const SceneObject& camera, std::span<const Vector3> corners) {
    Outline outline;
    for (const Vector3 corner : corners) {
        const Vector3 seen = camera.GetRotation().Inverse() * (corner - camera.GetPosition());
        // An angle and not a slope, as atan2 also copes with corners beside or behind the camera,
        // and turning a level camera shifts left and right alike. A corner at x 3, z 4 lies about
        // 36.9 degrees to the right.
        const float aside = std::atan2(seen.x, seen.z);
        outline.left = std::min(outline.left, aside);
        outline.right = std::max(outline.right, aside);
        outline.top = std::max(outline.top, std::atan2(seen.y, std::hypot(seen.x, seen.z)));
    }
    return outline;
}

} // namespace

// The end screen's paper covers the right of the picture, and its words the foot: the bus goes to the upper left, as
// far away as it takes to show the whole of it there.
void SimCameraLegacySweep::LeaveRoomForPaper(SceneObject& point) {
    constexpr float room = 0.6f;                       // share of the picture's width
    constexpr float farthestBack = 12.0f, step = 0.5f; // metres
    constexpr float down = 8.0f;                       // degrees
    const Ref<SceneObject> camera = GetSweepCamera();
    Corners corners;
    if (!camera || !_sweep->IsHolding() || !_bridge->GetCamera() || !TryMeasure(point, corners)) {
        return;
    }
    const float side = std::tan(_endFieldOfView * 0.5f * degreesToRadians) * _bridge->GetCamera()->GetAspect();
    // The share 0.6 of the width becomes 0.2 on a scale from -1 to 1. With 45 degrees and a 16:9
    // picture, side is about 0.736 and the free strip runs from about -34.7 to 8.4 degrees.
    const float leftEdge = std::atan(-side * (1.0f - _frameMargin)), rightEdge = std::atan(side * (2.0f * room - 1.0f));
    // The tilt at the end lifts the bus in the picture by down, so that much is kept free above
    // it: 22.5 - 8 = 14.5 degrees.
    const float topEdge = (_endFieldOfView * 0.5f - down) * degreesToRadians;
    const Vector3 start = camera->GetPosition();
    const Vector3 back = -camera->GetForward();
    Outline bus = FindOutline(*camera, corners);
    for (float way = step; way <= farthestBack; way += step) {
        const bool fits = bus.right - bus.left < rightEdge - leftEdge && bus.top < topEdge;
        // The line is tried a metre beyond the step, to keep the camera off a wall. If the bus
        // still doesn't fit when the way ends, it is turned all the same.
        if (fits || Physics::IsLineBlocked(start, start + back * (way + 1.0f))) {
            break;
        }
        camera->SetPosition(start + back * way);
        bus = FindOutline(*camera, corners);
    }
    // Brings the middle of the bus to the middle of the strip: a bus from -15 to 15 degrees in the
    // strip above needs about 13 degrees. The turn goes about the world's vertical, the tilt about
    // the camera's own side axis, so the picture doesn't roll.
    const float turn = (bus.left + bus.right - leftEdge - rightEdge) * 0.5f;
    camera->SetRotation(Quaternion::AngleAxis(turn / degreesToRadians, Vector3::Up()) * camera->GetRotation() *
                        Quaternion::Euler(down, 0, 0));
}

bool SimCameraLegacySweep::Fits(Vector3 position, Quaternion rotation, const Corners& corners) const {
    const Ref<Camera> camera = _bridge->GetCamera();
    const SceneObject* sweepCamera = _sweep->GetObject().FindChild("Sweep Camera");
    const float fieldOfView =
        sweepCamera ? sweepCamera->GetComponent<VirtualCamera>()->lens.fieldOfView : camera->fieldOfView;
    const float up = std::tan(fieldOfView * 0.5f * degreesToRadians) * (1.0f - _frameMargin);
    const float side = up * camera->GetAspect();
    // With 53 degrees, 16:9 and the 6 % margin, a corner 10 m ahead may lie about 4.7 m above or
    // below the middle and 8.3 m to the side. Corners behind the near plane are refused, as they
    // would be cut off.
    return std::ranges::all_of(corners, [&](Vector3 corner) {
        const Vector3 seen = rotation.Inverse() * (corner - position);
        return seen.z > camera->nearClip && std::abs(seen.x) <= side * seen.z && std::abs(seen.y) <= up * seen.z;
    });
}

} // namespace cameras
