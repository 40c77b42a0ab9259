/*
 * Shows a lock while a level is below the required one. The Initialize methods differ in whom they
 * ask for the level, and Compare decides. PlayerLevelLockEvent raises the outcome of the same
 * comparison as a bool.
 */
#include "game/ui/widgets/PlayerLevelLock.h"

#include "game/foundation/helpers/CanvasGroups.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(PlayerLevelLockUI)
COMPONENT_CODE(PlayerLevelLockEvent)

void PlayerLevelLockUI::Initialize(const IRequiredPlayerLevel& required) {
    Compare(ReachedLevels::askPlayer(), required.GetRequiredLevel());
}

void PlayerLevelLockUI::Initialize(const IRequiredPlayerLevel& required, const IPlayerLevelResolver& resolver) {
    Compare(resolver.GetPlayerLevel(), required.GetRequiredLevel());
}

void PlayerLevelLockUI::Initialize(int requiredHeadquartersLevel) {
    Compare(ReachedLevels::askHeadquarters(), requiredHeadquartersLevel);
}

void PlayerLevelLockUI::Hide() { foundation::SetCanvasGroupStatus(_container, false); }

void PlayerLevelLockUI::Compare(int level, int requiredLevel) {
    // Hidden first, so a card that is used again loses its old lock: with 5 required, level 4
    // shows it and level 5 doesn't.
    Hide();
    if (level >= requiredLevel) {
        return;
    }
    foundation::SetCanvasGroupStatus(_container, true);
    if (_levelText) {
        _levelText->SetText(_prefix + std::to_string(requiredLevel));
    }
}

void PlayerLevelLockEvent::OnGameLoaded() { _event.Raise(ReachedLevels::askPlayer() >= _requiredLevel); }

// The level is asked for anew, so the event data isn't needed.
void PlayerLevelLockEvent::OnLevelUp(std::shared_ptr<career::ExpAddEventData> /*added*/) { OnGameLoaded(); }

} // namespace ui
