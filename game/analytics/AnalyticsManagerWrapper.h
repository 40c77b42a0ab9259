#pragma once
// AnalyticsManagerWrapper: where the whole game finds the one to whom it reports. See IAnalyticsManager.h.

#include "game/analytics/IAnalyticsManager.h"

namespace analytics {

class AnalyticsLogger;

class AnalyticsManagerWrapper {
public:
    // Made on first use.
    static IAnalyticsManager& GetInstance();
    // The same, for whoever adds a backend.
    static AnalyticsLogger& GetLogger();
    // At start-up.
    static void Initialize() { GetInstance().Initialize(); }
};

} // namespace analytics
