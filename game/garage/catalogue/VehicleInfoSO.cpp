#include "game/garage/catalogue/VehicleInfoSO.h"

#include "engine/assets/Resources.h"
#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/catalogue/Rows.h"
#include "game/garage/record/GarageSaveData.h"

#include <filesystem>
#include <stdexcept>

using engine::Ref;

namespace garage {

DATA_ASSET_CODE(VehicleSO)
DATA_ASSET_CODE(VehicleInfoSO)

void VehicleSO::RegisterPictures() {
    for (const auto& entry : std::filesystem::directory_iterator(engine::Files::GetContentFolder() / "UI/Buses")) {
        const std::string path = "UI/Buses/" + entry.path().stem().string();
        engine::Resources::Register(path, [path, file = entry.path()] {
            return std::make_unique<engine::Sprite>(
                path,
                engine::Texture::FromPicture(engine::Picture::FromFile(file), {.wrap = engine::TextureWrap::Clamp}));
        });
    }
}

// --- VehicleSO ---

void VehicleSO::WhenLoaded() {
    if (enginePriceData.empty()) {
        throw std::invalid_argument("enginePriceData: a model needs an engine");
    }
    if (gearBoxPriceData.empty()) {
        throw std::invalid_argument("gearBoxPriceData: a model needs a gearbox");
    }
}

int VehicleSO::GetRequiredLevel() const { return GarageInfo::Get().truckInfo->GetRequiredLevelFor(truckType); }

VehicleBuildSaveData VehicleSO::GenerateBaseTruck() const {
    VehicleBuildSaveData build;
    build.truckID = vehicleID;
    build.chasisSaveData.chasisID = chasisID;
    build.engineSaveData.engineID = enginePriceData.empty() ? EngineID::None : enginePriceData.front().engineID;
    build.gearBoxSaveData.gearBoxID = gearBoxPriceData.empty() ? GearBoxID::None : gearBoxPriceData.front().gearBoxID;
    build.cabinSaveData.cabinID = cabinID;
    return build;
}

bool VehicleSO::TryGetEnginePriceData(EngineID id, EnginePriceData& price) const {
    const EnginePriceData* row = nullptr;
    price = FindRow(enginePriceData, &EnginePriceData::engineID, id, row) ? *row : EnginePriceData();
    return row != nullptr;
}

bool VehicleSO::TryGetGearBoxPriceData(GearBoxID id, GearBoxPriceData& price) const {
    const GearBoxPriceData* row = nullptr;
    price = FindRow(gearBoxPriceData, &GearBoxPriceData::gearBoxID, id, row) ? *row : GearBoxPriceData();
    return row != nullptr;
}

// --- Models ---

bool VehicleInfoSO::TryGetTruckSO(VehicleID id, Ref<VehicleSO>& model) const {
    const auto row = std::ranges::find(vehicleSOs, id, [](const Ref<VehicleSO>& one) { return one->vehicleID; });
    model = row != vehicleSOs.end() ? *row : nullptr;
    return row != vehicleSOs.end();
}

Ref<VehicleSO> VehicleInfoSO::GetBusSO(std::string_view name) const {
    std::vector<std::string> known;
    for (const Ref<VehicleSO>& model : vehicleSOs) {
        if (engine::EqualsIgnoringCase(model->vehicleName, name)) {
            return model;
        }
        known.push_back(model->vehicleName);
    }
    throw std::invalid_argument("there is no bus \"" + std::string(name) + "\", but: " + engine::Join(known, ", "));
}

bool VehicleInfoSO::TryGetTruckSOList(BusType type, std::vector<Ref<VehicleSO>>& models) const {
    models.clear();
    std::ranges::copy_if(vehicleSOs, std::back_inserter(models),
                         [type](const Ref<VehicleSO>& one) { return one->truckType == type; });
    return !models.empty();
}

int VehicleInfoSO::GetLowestPrice(BusType type) const {
    std::vector<Ref<VehicleSO>> models;
    TryGetTruckSOList(type, models);
    const auto getPrice = [](const Ref<VehicleSO>& model) { return model->priceData.buyingValue; };
    return models.empty() ? 0 : static_cast<int>(getPrice(*std::ranges::min_element(models, {}, getPrice)));
}

// --- Classes ---

bool VehicleInfoSO::TryGetTruckTypeData(BusType type, const TruckTypeAndLevelData*& data) const {
    return FindRow(truckTypeAndLevelDatas, &TruckTypeAndLevelData::truckType, type, data);
}

int VehicleInfoSO::GetRequiredLevelFor(BusType type) const {
    const TruckTypeAndLevelData* data = nullptr;
    return TryGetTruckTypeData(type, data) ? data->levelRequired : 1;
}

bool VehicleInfoSO::TryGetNextCategoryForMasterLevel(int level, const TruckTypeAndLevelData*& data) const {
    return FindRow(truckTypeAndLevelDatas, &TruckTypeAndLevelData::levelRequired, level, data);
}

bool VehicleInfoSO::TryGetNextCategoryByMasterLevel(int level, const TruckTypeAndLevelData*& data) const {
    const auto row = std::ranges::find_if(
        truckTypeAndLevelDatas, [level](const TruckTypeAndLevelData& one) { return one.levelRequired > level; });
    data = row != truckTypeAndLevelDatas.end() ? &*row : nullptr;
    return data != nullptr;
}

bool VehicleInfoSO::TryGetNextBusClassLevel(BusType type, int& level) const {
    constexpr int afterTheLast = 30;
    level = 1;
    const TruckTypeAndLevelData* own = nullptr;
    if (!TryGetTruckTypeData(type, own)) {
        return false;
    }
    const TruckTypeAndLevelData* next = nullptr;
    level = TryGetNextCategoryByMasterLevel(own->levelRequired, next) ? next->levelRequired : afterTheLast;
    return true;
}

// --- The player's garage ---

bool VehicleInfoSO::CanBuyTruckSlot() const {
    return GarageSaveData::GetSlotsInHeadquarters() < maximumNoOfTruckCanBuy;
}

std::vector<BusType> VehicleInfoSO::GetTruckTypesOwnedByPlayer() const {
    std::vector<BusType> types;
    Ref<VehicleSO> model;
    for (const auto& bus : GarageSaveData::Instance()->truckSaveDatas) {
        if (TryGetTruckSO(bus->truckID, model)) {
            types.push_back(model->truckType);
        }
    }
    VehicleID rented{};
    if (GarageSaveData::TryGetRentedTruck(rented) && TryGetTruckSO(rented, model) &&
        std::ranges::count(types, model->truckType) == 0) {
        types.push_back(model->truckType);
    }
    return types;
}

} // namespace garage
