#pragma once
// CameraControl: the camera over the menu's map: the player drags and pinches it while he may, and screens let it fly
// to what they are about.
//
//   cameraControl->MoveCameraToPosition(city, {}, zoom);
//   cameraControl->ChangeCameraState(CameraMovementState::CantMoveAndZoom, true); // behind a question, in grey
//
// CameraGrayScale: takes the colours out of what its camera sees.

#include "engine/cameras/TouchCamera.h"
#include "engine/render/Camera.h"
#include "engine/scene/Routine.h"

#include <functional>

namespace ui {
class TouchRestriction;
}

namespace cameras {

class GarageCamera;

GAME_ENUM(CameraMovementState, int, CanMoveAndZoom, CantMoveAndZoom)

class CameraGrayScale : public engine::Component {
    COMPONENT(CameraGrayScale, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<engine::Camera>;

    float transition = 0.0f; // 1 is grey; made at run time
    float wanted = 0.0f;     // the same, once it has faded; made at run time

private:
    void EachLateFrame();
    void WhenDisabled();
};

class CameraControl : public engine::Component {
    COMPONENT(CameraControl, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<engine::TouchCameraInput, CameraGrayScale>;
    using Callback = std::function<void()>;

    engine::Ref<ui::TouchRestriction> touchRestriction; // the band of the screen in which fingers don't move the map

    engine::Event<CameraMovementState> cameraStateUpdate;
    // Hears in each frame how far away the camera is, 0..100 %; made at run time.
    std::function<void(float percent)> CamZoomLevel;

    engine::Ref<engine::Camera> GetGameCamera() const { return GetComponent<engine::Camera>(); }
    engine::TouchCamera& GetTouchCamera() const { return *GetComponent<engine::TouchCamera>(); }
    engine::Ref<GarageCamera> GetGarageCamera() const { return _garageCamera; }
    void SetGarageCamera(engine::Ref<GarageCamera> camera) { _garageCamera = camera; }

    void CameraMovementController(bool available);

    // Glides there; the last callback is called just before it arrives.
    void MoveCameraToPosition(engine::Vector3 position, Callback callback, float focusOffsetY);
    // First to the height, if there is one, then to the place. The player can't interfere.
    void MoveCameraToPosition(engine::Ref<engine::SceneObject> place, Callback callback, float focusOffsetY);
    void ChangeCameraState(CameraMovementState state, bool isGrayScale);

    float GetZoomPercent() const;

    FIELDS(touchRestriction)

private:
    void EachFrame();
    engine::Routine CallLater(Callback callback, double seconds);
    engine::Routine MoveFor(engine::Vector3 position, Callback callback, float zoom);
    engine::Routine Fade();

    engine::Ref<GarageCamera> _garageCamera;
    CameraMovementState camState = CameraMovementState::CanMoveAndZoom;
    engine::RoutineRef _move;
    engine::RoutineRef _fade;
    engine::RoutineRef onFocusedTween;
};

} // namespace cameras
