#include "game/services/ads/AdController.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/foundation/PersistentService.h"
#include "game/ui/popups/Dialog.h"

#include <utility>

using namespace engine;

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

void AdController::ShowRewardAd(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd,
                                std::string /*routeType*/, std::string /*jobId*/, std::string /*gameMode*/) {
    Show(rewardGiven, std::move(rewardGivenShowed), noAd);
}

void AdController::ShowInterstitial(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd,
                                    Callback /*noFill*/, std::string /*routeType*/, std::string /*jobId*/,
                                    std::string /*gameMode*/) {
    Show(rewardGiven, std::move(rewardGivenShowed), noAd);
}

void AdController::Show(RewardGiven placement, RewardCallback whenSeen, const Callback& noAd) {
    if (hasAds && !_isFullscreenAdShowing) {
        StartRoutine(CountDown(placement, std::move(whenSeen)));
        return;
    }
    Log::Info("[AdController] no advertisement for " + std::string(ToText(placement)));
    if (noAd) {
        noAd();
    }
}

Routine AdController::CountDown(RewardGiven placement, RewardCallback whenSeen) {
    _isFullscreenAdShowing = true;
    _card->Show(true);
    for (float left = adSeconds; left > 0.0f; left -= Time::GetUnscaledDelta()) {
        _secondsLeft->SetText(std::to_string(CeilToInt(left)));
        _ring->SetFillAmount(1.0f - left / adSeconds);
        co_await NextFrame();
    }
    _card->Show(false);
    _isFullscreenAdShowing = false;
    if (whenSeen) {
        whenSeen(placement);
    }
}

} // namespace services
