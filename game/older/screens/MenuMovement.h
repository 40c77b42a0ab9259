#pragma once
// MenuMovement: the parts of a menu come in from where they wait, and go back there.
//
//   movement.menuElements = {{.canvasTransform = paper, .anchorPosClose = {700, 0}}};
//   movement.Open();

#include "engine/animation/Tween.h"
#include "engine/ui/RectTransform.h"

#include <vector>

namespace older {

class MenuMovement : public engine::Component {
    COMPONENT(MenuMovement, Component)

public:
    struct MenuElements {
        engine::Ref<engine::RectTransform> canvasTransform;
        engine::Vector2 anchorPosopen;
        engine::Vector2 anchorPosClose;
        float fadeDuration = 0.35f; // seconds
        engine::Ease openAnimation = engine::Ease::OutCubic;
        engine::Ease closeAnimation = engine::Ease::InCubic;
        RECORD(MenuElements, canvasTransform, anchorPosopen, anchorPosClose, fadeDuration, openAnimation,
               closeAnimation)
    };

    std::vector<MenuElements> menuElements;
    FIELDS(menuElements)

    void Open();
    void Close();
};

} // namespace older
