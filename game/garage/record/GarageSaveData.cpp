#include "game/garage/record/GarageSaveData.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/maths/Maths.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/skills/SkillTree.h"
#include "game/foundation/time/SteadyClock.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/condition/BusConditionConfigSO.h"
#include "game/garage/record/BusPurchases.h"
#include "game/garage/record/RatingSystem.h"

#include <algorithm>
#include <set>

using engine::Log;
using engine::Ref;

namespace garage {

using Bus = GarageSaveData::Bus;

static Ref<VehicleSO> FindModel(VehicleID id) {
    Ref<VehicleSO> model;
    GarageInfo::Get().truckInfo->TryGetTruckSO(id, model);
    return model;
}

static bool IsOfType(VehicleID id, BusType type) {
    const Ref<VehicleSO> model = FindModel(id);
    return model && model->truckType == type;
}

// Calls `change` with the bus and saves; without the bus nothing happens.
template <class Change>
static void ChangeBus(const std::string& uniqueID, Change change) {
    if (const Bus bus = GarageSaveData::TryGetTruckSaveData(uniqueID)) {
        change(*bus);
        GarageSaveData::Save();
    }
}

std::vector<std::string> GarageSaveData::GetSaleNames() const {
    std::vector<std::string> names;
    for (const Bus& bus : truckSaveDatas) {
        std::ranges::move(garage::GetSaleNames(*bus), std::back_inserter(names));
    }
    return names;
}

// --- Buses ---

Bus GarageSaveData::TryGetTruckSaveData(const std::string& uniqueID) {
    const auto& buses = Instance()->truckSaveDatas;
    const auto bus = std::ranges::find(buses, uniqueID, [](const Bus& one) { return one->uniqueID; });
    return bus != buses.end() ? *bus : nullptr;
}

Bus GarageSaveData::GetHomeScreenBus() {
    const auto garage = Instance();
    const auto isHere = [](const Bus& bus) { return bus->CanDrive(); };
    const Bus last = TryGetTruckSaveData(garage->lastEquippedTruckUniqueId);
    if (last && isHere(last)) {
        return last;
    }
    const auto first = std::ranges::find_if(garage->truckSaveDatas, isHere);
    const Bus other = first != garage->truckSaveDatas.end() ? *first : nullptr;
    if (!last) { // else it is shown again when it is back
        garage->lastEquippedTruckUniqueId = other ? other->uniqueID : "";
    }
    return other;
}

void GarageSaveData::SetTruckAsEquipped(const std::string& uniqueID) {
    Instance()->equippedTruckUniqueId = uniqueID;
    Save();
}

void GarageSaveData::SetTruckName(const std::string& uniqueID, const std::string& name) {
    ChangeBus(uniqueID, [&](GarageSaveItem& bus) { bus.truckName = name; });
}

int GarageSaveData::GetNoOfTrucksOwnedFor(VehicleID model) {
    return static_cast<int>(
        std::ranges::count(Instance()->truckSaveDatas, model, [](const Bus& bus) { return bus->truckID; }));
}

bool GarageSaveData::IsTruckTypeBought(BusType type) {
    return std::ranges::any_of(Instance()->truckSaveDatas,
                               [type](const Bus& bus) { return IsOfType(bus->truckID, type); });
}

bool GarageSaveData::IsTruckTypeBoughtOrRented(BusType type) {
    VehicleID rented{};
    return IsTruckTypeBought(type) || (TryGetRentedTruck(rented) && IsOfType(rented, type));
}

// --- Getting and giving away ---

int GarageSaveData::GetNumberOfSlots() { return Instance()->slots.Count(career::TypeOfSkillTree::Trucks_Count); }

int GarageSaveData::GetSlotsInHeadquarters() { return Instance()->slots.CountBought(); }

bool GarageSaveData::CanBuy() { return Instance()->currentlyOwnedTruckCount < GetNumberOfSlots(); }

void GarageSaveData::AddNumberOfTruckCanBuyCount(std::int32_t count) {
    for (int i = 0; i < count; ++i) {
        Instance()->slots.Buy();
    }
    Save();
}

void GarageSaveData::AddGivenSlot() {
    Instance()->slots.Give();
    Save();
}

void GarageSaveData::MakeRoomForAll() {
    Instance()->slots.HaveAtLeast(Instance()->currentlyOwnedTruckCount, career::TypeOfSkillTree::Trucks_Count);
    Save();
}

static std::vector<VehicleAmenitiesSaveItem> MakeAmenities(VehicleID model) {
    std::vector<VehicleAmenitiesSaveItem> items;
    const VehicleAmenitiesSO* amenities = nullptr;
    if (GarageInfo::Get().vehicleAmenitiesInfo->TryGetVehicleAmenitiesSO(model, amenities)) {
        for (const AmenityType type : amenities->defaultAmenities) {
            items.push_back({type, true});
        }
        for (const AmenityType type : amenities->additionalAmenities) {
            items.push_back({type, false});
        }
    }
    return items;
}

bool GarageSaveData::CreateTruckSaveData(const VehicleBuildSaveData& build, std::string& uniqueID) {
    uniqueID.clear();
    const Ref<VehicleSO> model = FindModel(build.truckID);
    if (!CanBuy() || !model) {
        Log::Error(model ? "[GarageSaveData/CreateTruckSaveData]:NoOfTruckCanBuy is Low"
                         : "[GarageSaveData/CreateTruckSaveData]: the catalogue has no such bus: " +
                               std::to_string(static_cast<int>(build.truckID)));
        return false;
    }
    const Bus bus = std::make_shared<GarageSaveItem>();
    if (const auto catalogue = engine::Resources::Load<TruckCustomizationSO>(model->vehicleCustomizationPath)) {
        static_cast<BusLook&>(*bus) = BusLook::MakeNew(*model, *catalogue);
    }
    bus->truckID = build.truckID;
    bus->truckName = model->vehicleName;
    bus->uniqueID = uniqueID = engine::NewGuid();
    bus->truckBuildSaveData = build;
    bus->CreatePartsSaveItem();
    bus->vehicleRating = RatingConfigSO::Get().defaultVehicleRating;
    bus->vehicleAmenitiesSaveItems = MakeAmenities(build.truckID);
    bus->hornFileLocation = model->vehicleInitializationData.hornFileLocation;
    bus->reverseSoundFileLocation = model->vehicleInitializationData.reverseSoundPath;

    const auto garage = Instance();
    garage->truckSaveDatas.push_back(bus);
    ++garage->currentlyOwnedTruckCount;
    garage->equippedTruckUniqueId = uniqueID;
    Save();
    career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::BuyTruck, 1);
    return true;
}

