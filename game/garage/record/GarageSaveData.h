#pragma once
// GarageSaveData: the record of the player's garage: his buses with all that belongs to each of them, how many he may
// have, and the one that he rents for a ride.
//
//   std::string id;
//   if (GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id)) ...      // he has a new bus
//   if (const auto bus = GarageSaveData::TryGetTruckSaveData(id)) { ... bus->kilometersDriven ... }
//
// Buses are known by their uniqueID. Operations work on the one record, and save it; one that gets an id which there
// isn't changes nothing. Code that changes a bus itself saves afterwards.

#include "engine/core/DateTime.h"
#include "game/company/slots/OwnedSlots.h"
#include "game/foundation/saving/SaveRecord.h"
#include "game/garage/record/BusLook.h"
#include "game/garage/record/PartsHealth.h"
#include "game/garage/record/VehicleDirtState.h"

#include <memory>
#include <string>
#include <vector>

namespace garage {

GAME_ENUM(GarageItemAvailableState, int, Available, NotAvailable)

struct VehicleAmenitiesSaveItem {
    AmenityType amenityType = AmenityType::None;
    bool isBought = false;
    RECORD(VehicleAmenitiesSaveItem, amenityType, isBought)
};

struct DamageData {
    std::string DamageId;
    float Damage = 0.0f;
    RECORD(DamageData, DamageId, Damage)
};

// One bus of the player.
struct GarageSaveItem : BusLook {
    VehicleID truckID = VehicleID::None;
    std::string truckName;
    std::string uniqueID;
    float kilometersDriven = 0.0f;
    float fuelPercentage = 1.0f; // 0.05..1
    std::int32_t tripCount = 0;
    std::string hornFileLocation;
    std::string reverseSoundFileLocation;
    GarageItemAvailableState truckAvailableState = GarageItemAvailableState::Available; // not while a driver has it
    VehicleBuildSaveData truckBuildSaveData;
    PartsSaveCollection partsSaveCollection;
    std::vector<VehicleAmenitiesSaveItem> vehicleAmenitiesSaveItems;
    float vehicleRating = 0.0f;
    std::vector<float> recentTripRatings;
    std::vector<std::string> purchasedHorns;
    std::vector<std::string> purchasedReverseSounds;
    std::vector<DamageData> damageDatas;
    float busCondition = 0.0f;
    bool busConditionInitialized = false;
    VehicleDirtState dirt;
    RECORD(GarageSaveItem, truckID, truckName, uniqueID, kilometersDriven, fuelPercentage, tripCount, hornFileLocation,
           reverseSoundFileLocation, truckAvailableState, customizationAreaSaveItems, colorCustomizationSaveItems,
           truckBuildSaveData, partsSaveCollection, vehicleAmenitiesSaveItems, vehicleRating, recentTripRatings,
           purchasedHorns, purchasedReverseSounds, damageDatas, busCondition, busConditionInitialized, dirt,
           formerPaints)

    void Check(foundation::RecordCheck& check);

    // It is here, and none that can only be sold, as its model has left the catalogue.
    bool CanDrive() const;

    // The look with its sounds, for builder and ride.
    TruckCustomizationPreset GetCurrentCustomization() const;

    // Null when the bus doesn't know the amenity.
    VehicleAmenitiesSaveItem* TryGetAmenity(AmenityType type);
    std::vector<AmenityType> GetInstalledAmenities() const;

    float GetDamage(const std::string& id) const;
    void SetDamage(const std::string& id, float value);

    // Its condition, in points: that of a new bus when it was never asked for.
    float GetBusCondition();

    void CreatePartsSaveItem(); // new parts, which wear as the catalogue says of engine and gearbox

    // A trip of a hired driver, who spares the parts by this share.
    void ApplyDamage(float tripKm, float reduceFraction);
};

// Towards a ride with a model that takes several advertisements.
struct RentAdSaveData {
    VehicleID truckID = VehicleID::None;
    std::int32_t watched = 0;
    RECORD(RentAdSaveData, truckID, watched)
};

// A model of the showroom that the player may drive once.
struct GarageRentData {
    static constexpr double refreshHours = 1.0; // after the last attempt

