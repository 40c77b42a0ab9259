/*
 * Changes visibility, scale, position, colour and rotation frame by frame from the engine's clock.
 * ScaleYAnimation and SineMovement read their resting value when they are enabled, so a scale or
 * place set from outside after that is overwritten on the next frame. SineMovement takes its phase
 * from the common clock, so objects with the same frequency move in step; SineScale counts from
 * its own start, and the others add up frame times.
 */
#include "game/ui/motions/Motions.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(Blink)
COMPONENT_CODE(ScaleYAnimation)
COMPONENT_CODE(SineMovement)
COMPONENT_CODE(SineScale)
COMPONENT_CODE(UIScaleAnimation)
COMPONENT_CODE(ImageRotation)

// --- Blink ---

void Blink::WhenStarted() { _renderer = GetComponent<MeshRenderer>(); }

void Blink::EachFrame() {
    if (!_isBlinking) {
        return;
    }
    _timer += Time::GetDelta();
    if (_timer >= blinkInterval) {
        _timer = 0.0f;
        _renderer->SetEnabled(!_renderer->IsEnabled());
    }
}

void Blink::SetBlinking(bool blinks) {
    _isBlinking = blinks;
    // Looked up here rather than taken from _renderer, which is empty until WhenStarted has run.
    // Without showing it again, a stop in the hidden half would leave the thing hidden.
    if (const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>()) {
        renderer->SetEnabled(true);
    }
}

// --- ScaleYAnimation ---

void ScaleYAnimation::WhenCreated() {
    if (_yScaleLowerLimit >= _yScaleUpperLimit) {
        Log::Error("_yScaleUpperLimit must be greater than _yScaleLowerLimit");
        _yScaleLowerLimit = 0.9f;
        _yScaleUpperLimit = 1.0f;
    }
}

void ScaleYAnimation::WhenEnabled() {
    _scale = GetObject().GetLocalScale();
    _timer = 0.0f;
}

void ScaleYAnimation::EachFrame() {
    _timer += Time::GetDelta() * _animationSpeed;
    // The absolute sine peaks twice a turn; with limits of 0.9 and 1.0 the height runs from 1.0 to
    // 1.1 and back.
    const float stretch = (_yScaleUpperLimit - _yScaleLowerLimit) * std::abs(std::sin(2.0f * pi * _timer));
    GetObject().SetLocalScale({_scale.x, _yScaleUpperLimit + stretch, _scale.z});
}

void ScaleYAnimation::WhenDisabled() { GetObject().SetLocalScale(_scale); }

// --- Sines ---

void SineMovement::EachFrame() {
    const auto phase = static_cast<float>(std::sin(Time::GetNow() * frequency));
    GetObject().SetLocalPosition(_startPosition + axis * (amplitude * phase));
}

void SineScale::WhenStarted() { _startTime = Time::GetNow(); }

void SineScale::EachFrame() {
    const auto phase = static_cast<float>(std::sin(2.0 * pi * frequency * (Time::GetNow() - _startTime)));
    // The phase starts at 0, so the scale begins halfway: 1.25 between 0.5 and 2.0.
    const float scale = LerpUnclamped(minScale, maxScale, (phase + 1.0f) / 2.0f);
    GetObject().SetLocalScale({scale, scale, scale});
}

// --- UIScaleAnimation ---

void UIScaleAnimation::WhenStarted() {
    _image = GetComponent<Image>();
    if (!_image) {
        Log::Error("UIScaleAnimation needs an image (" + Describe() + ")");
    }
    Show(0.0f);
}

void UIScaleAnimation::EachFrame() {
    _timer += Time::GetDelta();
    const float share = Clamp01(_timer / scaleDuration);
    Show(_isOnWayBack ? 1.0f - share : share);
    // The share is clamped, so the end is shown exactly before it turns; time beyond it is
    // dropped.
    if (share >= 1.0f) {
        _timer = 0.0f;
        _isOnWayBack = !_isOnWayBack;
    }
}

void UIScaleAnimation::Show(float share) {
    GetObject().SetLocalScale(Lerp(minScale, maxScale, share));
    if (_image) {
        _image->SetColor(Lerp(startColor, endColor, share));
    }
}

// --- ImageRotation ---

void ImageRotation::EachFrame() {
    constexpr float speed = 250.0f; // degrees a second
    const Quaternion turn = Quaternion::AngleAxis(speed * Time::GetDelta(), Vector3::Forward());
    // Normalized, since rounding errors would otherwise build up over many small turns.
    GetObject().SetLocalRotation((GetObject().GetLocalRotation() * turn).Normalized());
}

} // namespace ui
