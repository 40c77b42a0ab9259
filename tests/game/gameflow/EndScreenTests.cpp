// Takes the pay of a ride in every way that the end screen and its advertisements allow.

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/device/Device.h"
#include "game/analytics/AnalyticsLogger.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/RideEvents.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/end/EndScreenControllerV2.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/services/ads/AdController.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/KeyCap.h"
#include "tests/game/ui/Player.h"

using namespace player;
using career::PlayerData;

namespace gameflow {
namespace {

constexpr int pay = 8450 + 500 - 320 - 150;

// Notes what is said of a finished ride: its report, and how much he has earned.
struct RideReports : analytics::IAnalyticsBackend, analytics::IAnalyticsLogger<analytics::RideCompleteEventArgs> {
    RideReports() { analytics::AnalyticsManagerWrapper::GetLogger().AddLogger(*this); }
    ~RideReports() override {
        analytics::AnalyticsManagerWrapper::GetLogger().RemoveLogger(*this);
        career::MilestoneManager::OnTaskCompleted.Remove(listener);
    }
    void LogEvent(const analytics::RideCompleteEventArgs& event) override { credited.push_back(event.cashCredited); }

    std::vector<int> credited;
    int earned = 0;
    const Token listener = career::MilestoneManager::OnTaskCompleted.Add(
        [this](career::TaskType task, int amount) { earned += task == career::TaskType::EarnCash ? amount : 0; });
};

class EndScreenTest : public testing::Test {
protected:
    static void Begin(const std::string& values, bool hasAds = true, int level = 1,
                      ui::Hands hands = ui::Hands::Fingers) {
        World::Clear();
        std::filesystem::remove_all(Files::GetDataFolder());
        foundation::saving::SaveTextFile::Reset();
        StoredSettings::DeleteAll();
        StoredSettings::SetInt("LastHands", static_cast<int>(hands));
        StartUp::Run(StartUpWave::BeforeFirstScene);
        Scenes::Load("ride end");
        World::Step();
        StartUp::Run(StartUpWave::AfterFirstScene);
        services::AdController::Instance()->hasAds = hasAds;
        Device::SetOnline(hasAds);                   // else it only counts as shown
        services::AdController::askWhyHeldBack = {}; // where they are switched on
        PlayerData::Instance()->cash = 1000;
        PlayerData::Instance()->gameLevel = level;
        PlayerData::Instance()->noOfTripFinishCount = 5;
        std::string output;
        ASSERT_TRUE(Console::Run("ride.end " + values, output)) << output;
        ASSERT_TRUE(World::StepFor(30, [] { return Sees("Collect"); }));
    }
    ~EndScreenTest() override {
        World::Clear();
        Device::SetOnline(true);
    }

    static bool ComesHome() {
        return World::StepFor(20, [] { return !Scenes::FindFirst<RideRewards>(); });
    }

