#pragma once
// AIBusStopController: sends buses of the ambient traffic to stops that wait for one. The bus with the shortest way
// comes, halts for its passengers and drives on; no bus serves the same stop twice, and none halts in the lane right
// before the player.
// It is one of the VehicleDirector's sources.

#include "game/ai_vehicles/agendas/BusAgenda.h"
#include "game/ai_vehicles/agendas/VehicleDirector.h"
#include "game/ai_vehicles/stops/IAIBusStop.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/spawning/ActiveAgent.h"

#include <map>
#include <set>

namespace ai_vehicles {

class AIBusStopController : public engine::Component, public IDriveDemandSource {
    COMPONENT(AIBusStopController, Component)

public:
    using Stop = AIBusStopContainer::Stop;
    using Brain = VehicleRegistry::Brain;

    float _pollTimer = 2.5f;            // seconds
    int _maxCandidatesScored = 6;       // buses whose way is looked at
    int _maxDispatchHops = 100;         // waypoints on a bus's way
    float _averageHopLength = 5.8f;     // metres
    float _failedDispatchRetry = 5.0f;  // seconds
    float _maxAssignedSeconds = 120.0f; // then a bus that hasn't come is let go
    FIELDS(_pollTimer, _maxCandidatesScored, _maxDispatchHops, _averageHopLength, _failedDispatchRetry,
           _maxAssignedSeconds)

    void Poll(IVehicleDispatcher& dispatcher) override;

    // The waypoint where a bus of the berth halts; noWaypoint when there is no road.
    static int TryResolveBerthWaypoint(const engine::Ref<engine::SceneObject>& stopPoint);

    // A berth that is free now.
    struct Offer {
        Stop stop;
        BusAgenda::Stop berth;
    };
    void CollectOffers(const Stop& stop, std::vector<Offer>& offers) const; // adds those of the stop
    int CountBuses(const Stop& stop) const;                                 // on their way there, and at it
    // False when the bus is busy or knows no way.
    bool TrySend(IVehicleDispatcher& dispatcher, const Offer& offer, const Brain& bus);

private:
    // A bus that is on its way to a berth, or stands there.
    struct Dispatch {
        Brain bus;
        Stop stop;
        int berth = traffic::noWaypoint;
        double sentAt = 0.0; // on the game's clock
        bool hasArrived = false;
        std::shared_ptr<IVehicleAgenda> agenda;
        engine::Token listener = 0;
    };

    void WhenEnabled();
    void WhenDisabled();

    void HandleStopAdded(Stop stop);
    void HandleStopRemoved(Stop stop);
    void HandleDespawned(const traffic::ActiveAgent& agent);
    void HandleAgendaEvent(Brain bus, const AgendaEvent& event);

    bool IsBerthTaken(int berth) const; // by a bus that is on its way, or there
    bool IsBeforePlayer(const Brain& bus, const Stop& stop) const;
    Brain ChooseBus(const IVehicleDispatcher& dispatcher, const Offer& offer) const;
    int CountHops(const Brain& bus, int berth) const; // more than _maxDispatchHops when there is no way
    void ReleaseOverdue();
    void Recall(std::size_t index); // the bus drives on without halting
    void Release(std::size_t index);

    engine::Ref<AIBusStopContainer> _stopContainer;
    std::map<Stop, double> _dueAt; // on the game's clock
    std::vector<Dispatch> _dispatches;
    std::map<engine::ObjectId, std::set<engine::ObjectId>> _servedStops; // by bus
    double _nextPoll = 0.0;
    std::size_t _roundRobin = 0;
};

} // namespace ai_vehicles
