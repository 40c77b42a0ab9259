#include "game/garage/deals/PlayerCompensationSO.h"

#include "engine/assets/Resources.h"
#include "game/garage/GarageInfo.h"

#include <algorithm>
#include <array>

using career::ItemBuyValue;
using career::ItemBuyValueData;
using engine::ToText;

namespace garage {

DATA_ASSET_CODE(PlayerCompensationSO)

PlayerCompensationSO& PlayerCompensationSO::Get() {
    return *engine::Resources::Load<PlayerCompensationSO>("Career/Compensation");
}

const PlayerCompensationData* PlayerCompensationSO::TryGetPlayerCompensationData(VehicleID model) const {
    const auto row = std::ranges::find(playerCompensationDatas, model, &PlayerCompensationData::truckID);
    return row != playerCompensationDatas.end() ? &*row : nullptr;
}

std::vector<ItemBuyValueData> PlayerCompensationData::GetCompensation(const VehicleBuildSaveData& build) const {
    const std::array parts = {ToText(build.engineSaveData.engineID), ToText(build.chasisSaveData.chasisID),
                              ToText(build.gearBoxSaveData.gearBoxID), ToText(build.cabinSaveData.cabinID)};
    std::vector<ItemBuyValueData> amounts;
    for (const std::string_view part : parts) {
        const auto item = std::ranges::find(items, part, &CompensationItem::part);
        if (item != items.end()) {
            amounts.push_back(item->itemBuyValueData);
        }
    }
    return amounts;
}

std::vector<ItemBuyValueData> PlayerCompensationSO::GetCompensation(const VehicleBuildSaveData& build) const {
    const PlayerCompensationData* row = TryGetPlayerCompensationData(build.truckID);
    return row ? row->GetCompensation(build) : std::vector<ItemBuyValueData>();
}

int PlayerCompensationSO::GetWorth(const VehicleBuildSaveData& build) const {
    constexpr int cashPerGem = 3'000;
    int worth = 0;
    for (const ItemBuyValueData& amount : GetCompensation(build)) {
        worth += amount.buyingValue * (amount.itemBuyValue == ItemBuyValue::Gems ? cashPerGem : 1);
    }
    return worth;
}

bool IsRetired(const VehicleBuildSaveData& build) {
    const ChasisSO* chasis = nullptr;
    engine::Ref<VehicleSO> model;
    const bool isKnown = build.truckID != VehicleID::None && !ToText(build.truckID).empty(); // else it is only spoilt
    return isKnown && (!GarageInfo::Get().truckInfo->TryGetTruckSO(build.truckID, model) ||
                       !GarageInfo::Get().chasisInfo->TryGetChasis(build.chasisSaveData.chasisID, chasis));
}

} // namespace garage
