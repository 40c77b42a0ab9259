#pragma once
// Groups of elements that slide and fade in one after the other, and out the other way round, also while the game's
// time stands still.
//
//   TweenBase::groupTransition(elements, transitionType::moveIn);

#include "engine/animation/Ease.h"
#include "engine/ui/Canvas.h"

#include <string>
#include <vector>

namespace ui {

GAME_ENUM(originDirection, int, left, right, up, down)
GAME_ENUM(transitionType, int, moveIn, moveOut, initialize, None)

class UIElement : public engine::Component {
    COMPONENT(UIElement, Component)

public:
    // Only transparentMove fades.
    CLASS_ENUM(AnimationType, int, scale, simpleMove, transparentMove)

    AnimationType animationType = AnimationType::transparentMove;
    originDirection origin = originDirection::left; // where it comes from and goes to
    float delay = 0.0f;                             // seconds, when it comes in
    float outDistance = 10.0f;                      // units that it moves
    float movementDuration = 0.3f;                  // seconds
    engine::Ease start = engine::Ease::OutQuad;
    engine::Ease end = engine::Ease::InQuad;
    bool disappearMode = false; // goes again by itself
    float alphaDuration = 0.2f; // seconds

    FIELDS(animationType, origin, delay, outDistance, movementDuration, start, end, disappearMode, alphaDuration)

    // Finds what it consists of, and adds a canvas group if there is none. Every transition does it.
    void Initialize();
    bool IsTweening() const;

private:
    friend class TweenBase;

    void Transition(transitionType type, float seconds); // after so many seconds
    void MoveIn(float seconds);
    void MoveOut(float seconds);
    void SetAlpha(float alpha);
    void Fade(float alpha, float duration, float seconds);
    engine::Vector2 GetAdjustedPosition() const;

    engine::Ref<engine::CanvasGroup> canvasGroup;
    engine::Ref<engine::RectTransform> rectTransform;
    engine::Vector2 originalPosition; // where it was before its first transition
    bool isOriginalPosRecorded = false;
    float invertedDelay = 0.0f; // seconds, when it goes out
};

class TweenBase : public engine::Component {
    COMPONENT(TweenBase, Component)

public:
    using Elements = std::vector<engine::Ref<UIElement>>; // may have gaps

    static bool isTweening(const Elements& elements); // whether any is
    static void itemTransition(engine::SceneObject& object, transitionType type);
    static void groupTransition(const Elements& elements, transitionType type);

private:
    static void invertDelay(const Elements& elements);

    static inline float maxDelay = 0.0f; // of the group that moved last
};

// Holds the elements of a screen together.
class ScreenType : public engine::Component {
    COMPONENT(ScreenType, Component)

public:
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    std::vector<std::string> screenName;
    TweenBase::Elements allElements;

    FIELDS(_canvasGroup, screenName, allElements)
};

} // namespace ui
