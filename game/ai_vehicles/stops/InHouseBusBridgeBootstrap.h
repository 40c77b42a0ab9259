/*
 * On creation, hands the demand sources found on its own object to the VehicleDirector there. A
 * further source needs only to implement IDriveDemandSource and sit on that object by then.
 */
#pragma once
// InHouseBusBridgeBootstrap: brings together whoever sends vehicles somewhere and whoever needs them.

#include "game/ai_vehicles/stops/DepotBusSupplySource.h"
#include "game/ai_vehicles/stops/FacilityBusSpawnSource.h"
#include "game/ai_vehicles/stops/StuckVehicleRecoverySource.h"

namespace ai_vehicles {

class InHouseBusBridgeBootstrap : public engine::Component {
    COMPONENT(InHouseBusBridgeBootstrap, Component)
    using RequiredComponents = engine::ComponentList<VehicleDirector, StuckVehicleRecoverySource, AIBusStopController,
                                                     DepotBusSupplySource, FacilityBusSpawnSource>;

private:
    void WhenCreated() {
        // Dereferenced without a test: RequiredComponents lists the director, so it is expected
        // here.
        VehicleDirector& director = *GetComponent<VehicleDirector>();
        for (const auto& source : GetObject().GetComponents<IDriveDemandSource>()) {
            director.AddSource(source);
        }
    }
};

} // namespace ai_vehicles
