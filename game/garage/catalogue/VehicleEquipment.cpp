#include "game/garage/catalogue/VehicleEquipment.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/garage/catalogue/Rows.h"

namespace garage {

DATA_ASSET_CODE(VehicleSeatsInfo)
DATA_ASSET_CODE(VehicleAmenitiesInfoSO)

int VehicleSeatsSO::GetTotalSeats() const {
    int seats = 0;
    for (const DeckData& deck : deckDatas) {
        for (const ColumnData& column : deck.columnDatas) {
            seats += column.seatCategoryAndPrice.seatCount;
        }
    }
    return seats;
}

bool VehicleSeatsInfo::TryGetVehicleSeatsSO(VehicleID id, const VehicleSeatsSO*& seats) const {
    return FindRow(vehicleSeatsSOs, &VehicleSeatsSO::vehicleID, id, seats);
}

int VehicleSeatsInfo::GetMaxSeats() const {
    int most = 0;
    for (const VehicleSeatsSO& seats : vehicleSeatsSOs) {
        most = std::max(most, seats.GetTotalSeats());
    }
    return most;
}

bool VehicleAmenitiesInfoSO::TryGetVehicleAmenitiesSO(VehicleID id, const VehicleAmenitiesSO*& amenities) const {
    if (FindRow(vehicleAmenitiesSOs, &VehicleAmenitiesSO::vehicleID, id, amenities)) {
        return true;
    }
    engine::Log::Error(engine::Format("VehicleAmenitiesInfoSO::: Requested SO Not Found {0} Avialable Data Count: {1}",
                                      engine::ToText(id), vehicleAmenitiesSOs.size()));
    return false;
}

} // namespace garage
