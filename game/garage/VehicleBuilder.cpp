#include "game/garage/VehicleBuilder.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "game/garage/customization/TruckCustomizationsApplicator.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/sounds/EngineSoundBridge.h"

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

SceneObject& VehicleBuilder::GetPoint() const { return pointToBuildTruck ? *pointToBuildTruck : GetObject(); }

const world::Bus& VehicleBuilder::GetOrBuild(const VehicleSO& model, bool isToDrive) {
    world::Bus& bus = _built[model.vehicleName + (isToDrive ? "" : " to look at")];
    if (!bus.root) {
        bus = world::AddBus(GetPoint(), model.vehicleName, model.livery, model.design);
        if (isToDrive) {
            vehicle::MakePlayerBus(bus);
            vehicle::EngineSoundBridge::Install(*bus.root, model.vehicleInitializationData.truckAudioPrefabPath);
        }
    }
    return bus;
}

bool VehicleBuilder::Build(const VehicleBuilderInput& input, const std::optional<BusOutfit>& outfit) {
    const auto chasis =
        std::ranges::find(input.truckStageDatas, BuilderStageID::Chasis, &VehicleStageData::builderStageID);
    const std::string path = chasis != input.truckStageDatas.end() ? chasis->resourcePath : "";
    const Ref<VehicleSO> model = Resources::Load<VehicleSO>(path);
    if (!model) {
        Log::Error("Resource path is wrong or null : " + path);
        return false;
    }
    Show(GetOrBuild(*model, !input.shouldRemoveVehicleController), outfit.value_or(model->livery));
    return true;
}

void VehicleBuilder::Build(const world::BusDesign& design, const BusOutfit& outfit) {
    world::Bus& bus = _built[design.name];
    if (!bus.root) {
        bus = world::AddBus(GetPoint(), design.name, outfit.livery, design);
    }
    Show(bus, outfit);
}

void VehicleBuilder::Show(const world::Bus& bus, const BusOutfit& outfit) {
    Clear();
    _bus = bus;
    Wear(outfit);
    _bus.root->SetActive(true);
}

void VehicleBuilder::Wear(const BusOutfit& outfit) {
    _outfit = outfit;
    TruckCustomizationsApplicator::Of(_bus).Apply(outfit);
}

void VehicleBuilder::Clear() {
    if (_bus.root) {
        _bus.root->SetActive(false);
    }
    _bus = {};
}

} // namespace garage
