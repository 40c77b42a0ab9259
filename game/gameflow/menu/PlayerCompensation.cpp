/*
 * Makes up for a garage that holds nothing but retired buses, and stamps a version on a player
 * record that has none. The compensation credits keys and, along with that reward, swaps the least
 * valuable bus for a basic one. The version handler raises its event after the number has been
 * updated.
 */
#include "game/gameflow/menu/PlayerCompensation.h"

#include "game/career/rewards/CreditReward.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/deals/PlayerCompensationSO.h"
#include "game/garage/record/GarageSaveData.h"

#include <algorithm>

using career::ItemBuyValueData;
using career::PlayerData;
using garage::GarageInfo;
using garage::GarageSaveData;

namespace gameflow {

static bool IsRetiredBus(const GarageSaveData::Bus& bus) { return garage::IsRetired(bus->truckBuildSaveData); }

// A basic one, in front of all others.
static void AddTutorialTruck() {
    engine::Ref<garage::VehicleSO> model;
    std::string id;
    // The order matters: the model must be found before a truck can be generated from it.
    if (!GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::Private_Deluxe_3x2, model) ||
        !GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id)) {
        return;
    }
    auto& buses = GarageSaveData::Instance()->truckSaveDatas;
    // Moves the last entry to the front and keeps the order of the rest: A, B, New becomes New, A,
    // B. This counts on the new bus having been added at the end.
    std::rotate(buses.begin(), std::prev(buses.end()), buses.end());
}

bool PlayerCompensation::CheckWhetherPlayerCompensationNeedToGiven() {
    const auto garage = GarageSaveData::Instance();
    // all_of is true for an empty list, so an empty garage has to be ruled out first.
    if (garage->truckSaveDatas.empty() || !std::ranges::all_of(garage->truckSaveDatas, IsRetiredBus)) {
        return false;
    }
    // Among equals the first one is taken: with worths of 5, 3 and 3 it is the second bus.
    const auto cheapest = std::ranges::min_element(garage->truckSaveDatas, {}, [](const GarageSaveData::Bus& bus) {
        return garage::PlayerCompensationSO::Get().GetWorth(bus->truckBuildSaveData);
    });
    // A copy, because the bus that holds the original is about to be deleted. The callbacks below
    // refer to this local, so they must run before the method returns.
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
    // A number above zero means that the record was stamped before, and then no event is raised.
    if (PlayerData::Instance()->gameVersionNumber > 0) {
        return;
    }
    PlayerData::UpdateGameVersion(CURRENT_GAME_VERSION);
    OnGameVersionChanged.Raise();
}

} // namespace gameflow
