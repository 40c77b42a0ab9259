#pragma once
// AnalyticsHelper: what the game reports about how it is played. Only stands in for that: the reports end in the log.

#include "engine/core/Object.h"

namespace ui {
class CanvasScreenIdSO;
}

namespace analytics {

class AnalyticsHelper {
public:
    // Only visits to the main screens count.
    static void LogScreenViewed(engine::Ref<ui::CanvasScreenIdSO> screenId);

    static void AnnounceStandIn();
};

} // namespace analytics
