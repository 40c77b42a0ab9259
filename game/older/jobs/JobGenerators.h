#pragma once
// Two earlier ways to make job boards, beside QuickJobMaker and ContractMaker. They have a mind of their own about
// which jobs there are; what each job is like and pays follows from the same rules as today.
//
//   for (const BoardGenerator& generator : GetJobGenerators()) ...
//   JobPersistenceWriter::TrySaveQuickJobs(generator.makeQuickJobs(map), generator.name);

#include "game/jobs/records/JobLevelData.h"
#include "game/world/map/RouteInfo.h"

#include <vector>

namespace older {

// Either may return an empty board: where there are no offices, or no roads.
struct BoardGenerator {
    using Board = std::vector<jobs::JobLevelData>;

    const char* name;
    Board (*makeQuickJobs)(world::RouteInfo& map);
    Board (*makeContracts)(world::RouteInfo& map);
};

const std::vector<BoardGenerator>& GetJobGenerators();

// Four quick jobs, those made by hand first, then two short ones, a medium and a long one. Contracts by the player's
// level: first four that he can drive, then one for each other demand, and at least one that is long.
struct BusJobGenerationSystem {
    static BoardGenerator::Board GetNewQuickJobs(world::RouteInfo& map);
    static BoardGenerator::Board GetNewContractJobs(world::RouteInfo& map);
};

// Jobs around one state: the one that the player prefers, as far as he may work there, or that of his headquarters.
struct NewJobGenerationSystem {
    static BoardGenerator::Board GetNewQuickJobs(world::RouteInfo& map);
    // A quarter of them leads to cities of other states.
    static BoardGenerator::Board GetNewFreightMarketJobs(world::RouteInfo& map);
};

} // namespace older
