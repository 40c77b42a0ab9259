#pragma once
// Motions of buttons and images that are made of tweens.

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

#include <functional>

namespace ui {

// The button shrinks for a moment when it is tapped.
class ButtonInUotAnimation : public engine::Component {
    COMPONENT(ButtonInUotAnimation, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Button>;

private:
    void WhenStarted();
    void Press();
};

// The button grows and glows twice when it is told to, as a branch office on the map that has news.
class ButtonScaleAnimation : public engine::Component {
    COMPONENT(ButtonScaleAnimation, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Image>;

    void StartPulseAnimation(std::function<void()> callBack = {});

    float scaleDuration = 0.5f; // seconds, one way
    float minScale = 0.9f;
    float maxScale = 1.1f;
    engine::Color glowColor{1, 0, 0, 1};
    FIELDS(scaleDuration, minScale, maxScale, glowColor)

private:
    void WhenStarted();
    void Return(const std::function<void()>& callBack);

    engine::Vector3 originalScale = engine::Vector3::One();
    engine::Color _orginalColor;
};

// Dims and brightens a group, for ever.
class FadeImage : public engine::Component {
    COMPONENT(FadeImage, Component)

public:
    engine::Ref<engine::CanvasGroup> _fadeImage; // none does nothing
    float _fadeStrenth = 0.0f;                   // its alpha when it is dim
    float _1 = 0.0f;                             // seconds before it dims
    float _2 = 0.0f;                             // seconds before it is bright again
    FIELDS(_fadeImage, _fadeStrenth, _1, _2)

private:
    void WhenStarted();
};

} // namespace ui
