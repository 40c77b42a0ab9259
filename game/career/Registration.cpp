#include "game/foundation/Registration.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/SessionClock.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/reports/StandardParameters.h"
#include "game/career/CareerCommands.h"
#include "game/career/CareerScreens.h"
#include "game/career/currencies/Sale.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/player/AvatarInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/PopUpController.h"
#include "game/ui/widgets/PlayerLevelLock.h"

#include <algorithm>

using foundation::CallOnRaise;
using foundation::GameEventSO;

namespace career {

static void AnswerReports() {
    analytics::StandardParameters::askPlayer = [] {
        return analytics::PlayerStanding{PlayerData::GetSessionNumber(), PlayerData::Instance()->gameLevel,
                                         PlayerData::GetDaysSinceInstallForAnalytics()};
    };
    analytics::SessionClock::askProgress = [] {
        const auto player = PlayerData::Instance();
        return analytics::SessionProgress{player->noOfTripFinishCount, player->cash};
    };
}

static void AnswerLevelLocks() {
    ui::ReachedLevels::askPlayer = [] { return PlayerData::Instance()->gameLevel; };
}

static void CountWatchedAds() {
    [[maybe_unused]] static const engine::Token listener = services::AdController::OnRewardAdWatched.Add([] {
        ++PlayerData::Instance()->lifeTimeAdWatched;
        PlayerData::Save();
    });
}

static void ReportSales() {
    [[maybe_unused]] static const engine::Token listener = Sale::OnTried.Add([](const Sale& sale) {
        if (sale.missing == 0 && sale.notes.task) {
            MilestoneManager::OnTaskCompleted.Raise(*sale.notes.task, sale.notes.taskAmount);
        } else if (sale.missing > 0 && !sale.notes.context.empty()) {
            const auto player = PlayerData::Instance();
            analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::InsufficientFundsEventArgs{
                .context = sale.notes.context,
                .currencyType = engine::ToLower(engine::ToText(sale.price.itemBuyValue)),
                .cashBalance = player->cash,
                .shortfall = sale.missing,
                .masterLevel = player->gameLevel});
        }
    });
}

// Keys would have begun on its Yes.
static void FindUnmarkedSales() {
    [[maybe_unused]] static const engine::Token listener = Sale::OnTried.Add([](const Sale& sale) {
        if (sale.missing == 0 && sale.price.buyingValue > 0 && ui::PopUpController::isAnswerFree) {
            foundation::GameDebug::LogError("A pop-up without a price has sold " + sale.arg.itemType +
                                            ": see PopUpData::SetPrice");
        }
    });
}

// What the player's own record knows of earlier days.
static void AnswerMilestones() {
    const auto add = [](TaskType type, int (*count)(const PlayerData&)) {
        MilestoneManager::TaskResolvers[type] = [count] { return count(*PlayerData::Instance()); };
    };
    add(TaskType::CompleteJob, [](const PlayerData& player) { return player.noOfTripFinishCount; });
    add(TaskType::CompleteQuickJob, [](const PlayerData& player) { return player.noOfQuickJobsFinished; });
    add(TaskType::CompleteFreightJob, [](const PlayerData& player) { return player.GetFinishedContracts(); });
    add(TaskType::FollowUs, [](const PlayerData& player) {
        return static_cast<int>(std::ranges::count(player.socialMediaSaveData, true, &SocialMediaSaveData::hasJoined));
    });
    MilestoneManager::TaskResolvers[TaskType::ClaimDailyReward] = [] {
        return DailyRewardSaveData::Instance()->dayToBeClaimed > DayIndex::None ? 1 : 0;
    };
    MilestoneManager::TaskResolvers[TaskType::RestStopCommision] = [] { // permits have no kind of their own
        return std::ranges::all_of(StatePermitData::Instance()->statePermitVerifierDatas,
                                   &StatePermitVerifier::isBought)
                   ? 1
                   : 0;
    };
    add(TaskType::MasterLevel, [](const PlayerData& player) { return player.gameLevel >= 3 ? 1 : 0; });
    MilestoneManager::Start();
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AnswerReports), STEP(AnswerLevelLocks), STEP(CountWatchedAds), STEP(AnswerMilestones),
                       STEP(ReportSales), STEP(FindUnmarkedSales), STEP(LiveEventSystemSO::Start),
                       STEP(AddCareerCommands), STEP(AvatarInfo::Register), STEP(RegisterCareerScene)},
    .beforeSplash = {STEP(PlayerData::CountThisStart)}, // the first reports tell it
    .channels = {CallOnRaise<GameEventSO, &ui::PlayerLevelLockEvent::OnGameLoaded>("Events/Menu/DataLoaded"),
                 CallOnRaise<foundation::GameEvent_XPAddEvent, &ui::PlayerLevelLockEvent::OnLevelUp>(
                     "Events/Career/LevelUp")},
};

} // namespace career
