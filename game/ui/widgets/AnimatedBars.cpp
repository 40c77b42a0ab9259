/*
 * Moves bars towards a target: Start sets it and the seconds left, EachFrame counts these down and
 * shifts the amount, and the Show of each kind hands it to an image, a slider or a coloured bar.
 */
#include "game/ui/widgets/AnimatedBars.h"

#include "engine/core/Time.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(AnimatedBar)
COMPONENT_CODE(AnimatedFillBar)
COMPONENT_CODE(AnimatedSlider)
COMPONENT_CODE(AnimatedUIColoredFillBar)

void AnimatedBar::Start(float amount, float seconds) {
    targetFillAmount = amount;
    animationTimer = seconds;
}

void AnimatedBar::EachFrame() {
    if (animationTimer <= 0.0f) {
        return;
    }
    animationTimer -= Time::GetDelta();
    // This begins near 0 only if Start was given animationDuration as its seconds, so
    // UpdateFillAmount sets both.
    const float progress = 1.0f - animationTimer / animationDuration;
    const float share = Clamp01(fillAnimationCurve.Evaluate(progress));
    // The blend starts at the present amount: on the way from 0 to 1, two shares of 0.5 give 0.5,
    // then 0.75.
    currentFillAmount = share < 1.0f ? Lerp(currentFillAmount, targetFillAmount, share) : targetFillAmount;
    Show(currentFillAmount);
}

void AnimatedFillBar::UpdateFillAmount(float amount, float timer) {
    isFilled = false;
    animationDuration = timer;
    Start(amount, timer);
}

void AnimatedFillBar::EachFrame() {
    if (IsRunning()) {
        AnimatedBar::EachFrame();
        isFilled = std::abs(GetCurrentFillAmount() - GetTargetFillAmount()) <= 0.01f;
    }
}

void AnimatedFillBar::Show(float amount) { GetComponent<Image>()->SetFillAmount(amount); }

void AnimatedSlider::Show(float amount) { GetComponent<Slider>()->SetValue(amount); }

void AnimatedUIColoredFillBar::Show(float amount) { GetComponent<UIColoredBar>()->SetFillAmount(amount); }

} // namespace ui
