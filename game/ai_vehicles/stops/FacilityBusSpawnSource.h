#pragma once
// FacilityBusSpawnSource: brings buses to an empty bus stand that the player comes near, as there may be none among the
// traffic. They appear out of his sight, drive in one behind the other, let people board and leave. Where a ride
// begins, some stand there already.

#include "game/ai_vehicles/stops/AIBusStopController.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

namespace ai_vehicles {

class FacilityBusSpawnSource : public engine::Component, public IDriveDemandSource {
    COMPONENT(FacilityBusSpawnSource, Component)

public:
    int _busesPerFacility = 2; // then it has a rest
    // Metres.
    float _facilityActivationDistance = 500.0f; // from the player to the stand
    float _facilitySpawnSearchRadius = 230.0f;  // around the stand, also when the player waits there
    float _facilitySpawnPlayerClearance = 120.0f;
    // Seconds.
    float _facilityRespawnCooldown = 60.0f;
    float _failedPlacementRetry = 10.0f;
    FIELDS(_busesPerFacility, _facilityActivationDistance, _facilitySpawnSearchRadius, _facilitySpawnPlayerClearance,
           _facilityRespawnCooldown, _failedPlacementRetry)

    void Poll(IVehicleDispatcher& dispatcher) override;

private:
    using Stop = AIBusStopContainer::Stop;
    using Offer = AIBusStopController::Offer;

    // From where the buses set out. Metres.
    struct Start {
        float fromBerth, fromPlayer;
        int tags = 0; // of the waypoints; 0 is any
    };

    void WhenStarted();
    void HandleInitialBunch();
    void BringBuses(IVehicleDispatcher& dispatcher, const Start& start);
    bool IsWorthABus(const Stop& stop, engine::Vector3 player);
    bool TryBringBus(IVehicleDispatcher& dispatcher, const Offer& offer, const Start& start);
    std::vector<int> ListSpawnWaypoints(const traffic::IPathQueryService& roads, int berth, const Start& start) const;

    std::map<Stop, double> _nextSpawnAt; // on the game's clock
    bool _hasBegun = false;              // the first traffic is there
};

} // namespace ai_vehicles
