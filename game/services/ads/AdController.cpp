#include "game/services/ads/AdController.h"

#include "engine/World.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Console.h"
#include "engine/core/Guarded.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/services/ads/AdFilm.h"
#include "game/services/net/InternetManager.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/popups/PopUpData.h"

#include <utility>

using namespace engine;
using analytics::AdAction;
using analytics::AdType;
using analytics::AnalyticsManagerWrapper;
using foundation::IPluginManager;

namespace services {

COMPONENT_CODE(AdController)

// Says which one was on the screen when the game ended.
static constexpr const char* openSetting = "zel_ad_open";

static std::string GetFormat(const AdReport& report) {
    return report.isInterstitial ? "interstitial" : "rewarded_video";
}

static void Raise(AdReport report, AdMoment moment) {
    report.moment = moment;
    Guarded("a listener to advertisements", [&] { AdController::OnReport.Raise(report); });
}

static void Report(AdAction action, const AdReport& report) {
    AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::AdEventArgs::Log(
        action, report.isInterstitial ? AdType::Interstitial : AdType::RewardedVideo, analytics::AdError::Undefined,
        0.0, "house", std::string(ToText(report.placement)), "film", "Marigold Travels"));
}

Ref<AdController> AdController::Instance() {
    if (!_instance) {
        foundation::MakePersistentService<AdController>("[AdController]");
    }
    return _instance;
}

void AdController::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    GetObject().GetOrAddComponent<Canvas>().order = 2000; // over everything else
    _film = &AdFilm::Build(GetObject());
    _film->OnClosed.Add(this, [this] { _isClosed = true; });
    ReportAdOpenAtLastExit();
}

void AdController::WhenEnabled() {
    if (_instance == this && IPluginManager::make) {
        IPluginManager::Instance().AddPlugin(*this);
    }
}

void AdController::WhenDisabled() {
    if (_instance == this && IPluginManager::make) {
        IPluginManager::Instance().RemovePlugin(*this);
    }
}

Routine AdController::Initialize(IPluginManager* /*manager*/) { co_return; }

void AdController::ReportAdOpenAtLastExit() const {
    const std::string open = StoredSettings::GetText(openSetting);
    const std::size_t middle = open.find('|');
    if (middle == std::string::npos) {
        return;
    }
    StoredSettings::DeleteKey(openSetting);
    AdReport report{.isInterstitial = open.starts_with("interstitial"), .reason = "app_restart"};
    report.placement = FromText<RewardGiven>(open.substr(middle + 1)).value_or(RewardGiven::None);
    Raise(std::move(report), AdMoment::Closed);
}

// The way back doesn't lead through an advertisement to what lies behind it.
void AdController::EachFrame() {
    if (_isFullscreenAdShowing && Input::WasKeyPressed(Key::Escape)) {
        Input::TakeRelease(Key::Escape);
    }
}

void AdController::Explain() const {
    const bool isOnline = InternetManager::Instance()->IsProbablyOnline();
    const char* const heading = isOnline ? "Ad Not Available" : "Offline";
    const char* const reason = isOnline
                                   ? "Ad Not Available at this moment, Please try again later!"
                                   : "You are currently offline and cannot watch ads. Please turn on the internet!";
    if (isOnRide) {
        ui::CommonPopup::GetInstance()->GetConfirmationScreen()->InitializeOkay(heading, reason, "ok");
    } else if (ScreenController) {
        ui::ShowPopUp(*ScreenController, ui::PopUpData::Ok(heading, reason, {}, "ok").SetWaring(true));
    }
}

void AdController::RefuseRewarded(const Request& request) const {
    foundation::GameDebug::Log("[AdController] no advertisement for " + std::string(ToText(request.report.placement)));
    Explain();
    Raise(request.report, AdMoment::NoFill);
    if (request.whenNot) {
        request.whenNot();
    }
}

void AdController::ShowRewardAd(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd,
                                std::string routeType, std::string jobId, std::string gameMode) {
    Request request{{.placement = rewardGiven,
                     .routeType = std::move(routeType),
                     .jobId = std::move(jobId),
                     .gameMode = std::move(gameMode)},
                    std::move(rewardGivenShowed),
                    std::move(noAd)};
    if (!hasAds || _isFullscreenAdShowing) {
        return RefuseRewarded(request);
    }
    if (!StoredSettings::HasKey("FirstAdWatched")) {
        StoredSettings::SetInt("FirstAdWatched", 1);
        AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::ConversionEventArgs::Log("first_ad_watched"));
    }
    StartRoutine(Play(std::move(request)));
}

