#pragma once
// PlayerCompensationSO: what a bus is worth whose model the game no longer has.

#include "engine/assets/DataAsset.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/garage/VehicleBuild.h"

#include <string>
#include <vector>

namespace garage {

// What a part of a retired bus was worth.
struct CompensationItem {
    std::string part; // its id: that of an engine, chassis, gearbox or cabin
    career::ItemBuyValueData itemBuyValueData;
    RECORD(CompensationItem, part, itemBuyValueData)
};

struct PlayerCompensationData {
    VehicleID truckID = VehicleID::None;
    std::vector<CompensationItem> items;
    RECORD(PlayerCompensationData, truckID, items)

    // Of the parts of this bus, in the order of engine, chassis, gearbox and cabin.
    std::vector<career::ItemBuyValueData> GetCompensation(const VehicleBuildSaveData& build) const;
};

// The data asset "Career/Compensation".
class PlayerCompensationSO : public engine::DataAsset {
    DATA_ASSET(PlayerCompensationSO, DataAsset)

public:
    std::vector<PlayerCompensationData> playerCompensationDatas;
    FIELDS(playerCompensationDatas)

    static PlayerCompensationSO& Get();
    const PlayerCompensationData* TryGetPlayerCompensationData(VehicleID model) const;
    std::vector<career::ItemBuyValueData> GetCompensation(const VehicleBuildSaveData& build) const;
    int GetWorth(const VehicleBuildSaveData& build) const; // the same in cash; a gem counts 3,000
};

// Its model or its chassis has left the catalogue.
bool IsRetired(const VehicleBuildSaveData& build);

} // namespace garage
