#pragma once
// StateSO: the states: their names, the master level from which on they are open, and what their permits cost. It is
// the data asset "Career/States".

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace career {

struct StateInfoData {
    engine::Ref<engine::Sprite> stateIcon;
    engine::Ref<engine::Sprite> stateLogo;
    std::string stateName;
    std::string stateDescription;
    world::StateID stateID = world::StateID::Default;
    std::int32_t MasterLevel = 1;
    ItemBuyValueData statePermitPrice;
    RECORD(StateInfoData, stateIcon, stateLogo, stateName, stateDescription, stateID, MasterLevel, statePermitPrice)
};

class StateSO : public engine::DataAsset {
    DATA_ASSET(StateSO, DataAsset)

public:
    std::vector<StateInfoData> states;
    FIELDS(states)

    static StateSO& Get();

    bool TryGetStateData(world::StateID state, StateInfoData& data) const;
    // Those that the record of permits knows, whether bought or not.
    bool TryGetUnlockedStates(std::vector<StateInfoData>& unlocked) const;
};

// Empty for a state that isn't in the asset.
StateInfoData GetStateInfo(world::StateID state);

} // namespace career
