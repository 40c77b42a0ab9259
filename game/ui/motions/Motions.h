#pragma once
// Motions that go on by themselves for as long as their object is active: something blinks, breathes, bobs or turns.

#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class MeshRenderer;
} // namespace engine

namespace ui {

// Shows and hides a thing in the scene.
class Blink : public engine::Component {
    COMPONENT(Blink, Component)

public:
    float blinkInterval = 1.0f; // seconds
    bool _isBlinking = true;
    FIELDS(blinkInterval, _isBlinking)

    // Both leave it shown.
    void StartBlinking() { SetBlinking(true); }
    void StopBlinking() { SetBlinking(false); }

private:
    void WhenStarted();
    void EachFrame();
    void SetBlinking(bool blinks);

    engine::Ref<engine::MeshRenderer> _renderer;
    float _timer = 0.0f;
};

// Stretches and shrinks the height: from the upper limit up, by as much as lies between the two.
class ScaleYAnimation : public engine::Component {
    COMPONENT(ScaleYAnimation, Component)

public:
    float _animationSpeed = 1.0f; // turns a second, with two stretches each
    float _yScaleLowerLimit = 0.9f;
    float _yScaleUpperLimit = 1.0f;
    FIELDS(_animationSpeed, _yScaleLowerLimit, _yScaleUpperLimit)

private:
    void WhenCreated();
    void WhenEnabled();
    void EachFrame();
    void WhenDisabled();

    engine::Vector3 _scale; // that it has otherwise
    float _timer = 0.0f;
};

// To and fro along an axis.
class SineMovement : public engine::Component {
    COMPONENT(SineMovement, Component)

public:
    float amplitude = 1.0f;
    float frequency = 1.0f; // radians a second
    engine::Vector3 axis{0, 1, 0};
    FIELDS(amplitude, frequency, axis)

    // Takes the present place as the middle; also done when it is enabled.
    void InitializeStartPosition() { _startPosition = GetObject().GetLocalPosition(); }

private:
    void WhenEnabled() { InitializeStartPosition(); }
    void EachFrame();

    engine::Vector3 _startPosition;
};

class SineScale : public engine::Component {
    COMPONENT(SineScale, Component)

public:
    float minScale = 0.5f;
    float maxScale = 2.0f;
    float frequency = 1.0f; // a second
    FIELDS(minScale, maxScale, frequency)

private:
    void WhenStarted();
    void EachFrame();

    double _startTime = 0.0;
};

// Grows and changes its colour, and back.
class UIScaleAnimation : public engine::Component {
    COMPONENT(UIScaleAnimation, Component)

public:
    engine::Vector3 minScale{1, 1, 1};
    engine::Vector3 maxScale{1.2f, 1.2f, 1};
    float scaleDuration = 1.0f; // seconds, one way
    engine::Color startColor = engine::Color::White();
    engine::Color endColor{1, 0, 0, 1};
    FIELDS(minScale, maxScale, scaleDuration, startColor, endColor)

private:
    void WhenStarted();
    void EachFrame();
    void Show(float share);

    engine::Ref<engine::Image> _image;
    float _timer = 0.0f;
    bool _isOnWayBack = false;
};

// Something that is being loaded.
class ImageRotation : public engine::Component {
    COMPONENT(ImageRotation, Component)

private:
    void EachFrame();
};

} // namespace ui
