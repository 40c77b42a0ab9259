/*
 * Turns experience into master levels and pays for each one completed. AddExp runs GainExp, which
 * changes the player's record in one write and calls CompleteLevel for each step, and then
 * Announce, which passes the finished result to the screen and the channels. The table answers
 * what a level takes and brings; the player's level and experience are read from PlayerData on
 * each call and not kept here. The level he was last told of stands apart, in a stored setting,
 * and GetUntoldPay sums the cash between it and the present one.
 */
#include "game/career/levels/LevelSystemSO.h"

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"

#include <algorithm>
#include <array>
#include <limits>
#include <stdexcept>

using analytics::AnalyticsManagerWrapper;
using analytics::ConversionEventArgs;
using analytics::LevelUpEventArgs;
using analytics::ProgressionEventArgs;
using analytics::ProgressionStatus;

namespace career {

DATA_ASSET_CODE(LevelSystemSO)

static constexpr float leastFillAmount = 0.035f;
static constexpr int lastReportedLevel = 10;                     // as a step that advertising was for
static constexpr std::array levelsBeforeNewClasses = {1, 5, 10}; // of buses
static constexpr int levelOfMilestone = 3;

LevelSystemSO& LevelSystemSO::Get() { return *engine::Resources::Load<LevelSystemSO>("Career/Levels"); }

void LevelSystemSO::WhenLoaded() {
    // GetMaxLevel reads the last row without a check, so an empty table has to fail here.
    if (_playerLevelUpDatas.empty()) {
        throw std::invalid_argument("_playerLevelUpDatas: there must be a level");
    }
    int previous = 0;
    for (const PlayerLevelUpData& row : _playerLevelUpDatas) {
        // As previous starts at 0, the first level is at least 1. GetMaxLevel relies on the
        // ascending order, and GainExp on the positive cost: it stops at a level that takes
        // nothing.
        if (row._level <= previous || row._skillPointsRequired < 1) {
            throw std::invalid_argument("_playerLevelUpDatas: levels must ascend, and each take experience");
        }
        previous = row._level;
    }
}

// --- The table ---

const PlayerLevelUpData& LevelSystemSO::Find(int level) const {
    // Static because a reference to it is returned: callers get a row in either case and needn't
    // check for a missing level.
    static constexpr PlayerLevelUpData none = {0, 0, 0, 0, 0, 0};
    const auto row = std::ranges::find(_playerLevelUpDatas, level, &PlayerLevelUpData::_level);
    return row != _playerLevelUpDatas.end() ? *row : none;
}

int LevelSystemSO::GetMaxLevel() const { return _playerLevelUpDatas.back()._level; }

int LevelSystemSO::GetCumulativeXPFor(int level) const {
    int sum = 0;
    for (const PlayerLevelUpData& row : _playerLevelUpDatas) {
        // The row of the level itself counts too: with 100 for level 1 and 150 for level 2, level
        // 2 gives 250.
        sum += row._level <= level ? row._skillPointsRequired : 0;
    }
    return sum;
}

// --- The player ---

int LevelSystemSO::GetCurrentGameLevel() const { return PlayerData::Instance()->gameLevel; }

int LevelSystemSO::GetCurrentExp() const { return PlayerData::Instance()->gameExp; }

float LevelSystemSO::GetCurrentFillAmount() const {
    const int required = GetCurrentLevelXP();
    // Cast so that it isn't a division of whole numbers. 20 of 1000 gives 0.02, which the clamp
    // raises to 0.035.
    const float share = required > 0 ? static_cast<float>(GetCurrentExp()) / static_cast<float>(required) : 0.0f;
    return std::clamp(share, leastFillAmount, 1.0f);
}

int LevelSystemSO::GetNextLevel() const { return std::min(GetCurrentGameLevel() + 1, GetMaxLevel()); }

int LevelSystemSO::GetTotalXPSpent() const {
    // Only completed levels count in full, hence the level before: at level 3 with 40 experience,
    // after levels of 100 and 150, it is 290.
    return GetCumulativeXPFor(std::max(GetCurrentGameLevel() - 1, 0)) + GetCurrentExp();
}

// --- Gaining experience ---

bool LevelSystemSO::AddExp(int exp, bool openLevelupScreen, const std::string& source) {
    const ExpAddEventData gained = GainExp(exp, source);
    Announce(gained, openLevelupScreen);
    return gained.isLevelUp;
}

ExpAddEventData LevelSystemSO::GainExp(int exp, const std::string& source) {
    ExpAddEventData gained;
    PlayerData::InOneWrite([&] {
        const auto player = PlayerData::Instance();
        // Stands if no level is gained: prevLevel and nexLevel are then equal.
        gained.prevLevel = player->gameLevel;
        // In 64 bits, since the sum of two large ints could overflow.
        std::int64_t experience = std::int64_t(player->gameExp) + exp;
        while (true) {
            // Read anew in each round, as CompleteLevel has changed the level. From level 1 with
            // 90 experience, 200 more and costs of 100 and 150: 290 leaves 190 at level 2, then 40
            // at level 3, so prevLevel is 2 and nexLevel 3.
            const int required = GetLevelExp(player->gameLevel);
            if (required < 1 || experience < required) {
                break; // a level that the table lacks can't be completed
            }
            gained.isLevelUp = true;
            gained.prevLevel = player->gameLevel;
            experience -= required;
            CompleteLevel(player->gameLevel, source);
        }
        // A negative exp can bring the experience down to 0, but takes no level away.
        player->gameExp = static_cast<std::int32_t>(
            std::clamp<std::int64_t>(experience, 0, std::numeric_limits<std::int32_t>::max()));
        gained.nexLevel = player->gameLevel;
    });
    return gained;
}

void LevelSystemSO::CompleteLevel(int level, const std::string& source) {
    const auto player = PlayerData::Instance();
    // The last level leads to itself: it can be completed again, and brings its cash each time.
    const int reached = std::min(level + 1, GetMaxLevel());
    auto& analytics = AnalyticsManagerWrapper::GetInstance();
    if (std::ranges::count(levelsBeforeNewClasses, level) > 0) {
        _newTrucks->SetHasNotification(true);
    }
    if (level == levelOfMilestone) {
        MilestoneManager::OnTaskCompleted.Raise(TaskType::MasterLevel, 1);
    }
    const std::string completedName = "Master_" + std::to_string(level);
    analytics.LogEvent(ProgressionEventArgs::Log(ProgressionStatus::Complete, "LevelUp", completedName, source));
    // Set before the cash is paid and OnLevelCompleted is raised, so that listeners find the new
    // level. The loop in GainExp goes on from it too.
    player->gameLevel = reached;
    if (reached <= lastReportedLevel) {
        analytics.LogEvent(ConversionEventArgs::Log("master_level_complete_" + std::to_string(reached)));
    }
    analytics.LogEvent(
        ProgressionEventArgs::Log(ProgressionStatus::Start, "LevelUp", "Master_" + std::to_string(reached), source));
    analytics.LogEvent(LevelUpEventArgs{.newLevel = reached,
                                        .source = "xp",
                                        .daysSinceInstall = PlayerData::GetDaysSinceInstall(),
                                        .lifetimeRides = player->noOfTripFinishCount});
    _newCargo->SetHasNotification(true);
    // Pays for the level left behind, not for the one reached; GetUntoldPay counts by the same
    // rule.
    CurrencyHelper::Add({ItemBuyValueData::Cash(GetCashRewardForLevel(level))},
                        ResourceArg::ItemTypeAndID("LevelUp", completedName));
    OnLevelCompleted.Raise(reached);
}

void LevelSystemSO::Announce(ExpAddEventData gained, bool openLevelupScreen) {
    gained.shouldOpenLevelupScreen = openLevelupScreen;
    const auto data = std::make_shared<ExpAddEventData>(gained);
    // Handed over even if the screen isn't to open now, so that the data is there when it opens
    // later.
    if (gained.isLevelUp && _screenController) {
        _screenController->SetCustomScreenData(ui::screens::levelUp, gained);
    }
    // With false, neither channel hears of the gain from here.
    if (!openLevelupScreen) {
        return;
    }
    _onExpAdded->RaiseEvent(data);
    if (gained.isLevelUp) {
        if (_screenController) {
            _screenController->UpdateScreen(ui::screens::levelUp, ui::ScreenParameter::OpenExclusive().SetData(gained));
        }
        _onLevelUp->RaiseEvent(data);
    }
}

static constexpr const char* toldLevel = "ToldLevel";

int LevelSystemSO::GetToldLevel() { return engine::StoredSettings::GetInt(toldLevel, 1); }

void LevelSystemSO::SetToldLevel(int level) {
    engine::StoredSettings::SetInt(toldLevel, level);
    engine::StoredSettings::Save();
}

int LevelSystemSO::GetUntoldPay() const {
    int cash = 0;
    // The present level isn't completed and doesn't count: told of 3 and now at 5, he gets the sum
    // of levels 3 and 4.
    for (int level = GetToldLevel(); level < GetCurrentGameLevel(); ++level) {
        cash += GetCashRewardForLevel(level);
    }
    return cash;
}

void LevelSystemSO::NotifyLevelUIChanged(int previousLevel) {
    const int level = GetCurrentGameLevel();
    // Goes out on the experience channel alone, with shouldOpenLevelupScreen left false; nothing
    // is paid here.
    _onExpAdded->RaiseEvent(std::make_shared<ExpAddEventData>(
        ExpAddEventData{.isLevelUp = previousLevel < level, .prevLevel = previousLevel, .nexLevel = level}));
}

} // namespace career
