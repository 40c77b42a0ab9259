/*
 * Finds the roof mount by its path beneath the truck, which must be loaded.
 */
#include "game/devtools/bundles/BundleBus.h"

namespace devtools {

COMPONENT_CODE(BundleBus)

engine::SceneObject& BundleBus::GetRoofMount() const {
    return *GetComponent<garage::VehicleBuilder>()->GetLoadedTruck()->FindChild("Body/Mounts/Front_Top_Carrier");
}

} // namespace devtools
