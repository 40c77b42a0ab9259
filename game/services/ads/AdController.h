#pragma once
// AdController: shows advertisements, and tells who asked for one when it was seen. Only stands in for the real thing:
// the advertisement is a card that counts down a few seconds.
//
//   AdController::Instance()->ShowRewardAd(RewardGiven::BusWash, [this](RewardGiven) { Wash(); });

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/services/ads/RewardGiven.h"

#include <functional>
#include <string>

namespace analytics {
enum class AdType : int;
}

namespace services {

class AdController : public engine::Component {
    COMPONENT(AdController, Component)

public:
    using RewardCallback = std::function<void(RewardGiven)>; // with the place that the advertisement was shown for
    using Callback = std::function<void()>;

    static constexpr float adSeconds = 3.0f;

    // Made on first use; outlives all scenes.
    static engine::Ref<AdController> Instance();
    static bool IsFullscreenAdShowing() { return _isFullscreenAdShowing; }

    // The three texts are for reports.
    void ShowRewardAd(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd = {},
                      std::string routeType = {}, std::string jobId = {}, std::string gameMode = {});
    // Between two things that the player does.
    void ShowInterstitial(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd = {},
                          Callback noFill = {}, std::string routeType = {}, std::string jobId = {},
                          std::string gameMode = {});

    static inline engine::Event<> OnRewardAdWatched; // to its end

    bool hasAds = true; // off is as if there were none to be had
    FIELDS(hasAds)

    static void AnnounceStandIn();

private:
    void WhenCreated();
    void EachFrame();
    void Show(analytics::AdType type, RewardGiven placement, RewardCallback whenSeen, const Callback& noAd);
    engine::Routine CountDown(analytics::AdType type, RewardGiven placement, RewardCallback whenSeen);

    engine::Ref<engine::CanvasGroup> _card;
    engine::Ref<engine::Label> _secondsLeft;
    engine::Ref<engine::Image> _ring;

    static inline engine::Ref<AdController> _instance;
    static inline bool _isFullscreenAdShowing = false;
};

} // namespace services
