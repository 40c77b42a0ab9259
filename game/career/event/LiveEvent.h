#pragma once
// LiveEventSystemSO: an event in the first week of each month: a player who drives well gathers points, and climbs a
// ladder of levels that each hold a reward. It is the data asset "Career/LiveEvent", which tools/make-career-tables
// writes.
//
//   LiveEventSystemSO::Get().AddEventPoints(45);        // nothing while there is none
//   const auto cards = LiveEventSystemSO::Get().Collect(level); // once
//
// LiveEventData: how far the player has come in the present one, and what he keeps of earlier ones.

#include "engine/assets/DataAsset.h"
#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/career/milestones/TaskType.h"
#include "game/foundation/saving/SaveRecord.h"

#include <map>
#include <string>
#include <vector>

namespace ui {
struct RewardData;
}

namespace career {

GAME_ENUM(ProgressState, int, NotStarted, InProgress, Completed, Collected)

// One of the three.
struct LiveEventRewardSO {
    std::string dispalyName;
    ItemBuyValueData valueData;
    std::string truckID;   // a bus of the catalogue
    std::string cabinProp; // a trinket, for all his buses
    RECORD(LiveEventRewardSO, dispalyName, valueData, truckID, cabinProp)
};

struct LiveEventLevelSO {
    std::int32_t levelId = 1;
    std::int32_t xpCount = 40; // points from the level before
    LiveEventRewardSO reward;
    RECORD(LiveEventLevelSO, levelId, xpCount, reward)
};

// What he can do for more points. A few are drawn each day.
struct LiveEventTaskSO {
    std::string id;
    std::string taskDescription; // "Drive {0}Km"
    TaskType taskType = TaskType::CompleteJob;
    float taskSpawnRate = 0.0f; // how far up the ladder it begins to be drawn, 0..1
    std::int32_t fewest = 1;
    std::int32_t most = 1;
    std::int32_t rewardPoint = 10;
    RECORD(LiveEventTaskSO, id, taskDescription, taskType, taskSpawnRate, fewest, most, rewardPoint)
};

struct LiveEventTaskData {
    std::string id;
    std::int32_t totalTaskPointsCollected = 0;
    std::int32_t totalTaskPointsNeeded = 1;
    ProgressState progressState = ProgressState::InProgress;
    RECORD(LiveEventTaskData, id, totalTaskPointsCollected, totalTaskPointsNeeded, progressState)
};

struct LiveEventLevelData {
    std::int32_t levelId = 0;
    ProgressState progressState = ProgressState::NotStarted;
    RECORD(LiveEventLevelData, levelId, progressState)
};

// How far he has come in the event of one month.
struct LiveEventStand {
    std::int32_t month = 0; // counted from the year 0; 0 is none
    std::int32_t currentLevel = 1;
    std::int32_t currentLevelXp = 0;
    std::vector<LiveEventLevelData> levelSaveDatas = {};
    std::int32_t taskDay = 0; // of the month, on which they were drawn
    std::vector<LiveEventTaskData> tasks = {};
    RECORD(LiveEventStand, month, currentLevel, currentLevelXp, levelSaveDatas, taskDay, tasks)

    void Merge(const LiveEventStand& other); // of another device, in the same month
};

struct LiveEventData : foundation::SaveRecord<LiveEventData>, LiveEventStand {
    // Under a number that has had no record yet.
    static constexpr RecordFile file{Slot::ResourceSaveData, 2026, "no event"};

    std::string eventName;
    engine::DateTime endDate;                    // local
    std::vector<std::string> unlockedCabinProps; // for good
    // Those of other months: if the clock was wrong, or comes to one of them again, he goes on where he was.
    std::map<std::int32_t, LiveEventStand> otherMonths;
    RECORD(LiveEventData, eventName, month, endDate, currentLevel, currentLevelXp, levelSaveDatas, taskDay, tasks,
           unlockedCabinProps, otherMonths)

    void Add(const LiveEventStand& stand); // to what is known of its month

    // Takes over what another device of the same player has reached: what was collected there can't be collected again.
    // Null changes nothing.
    static void ValidateOnlineData(const LiveEventData* cloudCopy);

    static bool IsCabinPropUnlocked(std::string_view prop);
};

class LiveEventSystemSO : public engine::DataAsset {
    DATA_ASSET(LiveEventSystemSO, DataAsset)

public:
    std::vector<std::string> eventNames; // by the month
    std::int32_t lastDay = 7;
    std::int32_t pointsAStar = 10; // of a ride's rating
    std::int32_t leastGems = 1;    // for completing the present level at once
    std::int32_t mostGems = 20;
    std::int32_t maxActiveTasks = 3;
    std::vector<LiveEventLevelSO> levels;
    std::vector<LiveEventTaskSO> tasks;
    FIELDS(eventNames, lastDay, pointsAStar, leastGems, mostGems, maxActiveTasks, levels, tasks)

    static LiveEventSystemSO& Get();
    static void Start(); // listens from now on to what the player does

    // Begins the month's event when it is time, and a new day's tasks. The menu calls it.
    void Refresh();
    void Begin(double days); // for developers: one that starts now, and ends with the month at the latest
    // Collects what he has reached in the present event, and goes on with that of another month, where he left it.
    void GoTo(int month);
    // Moves the end of this month's event, also after it has ended. Never to an earlier moment.
    void ExtendEvent(engine::DateTime newEnd) const;

    bool IsRunning() const; // only in its month, whatever the clock said when it began
    engine::TimeSpan GetTimeLeft() const;
    bool IsCompleted() const; // its last level is reached

    const LiveEventLevelSO& GetCurrentLevel() const;
    ProgressState GetLevelState(int levelId) const;
    float GetPosition() const; // on the ladder, 0..1
    int GetPointsNeeded() const;
    float GetLevelShare() const; // of the present level, 0..1
    bool HasRewardToCollect() const;

    int GetPointsFor(float stars) const; // of a ride; none while no event runs
    // Several levels may be completed at once; what is too much counts for the next one.
    void AddEventPoints(int points);
    // The less is missing, the cheaper.
    int GetLevelUpGemValue() const;
    // The reward of a level that is reached: once. Returns its cards.
    std::vector<ui::RewardData> Collect(int levelId);

    const LiveEventTaskSO* TryGetTask(std::string_view id) const;

    static inline engine::Event<> OnChanged;

protected:
    void WhenLoaded() override;

private:
    void RegenerateTask() const;
    void CountTask(TaskType type, int amount);
    static void SetLevelState(int levelId, ProgressState state);
};

} // namespace career
