#include "game/facilities/care/BusRepairService.h"

#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/facilities/care/BusConditionAnalytics.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/damage/DamageHandler.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/services/ads/AdController.h"

using engine::Ref;
using engine::ToText;
using garage::BusConditionConfigSO;
using garage::BusConditionTracker;
using garage::GarageSaveData;

namespace facilities {

// None when this bus isn't being driven.
static Ref<BusConditionTracker> FindTracker(const std::string& uniqueID) {
    const Ref<BusConditionTracker> tracker = BusConditionTracker::GetCurrent();
    return tracker && tracker->GetUniqueID() == uniqueID ? tracker : Ref<BusConditionTracker>();
}

bool BusRepairService::TryGetStatus(const std::string& uniqueID, BusConditionStatus& status) {
    status = {};
    if (const Ref<BusConditionTracker> tracker = FindTracker(uniqueID)) {
        status.condition = tracker->GetCondition();
        status.capacity = tracker->GetCapacity();
        status.vehicleID = tracker->GetVehicleID();
        status.isOwned = tracker->HasSaveEntry();
    } else if (GarageSaveData::TryGetBusCondition(uniqueID, status.condition, status.capacity)) {
        status.vehicleID = GarageSaveData::TryGetTruckSaveData(uniqueID)->truckID;
        status.isOwned = true;
    } else {
        return false;
    }
    const BusConditionConfigSO& rules = BusConditionConfigSO::Get();
    status.uniqueID = uniqueID;
    status.displayPercent = BusConditionConfigSO::ToDisplayPercent(status.condition);
    status.capacityPercent = BusConditionConfigSO::ToDisplayPercent(status.capacity);
    status.state = rules.GetState(status.condition);
    status.canStartRide = rules.CanStartRide(status.condition);
    status.repair = rules.GetRepairOptions(status.condition, status.capacity, status.vehicleID);
    return true;
}

BusRepairResult BusRepairService::RepairWithCash(const std::string& uniqueID, career::ICurrencyResolver& wallet,
                                                 const std::string& trigger) {
    BusConditionStatus status;
    if (!TryGetStatus(uniqueID, status)) {
        return BusRepairResult::NotOwned;
    }
    if (!status.repair.cashAvailable) {
        return BusRepairResult::NotAllowed;
    }
    const bool isPaid = wallet.TrySell<GarageSaveData>(
        career::ItemBuyValueData::Cash(status.repair.cashCost),
        career::ResourceArg::ItemTypeAndID("BusRepair", std::string(ToText(status.state))),
        [&] { Restore(status, "cash", trigger); }, {.context = "repair", .purpose = "repair"});
    if (!isPaid) {
        BusConditionAnalytics::LogRepairCashShort(trigger, status);
        return BusRepairResult::InsufficientCash;
    }
    return BusRepairResult::Repaired;
}

void BusRepairService::RepairWithAd(const std::string& uniqueID, const std::function<void(BusRepairResult)>& onDone,
                                    const std::string& trigger) {
    BusConditionStatus status;
    if (!TryGetStatus(uniqueID, status)) {
        return onDone(BusRepairResult::NotOwned);
    }
    if (!status.repair.adAvailable) {
        return onDone(BusRepairResult::NotAllowed);
    }
    const auto whenSeen = [=](services::RewardGiven) {
        Restore(status, "ad", trigger);
        onDone(BusRepairResult::Repaired);
    };
    const auto whenNone = [=] {
        BusConditionAnalytics::LogNotRepaired(trigger, "ad_unavailable", status, status.displayPercent);
        onDone(BusRepairResult::AdUnavailable);
    };
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::BusConditionRepair, whenSeen, whenNone);
}

void BusRepairService::Restore(const BusConditionStatus& before, const char* method, const std::string& trigger) {
    GarageSaveData::RepairBusCondition(before.uniqueID);
    if (const Ref<BusConditionTracker> tracker = FindTracker(before.uniqueID)) {
        tracker->SetCondition(tracker->GetCapacity());
    }
    if (const auto damage = garage::DamageHandler::FindLive(before.uniqueID)) {
        damage->RepairAll();
    }
    foundation::GameDebug::Log(engine::Format("[BusRepair] '{0}' repaired by {1}: {2:0.#} → {3:0.#} (state {4}).",
                                              before.uniqueID, method, before.condition, before.capacity,
                                              ToText(before.state)));
    BusConditionAnalytics::LogRepaired(trigger, method, before, before.capacityPercent);
}

} // namespace facilities
