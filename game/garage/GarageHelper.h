#pragma once
// GarageHelper: what follows from catalogue and record together: how a bus drives, what it is worth.

#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/garage/record/PartsHealth.h"

#include <string>

namespace garage {

class GarageHelper {
public:
    // What the catalogue lacks stays as it was.
    static void SetEngingeAndTransmissionValues(const VehicleBuildSaveData& build, VehicleValues& values);

    static std::string GetTruckTypeDisplayName(BusType type); // "R", "R+", "T", "T+"
    static int GetConvertedCashFor(const career::ItemBuyValueData& price);
    static int GetCurrentRepairCash(const PartsSaveData& part);
    static int GetReplaceCash(TruckPart part); // of a new part

    // What a used bus brings: 36 to 60 % of its parts and what it wears, by its health (0..1). Nothing for a model
    // without a catalogue of looks.
    static int GetTotalPriceOfTheTruck(const VehicleSO& model, const TruckCustomizationPreset& look,
                                       const VehicleBuildSaveData& build, float health);
};

} // namespace garage
