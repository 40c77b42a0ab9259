/*
 * Holds the plain data that describes a bus on its way from the save to the road.
 * VehicleBuildSaveData names model and parts by id, VehicleBuilderInput lists the templates to put
 * together, VehicleValues says how the result drives, and TruckCustomizationPreset how it looks.
 * The ids start as None, which means not chosen. Records with a RECORD line name all their fields
 * there, so a new field has to be added in both places.
 */
#pragma once
// What a bus is built from: its record, which is stored with every owned bus, and what the builder and the painter are
// told for one.

#include "engine/core/Fields.h"
#include "engine/maths/Color.h"
#include "game/garage/VehicleIds.h"
#include "game/vehicle/PowertrainValues.h"

#include <algorithm>
#include <string>
#include <vector>

namespace garage {

GAME_ENUM(BrandID, int, None, Valda, Bharat, TARO, SELO)
GAME_ENUM(BuilderStageID, int, None, Brand, Chasis, Engine, GearBox, Cabin, Carriage)

struct BrandSaveItemData {
    BrandID brandID = BrandID::None;
    RECORD(BrandSaveItemData, brandID)
    bool operator==(const BrandSaveItemData&) const = default;
};

// Chassis, engine, gearbox and cabin each have a small record of this shape: one id, and IsSet to
// ask whether it was chosen.
struct ChasisSaveData {
    ChasisID chasisID = ChasisID::None;
    RECORD(ChasisSaveData, chasisID)
    bool IsSet() const { return chasisID != ChasisID::None; }
    bool operator==(const ChasisSaveData&) const = default;
};

struct EngineSaveData {
    EngineID engineID = EngineID::None;
    RECORD(EngineSaveData, engineID)
    bool IsSet() const { return engineID != EngineID::None; }
    bool operator==(const EngineSaveData&) const = default;
};

struct GearBoxSaveData {
    GearBoxID gearBoxID = GearBoxID::None;
    RECORD(GearBoxSaveData, gearBoxID)
    bool IsSet() const { return gearBoxID != GearBoxID::None; }
    bool operator==(const GearBoxSaveData&) const = default;
};

struct CabinSaveData {
    CabinID cabinID = CabinID::None;
    RECORD(CabinSaveData, cabinID)
    bool IsSet() const { return cabinID != CabinID::None; }
    bool operator==(const CabinSaveData&) const = default;
};

// Clear assigns a fresh object, so a field added later is reset to its initialiser without more
// code.
struct VehicleBuildSaveData {
    VehicleID truckID = VehicleID::None;
    BrandSaveItemData brandSaveItemData;
    ChasisSaveData chasisSaveData;
    EngineSaveData engineSaveData;
    GearBoxSaveData gearBoxSaveData;
    CabinSaveData cabinSaveData;
    RECORD(VehicleBuildSaveData, truckID, brandSaveItemData, chasisSaveData, engineSaveData, gearBoxSaveData,
           cabinSaveData)

    void Clear() { *this = {}; }
    // Two builds are equal only if model, brand and all four parts match. The default needs a
    // comparison in each member, which is why the small records above have one.
    bool operator==(const VehicleBuildSaveData&) const = default;
};

// One step of the build: which stage it is, and which template to load for it.
struct VehicleStageData {
    BuilderStageID builderStageID = BuilderStageID::None;
    std::string resourcePath; // of the part's template
    RECORD(VehicleStageData, builderStageID, resourcePath)
};

// What the vehicle builder is told.
struct VehicleBuilderInput {
    bool shouldRemoveVehicleController = false;    // for display only
    std::vector<VehicleStageData> truckStageDatas; // in build order
    RECORD(VehicleBuilderInput, shouldRemoveVehicleController, truckStageDatas)

    bool ContainsStage(BuilderStageID stage) const {
        // Compares only the stage id of each entry, not its path. An empty list contains no stage.
        return std::ranges::count(truckStageDatas, stage, &VehicleStageData::builderStageID) > 0;
    }
};

// How a bus drives.
struct VehicleValues {
    // There is no RECORD line here: these values are worked out from a build by
    // GarageHelper::SetEngingeAndTransmissionValues.
    vehicle::EngineValues engineValues;
    vehicle::TransmissionValue transmissionValue;
    // This and the tank size below stay in force when the catalogue does not know the model.
    float fuelConsumptionMultiplier = 1.0f;
    float tankCapacity = 200.0f; // litres
};

// The sounds of a bus model.
struct VehicleInitializationData {
    std::string engineRunningAudioPath;
    std::string truckAudioPrefabPath;
    std::string engineStartAudioPath;
    std::string hornFileLocation;
    std::string reverseSoundPath;
    // The numbers start at 0, so they have to be filled together with the paths.
    float baseVolume = 0.0f;
    float volumeRange = 0.0f;
    float pitchRange = 0.0f;
    float smoothing = 0.0f;
    float maxDistortion = 0.0f;
    RECORD(VehicleInitializationData, engineRunningAudioPath, truckAudioPrefabPath, engineStartAudioPath,
           hornFileLocation, reverseSoundPath, baseVolume, volumeRange, pitchRange, smoothing, maxDistortion)
};

// The order of the two fields matters: GarageHelper unpacks an option as part, then type.
struct CustomizationOption {
    CustomizablePartType customizablePartType = CustomizablePartType::None;
    CustomizationType customizationType = CustomizationType::Default;
    RECORD(CustomizationOption, customizablePartType, customizationType)
    bool operator==(const CustomizationOption&) const = default;
};

// Holds a ready colour, while the saved items keep h, s and v, which are converted on reading.
struct CustomizationColorData {
    ColorCustomizablePart colorCustomizablePart = ColorCustomizablePart::None;
    engine::Color color;
    RECORD(CustomizationColorData, colorCustomizablePart, color)
};

// A whole look.
struct TruckCustomizationPreset {
    // Parts and stickers share a type but go separate ways. GetOutfit passes these on as parts and
    // looks the stickers up for their livery and fabric; GetLookPrice asks a different price list
    // for each.
    std::vector<CustomizationOption> customizationOptions;
    std::vector<CustomizationOption> stickerCustomizations;
    std::vector<CustomizationColorData> customizationColorDatas;
    std::string hornId; // paths of sounds; empty is the model's own
    std::string reverseSound;
    RECORD(TruckCustomizationPreset, customizationOptions, stickerCustomizations, customizationColorDatas, hornId,
           reverseSound)
};

} // namespace garage
