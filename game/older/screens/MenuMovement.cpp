/*
 * Slides each listed part between two anchored places, with its own time and ease, in unscaled
 * time, so that it also moves while the game's time stands still.
 */
#include "game/older/screens/MenuMovement.h"

#include "engine/ui/UiTweens.h"

using namespace engine;

namespace older {

COMPONENT_CODE(MenuMovement)

void MenuMovement::Open() {
    for (const MenuElements& element : menuElements) {
        // Otherwise a move still under way would pull at the same part.
        Tweens::KillOf(*element.canvasTransform);
        // Opening starts from the waiting place each time; Close has no such line and sets out
        // from wherever the part is, so closing halfway doesn't jump.
        element.canvasTransform->SetAnchoredPosition(element.anchorPosClose);
        AnchoredMoveTo(*element.canvasTransform, element.anchorPosopen, element.fadeDuration)
            .SetEase(element.openAnimation)
            .SetUnscaled();
    }
}

void MenuMovement::Close() {
    for (const MenuElements& element : menuElements) {
        Tweens::KillOf(*element.canvasTransform);
        AnchoredMoveTo(*element.canvasTransform, element.anchorPosClose, element.fadeDuration)
            .SetEase(element.closeAnimation)
            .SetUnscaled();
    }
}

} // namespace older
