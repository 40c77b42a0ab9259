#include "game/ui/motions/ButtonMotions.h"

#include "engine/ui/UiTweens.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(ButtonInUotAnimation)
COMPONENT_CODE(ButtonScaleAnimation)
COMPONENT_CODE(FadeImage)

void ButtonInUotAnimation::WhenStarted() { GetComponent<Button>()->OnClicked.Add(this, &ButtonInUotAnimation::Press); }

void ButtonInUotAnimation::Press() {
    constexpr float seconds = 0.2f;
    ScaleTo(GetObject(), Vector3::One() * 0.8f, seconds).OnCompleted.Add(this, [this] {
        ScaleTo(GetObject(), Vector3::One(), seconds);
    });
}

// --- ButtonScaleAnimation ---

void ButtonScaleAnimation::WhenStarted() { originalScale = GetObject().GetLocalScale(); }

void ButtonScaleAnimation::StartPulseAnimation(std::function<void()> callBack) {
    constexpr int ways = 3; // up, down, up
    Image& image = *GetComponent<Image>();
    if (Tweens::IsAnyOn(image)) { // pressed again: its colour isn't its own now
        Tweens::KillOf(image);
        Tweens::KillOf(GetObject());
    } else {
        _orginalColor = image.GetColor();
    }
    ScaleTo(GetObject(), Vector3::One() * maxScale, scaleDuration).SetLoops(ways, LoopKind::PingPong);
    ColorTo(image, glowColor, scaleDuration).SetLoops(ways, LoopKind::PingPong).OnCompleted.Add(this, [this, callBack] {
        Return(callBack);
    });
}

void ButtonScaleAnimation::Return(const std::function<void()>& callBack) {
    ColorTo(*GetComponent<Image>(), _orginalColor, scaleDuration).SetEase(Ease::OutCubic);
    Tween& scaling = ScaleTo(GetObject(), originalScale, scaleDuration).SetEase(Ease::OutCubic);
    if (callBack) {
        scaling.OnCompleted.Add(this, callBack);
    }
}

// --- FadeImage ---

void FadeImage::WhenStarted() {
    constexpr float seconds = 0.5f;
    if (!_fadeImage) {
        return;
    }
    Sequence::Create(_fadeImage.Get())
        .AppendInterval(_1)
        .Append(FadeTo(*_fadeImage, _fadeStrenth, seconds))
        .AppendInterval(_2)
        .Append(FadeTo(*_fadeImage, 1.0f, seconds))
        .SetLoops(-1);
}

} // namespace ui
