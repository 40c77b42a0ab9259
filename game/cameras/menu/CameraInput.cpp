#include "game/cameras/menu/CameraInput.h"

#include "engine/maths/Maths.h"
#include "engine/ui/EventSystem.h"

#include <algorithm>

using namespace engine;

namespace cameras {

COMPONENT_CODE(CameraInput)

// --- From others ---

void CameraInput::BeginExternalInput() {
    if (!_externalInputActive) {
        _externalInputActive = true;
        SetRotating(true);
    }
}

void CameraInput::SetExternalInput(Vector2 viewDelta, float zoomDelta) {
    if (_externalInputActive) {
        _externalViewDelta = viewDelta;
        _externalZoomDelta = zoomDelta;
    }
}

void CameraInput::EndExternalInput() {
    if (!_externalInputActive) {
        return;
    }
    _externalInputActive = false;
    _externalViewDelta = ViewDelta = {};
    _externalZoomDelta = ZoomDelta = 0.0f;
    RotateTouchId = -1;
    SetRotating(false);
}

void CameraInput::SetRotating(bool isRotating) {
    if (std::exchange(ManualCameraRotation, isRotating) == isRotating) {
        return;
    }
    if (const auto& listener = isRotating ? onStartRotating : onStopRotating) {
        listener();
    }
}

// --- What lies under a finger ---

bool CameraInput::IsPointerOverUIObject(Vector2 position) const {
    return std::ranges::any_of(EventSystem::RaycastAll(position), [this](const PointerHit& hit) {
        return (engine::MaskOf({hit.object->GetLayer()}) & _cameraInputAllowedUILayers) == 0;
    });
}

static bool IsRemembered(int finger) { return finger >= 0 && finger < 16; }

bool CameraInput::IsTouchOverUI(const Touch& touch) const {
    return IsRemembered(touch.id) ? _touchBeganOverUI[static_cast<std::size_t>(touch.id)]
                                  : IsPointerOverUIObject(touch.position);
}

void CameraInput::CacheTouchesOverUI() {
    for (const Touch& touch : Input::GetTouches()) {
        if (touch.phase == TouchPhase::Began && IsRemembered(touch.id)) {
            _touchBeganOverUI[static_cast<std::size_t>(touch.id)] = IsPointerOverUIObject(touch.position);
        }
    }
}

// --- Each frame ---

void CameraInput::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    EndExternalInput();
    RotateTouchId = -1;
    TouchCount = 0;
    ViewDelta = {};
    ZoomDelta = 0.0f;
    SetRotating(false);
}

void CameraInput::ManagedUpdate(float deltaTime) {
    Horizontal = MoveTowards(Horizontal, TargetHorizontal, HorizontalChangeSpeed * deltaTime);
    if (_externalInputActive) {
        ViewDelta = std::exchange(_externalViewDelta, {});
        ZoomDelta = std::exchange(_externalZoomDelta, 0.0f);
        return;
    }
    CacheTouchesOverUI();
    ChooseRotateTouch();
    ReadRotation();
    ReadZoom();
    ReadChangeView();
}

void CameraInput::ChooseRotateTouch() {
    const auto touches = Input::GetTouches();
    const int count = static_cast<int>(touches.size());
    const bool hasMore = count > TouchCount;
    if (std::exchange(TouchCount, count) == count || hasMore == ManualCameraRotation) {
        return;
    }
    // A new finger begins to turn the camera; when one is lifted, another that is still there goes on.
    const auto next = std::ranges::find_if(touches, [&](const Touch& touch) {
        return hasMore ? touch.phase == TouchPhase::Began : !IsTouchOverUI(touch);
    });
    RotateTouchId = next != touches.end() ? next->id : -1;
    SetRotating(next != touches.end() && !IsTouchOverUI(*next) && !_isZooming);
}

void CameraInput::ReadRotation() {
    ViewDelta = {}; // else a camera would turn on for ever once the finger is gone
    const auto touches = Input::GetTouches();
    const auto finger = std::ranges::find(touches, RotateTouchId, &Touch::id);
    if (finger == touches.end()) {
        RotateTouchId = -1;
    } else if (!_isZooming && ManualCameraRotation) {
        ViewDelta = finger->delta;
    }
}

void CameraInput::ReadZoom() {
    const auto touches = Input::GetTouches();
    _isZooming = touches.size() == 2 && !IsTouchOverUI(touches[0]) && !IsTouchOverUI(touches[1]);
    if (_isZooming) {
        const float before = Distance(touches[0].position - touches[0].delta, touches[1].position - touches[1].delta);
        ZoomDelta = Distance(touches[0].position, touches[1].position) - before;
        return;
    }
    const float wheel = Input::GetMouseWheel();
    ZoomDelta = wheel != 0.0f && !IsPointerOverUIObject(Input::GetMousePosition()) ? wheel * wheelPixels : 0.0f;
}

void CameraInput::ReadChangeView() {
    const bool isAsked = UseBindingsFromInputManager ? Input::WasPressed(ChangeViewButton)
                                                     : Input::WasKeyPressed(ChangeViewKey) && !Input::isTyping;
    if (isAsked && Input::GetTouches().empty()) {
        ChangeView();
    }
}

} // namespace cameras
