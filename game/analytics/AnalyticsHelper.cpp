#include "game/analytics/AnalyticsHelper.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/analytics/events/SessionEvents.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/ui/screens/CanvasScreenIdSO.h"
#include "game/ui/screens/ScreenNames.h"

#include <algorithm>
#include <array>
#include <utility>

using engine::StoredSettings;
using foundation::DeviceTierManager;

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

void AnalyticsHelper::BeginColdStartMeasurement() {
    _isFirstLaunch = !StoredSettings::HasKey("zel_install_date_ticks");
    _appLoadCompleteLogged = false;
}

std::string AnalyticsHelper::GetDeviceTier() {
    return engine::Format("{0}_{1}", engine::ToText(DeviceTierManager::GetRecommendedCategory()),
                          engine::ToText(DeviceTierManager::GetCurrentPreset()));
}

void AnalyticsHelper::LogAppLoadComplete() {
    if (!std::exchange(_appLoadCompleteLogged, true)) {
        const auto milliseconds = static_cast<std::int64_t>(engine::Time::GetRealNow() * 1000.0);
        AnalyticsManagerWrapper::GetInstance().LogEvent(
            AppLoadCompleteEventArgs{.loadMs = std::max<std::int64_t>(milliseconds, 1),
                                     .deviceTier = GetDeviceTier(),
                                     .isFirstLaunch = _isFirstLaunch,
                                     .cold = true});
    }
}

void AnalyticsHelper::LogScreenViewed(engine::Ref<ui::CanvasScreenIdSO> screenId) {
    if (!screenId) {
        return;
    }
    if (screenId->GetName() == ui::screens::home.text) {
        LogAppLoadComplete();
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
    AnalyticsManagerWrapper::GetInstance().LogEvent(PostOnboardingJourneyEventArgs{
        .eventName = "screen_viewed", .screenName = screenName, .ownsBus = askOwnsBus()});
}

} // namespace analytics
