#pragma once
// QuickJobMaker: makes quick jobs: a whole board, or another job for one. It measures the ways of the map once, and
// lives as long as that takes.

#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/jobs/generation/RegionJobPoolBuilder.h"
#include "game/jobs/quick/CuratedQuickJobs.h"
#include "game/jobs/quick/QuickJobRewardEngine.h"

namespace jobs {

class QuickJobMaker {
public:
    using Board = std::vector<JobLevelData>;

    QuickJobMaker(const QuickJobConfigSO& config, world::RouteInfo& routeInfo,
                  QuickJobRewardMode mode = QuickJobRewardMode::Tiered);
    // Over these ways only, instead of all in the player's regions.
    QuickJobMaker(const QuickJobConfigSO& config, world::RouteInfo& routeInfo, RegionJobPoolBuilder::Pool ways,
                  QuickJobRewardMode mode = QuickJobRewardMode::Tiered);

    // One length after the other, each with a job that pays more for an advertisement. Complete, or empty.
    Board GetNewQuickJobs(const IJobCardExtension& extension) const;

    // For the place of a card that was played, on a board with these others.
    bool TryReplaceCard(JobLevelData& card, const Board& others) const;

private:
    Board CreateCategory(const QuickJobCategorySettings& settings, const Board& curated, const Board& others) const;
    bool TryCreateFirstRide(const Board& others, JobLevelData& card) const;
    bool TryCreateFillerCard(DistanceType category, const Board& others, JobLevelData& card) const;
    bool TryPlaceCuratedCard(const Board& others, JobLevelData& card) const;

    bool TryPickPair(DistanceType category, const Board& others, QuickJobPoolEntry& pair) const;
    void DrawStop(JobLevelData& card) const;
    bool TryAssignQuickJobFleet(JobLevelData& card, const Board& others, bool isSmall = false) const;
    void SetRewards(DistanceType category, Board& cards) const;

    const QuickJobConfigSO& _config;
    world::RouteInfo& _routeInfo;
    QuickJobRewardMode _mode;
    QuickJobRewardEngine _rewards;
    RegionJobPoolBuilder::Pool _pool;
};

} // namespace jobs
