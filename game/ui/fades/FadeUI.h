#pragma once
// FadeUI: fades the panel that it hangs on, for the sweeps of the ride's camera. New code calls FadeTo
// (engine/ui/UiTweens.h).

#include "engine/ui/Canvas.h"

namespace ui {

class FadeUI : public engine::Component {
    COMPONENT(FadeUI, Component)

public:
    // On the same object.
    engine::Ref<engine::CanvasGroup> GetContainer();

    // `speed` is in opacity a second. A new fade takes over from one that still runs.
    void CanvasFadeIn(float speed) { Begin(CanvasFadeInCoroutine(speed)); }
    void CanvasFadeOut(float speed) { Begin(CanvasFadeOutCoroutine(speed)); }
    engine::Routine CanvasFadeInCoroutine(float speed);
    engine::Routine CanvasFadeOutCoroutine(float speed);

private:
    void WhenStarted();
    void Begin(engine::Routine fade);

    engine::Ref<engine::CanvasGroup> _container;
    engine::RoutineRef _running;
};

} // namespace ui
