/*
 * Finds how dirty a bus is, prices the wash and carries it out against cash or an ad. Both ways of
 * paying look the bus up first and end with NotOwned if there is none; they keep the dirt read
 * then for the report, since the wash changes it. The wash itself goes as a callback to the sale
 * or the ad. What comes of either is logged before the caller hears of it.
 */
#include "game/facilities/wash/BusWashService.h"

#include "game/career/currencies/ICurrencyResolver.h"
#include "game/facilities/wash/WashAnalytics.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/services/ads/AdController.h"

#include <algorithm>
#include <cmath>

using garage::GarageSaveData;
using garage::VehicleDirt;

namespace facilities {

int BusWashService::GetPrice(float dirt, int allOver) {
    // Rounds to the nearest 100 but stays at 500 or above: with 8000 for all over, a share of 0.37
    // gives 2960 and so 3000, while 0.03 gives 240, rounds to 200 and is raised to 500.
    constexpr float step = 100.0f;
    constexpr int least = 500;
    return std::max(least, static_cast<int>(step * std::nearbyint(static_cast<float>(allOver) * dirt / step)));
}

bool BusWashService::TryGetDirt(const std::string& uniqueID, float& visibility, bool& isOwned) {
    const GarageSaveData::Bus own = GarageSaveData::TryGetTruckSaveData(uniqueID);
    const engine::Ref<VehicleDirt> driven = VehicleDirt::FindLive(uniqueID);
    isOwned = own != nullptr;
    // The bus on the road goes before its saved record. One that is only live is found too, with
    // isOwned false.
    visibility = driven ? driven->GetVisibility() : own ? own->dirt.GetShare() : 0.0f;
    return driven || own;
}

void BusWashService::Wash(const std::string& uniqueID) {
    if (const engine::Ref<VehicleDirt> driven = VehicleDirt::FindLive(uniqueID)) {
        driven->Wash();
    } else if (const GarageSaveData::Bus own = GarageSaveData::TryGetTruckSaveData(uniqueID)) {
        // The record is changed on a copy, which goes back through SetDirt.
        garage::VehicleDirtState clean = own->dirt;
        clean.Wash(garage::VehicleDirtState::Today());
        GarageSaveData::SetDirt(uniqueID, clean);
    }
}

BusWashResult BusWashService::WashWithCash(const std::string& uniqueID, int cashCost,
                                           career::ICurrencyResolver& wallet) {
    float dirt = 0.0f;
    bool isOwned = false;
    if (!TryGetDirt(uniqueID, dirt, isOwned)) {
        return BusWashResult::NotOwned;
    }
    const bool isPaid = wallet.TrySell<GarageSaveData>(career::ItemBuyValueData::Cash(cashCost),
                                                       career::ResourceArg::ItemTypeAndID("BusWash", "cash"),
                                                       [&] { Wash(uniqueID); }, {.context = "wash", .purpose = "wash"});
    WashAnalytics::LogAction(isPaid ? "washed" : "insufficient_cash", "cash", cashCost, dirt, isOwned);
    return isPaid ? BusWashResult::Washed : BusWashResult::InsufficientCash;
}

void BusWashService::WashWithAd(const std::string& uniqueID, const std::function<void(BusWashResult)>& onDone) {
    float dirt = 0.0f;
    bool isOwned = false;
    if (!TryGetDirt(uniqueID, dirt, isOwned)) {
        return onDone(BusWashResult::NotOwned);
    }
    // Captures copies, as the ad may end after this call has returned and its reference parameters
    // are gone.
    const auto whenSeen = [=](services::RewardGiven) {
        Wash(uniqueID);
        WashAnalytics::LogAction("washed", "ad", 0, dirt, isOwned);
        onDone(BusWashResult::Washed);
    };
    const auto whenNone = [=] {
        WashAnalytics::LogAction("ad_unavailable", "ad", 0, dirt, isOwned);
        onDone(BusWashResult::AdUnavailable);
    };
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::BusWash, whenSeen, whenNone);
}

} // namespace facilities
