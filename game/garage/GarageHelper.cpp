/*
 * Combines the garage's catalogues with the record of a bus: how it drives, what repairs and new
 * parts cost, what it would sell for. The functions are static and keep no state; parts are looked
 * up through GarageInfo, looks in the catalogue whose path the model names.
 * GetTotalPriceOfTheTruck adds the sums of GetPartsPrice and GetLookPrice and scales them by
 * health.
 */
#include "game/garage/GarageHelper.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/maths/Maths.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/customization/TruckCustomizationSO.h"

#include <cmath>

using engine::Ref;

namespace garage {

// The three lookups do not depend on each other: a known engine with an unknown gearbox brings new
// engine values and keeps the old transmission. Pass fresh VehicleValues to get the defaults for
// what is not found.
void GarageHelper::SetEngingeAndTransmissionValues(const VehicleBuildSaveData& build, VehicleValues& values) {
    const GarageInfo& garage = GarageInfo::Get();
    Ref<VehicleSO> model;
    if (garage.truckInfo->TryGetTruckSO(build.truckID, model)) {
        values.fuelConsumptionMultiplier = model->fuel.fuelMultipiler;
        values.tankCapacity = model->fuel.tankCapacity;
    }
    const EngineSO* engine = nullptr;
    if (garage.engineInfo->TryGetEngineSO(build.engineSaveData.engineID, engine)) {
        values.engineValues = engine->engineValue;
    }
    const GearBoxSO* gearBox = nullptr;
    if (garage.gearBoxInfo->TryGetGearBoxSO(build.gearBoxSaveData.gearBoxID, gearBox)) {
        values.transmissionValue = gearBox->transmissionValue;
    }
}

std::string GarageHelper::GetTruckTypeDisplayName(BusType type) {
    switch (type) {
    case BusType::Economy:
        return "R";
    case BusType::Comfort:
        return "R+";
    case BusType::Premium:
        return "T";
    case BusType::Luxury:
        return "T+";
    case BusType::None:
        // None has no sign of its own and gets the enum's text below.
        break;
    }
    return std::string(engine::ToText(type));
}

int GarageHelper::GetConvertedCashFor(const career::ItemBuyValueData& price) {
    constexpr int cashForGem = 5000;
    // Only gems are converted: 3 gems count as 15,000, any other kind is taken as cash already.
    // The product is an int, which is enough for 429,496 gems.
    return price.itemBuyValue == career::ItemBuyValue::Gems ? price.buyingValue * cashForGem : price.buyingValue;
}

// The more is left of it, the dearer the work.
int GarageHelper::GetCurrentRepairCash(const PartsSaveData& part) {
    const float health = engine::Clamp01(part.health);
    // At half health this gives 500 for a repair that reduces the maximum, else 250. The clamp
    // above keeps the cost within 400 to 600 or 200 to 300.
    return static_cast<int>(part.repairHealthType == RepairHealthType::ReducingMaxHealth ? 400.0f + 200.0f * health
                                                                                         : 200.0f + 100.0f * health);
}

int GarageHelper::GetReplaceCash(TruckPart part) {
    switch (part) {
    case TruckPart::Engine:
        return 30'000;
    case TruckPart::GearBox:
        return 20'000;
    case TruckPart::Tyres:
    case TruckPart::Brakes:
    case TruckPart::Suspension:
        break;
    }
    // Parts without a price of their own are logged as an error, yet the caller still gets a
    // figure to go on with.
    engine::Log::Error("[GarageHelper/GetReplaceCash]: No replace cash is defined for " +
                       std::string(engine::ToText(part)));
    return 10'000;
}

static float GetPartsPrice(const VehicleSO& model, const VehicleBuildSaveData& build) {
    float sum = 0.0f;
    const auto add = [&](bool isKnown, const career::ItemBuyValueData& price) {
        sum += isKnown ? static_cast<float>(GarageHelper::GetConvertedCashFor(price)) : 0.0f;
    };
    const ChasisSO* chasis = nullptr;
    if (GarageInfo::Get().chasisInfo->TryGetChasis(build.chasisSaveData.chasisID, chasis)) {
        // The chassis carries its price in its own catalogue, while engine and gearbox are priced
        // by the model.
        add(true, chasis->priceData);
    }
    EnginePriceData engine;
    // The two arguments may be evaluated in either order. It works because add takes the price by
    // reference and reads it only inside, after the lookup has filled engine; taken by value, it
    // could be a copy of the empty price.
    add(model.TryGetEnginePriceData(build.engineSaveData.engineID, engine), engine.itemBuyValueData);
    GearBoxPriceData gearBox;
    add(model.TryGetGearBoxPriceData(build.gearBoxSaveData.gearBoxID, gearBox), gearBox.itemBuyValueData);
    return sum;
}

static float GetLookPrice(const TruckCustomizationSO& catalogue, const TruckCustomizationPreset& look) {
    float sum = 0.0f;
    Prices prices;
    const auto add = [&](bool isOffered) {
        // All lookups share prices, so isOffered must be tested first: it keeps a leftover of an
        // earlier lookup out of the sum. Of several prices only the first counts.
        if (isOffered && !prices.empty() && prices.front().IsValid()) {
            sum += static_cast<float>(prices.front().buyingValue);
        }
    };
    for (const CustomizationArea& area : catalogue.customizationAreas) {
        for (const CustomizationZoneData& zone : area.customizationZoneDatas) {
            for (const auto& [part, type] : look.customizationOptions) {
                add(zone.TryGetPriceCustomizationForGameObjects(part, type, prices));
            }
            for (const auto& [part, type] : look.stickerCustomizations) {
                add(zone.TryGetPriceCustomizationForStickers(part, type, prices));
            }
        }
    }
    return sum;
}

int GarageHelper::GetTotalPriceOfTheTruck(const VehicleSO& model, const TruckCustomizationPreset& look,
                                          const VehicleBuildSaveData& build, float health) {
    const auto catalogue = engine::Resources::Load<TruckCustomizationSO>(model.vehicleCustomizationPath);
    if (!catalogue) {
        return 0;
    }
    // Health 0 gives 0.36, health 1 gives 0.60. It is not clamped here, so the caller has to keep
    // it within 0 to 1.
    const float share = 0.36f + 0.24f * health;
    const float sum = GetPartsPrice(model, build) + GetLookPrice(*catalogue, look);
    // The 200 is added before scaling, so a bus without any priced part still brings 72 to 120.
    // With a sum of 10,000 and health 0.5 it is 0.48 times 10,200, which is 4,896.
    return static_cast<int>(std::lrint(share * (sum + 200.0f))); // halves to even
}

} // namespace garage