    static int GetStoredCash() {
        PlayerData::Load();
        return PlayerData::Instance()->cash;
    }
};

TEST_F(EndScreenTest, PaysWhatItShowsOnceHoweverOftenAnythingIsPressedOrAnswers) {
    const auto raise = [](bool isDoubled) {
        const Ref<RideRewards> rewards = Scenes::FindFirst<RideRewards>();
        ASSERT_TRUE(rewards);
        const auto data = std::make_shared<EndScreenAnimationRewardData>();
        data->cashAddOn = pay;
        isDoubled ? rewards->OnDoubleCash(data) : rewards->OnContinueButtonClicked(data);
    };
    struct Case {
        const char* what;
        bool hasAds;
        std::function<void()> take;
        int earned;
    };
    const Case cases[] = {
        {"two taps", true, [] { Tap("Collect 8,480"), Input::InjectTap(GetMiddle(*Find("Collect 8,480"))); }, pay},
        {"no advertisement to be had", false, [] { Tap("Collect 8,480"); }, pay},
        {"an advertisement that answers again later", true,
         [&] { Tap("Collect 8,480"), Wait(services::AdController::adSeconds + 1), raise(true), raise(false); }, pay},
        {"doubled, then taken again", true, [&] { raise(true), raise(true), raise(false); }, 2 * pay},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        Begin("8450 500 320 150 4.5 7", each.hasAds);
        Wait(1); // he looks
        const RideReports reports;
        EXPECT_TRUE(Sees("4.5 rating"));
        each.take();
        if (each.earned > pay) {
            Wait(3);
            Tap("Collect");
        }
        EXPECT_TRUE(ComesHome());
        EXPECT_EQ(GetStoredCash(), 1000 + each.earned);
        EXPECT_EQ(reports.credited, std::vector{each.earned});
        EXPECT_EQ(reports.earned, each.earned);
        EXPECT_EQ(PlayerData::Instance()->gameExp, 7);
        EXPECT_EQ(StoredSettings::GetInt("EndScreenAd"), each.hasAds ? 0 : 1);
    }
}

TEST_F(EndScreenTest, WhoClosesTheGameThereFindsHisPayAtHome) {
    Begin("8450 500 320 150 4.5 7");
    for (const bool isFirstVisit : {true, false}) {
        World::Clear();
        foundation::saving::SaveTextFile::Reset();
        const RideReports reports;
        Scenes::Load("menu");
        World::Step();
        BundleSceneLoader::Create();
        Wait(2);
        EXPECT_EQ(Sees("Your last ride earned 8,480. It is in your account now."), isFirstVisit);
        EXPECT_EQ(GetStoredCash(), 1000 + pay);
        EXPECT_EQ(PlayerData::Instance()->gameExp, 7);
        EXPECT_EQ(reports.credited, isFirstVisit ? std::vector{pay} : std::vector<int>());
        EXPECT_EQ(reports.earned, isFirstVisit ? pay : 0);
    }
}

TEST_F(EndScreenTest, AllPassengersWhoHaveSomethingToSayAreRead) {
    Begin("8450 500 320 150 4.5 7");
    for (const char* name : {"Lakshmi", "Arjun", "Ravi", "Meena", "Lakshmi", "Arjun"}) {
        EXPECT_TRUE(World::StepFor(10, [name] { return Sees(name); })) << name;
    }
}

TEST_F(EndScreenTest, WhoHurriesTheCountingChoosesNothingByIt) {
    for (const char* choice : {"Collect 8,480", "Double it"}) {
        Begin("8450 500 320 150 4.5 7");
        Input::InjectTap(GetMiddle(*Find(choice)));
        Wait(1);
        EXPECT_TRUE(Sees("Double it")) << "his second tap has taken it";
        EXPECT_FALSE(services::AdController::IsFullscreenAdShowing()) << "his second tap has begun the film";
    }
    for (const auto& [first, earned] : {std::pair{Key::Enter, pay}, {Key::Up, 2 * pay}}) { // Up leads to the other one
        Begin("8450 500 320 150 4.5 7");
        for (const Key key : {first, Key::Enter}) {
            Input::InjectKey(key, true);
            World::Step();
            Input::InjectKey(key, false);
            Wait(0.9);
        }
        Wait(2);
        EXPECT_FALSE(services::AdController::IsFullscreenAdShowing()) << "he has taken it";
        Press(Key::Enter);
        if (earned > pay) {
            Wait(services::AdController::adSeconds + 4);
            Tap("Collect");
        }
        EXPECT_TRUE(ComesHome());
        EXPECT_EQ(GetStoredCash(), 1000 + earned);
    }
}

TEST_F(EndScreenTest, WhoHurriesWhatIsLongOverSeesFirstWhatHisKeyTakes) {
    for (const auto& [arrow, earned] : {std::pair{Key::None, pay}, {Key::Up, 2 * pay}}) {
        Begin("8450 500 320 150 4.5 7", true, 1, ui::Hands::Keys);
        const SceneObject& prompt = Scenes::FindFirst<EndScreenControllerV2>()->_tapToSkipCanvasGroup->GetObject();
        Wait(5);
        EXPECT_TRUE(prompt.IsActive()) << "it says what his key does";
        EXPECT_FALSE(ui::FocusArea::IsMarked()) << "as if his key took it";
        Input::InjectKey(Key::Enter, true);
        Input::InjectKey(Key::Enter, false); // between two frames
        Wait(0.1);
        EXPECT_TRUE(ui::FocusArea::IsMarked()) << "he sees nothing happen, and presses again";
        EXPECT_FALSE(ui::FocusArea::TakesEnter());
        Wait(0.9);
        EXPECT_TRUE(Sees("Double it")) << "he has taken it";
        EXPECT_FALSE(prompt.IsActive());
        EXPECT_TRUE(ui::FocusArea::TakesEnter());
        if (arrow != Key::None) {
            Press(arrow);
        }
        Press(Key::Enter);
        if (earned > pay) {
            Wait(services::AdController::adSeconds + 4);
            Tap("Collect");
        }
        EXPECT_TRUE(ComesHome());
        EXPECT_EQ(GetStoredCash(), 1000 + earned);
    }
}

TEST_F(EndScreenTest, WordsOfTheLastLevelStayOnThePaperAlsoOnTheRideThatBringsIt) {
    const auto getRight = [](const char* words) {
        return Find(words)->GetComponent<RectTransform>()->GetWorldCorners()[2].x;
    };
    const int last = career::LevelSystemSO::Get().GetMaxLevel();
    for (const int level : {last - 1, last}) {
        Begin("8450 500 320 150 4.5 410", true, level);
        ASSERT_TRUE(Sees("Max Level Reached"));
        EXPECT_LE(getRight("Max Level Reached"), getRight("8,450")) << "begun at level " << level;
    }
}

TEST_F(EndScreenTest, ARideThatCostMoreThanItBroughtTakesNothing) {
    Begin("100 0 320 30 1 0");
    EXPECT_FALSE(Sees("Double it"));
    Tap("Collect");
    EXPECT_TRUE(ComesHome());
    EXPECT_EQ(GetStoredCash(), 1000);
}

} // namespace
} // namespace gameflow
