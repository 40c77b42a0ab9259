#include "game/menus/YardBus.h"

using namespace engine;
using garage::GarageInfo;

namespace menus {

COMPONENT_CODE(YardBus)

Ref<garage::VehicleSO> YardBus::GetModel() {
    std::vector<Ref<garage::VehicleSO>> models;
    GarageInfo::Get().truckInfo->TryGetTruckSOList(garage::BusType::Economy, models);
    return models.empty() ? nullptr : models.front();
}

void YardBus::WhenStarted() {
    if (const Ref<garage::VehicleSO> model = GetModel()) {
        garage::VehicleBuilderInput input =
            garage::TruckResourcePathManager::GenerateTruckBuilderInput(model->GenerateBaseTruck());
        input.shouldRemoveVehicleController = true;
        GetComponent<garage::VehicleBuilder>()->Build(input);
    }
}

} // namespace menus
