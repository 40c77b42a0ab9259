/*
 * Moves elements in from one side and out again by starting tweens on their position and
 * transparency, and returns at once. groupTransition works out the waiting times of the group and
 * hands each element its own; the element sets its starting values and leaves the rest to the
 * tweens. These values are set right away and not after the delay, so an element waiting to come
 * in already stands at its outer place. isTweening tells whether the motion still goes on.
 */
#include "game/ui/motions/Transitions.h"

#include "engine/ui/UiTweens.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(UIElement)
COMPONENT_CODE(TweenBase)
COMPONENT_CODE(ScreenType)

// --- UIElement ---

void UIElement::Initialize() {
    canvasGroup = &GetObject().GetOrAddComponent<CanvasGroup>();
    rectTransform = GetComponent<RectTransform>();
}

bool UIElement::IsTweening() const {
    // Before the first Initialize both are empty, and the answer is false.
    return (canvasGroup && Tweens::IsAnyOn(*canvasGroup)) || (rectTransform && Tweens::IsAnyOn(*rectTransform));
}

// Reckoned from where the element is at the time of the call: from (100, 0), left and 10 units
// give (90, 0).
Vector2 UIElement::GetAdjustedPosition() const {
    const Vector2 position = rectTransform->GetAnchoredPosition();
    switch (origin) {
    case originDirection::left:
        return position - Vector2{outDistance, 0};
    case originDirection::right:
        return position + Vector2{outDistance, 0};
    case originDirection::up:
        return position + Vector2{0, outDistance};
    case originDirection::down:
        break;
    }
    return position - Vector2{0, outDistance};
}

void UIElement::Transition(transitionType type, float seconds) {
    Initialize();
    if (!rectTransform) {
        return;
    }
    switch (type) {
    case transitionType::moveIn:
        MoveIn(seconds);
        break;
    case transitionType::moveOut:
        MoveOut(seconds);
        break;
    case transitionType::initialize:
    case transitionType::None:
        SetAlpha(0.0f);
        break;
    }
}

void UIElement::MoveIn(float seconds) {
    // Recorded just once, as later calls may find the element outside or halfway and would take
    // that for its home.
    if (!std::exchange(isOriginalPosRecorded, true)) {
        originalPosition = rectTransform->GetAnchoredPosition();
    }
    rectTransform->SetAnchoredPosition(GetAdjustedPosition());
    SetAlpha(0.0f);
    AnchoredMoveTo(*rectTransform, originalPosition, movementDuration).SetEase(start).SetDelay(seconds).SetUnscaled();
    Fade(1.0f, alphaDuration, seconds);
    if (disappearMode) {
        // In a group, with a delay of 0.5 and the default times, it fades in from 0.5 to 0.7
        // seconds and out from 0.8 to 1.8.
        Fade(0.0f, 1.0f, delay + movementDuration);
    }
}

// On the way out the two times change places: it moves in half of a fade, and fades in half of a move.
void UIElement::MoveOut(float seconds) {
    SetAlpha(1.0f);
    AnchoredMoveTo(*rectTransform, GetAdjustedPosition(), alphaDuration / 2)
        .SetEase(end)
        .SetDelay(seconds)
        .SetUnscaled();
    Fade(0.0f, movementDuration / 2, seconds);
}

void UIElement::SetAlpha(float alpha) {
    if (animationType == AnimationType::transparentMove) {
        canvasGroup->alpha = alpha;
    }
}

void UIElement::Fade(float alpha, float duration, float seconds) {
    if (animationType == AnimationType::transparentMove) {
        FadeTo(*canvasGroup, alpha, duration).SetDelay(seconds).SetUnscaled();
    }
}

// --- TweenBase ---

bool TweenBase::isTweening(const Elements& elements) {
    return std::ranges::any_of(elements,
                               [](const Ref<UIElement>& element) { return element && element->IsTweening(); });
}

void TweenBase::itemTransition(SceneObject& object, transitionType type) {
    // The object must carry a UIElement; it starts at once, whatever its own delay.
    object.GetComponent<UIElement>()->Transition(type, 0.0f);
}

// Delays of 0, 0.1 and 0.3 become 0.3, 0.2 and 0. This takes two passes, as the longest delay is
// known only after the first.
void TweenBase::invertDelay(const Elements& elements) {
    maxDelay = 0.0f;
    for (const Ref<UIElement>& element : elements) {
        if (element) {
            maxDelay = std::max(maxDelay, element->delay);
        }
    }
    for (const Ref<UIElement>& element : elements) {
        if (element) {
            element->invertedDelay = maxDelay - element->delay;
        }
    }
}

void TweenBase::groupTransition(const Elements& elements, transitionType type) {
    invertDelay(elements);
    for (const Ref<UIElement>& element : elements) {
        if (element) {
            element->Transition(type, type == transitionType::moveOut ? element->invertedDelay : element->delay);
        }
    }
}

} // namespace ui
