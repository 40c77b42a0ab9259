#include "game/career/event/LiveEvent.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/maths/Maths.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/RewardEvents.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/CollectionExtension.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/ui/Icons.h"

#include <algorithm>
#include <stdexcept>
#include <tuple>

using engine::DateTime;
using engine::WallClock;

namespace career {

DATA_ASSET_CODE(LiveEventSystemSO)

LiveEventSystemSO& LiveEventSystemSO::Get() { return *engine::Resources::Load<LiveEventSystemSO>("Career/LiveEvent"); }

void LiveEventSystemSO::WhenLoaded() {
    if (eventNames.empty() || levels.empty()) {
        throw std::invalid_argument("an event needs a name and levels");
    }
}

void LiveEventSystemSO::Start() {
    [[maybe_unused]] static const engine::Token listener =
        MilestoneManager::OnTaskCompleted.Add([](TaskType type, int amount) { Get().CountTask(type, amount); });
}

// Counted from the year 0.
static int GetMonth(const DateTime& date) { return date.GetYear() * 12 + date.GetMonth() - 1; }

// --- The record ---

// The list of one device, with what was done for its tasks on the other one, too. What the other one needed more for
// isn't done by that alone: it takes a little more here, which then pays.
static void TakeOverProgress(std::vector<LiveEventTaskData>& tasks, const std::vector<LiveEventTaskData>& others) {
    for (LiveEventTaskData& task : tasks) {
        const auto known = std::ranges::find(others, task.id, &LiveEventTaskData::id);
        if (known == others.end() || task.progressState == ProgressState::Collected) {
            continue;
        }
        const bool isPaid = known->progressState == ProgressState::Collected;
        const int most = isPaid ? task.totalTaskPointsNeeded : task.totalTaskPointsNeeded - 1;
        const int best = std::max(task.totalTaskPointsCollected, known->totalTaskPointsCollected);
        task.progressState = known->progressState;
        task.totalTaskPointsCollected = isPaid ? most : std::min(best, most);
    }
}

// Who is farther up the ladder has drawn from more of them.
static bool HasBetterTasks(const LiveEventStand& one, const LiveEventStand& other) {
    const auto getKey = [](const LiveEventTaskData& task) { return std::pair(task.id, task.totalTaskPointsNeeded); };
    const auto getPosition = [](const LiveEventStand& stand) {
        return std::tuple(stand.taskDay, stand.currentLevel, stand.currentLevelXp);
    };
    return getPosition(one) != getPosition(other)
               ? getPosition(one) > getPosition(other)
               : std::ranges::lexicographical_compare(one.tasks, other.tasks, {}, getKey, getKey);
}

void LiveEventStand::Merge(const LiveEventStand& other) {
    std::vector<LiveEventTaskData> others = other.tasks;
    if (HasBetterTasks(other, *this)) {
        std::swap(tasks, others);
    }
    if (taskDay == other.taskDay) {
        TakeOverProgress(tasks, others);
    }
    taskDay = std::max(taskDay, other.taskDay);
    month = other.month;
    if (std::tie(currentLevel, currentLevelXp) < std::tie(other.currentLevel, other.currentLevelXp)) {
        currentLevel = other.currentLevel;
        currentLevelXp = other.currentLevelXp;
    }
    for (const LiveEventLevelData& level : other.levelSaveDatas) {
        const auto known = std::ranges::find(levelSaveDatas, level.levelId, &LiveEventLevelData::levelId);
        if (known == levelSaveDatas.end()) {
            levelSaveDatas.push_back(level);
        } else {
            known->progressState = std::max(known->progressState, level.progressState);
        }
    }
    std::ranges::sort(levelSaveDatas, {}, &LiveEventLevelData::levelId);
}

void LiveEventData::Add(const LiveEventStand& stand) {
    constexpr std::size_t mostOthers = 12;
    if (stand.month == month) {
        return Merge(stand);
    }
    if (stand.month == 0) { // there was none yet
        return;
    }
    otherMonths[stand.month].Merge(stand);
    if (otherMonths.size() > mostOthers) {
        otherMonths.erase(otherMonths.begin()); // the earliest
    }
}

void LiveEventData::ValidateOnlineData(const LiveEventData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    LiveEventData& own = *Instance();
    foundation::CollectionExtension::AddMissing(own.unlockedCabinProps, cloudCopy->unlockedCabinProps);
    for (const auto& [month, stand] : cloudCopy->otherMonths) {
        own.Add(stand);
    }
    own.Add(*cloudCopy);
    if (own.month < cloudCopy->month && cloudCopy->month <= GetMonth(WallClock::GetNow())) {
        LiveEventSystemSO::Get().GoTo(cloudCopy->month);
    }
    Save();
    LiveEventSystemSO::OnChanged.Raise();
}

bool LiveEventData::IsCabinPropUnlocked(std::string_view prop) {
    return std::ranges::count(Instance()->unlockedCabinProps, prop) > 0;
}

// --- Its time ---

static DateTime GetUsualEnd(int month, int lastDay) {
    return DateTime::FromDate(month / 12, month % 12 + 1, lastDay + 1, 0, 0, 0, engine::ClockKind::Local);
}

// It may be lengthened from afar, by so much that the next month's still finds its time.
static int GetExtraDays() {
    constexpr int mostExtraDays = 20;
    int days = 0;
    services::ABTestingManager::Instance().TryGetValue("live_event_extra_days", days, 0);
    return std::clamp(days, 0, mostExtraDays);
}

void LiveEventSystemSO::ExtendEvent(DateTime newEnd) const {
    const auto record = LiveEventData::Instance();
    if (!record->eventName.empty() && newEnd > record->endDate && newEnd > WallClock::GetNow()) {
        record->endDate = newEnd;
        LiveEventData::Save();
        OnChanged.Raise();
    }
}

void LiveEventSystemSO::Refresh() {
    const DateTime now = WallClock::GetNow();
    if (now.GetDay() <= lastDay) {
        GoTo(GetMonth(now));
    }
    const int month = LiveEventData::Instance()->month;
    if (const int extraDays = GetExtraDays(); extraDays > 0 && month > 0) {
        ExtendEvent(GetUsualEnd(month, lastDay).AddDays(extraDays));
    }
    const bool isNewDay = LiveEventData::Instance()->taskDay < now.GetDay(); // a clock that is set back brings no task
    if (IsRunning() && isNewDay) {
        RegenerateTask();
    }
}

void LiveEventSystemSO::Begin(double days) {
    const DateTime now = WallClock::GetNow();
    GoTo(GetMonth(now));
    const auto record = LiveEventData::Instance();
    static_cast<LiveEventStand&>(*record) = {.month = record->month};
    record->endDate = now.AddDays(days);
    RegenerateTask();
    OnChanged.Raise();
}

void LiveEventSystemSO::GoTo(int month) {
    const auto record = LiveEventData::Instance();
    if (month == record->month) {
        return;
    }
    for (const LiveEventLevelSO& level : levels) {
        Collect(level.levelId); // what he has reached and not looked at
    }
    LiveEventStand stand = record->otherMonths[month];
    stand.month = month;
    record->otherMonths.erase(month);
    std::swap<LiveEventStand>(*record, stand);
    record->Add(stand); // the one that he leaves
    record->eventName =
        engine::Format("{0} {1}", eventNames[static_cast<std::size_t>(month) % eventNames.size()], month / 12);
    record->endDate = GetUsualEnd(month, lastDay);
    LiveEventData::Save();
}

bool LiveEventSystemSO::IsRunning() const {
    return LiveEventData::Instance()->month == GetMonth(WallClock::GetNow()) && GetTimeLeft().ticks > 0;
}

engine::TimeSpan LiveEventSystemSO::GetTimeLeft() const {
    return LiveEventData::Instance()->endDate - WallClock::GetNow();
}

// --- The ladder ---

const LiveEventLevelSO& LiveEventSystemSO::GetCurrentLevel() const {
    const auto level = std::ranges::find(levels, LiveEventData::Instance()->currentLevel, &LiveEventLevelSO::levelId);
    return level != levels.end() ? *level : levels.front();
}

ProgressState LiveEventSystemSO::GetLevelState(int levelId) const {
    const auto record = LiveEventData::Instance();
    const auto state = std::ranges::find(record->levelSaveDatas, levelId, &LiveEventLevelData::levelId);
    return state != record->levelSaveDatas.end() ? state->progressState : ProgressState::NotStarted;
}

void LiveEventSystemSO::SetLevelState(int levelId, ProgressState state) {
    const auto record = LiveEventData::Instance();
    const auto known = std::ranges::find(record->levelSaveDatas, levelId, &LiveEventLevelData::levelId);
    if (known != record->levelSaveDatas.end()) {
        known->progressState = state;
    } else {
        record->levelSaveDatas.push_back({levelId, state});
    }
}

bool LiveEventSystemSO::IsCompleted() const { return GetLevelState(levels.back().levelId) >= ProgressState::Completed; }

float LiveEventSystemSO::GetPosition() const {
    const int first = levels.front().levelId;
    const int last = levels.back().levelId;
    return last > first ? engine::Clamp01(static_cast<float>(GetCurrentLevel().levelId - first) /
                                          static_cast<float>(last - first))
                        : 0.0f;
}

int LiveEventSystemSO::GetPointsNeeded() const {
    return IsCompleted() ? 0 : std::max(GetCurrentLevel().xpCount - LiveEventData::Instance()->currentLevelXp, 0);
}

float LiveEventSystemSO::GetLevelShare() const {
    return 1.0f - static_cast<float>(GetPointsNeeded()) / static_cast<float>(GetCurrentLevel().xpCount);
}

bool LiveEventSystemSO::HasRewardToCollect() const {
    return std::ranges::count(LiveEventData::Instance()->levelSaveDatas, ProgressState::Completed,
                              &LiveEventLevelData::progressState) > 0;
}

int LiveEventSystemSO::GetPointsFor(float stars) const {
    return IsRunning() ? engine::RoundToInt(stars * static_cast<float>(pointsAStar)) : 0;
}

void LiveEventSystemSO::AddEventPoints(int points) {
    if (!IsRunning() || points <= 0) {
        return;
    }
    const auto record = LiveEventData::Instance();
    record->currentLevelXp += points;
    while (!IsCompleted() && record->currentLevelXp >= GetCurrentLevel().xpCount) {
        const LiveEventLevelSO& reached = GetCurrentLevel();
        SetLevelState(reached.levelId, ProgressState::Completed);
        if (&reached != &levels.back()) {
            record->currentLevelXp -= reached.xpCount;
            record->currentLevel = (&reached + 1)->levelId;
            SetLevelState(record->currentLevel, ProgressState::InProgress);
        }
    }
    LiveEventData::Save();
    OnChanged.Raise();
}

// Larger amounts go in steps.
static int RoundToStep(float amount) {
    const int step = amount <= 5.0f ? 1 : amount < 25.0f ? 5 : 10;
    return step == 1 ? static_cast<int>(amount) : step * engine::RoundToInt(amount / static_cast<float>(step));
}

int LiveEventSystemSO::GetLevelUpGemValue() const {
    return RoundToStep(engine::Lerp(static_cast<float>(mostGems), static_cast<float>(leastGems), GetLevelShare()));
}

std::vector<ui::RewardData> LiveEventSystemSO::Collect(int levelId) {
    const auto level = std::ranges::find(levels, levelId, &LiveEventLevelSO::levelId);
    if (level == levels.end() || GetLevelState(levelId) != ProgressState::Completed) {
        return {};
    }
    const std::string& name = LiveEventData::Instance()->eventName;
    Reward reward = {.arg = ResourceArg::ItemTypeAndID("LiveEvent", name), .alongside = [&](PlayerData&) {
                         LiveEventData::InOneWrite([&] {
                             SetLevelState(levelId, ProgressState::Collected);
                             if (!level->reward.cabinProp.empty()) {
                                 LiveEventData::Instance()->unlockedCabinProps.push_back(level->reward.cabinProp);
                             }
                         });
                     }};
    if (level->reward.valueData.IsValid()) {
        reward.amounts = {level->reward.valueData};
    }
    if (!level->reward.truckID.empty()) {
        reward.things = {{GiftKind::Bus, level->reward.truckID}};
    }
    Credited credited = CreditReward(reward);
    if (!level->reward.cabinProp.empty()) {
        credited.cards.push_back({.rewardHeader = "Your Reward",
                                  .rewardType = ui::RewardType::Consumable,
                                  .rewardName = level->reward.dispalyName,
                                  .rewardDescription = "For the cabins of all your buses",
                                  .rewardIcon = ui::GetIcon(ui::Icon::Gift)});
    }
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::LiveEventLevelUpEventArgs{.eventId = name, .eventLevel = levelId});
    OnChanged.Raise();
    return credited.cards;
}