void AdController::ShowInterstitial(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd,
                                    Callback noFill, std::string routeType, std::string jobId, std::string gameMode) {
    AdReport report{.isInterstitial = true,
                    .placement = rewardGiven == RewardGiven::AdJob ? RewardGiven::NormalQuickJob : rewardGiven,
                    .routeType = std::move(routeType),
                    .jobId = std::move(jobId),
                    .gameMode = std::move(gameMode)};
    const auto whenSeen = [rewardGiven, callback = std::move(rewardGivenShowed)](RewardGiven) {
        if (callback) {
            callback(rewardGiven);
        }
    };
    report.reason = askWhyHeldBack ? askWhyHeldBack(report.placement) : "";
    if (!report.reason.empty()) {
        Raise(std::move(report), AdMoment::HeldBack);
        whenSeen(rewardGiven);
        return;
    }
    if (hasAds && !_isFullscreenAdShowing) {
        StartRoutine(Play({std::move(report), whenSeen, {}}));
        return;
    }
    Raise(std::move(report), AdMoment::NoFill);
    const Callback& whenNot = InternetManager::Instance()->IsProbablyOnline() && noFill ? noFill : noAd;
    if (whenNot) {
        whenNot();
    }
}

// On a phone the game is paused while an advertisement lies over it, and hears of the reward when it is back.
Routine AdController::Play(Request request) {
    _isFullscreenAdShowing = true;
    _isClosed = false;
    World::SetPaused(true);
    AudioListener::SetPaused(true);
    StoredSettings::SetText(openSetting,
                            GetFormat(request.report) + "|" + std::string(ToText(request.report.placement)));
    StoredSettings::Save();
    _film->Begin(_filmCount++);
    Report(AdAction::Show, request.report);
    Raise(request.report, AdMoment::Displayed);
    float seen = 0.0f;
    for (; seen < adSeconds && !_isClosed; seen += Time::GetUnscaledDelta()) {
        _film->Show(seen / adSeconds, adSeconds - seen, seen >= closableAfter);
        co_await NextFrame();
    }
    _film->End();
    World::SetPaused(false);
    AudioListener::SetPaused(false);
    StoredSettings::DeleteKey(openSetting);
    Finish(request, std::min(seen, adSeconds), !_isClosed);
}

void AdController::Finish(const Request& request, float secondsSeen, bool isSeen) {
    const bool isPaid = isSeen || request.report.isInterstitial;
    if (isPaid) {
        Report(AdAction::RewardReceived, request.report);
    }
    if (isPaid && !request.report.isInterstitial) {
        Raise(request.report, AdMoment::Rewarded);
        Guarded("a listener of watched advertisements", [] { OnRewardAdWatched.Raise(); });
    } else if (!isPaid) {
        Raise(request.report, AdMoment::Skipped);
    }
    _isFullscreenAdShowing = false; // the reward may bring the next one
    Guarded("the reward of an advertisement", [&] {
        if (isPaid && request.whenSeen) {
            request.whenSeen(request.report.placement);
        } else if (!isPaid && request.whenNot) {
            request.whenNot();
        }
    });
    Report(AdAction::Closed, request.report);
    AdReport closed = request.report;
    closed.seconds = secondsSeen;
    closed.reason = isSeen ? "callback" : "closed early";
    Raise(std::move(closed), AdMoment::Closed);
}

void AdController::AddConsoleCommands() {
    Console::Add("ads.fill", "[0|1]: whether there are advertisements to be had",
                 [](const std::vector<std::string>& arguments) {
                     Instance()->hasAds = arguments.empty() || arguments[0] != "0";
                     return std::string(Instance()->hasAds ? "There are advertisements." : "There are none.");
                 });
    Console::Add("ads.show", "shows the next advertisement", [](const std::vector<std::string>&) {
        Instance()->ShowRewardAd(RewardGiven::None, {});
        return std::string();
    });
}

} // namespace services