    bool isRented = false;
    VehicleID truckID = VehicleID::None;
    engine::DateTime refreshTime; // UTC
    std::int32_t remainingAttempts = 2;
    std::vector<RentAdSaveData> ads = {};
    RECORD(GarageRentData, isRented, truckID, refreshTime, remainingAttempts, ads)
};

struct GarageSaveData : foundation::SaveRecord<GarageSaveData> {
    static constexpr RecordFile file{Slot::GarageSaveData, 2022, "an empty garage"};
    using Bus = std::shared_ptr<GarageSaveItem>;

    std::int32_t noOfTruckCanBuy2 = 0; // slots in older versions: see OwnedSlots::TakeOver
    company::OwnedSlots slots{.first = 1};
    std::int32_t currentlyOwnedTruckCount = 0;
    std::string equippedTruckUniqueId;     // for rides
    std::string lastEquippedTruckUniqueId; // in the yard
    GarageRentData garageRentData;
    std::vector<Bus> truckSaveDatas;    // in the order in which he got them
    std::vector<std::string> soldBuses; // their ids: no copy on another machine brings them back
    RECORD(GarageSaveData, noOfTruckCanBuy2, slots, currentlyOwnedTruckCount, equippedTruckUniqueId,
           lastEquippedTruckUniqueId, garageRentData, truckSaveDatas, soldBuses)

    void Check(foundation::RecordCheck& check);

    std::vector<std::string> GetSaleNames() const; // see BusPurchases.h

    // --- Buses ---

    static Bus TryGetTruckSaveData(const std::string& uniqueID); // null when there is none
    static bool HasTrucks() { return !Instance()->truckSaveDatas.empty(); }
    static Bus GetHomeScreenBus(); // null when none is there
    static void SetTruckAsEquipped(const std::string& uniqueID);
    static void SetTruckName(const std::string& uniqueID, const std::string& name);
    static int GetNoOfTrucksOwnedFor(VehicleID model);
    static bool IsTruckTypeBought(BusType type);
    static bool IsTruckTypeBoughtOrRented(BusType type);

    // --- Getting and giving away ---

    static int GetNumberOfSlots();                                   // whatever they came from
    static int GetSlotsInHeadquarters();                             // without those of skills and events
    static bool CanBuy();                                            // there is a free slot
    static void AddNumberOfTruckCanBuyCount(std::int32_t count = 1); // more slots
    static void AddGivenSlot();                                      // which takes none of those for sale
    static void MakeRoomForAll();                                    // however many another device has brought
    // A new bus with everything that its model comes with. It is equipped at once. False without a free slot.
    static bool CreateTruckSaveData(const VehicleBuildSaveData& build, std::string& uniqueID);
    // `reduceCount` is false when another one takes its place.
    static void DeleteTruckSaveData(const std::string& uniqueID, bool reduceCount = true);
    static void SetAmenityAsBought(const std::string& uniqueID, AmenityType type);

    // --- Driving ---

    static void SetNormalizedFuelPercent(const std::string& uniqueID, float share);
    static float GetFuelPercentage(const std::string& uniqueID); // 1 of a lent bus
    static void ApplyDamage(const std::string& uniqueID, float tripKm, float totalKm);

    // --- Condition, in points (see BusConditionConfigSO) ---

    // False when he has no such bus.
    static bool TryGetBusCondition(const std::string& uniqueID, float& condition, float& capacity);
    // Both return what it has then, and -1 without such a bus.
    static float SetBusCondition(const std::string& uniqueID, float condition);
    static float RepairBusCondition(const std::string& uniqueID); // all that is worn, its parts included

    static void SetDirt(const std::string& uniqueID, const VehicleDirtState& dirt);

    // --- Look ---

    static void SaveColorData(const std::string& uniqueID, ColorCustomizablePart part, CustomizationType type,
                              SavedColorValues color);

    // Paths of their sounds.
    static void SetHornAsEquipped(const std::string& uniqueID, const std::string& path);
    static void SetReverseSoundAsEquipped(const std::string& uniqueID, const std::string& path);

    // --- Rent ---

    static bool TryGetRentedTruck(VehicleID& model);
    static void RentTruck(VehicleID model);
    static void CompleteRent();

    // Takes over the buses that another device of the same player has. Null changes nothing.
    static void ValidateOnlineData(const GarageSaveData* cloudCopy);
};

} // namespace garage
