#include "game/career/rewards/RandomDrops.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/career/rewards/CreditReward.h"

#include <algorithm>
#include <cmath>

using engine::Random;

namespace career {

DATA_ASSET_CODE(ChestInfo)

using Items = ICurrencyResolver::Items;

static void AddItems(Items& items, ItemBuyValueData item, int count) {
    item.buyingValue *= count;
    if (count > 0) {
        items.push_back(item);
    }
}

Items RandomPossiblityManager::GenerateRewards() const {
    Items items;
    float available = totalNoOfItemsAvailable;
    for (const PossiblityCurrencyData& each : possibleCurrencyDatas) {
        const float share = each.givenPercentage / 100.0f * std::max(available, 0.0f);
        const float whole = std::floor(share);
        const bool isLucky = Random::Shared().Range(0.0f, 1.0f) < share - whole;
        const int count = static_cast<int>(whole) + (isLucky ? 1 : 0);
        AddItems(items, each.item, count);
        available -= static_cast<float>(count);
    }
    return items;
}

Items RandomDropManager::GetRandomRewards() const {
    Items items;
    std::vector<RandomRewardData> sorted = randomRewardDatas;
    if (sorted.empty()) {
        return items;
    }
    Random::Shared().Shuffle(sorted); // equal ones have equal chances
    std::ranges::stable_sort(sorted, {}, &RandomRewardData::dropRate);
    const float luck = Random::Shared().Range(sorted.front().dropRate, 100.0f);
    float left = credit;
    for (const RandomRewardData& each : sorted) {
        if (left > 0.0f && left >= each.creditValue && 100.0f - each.dropRate <= luck) {
            AddItems(items, each.item, 1);
            left -= each.creditValue;
        }
    }
    return items;
}

// --- Chests ---

Items ChestSO::Roll() const {
    Items items = shares.GenerateRewards();
    std::ranges::copy(drops.GetRandomRewards(), std::back_inserter(items));
    return items;
}

const ChestInfo& ChestInfo::Get() { return *engine::Resources::Load<ChestInfo>("Career/Chests"); }

const ChestSO* ChestInfo::GetChestSO(ChestType type) const {
    const auto chest = std::ranges::find(chestSOs, type, &ChestSO::chestType);
    if (chest == chestSOs.end()) {
        engine::Log::Error("chest of type : " + std::string(engine::ToText(type)) + " not found!");
        return nullptr;
    }
    return &*chest;
}

std::vector<ui::RewardData> ChestInfo::TryOpen(ChestType type, ICurrencyResolver& wallet) const {
    std::vector<ui::RewardData> cards;
    if (const ChestSO* chest = GetChestSO(type)) {
        const ResourceArg arg = ResourceArg::ItemTypeAndID("Chest", std::string(engine::ToText(type)));
        wallet.TrySell(chest->price, arg, [&] { cards = CreditReward({.amounts = chest->Roll(), .arg = arg}).cards; });
    }
    return cards;
}

} // namespace career
