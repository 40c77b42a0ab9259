/*
 * Supplies the macro half of the banner asset, which is otherwise plain fields.
 */
#include "game/ui/messages/GamePlayerNotificationDataSO.h"

namespace ui {

DATA_ASSET_CODE(GamePlayerNotificationDataSO)

} // namespace ui
