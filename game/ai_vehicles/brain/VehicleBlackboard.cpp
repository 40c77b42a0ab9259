/*
 * Clears the driver's memory through each record's own `Reset`, which lets `Wishes` keep its
 * `Reason` and `Maneuver` its `KeepsLane`.
 */
#include "game/ai_vehicles/brain/VehicleBlackboard.h"

namespace ai_vehicles {

void VehicleBlackboard::ResetForSpawn() {
    Wishes.Reset();
    Route.Reset();
    Place.Reset();
    Maneuver.Reset();
    Pass.Reset();
    GraphPass.Reset();
    FreePass.Reset();
    Held.Reset();
    Closure.Reset();
    Recovery.Reset();
    Control.Reset();
    Agenda.Reset();
}

} // namespace ai_vehicles
