#include "game/analytics/AnalyticsHelper.h"

#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/ui/screens/CanvasScreenIdSO.h"
#include "game/ui/screens/ScreenNames.h"

#include <algorithm>
#include <array>

namespace analytics {

namespace {

struct ReportedScreen {
    ui::ScreenName screen;
    std::string_view reportedName;
};

constexpr std::array<ReportedScreen, 10> reportedScreens = {{{ui::screens::dailyReward, "daily_reward"},
                                                             {ui::screens::luckySpin, "spinner"},
                                                             {ui::screens::showroom, "showroom"},
                                                             {ui::screens::store, "store"},
                                                             {ui::screens::garage, "garage"},
                                                             {ui::screens::home, "home"},
                                                             {ui::screens::headquarters, "hq"},
                                                             {ui::screens::customization, "garage"},
                                                             {ui::screens::settings, "settings"},
                                                             {ui::screens::branding, "branding"}}};

} // namespace

void AnalyticsHelper::LogScreenViewed(engine::Ref<ui::CanvasScreenIdSO> screenId) {
    if (!screenId) {
        return;
    }
    const auto found = std::ranges::find(reportedScreens, std::string_view(screenId->GetName()),
                                         [](const ReportedScreen& reported) { return reported.screen.text; });
    if (found != reportedScreens.end()) {
        LogScreenViewed(std::string(found->reportedName));
    }
}

void AnalyticsHelper::LogScreenViewed(const std::string& screenName) {
    if (!screenName.empty()) {
        LastScreen = screenName;
    }
    AnalyticsManagerWrapper::GetInstance().LogEvent(
        PostOnboardingJourneyEventArgs{.eventName = "screen_viewed", .screenName = screenName});
}

} // namespace analytics
