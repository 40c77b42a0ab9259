#include "game/gameflow/GamePlayerNotificationDataSO.h"

namespace gameflow {

DATA_ASSET_CODE(GamePlayerNotificationDataSO)

} // namespace gameflow
