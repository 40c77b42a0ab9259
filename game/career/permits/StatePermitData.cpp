/*
 * Keeps the state permits in the player's record, one row a state. Rows are found by a linear
 * search and added when missing, and nothing here removes one or sets isBought back to false. The
 * methods that change the list end with Save, the queries only read it.
 */
#include "game/career/permits/StatePermitData.h"

#include "engine/core/Format.h"
#include "game/career/places/StateSO.h"

#include <algorithm>

using world::StateID;

namespace career {

// The reference points into the vector, and the next row that is added may move it, so use it at
// once.
static StatePermitVerifier& GetOrAdd(StateID state) {
    if (StatePermitVerifier* permit = StatePermitData::TryGetPermitSaveData(state)) {
        return *permit;
    }
    return StatePermitData::Instance()->statePermitVerifierDatas.emplace_back(StatePermitVerifier{state});
}

std::string StatePermitData::GetSaleName(StateID state) { return engine::Format("permit {0}", engine::ToText(state)); }

std::vector<std::string> StatePermitData::GetSaleNames() const {
    std::vector<std::string> names;
    for (const StatePermitVerifier& permit : statePermitVerifierDatas) {
        if (permit.isBought) {
            names.push_back(GetSaleName(permit.StateID));
        }
    }
    return names;
}

void StatePermitData::CreatePermitSaveData(const StateSO& table) {
    Load();
    for (const StateInfoData& state : table.states) {
        // A row that exists stays as it is, so running this again loses no bought permit.
        GetOrAdd(state.stateID);
    }
    Save();
}

StatePermitVerifier* StatePermitData::TryGetPermitSaveData(StateID state) {
    auto& permits = Instance()->statePermitVerifierDatas;
    const auto permit = std::ranges::find(permits, state, &StatePermitVerifier::StateID);
    return permit != permits.end() ? &*permit : nullptr;
}

bool StatePermitData::IsStatePermitBought(StateID state) {
    const StatePermitVerifier* permit = TryGetPermitSaveData(state);
    return permit && permit->isBought;
}

std::vector<StateID> StatePermitData::GetPermitedStates() {
    std::vector<StateID> bought;
    for (const StatePermitVerifier& permit : Instance()->statePermitVerifierDatas) {
        if (permit.isBought) {
            bought.push_back(permit.StateID);
        }
    }
    return bought;
}

void StatePermitData::GrantPermit(StateID state) {
    GetOrAdd(state).isBought = true;
    Save();
}

void StatePermitData::ValidateOnlineData(const StatePermitData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    Load();
    for (const StatePermitVerifier& permit : cloudCopy->statePermitVerifierDatas) {
        // Bought on either side wins: true here and false in the copy stays true. A state that
        // only the copy knows gets a row.
        GetOrAdd(permit.StateID).isBought |= permit.isBought;
    }
    Save();
}

} // namespace career
