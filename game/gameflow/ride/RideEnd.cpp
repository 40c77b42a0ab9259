#include "game/gameflow/ride/RideEnd.h"

#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/PauseSystem.h"

namespace gameflow {

COMPONENT_CODE(RideEnd)

void RideEnd::OpenEndScreen() {
    GetRide().SetState(GameState::RideCompleted);
    GetRide().pause->Exit();
}

} // namespace gameflow
