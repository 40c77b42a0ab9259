#pragma once
// ContractMaker: makes contracts: a whole board, or another one for one that is taken. How many there are for each
// class of buses follows from the player's best one. It measures the ways of the map once, and lives as long as that
// takes.

#include "game/jobs/contracts/ContractJobConfigSO.h"
#include "game/jobs/generation/RegionJobPoolBuilder.h"

namespace jobs {

class ContractMaker {
public:
    using Board = std::vector<JobLevelData>;

    ContractMaker(const ContractJobConfigSO& config, world::RouteInfo& routeInfo);
    // Over these ways only, instead of all in the player's regions.
    ContractMaker(const ContractJobConfigSO& config, world::RouteInfo& routeInfo, RegionJobPoolBuilder::Pool ways);

    // Class by class, and in each those first that the player can drive. Empty without an office.
    Board GetNewContractJobs() const;
    bool HasOffices() const { return !_pool.empty(); } // without one there is nothing to make

    // One that asks for the same, and needs an advertisement if the old one did.
    bool TryReplaceCard(JobLevelData& card, const Board& others) const;

    // The best class that the player owns: None without a bus.
    static garage::BusType GetJobLoadBandClass();

private:
    using Pool = RegionJobPoolBuilder::Pool;

    bool TryCreateCard(const JobRequirementInfo& requirements, const Pool& pool, const Board& others,
                       JobLevelData& card) const;
    bool TrySetReward(garage::BusType busType, JobLevelData& card) const;
    static garage::VehicleID PickModel(garage::BusType busType);

    const ContractJobConfigSO& _config;
    world::RouteInfo& _routeInfo;
    Pool _pool;    // with an office at one end at least: the rest invites the player to other cities
    Pool _ownPool; // with an office at both, or else where the missing one costs least
};

} // namespace jobs
