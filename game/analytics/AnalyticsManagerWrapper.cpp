#include "game/analytics/AnalyticsManagerWrapper.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"

namespace analytics {

namespace {

class LoggedAnalytics final : public IAnalyticsManager {
public:
    void LogEvent(const PostOnboardingJourneyEventArgs& event) override {
        engine::Log::Info(engine::Format("[Analytics] {0} {1} on {2}, cash {3}, gems {4}", event.eventName,
                                         event.target, event.screenName, event.cashBalance, event.gemBalance));
    }
};

} // namespace

IAnalyticsManager& AnalyticsManagerWrapper::GetInstance() {
    static LoggedAnalytics instance;
    return instance;
}

} // namespace analytics
