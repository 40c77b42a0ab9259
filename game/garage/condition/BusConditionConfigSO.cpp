#include "game/garage/condition/BusConditionConfigSO.h"

#include "engine/maths/Maths.h"
#include "game/garage/GarageInfo.h"

#include <algorithm>
#include <cmath>

using engine::Ref;

namespace garage {

DATA_ASSET_CODE(BusConditionConfigSO)

const BusConditionConfigSO& BusConditionConfigSO::Get() { return *GarageInfo::Get().busConditionConfig; }

// --- Capacity ---

const BusConditionConfigSO::BusCapacityEntry* BusConditionConfigSO::FindEntry(VehicleID model) const {
    const auto entry = std::ranges::find(busCapacities, model, &BusCapacityEntry::vehicleID);
    return entry != busCapacities.end() ? &*entry : nullptr;
}

float BusConditionConfigSO::GetCapacity(VehicleID model) const {
    const BusCapacityEntry* entry = FindEntry(model);
    return std::clamp(entry ? entry->maxCapacity : defaultCapacity, 1.0f, MaxCapacityUpperLimit);
}

float BusConditionConfigSO::GetTopSpeedReductionTrigger(VehicleID model) const {
    const BusCapacityEntry* entry = FindEntry(model);
    return entry ? entry->topSpeedReductionTrigger : topSpeedReductionTrigger;
}

float BusConditionConfigSO::Clamp(float condition, float capacity) const {
    return std::max(std::min(condition, capacity), std::max(conditionFloor, 0.0f));
}

// --- States ---

int BusConditionConfigSO::ToDisplayPercent(float condition) { return engine::RoundToInt(condition); }

const BusConditionConfigSO::ConditionBand* BusConditionConfigSO::GetBand(float condition) const {
    const int percent = ToDisplayPercent(condition);
    const auto band = std::ranges::find_if(bands, [=](const auto& one) { return percent >= one.minPercent; });
    return band != bands.end() ? &*band : nullptr;
}

BusConditionState BusConditionConfigSO::GetState(float condition) const {
    const ConditionBand* band = GetBand(condition);
    return band ? band->state : BusConditionState::Unusable;
}

bool BusConditionConfigSO::CanStartRide(float condition) const {
    return GetState(condition) != BusConditionState::Unusable;
}

// --- Prices ---

int BusConditionConfigSO::GetBusPrice(VehicleID model) const {
    Ref<VehicleSO> bus;
    return vehicleInfo && vehicleInfo->TryGetTruckSO(model, bus) ? std::max(0, bus->priceData.buyingValue) : 0;
}

int BusConditionConfigSO::GetRepairCost(float condition, VehicleID model) const {
    const ConditionBand* band = GetBand(condition);
    if (!band && !bands.empty()) {
        band = &bands.back();
    }
    return band && band->cashRepairRate > 0.0f
               ? engine::RoundToInt(band->cashRepairRate * static_cast<float>(GetBusPrice(model)) * 0.01f)
               : 0;
}

BusRepairOptions BusConditionConfigSO::GetRepairOptions(float condition, float capacity, VehicleID model) const {
    const ConditionBand* band = GetBand(condition);
    BusRepairOptions options;
    options.needsRepair = ToDisplayPercent(condition) < ToDisplayPercent(capacity);
    options.state = GetState(condition);
    options.isCritical = options.state == BusConditionState::Unusable;
    options.cashCost = GetRepairCost(condition, model);
    options.cashAvailable = options.needsRepair && options.cashCost > 0;
    const bool isAdOffered = band ? band->adRepair : bands.empty() ? unusableAdRepair : bands.back().adRepair;
    options.adAvailable = options.needsRepair && isAdOffered;
    return options;
}

} // namespace garage
