#include "game/garage/deals/BusBuilder.h"

#include "engine/core/Format.h"
#include "game/career/player/PlayerData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/catalogue/Rows.h"

#include <algorithm>

using career::ItemBuyValueData;
using engine::Format;
using engine::Ref;

namespace garage {

using Stage = BuilderStageID;

// --- What there is ---

static std::vector<Ref<VehicleSO>> GetModels(const BrandSO& brand) {
    std::vector<Ref<VehicleSO>> models;
    for (const VehicleID id : brand.truckIDs) {
        if (Ref<VehicleSO> model; GarageInfo::Get().truckInfo->TryGetTruckSO(id, model)) {
            models.push_back(model);
        }
    }
    return models;
}

static std::vector<BuilderItem> GetBrands() {
    std::vector<BuilderItem> items;
    for (const BrandSO& brand : GarageInfo::Get().brandInfo->brandSOs) {
        items.push_back({.id = static_cast<int>(brand.brandID),
                         .name = brand.brandName,
                         .spec = Format("{0} models", brand.truckIDs.size()),
                         .icon = GetModels(brand).front()->vehicleIcon,
                         .price = ItemBuyValueData::Cash(0),
                         .requiredLevel = brand.requiredLevel});
    }
    return items;
}

static std::vector<BuilderItem> GetChassis(BrandID brandID) {
    std::vector<BuilderItem> items;
    const BrandSO* brand = nullptr;
    if (!GarageInfo::Get().brandInfo->TryGetBrandSO(brandID, brand)) {
        return items;
    }
    for (const Ref<VehicleSO>& model : GetModels(*brand)) {
        const ChasisSO* chasis = nullptr;
        if (GarageInfo::Get().chasisInfo->TryGetChasis(model->chasisID, chasis) &&
            !Find(items, &BuilderItem::id, static_cast<int>(model->chasisID))) {
            items.push_back({.id = static_cast<int>(chasis->chasisID),
                             .name = chasis->chasisName,
                             .spec = "Driven/Powered - " + chasis->chasisIDString,
                             .icon = model->vehicleIcon,
                             .price = chasis->priceData,
                             .requiredLevel = chasis->unLocksAtPlayerLevel});
        }
    }
    return items;
}

static std::vector<BuilderItem> GetEngines(const VehicleSO& model) {
    std::vector<BuilderItem> items;
    for (const EnginePriceData& offer : model.enginePriceData) {
        if (const EngineSO* engine = nullptr; GarageInfo::Get().engineInfo->TryGetEngineSO(offer.engineID, engine)) {
            items.push_back({.id = static_cast<int>(engine->engineID),
                             .name = engine->engineName,
                             .spec = Format("{0:F0} HP", engine->engineValueInUI),
                             .icon = engine->icon,
                             .price = engine->priceData,
                             .requiredLevel = engine->unLocksAtPlayerLevel});
        }
    }
    return items;
}

static std::vector<BuilderItem> GetGearBoxes(const VehicleSO& model) {
    std::vector<BuilderItem> items;
    for (const GearBoxPriceData& offer : model.gearBoxPriceData) {
        const GearBoxSO* gearBox = nullptr;
        if (GarageInfo::Get().gearBoxInfo->TryGetGearBoxSO(offer.gearBoxID, gearBox)) {
            items.push_back(
                {.id = static_cast<int>(gearBox->gearBoxID),
                 .name = gearBox->gearBoxName,
                 .spec = gearBox->gearsTypeText + " · Ratio : " + gearBox->transmissionValue.GetRatiosForDisplay(),
                 .icon = gearBox->icon,
                 .price = gearBox->priceData,
                 .requiredLevel = gearBox->unLocksAtPlayerLevel});
        }
    }
    return items;
}

static std::vector<BuilderItem> GetCabins(ChasisID chasis) {
    std::vector<BuilderItem> items;
    for (const Ref<VehicleSO>& model : GarageInfo::Get().truckInfo->vehicleSOs) {
        const CabinSO* cabin = nullptr;
        if (model->chasisID == chasis && GarageInfo::Get().cabinInfo->TryGetCabin(model->cabinID, cabin)) {
            items.push_back({.id = static_cast<int>(cabin->cabinID),
                             .name = cabin->cabinModel,
                             .spec = model->vehicleName,
                             .icon = model->vehicleIcon,
                             .price = cabin->priceData,
                             .requiredLevel = 1});
        }
    }
    return items;
}

std::vector<BuilderItem> BusBuilder::GetItems() const {
    switch (_stage) {
    case Stage::Brand:
        return GetBrands();
    case Stage::Chasis:
        return GetChassis(_build.brandSaveItemData.brandID);
    case Stage::Engine:
        return GetEngines(*GetModel());
    case Stage::GearBox:
        return GetGearBoxes(*GetModel());
    case Stage::Cabin:
        return GetCabins(_build.chasisSaveData.chasisID);
    default:
        return {};
    }
}

// --- Choosing ---

const BuilderItem* BusBuilder::GetSelected(Stage stage) const {
    const auto item = _selected.find(stage);
    return item != _selected.end() ? &item->second : nullptr;
}

void BusBuilder::Select(const BuilderItem& item) {
    _selected[_stage] = item;
    std::erase_if(_selected, [this](const auto& choice) {
        return choice.first > _stage && _stage <= Stage::Chasis; // engines and gearboxes go with any of its others
    });
    UpdateBuild();
}

static bool IsOpen(const BuilderItem& item) { return career::PlayerData::Instance()->gameLevel >= item.requiredLevel; }

bool BusBuilder::GoTo(Stage stage) {
    for (int before = static_cast<int>(Stage::Brand); before < static_cast<int>(stage); ++before) {
        const BuilderItem* item = GetSelected(static_cast<Stage>(before));
        if (!item || !IsOpen(*item)) {
            return false;
        }
    }
    _stage = stage;
    return true;
}

std::optional<int> BusBuilder::GetMissingLevel() const {
    for (const auto& [stage, item] : _selected) {
        if (!IsOpen(item)) {
            return item.requiredLevel;
        }
    }
    return std::nullopt;
}

// --- What comes of it ---

// Until all is chosen, the rest is as in the first model that goes with it.
void BusBuilder::UpdateBuild() {
    const auto find = [this](Stage stage) {
        const BuilderItem* item = GetSelected(stage);
        return item ? item->id : 0;
    };
    const BrandSO* brand = nullptr;
    if (!GarageInfo::Get().brandInfo->TryGetBrandSO(static_cast<BrandID>(find(Stage::Brand)), brand)) {
        return;
    }
    std::vector<Ref<VehicleSO>> models = GetModels(*brand);
    const auto keep = [&models](auto fits) {
        std::vector<Ref<VehicleSO>> fitting;
        std::ranges::copy_if(models, std::back_inserter(fitting), fits);
        models = fitting.empty() ? models : fitting;
    };
    const auto chasis = static_cast<ChasisID>(find(Stage::Chasis));
    const auto cabin = static_cast<CabinID>(find(Stage::Cabin));
    keep([&](const Ref<VehicleSO>& model) { return model->chasisID == chasis; });
    keep([&](const Ref<VehicleSO>& model) { return model->cabinID == cabin; });
    _build = models.front()->GenerateBaseTruck();
    _build.brandSaveItemData.brandID = brand->brandID;
    if (const int engine = find(Stage::Engine)) {
        _build.engineSaveData.engineID = static_cast<EngineID>(engine);
    }
    if (const int gearBox = find(Stage::GearBox)) {
        _build.gearBoxSaveData.gearBoxID = static_cast<GearBoxID>(gearBox);
    }
}

Ref<VehicleSO> BusBuilder::GetModel() const {
    Ref<VehicleSO> model;
    GarageInfo::Get().truckInfo->TryGetTruckSO(_build.truckID, model);
    return model;
}

ItemBuyValueData BusBuilder::GetTotalPrice() const {
    ItemBuyValueData total = ItemBuyValueData::Cash(0);
    for (const auto& [stage, item] : _selected) {
        total.buyingValue += item.price.buyingValue;
    }
    return total;
}

} // namespace garage
