#pragma once
// CloudBalances: cash, gems, keys, experience and what else is counted of the player. On several machines each of them
// is the sum of what every installation has added: so what is earned and spent at the same time counts once.

#include "game/liveops/cloud/CloudShares.h"

namespace career {
struct PlayerData;
}

namespace liveops {

class CloudBalances {
public:
    // Here and now, as a share says them.
    static std::vector<std::int32_t> Get();
    // What this installation has added is what the others haven't.
    static void CountOwnShare(CloudShare& own, const CloudShares& all);
    // What it has added is never less than it knows, whatever a copy says.
    static void KeepOwnShare(CloudShares& all, const CloudShare& own);

    // To what all have added; none of them below that of `least`. Levels follow by AddOthersExperience.
    static void Set(const CloudShares& all, const career::PlayerData* least = nullptr);
    // On top of the highest level that was reached anywhere. Levels that this brings are paid here; the last one, which
    // can be had again and again, isn't. What he has given for it on another machine is spent here, too.
    static void AddOthersExperience(const CloudShares& all);
    // What several machines have spent together beyond what he had is a share of its own: so it is forgiven once,
    // however many of them find it out. False when there is no such debt.
    static bool Forgive(CloudShares& all);
    // Those of a record that was lost, with what he has earned since.
    static void Restore(const CloudShares& all);

    // The player has just what these have added. Else somebody has changed his copy.
    static bool Match(const career::PlayerData& player, const CloudShares& all);
};

} // namespace liveops
