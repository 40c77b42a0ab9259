/*
 * Darkens the whole screen, runs a change behind the black, and clears it again. Create builds the
 * canvas with its cover, and WhenCreated makes the component the single instance that outlives
 * scene loads. Cover and InitializeSequence both end in FadeInOut, which puts delay, fades, pause
 * and callbacks into one Sequence. SetBlocking switches the cover's hold on input within that
 * sequence.
 */
#include "game/ui/fades/UIFadeController.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/foundation/events/ChannelListeners.h"
#include "game/foundation/helpers/CanvasGroups.h"

using namespace engine;

namespace ui {

GAME_EVENT_CHANNEL_CODE(UIFadeInOutEvent, UIFadeInOutEventListener)
COMPONENT_CODE(UIFadeController)

void UIFadeController::Create() {
    SceneObject& object = SceneObject::Create("UIFadeController");
    object.AddComponent<Canvas>().order = 2000; // over everything
    SceneObject& cover = object.AddChild("Cover");
    cover.AddComponent<RectTransform>().Stretch();
    cover.AddComponent<Image>().SetColor(Color::Black());
    CanvasGroup& group = cover.AddComponent<CanvasGroup>();
    group.Show(false);
    object.AddComponent<UIFadeController>()._canvasGroup = &group;
    foundation::ChannelListeners::Connect(object);
}

Ref<UIFadeController> UIFadeController::GetInstance() {
    if (!_instance) {
        _instance = Scenes::FindFirst<UIFadeController>();
    }
    return _instance;
}

void UIFadeController::WhenCreated() {
    // The first controller stays; one that comes later, as with another scene, destroys its own
    // object and leaves _instance alone.
    if (_instance && _instance != this) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    Scenes::KeepAcrossLoads(GetObject());
}

void UIFadeController::Cover(UIFadeParams::Callback change) {
    constexpr float covered = 1.5f; // seconds
    if (const Ref<UIFadeController> fade = GetInstance()) {
        fade->InitializeSequence({covered, std::move(change), {}});
    } else {
        // With no controller there is no fade, but the change still has to happen, so it runs at
        // once.
        change();
    }
}

void UIFadeController::InitializeSequence(const UIFadeParams& uiFadeParams) {
    FadeInOut(uiFadeParams.FadeDelay, uiFadeParams.FadeInDuration, uiFadeParams.PauseDuration,
              uiFadeParams.FadeOutDuration, uiFadeParams.OnFadeInComplete, uiFadeParams.OnFadeOutStart);
}

void UIFadeController::FadeInOut(float fadeDelay, float fadeInDuration, float pauseDuration, float fadeOutDuration,
                                 UIFadeParams::Callback onFadeInComplete, UIFadeParams::Callback onFadeOutStart) {
    // Two sequences would pull the same opacity in different directions, so the earlier one goes
    // first.
    if (_fadeInOutSeq) {
        _fadeInOutSeq->Kill();
    }
    _pauseDuration = pauseDuration;
    Sequence& fade = Sequence::Create(this);
    fade.SetUnscaled().SetProtected();
    fade.AppendInterval(fadeDelay);
    fade.Append(FadeTo(*_canvasGroup, 1.0f, fadeInDuration));
    // Steps run in the order in which they are appended, so this one comes when the screen is
    // fully black. An empty callback is not appended.
    if (onFadeInComplete) {
        fade.AppendCallback(std::move(onFadeInComplete));
    }
    // With no delay, fades of 0.5 seconds and a pause of 1, blocking is switched on at 0.5 and off
    // at 2, when the cover is clear again.
    fade.AppendCallback([this] { SetBlocking(true); });
    fade.AppendInterval(_pauseDuration);
    if (onFadeOutStart) {
        fade.AppendCallback(std::move(onFadeOutStart));
    }
    fade.Append(FadeTo(*_canvasGroup, 0.0f, fadeOutDuration));
    fade.AppendCallback([this] { SetBlocking(false); });
    _fadeInOutSeq = &fade;
}

void UIFadeController::SetBlocking(bool isBlocking) {
    // The present opacity is handed back, so that only the two input flags change.
    foundation::SetCanvasGroupStatus(_canvasGroup, _canvasGroup->alpha, isBlocking, isBlocking);
}

} // namespace ui
