#include "game/foundation/Registration.h"
#include "game/rendering/DeviceTierManager.h"
#include "game/rendering/PerformanceBootstrap.h"

namespace rendering {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(DeviceTierManager::AnnounceStandIn)},
    .beforeFirstScene = {STEP(PerformanceBootstrap::Start)},
};

} // namespace rendering
