#pragma once
// AIVehiclePaint: vehicles of traffic are used again and again; each time they come in another colour.

#include "engine/scene/SceneObject.h"

namespace ai_vehicles {

class AIVehiclePaint {
public:
    // From now on all that spawn systems put on the road.
    static void Register();

    // Whatever isn't a vehicle of traffic stays as it is.
    static void Apply(const engine::SceneObject& vehicle);
};

} // namespace ai_vehicles
