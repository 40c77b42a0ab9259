#include "game/vehicle/hud/SkipUIAnimation.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/ui/ride/RideParts.h"

#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(SkipUIAnimation)

void SkipUIAnimation::StartAnimation() {
    if (std::exchange(_isPlaying, true)) {
        return;
    }
    _time = 0.0f;
    SetEnabled(true);
    SetMainVisible(true);
}

void SkipUIAnimation::StopAnimation() {
    if (_isPlaying) {
        SetEnabled(false);
    }
}

void SkipUIAnimation::WhenDisabled() {
    if (std::exchange(_isPlaying, false)) {
        SetMainVisible(false);
    }
}

void SkipUIAnimation::EachFrame() {
    _time += Time::GetUnscaledDelta();
    float phase = _time * _speed;
    for (const Ref<CanvasGroup>& icon : _skipIcons) {
        icon->alpha = Lerp(_minAlpha, _maxAlpha, Clamp01((std::sin(phase) + 1.0f) * 0.5f));
        phase -= _phaseOffset;
    }
}

SkipUIAnimation& SkipUIAnimation::Add(SceneObject& row) {
    constexpr int icons = 3;
    constexpr float size = 40.0f;
    LinearLayout& place = ui::AddGlass(row, "Hurried", false, 2.0f, {18, 18, 18, 18});
    SkipUIAnimation& animation = place.GetObject().AddComponent<SkipUIAnimation>();
    animation._mainCanvasGroup = &place.GetObject().AddComponent<CanvasGroup>();
    for (int i = 0; i < icons; ++i) {
        Image& icon = ui::AddIcon(place.GetObject(), ui::Icon::Play, size, ui::colors::sun);
        animation._skipIcons.emplace_back(&icon.GetObject().AddComponent<CanvasGroup>());
    }
    animation.SetMainVisible(false);
    animation.SetEnabled(false); // nothing to move yet
    return animation;
}

} // namespace vehicle