void GarageSaveData::DeleteTruckSaveData(const std::string& uniqueID, bool reduceCount) {
    const auto garage = Instance();
    if (std::erase_if(garage->truckSaveDatas, [&](const Bus& bus) { return bus->uniqueID == uniqueID; }) > 0) {
        garage->currentlyOwnedTruckCount -= reduceCount ? 1 : 0;
        garage->soldBuses.push_back(uniqueID);
        Save();
    }
}

void GarageSaveData::SetAmenityAsBought(const std::string& uniqueID, AmenityType type) {
    ChangeBus(uniqueID, [type](GarageSaveItem& bus) {
        if (VehicleAmenitiesSaveItem* amenity = bus.TryGetAmenity(type)) {
            amenity->isBought = true;
        }
    });
}

// --- Driving ---

void GarageSaveData::SetNormalizedFuelPercent(const std::string& uniqueID, float share) {
    ChangeBus(uniqueID, [share](GarageSaveItem& bus) { bus.fuelPercentage = std::clamp(share, 0.05f, 1.0f); });
}

float GarageSaveData::GetFuelPercentage(const std::string& uniqueID) {
    const Bus bus = TryGetTruckSaveData(uniqueID);
    return bus ? bus->fuelPercentage : 1.0f;
}

void GarageSaveData::ApplyDamage(const std::string& uniqueID, float tripKm, float totalKm) {
    ChangeBus(uniqueID, [=](GarageSaveItem& bus) { bus.partsSaveCollection.ApplyDamage(tripKm, totalKm); });
}

// --- Condition ---

bool GarageSaveData::TryGetBusCondition(const std::string& uniqueID, float& condition, float& capacity) {
    const Bus bus = TryGetTruckSaveData(uniqueID);
    condition = bus ? bus->GetBusCondition() : 0.0f;
    capacity = bus ? BusConditionConfigSO::Get().GetCapacity(bus->truckID) : 0.0f;
    return bus != nullptr;
}

float GarageSaveData::SetBusCondition(const std::string& uniqueID, float condition) {
    float stored = -1.0f;
    ChangeBus(uniqueID, [&](GarageSaveItem& bus) {
        const BusConditionConfigSO& rules = BusConditionConfigSO::Get();
        stored = bus.busCondition = rules.Clamp(condition, rules.GetCapacity(bus.truckID));
        bus.busConditionInitialized = true;
    });
    return stored;
}

