#include "game/ai_vehicles/brain/VehicleBlackboard.h"

namespace ai_vehicles {

void VehicleBlackboard::ResetForSpawn() {
    Route.Reset();
    Maneuver.Reset();
    Recovery.Reset();
    Control.Reset();
    Agenda.Reset();
}

} // namespace ai_vehicles
