#include "game/menus/YardBus.h"

#include "game/garage/record/GarageSaveData.h"

using namespace engine;
using garage::GarageInfo;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(YardBus)

// Quick jobs begin with the simplest class.
static Ref<garage::VehicleSO> GetLentModel() {
    std::vector<Ref<garage::VehicleSO>> models;
    GarageInfo::Get().truckInfo->TryGetTruckSOList(garage::BusType::Economy, models);
    return models.front();
}

garage::VehicleBuildSaveData YardBus::GetBuild() {
    const GarageSaveData::Bus own = GarageSaveData::GetHomeScreenTruck();
    return own ? own->truckBuildSaveData : GetLentModel()->GenerateBaseTruck();
}

std::string YardBus::GetName() {
    const GarageSaveData::Bus own = GarageSaveData::GetHomeScreenTruck();
    return own ? own->truckName : GetLentModel()->vehicleName;
}

void YardBus::Show() {
    garage::VehicleBuilderInput input = garage::TruckResourcePathManager::GenerateTruckBuilderInput(GetBuild());
    input.shouldRemoveVehicleController = true;
    GetComponent<garage::VehicleBuilder>()->Build(input);
}

} // namespace menus