float GarageSaveData::RepairBusCondition(const std::string& uniqueID) {
    const Bus bus = TryGetTruckSaveData(uniqueID);
    if (!bus) {
        return -1.0f;
    }
    bus->partsSaveCollection.RepairAllParts();
    bus->damageDatas.clear();
    return SetBusCondition(uniqueID, BusConditionConfigSO::Get().GetCapacity(bus->truckID));
}

void GarageSaveData::SetDirt(const std::string& uniqueID, const VehicleDirtState& dirt) {
    ChangeBus(uniqueID, [&](GarageSaveItem& bus) { bus.dirt = dirt; });
}

// --- Look ---

void GarageSaveData::SaveColorData(const std::string& uniqueID, ColorCustomizablePart part, CustomizationType type,
                                   SavedColorValues color) {
    ChangeBus(uniqueID, [&](GarageSaveItem& bus) { bus.Paint({{color.h, color.s, color.v, type, part}}); });
}

void GarageSaveData::SetHornAsEquipped(const std::string& uniqueID, const std::string& path) {
    ChangeBus(uniqueID, [&](GarageSaveItem& bus) { bus.hornFileLocation = path; });
}

void GarageSaveData::SetReverseSoundAsEquipped(const std::string& uniqueID, const std::string& path) {
    ChangeBus(uniqueID, [&](GarageSaveItem& bus) { bus.reverseSoundFileLocation = path; });
}

// --- Rent ---

bool GarageSaveData::TryGetRentedTruck(VehicleID& model) {
    const GarageRentData& rent = Instance()->garageRentData;
    model = rent.isRented ? rent.truckID : VehicleID::None;
    return rent.isRented;
}

void GarageSaveData::RentTruck(VehicleID model) {
    constexpr const char* everRented = "FirstTruckRented";
    if (!engine::StoredSettings::HasKey(everRented)) {
        engine::StoredSettings::SetInt(everRented, 1);
        engine::StoredSettings::Save();
    }
    GarageRentData& rent = Instance()->garageRentData;
    rent.isRented = true;
    rent.truckID = model;
    rent.remainingAttempts = std::clamp(rent.remainingAttempts - 1, 0, 2);
    if (rent.remainingAttempts == 0) {
        rent.refreshTime = foundation::SteadyClock::GetUtcNow().AddHours(GarageRentData::refreshHours);
    }
    Save();
}

void GarageSaveData::CompleteRent() {
    GarageRentData& rent = Instance()->garageRentData;
    rent.isRented = false;
    rent.truckID = VehicleID::None;
    Save();
}

// --- The copy of another device ---

void GarageSaveData::ValidateOnlineData(const GarageSaveData* cloudCopy) {
    constexpr std::size_t mostBuses = 20;
    if (!cloudCopy) {
        return;
    }
    Load();
    GarageSaveData& own = *Instance();
    std::vector<Bus> buses = own.truckSaveDatas; // all of them stay, however many come
    for (const Bus& bus : cloudCopy->truckSaveDatas) {
        const auto known = std::ranges::find_if(buses, [&](const Bus& one) {
            return bus && (bus->uniqueID.empty() ? one->truckBuildSaveData == bus->truckBuildSaveData
                                                 : one->uniqueID == bus->uniqueID);
        });
        if (known != buses.end()) {
            AddPurchases(**known, *bus);
        } else if (bus && buses.size() < mostBuses) {
            bus->truckAvailableState = GarageItemAvailableState::Available; // drivers are on the road on one machine
            buses.push_back(bus);
        }
    }
    std::ranges::stable_sort(buses, {}, [](const Bus& bus) { return bus->truckBuildSaveData.truckID; });
    own.slots.Merge(cloudCopy->slots);
    own.currentlyOwnedTruckCount = static_cast<std::int32_t>(buses.size());
    own.truckSaveDatas = std::move(buses);
    if (own.equippedTruckUniqueId.empty()) {
        own.equippedTruckUniqueId = cloudCopy->equippedTruckUniqueId;
    }
    if (own.lastEquippedTruckUniqueId.empty()) {
        own.lastEquippedTruckUniqueId = cloudCopy->lastEquippedTruckUniqueId;
    }
    foundation::RecordCheck check("GarageSaveData");
    own.Check(check);
    Save();
}

} // namespace garage
