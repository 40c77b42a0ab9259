#pragma once
// PlayerCompensation: what a player gets when all of his buses are of models that the game no longer has: keys and a
// basic bus, for the cheapest of them. GameVersionHandler: marks old records once, and then lets that be checked.
//
//   GameVersionHandler::CheckAndUpdateGameVersion();

#include "engine/assets/DataAsset.h"
#include "engine/core/Event.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/garage/VehicleBuild.h"

#include <string>
#include <vector>

namespace gameflow {

// What a part of a retired bus was worth.
struct CompensationItem {
    std::string part; // its id: that of an engine, chassis, gearbox or cabin
    career::ItemBuyValueData itemBuyValueData;
    RECORD(CompensationItem, part, itemBuyValueData)
};

struct PlayerCompensationData {
    garage::VehicleID truckID = garage::VehicleID::None;
    std::vector<CompensationItem> items;
    RECORD(PlayerCompensationData, truckID, items)

    // Of the parts of this bus, in the order of engine, chassis, gearbox and cabin.
    std::vector<career::ItemBuyValueData> GetCompensation(const garage::VehicleBuildSaveData& build) const;
};

// The data asset "Career/Compensation".
class PlayerCompensationSO : public engine::DataAsset {
    DATA_ASSET(PlayerCompensationSO, DataAsset)

public:
    std::vector<PlayerCompensationData> playerCompensationDatas;
    FIELDS(playerCompensationDatas)

    static PlayerCompensationSO& Get();
    const PlayerCompensationData* TryGetPlayerCompensationData(garage::VehicleID model) const;
    int GetWorth(const garage::VehicleBuildSaveData& build) const; // in cash; a gem counts 3,000
};

struct PlayerCompensation {
    static constexpr int keys = 15;

    // Whether it was given.
    static bool CheckWhetherPlayerCompensationNeedToGiven();
};

struct GameVersionHandler {
    static constexpr int CURRENT_GAME_VERSION = 1;

    static inline engine::Event<> OnGameVersionChanged;

    static void CheckAndUpdateGameVersion();
};

} // namespace gameflow
