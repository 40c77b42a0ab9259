#include "game/career/places/StateSO.h"

#include "engine/assets/Resources.h"
#include "game/career/permits/StatePermitData.h"

#include <algorithm>

namespace career {

DATA_ASSET_CODE(StateSO)

StateSO& StateSO::Get() { return *engine::Resources::Load<StateSO>("Career/States"); }

bool StateSO::TryGetStateData(world::StateID state, StateInfoData& data) const {
    const auto row = std::ranges::find(states, state, &StateInfoData::stateID);
    data = row != states.end() ? *row : StateInfoData();
    return row != states.end();
}

StateInfoData GetStateInfo(world::StateID state) {
    StateInfoData info;
    StateSO::Get().TryGetStateData(state, info);
    return info;
}

bool StateSO::TryGetUnlockedStates(std::vector<StateInfoData>& unlocked) const {
    unlocked.clear();
    std::ranges::copy_if(states, std::back_inserter(unlocked), [](const StateInfoData& state) {
        return StatePermitData::TryGetPermitSaveData(state.stateID) != nullptr;
    });
    return !unlocked.empty();
}

} // namespace career
