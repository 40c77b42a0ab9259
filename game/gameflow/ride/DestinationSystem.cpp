#include "game/gameflow/ride/DestinationSystem.h"

#include "engine/core/Format.h"
#include "game/facilities/depots/DepotMapItem.h"
#include "game/facilities/stops/BusStandController.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/TripStepLogger.h"
#include "game/people/passengers/PassengerSpawnSystem.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/roads/RoadSetConnector.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"

using namespace engine;
using world::RoadSetData;
using world::SpawnNodeItem;
using world::TerrainGenData;

namespace gameflow {

COMPONENT_CODE(DestinationSystem)

static Vector3 GetEndpointPosition(const SpawnNodeItem& node) {
    return (node._spawnPoint ? *node._spawnPoint : node.GetObject()).GetPosition();
}

static bool IsWay(Vector3 from, Vector3 to) { return BusWay::Find(from, to).length < infinity; }

// --- Stands ---

// Buses don't turn round: of the two stands of a city only one lies on the side of the road that the route takes.
void DestinationSystem::KeepNodesOnWay(const TerrainGenData& tile, RoadSetData& roads) const {
    const bool isSource = tile.exitDirection != world::TerrainMergeDirection::None;
    Ref<world::ZelTerrainMergeItem> roadEnd;
    if (!roads.TryGetTerrainMergeItem(isSource ? tile.exitDirection : tile.entryDirection, roadEnd)) {
        return;
    }
    if (isSource) {
        const Vector3 exit = roadEnd->GetExitPositions().front();
        roads.KeepSpawnNodes([&](const SpawnNodeItem& node) { return IsWay(GetEndpointPosition(node), exit); });
        return;
    }
    // The road by which the bus came is closed at its end once its tile has gone, and when a ride is gone on with
    // there.
    constexpr float beyondBarrier = 40.0f; // metres
    const Ref<traffic::IPathQueryService> lanes = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Vector3 end = roadEnd->inWaypointData.back();
    const traffic::RuntimeWaypoint* const lane = lanes->TryGetWaypoint(FindLane(end));
    const Vector3 ahead = lane ? lane->GetForward() : Vector3::Zero();
    const int entry = FindLane(end + beyondBarrier * ahead, ahead);
    roads.KeepSpawnNodes([&](const SpawnNodeItem& node) {
        return BusWay::Find(entry, FindLane(GetEndpointPosition(node))).length < infinity;
    });
}

// --- Where the ride begins ---

static const TerrainGenData* FindSourceTile(const GameData& ride, const world::RouteAvaialablityTracker& route) {
    if (ride.vehicleSpawnData.spawnFrom == SpawnFrom::GameDataAndCheckPointSaveData) {
        const auto item = CheckPointSaveData::Instance()->checkPointSaveDataItem;
        if (item && !item->currentGeneratedTerrainID.empty()) {
            if (const TerrainGenData* tile = route.TryGetTerrainGenData(item->currentGeneratedTerrainID)) {
                return tile;
            }
        }
    }
    return route.TryGetTerrainGenDataByTerrainID(ToText(ride.playableRouteData.source));
}

void DestinationSystem::ResolveSourceItem() {
    const TerrainGenData* tile = FindSourceTile(*GetRide()._gameData, *GetRide().route->_routeAvaialablityTracker);
    if (!tile) {
        GetRide().Degrade("Could not resolve the route's source terrain — the run starts from the default node.");
        return;
    }
    const Ref<RoadSetData> roads = GetRide().route->_roadSetConnector->TryGetActiveRoadSetFor(tile->generatedTerrainID);
    if (!roads) {
        GetRide().Degrade("Source terrain " + tile->generatedTerrainID +
                          " is not loaded — cannot resolve its spawn node.");
        return;
    }
    if (!GetRide().IsResumed()) { // else they sit in the bus
        KeepNodesOnWay(*tile, *roads);
        ResolveSourceStand(*roads);
        ResolveStartSpawnNode(*roads);
    }
    RefreshRouteGates();
}

// Without a passenger there would be no way to lead.
constexpr int fewestPassengers = 4;

void DestinationSystem::ResolveSourceStand(RoadSetData& roads) {
    const world::ResourceID wanted = GetRide()._gameData->playableRouteData.sourceResourceID;
    const Ref<SpawnNodeItem> node = roads.GetSourceNode(wanted, true);
    const auto stand = node ? node->GetComponent<facilities::BusStandMapItem>() : nullptr;
    if (!stand) {
        GetRide().Degrade(Format("No source node for {0} — boarding has no stand to happen at.", wanted));
        return;
    }
    stand->Initialize(std::max(GetRide()._gameData->passengerCount, fewestPassengers), true);
    SourceNodeItem = node;
    // A bus from the depot comes to the rear bay first; others begin there.
    std::vector<facilities::PlayerStopPointData>& bays = stand->_departurePoint->_stopPointTransform;
    (GetRide()._gameData->playableRouteData.needToSpawnFromDepot ? bays.front() : bays.back()).canSelectAsStopPoint =
        false;
    GiveBox(*stand);
}

void DestinationSystem::ResolveStartSpawnNode(RoadSetData& roads) {
    const PlayableRouteData& way = GetRide()._gameData->playableRouteData;
    if (!SourceNodeItem || !way.needToSpawnFromDepot) {
        StartSpawnNodeItem = SourceNodeItem ? SourceNodeItem : roads._defaultSpawnNodeItem;
        return;
    }
    const Vector3 stand = GetEndpointPosition(*SourceNodeItem);
    roads.KeepSpawnNodes([&](const SpawnNodeItem& node) { return IsWay(GetEndpointPosition(node), stand); });
    StartSpawnNodeItem = roads.GetSpawnNode(way.spawnResourceID, true);
    GetComponent<TripStepLogger>()->CheckForStartFactoryOpenGate(StartSpawnNodeItem->GetObject());
    _depotController->AddDepot(StartSpawnNodeItem->GetComponent<facilities::DepotMapItem>());
}

void DestinationSystem::GiveBox(facilities::BusStandMapItem& stand) {
    stand.InitializeStopMarker(_busStopPointMarker);
    _busStandController->AddBusStand(&stand);
    DestinationPosition = _busStopPointMarker->GetObject().GetPosition();
}

// The road by which the bus came is closed where the tile begins on which its ride goes on.
void DestinationSystem::GetClearOfBarrier(Vector3& position, Quaternion& rotation) const {
    constexpr float clear = 28.0f; // metres from the tile's edge: the barrier, the bus and some room
    const TerrainGenData* tile = FindSourceTile(*GetRide()._gameData, *GetRide().route->_routeAvaialablityTracker);
    if (!tile || tile->entryDirection == world::TerrainMergeDirection::None) {
        return;
    }
    const Ref<RoadSetData> roads = GetRide().route->_roadSetConnector->TryGetActiveRoadSetFor(tile->generatedTerrainID);
    Ref<world::ZelTerrainMergeItem> roadEnd;
    if (!roads || !roads->TryGetTerrainMergeItem(tile->entryDirection, roadEnd)) {
        return;
    }
    const float missing = clear - Distance(position, roadEnd->GetObject().GetPosition());
    if (missing > 0.0f) {
        const Vector3 ahead = rotation * Vector3::Forward();
        const bool leadsAway = Dot(ahead, tile->position.GetOrigin() - position) > 0.0f;
        position += ahead * (leadsAway ? missing : -missing);
        PullOntoLane(position, rotation);
    }
}

// A newcomer's bus stands in the box already, with the people beside it.
bool DestinationSystem::TryGetStart(Vector3& position, Quaternion& rotation) const {
    if (StartSpawnNodeItem) {
        const SceneObject& place = GetRide()._gameData->IsTutorial() ? _busStopPointMarker->GetObject()
                                   : StartSpawnNodeItem->_spawnPoint ? *StartSpawnNodeItem->_spawnPoint
                                                                     : StartSpawnNodeItem->GetObject();
        position = place.GetPosition();
        rotation = place.GetRotation();
    } else if (GetRide().IsResumed()) {
        const CheckPointSaveDataItem& left = *CheckPointSaveData::Instance()->checkPointSaveDataItem;
        position = left.GetPosition();
        rotation = left.GetRotation();
        PullOntoLane(position, rotation); // the roads may have been rebuilt since
        GetClearOfBarrier(position, rotation);
    }
    return StartSpawnNodeItem || GetRide().IsResumed();
}

// Their true number then holds for all: the screens, the bus and the pay.
void DestinationSystem::LetPassengersWait(Ref<vehicle::IBus> bus) {
    if (SourceNodeItem) {
        GetRide()._gameData->passengerCount =
            SourceNodeItem->GetComponent<facilities::BusStandMapItem>()->SpawnPassengers(bus);
    } else if (GetRide().IsResumed()) {
        people::PassengerSpawnSystem& seats = people::AddPassengers(GetObject());
        seats.SpawnPassengers(bus, GetRide()._gameData->passengerCount);
        seats.LetAllIn();
    }
}

// --- Where it goes next ---

void DestinationSystem::UpdateDestination() {
    const TerrainGenData* tile = nullptr;
    DestinationStatus = GetRide().route->_routeAvaialablityTracker->TryGetPossibleDestinationTerrainItem(tile);
    if (DestinationStatus == world::DestinationStatus::None) {
        foundation::GameDebug::Log("[GameManager.RouteItemSystem] No destination resolvable yet.");
        return;
    }
    const Ref<RoadSetData> roads = GetRide().route->_roadSetConnector->TryGetActiveRoadSetFor(tile->generatedTerrainID);
    if (!roads || GetRide().GetState() == GameState::NavigateToRestStop) {
        return;
    }
    if (DestinationStatus == world::DestinationStatus::RealDestination) {
        ResolveRealDestination(*tile, *roads);
    } else {
        ResolveIntermediaryDestination(tile->generatedTerrainID, *roads);
    }
}

void DestinationSystem::ResolveRealDestination(const TerrainGenData& tile, RoadSetData& roads) {
    if (!DestinationSpawnNode || !DestinationSpawnNode->GetObject().IsChildOf(roads.GetObject())) {
        KeepNodesOnWay(tile, roads); // once: it stays the one to which the driver is led
        DestinationSpawnNode = roads.GetSpawnNode(GetRide()._gameData->playableRouteData.destinationResourceID, true);
        if (DestinationSpawnNode) {
            GetComponent<TripStepLogger>()->CheckForDestFactoryOpenGate(DestinationSpawnNode->GetObject());
        }
    }
    DestinationMergeItem = {};
    if (!DestinationSpawnNode) {
        GetRide().Degrade("No destination node in " + roads.GetObject().GetName() +
                          " — the last stand cannot be reached.");
        return;
    }
    if (!IsUnderWay()) {
        return; // the box is still needed at the first stand
    }
    if (const auto stand = DestinationSpawnNode->GetComponent<facilities::BusStandMapItem>()) {
        stand->Initialize(GetRide()._gameData->passengerCount, false);
        GiveBox(*stand);
    } else {
        DestinationPosition = GetRouteEnd();
    }
}

void DestinationSystem::ResolveIntermediaryDestination(const std::string& generatedTerrainID, RoadSetData& roads) {
    world::TerrainMergeDirection exit = world::TerrainMergeDirection::None;
    Ref<world::ZelTerrainMergeItem> roadEnd;
    if (!GetRide().route->_routeGenTerrainLoader->TryGetExitDirectionFor(generatedTerrainID, exit) ||
        !roads.TryGetTerrainMergeItem(exit, roadEnd)) {
        GetRide().Degrade("No exit item for " + generatedTerrainID + " — cannot aim at the next terrain.");
        return;
    }
    DestinationMergeItem = roadEnd;
    DestinationSpawnNode = {};
    if (IsUnderWay()) {
        DestinationPosition = GetRouteEnd();
    }
}

Vector3 DestinationSystem::GetRouteEnd() const {
    if (DestinationSpawnNode) {
        return GetEndpointPosition(*DestinationSpawnNode);
    }
    const std::vector<Vector3> exits =
        DestinationMergeItem ? DestinationMergeItem->GetExitPositions() : std::vector<Vector3>();
    return exits.empty() ? DestinationPosition : exits.front();
}

bool DestinationSystem::ResolveRestStopRequirement() {
    SetNeedToVisitRestStop(!_isRestDone && GetRide()._gameData->playableRouteData.needToVisitRestStop &&
                           std::ranges::any_of(GetRide().route->GetFullRoute(), &TerrainGenData::hasRestStop));
    return _needToVisitRestStop;
}

void DestinationSystem::Keep(CheckPointSaveDataItem& left) const { left.soFar.isRestDone = _isRestDone; }

void DestinationSystem::Resume(const CheckPointSaveDataItem& left) { _isRestDone = left.soFar.isRestDone; }

void DestinationSystem::SetNeedToVisitRestStop(bool need) {
    _needToVisitRestStop = need;
    RefreshRouteGates();
}

// --- The way there ---

void DestinationSystem::SetOut() {
    _hasSetOut = true;
    RefreshRouteGates();
}

// Tiles go only when the bus is far from them, so that no barrier rises in front of it.
void DestinationSystem::RefreshRouteGates() {
    constexpr auto closed = world::TerrainMergeDirection::None;
    Ref<world::RoadSetData> previous;
    for (const world::BoundsAndTerrainInfo& tile :
         GetRide().route->_routeGenTerrainLoader->GetBoundsAndTerrainInfos()) {
        const world::AssignedTerrainInfo& info = *tile.assignedTerrainInfo;
        const Ref<world::RoadSetData> roads =
            GetRide().route->_roadSetConnector->TryGetActiveRoadSetFor(info.generatedTerrainID);
        const auto blocks = roads ? roads->GetComponent<world::RoadBlocksController>() : nullptr;
        if (blocks) {
            const bool isFirst = info.entryDirection == closed;
            blocks->BlockDirectionsOtherThan(std::array{previous ? info.entryDirection : closed,
                                                        isFirst && !IsUnderWay() ? closed : info.exitDirection});
        }
        previous = roads;
    }
}

} // namespace gameflow
