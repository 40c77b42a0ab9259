#pragma once
// The kinds of view that frame a vehicle, each sized for the one that it is bound to, from 7 m to 22 m.

#include "engine/cameras/CameraAims.h"
#include "engine/cameras/CameraBodies.h"
#include "game/cameras/SimCameraView.h"
#include "game/foundation/Layers.h"
#include "game/traffic/gps/GPSTypes.h"

#include <optional>

namespace engine {
struct Hit;
}
namespace world {
class Roof;
}

namespace cameras {

// Behind the vehicle, high enough to see over it who is ahead; swings round to its front while it reverses, unless a
// roof or a wall would hide it from there. It looks past the roofs of platforms, or else over them, and stays below
// others. Where the GPS leads round a corner it looks there, from higher up.
class SimChaseView : public SimCameraView, public traffic::IGPSUpdateReciver {
    COMPONENT(SimChaseView, SimCameraView)

public:
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera, engine::FollowBody, engine::ComposerAim>;

    void Recenter() override;
    // Metres from the vehicle's nose to somebody right before it, whom the vehicle itself may hide.
    std::optional<float> FindHidden() const;
    void SetLeastHeight(float metres) { _leastHeight = metres; } // above the road
    void OnGPSUpdate(const traffic::GPSInfoData& info) override { _way = info.route; }

    FIELDS(_minDistance, _maxDistance, _minHeight, _maxHeight, _shortVehicleLength, _longVehicleLength, _lookAtUpOffset,
           _positionDamping, _rotationDamping, _swingOnReverse, _reverseSwingTime, _leastHeight)

protected:
    void OnBind() override;
    void OnActivated() override;
    void OnDeactivated() override;

private:
    void EachFrame();
    float GetReverseTarget();
    bool IsSeenFromFront() const;
    float GetRiseTarget(float turn, float wayAside, const engine::Ref<world::Roof>& roofOverWay);
    engine::Ref<world::Roof> FindOverWay(float from, float to, bool keepsLow) const;
    engine::Ref<world::Roof> FindRoofOverWay() const;
    bool IsAtGantry() const;
    float GetRoofShare(float turn) const;
    float GetTurnTarget(bool hasRoofOverWay) const;
    bool FindAhead(float farthest, engine::Hit& hit) const;
    float FindDanger() const;
    float GetHeightToSee(float away) const;
    float GetWayAside() const;
    void ApplyOffset();

    float _minDistance = 8.0f; // metres behind the shortest vehicle
    float _maxDistance = 22.0f;
    float _minHeight = 2.4f;
    float _maxHeight = 5.2f;
    float _shortVehicleLength = 7.0f;
    float _longVehicleLength = 22.0f;
    float _lookAtUpOffset = 1.4f; // more puts more road on the screen
    engine::Vector3 _positionDamping{1.2f, 1.2f, 0.8f};
    float _rotationDamping = 1.5f;
    bool _swingOnReverse = true;
    float _reverseSwingTime = 0.6f;
    float _leastHeight = 0.0f; // metres above the road

    float _distance = 0.0f;
    float _height = 0.0f;
    bool _wasReversing = false;
    bool _isInFront = false;    // or on its way there
    float _reverseBlend = 0.0f; // 0 behind, 1 in front
    float _reverseVelocity = 0.0f;
    float _rise = 0.0f; // metres above its usual height
    float _riseVelocity = 0.0f;
    float _nearer = 0.0f; // share of its distance, over the gantry of a wash, which would hide the vehicle
    float _nearerVelocity = 0.0f;
    float _turn = 0.0f; // degrees from straight behind to the right
    float _turnVelocity = 0.0f;
    float _overBus = 0.0f;       // so much more, to see who is right before it
    double _seesOverUntil = 0.0; // game time
    float _aside = 0.0f;         // degrees that it looks to the right of the vehicle
    float _asideVelocity = 0.0f;
    std::shared_ptr<const traffic::GPSRoute> _way; // none for a vehicle that nobody leads
};

// Turned around the vehicle by the player.
class SimOrbitView : public SimCameraView {
    COMPONENT(SimOrbitView, SimCameraView)

public:
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera, engine::OrbitBody, engine::ComposerAim>;

    void Recenter() override;

    // Where it looks from unless the player turns it.
    struct Place {
        float yaw = 0.0f;   // degrees round the vehicle, 0 is straight behind it
        float pitch = 0.0f; // degrees
        float zoom = 1.0f;
        float aside = 0.0f; // degrees that the vehicle is seen left of the picture's middle
    };
    void LookFrom(const Place& place);
    void LookAsUsual() { LookFrom({_initialYaw, _initialPitch, _initialZoom}); }

