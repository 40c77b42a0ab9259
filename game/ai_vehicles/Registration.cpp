#include "game/foundation/Registration.h"
#include "game/ai_vehicles/AIVehicleBuilder.h"
#include "game/ai_vehicles/PathTraffic.h"
#include "game/ai_vehicles/VehiclesScene.h"
#include "game/ai_vehicles/brain/Closures.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/ai_vehicles/brain/TrafficCommands.h"
#include "game/ai_vehicles/control/VehicleSpawner.h"
#include "game/ai_vehicles/judge/TrafficScene.h"
#include "game/ai_vehicles/judge/TrafficWatch.h"
#include "game/ai_vehicles/paint/AIVehiclePaint.h"

namespace ai_vehicles {

extern const foundation::Registration registration = {
    .atRegistration =
        {
            STEP(RegisterVehicleTemplates),
            STEP(RegisterTrafficTemplates),
            STEP(RegisterVehicleSpawner),
            STEP(AIVehiclePaint::Register),
            STEP(RegisterVehiclesScene),
            STEP(AddPathTrafficCommand),
            STEP(AddTrafficCommands),
            STEP(RegisterTrafficScene),
            STEP(AddJudgeCommand),
            STEP(Closures::ForgetAll),
        },
};

} // namespace ai_vehicles
