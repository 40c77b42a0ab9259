#include "game/foundation/Registration.h"
#include "game/analytics/AnalyticsHelper.h"

namespace analytics {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AnalyticsHelper::AnnounceStandIn)},
};

} // namespace analytics