    FIELDS(_minRadius, _maxRadius, _shortVehicleLength, _longVehicleLength, _topHeightFraction, _bottomHeightFraction,
           _minZoomScale, _maxZoomScale, _initialYaw, _initialPitch, _initialZoom, _recenterWhenIdle, _recenterWait,
           _recenterTime, _positionDamping, _rotationDamping, _lookAtUpOffset)

protected:
    void OnBind() override;
    void OnActivated() override;

private:
    void ConfigureAxes(engine::OrbitBody& body) const;

    float _minRadius = 8.0f;
    float _maxRadius = 20.0f;
    float _shortVehicleLength = 7.0f;
    float _longVehicleLength = 22.0f;
    float _topHeightFraction = 0.55f;    // of the radius
    float _bottomHeightFraction = 0.05f; // above 0, so that it never goes under the road
    float _minZoomScale = 0.6f;
    float _maxZoomScale = 1.8f;
    float _initialYaw = -10.85f; // degrees; 0 is straight behind
    float _initialPitch = 25.93f;
    float _initialZoom = 0.898f;
    bool _recenterWhenIdle = true;
    float _recenterWait = 4.0f; // seconds
    float _recenterTime = 2.0f;
    engine::Vector3 _positionDamping{0.5f, 0.5f, 0.5f};
    float _rotationDamping = 0.5f;
    float _lookAtUpOffset = 1.2f;
};

// Sits in the cab, on the bumper, on a seat or at a door and looks around within limits.
class SimMountedView : public SimCameraView {
    COMPONENT(SimMountedView, SimCameraView)

public:
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera, engine::HardLockBody, engine::PanTiltAim>;

    void Recenter() override;
    void SetLimits(float pan, float tiltMin, float tiltMax);

    FIELDS(_panLimit, _tiltMin, _tiltMax, _recenterWhenIdle, _recenterWait, _recenterTime)

protected:
    void OnBind() override;
    void OnActivated() override;

private:
    float _panLimit = 170.0f; // degrees to each side: over the shoulder
    float _tiltMin = -40.0f;
    float _tiltMax = 45.0f;
    bool _recenterWhenIdle = true;
    float _recenterWait = 3.0f; // seconds
    float _recenterTime = 1.5f;
};

// From high above, with more road ahead than behind. High roofs would hide the bus, and the box where it has to stop:
// they aren't drawn.
class SimTopDownView : public SimCameraView {
    COMPONENT(SimTopDownView, SimCameraView)

public:
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera, engine::FollowBody, engine::PanTiltAim>;

    // For the shortest and the longest vehicle, and how much of its length it looks ahead.
    void SetFraming(float minHeight, float maxHeight, float forwardLead) {
        _minHeight = minHeight;
        _maxHeight = maxHeight;
        _forwardLead = forwardLead;
    }

    void Recenter() override;

    FIELDS(_minHeight, _maxHeight, _shortVehicleLength, _longVehicleLength, _forwardLead, _reverseLead, _leadShiftTime,
           _lookDownAngle, _positionDamping)

protected:
    void OnBind() override;
    void OnActivated() override;
    void OnDeactivated() override;

private:
    void EachFrame();
    float GetLeadTarget() const;
    void ApplyOffset();

    float _minHeight = 16.0f;
    float _maxHeight = 34.0f;
    float _shortVehicleLength = 7.0f;
    float _longVehicleLength = 22.0f;
    float _forwardLead = 0.35f; // of the vehicle's length
    float _reverseLead = 0.3f;
    float _leadShiftTime = 0.8f;
    float _lookDownAngle = 90.0f;
    engine::Vector3 _positionDamping{1.0f, 0.5f, 1.0f};

    float _height = 0.0f;
    float _lead = 1.0f; // -1 behind, 1 ahead
    float _leadVelocity = 0.0f;
};

// Over the shoulder of the driver on foot.
class SimCharacterView : public SimCameraView {
    COMPONENT(SimCharacterView, SimCameraView)

public:
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera, engine::ShoulderBody>;

    FIELDS(_shoulderOffset, _cameraDistance, _cameraSide, _verticalArmLength, _damping, _avoidObstacles,
           _obstacleLayers, _cameraRadius)

protected:
    void OnBind() override;

private:
    engine::Vector3 _shoulderOffset{1.0f, 0.0f, 0.0f};
    float _cameraDistance = 4.0f;
    float _cameraSide = 0.53f; // 0 left shoulder, 1 right
    float _verticalArmLength = 0.0f;
    engine::Vector3 _damping{0.1f, 0.25f, 0.3f};
    bool _avoidObstacles = true;
    engine::LayerMask _obstacleLayers = foundation::MaskOf({foundation::Layer::Default});
    float _cameraRadius = 0.2f;
};

} // namespace cameras
