#include "game/cameras/menu/CameraControl.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"
#include "game/cameras/menu/GarageCamera.h"
#include "game/ui/guards/TouchRestriction.h"

using namespace engine;

namespace cameras {

COMPONENT_CODE(CameraGrayScale)
COMPONENT_CODE(CameraControl)

// --- Grey ---

static constexpr const char* grayScale = "_GrayScale"; // see tonemap.glsl

void CameraGrayScale::EachLateFrame() { ShaderGlobals::Get().SetFloat(grayScale, transition); }

// Another screen ends a fade, as the store does behind a question.
void CameraGrayScale::WhenDisabled() {
    transition = wanted;
    ShaderGlobals::Get().SetFloat(grayScale, 0.0f);
}

Routine CameraControl::Fade() {
    constexpr float seconds = 0.25f;
    CameraGrayScale& gray = *GetComponent<CameraGrayScale>();
    const float from = gray.transition;
    for (float passed = 0.0f; passed < seconds;) {
        co_await NextFrame();
        passed += Time::GetUnscaledDelta();
        gray.transition = Lerp(from, gray.wanted, passed / seconds);
    }
    cameraStateUpdate.Raise(camState);
}

void CameraControl::ChangeCameraState(CameraMovementState state, bool isGrayScale) {
    camState = state;
    CameraMovementController(state == CameraMovementState::CanMoveAndZoom);
    StopRoutine(_fade);
    if (isGrayScale) {
        GetComponent<CameraGrayScale>()->wanted = state == CameraMovementState::CantMoveAndZoom ? 1.0f : 0.0f;
        _fade = StartRoutine(Fade());
    } else {
        cameraStateUpdate.Raise(camState);
    }
}

// --- Moves ---

void CameraControl::CameraMovementController(bool available) {
    constexpr float followFactor = 15.0f;
    GetTouchCamera().followFactor = available ? followFactor : 0.0f;
    GetComponent<TouchCameraInput>()->SetEnabled(available);
}

void CameraControl::MoveCameraToPosition(Vector3 position, Callback callback, float focusOffsetY) {
    StopRoutine(onFocusedTween);
    TouchCamera& camera = GetTouchCamera();
    if (callback) {
        onFocusedTween = StartRoutine(CallLater(std::move(callback), 0.95 * camera.focusSeconds));
    }
    camera.Focus(position, GetObject().GetRotation(), focusOffsetY);
}

Routine CameraControl::CallLater(Callback callback, double seconds) {
    co_await RealSeconds(seconds);
    callback();
}

void CameraControl::MoveCameraToPosition(Ref<SceneObject> place, Callback callback, float focusOffsetY) {
    StopRoutine(_move);
    camState = CameraMovementState::CantMoveAndZoom;
    _move = StartRoutine(MoveFor(place->GetPosition(), std::move(callback), focusOffsetY));
}

Routine CameraControl::MoveFor(Vector3 position, Callback callback, float zoom) {
    constexpr float zoomSeconds = 0.5f;
    CameraMovementController(false);
    TouchCamera& camera = GetTouchCamera();
    if (zoom > 0.0f) {
        co_await camera.ZoomTo(zoom, zoomSeconds);
    }
    camera.Focus(position, GetObject().GetRotation(), camera.GetZoom());
    while (camera.IsFocusing()) {
        co_await NextFrame();
    }
    CameraMovementController(true);
    camState = CameraMovementState::CanMoveAndZoom;
    if (callback) {
        callback();
    }
}

// --- Each frame ---

float CameraControl::GetZoomPercent() const {
    const TouchCamera& camera = GetTouchCamera();
    const float range = camera.zoomMax - camera.zoomMin;
    return range > 0.0f ? 100.0f * Clamp01((camera.GetZoom() - camera.zoomMin) / range) : 0.0f;
}

void CameraControl::EachFrame() {
    if (camState == CameraMovementState::CanMoveAndZoom && touchRestriction && touchRestriction->IsEnabled()) {
        CameraMovementController(!touchRestriction->IsTouchRestricted());
    }
    if (CamZoomLevel) {
        CamZoomLevel(GetZoomPercent());
    }
}

} // namespace cameras
