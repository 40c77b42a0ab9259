#include "game/foundation/Registration.h"
#include "game/analytics/SessionClock.h"
#include "game/services/ads/AdController.h"
#include "game/services/remote/ABTestingManager.h"

namespace services {

static void AnswerSessionClock() { analytics::SessionClock::askIsAdShowing = &AdController::IsFullscreenAdShowing; }

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AdController::AnnounceStandIn), STEP(ABTestingManager::AnnounceStandIn),
                       STEP(AnswerSessionClock)},
};

} // namespace services
