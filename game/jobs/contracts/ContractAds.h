#pragma once
// ContractAds: which contracts begin after an advertisement, and pay more. Those are of the class that the board is
// mostly made of; a player without such a bus sees one of them as a lure, and drives another one. These jobs need no
// office where they end, and one of them can always be driven by a player with any bus.

#include "game/jobs/contracts/ContractJobConfigSO.h"
#include "game/jobs/records/JobLevelData.h"

namespace jobs {

struct ContractAds {
    // The board was made for this best class of the player's buses.
    static void Apply(std::vector<JobLevelData>& board, const ContractJobConfigSO& config,
                      garage::BusType loadBandClass);
};

} // namespace jobs
