#include "game/radio/bar/PlayerBarAutoHide.h"

#include "engine/core/Time.h"
#include "game/ui/Theme.h"

#include <cmath>

using namespace engine;

namespace radio {

COMPONENT_CODE(PlayerBarAutoHide)
COMPONENT_CODE(RadioWaveAnimator)

void PlayerBarAutoHide::ShowExtended() {
    _isExtendedShown = true;
    _hideAt = Time::GetNow() + autoHideSeconds;
}

void PlayerBarAutoHide::ShowContainer() { _isExtendedShown = false; }

void PlayerBarAutoHide::SetPlaying(bool isPlaying) {
    if (!std::exchange(_isPlaying, isPlaying) && isPlaying) {
        ShowExtended();
    }
}

void PlayerBarAutoHide::Fade(CanvasGroup& group, bool isShown, float step) {
    const float alpha = Clamp(isShown ? 1.0f : 0.0f, group.alpha - step, group.alpha + step);
    group.alpha = alpha;
    if (group.interactable != isShown) {
        group.interactable = isShown;
        group.blocksPointers = isShown;
        CanvasGroup::NoticeSwitched();
    }
}

void PlayerBarAutoHide::EachFrame() {
    if (_isExtendedShown && Time::GetNow() >= _hideAt) {
        ShowContainer();
    }
    const float step = Time::GetUnscaledDelta() / duration;
    Fade(*extended, _isExtendedShown, step);
    Fade(*container, !_isExtendedShown && _isPlaying, step);
}

RadioWaveAnimator& RadioWaveAnimator::Build(SceneObject& parent, float height, Color color) {
    constexpr int count = 5;
    SceneObject& object = parent.AddChild("Wave");
    object.AddComponent<RectTransform>();
    object.AddComponent<LayoutElement>().preferredSize = {count * 11.0f, height};
    RadioWaveAnimator& wave = object.AddComponent<RadioWaveAnimator>();
    wave.maxHeight = height;
    for (int i = 0; i < count; ++i) {
        Image& bar = object.AddChild("Bar").AddComponent<Image>();
        bar.takesPointers = false;
        bar.box.radius = 3.0f;
        bar.SetColor(color);
        bar.GetComponent<RectTransform>()
            ->Place({0, 0.5f}, {4.0f + 11.0f * static_cast<float>(i), 0}, {6, wave.minHeight})
            .SetPivot({0, 0.5f});
        wave.bars.push_back(bar.GetComponent<RectTransform>());
    }
    return wave;
}

void RadioWaveAnimator::EachFrame() {
    const auto phase = static_cast<float>(std::fmod(Time::GetUnscaledNow() * speed, 628.3));
    const float share = Clamp01(Time::GetUnscaledDelta() * smooth);
    for (std::size_t i = 0; i < bars.size(); ++i) {
        const float seed = static_cast<float>(i) * 0.7f + static_cast<float>(i % 3) * 0.37f;
        const float swing = std::sin(phase + seed) * 0.6f + std::sin(phase * 1.63f + seed * 2.1f) * 0.4f;
        const float target = _isPlaying ? Lerp(minHeight, maxHeight, Clamp01(swing * 0.5f + 0.5f)) : minHeight;
        const Vector2 size = bars[i]->GetSize();
        if (std::abs(size.y - target) > 0.2f) {
            bars[i]->SetSize({size.x, Lerp(size.y, target, share)});
        }
    }
}

} // namespace radio
