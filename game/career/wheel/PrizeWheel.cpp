#include "game/career/wheel/PrizeWheel.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/RewardEvents.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/time/SteadyClock.h"

#include <algorithm>
#include <array>

using foundation::SteadyClock;

namespace career {

DATA_ASSET_CODE(PrizeWheel)

const PrizeWheel& PrizeWheel::Get() { return *engine::Resources::Load<PrizeWheel>("Career/PrizeWheel"); }

int PrizeWheel::FindWinner(double share) const {
    double all = 0.0;
    for (const WheelPiece& piece : wheelPieces) {
        all += std::max(piece.Chance, 0.0f);
    }
    double left = share * all;
    int last = 0;
    for (int i = 0; i < static_cast<int>(wheelPieces.size()); ++i) {
        const double chance = wheelPieces[static_cast<std::size_t>(i)].Chance;
        if (chance <= 0.0) {
            continue;
        }
        last = i;
        left -= chance;
        if (left < 0.0) {
            break;
        }
    }
    return last;
}

int PrizeWheel::GetBest() const {
    const auto getCash = [](const WheelPiece& piece) {
        return piece.itemBuyValueData.itemBuyValue == ItemBuyValue::Cash ? piece.itemBuyValueData.buyingValue : 0;
    };
    return static_cast<int>(std::ranges::max_element(wheelPieces, {}, getCash) - wheelPieces.begin());
}

static void Report(int spinsLeft) {
    constexpr std::array<const char*, 6> numbers = {"sixth", "fifth", "fourth", "third", "second", "first"};
    const int day = PlayerData::GetDaysSinceInstall() % 7 + 1;
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::SpinInitiatedEventArgs{
        .spinNumber = spinsLeft >= 1 && spinsLeft <= 6 ? numbers[static_cast<std::size_t>(spinsLeft - 1)] : "first",
        .action = "spin",
        .day = "day_" + std::to_string(day)});
}

PrizeWheel::Prize PrizeWheel::Spin() const {
    Report(PlayerData::Instance()->remainingSpinCount);
    const int winner = FindWinner(engine::Random::Shared().Range(0.0f, 1.0f));
    const ItemBuyValueData prize = wheelPieces.at(static_cast<std::size_t>(winner)).itemBuyValueData;
    Credited credited =
        CreditReward({.amounts = {prize}, .arg = ResourceArg::ItemType("Spinner"), .alongside = [](PlayerData& player) {
                          player.remainingSpinCount = std::max(0, player.remainingSpinCount - 1);
                      }});
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::RewardGrantedEventArgs{.rewardSource = "spin",
                                          .rewardType = prize.itemBuyValue == ItemBuyValue::Gems ? "gem" : "cash",
                                          .rewardAmount = static_cast<double>(prize.buyingValue)});
    return {winner, std::move(credited.cards)};
}

engine::TimeSpan PrizeWheel::GetWait() {
    return PlayerData::Instance()->spinnerExhaustedDateTime.GetDate() - SteadyClock::GetUtcNow().AddDays(-1);
}

bool PrizeWheel::RefreshDailySpins(engine::Ref<ui::NotificationDataSO> badge) {
    if (GetWait().ticks > 0) {
        return false;
    }
    const auto player = PlayerData::Instance();
    player->spinnerExhaustedDateTime = SteadyClock::GetUtcNow();
    player->remainingSpinCount = spinsADay;
    PlayerData::Save();
    if (badge) {
        badge->SetCount(spinsADay);
    }
    return true;
}

} // namespace career
