#include "game/vehicle/input/CustomMobileInputButton.h"

#include "engine/core/Log.h"
#include "engine/ui/EventSystem.h"

using namespace engine;

namespace vehicle {

COMPONENT_CODE(CustomMobileInputButton)

void CustomMobileInputButton::SetInputMode(InputMode mode) {
    if (_inputMode != mode) {
        _inputMode = mode;
        OnInputModeChanged();
    }
}

void CustomMobileInputButton::SetFace(RectTransform& face) {
    targetImage = &face;
    startPos = endPos = face.GetObject().GetLocalPosition();
}

void CustomMobileInputButton::ResetInput() {
    _inputTimer = 0.0f;
    _inputValue = useCurveForInput ? inputCurve.Evaluate(0.0f) : 1.0f;
}

Ref<Image> CustomMobileInputButton::GetGauge() const {
    return targetImage ? targetImage->GetComponent<Image>() : Ref<Image>();
}

static void FillFromBottom(Image& image, float amount) {
    image.kind = ImageKind::Filled;
    image.fillMethod = FillMethod::Vertical;
    image.SetFillAmount(amount);
}

void CustomMobileInputButton::OnInputModeChanged() {
    if (targetImageBg) {
        targetImageBg->GetObject().SetActive(_inputMode == InputMode::Progressive);
    }
    if (const Ref<Image> gauge = GetGauge()) {
        FillFromBottom(*gauge, _inputMode == InputMode::Progressive ? 0.0f : 1.0f);
    }
    if (!IsPressed()) {
        _inputValue = 0.0f;
    }
}

void CustomMobileInputButton::WhenStarted() {
    _lastInputMode = _inputMode;
    if (const Ref<Image> gauge = GetGauge()) {
        FillFromBottom(*gauge, 0.0f);
    }
    if (targetImageBg) {
        targetImageBg->GetObject().SetActive(_inputMode == InputMode::Progressive);
    }
}

void CustomMobileInputButton::WhenEnabled() {
    Button::WhenEnabled();
    foundation::ManagedUpdateHub::Register(this);
}

void CustomMobileInputButton::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    Button::WhenDisabled();
    _isPressed = false; // no update comes that would notice the release
    _inputValue = 0.0f;
}

void CustomMobileInputButton::WhenPointerDown(PointerEvent& event) {
    Button::WhenPointerDown(event);
    _hasBeenClicked = true;
    _currentTouchPosition = event.position;
}

void CustomMobileInputButton::WhenPointerUp(PointerEvent& event) {
    Button::WhenPointerUp(event);
    _currentTouchPosition = {};
}

void CustomMobileInputButton::WhenDragged(PointerEvent& event) {
    if (IsPressed()) {
        _currentTouchPosition = event.position;
    }
}

float CustomMobileInputButton::GetFingerHeight() const {
    const Ref<RectTransform> rectangle = GetComponent<RectTransform>();
    Vector2 finger;
    if (!rectangle || !rectangle->ScreenToLocal(_currentTouchPosition, finger)) {
        return 0.0f;
    }
    const Rect rect = rectangle->GetRect();
    return InverseLerp(rect.min.y, rect.max.y, finger.y);
}

void CustomMobileInputButton::ManagedUpdate(float deltaTime) {
    _isPressed = IsPressed();
    if (_inputMode != _lastInputMode) {
        _lastInputMode = _inputMode;
        OnInputModeChanged();
    }
    if (!_isPressed) {
        _inputTimer = 0.0f;
        _inputValue = 0.0f;
    } else if (_inputMode == InputMode::Progressive) {
        _inputValue = GetFingerHeight();
    } else {
        _inputTimer += inputSpeed * deltaTime;
        _inputValue = useCurveForInput ? inputCurve.Evaluate(_inputTimer) : 1.0f;
    }
    _inputValue = Clamp01(_inputValue);
    _animationTimer = _isPressed ? 1.0f : 0.0f;

    const float fill = _inputMode == InputMode::Normal ? 1.0f : _inputValue;
    if (_animationTimer != _shownAnimation || fill != _shownFill || _inputMode != _shownMode) {
        _shownAnimation = _animationTimer;
        _shownFill = fill;
        _shownMode = _inputMode;
        Redraw(_isPressed, fill);
    }
    _hasBeenClicked = false;
}

void CustomMobileInputButton::Redraw(bool isHeld, float fill) {
    if (targetImageBg) {
        targetImageBg->GetObject().SetActive(_inputMode == InputMode::Progressive);
    }
    if (const Ref<Image> gauge = GetGauge()) {
        FillFromBottom(*gauge, fill);
    } else if (_inputMode == InputMode::Progressive && isHeld) {
        Log::Warning(GetObject().GetName() + " - Progressive mode enabled but targetImage has no Image component!");
    }
    if (targetImage) {
        const float t = Clamp01(_animationTimer);
        targetImage->GetObject().SetLocalScale(startScale + (endScale - startScale) * t);
        targetImage->GetObject().SetLocalPosition(startPos + (endPos - startPos) * t);
    }
}

} // namespace vehicle
