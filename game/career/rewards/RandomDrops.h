#pragma once
// RandomDrops: two ways to draw what is in a box, and the chests that are sold with it: the data asset "Career/Chests".
// What a chest costs in gems is worth more than what is in it, on average. None opens for an advertisement: the store
// pays for one every four hours, and a chest without such a limit would pay more for each.
//
//   std::vector<ui::RewardData> cards = ChestInfo::Get().TryOpen(ChestType::Silver, wallet);

#include "engine/assets/DataAsset.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/ui/rewards/RewardData.h"

#include <string>
#include <vector>

namespace career {

// A share of what is left of the things in a box. Its last fraction is one more thing with that chance.
struct PossiblityCurrencyData {
    float givenPercentage = 100.0f;
    ItemBuyValueData item; // one thing
    RECORD(PossiblityCurrencyData, givenPercentage, item)
};

struct RandomPossiblityManager {
    float totalNoOfItemsAvailable = 7.0f;
    std::vector<PossiblityCurrencyData> possibleCurrencyDatas; // in the order in which they are drawn
    RECORD(RandomPossiblityManager, totalNoOfItemsAvailable, possibleCurrencyDatas)

    ICurrencyResolver::Items GenerateRewards() const;
};

// A thing that may be in the box when the draw is lucky enough for its rate, as long as there is credit for it.
struct RandomRewardData {
    ItemBuyValueData item;
    float dropRate = 100.0f; // percent
    float creditValue = 1.0f;
    RECORD(RandomRewardData, item, dropRate, creditValue)
};

struct RandomDropManager {
    float credit = 0.0f;
    std::vector<RandomRewardData> randomRewardDatas;
    RECORD(RandomDropManager, credit, randomRewardDatas)

    // One draw for all of them, the rarest first.
    ICurrencyResolver::Items GetRandomRewards() const;
};

GAME_ENUM(ChestType, int, TripScore, Bronze, Silver, Gold, None)

struct ChestSO {
    career::ChestType chestType = ChestType::None;
    std::string name;
    ItemBuyValueData price;
    RandomPossiblityManager shares; // both may be in it
    RandomDropManager drops;
    RECORD(ChestSO, chestType, name, price, shares, drops)

    ICurrencyResolver::Items Roll() const;
};

class ChestInfo : public engine::DataAsset {
    DATA_ASSET(ChestInfo, DataAsset)

public:
    std::vector<ChestSO> chestSOs;
    FIELDS(chestSOs)

    static const ChestInfo& Get();

    const ChestSO* GetChestSO(ChestType type) const; // null, and logged, when there is none
    // The cards of what was in it. None when he can't pay for it, of which the wallet tells him.
    std::vector<ui::RewardData> TryOpen(ChestType type, ICurrencyResolver& wallet) const;
};

} // namespace career
