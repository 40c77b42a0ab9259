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

bool VehicleBuilder::Build(const VehicleBuilderInput& input) {
    const auto chasis =
        std::ranges::find(input.truckStageDatas, BuilderStageID::Chasis, &VehicleStageData::builderStageID);
    const std::string path = chasis != input.truckStageDatas.end() ? chasis->resourcePath : "";
    const Ref<VehicleSO> model = Resources::Load<VehicleSO>(path);
    if (!model) {
        Log::Error("Resource path is wrong or null : " + path);
        return false;
    }
    Clear();
    world::Bus& bus = _built[path + (input.shouldRemoveVehicleController ? " to look at" : "")];
    if (!bus.root) {
        SceneObject& point = pointToBuildTruck ? *pointToBuildTruck : GetObject();
        bus = world::AddBus(point, model->vehicleName, model->livery, model->design);
        if (!input.shouldRemoveVehicleController) {
            vehicle::MakePlayerBus(bus);
        }
    }
    bus.root->SetActive(true);
    _bus = bus;
    return true;
}

void VehicleBuilder::Clear() {
    if (_bus.root) {
        _bus.root->SetActive(false);
    }
    _bus = {};
}

// --- GarageHelper ---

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

} // namespace garage
