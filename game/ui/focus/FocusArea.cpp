#include "game/ui/focus/FocusArea.h"

#include "engine/ui/Canvas.h"
#include "game/ui/focus/Focus.h"
#include "game/ui/ride/KeyCap.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(FocusArea)

// One for all areas. It begins anew once the last of them is gone, as the clock may, too.
static Focus focus;

void FocusArea::WhenEnabled() { _all.emplace_back(this); }

void FocusArea::WhenDisabled() {
    std::erase(_all, Ref<FocusArea>(this));
    if (_all.empty()) {
        focus = {};
        isOnRide = false;
    }
}

void FocusArea::EachFrame() { focus.EachFrame(); }

// --- Which are open ---

bool FocusArea::IsOpen() const {
    const GroupState state = GroupState::At(GetObject());
    return state.interactable && state.blocksPointers && state.alpha > 0.0f &&
           (kind != AreaKind::Drawer || GetHands() == Hands::Gamepad);
}

bool FocusArea::IsAnyOpen(AreaKind kind) {
    return std::ranges::any_of(_all,
                               [kind](const Ref<FocusArea>& area) { return area->kind == kind && area->IsOpen(); });
}

bool FocusArea::IsDrawerOpen() { return IsAnyOpen(AreaKind::Drawer); }

bool FocusArea::WantsQuiet() { return IsAnyOpen(AreaKind::Question) || IsAnyOpen(AreaKind::Celebration); }

// Those that lie on top come first.
Areas FocusArea::FindOpen(bool areAside) {
    Areas open;
    for (const Ref<FocusArea>& area : _all) {
        if ((area->kind == AreaKind::Aside) == areAside && area->IsOpen()) {
            open.emplace_back(&area->GetObject());
        }
    }
    std::ranges::stable_sort(open, std::greater(), [](const Ref<SceneObject>& area) {
        const Canvas* canvas = Canvas::FindOutermost(*area);
        return canvas ? canvas->order : 0;
    });
    return open;
}

Areas FocusArea::FindOpen() { return FindOpen(false); }

// A paper beside the road doesn't lead on to what lies over it.
Ref<Selectable> FocusArea::FindNext(const Selectable& from, Vector2 direction) {
    Areas open = FindOpen(false);
    if (!ui::IsUnasked(from)) {
        std::ranges::copy(FindOpen(true), std::back_inserter(open));
    }
    return FindNeighbour(open, from, direction);
}

// --- What the others ask and tell ---

Ref<Selectable> FocusArea::GetFocus() { return focus.GetControl(); }

Ref<Selectable> FocusArea::GetTarget() { return focus.GetTarget(); }

Ref<Selectable> FocusArea::GetFirstStep() { return focus.GetFirstStep(); }

void FocusArea::Follow(const Selectable& last, Selectable& next) { focus.Follow(last, next); }

void FocusArea::Expect() { focus.guard.Expect(); }

void FocusArea::Interrupt() { focus.guard.Interrupt(); }

void FocusArea::InterruptByChoice(bool hasOnlyLookedOn) { focus.guard.InterruptByChoice(hasOnlyLookedOn); }

bool FocusArea::AwaitsPress() { return focus.guard.AwaitsPress(); }

bool FocusArea::IsFirstLook() { return TakesKeys() && focus.guard.IsFirstLook(); }

bool FocusArea::TakesEnter() { return TakesKeys() && focus.guard.TakesEnter(); }

bool FocusArea::IsMarked() { return TakesKeys() && focus.guard.IsMarked(); }

} // namespace ui
