#include "game/cameras/menu/PreviewCameraInputOverride.h"

#include "engine/core/Log.h"
#include "engine/device/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"

#include <algorithm>

using namespace engine;

namespace cameras {

COMPONENT_CODE(PreviewCameraInputOverride)

// Fingers only find what is drawn.
void PreviewCameraInputOverride::WhenCreated() {
    Ref<Image> area = GetComponent<Image>();
    if (!area) {
        area = &GetObject().AddComponent<Image>();
        area->SetColor(Color::White().WithAlpha(0.0f));
    }
    area->takesPointers = true;
}

template <class T>
static Ref<T> FindOnCamera() {
    const Ref<Camera> main = Camera::GetMain();
    const Ref<T> own = main ? main->GetComponent<T>() : Ref<T>();
    return own ? own : Scenes::FindFirst<T>();
}

bool PreviewCameraInputOverride::FindReferencesIfNeeded() {
    _cameraInput = _cameraInput ? _cameraInput : FindOnCamera<CameraInput>();
    _orbitCamera = _orbitCamera ? _orbitCamera : FindOnCamera<OrbitCamera>();
    return !!_cameraInput;
}

void PreviewCameraInputOverride::StopOverride() {
    _isDragging = _isPinching = false;
    _scrollReleaseCountdown = 0;
    if (_cameraInput) {
        _cameraInput->EndExternalInput();
    }
}

// --- One finger ---

void PreviewCameraInputOverride::WhenDragStarted(PointerEvent&) {
    if (_isPinching) {
        return;
    }
    if (!FindReferencesIfNeeded()) {
        Log::Error("[PreviewCameraInputOverride] CameraInput not found.");
        return;
    }
    _isDragging = true;
    _scrollReleaseCountdown = 0;
    _cameraInput->BeginExternalInput();
}

void PreviewCameraInputOverride::WhenDragged(PointerEvent& event) {
    if (_isDragging && !_isPinching && _cameraInput) {
        _cameraInput->SetExternalInput(event.delta * _dragSensitivity, 0.0f);
    }
}

void PreviewCameraInputOverride::WhenDragEnded(PointerEvent&) {
    if (!_isPinching) {
        StopOverride();
    }
}

// --- The wheel ---

void PreviewCameraInputOverride::WhenScrolled(PointerEvent& event) {
    if (_isDragging || _isPinching || !FindReferencesIfNeeded()) {
        return;
    }
    _cameraInput->BeginExternalInput();
    _cameraInput->SetExternalInput({}, _scrollSensitivity * event.scroll.y * CameraInput::wheelPixels);
    _scrollReleaseCountdown = ScrollReleaseFrames;
}

// --- Two fingers ---

bool PreviewCameraInputOverride::TryGetPinch(float& spread) const {
    const auto touches = Input::GetTouches();
    const auto area = GetComponent<RectTransform>();
    const bool areBothInside = touches.size() == 2 && std::ranges::all_of(touches, [&](const Touch& touch) {
                                   return area->ContainsScreenPoint(touch.position);
                               });
    spread = areBothInside ? Distance(touches[0].position, touches[1].position) : 0.0f;
    return areBothInside;
}

void PreviewCameraInputOverride::Pinch(float spread) {
    const float before = std::exchange(_lastPinchDistance, spread);
    if (!_isPinching) {
        if (FindReferencesIfNeeded()) {
            _isPinching = true;
            _isDragging = false;
            _cameraInput->BeginExternalInput();
        }
        return;
    }
    const Vector2 screen = Window::GetSize();
    const float side = std::max(std::min(screen.x, screen.y), 1.0f);
    const float range =
        _orbitCamera ? std::max(_orbitCamera->maxDistance - _orbitCamera->minDistance, 0.01f) : _fallbackZoomRange;
    // The camera multiplies with this again, so that a pinch feels the same on all of them.
    const float sensitivity =
        _orbitCamera && _orbitCamera->zoomSensitivity > 0.0f ? _orbitCamera->zoomSensitivity : 1.0f;
    _cameraInput->SetExternalInput({}, (spread - before) / side * range * _pinchZoomCoverage / sensitivity);
}

void PreviewCameraInputOverride::EachFrame() {
    if (_scrollReleaseCountdown > 0 && !_isDragging && !_isPinching && --_scrollReleaseCountdown == 0) {
        StopOverride();
    }
    if (float spread = 0.0f; TryGetPinch(spread)) {
        Pinch(spread);
    } else if (_isPinching) {
        StopOverride();
    }
}

} // namespace cameras
