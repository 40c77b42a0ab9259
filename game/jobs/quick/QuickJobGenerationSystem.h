#pragma once
// QuickJobGenerationSystem: keeps the board of quick jobs: rides between cities of the map, in buses that other
// companies lend. It stands in the menu's scene. A board that can't be played any more is made anew when the menu
// begins, and whoever has driven a job finds another one of its length in its place, while the rest stays as he saw it.

#include "engine/scene/Component.h"
#include "game/jobs/quick/QuickJobConfigSO.h"
#include "game/jobs/records/JobLevelData.h"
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
    static void AddCommands();

    // Another job for the one that was played; without one, all of them.
    void RefreshQuickJobs();

private:
    using Board = std::vector<JobLevelData>;

    void WhenStarted() { HealStaleBoard(); }
    void HealStaleBoard();
    bool BackfillLoanerStartState(Board& board) const;
    std::string FindFault(const Board& board) const; // none in a board that can be played
    bool TryReplaceSingleCard(const std::string& playedId);
    void RegenerateWholeBoard();
    void MakeWholeBoard();

    bool ValidateWiring() const;
    static std::string DescribeBoard(const Board& board);
};

} // namespace jobs
