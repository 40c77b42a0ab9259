#pragma once
// PreviewCameraInputOverride: a part of the screen on which the player drags, pinches and turns the wheel to see a
// vehicle from all sides. It finds the camera by itself.

#include "engine/ui/EventSystem.h"
#include "game/cameras/menu/OrbitCamera.h"

namespace cameras {

class PreviewCameraInputOverride : public engine::Component {
    COMPONENT(PreviewCameraInputOverride, Component)

public:
    static constexpr bool isOnePerObject = true;

    float _dragSensitivity = 1.5f; // beside the camera's own
    float _scrollSensitivity = 1.0f;
    // How many times the whole range of distances one pinch covers that spreads the fingers by the screen's shorter
    // side.
    float _pinchZoomCoverage = 4.0f;
    float _fallbackZoomRange = 10.0f; // metres, without an OrbitCamera

    void StopOverride();

    FIELDS(_dragSensitivity, _scrollSensitivity, _pinchZoomCoverage, _fallbackZoomRange)

private:
    static constexpr int ScrollReleaseFrames = 6;

    void WhenCreated();
    void WhenDisabled() { StopOverride(); }
    void EachFrame();
    void WhenDragStarted(engine::PointerEvent& event);
    void WhenDragged(engine::PointerEvent& event);
    void WhenDragEnded(engine::PointerEvent& event);
    void WhenScrolled(engine::PointerEvent& event);

    bool FindReferencesIfNeeded();
    bool TryGetPinch(float& spread) const;
    void Pinch(float spread);

    engine::Ref<CameraInput> _cameraInput;
    engine::Ref<OrbitCamera> _orbitCamera;
    bool _isDragging = false;
    bool _isPinching = false;
    float _lastPinchDistance = 0.0f; // pixels
    int _scrollReleaseCountdown = 0; // frames
};

} // namespace cameras
