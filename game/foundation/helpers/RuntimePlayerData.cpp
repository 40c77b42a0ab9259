/*
 * Keeps the player's object and raises an event each time it is set, also when it is set to none.
 */
#include "game/foundation/helpers/RuntimePlayerData.h"

namespace foundation {

DATA_ASSET_CODE(RuntimePlayerData)
COMPONENT_CODE(RuntimePlayerDataInjector)

void RuntimePlayerData::SetPlayer(engine::Ref<engine::SceneObject> player) {
    _player = player;
    OnPlayerUpdated.Raise(_player);
}

void RuntimePlayerData::ResetData() {
    // Reset before SetPlayer, so that listeners already find -1.
    lastWaypointIndex = -1;
    SetPlayer(nullptr);
}

} // namespace foundation
