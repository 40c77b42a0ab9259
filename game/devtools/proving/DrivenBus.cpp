#include "game/devtools/proving/DrivenBus.h"

#include "engine/scene/Scene.h"
#include "game/cameras/RideCamera.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/garage/VehicleBuilder.h"
#include "game/garage/damage/DamageHandler.h"
#include "game/vehicle/PlayerVehicleManager.h"

using namespace engine;

namespace devtools {

SceneObject& AddDrivenBus(Scene& scene, const garage::VehicleSO& model) {
    garage::VehicleBuilderInput input =
        garage::TruckResourcePathManager::GenerateTruckBuilderInput(model.GenerateBaseTruck());
    auto& builder = scene.AddObject("Place of " + model.vehicleName).AddComponent<garage::VehicleBuilder>();
    builder.Build(input);
    const world::Bus bus = builder.GetLoadedBus();
    gameflow::SpawnData values;
    values.SetBus(model.GenerateBaseTruck());
    bus.root->GetComponent<vehicle::PlayerVehicleManager>()->UpdateTruckValues(
        values.engineValues, values.transmissionValue, values.fuelConsumptionMultiplier, values.tankCapacity);
    bus.root->GetComponent<VehicleController>()->engine.Start();
    garage::DamageHandler::Attach(*bus.root, "").Enable();
    gameflow::PlayerBusSystem::AddViews(bus);
    cameras::BuildRideCamera(scene.AddObject("Ride Camera"), bus.root);
    return *bus.root;
}

} // namespace devtools
