#pragma once
// Bars that run towards a new value: of the company's experience, a bus's fuel, what an engine is better at.
//
//   bar.UpdateFillAmount(0.8f, 0.5f);                // within half a second
//   speed.UpdateNormalizedUpgradeLevel(0.65f);       // within its own animationDuration
//
// Each frame they go a share of the way that is left, as the curve says at that time; so they are quick at first, and
// there when the curve ends at 1.

#include "engine/maths/Curve.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "game/ui/widgets/UIColoredBar.h"

namespace ui {

// What the three have in common.
class AnimatedBar : public engine::Component {
    COMPONENT(AnimatedBar, Component)

public:
    engine::Curve fillAnimationCurve = engine::Curve::Linear(0, 0, 1, 1);
    float animationDuration = 1.0f; // seconds

    float GetTargetFillAmount() const { return targetFillAmount; }
    float GetCurrentFillAmount() const { return currentFillAmount; }
    bool IsRunning() const { return animationTimer > 0.0f; }

    FIELDS(fillAnimationCurve, animationDuration, targetFillAmount, currentFillAmount)

protected:
    void Start(float amount, float seconds);
    // Brings what it drives to the present amount.
    virtual void Show(float amount) = 0;
    virtual void EachFrame();

private:
    float targetFillAmount = 0.0f; // 0..1
    float currentFillAmount = 0.0f;
    float animationTimer = 0.0f; // seconds left
};

class AnimatedFillBar : public AnimatedBar {
    COMPONENT(AnimatedFillBar, AnimatedBar)

public:
    using RequiredComponents = engine::ComponentList<engine::Image>;

    void UpdateFillAmount(float amount, float timer);
    // Whether it has arrived, to a hundredth.
    bool IsFilled() const { return isFilled; }

protected:
    void Show(float amount) override;
    void EachFrame() override;

private:
    bool isFilled = false;
};

class AnimatedSlider : public AnimatedBar {
    COMPONENT(AnimatedSlider, AnimatedBar)

public:
    using RequiredComponents = engine::ComponentList<engine::Slider>;

    void UpdateNormalizedUpgradeLevel(float amount) { Start(amount, animationDuration); }

protected:
    void Show(float amount) override;
};

class AnimatedUIColoredFillBar : public AnimatedBar {
    COMPONENT(AnimatedUIColoredFillBar, AnimatedBar)

public:
    using RequiredComponents = engine::ComponentList<UIColoredBar>;

    void UpdateNormalizedUpgradeLevel(float amount) { Start(amount, animationDuration); }

protected:
    void Show(float amount) override;
};

} // namespace ui
