#include "game/menus/YardBus.h"

#include "game/garage/record/GarageSaveData.h"

using namespace engine;
using garage::GarageInfo;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(YardBus)

Ref<garage::VehicleSO> YardBus::GetModel() {
    const garage::VehicleInfoSO& catalogue = *GarageInfo::Get().truckInfo;
    Ref<garage::VehicleSO> model;
    const auto own = GarageSaveData::GetHomeScreenTruck();
    if (own && catalogue.TryGetTruckSO(own->truckID, model)) {
        return model;
    }
    std::vector<Ref<garage::VehicleSO>> models;
    catalogue.TryGetTruckSOList(garage::BusType::Economy, models);
    return models.empty() ? nullptr : models.front();
}

void YardBus::WhenStarted() {
    const Ref<garage::VehicleSO> model = GetModel();
    if (!model) {
        return;
    }
    const auto own = GarageSaveData::GetHomeScreenTruck();
    garage::VehicleBuilderInput input = garage::TruckResourcePathManager::GenerateTruckBuilderInput(
        own ? own->truckBuildSaveData : model->GenerateBaseTruck());
    input.shouldRemoveVehicleController = true;
    garage::VehicleBuilder& builder = *GetComponent<garage::VehicleBuilder>();
    if (own) {
        const garage::TruckCustomizationPreset look = own->GetCurrentCustomization();
        builder.Build(input, &look);
    } else {
        builder.Build(input);
    }
}

} // namespace menus
