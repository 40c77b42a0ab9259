#pragma once
// ScrollViewExtension: scrolls a view so that one of its items, or a point, comes to its middle, as far as it can.
//
//   board.StartRoutine(ScrollViewExtension::FocusOnItemCoroutine(&view, card.GetComponent<RectTransform>(), 3.0f));

#include "engine/ui/ScrollView.h"

namespace ui {

class ScrollViewExtension {
public:
    using View = engine::Ref<engine::ScrollView>;
    using Item = engine::Ref<engine::RectTransform>;

    // While any of the routines below runs.
    static bool IsFocusing() { return _running > 0; }

    // The view's normalized position. Points count from the content's bottom left. A direction in which all fits stays
    // as it is.
    static engine::Vector2 CalculateFocusedScrollPosition(View scrollView, engine::Vector2 focusPoint);
    static engine::Vector2 CalculateFocusedScrollPosition(View scrollView, Item item);

    static void FocusOnItem(View scrollView, Item item);

    // Takes 1 / speed seconds, also while the world is held.
    static engine::Routine FocusAtPointCoroutine(View scrollView, engine::Vector2 focusPoint, float speed);
    static engine::Routine FocusOnItemCoroutine(View scrollView, Item item, float speed);

private:
    static engine::Routine LerpToScrollPositionCoroutine(View scrollView, engine::Vector2 targetNormalizedPos,
                                                         float speed);

    static inline int _running = 0;
};

} // namespace ui
