#include "game/ui/motions/EyeCatchers.h"

#include "engine/core/Time.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(RadialPulseAnimation)
COMPONENT_CODE(WiggleAnimation)

// --- RadialPulseAnimation ---

void RadialPulseAnimation::WhenCreated() {
    if (!pulseImage) {
        pulseImage = GetComponent<Image>();
    }
    _baseColor = pulseImage->GetColor();
    if (glowImage) {
        _glowBaseColor = glowImage->GetColor();
    }
}

void RadialPulseAnimation::WhenEnabled() {
    SetState(scaleFrom, 0.0f, 0.0f);
    _pulseCoroutine = StartRoutine(Pulse());
}

void RadialPulseAnimation::WhenDisabled() {
    StopRoutine(_pulseCoroutine);
    SetState(scaleFrom, 0.0f, 0.0f);
}

Routine RadialPulseAnimation::Pulse() {
    while (true) {
        float elapsed = 0.0f;
        do {
            elapsed += Time::GetDelta();
            ShowPulse(Clamp01(elapsed / pulseDuration));
            co_await NextFrame();
        } while (elapsed < pulseDuration);
        if (pauseBetweenPulses > 0.0f) {
            SetState(scaleFrom, 0.0f, 0.0f);
            co_await Seconds(pauseBetweenPulses);
        }
    }
}

void RadialPulseAnimation::ShowPulse(float share) {
    const float growth = useEasing ? 1.0f - (1.0f - share) * (1.0f - share) : share;
    const float fading = useEasing ? share * share : share;
    SetState(Lerp(scaleFrom, scaleTo, growth), Lerp(alphaFrom, alphaTo, fading),
             Lerp(glowAlphaFrom, glowAlphaTo, fading));
}

void RadialPulseAnimation::SetState(float scale, float pulseAlpha, float glowAlpha) {
    pulseImage->GetObject().SetLocalScale({scale, scale, 1.0f});
    pulseImage->SetColor(_baseColor.WithAlpha(pulseAlpha));
    if (glowImage) {
        glowImage->SetColor(_glowBaseColor.WithAlpha(glowAlpha));
    }
}

// --- WiggleAnimation ---

namespace {

// The shaking of a wiggle: between these shares of its time it is turned by this much.
struct Swing {
    float from;
    float to;
    float strength;
};

constexpr Swing swings[] = {{0.07f, 0.15f, 1.0f}, {0.2f, 0.25f, 0.5f}, {0.3f, 0.35f, 0.25f}};

float GetSwing(float share) {
    for (const Swing& swing : swings) {
        if (share > swing.from && share < swing.to) {
            return swing.strength;
        }
    }
    return 0.0f;
}

} // namespace

void WiggleAnimation::WhenCreated() { startRotation = GetObject().GetRotation(); }

void WiggleAnimation::WhenEnabled() { StartRoutine(Animate()); }

void WiggleAnimation::WhenDisabled() { StopAllRoutines(); }

Routine WiggleAnimation::Animate() {
    while (isAnimating) {
        co_await Wiggle();
        co_await Seconds(delayDuration);
    }
}

Routine WiggleAnimation::Wiggle() {
    constexpr float frameRate = 30.0f; // at which rotationAmount is in degrees
    float timer = 0.0f;
    while (timer <= animationDuration) {
        timer += Time::GetDelta();
        const float angle = rotationAmount * rotationSpeed * Time::GetDelta() * frameRate;
        const float swing = GetSwing(Clamp01(timer / animationDuration));
        GetObject().SetRotation(startRotation * Quaternion::AngleAxis(-swing * angle, Vector3::Forward()));
        co_await NextFrame();
    }
}

} // namespace ui
