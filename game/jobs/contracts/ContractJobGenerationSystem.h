#pragma once
// ContractJobGenerationSystem: fills the board of contracts: rides that the player drives in a bus of his own. Each
// leads from or to a city where he has an office, asks for a class of buses and perhaps for more, and pays as that
// class earns. It stands in the menu's scene.
//
// So far without jobs that pay more for an advertisement.

#include "engine/scene/Component.h"
#include "game/jobs/generation/RegionJobPoolBuilder.h"
#include "game/jobs/requirements/JobRequirementInfo.h"

namespace jobs {

class ContractJobGenerationSystem : public engine::Component {
    COMPONENT(ContractJobGenerationSystem, Component)

public:
    engine::Ref<world::RouteInfo> _routeInfo;
    FIELDS(_routeInfo)

    static ContractJobGenerationSystem& Add(engine::SceneObject& object, engine::Ref<world::RouteInfo> routeInfo);

    // All of them anew, as after the player has bought a bus or an office.
    void RefreshFreightJobs();
    // The one that was driven makes room for another that the player can drive.
    void RemoveFreightJob();

private:
    using Board = std::vector<JobLevelData>;
    using Pool = RegionJobPoolBuilder::Pool;

    void WhenStarted();
    bool IsPlayable(const JobLevelData& card) const;
    Pool BuildPool() const;
    bool TryCreateCard(const JobRequirementInfo& requirements, const Pool& pool, const Board& others,
                       JobLevelData& card) const;
    static DistanceType RollBand(int masterLevel);
};

} // namespace jobs
