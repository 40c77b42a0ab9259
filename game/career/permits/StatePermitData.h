#pragma once
// StatePermitData: in which states the company may work. The permit of the headquarters' state is free, the others are
// bought. A permit is never lost.

#include "game/foundation/saving/SaveRecord.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace career {

class StateSO;

struct StatePermitVerifier {
    world::StateID StateID = world::StateID::Default;
    bool isBought = false;
    RECORD(StatePermitVerifier, StateID, isBought)
};

struct StatePermitData : foundation::SaveRecord<StatePermitData> {
    static constexpr RecordFile file{Slot::StatePermitData, 2022};

    std::vector<StatePermitVerifier> statePermitVerifierDatas; // at most one a state
    RECORD(StatePermitData, statePermitVerifierDatas)

    static std::string GetSaleName(world::StateID state); // see SaleNotes
    std::vector<std::string> GetSaleNames() const;        // of all that are bought

    // So that every state of the table has an entry.
    static void CreatePermitSaveData(const StateSO& table);

    // Null when there is none. Good until the record is loaded again or gets more entries.
    static StatePermitVerifier* TryGetPermitSaveData(world::StateID state);
    static bool IsStatePermitBought(world::StateID state);
    static std::vector<world::StateID> GetPermitedStates();
    static int GetBoughtCount() { return static_cast<int>(GetPermitedStates().size()); }
    // Makes the entry if need be, and saves.
    static void GrantPermit(world::StateID state);

    // Takes over what another device of the same player owns. Null changes nothing.
    static void ValidateOnlineData(const StatePermitData* cloudCopy);
};

} // namespace career
