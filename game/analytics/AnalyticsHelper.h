#pragma once
// AnalyticsHelper: reports that several places of the game make in the same way.

#include "engine/core/Object.h"

#include <string>

namespace ui {
class CanvasScreenIdSO;
}

namespace analytics {

class AnalyticsHelper {
public:
    static inline std::string LastScreen = "unknown"; // the last one that was reported

    // Only visits to the main screens count.
    static void LogScreenViewed(engine::Ref<ui::CanvasScreenIdSO> screenId);
    // By the name for reports, also for screens inside a screen.
    static void LogScreenViewed(const std::string& screenName);
};

} // namespace analytics
