#include "game/services/ads/AdController.h"

#include "engine/World.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/AdEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/foundation/PersistentService.h"
#include "game/ui/popups/Dialog.h"

#include <utility>

using namespace engine;
using analytics::AdAction;
using analytics::AdType;
using analytics::AnalyticsManagerWrapper;

namespace services {

COMPONENT_CODE(AdController)

Ref<AdController> AdController::Instance() {
    if (!_instance) {
        foundation::MakePersistentService<AdController>("[AdController]");
    }
    return _instance;
}

void AdController::AnnounceStandIn() {
    Log::Info("AdController is a stand-in: an advertisement is a card that counts down and pays.");
}

void AdController::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    _isFullscreenAdShowing = false;

    GetObject().GetOrAddComponent<Canvas>().order = 2000; // over everything else
    SceneObject& screen = GetObject().AddChild("Advertisement");
    screen.AddComponent<RectTransform>().Stretch();
    _card = &screen.AddComponent<CanvasGroup>();
    _card->Show(false);

    const ui::Dialog dialog = ui::AddDialog(screen, 720.0f);
    dialog.title.SetText("Marigold Travels");
    LinearLayout& row = ui::AddRow(dialog.window, ui::largeGap);
    row.alignment = ChildAlignment::MiddleCenter;
    row.padding = {0, ui::gap, 0, ui::gap};
    ui::AddIcon(row.GetObject(), ui::Icon::Bus, 200.0f, ui::colors::berry);
    const ui::Gauge gauge = ui::AddGauge(row.GetObject(), "sec", 180.0f);
    _secondsLeft = &gauge.number;
    _ring = &gauge.ring;
    ui::AddDialogMessage(dialog.window).SetText("Every village has a stop. Your reward is on its way.");
}

// The way back doesn't lead through an advertisement to what lies behind it.
void AdController::EachFrame() {
    if (_isFullscreenAdShowing && Input::WasKeyPressed(Key::Escape)) {
        Input::TakeRelease(Key::Escape);
    }
}

void AdController::ShowRewardAd(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd,
                                std::string /*routeType*/, std::string /*jobId*/, std::string /*gameMode*/) {
    Show(AdType::RewardedVideo, rewardGiven, std::move(rewardGivenShowed), noAd);
}

void AdController::ShowInterstitial(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd,
                                    Callback /*noFill*/, std::string /*routeType*/, std::string /*jobId*/,
                                    std::string /*gameMode*/) {
    Show(AdType::Interstitial, rewardGiven, std::move(rewardGivenShowed), noAd);
}

void AdController::Show(AdType type, RewardGiven placement, RewardCallback whenSeen, const Callback& noAd) {
    if (hasAds && !_isFullscreenAdShowing) {
        StartRoutine(CountDown(type, placement, std::move(whenSeen)));
        return;
    }
    Log::Info("[AdController] no advertisement for " + std::string(ToText(placement)));
    if (noAd) {
        noAd();
    }
}

static void Report(AdAction action, AdType type, RewardGiven placement) {
    AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::AdEventArgs::Log(
        action, type, analytics::AdError::Undefined, 0.0, "stand-in", std::string(ToText(placement))));
}

// On a phone the game is paused while an advertisement lies over it, and hears of the reward when it is back.
Routine AdController::CountDown(AdType type, RewardGiven placement, RewardCallback whenSeen) {
    _isFullscreenAdShowing = true;
    World::SetPaused(true);
    _card->Show(true);
    Report(AdAction::Show, type, placement);
    for (float left = adSeconds; left > 0.0f; left -= Time::GetUnscaledDelta()) {
        _secondsLeft->SetText(std::to_string(CeilToInt(left)));
        _ring->SetFillAmount(1.0f - left / adSeconds);
        co_await NextFrame();
    }
    _card->Show(false);
    World::SetPaused(false);
    Report(AdAction::RewardReceived, type, placement);
    if (type == AdType::RewardedVideo) {
        Guarded("a listener of watched advertisements", [] { OnRewardAdWatched.Raise(); });
    }
    _isFullscreenAdShowing = false; // the reward may bring the next one
    if (whenSeen) {
        Guarded("the reward of an advertisement", [&] { whenSeen(placement); });
    }
    Report(AdAction::Closed, type, placement);
}

} // namespace services
