#pragma once
// CanvasGroups: shows, hides and fades groups that may be missing, and lays them out. New code shows and hides a group
// with CanvasGroup::Show and fades it with FadeTo (engine/ui/UiTweens.h).

#include "engine/scene/Routine.h"

namespace engine {
class CanvasGroup;
class RectTransform;
} // namespace engine

namespace foundation {

// Visible and usable, or neither. A missing group is ignored.
void SetCanvasGroupStatus(engine::Ref<engine::CanvasGroup> canvasGroup, bool status);
void SetCanvasGroupStatus(engine::Ref<engine::CanvasGroup> canvasGroup, float alpha, bool interactable,
                          bool blocksRaycasts);

// From the alpha that the group has, by `speed` a second, also while the game stands still: no menu is left in the
// dark. Ends early when the group is destroyed.
engine::Routine CanvasGroupFade(engine::Ref<engine::CanvasGroup> canvasGroup, float alpha, float speed);
// From invisible to visible, and back; the group takes input from the start of a fade in to that of a fade out.
// `setActive` goes to its object, at the start of a fade in and at the end of a fade out.
engine::Routine CanvasGroupFadeIn(engine::Ref<engine::CanvasGroup> canvasGroup, float speed, bool setActive);
engine::Routine CanvasGroupFadeOut(engine::Ref<engine::CanvasGroup> canvasGroup, float speed, bool setActive);

// Lays out everything below now, children first. A missing or inactive one is ignored.
void RebuildLayout(engine::Ref<engine::RectTransform> parent);
// Fills the parent. A missing one is ignored.
void SetFullStretch(engine::Ref<engine::RectTransform> rect);

} // namespace foundation
