#pragma once
// CameraController: the ride camera of older versions. It moves one camera from anchor to anchor of the bus and
// switches on what each angle needs. Rides use SimCameraLegacyBridge, which speaks the same words.
//
//   CameraController& cameras = rig.AddComponent<CameraController>(); // a camera hangs below it
//   cameras.Init(&bus);
//   cameras.SetNextCameraAngle();

#include "engine/physics/Body.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/menu/OrbitCamera.h"
#include "game/older/cameras/CabCameras.h"

namespace older {

// Shakes the camera that it sits on, and leaves it where it was.
class CameraShake : public engine::Component {
    COMPONENT(CameraShake, Component)

public:
    float _strength = 0.05f;  // metres for each m/s of a hit
    float _maxOffset = 0.08f; // metres
    float _forwardStrength = 0.12f;
    float _rotationStrength = 2.5f; // degrees for each m/s
    float _maxRotation = 5.0f;
    float _decaySpeed = 5.0f;
    float _frequency = 18.0f; // a second
    FIELDS(_strength, _maxOffset, _forwardStrength, _rotationStrength, _maxRotation, _decaySpeed, _frequency)

    void TriggerShake(float duration, float magnitude);
    // How far off it is now, seen from the camera; whoever places that adds them.
    engine::Vector3 GetOffset() const { return _offset; }
    engine::Quaternion GetTurn() const { return _turn; }

private:
    engine::Routine Shake(float duration, float magnitude);

    engine::Vector3 _offset;
    engine::Quaternion _turn;
    engine::RoutineRef _shake;
};

class CameraController : public engine::Component,
                         public cameras::ISpecialCamTrigger,
                         public cameras::ICameraControllerHelper {
    COMPONENT(CameraController, Component)

public:
    float _fov = 60.0f; // degrees, from seats
    FIELDS(_fov)

    void Init(engine::Ref<engine::SceneObject> bus);
    void SetCurrentCameraAngle(cameras::CameraAngleEnum angle);
    engine::Ref<engine::Camera> GetCamera() const { return _camera; }
    int GetNoOfAvailableCameraAngles() const { return static_cast<int>(_cameraAngleEnums.size()); }
    // The anchor on the bus; some angles do with the bus itself.
    engine::Ref<engine::SceneObject> TryGetCameraTarget(cameras::CameraAngleEnum angle) const;
    // Glides to a place beside the bus and stays there until another angle is chosen.
    void RestStopCameraSweep(engine::Ref<engine::SceneObject> place);

    void EnableSpecialCam() override;
    void DisableSpecialCam() override;
    void EnableIntermediateCam() override;
    void DisableIntermediateCam() override;
    CameraChangedEvent GetOnCameraChanged() const override { return _onCameraChanged; }
    void SetOnCameraChanged(CameraChangedEvent listeners) override { _onCameraChanged = std::move(listeners); }
    cameras::CameraAngleEnum GetCurrentCameraAngle() const override { return _currentCameraAngle; }
    void SetNextCameraAngle() override;

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void EachLateFrame();
    void LetGo();
    void SwitchTo(cameras::CameraAngleEnum angle);
    void Prepare(cameras::CameraAngleEnum angle);
    void SitDown(cameras::CameraAngleEnum angle);
    void Follow();
    void OnCollision(const engine::Contact& contact);
    engine::Routine GlideTo(engine::Ref<engine::SceneObject> place, float duration);
    engine::Routine Change(cameras::CameraAngleEnum angle);
    const std::vector<cameras::CameraAngleEnum>& GetCycle() const {
        return _canTriggerSpecialCam ? _specialCamAngles : _cameraAngleEnums;
    }

    // All made at run time.
    engine::Ref<engine::Camera> _camera;
    engine::Ref<cameras::OrbitCamera> _orbitCamera;
    engine::Ref<FirstPersonCamera> _firstPersonCamera;
    engine::Ref<TopViewAngle> _topViewAngle;
    engine::Ref<CameraShake> _cameraShake;
    engine::Ref<engine::SceneObject> _playerTransform;
    engine::Ref<engine::VehicleController> _vehicleController;
    engine::Ref<vehicle::CameraAngles> _cameraAngles;
    engine::Ref<vehicle::VehicleCameraLODController> _vehicleCameraLODController;
    std::vector<cameras::CameraAngleEnum> _cameraAngleEnums; // the usual cycle
    std::vector<cameras::CameraAngleEnum> _specialCamAngles; // that at stops
    cameras::CameraAngleEnum _currentCameraAngle = cameras::CameraAngleEnum::Cabin;
    int _index = 0;
    bool _canTriggerSpecialCam = false;
    bool _isIntermediateCam = false;
    bool _isFollowing = false;
    CameraChangedEvent _onCameraChanged;
    engine::RoutineRef _glide;
    engine::Vector3 _followVelocity;
};

} // namespace older
