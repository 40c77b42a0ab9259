#pragma once
// AnalyticsHelper: reports that several places of the game make in the same way.

#include "engine/core/Object.h"

#include <functional>
#include <string>

namespace ui {
class CanvasScreenIdSO;
}

namespace analytics {

class AnalyticsHelper {
public:
    static inline std::string LastScreen = "unknown"; // the last one that was reported
    // Set by the folder that knows it.
    static inline std::function<bool()> askOwnsBus = [] { return false; };

    // Only visits to the main screens count. The first one to the home screen ends the start of the game.
    static void LogScreenViewed(engine::Ref<ui::CanvasScreenIdSO> screenId);
    // By the name for reports, also for screens inside a screen.
    static void LogScreenViewed(const std::string& screenName);

    static void BeginColdStartMeasurement(); // before anything else is stored
    static void LogAppLoadComplete();        // once in each run of the game
    static std::string GetDeviceTier();      // "High_Mid": what the machine can, and the quality that was chosen

private:
    static inline bool _isFirstLaunch = false;
    static inline bool _appLoadCompleteLogged = false;
};

} // namespace analytics
