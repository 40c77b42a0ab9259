#include "game/garage/VehicleBuilder.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "game/vehicle/PlayerBus.h"

using namespace engine;

namespace garage {

COMPONENT_CODE(VehicleBuilder)

// --- TruckResourcePathManager ---

VehicleBuilderInput TruckResourcePathManager::GenerateTruckBuilderInput(const VehicleBuildSaveData& build) {
    const GarageInfo& garage = GarageInfo::Get();
    VehicleBuilderInput input;
    const ChasisSO* chasis = nullptr;
    Ref<VehicleSO> model;
    if (garage.chasisInfo->TryGetChasis(build.chasisSaveData.chasisID, chasis) &&
        garage.truckInfo->TryGetTruckSO(build.truckID, model)) {
        input.truckStageDatas.push_back({BuilderStageID::Chasis, model->GetPath()});
    }
    return input;
}

// --- VehicleBuilder ---

// The second colour is that of the wave along the sides. A look in one colour leaves it as it was.
static world::BusLivery GetLivery(const VehicleSO& model, const TruckCustomizationPreset* look) {
    world::BusLivery livery = model.livery;
    if (!look) {
        return livery;
    }
    const auto find = [&](ColorCustomizablePart part, Color otherwise) {
        const auto color =
            std::ranges::find(look->customizationColorDatas, part, &CustomizationColorData::colorCustomizablePart);
        return color != look->customizationColorDatas.end() ? color->color : otherwise;
    };
    livery.body = find(ColorCustomizablePart::Truck, livery.body);
    const Color second = find(ColorCustomizablePart::Cargo, livery.wave);
    livery.wave = second == livery.body ? livery.wave : second;
    return livery;
}

VehicleBuilder::Built& VehicleBuilder::GetOrBuild(const VehicleSO& model, bool isToDrive) {
    Built& built = _built[model.vehicleName + (isToDrive ? "" : " to look at")];
    if (!built.bus.root) {
        SceneObject& point = pointToBuildTruck ? *pointToBuildTruck : GetObject();
        built = {world::AddBus(point, model.vehicleName, model.livery, model.design), model.livery};
        if (isToDrive) {
            vehicle::MakePlayerBus(built.bus);
        }
    }
    return built;
}

bool VehicleBuilder::Build(const VehicleBuilderInput& input, const TruckCustomizationPreset* look) {
    const auto chasis =
        std::ranges::find(input.truckStageDatas, BuilderStageID::Chasis, &VehicleStageData::builderStageID);
    const std::string path = chasis != input.truckStageDatas.end() ? chasis->resourcePath : "";
    const Ref<VehicleSO> model = Resources::Load<VehicleSO>(path);
    if (!model) {
        Log::Error("Resource path is wrong or null : " + path);
        return false;
    }
    Clear();
    Built& built = GetOrBuild(*model, !input.shouldRemoveVehicleController);
    const world::BusLivery livery = GetLivery(*model, look);
    if (livery != built.livery) {
        world::WearLivery(*built.bus.materials[static_cast<std::size_t>(world::BusSlot::Paint)], livery,
                          built.bus.model->measures);
        built.livery = livery;
    }
    built.bus.root->SetActive(true);
    _bus = built.bus;
    return true;
}

void VehicleBuilder::Clear() {
    if (_bus.root) {
        _bus.root->SetActive(false);
    }
    _bus = {};
}

} // namespace garage
