#pragma once
// AdController: shows advertisements, and tells whoever asked for one when it was seen. They are little films about the
// company, and nothing comes from outside: see AdFilm.h. `ads.fill 0` is as if there were none to be had.
//
//   AdController::Instance()->ShowRewardAd(RewardGiven::BusWash, [this](RewardGiven) { Wash(); });

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/foundation/plugins/IPlugin.h"
#include "game/services/ads/RewardGiven.h"

#include <functional>
#include <string>

namespace analytics {
enum class AdType : int;
}

namespace ui {
class CanvasScreenControllerSO;
}

namespace services {

class AdFilm;

// What happened to an advertisement, for those who count and report it.
GAME_ENUM(AdMoment, int, Displayed, Rewarded, Skipped, Closed, NoFill, HeldBack)

struct AdReport {
    AdMoment moment = AdMoment::Displayed;
    bool isInterstitial = false;
    RewardGiven placement = RewardGiven::None;
    std::string routeType = {}; // these three as the caller gave them
    std::string jobId = {};
    std::string gameMode = {};
    float seconds = 0.0f;    // that it was shown
    std::string reason = {}; // for HeldBack
};

class AdController : public engine::Component, public foundation::IPlugin {
    COMPONENT(AdController, Component)

public:
    using RewardCallback = std::function<void(RewardGiven)>; // with the place that the advertisement was shown for
    using Callback = std::function<void()>;

    static constexpr float adSeconds = 5.0f;
    static constexpr float closableAfter = 2.0f; // seconds

    // Made on first use; outlives all scenes.
    static engine::Ref<AdController> Instance();
    static bool IsFullscreenAdShowing() { return _instance && _instance->_isFullscreenAdShowing; }

    // `noAd` is called when there is none, or the player closes it before its end: then there is no reward. The three
    // texts are for reports.
    void ShowRewardAd(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd = {},
                      std::string routeType = {}, std::string jobId = {}, std::string gameMode = {});
    // Between two things that the player does. It may be held back, and then counts as shown; so it does when he closes
    // it. Without one, `noAd` is called when the game is offline, else `noFill`.
    void ShowInterstitial(RewardGiven rewardGiven, RewardCallback rewardGivenShowed, Callback noAd = {},
                          Callback noFill = {}, std::string routeType = {}, std::string jobId = {},
                          std::string gameMode = {});

    static inline engine::Event<> OnRewardAdWatched; // to its end
    static inline engine::Event<const AdReport&> OnReport;

    // Why an advertisement between two things isn't shown at this place; nothing when it is.
    static inline std::function<std::string(RewardGiven placement)> askWhyHeldBack;

    // Where the player is told that there is none; without it he isn't. Made at run time.
    engine::Ref<ui::CanvasScreenControllerSO> ScreenController;
    bool isOnRide = false; // made at run time: there the menu's pop-ups aren't seen
    bool hasAds = true;    // off is as if there were none to be had
    FIELDS(hasAds)

    std::string GetName() const override { return "AdController"; }
    int GetPriority() const override { return 94; }
    bool RequireInternetForInitialize() const override { return false; } // the films are the game's own
    bool IsInitialized() const override { return _film != nullptr; }
    engine::Routine Initialize(foundation::IPluginManager* manager) override;

    static void AddConsoleCommands();

private:
    struct Request {
        AdReport report;
        RewardCallback whenSeen;
        Callback whenNot;
    };

    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void ReportAdOpenAtLastExit() const;
    void Explain() const;
    void RefuseRewarded(const Request& request) const;
    engine::Routine Play(Request request);
    void Finish(const Request& request, float secondsSeen, bool isSeen);

    engine::Ref<AdFilm> _film;
    int _filmCount = 0;
    bool _isClosed = false; // by the player
    bool _isFullscreenAdShowing = false;

    static inline engine::Ref<AdController> _instance;
};

} // namespace services