// --- Tasks ---

const LiveEventTaskSO* LiveEventSystemSO::TryGetTask(std::string_view id) const {
    const auto task = std::ranges::find(tasks, id, &LiveEventTaskSO::id);
    return task != tasks.end() ? &*task : nullptr;
}

// Each at most once; fewer where not enough are open yet.
void LiveEventSystemSO::RegenerateTask() const {
    std::vector<const LiveEventTaskSO*> open;
    for (const LiveEventTaskSO& task : tasks) {
        if (task.taskSpawnRate <= GetPosition()) {
            open.push_back(&task);
        }
    }
    const auto record = LiveEventData::Instance();
    record->tasks.clear();
    const int day = WallClock::GetNow().GetDay();
    engine::Random random(
        static_cast<std::uint64_t>(32 * record->month + day)); // the same on all devices that know how far he is
    while (!open.empty() && static_cast<int>(record->tasks.size()) < maxActiveTasks) {
        const int i = random.Range(0, static_cast<int>(open.size()));
        const LiveEventTaskSO& task = *open[static_cast<std::size_t>(i)];
        const auto needed = static_cast<float>(random.Range(task.fewest, task.most + 1));
        record->tasks.push_back({.id = task.id, .totalTaskPointsNeeded = std::max(RoundToStep(needed), 1)});
        open.erase(open.begin() + i);
    }
    record->taskDay = day;
    LiveEventData::Save();
}

void LiveEventSystemSO::CountTask(TaskType type, int amount) {
    if (!IsRunning()) {
        return;
    }
    int points = 0;
    bool isCounted = false;
    for (LiveEventTaskData& active : LiveEventData::Instance()->tasks) {
        const LiveEventTaskSO* task = TryGetTask(active.id);
        if (!task || task->taskType != type || active.progressState != ProgressState::InProgress) {
            continue;
        }
        isCounted = true;
        active.totalTaskPointsCollected =
            std::min(active.totalTaskPointsCollected + std::max(amount, 0), active.totalTaskPointsNeeded);
        if (active.totalTaskPointsCollected >= active.totalTaskPointsNeeded) {
            active.progressState = ProgressState::Collected;
            points += task->rewardPoint;
        }
    }
    if (points > 0) {
        AddEventPoints(points); // saves it, too
    } else if (isCounted) {
        LiveEventData::Save();
    }
}

} // namespace career
