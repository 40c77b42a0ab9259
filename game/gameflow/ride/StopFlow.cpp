#include "game/gameflow/ride/StopFlow.h"

#include "game/gameflow/GameManager.h"

namespace gameflow {

COMPONENT_CODE(StopFlow)

void StopFlow::OnInitialEngineStart() { GetRide().SetState(GameState::Playing); }

} // namespace gameflow
