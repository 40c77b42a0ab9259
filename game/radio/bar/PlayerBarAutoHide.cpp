#include "game/radio/bar/PlayerBarAutoHide.h"

#include "engine/core/Time.h"
#include "game/radio/RadioController.h"
#include "game/ui/Theme.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace radio {

COMPONENT_CODE(PlayerBarAutoHide)
COMPONENT_CODE(RadioWaveAnimator)
COMPONENT_CODE(MusicWaveAnimator)

void PlayerBarAutoHide::ShowExtended() {
    _isExtendedShown = _isExtendedAllowed;
    _hideAt = Time::GetNow() + autoHideSeconds;
}

void PlayerBarAutoHide::ShowContainer() { _isExtendedShown = false; }

void PlayerBarAutoHide::SetExtendedAllowed(bool isAllowed) {
    _isExtendedAllowed = isAllowed;
    _isExtendedShown &= isAllowed;
}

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
    object.AddComponent<MusicWaveAnimator>().SetEnabled(false);
    return wave;
}

// Never less than a fifth of a unit: each change lays out the row anew.
static void MoveHeight(RectTransform& bar, float target, float share) {
    const Vector2 size = bar.GetSize();
    if (std::abs(size.y - target) > 0.2f) {
        bar.SetSize({size.x, Lerp(size.y, target, share)});
    }
}

void RadioWaveAnimator::EachFrame() {
    const auto phase = static_cast<float>(std::fmod(Time::GetUnscaledNow() * speed, 628.3));
    const float share = Clamp01(Time::GetUnscaledDelta() * smooth);
    for (std::size_t i = 0; i < bars.size(); ++i) {
        const float seed = static_cast<float>(i) * 0.7f + static_cast<float>(i % 3) * 0.37f;
        const float swing = std::sin(phase + seed) * 0.6f + std::sin(phase * 1.63f + seed * 2.1f) * 0.4f;
        const float target = _isPlaying ? Lerp(minHeight, maxHeight, Clamp01(swing * 0.5f + 0.5f)) : minHeight;
        MoveHeight(*bars[i], target, share);
    }
}

float MusicWaveAnimator::Measure(std::span<const float> samples, int tone) {
    const auto count = static_cast<float>(samples.size());
    float real = 0.0f;
    float imaginary = 0.0f;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const float place = 2.0f * pi * static_cast<float>(i) / count;
        const float window = 0.42f - 0.5f * std::cos(place) + 0.08f * std::cos(2.0f * place); // fades both ends
        real += window * samples[i] * std::cos(place * static_cast<float>(tone));
        imaginary += window * samples[i] * std::sin(place * static_cast<float>(tone));
    }
    return std::hypot(real, imaginary) / count;
}

void MusicWaveAnimator::EachFrame() {
    constexpr int tones = 64;
    const RadioWaveAnimator& wave = *GetComponent<RadioWaveAnimator>();
    std::array<float, 2 * tones> samples{};
    if (const Ref<RadioController> radio = RadioController::GetInstance()) {
        radio->Peek(samples);
    }
    const int step = std::max(1, tones / static_cast<int>(wave.bars.size()));
    const float share = Clamp01(Time::GetUnscaledDelta() * wave.smooth);
    for (int i = 0; i < static_cast<int>(wave.bars.size()); ++i) {
        const int tone = std::min(i * step, tones - 1);
        const float level = Clamp01(Measure(samples, tone) * sensitivity * static_cast<float>(tone + 1));
        MoveHeight(*wave.bars[static_cast<std::size_t>(i)], Lerp(wave.minHeight, wave.maxHeight, level), share);
    }
}

} // namespace radio
