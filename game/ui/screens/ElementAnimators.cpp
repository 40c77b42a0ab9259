/*
 * Scales or moves parts of the UI as elements open and close. The element's onOpenStart and
 * onCloseStart hand the seconds to the animators that listen while enabled;
 * UIElementAnimatorController calls its animators directly instead. Both ways end in
 * AnimationParameter::Play, and each animator keeps one _running tween for opening and closing, so
 * that a new one replaces the old.
 */
#include "game/ui/screens/ElementAnimators.h"

#include "engine/ui/UiTweens.h"
#include "game/foundation/logging/GameDebug.h"

#include <utility>

using namespace engine;

namespace ui {

COMPONENT_CODE(CanvasElementAnimator)
COMPONENT_CODE(UIElementAnimator)
COMPONENT_CODE(UIElementAnimatorController)

AnimationParameter AnimationParameter::Reversed(float newDelay) const {
    AnimationParameter reversed = *this;
    // A scale from 0 to 1 becomes one from 1 to 0; the type and the ease stay as they are.
    std::swap(reversed.startValue, reversed.endValue);
    reversed.delay = newDelay;
    return reversed;
}

// Sets the start value at once, not after the delay, so that the part already waits where its
// tween will begin.
static Tween& Begin(const AnimationParameter& parameter, RectTransform& rect, float seconds) {
    const Vector3 from = parameter.startValue;
    const Vector3 to = parameter.endValue;
    if (parameter.animationType == AnimationType::Scale) {
        rect.GetObject().SetLocalScale(from);
        return ScaleTo(rect.GetObject(), to, seconds);
    }
    rect.SetAnchoredPosition({from.x, from.y});
    return AnchoredMoveTo(rect, {to.x, to.y}, seconds);
}

void AnimationParameter::Play(RectTransform& rect, float seconds, Ref<Tween>& running) const {
    if (running) {
        // Otherwise the old tween would go on writing to the same part. The new one begins at its
        // own startValue, wherever the old one had got to.
        running->Kill();
    }
    running = &Begin(*this, rect, seconds).SetEase(easeType).SetDelay(delay).SetUnscaled();
}

// --- CanvasElementAnimator ---

CanvasElement& CanvasElementAnimator::GetCanvasElement() {
    // Looked up at first use and then kept. The CanvasElement must be on the same object.
    if (!_canvasElement) {
        _canvasElement = GetComponent<CanvasElement>();
    }
    return *_canvasElement;
}

void CanvasElementAnimator::WhenEnabled() {
    GetCanvasElement().onOpenStart.Add(this, &CanvasElementAnimator::OnOpenStart);
    GetCanvasElement().onCloseStart.Add(this, &CanvasElementAnimator::OnCloseStart);
}

void CanvasElementAnimator::WhenDisabled() {
    GetCanvasElement().onOpenStart.Remove(this, &CanvasElementAnimator::OnOpenStart);
    GetCanvasElement().onCloseStart.Remove(this, &CanvasElementAnimator::OnCloseStart);
}

void CanvasElementAnimator::OnOpenStart(float seconds) {
    openAnimation.Play(GetCanvasElement().GetAnimateRect(), seconds, _running);
}

void CanvasElementAnimator::OnCloseStart(float seconds) {
    closeAnimation.Play(GetCanvasElement().GetAnimateRect(), seconds, _running);
}

// --- UIElementAnimator ---

void UIElementAnimator::WhenEnabled() {
    // Without a parent it hears no events and plays only when called. Exchanging _parentElement
    // while enabled would leave the listeners on the old element.
    if (_parentElement) {
        _parentElement->onOpenStart.Add(this, &UIElementAnimator::OpenAnimation);
        _parentElement->onCloseStart.Add(this, &UIElementAnimator::CloseAnimation);
    }
}

void UIElementAnimator::WhenDisabled() {
    if (_parentElement) {
        _parentElement->onOpenStart.Remove(this, &UIElementAnimator::OpenAnimation);
        _parentElement->onCloseStart.Remove(this, &UIElementAnimator::CloseAnimation);
    }
}

void UIElementAnimator::OpenAnimation(float seconds) {
    openAnimation.Play(*GetComponent<RectTransform>(), seconds, _running);
}

void UIElementAnimator::CloseAnimation(float seconds) {
    closeAnimation.Play(*GetComponent<RectTransform>(), seconds, _running);
}

// --- UIElementAnimatorController ---

void UIElementAnimatorController::WhenCreated() {
    // Gathered once, so parts added below later aren't told.
    canvasElementAnimator = GetObject().GetComponentsInChildren<UIElementAnimator>();
}

void UIElementAnimatorController::ToggleAnimatorController(bool isChecked, float seconds) {
    if (canvasElementAnimator.empty()) {
        foundation::GameDebug::LogError("CanvasElementAnimator is null", this);
    }
    for (const Ref<UIElementAnimator>& animator : canvasElementAnimator) {
        if (isChecked) {
            animator->OpenAnimation(seconds);
        } else {
            animator->CloseAnimation(seconds);
        }
    }
}

} // namespace ui
