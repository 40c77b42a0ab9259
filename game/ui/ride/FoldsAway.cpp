#include "game/ui/ride/FoldsAway.h"

#include "engine/core/Time.h"
#include "game/ui/focus/FocusArea.h"

#include <utility>

using namespace engine;

namespace ui {

COMPONENT_CODE(FoldsAway)

void FoldsAway::EachFrame() {
    if (!GroupState::At(group->GetObject()).interactable) {
        _idle = 0.0f;
        return;
    }
    if (_idle == 0.0f) { // some of them come and go with the bus
        for (const Ref<Button>& button : group->GetObject().GetComponentsInChildren<Button>()) {
            button->OnClicked.Remove(this, &FoldsAway::Stay); // it may have been there before
            button->OnClicked.Add(this, &FoldsAway::Stay);
        }
    }
    if (const Ref<Selectable> focus = FocusArea::GetFocus(); std::exchange(_focus, focus) != focus) {
        Stay();
    }
    _idle += Time::GetDelta();
    if (_idle >= seconds) {
        wayOut->Click();
    }
}

void FoldAway(CanvasGroup& group, Button& wayOut, float seconds) {
    FoldsAway& folds = group.GetObject().AddComponent<FoldsAway>();
    folds.group = &group;
    folds.wayOut = &wayOut;
    folds.seconds = seconds;
}

} // namespace ui
