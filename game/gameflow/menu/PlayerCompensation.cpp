#include "game/gameflow/menu/PlayerCompensation.h"

#include "engine/assets/Resources.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"

#include <algorithm>
#include <array>

using career::ItemBuyValue;
using career::ItemBuyValueData;
using career::PlayerData;
using engine::ToText;
using garage::GarageInfo;
using garage::GarageSaveData;

namespace gameflow {

DATA_ASSET_CODE(PlayerCompensationSO)

PlayerCompensationSO& PlayerCompensationSO::Get() {
    return *engine::Resources::Load<PlayerCompensationSO>("Career/Compensation");
}

const PlayerCompensationData* PlayerCompensationSO::TryGetPlayerCompensationData(garage::VehicleID model) const {
    const auto row = std::ranges::find(playerCompensationDatas, model, &PlayerCompensationData::truckID);
    return row != playerCompensationDatas.end() ? &*row : nullptr;
}

std::vector<ItemBuyValueData> PlayerCompensationData::GetCompensation(const garage::VehicleBuildSaveData& build) const {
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

int PlayerCompensationSO::GetWorth(const garage::VehicleBuildSaveData& build) const {
    constexpr int cashPerGem = 3'000;
    int worth = 0;
    if (const PlayerCompensationData* row = TryGetPlayerCompensationData(build.truckID)) {
        for (const ItemBuyValueData& amount : row->GetCompensation(build)) {
            worth += amount.buyingValue * (amount.itemBuyValue == ItemBuyValue::Gems ? cashPerGem : 1);
        }
    }
    return worth;
}

static bool IsRetired(const GarageSaveData::Bus& bus) {
    const garage::ChasisSO* chasis = nullptr;
    return !GarageInfo::Get().chasisInfo->TryGetChasis(bus->truckBuildSaveData.chasisSaveData.chasisID, chasis);
}

// A basic one, in front of all others.
static void AddTutorialTruck() {
    engine::Ref<garage::VehicleSO> model;
    std::string id;
    if (!GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::Private_Deluxe_3x2, model) ||
        !GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id)) {
        return;
    }
    auto& buses = GarageSaveData::Instance()->truckSaveDatas;
    std::rotate(buses.begin(), std::prev(buses.end()), buses.end());
}

bool PlayerCompensation::CheckWhetherPlayerCompensationNeedToGiven() {
    const auto garage = GarageSaveData::Instance();
    if (garage->truckSaveDatas.empty() || !std::ranges::all_of(garage->truckSaveDatas, IsRetired)) {
        return false;
    }
    const auto cheapest = std::ranges::min_element(garage->truckSaveDatas, {}, [](const GarageSaveData::Bus& bus) {
        return PlayerCompensationSO::Get().GetWorth(bus->truckBuildSaveData);
    });
    const std::string id = (*cheapest)->uniqueID;
    career::CreditReward({.amounts = {ItemBuyValueData::Key(keys)},
                          .arg = career::ResourceArg::ItemType("Compensation"),
                          .alongside = [&id](PlayerData&) {
                              GarageSaveData::InOneWrite([&id] {
                                  GarageSaveData::DeleteTruckSaveData(id);
                                  AddTutorialTruck();
                              });
                          }});
    foundation::GameDebug::Log("[PlayerCompensation/AddCompensationKey]: Added Keys!");
    return true;
}

void GameVersionHandler::CheckAndUpdateGameVersion() {
    if (PlayerData::Instance()->gameVersionNumber > 0) {
        return;
    }
    PlayerData::UpdateGameVersion(CURRENT_GAME_VERSION);
    OnGameVersionChanged.Raise();
}

} // namespace gameflow
