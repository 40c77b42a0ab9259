/*
 * Switches and fades canvas groups through references that may become empty while a routine waits.
 * The two fade routines set the starting state at once and leave the gradual part to
 * CanvasGroupFade, which moves alpha a little each frame. The layout helpers do nothing for an
 * empty reference.
 */
#include "game/foundation/helpers/CanvasGroups.h"

#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace foundation {

using namespace engine;

void SetCanvasGroupStatus(Ref<CanvasGroup> canvasGroup, bool status) {
    if (canvasGroup) {
        canvasGroup->Show(status);
    }
}

void SetCanvasGroupStatus(Ref<CanvasGroup> canvasGroup, float alpha, bool interactable, bool blocksRaycasts) {
    if (canvasGroup) {
        canvasGroup->alpha = alpha;
        canvasGroup->blocksPointers = blocksRaycasts;
        canvasGroup->interactable = interactable;
    }
}

Routine CanvasGroupFade(Ref<CanvasGroup> canvasGroup, float alpha, float speed) {
    // The exact comparison ends the loop because MoveTowards stops on its target. With a speed of
    // 2, a fade from 0 to 1 takes half a second.
    while (canvasGroup && canvasGroup->alpha != alpha) {
        canvasGroup->alpha = MoveTowards(canvasGroup->alpha, alpha, speed * Time::GetUnscaledDelta());
        co_await NextFrame();
    }
}

// Input changes once: others may take it away again while the group fades.
Routine CanvasGroupFadeIn(Ref<CanvasGroup> canvasGroup, float speed, bool setActive) {
    canvasGroup->GetObject().SetActive(setActive);
    SetCanvasGroupStatus(canvasGroup, 0.0f, true, true);
    co_await CanvasGroupFade(canvasGroup, 1.0f, speed);
}

Routine CanvasGroupFadeOut(Ref<CanvasGroup> canvasGroup, float speed, bool setActive) {
    // Starts from full alpha whatever the group had, so one that was half faded jumps to 1 first.
    SetCanvasGroupStatus(canvasGroup, 1.0f, false, false);
    co_await CanvasGroupFade(canvasGroup, 0.0f, speed);
    // The group may have been destroyed during the fade.
    if (canvasGroup) {
        canvasGroup->GetObject().SetActive(setActive);
    }
}

void RebuildLayout(Ref<RectTransform> parent) {
    if (parent && parent->GetObject().IsActive()) {
        Canvas::RebuildLayout(parent->GetObject());
    }
}

void SetFullStretch(Ref<RectTransform> rect) {
    if (rect) {
        rect->SetPivot({0.5f, 0.5f}).Stretch();
    }
}

} // namespace foundation
