#include "game/ui/screens/SceneLoaderSO.h"

namespace ui {

DATA_ASSET_CODE(SceneLoaderSO)

} // namespace ui
