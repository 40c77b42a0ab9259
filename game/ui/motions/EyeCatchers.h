#pragma once
// What draws the eye to where the player should tap. Both run while they are enabled.

#include "engine/ui/Image.h"

namespace ui {

// Rings that grow and fade, one after the other.
class RadialPulseAnimation : public engine::Component {
    COMPONENT(RadialPulseAnimation, Component)

public:
    engine::Ref<engine::Image> pulseImage; // that of its own object, unless it has another one
    engine::Ref<engine::Image> glowImage;  // may be none

    // From the start of a pulse to its end.
    float glowAlphaFrom = 0.6f;
    float glowAlphaTo = 0.0f;
    float scaleFrom = 0.6f;
    float scaleTo = 2.5f;
    float alphaFrom = 0.55f;
    float alphaTo = 0.0f;

    float pulseDuration = 1.6f;       // seconds
    float pauseBetweenPulses = 0.25f; // seconds
    bool useEasing = true;

    FIELDS(pulseImage, glowImage, glowAlphaFrom, glowAlphaTo, scaleFrom, scaleTo, alphaFrom, alphaTo, pulseDuration,
           pauseBetweenPulses, useEasing)

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    engine::Routine Pulse();
    void ShowPulse(float share);
    void SetState(float scale, float pulseAlpha, float glowAlpha);

    engine::Color _baseColor;
    engine::Color _glowBaseColor;
    engine::RoutineRef _pulseCoroutine;
};

// Shakes shortly, rests, and shakes again.
class WiggleAnimation : public engine::Component {
    COMPONENT(WiggleAnimation, Component)

public:
    float delayDuration = 1.0f;     // seconds between two wiggles
    float animationDuration = 2.0f; // seconds, of which it shakes in the first 0.35 parts
    float rotationAmount = 15.0f;   // degrees
    float rotationSpeed = 1.0f;
    bool isAnimating = true;

    FIELDS(delayDuration, animationDuration, rotationAmount, rotationSpeed, isAnimating)

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    engine::Routine Animate();
    engine::Routine Wiggle();

    engine::Quaternion startRotation;
};

} // namespace ui
