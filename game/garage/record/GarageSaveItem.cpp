// What a single bus can do, and what is put right when the garage is loaded.

#include "engine/assets/Resources.h"
#include "engine/core/Text.h"
#include "engine/maths/Maths.h"
#include "game/career/skills/SkillTree.h"
#include "game/foundation/time/SteadyClock.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/condition/BusConditionConfigSO.h"
#include "game/garage/deals/PlayerCompensationSO.h"
#include "game/garage/record/GarageSaveData.h"

#include <algorithm>
#include <cmath>
#include <set>

using engine::Ref;

namespace garage {

// --- A bus ---

TruckCustomizationPreset GarageSaveItem::GetCurrentCustomization() const {
    TruckCustomizationPreset preset = GetPreset();
    preset.hornId = hornFileLocation;
    preset.reverseSound = reverseSoundFileLocation;
    return preset;
}

VehicleAmenitiesSaveItem* GarageSaveItem::TryGetAmenity(AmenityType type) {
    const auto amenity = std::ranges::find(vehicleAmenitiesSaveItems, type, &VehicleAmenitiesSaveItem::amenityType);
    return amenity != vehicleAmenitiesSaveItems.end() ? &*amenity : nullptr;
}

std::vector<AmenityType> GarageSaveItem::GetInstalledAmenities() const {
    std::vector<AmenityType> installed;
    for (const VehicleAmenitiesSaveItem& item : vehicleAmenitiesSaveItems) {
        if (item.isBought) {
            installed.push_back(item.amenityType);
        }
    }
    return installed;
}

float GarageSaveItem::GetDamage(const std::string& id) const {
    const auto damage = std::ranges::find(damageDatas, id, &DamageData::DamageId);
    return damage != damageDatas.end() ? damage->Damage : 0.0f;
}

void GarageSaveItem::SetDamage(const std::string& id, float value) {
    const auto damage = std::ranges::find(damageDatas, id, &DamageData::DamageId);
    if (damage != damageDatas.end()) {
        damage->Damage = value;
    } else {
        damageDatas.push_back({id, value});
    }
}

void GarageSaveItem::ApplyDamage(float tripKm, float reduceFraction) {
    kilometersDriven += tripKm;
    partsSaveCollection.ApplyDamage(tripKm * (1.0f - engine::Clamp01(reduceFraction)), kilometersDriven);
}

float GarageSaveItem::GetBusCondition() {
    const BusConditionConfigSO& rules = BusConditionConfigSO::Get();
    const float capacity = rules.GetCapacity(truckID);
    busCondition = busConditionInitialized ? rules.Clamp(busCondition, capacity) : capacity;
    busConditionInitialized = true;
    return busCondition;
}

bool GarageSaveItem::CanDrive() const {
    return truckAvailableState == GarageItemAvailableState::Available && !IsRetired(truckBuildSaveData);
}

void GarageSaveItem::CreatePartsSaveItem() {
    const GarageInfo& garage = GarageInfo::Get();
    const EngineSO* engine = nullptr;
    const GearBoxSO* gearBox = nullptr;
    if (!garage.engineInfo->TryGetEngineSO(truckBuildSaveData.engineSaveData.engineID, engine) ||
        !garage.gearBoxInfo->TryGetGearBoxSO(truckBuildSaveData.gearBoxSaveData.gearBoxID, gearBox)) {
        return;
    }
    partsSaveCollection =
        PartsSaveCollection::MakeNew({engine->healthReduceFactorPerKM, engine->maxHealthReduceFactorPerKM},
                                     {gearBox->healthReduceFactorPerKM, gearBox->maxHealthReduceFactorPerKM});
}

// --- What no game could go on with ---

// Parts that the model isn't offered with become its own: also those of games in which all models shared their
// gearboxes.
static void CheckBuild(foundation::RecordCheck& check, VehicleBuildSaveData& build, const VehicleSO& model) {
    const VehicleBuildSaveData usual = model.GenerateBaseTruck();
    EnginePriceData engine;
    GearBoxPriceData gearBox;
    const auto replace = [&](const char* field, auto& value, auto otherwise) {
        check.Report(model.vehicleName + "'s " + field, std::to_string(static_cast<int>(value)),
                     engine::ToText(otherwise));
        value = otherwise;
    };
    if (build.truckID != model.vehicleID) {
        replace("truckBuildSaveData", build.truckID, usual.truckID);
    }
    if (!model.TryGetEnginePriceData(build.engineSaveData.engineID, engine)) {
        replace("engineID", build.engineSaveData.engineID, usual.engineSaveData.engineID);
    }
    if (!model.TryGetGearBoxPriceData(build.gearBoxSaveData.gearBoxID, gearBox)) {
        replace("gearBoxID", build.gearBoxSaveData.gearBoxID, usual.gearBoxSaveData.gearBoxID);
    }
    if (build.chasisSaveData.chasisID != model.chasisID) {
        replace("chasisID", build.chasisSaveData.chasisID, usual.chasisSaveData.chasisID);
    }
}

// What its model comes with now, it has as well.
static void AddDefaultAmenities(GarageSaveItem& bus) {
    const VehicleAmenitiesSO* amenities = nullptr;
    if (!GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(bus.truckID, amenities)) {
        return;
    }
    for (const AmenityType type : amenities->defaultAmenities) {
        if (VehicleAmenitiesSaveItem* own = bus.TryGetAmenity(type)) {
            own->isBought = true;
        }
    }
}

void GarageSaveItem::Check(foundation::RecordCheck& check) {
    const VehicleInfoSO& models = *GarageInfo::Get().truckInfo;
    Ref<VehicleSO> model;
    // What it is built as comes first: that model may have been away from the catalogue, and have come back.
    if (!models.TryGetTruckSO(truckBuildSaveData.truckID, model) && !models.TryGetTruckSO(truckID, model)) {
        model = models.vehicleSOs.front();
    }
    if (truckID != model->vehicleID) {
        check.Report("truckID", std::to_string(static_cast<int>(truckID)), model->vehicleName);
        truckID = model->vehicleID;
    }
    const bool isRetired = IsRetired(truckBuildSaveData); // sold for its parts; it only looks like another model
    if (!isRetired) {
        CheckBuild(check, truckBuildSaveData, *model);
    }
    if (const auto catalogue = engine::Resources::Load<TruckCustomizationSO>(model->vehicleCustomizationPath)) {
        AddMissingOptions(*catalogue);
    }
    AddDefaultAmenities(*this);
    check.NotEmpty("truckName", truckName, model->vehicleName);
    if (partsSaveCollection.partsSaveDatas.empty()) {
        CreatePartsSaveItem();
        check.Report("partsSaveCollection", "empty", "new");
    }
    check.Range("kilometersDriven", kilometersDriven, 0.0f);
    check.Range("fuelPercentage", fuelPercentage, 0.05f, 1.0f);
    check.Range("tripCount", tripCount, 0);
    check.Range("mudguard", dirt.mudguard, 0.0f, 1.0f);
    check.Range("body", dirt.body, 0.0f, 1.0f);
    check.Range("glass", dirt.glass, 0.0f, 1.0f);
    check.Range("wiper", dirt.wiper, 0.0f, 1.0f);
    check.Range("visibility", dirt.visibility, 0.0f, 1.0f);
    for (PartsSaveData& part : partsSaveCollection.partsSaveDatas) {
        check.Range("health", part.health, 0.0f, 1.0f);
    }
    std::erase_if(damageDatas, [&](const DamageData& part) {
        const bool isPossible = part.Damage >= 0.0f && part.Damage <= 1.0f; // no when it isn't a number
        if (!isPossible) {
            check.Report("damageDatas", part.DamageId + " " + std::to_string(part.Damage), "whole");
        }
        return !isPossible;
    });
    for (ColorCustomizationSaveItem& item : colorCustomizationSaveItems) {
        ColorCustomizationTypeData& color = item.colorCustomizationTypeData;
        check.Range("h", color.h, 0.0f, 1.0f);
        check.Range("s", color.s, 0.0f, 1.0f);
        check.Range("v", color.v, 0.0f, 1.0f);
    }
}

void GarageSaveData::Check(foundation::RecordCheck& check) {
    std::set<std::string> known;
    std::erase_if(truckSaveDatas, [&](const Bus& bus) {
        const bool isSpare = !bus || (!bus->uniqueID.empty() && !known.insert(bus->uniqueID).second);
        if (isSpare) {
            check.Report("truckSaveDatas", bus ? "two buses with the id " + bus->uniqueID : "a bus without a record",
                         "one less");
        }
        return isSpare;
    });
    for (const Bus& bus : truckSaveDatas) {
        check.NotEmpty("uniqueID", bus->uniqueID, engine::NewGuid());
        bus->Check(check);
    }
    const auto owned = static_cast<std::int32_t>(truckSaveDatas.size());
    slots.TakeOver(check, "noOfTruckCanBuy2", noOfTruckCanBuy2, career::TypeOfSkillTree::Trucks_Count);
    slots.Check(check);
    check.Range("first", slots.first, 1); // the others are counted, and sold, from that one on
    check.Range("currentlyOwnedTruckCount", currentlyOwnedTruckCount, owned, owned);
    check.Range("remainingAttempts", garageRentData.remainingAttempts, 0, 2);
    for (RentAdSaveData& ads : garageRentData.ads) {
        check.Range("watched", ads.watched, 0, 100);
    }
    foundation::SteadyClock::Check(check, "refreshTime", garageRentData.refreshTime, GarageRentData::refreshHours);
    Ref<VehicleSO> rented;
    if (garageRentData.isRented && !GarageInfo::Get().truckInfo->TryGetTruckSO(garageRentData.truckID, rented)) {
        check.Report("garageRentData", "a bus that isn't in the catalogue", "no rent");
        garageRentData.isRented = false;
        garageRentData.truckID = VehicleID::None;
    }
}

} // namespace garage
