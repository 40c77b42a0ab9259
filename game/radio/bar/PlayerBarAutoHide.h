#pragma once
// PlayerBarAutoHide: two forms of a bar, a wide one and a small one. The wide one folds up after a while; the small one
// goes, too, when nothing plays. RadioWaveAnimator: bars that dance while something does.

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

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
    void SetPlaying(bool isPlaying); // opens the wide one when something begins
    bool IsExtendedShown() const { return _isExtendedShown; }

private:
    void EachFrame();
    static void Fade(engine::CanvasGroup& group, bool isShown, float step);

    bool _isExtendedShown = false;
    bool _isPlaying = false;
    double _hideAt = 0.0;
};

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

} // namespace radio
