#include "game/gameflow/ride/RideEnd.h"

#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/PauseSystem.h"

namespace gameflow {

COMPONENT_CODE(RideEnd)

void RideEnd::OpenEndScreen() {
    GetRide().SetState(GameState::RideCompleted);
    GetRide().checkPoints->ClearCheckPointSaveData();
    GetRide().pause->Exit();
}

} // namespace gameflow
