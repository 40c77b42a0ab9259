/*
 * Spawns buses for terminal stops near the player and hands them to AIBusStopController, which
 * then looks after them like its own. Nothing happens until the spawn system reports its initial
 * bunch; that handler fills the stands at close range, and from then on Poll does so from farther
 * off. Both go through BringBuses, which takes free berths from the controller's CollectOffers,
 * has TryBringBus find a place and spawn there, and keeps the time of the next try per stop in
 * _nextSpawnAt.
 */
#include "game/ai_vehicles/stops/FacilityBusSpawnSource.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Ref;
using engine::SceneObject;
using engine::Time;
using engine::Vector3;

COMPONENT_CODE(FacilityBusSpawnSource)

void FacilityBusSpawnSource::WhenStarted() {
    if (const Ref<traffic::TrafficSpawnSystem> spawner = GetComponent<traffic::TrafficSpawnSystem>()) {
        spawner->OnInitialBunch.Add(this, &FacilityBusSpawnSource::HandleInitialBunch);
    }
}

// Each behind its berth, so that it pulls in as the curtain rises: first to the front one, then behind that.
void FacilityBusSpawnSource::HandleInitialBunch() {
    _hasBegun = true;
    // One pass brings at most one bus to a stop, so it takes as many passes as buses are wanted.
    for (int i = 0; i < _busesPerFacility; ++i) {
        _nextSpawnAt.clear(); // where there was no room before, there may be now
        // Close starts are fine here: 10 metres from the berth and 7 from the player, but only at
        // waypoints tagged for it.
        BringBuses(*GetComponent<VehicleDirector>(),
                   {10, 7, traffic::WaypointSystemRegistry::Get("Vehicle")->TagBit("DepotSpawn")});
    }
}

void FacilityBusSpawnSource::Poll(IVehicleDispatcher& dispatcher) {
    if (_hasBegun) {
        BringBuses(dispatcher, {60, _facilitySpawnPlayerClearance});
    }
}

void FacilityBusSpawnSource::BringBuses(IVehicleDispatcher& dispatcher, const Start& start) {
    const Ref<traffic::TrafficSpawnSystem> spawner = GetComponent<traffic::TrafficSpawnSystem>();
    if (!spawner || !spawner->IsActiveAndEnabled() || !spawner->GetPlayer()) {
        return;
    }
    const Vector3 player = spawner->GetPlayer()->GetPosition();
    const AIBusStopController& controller = *GetComponent<AIBusStopController>();
    std::vector<Offer> offers;
    for (const Stop& stop : AIBusStopContainer::Load()->GetItems()) {
        offers.clear();
        if (IsWorthABus(stop, player)) {
            controller.CollectOffers(stop, offers);
        }
        if (offers.empty()) {
            continue; // the second bus may come as soon as the first one is there
        }
        const bool isComing = TryBringBus(dispatcher, offers.back(), start);
        const bool isFull = controller.CountBuses(stop) >= _busesPerFacility;
        // With two buses per stand, the first leaves the count at 1 and the wait at 0, so the next
        // poll may bring another. The second makes it 2 and starts the cooldown. A failure waits
        // _failedPlacementRetry instead.
        _nextSpawnAt[stop] = Time::GetNow() + (!isComing ? _failedPlacementRetry
                                               : isFull  ? _facilityRespawnCooldown
                                                         : 0.0f);
    }
}

bool FacilityBusSpawnSource::IsWorthABus(const Stop& stop, Vector3 player) {
    // A stop without an entry gets 0 from the map and so is due at once. The time is tested last,
    // so entries are made only for terminals within the distance.
    return stop && stop->GetStopType() == AIBusStopType::Terminal &&
           Distance(stop->GetBusStandPosition(), player) < _facilityActivationDistance &&
           _nextSpawnAt[stop] <= Time::GetNow();
}

// From the nearest place that has room, and from where a short way leads to the berth.
bool FacilityBusSpawnSource::TryBringBus(IVehicleDispatcher& dispatcher, const Offer& offer, const Start& start) {
    constexpr float longestWay = 350.0f; // metres
    constexpr std::size_t waysLookedAt = 24;
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const int berth = offer.berth.StopWaypoint;
    std::vector<int> places = ListSpawnWaypoints(*roads, berth, start);
    // Each place may cost a path search, so only the 24 nearest are tried.
    places.resize(std::min(places.size(), waysLookedAt));
    std::vector<traffic::RoutePathStep> way;
    for (const int place : places) {
        // Near in a straight line can still be a long drive, for instance on the opposite
        // carriageway; such places are passed over.
        if (!roads->TryFindPath(place, berth, way,
                                {.includeLaneChanges = true, .blockedTags = 0, .maxCost = longestWay})) {
            continue;
        }
        if (const Ref<SceneObject> bus =
                GetComponent<traffic::TrafficSpawnSystem>()->TrySpawnAt(offer.stop->GetEligibleAgents(), place, true)) {
            // Once a bus has spawned, the search ends even if TrySend refuses it, so a call never
            // spawns more than one.
            return GetComponent<AIBusStopController>()->TrySend(dispatcher, offer,
                                                                bus->GetComponent<BehaviourTreeVehicleBrain>());
        }
    }
    return false;
}

// The nearest first.
std::vector<int> FacilityBusSpawnSource::ListSpawnWaypoints(const traffic::IPathQueryService& roads, int berth,
                                                            const Start& start) const {
    Vector3 goal;
    std::vector<int> places;
    roads.TryGetWaypointPosition(berth, goal);
    roads.GetWaypointsInRadius(goal, _facilitySpawnSearchRadius, places,
                               {.typeMask = traffic::WaypointType::Vehicle, .tagsMask = start.tags});
    const Vector3 player = GetComponent<traffic::TrafficSpawnSystem>()->GetPlayer()->GetPosition();
    const auto getDistance = [&](int place) { return Distance(roads.TryGetWaypoint(place)->worldPosition, goal); };
    std::erase_if(places, [&](int place) {
        const traffic::RuntimeWaypoint& waypoint = *roads.TryGetWaypoint(place);
        // Without tags the waypoint must be a spawn point; with tags, the tag filter of the search
        // takes the place of that test. In a normal poll a place 50 metres from the berth is
        // dropped, as is one 100 metres from the player, since 60 and 120 are asked for.
        return (start.tags == 0 && !waypoint.isSpawnPoint) || getDistance(place) < start.fromBerth ||
               Distance(waypoint.worldPosition, player) < start.fromPlayer;
    });
    std::ranges::sort(places, {}, getDistance);
    return places;
}

} // namespace ai_vehicles
