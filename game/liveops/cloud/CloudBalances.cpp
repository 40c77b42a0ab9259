#include "game/liveops/cloud/CloudBalances.h"

#include "game/career/levels/LevelSystemSO.h"
#include "game/career/player/PlayerData.h"

#include <algorithm>
#include <limits>

using career::LevelSystemSO;
using career::PlayerData;

namespace liveops {

static constexpr std::int32_t PlayerData::* balances[] = {&PlayerData::cash,
                                                          &PlayerData::gems,
                                                          &PlayerData::keys,
                                                          &PlayerData::noOfTripFinishCount,
                                                          &PlayerData::noOfJobFinished,
                                                          &PlayerData::noOfQuickJobsFinished,
                                                          &PlayerData::noOfCustomTripFinished,
                                                          &PlayerData::lifeTimeAdWatched};
static constexpr std::size_t experience = std::size(balances); // its place behind them: levels follow from it

static std::int64_t GetAt(const std::vector<std::int32_t>& values, std::size_t index) {
    return index < values.size() ? values[index] : 0;
}

// Of the one that is left out, only what it began with counts.
static std::int64_t SumOf(const CloudShares& all, std::size_t value, const std::string& leftOut = {}) {
    std::int64_t first = 0;
    std::int64_t sum = 0;
    for (const CloudShare& share : all) {
        first = std::max(first, GetAt(share.first, value));
        sum += share.installation != leftOut ? GetAt(share.values, value) - GetAt(share.first, value) : 0;
    }
    return first + sum;
}

// Without one, as before the first copy, the sums say nothing of what this installation has.
static bool HasShare(const CloudShares& all, const std::string& installation) {
    return std::ranges::count(all, installation, &CloudShare::installation) > 0;
}

static std::int32_t ToBalance(std::int64_t value) {
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(value, 0, std::numeric_limits<std::int32_t>::max()));
}

std::vector<std::int32_t> CloudBalances::Get() {
    std::vector<std::int32_t> values;
    for (const auto balance : balances) {
        values.push_back((*PlayerData::Instance()).*balance);
    }
    values.push_back(LevelSystemSO::Get().GetTotalXPSpent());
    return values;
}

void CloudBalances::CountOwnShare(CloudShare& own, const CloudShares& all) {
    own.values.clear();
    const std::vector<std::int32_t> here = Get();
    for (std::size_t i = 0; i < here.size(); ++i) {
        const std::int64_t value = here[i] - SumOf(all, i, own.installation) + GetAt(own.first, i);
        own.values.push_back(static_cast<std::int32_t>(std::clamp<std::int64_t>(
            value, std::numeric_limits<std::int32_t>::min(), std::numeric_limits<std::int32_t>::max())));
    }
}

void CloudBalances::KeepOwnShare(CloudShares& all, const CloudShare& own) {
    CloudShare* now = FindShare(all, own.installation);
    for (std::size_t i = 0; now && i < std::min(own.values.size(), now->values.size()); ++i) {
        now->values[i] = std::max(now->values[i], own.values[i]);
    }
}

void CloudBalances::Set(const CloudShares& all, const PlayerData* least) {
    for (std::size_t i = 0; i < std::size(balances); ++i) {
        const std::int32_t sum = ToBalance(SumOf(all, i));
        (*PlayerData::Instance()).*balances[i] = least ? std::max(sum, least->*balances[i]) : sum;
    }
}

void CloudBalances::AddOthersExperience(const CloudShares& all) {
    LevelSystemSO& levels = LevelSystemSO::Get();
    const std::int64_t most = levels.GetCumulativeXPFor(levels.GetMaxLevel()) - 1;
    const std::int64_t missing = std::min(SumOf(all, experience), most) - levels.GetTotalXPSpent();
    if (missing > 0) {
        levels.GainExp(ToBalance(missing), "Cloud");
    } else if (levels.GetCurrentGameLevel() == levels.GetMaxLevel() && HasShare(all, GetInstallation())) {
        PlayerData::Instance()->gameExp = ToBalance(levels.GetCurrentExp() + missing);
    }
}

void CloudBalances::Restore(const CloudShares& all) {
    const std::vector<std::int32_t> since = Get();
    PlayerData::InOneWrite([&] {
        AddOthersExperience(all); // its levels were paid
        for (std::size_t i = 0; i < std::size(balances); ++i) {
            (*PlayerData::Instance()).*balances[i] = ToBalance(SumOf(all, i) + since[i]);
        }
    });
}

bool CloudBalances::Forgive(CloudShares& all) {
    CloudShare forgiven{.installation = "forgiven"};
    const CloudShare* known = FindShare(all, forgiven.installation);
    std::int64_t debts = 0;
    std::int64_t total = 0;
    for (std::size_t i = 0; i < std::size(balances); ++i) {
        const std::int64_t debt = std::max<std::int64_t>(-SumOf(all, i), 0);
        forgiven.values.push_back(ToBalance((known ? GetAt(known->values, i) : 0) + debt));
        debts += debt;
        total += forgiven.values.back();
    }
    if (debts == 0) {
        return false;
    }
    forgiven.count = static_cast<std::int32_t>(std::min<std::int64_t>(total, CloudShare::mostWrites)); // it only grows
    SetShare(all, std::move(forgiven));
    return true;
}

bool CloudBalances::Match(const PlayerData& player, const CloudShares& all) {
    for (std::size_t i = 0; i < std::size(balances); ++i) {
        if (player.*balances[i] != ToBalance(SumOf(all, i))) {
            return false;
        }
    }
    return true;
}

} // namespace liveops
