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
using traffic::noWaypoint;

COMPONENT_CODE(FacilityBusSpawnSource)

void FacilityBusSpawnSource::WhenStarted() {
    if (const Ref<traffic::TrafficSpawnSystem> spawner = GetComponent<traffic::TrafficSpawnSystem>()) {
        spawner->OnInitialBunch.Add(this, &FacilityBusSpawnSource::HandleInitialBunch);
    }
}

// Each behind its berth, so that it pulls in as the curtain rises: first to the front one, then behind that.
void FacilityBusSpawnSource::HandleInitialBunch() {
    constexpr int berths = 2;
    for (int i = 0; i < berths; ++i) {
        _nextSpawnAt.clear(); // where there was no room before, there may be now
        BringBuses(*GetComponent<VehicleDirector>(),
                   {10, 7, traffic::WaypointSystemRegistry::Get("Vehicle")->TagBit("DepotSpawn")});
    }
}

void FacilityBusSpawnSource::Poll(IVehicleDispatcher& dispatcher) {
    BringBuses(dispatcher, {60, _facilitySpawnPlayerClearance});
}

void FacilityBusSpawnSource::BringBuses(IVehicleDispatcher& dispatcher, const Start& start) {
    const Ref<traffic::TrafficSpawnSystem> spawner = GetComponent<traffic::TrafficSpawnSystem>();
    if (!spawner || !spawner->IsActiveAndEnabled() || !spawner->GetPlayer()) {
        return;
    }
    const Vector3 player = spawner->GetPlayer()->GetPosition();
    for (const Stop& stop : AIBusStopContainer::Load()->GetItems()) {
        if (IsWorthABus(stop, player)) {
            const bool isComing = TryBringBus(dispatcher, stop, start);
            _nextSpawnAt[stop] = Time::GetNow() + (isComing ? _facilityRespawnCooldown : _failedPlacementRetry);
        }
    }
}

bool FacilityBusSpawnSource::IsWorthABus(const Stop& stop, Vector3 player) {
    return stop && stop->GetStopType() == AIBusStopType::Terminal &&
           Distance(stop->GetBusStandPosition(), player) < _facilityActivationDistance &&
           _nextSpawnAt[stop] <= Time::GetNow();
}

bool FacilityBusSpawnSource::TryBringBus(IVehicleDispatcher& dispatcher, const Stop& stop, const Start& start) {
    const Ref<AIBusStopController> controller = GetComponent<AIBusStopController>();
    const Ref<traffic::RuntimePathMergeSystem> graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    std::vector<AIBusStopController::Offer> offers;
    controller->CollectOffers(stop, offers);
    if (!graph || offers.empty()) {
        return false;
    }
    const int place = PickSpawnWaypoint(*graph->GetPathQuery(), offers.back().berth.StopWaypoint, start);
    if (place == noWaypoint) {
        return false;
    }
    const Ref<SceneObject> bus =
        GetComponent<traffic::TrafficSpawnSystem>()->TrySpawnAt(stop->GetEligibleAgents(), place, true);
    return bus && controller->TrySend(dispatcher, offers.back(), bus->GetComponent<BehaviourTreeVehicleBrain>());
}

// The nearest one from where a short way leads to the berth.
int FacilityBusSpawnSource::PickSpawnWaypoint(const traffic::IPathQueryService& roads, int berth,
                                              const Start& start) const {
    constexpr float longestWay = 350.0f; // metres
    constexpr std::size_t waysLookedAt = 6;
    Vector3 goal;
    std::vector<int> places;
    roads.TryGetWaypointPosition(berth, goal);
    roads.GetWaypointsInRadius(goal, _facilitySpawnSearchRadius, places,
                               {.typeMask = traffic::WaypointType::Vehicle, .tagsMask = start.tags});
    const Vector3 player = GetComponent<traffic::TrafficSpawnSystem>()->GetPlayer()->GetPosition();
    const auto getDistance = [&](int place) { return Distance(roads.TryGetWaypoint(place)->worldPosition, goal); };
    std::erase_if(places, [&](int place) {
        const traffic::RuntimeWaypoint& waypoint = *roads.TryGetWaypoint(place);
        return (start.tags == 0 && !waypoint.isSpawnPoint) || getDistance(place) < start.fromBerth ||
               Distance(waypoint.worldPosition, player) < start.fromPlayer;
    });
    std::ranges::sort(places, {}, getDistance);
    places.resize(std::min(places.size(), waysLookedAt));
    std::vector<traffic::RoutePathStep> way;
    const auto leadsThere = [&](int place) {
        return roads.TryFindPath(place, berth, way,
                                 {.includeLaneChanges = true, .blockedTags = 0, .maxCost = longestWay});
    };
    const auto found = std::ranges::find_if(places, leadsThere);
    return found != places.end() ? *found : noWaypoint;
}

} // namespace ai_vehicles
