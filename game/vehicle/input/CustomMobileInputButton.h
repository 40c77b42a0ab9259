#pragma once
// CustomMobileInputButton: a pedal or steering button on the screen that gives a value: full or ramping up while it is
// held, or as high as the finger stands on it.

#include "engine/maths/Curve.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

namespace vehicle {

GAME_ENUM(InputMode, int, Normal, Progressive)

class CustomMobileInputButton : public engine::Button, public foundation::IManagedUpdatable {
    COMPONENT(CustomMobileInputButton, Button)

public:
    float inputSpeed = 1.0f; // of the ramp, a second

    engine::Ref<engine::RectTransform> targetImage; // the pedal's graphic; its image is the gauge
    engine::Vector3 startScale{1.0f, 1.0f, 1.0f};   // released
    engine::Vector3 endScale{0.8f, 0.8f, 0.8f};     // pressed
    engine::Vector3 startPos;
    engine::Vector3 endPos;

    bool useCurveForInput = false; // else the value jumps to 1
    float climbSpeed = 0.0f;
    float reduceSpeed = 0.0f;
    engine::Curve inputCurve = engine::Curve::Linear(0.0f, 0.0f, 1.0f, 1.0f);
    engine::Ref<engine::Image> targetImageBg; // shown only in progressive mode

    InputMode GetInputMode() const { return _inputMode; }
    void SetInputMode(InputMode mode);
    bool HasBeenClicked() const { return _hasBeenClicked; } // a press began since the last update
    bool IsHeld() const { return _isPressed; }
    float GetInputValue() const { return _inputValue; } // 0..1
    void SetInputValue(float value) { _inputValue = value; }

    // What shrinks while it is held, from where it stands now.
    void SetFace(engine::RectTransform& face);
    // Begins the ramp anew.
    void ResetInput();
    void OnInputModeChanged();

    foundation::UpdateMode GetUpdateMode() const override { return foundation::UpdateMode::LateUpdate; }
    void ManagedUpdate(float deltaTime) override;

    FIELDS(_inputMode, inputSpeed, targetImage, startScale, endScale, startPos, endPos, useCurveForInput, climbSpeed,
           reduceSpeed, inputCurve, targetImageBg)

private:
    void WhenStarted();
    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenPointerDown(engine::PointerEvent& event) override;
    void WhenPointerUp(engine::PointerEvent& event) override;
    void WhenDragged(engine::PointerEvent& event);

    engine::Ref<engine::Image> GetGauge() const;
    float GetFingerHeight() const;
    void Redraw(bool isHeld, float fill);

    InputMode _inputMode = InputMode::Normal;
    InputMode _lastInputMode = InputMode::Normal;
    bool _hasBeenClicked = false;
    bool _isPressed = false;
    float _inputValue = 0.0f;
    float _inputTimer = 0.0f;
    float _animationTimer = 0.0f; // 1 while held
    engine::Vector2 _currentTouchPosition;

    // As last drawn; the first update always draws.
    float _shownAnimation = -1.0f;
    float _shownFill = -1.0f;
    InputMode _shownMode = InputMode::Normal;
};

} // namespace vehicle
