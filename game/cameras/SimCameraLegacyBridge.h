#pragma once
// SimCameraLegacyBridge: lets the ride speak its older words (camera angles, stop cameras, follow toggles) to the
// director.

#include "game/cameras/SimCameraDirector.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/vehicle/CameraAngles.h"

#include <functional>
#include <optional>
#include <string>

namespace vehicle {
class VehicleCameraLODController;
}

namespace cameras {

using vehicle::CameraAngleEnum;

class ICameraControllerHelper {
public:
    using CameraChangedEvent = engine::Event<CameraAngleEnum>;

    // A value: clients read it, add themselves and write it back.
    virtual CameraChangedEvent GetOnCameraChanged() const = 0;
    virtual void SetOnCameraChanged(CameraChangedEvent listeners) = 0;
    virtual CameraAngleEnum GetCurrentCameraAngle() const = 0;
    virtual void SetNextCameraAngle() = 0;

protected:
    ~ICameraControllerHelper() = default;
};

// For the stops that a bus is boarded at.
class ISpecialCamTrigger {
public:
    virtual void EnableSpecialCam() = 0;
    virtual void DisableSpecialCam() = 0;
    virtual void EnableIntermediateCam() = 0;
    virtual void DisableIntermediateCam() = 0;

protected:
    ~ISpecialCamTrigger() = default;
};

class SimCameraLegacyBridge : public engine::Component,
                              public ISpecialCamTrigger,
                              public ICameraControllerHelper,
                              public foundation::IManagedUpdatable {
    COMPONENT(SimCameraLegacyBridge, Component)

public:
    static constexpr bool isOnePerObject = true;

    // Names the state of the ride, for the log. Set by whoever runs rides.
    static inline std::function<std::string()> askRideState;

    static SimViewId ToSim(CameraAngleEnum angle);
    static CameraAngleEnum ToLegacy(SimViewId view);
    // One of the four views at a stop.
    static bool IsGameplayCamera(SimViewId view);

    void Init(engine::Ref<engine::SceneObject> bus);
    void SetPlayerTransform(engine::Ref<engine::SceneObject> bus);

    engine::Ref<engine::Camera> GetCamera() const;
    engine::Ref<engine::CameraBrain> GetBrain() const;
    engine::Ref<SimCameraDirector> GetDirector() const { return _director; }

    CameraChangedEvent GetOnCameraChanged() const override { return _onCameraChanged; }
    void SetOnCameraChanged(CameraChangedEvent listeners) override { _onCameraChanged = std::move(listeners); }
    CameraAngleEnum GetCurrentCameraAngle() const override;
    void SetCurrentCameraAngle(CameraAngleEnum angle);
    void SetNextCameraAngle() override; // as the player asks for by button, key or gamepad
    // In which the player chose to drive last, also in an earlier ride: behind the bus at first.
    static CameraAngleEnum GetChosenAngle();
    engine::Event<> OnNextAsked;
    void SwitchCam(CameraAngleEnum angle);
    void ResetToCurrentCameraAngle();

    // False lets something else have the screen. The other names come from the older camera.
    void ToggleCameraFollow(bool status);
    void ToggleFirstPersonCam(bool status) { ToggleCameraFollow(status); }
    void ToggleTopCam(bool status) { ToggleCameraFollow(status); }

    void EnableSpecialCam() override;
    void DisableSpecialCam() override;
    void EnableIntermediateCam() override;
    void DisableIntermediateCam() override;
    void SetSpecialCamState(SimCycleSet set);
    void SetIntermediateCamState(bool on) { _intermediateLocked = on; }

    void ManagedUpdate(float deltaTime) override;

    FIELDS(_director, _rig, _releaseSpeed, _releaseAfterSeconds)

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void WhenDestroyed();

    void HandleViewChanged(SimViewId view);
    void ApplyDetailCulling(CameraAngleEnum angle);
    void RememberReturnView();
    void RestoreReturnView();
    void KeepBrainAlive();
    void ReleaseStaleStopCamera();

    engine::Ref<SimCameraDirector> _director;
    engine::Ref<SimCameraRig> _rig;
    engine::Ref<SimCameraTarget> _target;
    engine::Ref<vehicle::VehicleCameraLODController> _lod;
    engine::Ref<vehicle::CameraAngles> _angles; // tells others whether the player sits inside
    CameraChangedEvent _onCameraChanged;
    bool _intermediateLocked = false;
    std::optional<SimViewId> _returnView; // to go back to after a stop camera
    float _releaseSpeed = 2.0f;           // m/s: a bus that moves has left the stop
    float _releaseAfterSeconds = 0.75f;
    double _movingSince = -1.0;
    int _brainRevivals = 0;
};

} // namespace cameras
