#include "game/menus/YardBus.h"

#include "game/garage/BusLiveries.h"
#include "game/garage/condition/VehicleDirt.h"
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

std::string YardBus::GetName() {
    const GarageSaveData::Bus own = GarageSaveData::GetHomeScreenTruck();
    return own ? own->truckName : GetLentModel()->vehicleName;
}

void YardBus::Show() {
    if (const GarageSaveData::Bus own = GarageSaveData::GetHomeScreenTruck()) {
        Show(own->truckBuildSaveData, garage::GetLivery(*own));
        ShowDirt(own->uniqueID);
    } else {
        Show(GetLentModel()->GenerateBaseTruck());
    }
}

void YardBus::Show(const garage::VehicleBuildSaveData& build, const std::optional<world::BusLivery>& livery) {
    garage::VehicleBuilderInput input = garage::TruckResourcePathManager::GenerateTruckBuilderInput(build);
    input.shouldRemoveVehicleController = true;
    GetComponent<garage::VehicleBuilder>()->Build(input, livery);
    ShowDirt("");
}

void YardBus::ShowDirt(const std::string& uniqueID) {
    if (const Ref<SceneObject> bus = GetComponent<garage::VehicleBuilder>()->GetLoadedTruck()) {
        garage::VehicleDirt::Attach(*bus, uniqueID);
    }
}

} // namespace menus
