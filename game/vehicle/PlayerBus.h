#pragma once
// Makes the player's bus out of the model of a bus. Below its root, besides what BusAssembly.h lists:
//
//   Controllers        Vehicle LOD Controller, Camera Angles, Player Collision Counter, Glass Reference,
//                      Door Sound
//   Data Containers    Wiper Reference, Mirror Reference
//   Light Managers
//   Passengers         its passengers' side; those aboard hang below it
//
// The root has the body, its collider and the VehicleController, and with them PlayerVehicleManager, BusController,
// BusDoorController and VehicleCollisionHandler.

#include "engine/core/Event.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusAssembly.h"

namespace vehicle {

// The engine stays off until the driver starts it.
PlayerVehicleManager& MakePlayerBus(const world::Bus& bus);

// Raised while a bus is made, for whoever adds something of his own to each: AddBusPart finds the place. A passengers'
// side that is there afterwards stays; without one the bus gets a plain one.
inline engine::Event<const world::Bus&> OnPlayerBusMade;

} // namespace vehicle
