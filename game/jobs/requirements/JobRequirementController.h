#pragma once
// JobRequirementController: draws what a whole board of contracts asks for: how many jobs there are for each class of
// buses, what each of them needs, and always a few that the player can drive now.
//
//   for (const JobRequirementInfo& info : JobRequirementController().GetJobRequirements(masterLevel, config, best)) ...
//
// "jobs.requirements LEVEL CLASS" on the console shows such a board.

#include "engine/assets/Resources.h"
#include "game/jobs/contracts/ContractJobConfigSO.h"
#include "game/jobs/requirements/JobRequirementPossibilitySO.h"
#include "game/jobs/requirements/OwnedBuses.h"
#include "game/jobs/rules/JobGenerationInputSO.h"

#include <map>
#include <vector>

namespace jobs {

class JobRequirementController {
public:
    using Board = std::vector<JobRequirementInfo>;

    engine::Ref<JobRequirementPossibilitySO> jobRequirementPossibilitySO =
        engine::Resources::Load<JobRequirementPossibilitySO>("Jobs/Requirements");
    // Says how many jobs each class gets at which level; without it, or a row there, the classes nearest to the
    // player's buses get most.
    engine::Ref<JobGenerationInputSO> _jobGenerationInputSO =
        engine::Resources::Load<JobGenerationInputSO>("Jobs/Contracts");

    // Sorted by class, and in each class those first that can be driven.
    Board GetJobRequirements(int masterLevel);
    // The same with these counts, which go by the player's best class.
    Board GetJobRequirements(int masterLevel, const ContractJobConfigSO& config, garage::BusType loadBandClass);

    static void AddCommands();

private:
    // A class of buses, and how many jobs it gets.
    struct Tier {
        garage::BusType busType;
        int count;
    };
    using Tiers = std::vector<Tier>;
    using Pools = std::map<garage::BusType, Board>; // one of each possibility, shuffled

    Board Draw(int masterLevel, const Tiers& tiers, garage::BusType playerTier, int minUnlocked);
    Tiers GetTiers(int masterLevel) const;
    Tiers GetTiersAround(int masterLevel) const;
    JobRequirementInfo CreateJobRequirementInfo(const JobRequirementData& data,
                                                const JobRequirementPossibilityData& row) const;
    void EvaluateBusClass(const JobRequirementPossibilityData& row, JobRequirementInfo& info,
                          RequirementLockedState& state) const;
    void EvaluateLevel(const JobRequirementData& data, JobRequirementInfo& info, RequirementLockedState& state) const;
    void EvaluateAmenities(const JobRequirementPossibilityData& row, JobRequirementInfo& info,
                           RequirementLockedState& state) const;
    static void CapLiveries(const Pools& pools, Board& board);
    static void EnsureMinUnlocked(const Pools& pools, garage::BusType playerTier, int minUnlocked, Board& board);
    static void LogBoard(const Board& board, int masterLevel);

    OwnedBuses _owned;
    int _masterLevel = 1;
};

} // namespace jobs
