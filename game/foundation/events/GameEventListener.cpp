/*
 * Puts a listener asset on its channel's list and takes it off again; without a channel, either
 * call does nothing.
 */
#include "game/foundation/events/GameEventListener.h"

namespace foundation {

DATA_ASSET_CODE(GameEventSO)
COMPONENT_CODE(GameEventListener)
DATA_ASSET_CODE(GameEventListernerSO)

void GameEventListernerSO::CustomOnEnable() {
    if (Event) {
        Event->RegisterListener(this);
    }
}

void GameEventListernerSO::CustomOnDisable() {
    if (Event) {
        Event->UnregisterListener(this);
    }
}

} // namespace foundation
