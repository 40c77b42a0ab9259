#pragma once
// QuickJobGenerationSystem: fills the board of quick jobs: one ride for each length between cities of the map, in buses
// that other companies lend. It stands in the menu's scene. A board that can't be played any more is made anew when the
// menu begins, and whoever has driven a job finds another one of its length in its place.
//
// So far it only stands in for the whole thing: four jobs, without special offers.

#include "engine/scene/Component.h"
#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/jobs/generation/RegionJobPoolBuilder.h"
#include "game/jobs/quick/QuickJobConfigSO.h"
#include "game/world/map/RouteInfo.h"

namespace jobs {

class QuickJobGenerationSystem : public engine::Component {
    COMPONENT(QuickJobGenerationSystem, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    Ref<QuickJobConfigSO> _config;
    Ref<world::RouteInfo> _routeInfo;
    FIELDS(_config, _routeInfo)

    static QuickJobGenerationSystem& Add(engine::SceneObject& object, Ref<world::RouteInfo> routeInfo);
    static void AnnounceStandIn();

    // Another job for the one that was played; without one, all of them.
    void RefreshQuickJobs();

private:
    using Board = std::vector<JobLevelData>;

    void WhenStarted();
    bool IsHealthy(const Board& board) const;
    bool IsPlayable(const JobLevelData& card) const;
    bool TryReplaceSingleCard(const std::string& playedId);
    void RegenerateWholeBoard();

    // With the curated route that leads there, if one was made for it.
    bool TryPickPair(DistanceType category, const Board& others, QuickJobPoolEntry& pair, int& curatedRoute) const;
    bool TryCreateCard(DistanceType category, const Board& others, JobLevelData& card) const;
    bool TryAssignQuickJobFleet(JobLevelData& card, const Board& others) const;
    static void LogBoard(const Board& board);
};

} // namespace jobs
