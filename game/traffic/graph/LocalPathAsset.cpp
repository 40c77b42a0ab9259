/*
 * Expands the macro that goes with DATA_ASSET in the class.
 */
#include "game/traffic/graph/LocalPathAsset.h"

namespace traffic {

DATA_ASSET_CODE(LocalPathAsset)

} // namespace traffic
