// Buttons that cost an advertisement, and those that can be pressed only so often.

#include "engine/World.h"
#include "engine/core/DateTime.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/services/ads/AdController.h"
#include "game/services/ads/WatchAdButtons.h"
#include "game/ui/buttons/ConstrainedButton.h"
#include "game/ui/buttons/TimedPopupButton.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ui;
using services::AdButtonType;
using services::AdController;
using services::HybridWatchAdButton;
using services::RewardGiven;
using services::WatchAdButtonArray;

namespace {

constexpr double adTime = AdController::adSeconds + 0.1;

class LimitedButtons : public testing::Test {
protected:
    LimitedButtons() { WallClock::Set(DateTime::FromDate(2026, 5, 4, 12, 0, 0, ClockKind::Utc)); }

    ~LimitedButtons() override {
        WallClock::UseSystemClock();
        StoredSettings::DeleteAll();
        World::Clear();
    }

    struct Offer {
        Button& button;
        WatchAdButtonArray& array;
        ConstrainedButton& limit;
        ConstraintButtonDetails& details;
        int taken = 0;
    };

    // Three cards a minute, each for an advertisement.
    static Offer MakeOffer() {
        SceneObject& object = SceneObject::Create("Offer");
        object.SetActive(false);
        Button& button = object.AddComponent<Button>();
        object.AddComponent<ButtonArray>().SetBtns({&button});
        auto& array = object.AddComponent<WatchAdButtonArray>();
        array.rewardGiven = RewardGiven::Store_AdCard;
        auto& limit = object.AddComponent<ConstrainedButton>();
        limit._buttonArray = &array;
        limit._storedSettingName = "Card";
        limit._maxNoOfAttempts = 3;
        limit._refreshTimeSpan = {0, 1, 0};
        auto& details = object.AddComponent<ConstraintButtonDetails>();
        details._remainingAttempts = &object.AddChild("Left").AddComponent<Label>();
        details._refreshTimerText = &object.AddChild("Time").AddComponent<Label>();
        details._refreshTimerContainer = &object.AddChild("Timer").AddComponent<CanvasGroup>();
        object.SetActive(true);
        return {button, array, limit, details};
    }

    static void Press(const Offer& offer) {
        offer.button.GetComponent<Button>()->Click();
        World::StepFor(adTime);
    }
};

} // namespace

TEST_F(LimitedButtons, LockAfterTheLastPressUntilTheirTimeIsOver) {
    const Offer offer = MakeOffer();
    EXPECT_EQ(offer.details._remainingAttempts->GetText(), "3");
    Press(offer);
    Press(offer);
    EXPECT_EQ(offer.details._remainingAttempts->GetText(), "1");
    EXPECT_TRUE(offer.button.IsInteractable());
    EXPECT_EQ(offer.details._refreshTimerContainer->alpha, 0.0f);

    Press(offer);
    EXPECT_EQ(offer.limit.GetRemainingAttempts(), 0);
    EXPECT_FALSE(offer.button.IsInteractable());
    EXPECT_EQ(offer.details._refreshTimerContainer->alpha, 1.0f);
    World::StepFor(15.0);
    EXPECT_EQ(offer.details._refreshTimerText->GetText().substr(0, 7), "00:00:4");
    World::StepFor(46.0);
    EXPECT_TRUE(offer.button.IsInteractable());
    EXPECT_EQ(offer.details._remainingAttempts->GetText(), "3");
}

// As when the player ends the game and starts it again.
TEST_F(LimitedButtons, StayLockedAcrossRestarts) {
    const Offer before = MakeOffer();
    for (int i = 0; i < 3; ++i) {
        Press(before);
    }
    const DateTime restart = WallClock::GetUtcNow().AddSeconds(20.0);
    World::Clear();
    StoredSettings::Reload();
    WallClock::Set(restart);

    const Offer after = MakeOffer();
    EXPECT_FALSE(after.button.IsInteractable());
    World::StepFor(30.0);
    EXPECT_FALSE(after.button.IsInteractable());
    World::StepFor(12.0);
    EXPECT_TRUE(after.button.IsInteractable());
    EXPECT_EQ(after.limit.GetRemainingAttempts(), 3);

    // A player who set his clock back meanwhile waits for a minute, not for years.
    StoredSettings::SetText("PREF_REFRESH_TIME_FOR_Card", "2036-05-04T12:00:00Z");
    after.limit.UpdateStatus();
    World::StepFor(50.0);
    EXPECT_FALSE(after.button.IsInteractable());
    World::StepFor(12.0);
    EXPECT_TRUE(after.button.IsInteractable());

    // A time that can't be read counts as over.
    StoredSettings::SetText("PREF_REFRESH_TIME_FOR_Card", "4. Mai 2099");
    EXPECT_TRUE(after.limit.HasRefreshTimeEnd());
}

