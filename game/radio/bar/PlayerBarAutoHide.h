#pragma once
// PlayerBarAutoHide: two forms of a bar, a wide one and a small one. The wide one folds up after a while; the small one
// goes, too, when nothing plays. Waves: bars that dance while something does.

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

#include <span>
#include <vector>

namespace radio {

class PlayerBarAutoHide : public engine::Component {
    COMPONENT(PlayerBarAutoHide, Component)

public:
    engine::Ref<engine::CanvasGroup> extended;
    engine::Ref<engine::CanvasGroup> container; // the small one
    float autoHideSeconds = 5.0f;               // of the game: it stays while that is held
    float duration = 0.3f;                      // seconds of a change
    FIELDS(extended, container, autoHideSeconds, duration)

    void ShowExtended(); // and begins its time anew
    void ShowContainer();
    void SetPlaying(bool isPlaying);         // opens the wide one when something begins
    void SetExtendedAllowed(bool isAllowed); // else there is only the small one
    bool IsExtendedAllowed() const { return _isExtendedAllowed; }
    bool IsExtendedShown() const { return _isExtendedShown; }

private:
    void EachFrame();
    static void Fade(engine::CanvasGroup& group, bool isShown, float step);

    bool _isExtendedAllowed = true;
    bool _isExtendedShown = false;
    bool _isPlaying = false;
    double _hideAt = 0.0;
};

// By themselves, as for a station.
class RadioWaveAnimator : public engine::Component {
    COMPONENT(RadioWaveAnimator, Component)

public:
    static RadioWaveAnimator& Build(engine::SceneObject& parent, float height, engine::Color color);

    void SetPlaying(bool isPlaying) { _isPlaying = isPlaying; }

    std::vector<engine::Ref<engine::RectTransform>> bars;
    float minHeight = 4.0f;
    float maxHeight = 22.0f;
    float speed = 6.0f;
    float smooth = 14.0f; // how fast they follow
    FIELDS(bars, minHeight, maxHeight, speed, smooth)

private:
    void EachFrame();

    bool _isPlaying = false;
};

// The same bars after the sound of the player's own music: low tones on the left, high ones on the right. Only one of
// the two is enabled.
class MusicWaveAnimator : public engine::Component {
    COMPONENT(MusicWaveAnimator, Component)

public:
    float sensitivity = 90.0f;
    FIELDS(sensitivity)

    // How much there is of each of 64 tones, from 0 up to half the rate, in 128 samples.
    static float Measure(std::span<const float> samples, int tone);

private:
    void EachFrame();
};

} // namespace radio
