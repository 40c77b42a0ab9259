/*
 * Moves a camera over a ground plane by touch and mouse wheel. TouchCamera holds a wanted centre
 * and zoom beside the shown ones; gestures change only the wanted pair, and each late frame the
 * shown pair follows it, or both run along a focus flight, before Place sets the object's pose.
 * TouchCameraInput, on the same object, turns fingers into ground points with FindPoint and shifts
 * the centre so that the held point stays under them.
 */
#include "engine/cameras/TouchCamera.h"

#include "engine/cameras/Damping.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventSystem.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(TouchCamera)
COMPONENT_CODE(TouchCameraInput)

// --- The camera ---

void TouchCamera::WhenCreated() {
    _camera = GetComponent<Camera>();
    _rotation = GetObject().GetRotation();
    const Vector3 place = GetObject().GetPosition();
    const bool isOrthographic = _camera && _camera->isOrthographic;
    SetZoom(isOrthographic ? _camera->orthographicSize : place.y - groundHeight);
    SetCenter(place + _rotation * Vector3::Forward() * GetDistance(place.y - groundHeight, _rotation));
    _shownCenter = _center;
    _shownZoom = _zoom;
}

void TouchCamera::SetCenter(Vector3 center) { _center = Clamp(center); }

void TouchCamera::SetZoom(float zoom) { _zoom = engine::Clamp(zoom, zoomMin, zoomMax); }

Vector3 TouchCamera::Clamp(Vector3 center) const {
    return {engine::Clamp(center.x, lowestPoint.x, highestPoint.x), groundHeight,
            engine::Clamp(center.z, lowestPoint.y, highestPoint.y)};
}

void TouchCamera::Jump(Vector3 center, float zoom) {
    SetZoom(zoom);
    SetCenter(center);
    _shownCenter = _center;
    _shownZoom = _zoom;
    _focusTime = infinity;
    Place();
}

void TouchCamera::Focus(Vector3 center, Quaternion rotation, float zoom) {
    // Starts from what is shown, not from what is wanted, so that the picture doesn't jump.
    _focusFrom = _shownCenter;
    _focusTo = Clamp(center);
    _rotationFrom = _rotation;
    _rotationTo = rotation;
    _zoomFrom = _shownZoom;
    _zoomTo = engine::Clamp(zoom, zoomMin, zoomMax);
    _focusTime = 0.0f;
}

Routine TouchCamera::ZoomTo(float zoom, float seconds) {
    const float from = _zoom;
    for (float time = 0.0f; time < seconds;) {
        co_await NextFrame();
        time += Time::GetUnscaledDelta();
        SetZoom(SmoothStep(from, zoom, time / seconds));
    }
    SetZoom(zoom);
}

void TouchCamera::EachLateFrame() {
    const float seconds = Time::GetUnscaledDelta();
    if (IsFocusing()) {
        _focusTime += seconds;
        const float share = SmoothStep(0.0f, 1.0f, focusSeconds > 0.0f ? _focusTime / focusSeconds : 1.0f);
        _shownCenter = _center = Lerp(_focusFrom, _focusTo, share);
        // Equal shares multiply the zoom by equal factors: from 10 to 40 it is 20 halfway, not 25.
        // Wanted and shown values move together, so nothing is left to catch up afterwards.
        _shownZoom = _zoom = _zoomFrom * std::pow(_zoomTo / _zoomFrom, share);
        _rotation = Slerp(_rotationFrom, _rotationTo, share);
    } else {
        const float share = Clamp01(followFactor * seconds);
        _shownCenter = Lerp(_shownCenter, _center, share);
        _shownZoom = Lerp(_shownZoom, _zoom, share);
    }
    Place();
}

Quaternion TouchCamera::GetRotation(float zoom) const {
    constexpr float nearbyUntil = 0.25f; // of the way from the nearest to the farthest view
    // With zooms from 10 to 90 the far pitch is reached at 10 + 0.25 * 80 = 30.
    const float share = (zoom - zoomMin) / std::max(nearbyUntil * (zoomMax - zoomMin), 0.01f);
    return farPitch > 0.0f ? Quaternion::Euler(SmoothStep(nearPitch, farPitch, share), 0, 0) : _rotation;
}

float TouchCamera::GetDistance(float zoom, Quaternion rotation) {
    // Looking down at 30 degrees, `down` is 0.5 and a height of 20 needs a distance of 40; the
    // floor of 0.1 bounds the distance for a view near the horizon.
    const float down = -(rotation * Vector3::Forward()).y;
    return zoom / std::max(down, 0.1f);
}

