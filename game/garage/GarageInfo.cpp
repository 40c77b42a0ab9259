/*
 * Get asks Resources for the asset at each call and returns a reference.
 */
#include "game/garage/GarageInfo.h"

#include "engine/assets/Resources.h"

namespace garage {

DATA_ASSET_CODE(GarageInfo)

GarageInfo& GarageInfo::Get() { return *engine::Resources::Load<GarageInfo>("Garage/Garage"); }

} // namespace garage
