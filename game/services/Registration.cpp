#include "game/foundation/Registration.h"
#include "game/services/ads/AdController.h"

namespace services {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AdController::AnnounceStandIn)},
};

} // namespace services
