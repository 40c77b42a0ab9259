#pragma once
// What a model offers its passengers: seats and amenities, the tables "Garage/Seats" and "Garage/Amenities".

#include "engine/assets/DataAsset.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/garage/VehicleIds.h"

#include <vector>

namespace garage {

GAME_ENUM(DeckType, int, Lower, Upper)
GAME_ENUM(ColumnType, int, Left, Right)

struct SeatCategoryAndPrice {
    BusSeatCategory seatCategory = BusSeatCategory::Seater;
    std::int32_t seatCount = 0;
    std::int32_t price = 0; // of a ticket
    RECORD(SeatCategoryAndPrice, seatCategory, seatCount, price)
};

// The seats on one side of the aisle.
struct ColumnData {
    ColumnType columnType = ColumnType::Left;
    SeatCategoryAndPrice seatCategoryAndPrice;
    RECORD(ColumnData, columnType, seatCategoryAndPrice)
};

struct DeckData {
    DeckType deckType = DeckType::Lower;
    std::vector<ColumnData> columnDatas;
    RECORD(DeckData, deckType, columnDatas)
};

struct VehicleSeatsSO {
    VehicleID vehicleID = VehicleID::None;
    std::vector<DeckData> deckDatas;
    RECORD(VehicleSeatsSO, vehicleID, deckDatas)

    int GetTotalSeats() const;
};

class VehicleSeatsInfo : public engine::DataAsset {
    DATA_ASSET(VehicleSeatsInfo, DataAsset)

public:
    std::vector<VehicleSeatsSO> vehicleSeatsSOs;
    FIELDS(vehicleSeatsSOs)

    bool TryGetVehicleSeatsSO(VehicleID id, const VehicleSeatsSO*& seats) const;
    int GetMaxSeats() const; // of all models
};

struct VehicleAmenitiesSO {
    VehicleID vehicleID = VehicleID::None;
    career::ItemBuyValueData price;               // of each that can be bought
    std::vector<AmenityType> defaultAmenities;    // come with each bus
    std::vector<AmenityType> additionalAmenities; // can be bought for it
    RECORD(VehicleAmenitiesSO, vehicleID, price, defaultAmenities, additionalAmenities)
};

class VehicleAmenitiesInfoSO : public engine::DataAsset {
    DATA_ASSET(VehicleAmenitiesInfoSO, DataAsset)

public:
    std::vector<VehicleAmenitiesSO> vehicleAmenitiesSOs;
    FIELDS(vehicleAmenitiesSOs)

    bool TryGetVehicleAmenitiesSO(VehicleID id, const VehicleAmenitiesSO*& amenities) const; // a missing one is logged
};

} // namespace garage
