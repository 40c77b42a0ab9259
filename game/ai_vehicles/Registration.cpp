#include "game/foundation/Registration.h"
#include "game/ai_vehicles/VehiclesScene.h"

namespace ai_vehicles {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(RegisterVehiclesScene)},
};

} // namespace ai_vehicles
