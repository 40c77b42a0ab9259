#include "game/foundation/Registration.h"
#include "game/analytics/AnalyticsManagerWrapper.h"

namespace analytics {

extern const foundation::Registration registration = {
    .beforeFirstScene = {STEP(AnalyticsManagerWrapper::Initialize)},
};

} // namespace analytics
