/*
 * Holds the DATA_ASSET_CODE lines of the three screen asset classes.
 */
#include "game/ui/screens/CanvasScreenIdSO.h"

namespace ui {

DATA_ASSET_CODE(CanvasScreenIdSO)
DATA_ASSET_CODE(ResourceID)
DATA_ASSET_CODE(CanvasScreenResourceIdSO)

} // namespace ui
