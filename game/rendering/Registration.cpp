#include "game/foundation/Registration.h"
#include "game/rendering/DeviceTierManager.h"

namespace rendering {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(DeviceTierManager::AnnounceStandIn)},
};

} // namespace rendering
