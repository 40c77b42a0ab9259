#pragma once
// CameraInput: what the player's fingers, mouse and wheel ask of a camera that he may turn freely: how far to turn, and
// how much nearer to go. Fingers that came down on the interface don't count.
//
//   const Vector2 way = camera.GetComponent<CameraInput>()->ViewDelta;
//
// Whoever else knows better, as a part of a screen that shows a bus, takes it over:
//
//   input->BeginExternalInput();
//   input->SetExternalInput(drag, 0.0f); // each value counts once
//   input->EndExternalInput();

#include "engine/input/Input.h"
#include "engine/physics/Layers.h"
#include "engine/scene/Component.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

#include <array>
#include <functional>

namespace cameras {

class CameraInput : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(CameraInput, Component)

public:
    static constexpr bool isOnePerObject = true;
    static constexpr float wheelPixels = 40.0f; // one notch spreads two fingers by as much

    float HorizontalChangeSpeed = 10.0f; // a second: how quickly `Horizontal` follows
    bool UseBindingsFromInputManager = false;
    std::string ChangeViewButton = "ChangeView"; // with the bindings, else the key
    engine::Key ChangeViewKey = engine::Key::C;
    // Interface on these layers lets the player turn the camera through it.
    engine::LayerMask _cameraInputAllowedUILayers = 0;

    // --- What cameras read ---

    // Made at run time.
    float Horizontal = 0.0f;
    float TargetHorizontal = 0.0f;
    engine::Vector2 ViewDelta; // pixels in this frame
    bool ManualCameraRotation = false;
    float ZoomDelta = 0.0f; // pixels in this frame by which two fingers went apart
    engine::Event<> OnChangeViewAction;
    std::function<void()> onStartRotating;
    std::function<void()> onStopRotating;

    void ChangeView() { OnChangeViewAction.Raise(); }

    void BeginExternalInput();
    void SetExternalInput(engine::Vector2 viewDelta, float zoomDelta);
    void EndExternalInput();

    bool IsPointerOverUIObject(engine::Vector2 position) const;
    // A finger stays where it began: on the interface or beside it.
    bool IsTouchOverUI(const engine::Touch& touch) const;

    void ManagedUpdate(float deltaTime) override;

    FIELDS(HorizontalChangeSpeed, UseBindingsFromInputManager, ChangeViewButton, ChangeViewKey,
           _cameraInputAllowedUILayers)

private:
    void WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }
    void WhenDisabled();
    void CacheTouchesOverUI();
    void ChooseRotateTouch();
    void ReadRotation();
    void ReadZoom();
    void ReadChangeView();
    void SetRotating(bool isRotating);

    int TouchCount = 0;     // in the last frame
    int RotateTouchId = -1; // none
    bool _isZooming = false;
    std::array<bool, 16> _touchBeganOverUI{}; // by finger

    bool _externalInputActive = false;
    engine::Vector2 _externalViewDelta;
    float _externalZoomDelta = 0.0f;
};

} // namespace cameras