void TouchCamera::Place() const {
    const bool isOrthographic = _camera && _camera->isOrthographic;
    if (isOrthographic) {
        _camera->orthographicSize = _shownZoom;
    }
    const Quaternion rotation = GetRotation(_shownZoom);
    // Distance doesn't change the size of an orthographic picture, so there the camera keeps the
    // height of the farthest zoom.
    const float distance = GetDistance(isOrthographic ? zoomMax : _shownZoom, rotation);
    GetObject().SetPose(_shownCenter - rotation * Vector3::Forward() * distance, rotation);
}

Vector3 TouchCamera::FindPoint(Vector2 pixel) const {
    const Ray ray = _camera->ScreenToRay(pixel);
    const float distance = (ray.origin.y - groundHeight) / std::max(-ray.direction.y, 0.05f);
    const Vector3 shown = ray.origin + ray.direction * distance;
    // Carries the point from the shown view over to the wanted one, so that gestures needn't wait
    // for the easing: 10 from the shown centre at zoom 20 is 5 from the wanted one at zoom 10.
    return _center + (shown - _shownCenter) * (_zoom / _shownZoom);
}

// --- The player ---

void TouchCameraInput::WhenDisabled() {
    _fingers = {-1, -1};
    _fingerCount = 0;
    _speed = {};
}

int TouchCameraInput::CountFingers(std::array<Vector2, 2>& places) {
    int count = 0;
    for (const Touch& touch : Input::GetTouches()) {
        // A finger that lands on the interface, or while two are held, gets no slot and is ignored
        // until it lands anew.
        if (touch.phase == TouchPhase::Began && !EventSystem::IsOverInterface(touch.position)) {
            const auto place = std::ranges::find(_fingers, -1);
            if (place != _fingers.end()) {
                *place = touch.id;
            }
        }
        const auto own = std::ranges::find(_fingers, touch.id);
        if (own == _fingers.end()) {
            continue;
        }
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled) {
            *own = -1;
        } else {
            places[static_cast<std::size_t>(count++)] = touch.position;
        }
    }
    std::ranges::sort(_fingers, std::greater()); // the free ones last
    return count;
}

void TouchCameraInput::Zoom(TouchCamera& camera, Vector2 pixel, float factor) const {
    // Must be read before the zoom changes, as FindPoint depends on it. From zoom 20 to 15 the
    // share is 0.25: the centre moves 2 towards a point that is 8 away, and the 6 left are 8 *
    // 0.75. Where SetZoom holds the zoom at a limit, the centre stays too.
    const Vector3 under = camera.FindPoint(pixel);
    const float before = camera.GetZoom();
    camera.SetZoom(before * factor);
    // What lies under the fingers stays there.
    const float share = 1.0f - camera.GetZoom() / before;
    camera.SetCenter(camera.GetCenter() + (under - camera.GetCenter()) * share);
}

void TouchCameraInput::EachFrame() {
    TouchCamera& camera = *GetComponent<TouchCamera>();
    const float seconds = Time::GetUnscaledDelta();
    std::array<Vector2, 2> places;
    const int count = CountFingers(places);
    const float wheel = Input::GetMouseWheel();
    if (wheel != 0.0f && !EventSystem::IsOverInterface(Input::GetMousePosition())) { // a list scrolls there
        Zoom(camera, Input::GetMousePosition(), std::pow(1.0f - wheelStep, wheel));
    }
    // The fingers were counted all the same, so that those lifted during a flight give up their
    // slots; the rest take hold anew after it.
    if (camera.IsFocusing() || seconds <= 0.0f) {
        _fingerCount = 0;
        return;
    }
    if (count == 0) {
        _fingerCount = 0;
        _speed = _speed * (1.0f - GetClosedShare(coastingSeconds, seconds));
        camera.SetCenter(camera.GetCenter() + _speed * seconds);
        return;
    }
    const Vector2 middle = count == 2 ? (places[0] + places[1]) * 0.5f : places[0];
    const float spread = count == 2 ? Distance(places[0], places[1]) : 0.0f;
    // A finger more or less makes the middle leap, and the map would leap with it.
    if (count != _fingerCount) { // takes hold of the map anew
        _fingerCount = count;
        _held = camera.FindPoint(middle);
        _spread = spread;
        _speed = {};
        return;
    }
    if (count == 2 && spread > 1.0f && _spread > 1.0f) {
        Zoom(camera, middle, _spread / spread);
        _spread = spread;
    }
    // Measured after the zoom; moving the centre by this much brings the held point back under the
    // fingers.
    const Vector3 way = _held - camera.FindPoint(middle);
    _speed = Lerp(_speed, way / seconds, 0.3f);
    camera.SetCenter(camera.GetCenter() + way);
}

} // namespace engine
