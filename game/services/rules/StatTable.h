#pragma once
// StatTable, DailyTable: counters by number, in the columns of the player's record. StatTable has one value for each,
// DailyTable one for each day of the last 35.
//
//   StatTable table(stats.statIds, stats.statValues);
//   table.Add(UserStats::TotalLaunches, 1);

#include <cstdint>
#include <optional>
#include <span>
#include <utility>
#include <vector>

namespace services {

class StatTable {
public:
    // Columns of unequal length are cut to the shorter one.
    StatTable(std::vector<std::int32_t>& ids, std::vector<std::int64_t>& values);

    std::optional<std::int64_t> TryGet(std::int32_t id) const;
    std::int64_t Get(std::int32_t id) const { return TryGet(id).value_or(0); }
    void Set(std::int32_t id, std::int64_t value);
    void Add(std::int32_t id, std::int64_t delta) { Set(id, Get(id) + delta); }
    void SetMax(std::int32_t id, std::int64_t value); // what is larger stays

    using Follower = std::pair<std::int32_t, std::int32_t>; // a value, and the time that it belongs to
    // Takes over what another machine has counted further. The smaller one above 0 counts for `minMerged`; a follower
    // comes with its leader.
    void MergeMax(const StatTable& other, std::span<const Follower> followers, std::span<const std::int32_t> minMerged);

private:
    std::vector<std::int32_t>& _ids;
    std::vector<std::int64_t>& _values;
};

class DailyTable {
public:
    static constexpr int daysKept = 35;

    DailyTable(std::vector<std::int32_t>& ids, std::vector<std::int32_t>& days, std::vector<std::int64_t>& values);

    // A day that is new ends what is too old for it, and what lies in its future.
    void Add(std::int32_t id, std::int32_t day, std::int64_t delta);
    std::int64_t Sum(std::int32_t id, std::int32_t firstDay, std::int32_t lastDay) const;
    int CountActiveDays(std::int32_t id, std::int32_t firstDay, std::int32_t lastDay) const;
    // The last seven days, in percent of the three weeks before them. None with less than a week to compare with.
    std::optional<int> GetVelocityPercent(std::int32_t id, std::int32_t today, std::int32_t firstTrackedDay) const;
    void MergeMax(const DailyTable& other);

private:
    std::int64_t* Find(std::int32_t id, std::int32_t day);
    void Append(std::int32_t id, std::int32_t day, std::int64_t value);
    void Prune(std::int32_t oldestDay, std::int32_t newestDay);

    std::vector<std::int32_t>& _ids;
    std::vector<std::int32_t>& _days;
    std::vector<std::int64_t>& _values;
};

} // namespace services