TEST_F(LimitedButtons, ActOnlyAfterTheirAdvertisement) {
    AdController::askWhyHeldBack = {}; // where they are switched on
    const Offer offer = MakeOffer();
    int taken = 0;
    offer.array.AddListener([&taken] { ++taken; });
    struct Case {
        AdButtonType type;
        bool hasAds;
        bool goesOnWithout;
        int taken;
    };
    for (const Case& c :
         {Case{AdButtonType::Rewarded, true, false, 1}, Case{AdButtonType::Rewarded, false, true, 0},
          Case{AdButtonType::Interstitial, true, false, 1}, Case{AdButtonType::Interstitial, false, false, 0},
          Case{AdButtonType::Interstitial, false, true, 1}, Case{AdButtonType::None, true, true, 0}}) {
        taken = 0;
        StoredSettings::SetInt("PREF_REMAINING_ATTEMPT_FOR_Card", 3);
        AdController::Instance()->hasAds = c.hasAds;
        offer.array.adButtonType = c.type;
        offer.array.shouldInvokeActionIfAdUnavailable = c.goesOnWithout;
        offer.button.Click();
        EXPECT_EQ(taken, c.hasAds ? 0 : c.taken); // not before it was seen
        World::StepFor(adTime);
        EXPECT_EQ(taken, c.taken) << ToText(c.type) << c.hasAds << c.goesOnWithout;
    }
}

TEST_F(LimitedButtons, ShowTheLookThatIsStored) {
    for (const int stored : {0, 1}) {
        StoredSettings::SetInt("Hybrid", stored);
        SceneObject& object = SceneObject::Create("Hybrid");
        object.SetActive(false);
        HybridWatchAdButton& hybrid = object.AddComponent<HybridWatchAdButton>();
        hybrid._id = "Hybrid";
        SceneObject& normal = object.AddChild("Normal");
        SceneObject& ad = object.AddChild("Ad");
        hybrid._normalBtnGroup = &normal.AddComponent<CanvasGroup>();
        hybrid._adBtnGroup = &ad.AddComponent<CanvasGroup>();
        hybrid._normalButtons = {&normal.AddComponent<Button>()};
        hybrid._adButtons = {&ad.AddComponent<Button>()};
        int acted = 0;
        hybrid.AddListerner([&acted] { ++acted; });
        object.SetActive(true);
        World::Step();
        hybrid._normalButtons[0]->Click();
        hybrid._adButtons[0]->Click();
        EXPECT_EQ(acted, stored == 0 ? 1 : 0); // the hidden one can't be used
        World::StepFor(adTime);
        EXPECT_EQ(acted, 1);
    }
}

TEST_F(LimitedButtons, HelpGoesByItself) {
    SceneObject& object = SceneObject::Create("Help");
    TimedPopupButton& help = object.AddComponent<TimedPopupButton>();
    SceneObject& bubble = object.AddChild("Bubble");
    help._container = &bubble.AddComponent<CanvasGroup>();
    help._messageText = &bubble.AddComponent<Label>();
    help._duration = 2.0f;
    help.SetMessage("Fuel is cheaper at night");
    Time::SetScale(0); // a ride is held while its settings are open
    help.Open();
    World::StepFor(1.5);
    EXPECT_EQ(help._container->alpha, 1.0f);
    help.Open(); // from the beginning
    EXPECT_LT(help._container->alpha, 0.2f);
    World::StepFor(1.5);
    EXPECT_EQ(help._container->alpha, 1.0f);
    World::StepFor(1.0);
    EXPECT_EQ(help._container->alpha, 0.0f);
    EXPECT_FALSE(help._container->blocksPointers);
    help.Open();
    World::StepFor(0.5);
    object.SetActive(false); // he has left the page
    object.SetActive(true);
    EXPECT_EQ(help._container->alpha, 0.0f);
}
