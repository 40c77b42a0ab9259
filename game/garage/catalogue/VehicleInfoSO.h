#pragma once
// VehicleInfoSO: the catalogue of bus models, and the classes they belong to. Whoever shows, prices, lends or builds a
// bus asks here by VehicleID; what a player owns stores only ids.
//
//   Ref<VehicleSO> model;
//   if (GarageInfo::Get().truckInfo->TryGetTruckSO(VehicleID::KARO_Deluxe, model)) {
//       VehicleBuildSaveData build = model->GenerateBaseTruck();
//   }

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/garage/VehicleBuild.h"
#include "game/ui/widgets/PlayerLevelLock.h"
#include "game/world/builders/BusDesign.h"
#include "game/world/builders/BusLivery.h"

#include <string>
#include <vector>

namespace garage {

GAME_ENUM(TruckPurchaseType, int, Showroom, Store, Event)

// What a part costs on one model. The first of a model's list is what it comes with.
struct EnginePriceData {
    EngineID engineID = EngineID::None;
    career::ItemBuyValueData itemBuyValueData;
    RECORD(EnginePriceData, engineID, itemBuyValueData)
};

struct GearBoxPriceData {
    GearBoxID gearBoxID = GearBoxID::None;
    career::ItemBuyValueData itemBuyValueData;
    RECORD(GearBoxPriceData, gearBoxID, itemBuyValueData)
};

struct FuelSO {
    float tankCapacity = 30.0f;        // litres
    float fuelMultipiler = 100.0f;     // how fast the ride uses it up
    float fuelEfficiency = 7.0f;       // km a litre, as shown
    float fuelRangeKM = 100.0f;        // as shown
    float consumptionPerSecond = 0.0f; // litres, by which jobs are paid
    RECORD(FuelSO, tankCapacity, fuelMultipiler, fuelEfficiency, fuelRangeKM, consumptionPerSecond)

    float GetConsumptionPerHour() const { return consumptionPerSecond * 3600.0f; }
};

// One model: a data asset below "Garage/Models".
class VehicleSO : public engine::DataAsset, public ui::IRequiredPlayerLevel {
    DATA_ASSET(VehicleSO, DataAsset)

public:
    VehicleID vehicleID = VehicleID::None;
    std::string vehicleName;
    engine::Ref<engine::Sprite> vehicleIcon;
    BusType truckType = BusType::None;
    BusSeatCategory busSeatCategory = BusSeatCategory::Seater;
    std::vector<EnginePriceData> enginePriceData;
    std::vector<GearBoxPriceData> gearBoxPriceData;
    ChasisID chasisID = ChasisID::None;
    CabinID cabinID = CabinID::None;
    career::ItemBuyValueData priceData;
    TruckPurchaseType purchaseType = TruckPurchaseType::Showroom;
    bool canBeRented = false; // for one ride
    std::int32_t adNeedsToRent = 1;
    std::int32_t vehicleDurability = 100; // 0..100, as shown
    float comfortMeter = 0.0f;            // some contracts ask for it
    bool hasAc = false;
    FuelSO fuel;
    VehicleInitializationData vehicleInitializationData;
    std::string vehicleCustomizationPath; // of its TruckCustomizationSO

    // What it looks like.
    world::BusDesign design;
    world::BusLivery livery;

    FIELDS(vehicleID, vehicleName, vehicleIcon, truckType, busSeatCategory, enginePriceData, gearBoxPriceData, chasisID,
           cabinID, priceData, purchaseType, canBeRented, adNeedsToRent, vehicleDurability, comfortMeter, hasAc, fuel,
           vehicleInitializationData, vehicleCustomizationPath, design, livery)

    // The pictures of all models, which are their icons.
    static void RegisterPictures();

    int GetRequiredLevel() const override; // of its class

    // The model as it leaves the factory.
    VehicleBuildSaveData GenerateBaseTruck() const;

    bool TryGetEnginePriceData(EngineID id, EnginePriceData& price) const;
    bool TryGetGearBoxPriceData(GearBoxID id, GearBoxPriceData& price) const;

protected:
    void WhenLoaded() override; // refuses models that couldn't drive
};

// A class of buses.
struct TruckTypeAndLevelData : ui::IRequiredPlayerLevel {
    BusType truckType = BusType::None;
    std::int32_t levelRequired = 1; // the master level that opens it
    engine::Ref<engine::Sprite> icon;
    RECORD(TruckTypeAndLevelData, truckType, levelRequired, icon)

    int GetRequiredLevel() const override { return levelRequired; }
};

class VehicleInfoSO : public engine::DataAsset {
    DATA_ASSET(VehicleInfoSO, DataAsset)

public:
    std::int32_t maximumNoOfTruckCanBuy = 6; // slots, without those that skills give
    std::vector<engine::Ref<VehicleSO>> vehicleSOs;
    std::vector<TruckTypeAndLevelData> truckTypeAndLevelDatas; // by level
    FIELDS(maximumNoOfTruckCanBuy, vehicleSOs, truckTypeAndLevelDatas)

    // --- Models ---

    bool TryGetTruckSO(VehicleID id, engine::Ref<VehicleSO>& model) const;
    // For developers, who type it. Throws std::invalid_argument with the names that there are.
    engine::Ref<VehicleSO> GetBusSO(std::string_view name) const;
    bool TryGetTruckSOList(BusType type, std::vector<engine::Ref<VehicleSO>>& models) const;
    int GetLowestPrice(BusType type) const; // in cash; 0 for a class without models

    // --- Classes ---

    bool TryGetTruckTypeData(BusType type, const TruckTypeAndLevelData*& data) const;
    int GetRequiredLevelFor(BusType type) const; // 1 for a class without a row
    // The class that opens at exactly this level.
    bool TryGetNextCategoryForMasterLevel(int level, const TruckTypeAndLevelData*& data) const;
    // The first class that is still closed at this level.
    bool TryGetNextCategoryByMasterLevel(int level, const TruckTypeAndLevelData*& data) const;
    // The level at which the class after this one opens; 30 after the last.
    bool TryGetNextBusClassLevel(BusType type, int& level) const;

    // --- The player's garage ---

    bool CanBuyTruckSlot() const;
    // Of each bus that he has, also twice, and of the one that he rents.
    std::vector<BusType> GetTruckTypesOwnedByPlayer() const;
};

} // namespace garage
