#pragma once
// FacilityBusSpawnSource: brings a bus to an empty bus stand that the player comes near, as there may be none among the
// traffic. It appears out of his sight, drives in, lets people board and leaves. Where a ride begins, one stands there
// already.

#include "game/ai_vehicles/stops/AIBusStopController.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

namespace ai_vehicles {

class FacilityBusSpawnSource : public engine::Component, public IDriveDemandSource {
    COMPONENT(FacilityBusSpawnSource, Component)

public:
    // Metres.
    float _facilityActivationDistance = 500.0f; // from the player to the stand
    float _facilitySpawnSearchRadius = 230.0f;  // around the stand, also when the player waits there
    float _facilitySpawnPlayerClearance = 120.0f;
    // Seconds.
    float _facilityRespawnCooldown = 60.0f;
    float _failedPlacementRetry = 10.0f;
    FIELDS(_facilityActivationDistance, _facilitySpawnSearchRadius, _facilitySpawnPlayerClearance,
           _facilityRespawnCooldown, _failedPlacementRetry)

    void Poll(IVehicleDispatcher& dispatcher) override;

private:
    using Stop = AIBusStopContainer::Stop;

    // From where the buses set out. Metres.
    struct Start {
        float fromBerth, fromPlayer;
        int tags = 0; // of the waypoints; 0 is any
    };

    void WhenStarted();
    void HandleInitialBunch();
    void BringBuses(IVehicleDispatcher& dispatcher, const Start& start);
    bool IsWorthABus(const Stop& stop, engine::Vector3 player);
    bool TryBringBus(IVehicleDispatcher& dispatcher, const Stop& stop, const Start& start);
    int PickSpawnWaypoint(const traffic::IPathQueryService& roads, int berth, const Start& start) const;

    std::map<Stop, double> _nextSpawnAt; // on the game's clock
};

} // namespace ai_vehicles
