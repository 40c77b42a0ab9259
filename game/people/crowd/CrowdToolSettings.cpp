/*
 * Holds the data asset code of CrowdToolSettings, which consists of fields only.
 */
#include "game/people/crowd/CrowdToolSettings.h"

namespace people {

DATA_ASSET_CODE(CrowdToolSettings)

} // namespace people
