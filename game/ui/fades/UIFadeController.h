#pragma once
// UIFadeController: the black screen that hides cuts. It fades in, holds, runs a callback while nothing can be seen,
// and fades out.
//
//   UIFadeController::Cover([this] { SeatPassengers(); });
//
// It takes the player's touches only while the screen is covered, and goes on while the world is held. A new request
// takes over from where the last one stands, whose remaining callbacks don't run.

#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/events/GameEventChannels.h"

#include <functional>

namespace ui {

struct UIFadeParams {
    using Callback = std::function<void()>;

    // In seconds.
    float FadeDelay = 0.0f;
    float FadeInDuration = 0.25f;
    float PauseDuration = 0.0f;
    float FadeOutDuration = 0.25f;
    Callback OnFadeInComplete;
    Callback OnFadeOutStart;

    UIFadeParams(float pauseDuration, Callback onFadeInComplete, Callback onFadeOutStart)
        : PauseDuration(pauseDuration), OnFadeInComplete(std::move(onFadeInComplete)),
          OnFadeOutStart(std::move(onFadeOutStart)) {}
};

GAME_EVENT_CHANNEL(UIFadeInOutEvent, UIFadeInOutEventListener, UIFadeParams)

class UIFadeController : public engine::Component {
    COMPONENT(UIFadeController, Component)

public:
    // The first in the loaded scenes; none when there is none.
    static engine::Ref<UIFadeController> GetInstance();
    // Makes the one that outlives all scenes.
    static void Create();

    // Changes at once what nobody should see changing: behind the black screen, where there is one.
    static void Cover(UIFadeParams::Callback change);

    void InitializeSequence(const UIFadeParams& uiFadeParams);
    void FadeInOut(float fadeDelay, float fadeInDuration, float pauseDuration, float fadeOutDuration,
                   UIFadeParams::Callback onFadeInComplete, UIFadeParams::Callback onFadeOutStart);

    engine::Ref<engine::CanvasGroup> _canvasGroup;
    FIELDS(_canvasGroup)

private:
    void WhenCreated();
    void SetBlocking(bool isBlocking);

    float _pauseDuration = 0.5f;
    engine::Ref<engine::Tween> _fadeInOutSeq;

    static inline engine::Ref<UIFadeController> _instance;
};

} // namespace ui
