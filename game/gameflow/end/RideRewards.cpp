#include "game/gameflow/end/RideRewards.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "engine/scene/Scene.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/rewards/CreditReward.h"
#include "game/career/topbar/TopBar.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/SceneIndex.h"
#include "game/gameflow/end/EndScreenControllerV2.h"
#include "game/gameflow/end/RideReport.h"
#include "game/gameflow/tutorial/GearSelectionScreen.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/services/ads/AdController.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/ui/rewards/FlyAnimationController.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/ui/sounds/MusicPlayer.h"

using namespace engine;
using career::ItemBuyValueData;
using career::MilestoneManager;
using career::PlayerData;
using career::ResourceArg;
using services::AdController;
using services::RewardGiven;

namespace gameflow {

COMPONENT_CODE(RideRewards)

static constexpr const char* rideScreens = "Ride";

void RegisterEndScreens() {
    ui::RegisterScreens({.name = rideScreens,
                         .defaultScreen = ui::screens::rideEnd,
                         .popUp = ui::screens::rewards,
                         .screens = {{ui::screens::rideEnd, &EndScreenControllerV2::Build, ui::ScreenRow::never},
                                     {ui::screens::rewards, &ui::RewardCollectionCanvas::Build},
                                     {ui::screens::gears, &GearSelectionScreen::Build}}});
}

static Ref<ui::CanvasScreenControllerSO> GetController() { return ui::GetScreenController(rideScreens); }

RideRewards& RideRewards::Add(Scene& scene) {
    SceneObject& interface = scene.AddObject("Ride Screens");
    interface.AddComponent<Canvas>().order = 5; // over the driver's panels
    ui::AddScreenHolders(interface, rideScreens);
    ui::AddFlyAnimations(scene);
    RideRewards& rewards = scene.AddObject("Ride Rewards").AddComponent<RideRewards>();
    rewards.topBar = &career::AddTopBar(scene, GetController());
    rewards.topBar->canvasGroup->Show(false); // until the end
    return rewards;
}

void RideRewards::ShowEndScreen(const EndScreenInput& input) {
    _endScreenInput = input;
    const auto player = PlayerData::Instance();
    topBar->WritePlayerCash(player->cash);
    topBar->WritePlayerGems(player->gems);
    topBar->Open();
    GetController()->UpdateScreen(ui::screens::rideEnd,
                                  ui::ScreenParameter::OpenExclusive().SetSpeed(0.5f).SetData(input));
}

// --- What the player gets ---

void RideRewards::KeepUntilTaken(const EndScreenInput& input) {
    PlayerData::Instance()->unclaimedPay = {.cash = std::max(input.GetRemainingCash(), 0),
                                            .experience = std::max(input.rewardSkillPoints, 0),
                                            .report = DescribeRideComplete(input)};
    PlayerData::Save();
}

int RideRewards::TakeExperience() {
    return std::exchange(_isExperienceTaken, true) ? 0 : GameData::Load()->levelRewardData.rewardSkillPoints;
}

void RideRewards::OnEndScreenOpend() {
    ui::MusicPlayer::Add(GetObject(), ui::MusicPiece::RideEnd, false);
    if (const int experience = TakeExperience(); experience > 0) {
        career::CreditReward(
            {.experience = experience, .alongside = [](PlayerData& player) { player.unclaimedPay.experience = 0; }});
    }
}

// A ride that has cost more than it brought takes nothing.
void RideRewards::Pay(int cash, int experience, const ResourceArg& arg, bool isDoubled) {
    const std::string report = PlayerData::Instance()->unclaimedPay.report;
    career::Reward reward = {.experience = experience, .arg = arg, .alongside = [cash](PlayerData& player) {
                                 player.unclaimedPay = {};
                                 MilestoneManager::OnTaskCompleted.Raise(career::TaskType::EarnCash, cash);
                             }};
    if (cash > 0) {
        reward.amounts = {ItemBuyValueData::Cash(cash)};
    }
    career::CreditReward(reward);
    ReportRideComplete(report, isDoubled, cash);
}

void RideRewards::Credit(int cash, const std::string& itemType, bool isDoubled) {
    Pay(cash, TakeExperience(), ResourceArg::ItemTypeAndID(itemType, std::string(ToText(GameData::Load()->gameMode))),
        isDoubled);
}

static void RememberMissedAd(bool isMissed) {
    StoredSettings::SetInt("EndScreenAd", isMissed ? 1 : 0);
    StoredSettings::Save();
}

// Whatever comes of it, the ride goes on to its pay.
Routine RideRewards::ShowArrivalAd() {
    constexpr int ridesWithout = 2; // this one is counted already
    bool isAtEndScreen = true;
    services::ABTestingManager::Instance().TryGetValue("initertial_ads_endscreen_placement", isAtEndScreen, true);
    if (isAtEndScreen || PlayerData::Instance()->noOfTripFinishCount <= ridesWithout) {
        co_return;
    }
    _isInterstitialShownForEndScreen = true;
    const auto isOver = std::make_shared<bool>(false);
    const auto goOn = [isOver] { *isOver = true; };
    AdController::Instance()->ShowInterstitial(
        RewardGiven::ContinueBtnInterstitial, [goOn](RewardGiven) { goOn(); }, goOn, goOn);
    co_await Until([isOver] { return *isOver; });
}

// --- Once ---

void RideRewards::OnContinueButtonClicked(RewardData data) {
    if (_isRewardTaken || std::exchange(_hasContinued, true)) {
        return;
    }
    _endScreenAnimationRewardData = *data;
    if (_isInterstitialShownForEndScreen || PlayerData::Instance()->noOfTripFinishCount < 2) {
        ContinueButtonClicked(_isInterstitialShownForEndScreen ? RewardGiven::ContinueBtnInterstitial
                                                               : RewardGiven::None);
        return;
    }
    const Ref<RideRewards> self = this; // advertisements outlive scenes
    const auto goOn = [self](RewardGiven placement) {
        if (self) {
            self->ContinueButtonClicked(placement);
        }
    };
    AdController::Instance()->ShowInterstitial(
        RewardGiven::ContinueBtnInterstitial, goOn,
        [goOn] {
            goOn(RewardGiven::None);
            RememberMissedAd(true);
        },
        [goOn] { goOn(RewardGiven::ContinueBtnInterstitial); });
}

void RideRewards::ContinueButtonClicked(RewardGiven rewardGiven) {
    if (std::exchange(_isRewardTaken, true)) {
        return;
    }
    if (rewardGiven == RewardGiven::ContinueBtnInterstitial) {
        RememberMissedAd(false);
    }
    const int before = topBar->GetPlayerCash();
    const int pay = std::max(_endScreenAnimationRewardData.cashAddOn, 0);
    ReportEndScreen("ContinueClicked");
    Credit(pay, "JobFinish", false);
    FlyCash(before, pay);
}

// The way home doesn't depend on the coins: they end silently when others take their place.
void RideRewards::FlyCash(int before, int amount) {
    constexpr float longestFlight = 5.0f; // seconds
    if (amount == 0) {
        RewardClaimed();
        return;
    }
    CallLater(this, longestFlight, [this] { RewardClaimed(); }).SetUnscaled();
    ui::UIAnimationData flight = {.id = "Cash", .startCount = before, .endCount = before + amount};
    if (const auto screen = GetController()->TryGetScreen<EndScreenControllerV2>(ui::screens::rideEnd)) {
        flight.orgin = &screen->continueButton->GetObject();
    }
    flight.onComplete.Add(this, &RideRewards::RewardClaimed);
    Resources::Load<ui::FlyAnimationEventSO>("Events/Fly")->RaiseEvent(flight);
}

// --- Twice as much ---

void RideRewards::OnDoubleCash(RewardData data) {
    if (std::exchange(_isRewardTaken, true)) {
        return;
    }
    RememberMissedAd(false);
    const int before = topBar->GetPlayerCash();
    const int doubled = 2 * std::max(data->cashAddOn, 0);
    ReportEndScreen("DoubleCashClicked");
    Credit(doubled, "DoubleReward", true);
    GetController()->OnScreenClosed.Add(this, &RideRewards::HandleScreenClosed);
    std::vector<ui::RewardData> cards = {
        {.rewardHeader = "Your Reward",
         .rewardType = ui::RewardType::Cash,
         .rewardName = foundation::CashFormatUtility::ToCashFormat(doubled),
         .rewardIcon = ui::GetIcon(ui::Icon::Cash),
         .metaData = {.id = "Cash", .startCount = before, .endCount = before + doubled},
         .isCollectionScreen = true,
         .collectionSound = ui::SoundType::CashCollect}};
    GetController()->UpdateScreen(ui::screens::rewards, ui::ScreenParameter::OpenAndFocus().SetData(std::move(cards)));
}

void RideRewards::HandleScreenClosed(Ref<ui::CanvasScreenIdSO> screenId) {
    if (screenId == ui::screens::rewards.GetId()) {
        GetController()->OnScreenClosed.Remove(this, &RideRewards::HandleScreenClosed);
        RewardClaimed();
    }
}

// --- Home ---

void RideRewards::RewardClaimed() {
    if (!std::exchange(_isGoingHome, true)) {
        ReportEndScreen("RewardClaimed");
        StartRoutine(DelayedLoadMenu());
    }
}

Routine RideRewards::DelayedLoadMenu() {
    co_await RealSeconds(0.75);
    BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(SceneIndex::Menu), -1);
}

} // namespace gameflow
