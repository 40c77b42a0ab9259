#pragma once
// FacilityBusSpawnSource: brings a bus to an empty bus stand that the player comes near, as there may be none among the
// traffic. It appears out of his sight, drives in, lets people board and leaves.

#include "game/ai_vehicles/stops/AIBusStopController.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

namespace ai_vehicles {

class FacilityBusSpawnSource : public engine::Component, public IDriveDemandSource {
    COMPONENT(FacilityBusSpawnSource, Component)

public:
    // Metres.
    float _facilityActivationDistance = 500.0f; // from the player to the stand
    float _facilitySpawnSearchRadius = 140.0f;  // around the stand
    float _facilitySpawnPlayerClearance = 120.0f;
    // Seconds.
    float _facilityRespawnCooldown = 60.0f;
    float _failedPlacementRetry = 10.0f;
    FIELDS(_facilityActivationDistance, _facilitySpawnSearchRadius, _facilitySpawnPlayerClearance,
           _facilityRespawnCooldown, _failedPlacementRetry)

    void Poll(IVehicleDispatcher& dispatcher) override;

private:
    using Stop = AIBusStopContainer::Stop;

    bool IsWorthABus(const Stop& stop, engine::Vector3 player);
    bool TryBringBus(IVehicleDispatcher& dispatcher, const Stop& stop, engine::Vector3 player);
    int PickSpawnWaypoint(const traffic::IPathQueryService& roads, int berth, engine::Vector3 player) const;

    std::map<Stop, double> _nextSpawnAt; // on the game's clock
};

} // namespace ai_vehicles
