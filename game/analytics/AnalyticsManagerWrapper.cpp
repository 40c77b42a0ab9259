#include "game/analytics/AnalyticsManagerWrapper.h"

#include "game/analytics/AnalyticsLogger.h"
#include "game/foundation/PersistentService.h"

namespace analytics {

AnalyticsLogger& AnalyticsManagerWrapper::GetLogger() {
    static engine::Ref<AnalyticsLogger> instance;
    if (!instance) {
        instance = &foundation::MakePersistentService<AnalyticsLogger>("AnalyticsManager");
    }
    return *instance;
}

IAnalyticsManager& AnalyticsManagerWrapper::GetInstance() { return GetLogger(); }

} // namespace analytics
