/*
 * Makes a camera follow the player and decides in which frames it renders. GPSCamera measures the
 * speed from the way between two updates, picks offset and pitch by it and glides there; the first
 * time after enabling it jumps instead. GPSCameraRenderThrottle works apart from that: it switches
 * the camera component on and off by whether a viewer shows the picture and by the frame count.
 */
#include "game/traffic/gps/GPSCamera.h"

#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/maths/Flat.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

#include <algorithm>

namespace traffic {

using engine::Quaternion;
using engine::Vector3;
using foundation::ManagedUpdateHub;

COMPONENT_CODE(GPSCamera)
COMPONENT_CODE(GPSCameraRenderThrottle)

// --- Where it looks from ---

void GPSCamera::WhenEnabled() {
    ManagedUpdateHub::Register(this);
    _active = this;
}

void GPSCamera::WhenDisabled() {
    ManagedUpdateHub::Unregister(this);
    _isFollowing = false;
}

void GPSCamera::ManagedUpdate(float deltaTime) {
    if (!_runtimePlayerData->HasPlayer() || deltaTime <= 0) {
        return;
    }
    const engine::SceneObject& player = *_runtimePlayerData->GetPlayer();
    // Must come before _isFollowing is set below: in the first update _lastPlace is stale, and the
    // speed has to be 0.
    const float speed = MeasureSpeed(player, deltaTime);
    const float share = engine::InverseLerp(_speedRange.x, _speedRange.y, speed);
    const Vector3 target = player.GetPosition() + Lerp(_cameraOffsetMin, _cameraOffsetMax, share);
    // Rolling back at up to 1 km/h does not tip the view.
    const float pitch = speed < -1 ? _backwardPitch : _forwardPitch;
    const Quaternion look = Quaternion::Euler(pitch, player.GetEulerAngles().y, 0);
    if (!std::exchange(_isFollowing, true)) { // a new ride begins elsewhere
        GetObject().SetPose(target, look);
        return;
    }
    constexpr float turn = 45.0f; // degrees a second
    const Vector3 way = target - GetObject().GetPosition();
    // The turn has a fixed limit, so the view needs at least 2 s to follow a corner of 90 degrees.
    GetObject().SetPose(target - engine::DampWay(way, _refCamMoveVelocity, _camFollowSmooth, deltaTime),
                        RotateTowards(GetObject().GetRotation(), look, turn * deltaTime));
}

float GPSCamera::MeasureSpeed(const engine::SceneObject& player, float deltaTime) {
    const Vector3 place = player.GetPosition();
    const Vector3 way = place - std::exchange(_lastPlace, place);
    // Signed along the player's nose, in km/h: 0.5 m forwards in 0.05 s is 10 m/s, so 36, and
    // backwards -36. The caller has ruled out a deltaTime of 0.
    return _isFollowing ? 3.6f * Dot(way, player.GetForward()) / deltaTime : 0.0f;
}

Vector3 GPSCamera::PullToRim(Vector3 place) const {
    constexpr float rim = 0.39f; // of the picture's width, from its middle: a whole mark fits beside the edge
    const engine::Camera& camera = *GetComponent<engine::Camera>();
    const Vector3 seen = camera.WorldToViewport(place);
    engine::Vector2 way{seen.x - 0.5f, seen.y - 0.5f};
    // Behind the camera the projection comes out mirrored, so the direction is taken from above,
    // relative to the camera's heading.
    if (seen.z <= 0) { // so far behind that the camera, which leans forwards, looks away from it
        const Vector3 offset = place - GetObject().GetPosition();
        const Vector3 turned = Quaternion::Euler(0, -GetObject().GetEulerAngles().y, 0) * offset;
        way = FromAbove(turned);
    } else if (way.Length() <= rim) {
        return place;
    }
    const engine::Ray ray = camera.ViewportToRay(engine::Vector2{0.5f, 0.5f} + way.Normalized() * rim);
    // Follows the ray to the height of the place: from 60 m above it with direction.y = -0.5 that
    // is 120 m. The ray must not be level.
    return ray.origin + ray.direction * ((place.y - ray.origin.y) / ray.direction.y);
}

// --- How often ---

void GPSCameraRenderThrottle::WhenEnabled() { ManagedUpdateHub::Register(this); }

void GPSCameraRenderThrottle::WhenDisabled() {
    ManagedUpdateHub::Unregister(this);
    // The last update may have left the camera off, and nothing here would switch it on again.
    GetComponent<engine::Camera>()->SetEnabled(true);
}

void GPSCameraRenderThrottle::ManagedUpdate(float) {
    constexpr float faintest = 0.001f;
    const bool isShown =
        _viewers.empty() || std::ranges::any_of(_viewers, [](const engine::Ref<engine::Graphic>& viewer) {
            return viewer && viewer->IsActiveAndEnabled() && viewer->GetShownColor().a > faintest;
        });
    // A picture that comes into view is drawn at once, not up to a cycle later.
    const bool isNew = !std::exchange(_wasShown, isShown);
    const bool isWeak = foundation::DeviceTierManager::GetCurrentCategory() == foundation::DeviceCategory::VeryLow;
    const int drawn = isWeak ? 1 : _renderFrames;
    // With a cycle of 3 and one drawn frame, frames 0, 3 and 6 are due. The lower bound of 1
    // avoids a division by zero.
    const auto frame = static_cast<int>(engine::Time::GetFrameCount() % std::max(_cycleFrames, 1));
    // Without a window frames are drawn only when somebody asks for a picture.
    const bool isDue = isNew || frame < drawn || engine::Window::IsHeadless();
    GetComponent<engine::Camera>()->SetEnabled(isShown && isDue);
}

} // namespace traffic
