#pragma once
// InHouseBusBridgeBootstrap: brings together who sends vehicles somewhere and who needs them.

#include "game/ai_vehicles/stops/FacilityBusSpawnSource.h"

namespace ai_vehicles {

class InHouseBusBridgeBootstrap : public engine::Component {
    COMPONENT(InHouseBusBridgeBootstrap, Component)
    using RequiredComponents = engine::ComponentList<VehicleDirector, AIBusStopController, FacilityBusSpawnSource>;

private:
    void WhenCreated() {
        GetComponent<VehicleDirector>()->AddSource(GetComponent<AIBusStopController>());
        GetComponent<VehicleDirector>()->AddSource(GetComponent<FacilityBusSpawnSource>());
    }
};

} // namespace ai_vehicles
