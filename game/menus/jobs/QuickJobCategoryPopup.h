#pragma once
// QuickJobCategoryPopup: asks a player who sees a long board of quick jobs for the first time how far he wants to
// drive.

#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "game/jobs/JobTypes.h"

#include <vector>

namespace menus {

class QuickJobCategoryPopup : public engine::Component {
    COMPONENT(QuickJobCategoryPopup, Component)

public:
    // Over the whole screen; hidden.
    static QuickJobCategoryPopup& Add(engine::SceneObject& screen);

    void Show();
    void Hide();

    bool IsShown() const { return group->interactable; }

    engine::Event<jobs::DistanceType> OnPicked; // it hides first
    engine::Event<> OnClosed;                   // wants to be hidden without a choice

    engine::Ref<engine::CanvasGroup> group;
    std::vector<engine::Ref<engine::SceneObject>> cards;
    engine::Ref<engine::Button> close;
    FIELDS(OnPicked, OnClosed, group, cards, close)

private:
    void WhenCreated();
    void AnimateCards();

    engine::Ref<engine::Sequence> _animation;
};

} // namespace menus
