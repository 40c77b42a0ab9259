#include "game/gameflow/ride/CheckPointSystem.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/hud/CityWelcome.h"
#include "game/vehicle/hud/GPSInfoUI.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/world/routes/TileWay.h"
#include "game/world/streaming/AssignedTerrainInfo.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace gameflow {

COMPONENT_CODE(CheckPointSystem)

void CheckPointSystem::InitializeCheckPointForRun() {
    if (_serializer) {
        return;
    }
    const Ref<SceneObject> bus = GetRide().bus->TruckTransform;
    if (!bus) {
        GetRide().Fail(
            "InitializeCheckPointForRun called with no bus — the serializer tracks the player's terrain from "
            "the bus transform.");
        return;
    }
    const Ref<world::RouteGenTerrainLoader> loader = GetRide().route->_routeGenTerrainLoader;
    _serializer = &bus->AddChild("PlayerPositionSerializer").AddComponent<PlayerPositionSerializer>();
    _serializer->OnCityReached.Add(this, [this](world::TerrainID city) { _cityAhead = city; });
    vehicle::BusEvents::OnAreaChanged.Add(this, [this](vehicle::ZELAreaType /*area*/) {
        ShowPlace();
        if (_serializer->IsOnHighway()) {
            _cityAhead.reset(); // he never came there
        }
    });
    _serializer->OnKeeping.Add(this, [this](CheckPointSaveDataItem& left) { GetRide().Keep(left); });
    _serializer->Init(loader, *GetRide()._gameData);
    loader->InitializePlayerPosition(_serializer);
}

// A town's tile begins among fields.
bool CheckPointSystem::IsInTown() const {
    const Ref<SceneObject> tile = _serializer->GetCurrentTerrain()->GetFindClosestTransform()->GetClosestTransform();
    const auto info = tile ? tile->GetComponent<world::AssignedTerrainInfo>() : nullptr;
    const std::shared_ptr<const world::TilePlan> plan = info ? world::FindPlan(*info) : nullptr;
    if (!plan || !info->sceneRootTransform) {
        return false;
    }
    const Vector3 bus = GetRide().bus->TruckTransform->GetPosition();
    return plan->IsInTown(FromAbove(info->sceneRootTransform->InverseTransformPoint(bus)));
}

void CheckPointSystem::Tick() {
    constexpr double interval = 0.5; // seconds
    if (!_cityAhead || Time::GetNow() < _nextLookForTown) {
        return;
    }
    _nextLookForTown = Time::GetNow() + interval;
    if (IsInTown()) {
        WelcomeToCity();
    }
}

void CheckPointSystem::WelcomeToCity() {
    const world::TerrainID city = *std::exchange(_cityAhead, std::nullopt);
    GetRide().hudController->GetComponent<vehicle::CityWelcome>()->Show(
        jobs::GetPlainName(ToText(city)), city == GetRide()._gameData->playableRouteData.destination);
}

void CheckPointSystem::ShowPlace() const {
    if (!GetRide().hudController) {
        return;
    }
    GetRide().hudController->GetComponentInChildren<vehicle::GPSInfoUI>(true)->UpdateCurrentTerrain(
        _serializer->IsOnHighway() ? "Highway" : jobs::GetPlainName(ToText(_serializer->GetCurrentTerrainID())));
}

void CheckPointSystem::Keep(CheckPointSaveDataItem& left) const {
    const auto* tile = GetRide().route->_routeAvaialablityTracker->TryGetTerrainGenData(left.currentGeneratedTerrainID);
    left.currentLayout = tile ? tile->GetLayout() : "";
}

void CheckPointSystem::ResumeLeftRide() {
    if (GetRide().IsResumed()) {
        GetRide().Resume(*CheckPointSaveData::Instance()->checkPointSaveDataItem);
    }
}

int CheckPointSystem::GetTerrainIDIndex() const { return _serializer ? _serializer->GetTerrainIDIndex() : -1; }

void CheckPointSystem::ClearCheckPointSaveData() {
    if (!_serializer) {
        GetRide().Degrade("Checkpoint clear requested with no PlayerPositionSerializer — a stale checkpoint will "
                          "teleport the player on the NEXT run.");
        return;
    }
    _serializer->SetPlayerPositionSaveMode(PlayerPositionSaveMode::ClearSaveData);
    _serializer->Complete();
}

// --- Where the bus can be put back to ---

void CheckPointSystem::RecordRespawnPose() {
    constexpr double interval = 2.0;
    constexpr float slowest = 1.0f; // m/s
    constexpr float leastUpright = 0.7f;
    constexpr float groundReach = 4.0f; // metres, from 1 m above the road
    const Ref<VehicleController> vehicle = GetRide().bus->GetVehicleController();
    const bool isPlaced = GetRide().GetState() >= GameState::PlayerTruckPositionSet;
    if (!vehicle || !isPlaced || Time::GetNow() < _nextRespawnPoseSampleTime) {
        return;
    }
    _nextRespawnPoseSampleTime = Time::GetNow() + interval;
    const SceneObject& bus = vehicle->GetObject();
    const bool isMoving = std::abs(vehicle->GetForwardSpeed()) > slowest;
    // It begins well; and a bus that has passed the first stand can't turn round.
    const bool isUnderWay = isMoving && GetRide().destination->IsUnderWay();
    if ((!isUnderWay && _hasSafePose) || Dot(bus.GetUp(), Vector3::Up()) < leastUpright) {
        return;
    }
    Hit hit;
    const Ray down{bus.GetPosition() + Vector3::Up(), -Vector3::Up()};
    if (!Physics::Raycast(down, groundReach, hit,
                          {.layers = foundation::MaskOf({foundation::Layer::Terrain, foundation::Layer::Road})})) {
        return;
    }
    _safePosition = bus.GetPosition();
    _safeRotation = bus.GetRotation();
    _hasDriven |= isUnderWay && _hasSafePose;
    _hasSafePose = true;
}

// It fell through a gap between tiles or off their edge, or has lain on its side for a while.
bool CheckPointSystem::IsLost() {
    constexpr float deepestRoad = 60.0f; // metres below where the bus last stood
    constexpr float leastUpright = 0.4f;
    constexpr double patience = 5.0; // seconds
    const Ref<SceneObject> bus = GetRide().bus->TruckTransform;
    if (!_hasSafePose || !bus) {
        return false;
    }
    if (Dot(bus->GetUp(), Vector3::Up()) > leastUpright) {
        _lastUprightTime = Time::GetNow();
    }
    return bus->GetPosition().y < _safePosition.y - deepestRoad || Time::GetNow() - _lastUprightTime > patience;
}

void CheckPointSystem::EachLateFrame() {
    RecordRespawnPose();
    if (IsLost()) {
        foundation::GameDebug::LogWarning("[GameManager] The bus can't go on from where it is; putting it back.");
        _lastUprightTime = Time::GetNow();
        RepositionToLastCheckpoint();
    }
}

bool CheckPointSystem::IsDoorClosed() const {
    const bool isOpen = GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>()->IsDoorOpen();
    if (isOpen) {
        ui::ShowToast("Close the door first.");
    }
    return !isOpen;
}

bool CheckPointSystem::HasHadTime() const {
    constexpr double trial = 8.0; // seconds
    return Time::GetNow() - _respawnTime > trial;
}

void CheckPointSystem::RepositionToLastCheckpoint() {
    constexpr float still = 2.0f; // metres
    if (!HasHadTime() && Distance(GetRide().bus->TruckTransform->GetPosition(), _respawnPosition) < still) {
        return; // it stands there
    }
    if (_hasSafePose) {
        ChooseRespawnPose();
    }
    OnPutBackOnRoad.Raise();
    PutBus();
}

void CheckPointSystem::RepositionNear(Vector3 place) {
    _safePosition = place;
    if (const auto* lane =
            traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(FindLane(place))) {
        _safeRotation = lane->worldRotation;
    }
    RepositionToLastCheckpoint();
}

void CheckPointSystem::TowTo(Vector3 position, Quaternion rotation) {
    _safePosition = position;
    _safeRotation = rotation;
    _hasSafePose = true;
    PutBus();
    _serializer->KeepAt(position, rotation * Vector3::Forward());
}

void CheckPointSystem::PutBus() {
    if (_repositioning) {
        StopRoutine(_repositioning);
    }
    _repositioning = StartRoutine(Reposition());
}

// Nearest first, but rather those that lead where the bus was heading than those of whoever comes towards it, and
// rather the road than a yard beside it that he isn't on his way to. Some metres apart: a bus that drove by its stand
// has to get behind it again.
std::vector<int> CheckPointSystem::ListLanesNearSafePose(int destination, float apart) const {
    constexpr float reach = 2000.0f;     // a bus lost in the fields may be far from any road
    constexpr float turningBack = 50.0f; // as far away as this counts a lane that leads back
    constexpr float inYard = 50.0f;      // and one of a yard
    constexpr float yardReach = 500.0f;  // to the one where his way ends; from farther away he wants none
    constexpr std::size_t most = 40;
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> around;
    roads->GetWaypointsInRadius(_safePosition, reach, around, {.typeMask = traffic::WaypointType::Vehicle});
    const bool isYardWanted = IsInYard(*roads, destination) &&
                              Distance(roads->TryGetWaypoint(destination)->worldPosition, _safePosition) < yardReach;
    std::vector<std::pair<float, int>> lanes;
    for (const int id : around) {
        const traffic::RuntimeWaypoint& waypoint = *roads->TryGetWaypoint(id);
        const float alike = Dot(waypoint.GetForward(), _safeRotation * Vector3::Forward());
        if (!roads->IsDisabled(id)) {
            lanes.emplace_back(Distance(waypoint.worldPosition, _safePosition) + 0.5f * turningBack * (1.0f - alike) +
                                   (isYardWanted || !IsInYard(*roads, id) ? 0.0f : inYard),
                               id);
        }
    }
    std::ranges::sort(lanes);
    std::vector<int> tried;
    float next = 0.0f;
    for (const auto& [distance, id] : lanes) {
        if (distance >= next && tried.size() < most) {
            tried.push_back(id);
            next = distance + apart;
        }
    }
    return tried;
}

// Nothing that stands there for good may touch the bus.
static bool HasRoomForBus(Vector3 place, Quaternion rotation, float halfLength = 6.5f) {
    using foundation::Layer;
    return Physics::IsBoxFree(place + Vector3{0.0f, 2.0f, 0.0f}, {1.4f, 1.2f, halfLength}, rotation,
                              {.layers = foundation::MaskOf({Layer::Default, Layer::Environment, Layer::Obstacle,
                                                             Layer::BoundryColliders, Layer::Facility})});
}

// A bus that stands just before an obstacle can't get round it: it needs a run-up.
static bool IsWayFree(const BusWay& way, float from) {
    constexpr float runUp = 25.0f;
    constexpr float step = 5.0f;
    for (float along = from; along + step < std::min(from + runUp, way.length); along += step) {
        const Vector3 ahead = way.GetPlace(along + step) - way.GetPlace(along);
        if (!HasRoomForBus(way.GetPlace(along), Quaternion::LookRotation(ahead), 0.5f * step)) {
            return false;
        }
    }
    return true;
}

// By a boom that is down: nobody is put behind one without paying.
static bool IsBarred(Vector3 place, Quaternion rotation) {
    return !Physics::IsBoxFree(place + Vector3{0.0f, 1.5f, 0.0f}, {1.4f, 1.0f, 6.5f}, rotation,
                               {.layers = foundation::MaskOf({foundation::Layer::MapItem})});
}

// Not between two lanes: from there a turn may be out of reach.
static bool IsInLane(Vector3 place, Vector3 ahead) {
    const traffic::RuntimeWaypoint* lane =
        traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(FindLane(place, ahead));
    return lane && Dot(lane->GetForward(), ahead.Normalized()) > 0.99f;
}

// Where the lane is straight, so that no corner of the bus stands on a kerb, and free before it. True when there is
// such a place, and also before a boom: no other way is looked for behind it.
bool CheckPointSystem::TryChoosePlace(const BusWay& way, float least) {
    constexpr float halfBus = 7.0f;
    constexpr float farthest = 300.0f;
    constexpr float straight = 0.995f;
    if (way.places.empty()) {
        return false;
    }
    bool isFound = false;
    for (float along = halfBus; along + halfBus < std::min(way.length, farthest); along += 5.0f) {
        const Vector3 place = way.GetPlace(along);
        const Vector3 behind = place - way.GetPlace(along - halfBus);
        const Vector3 ahead = way.GetPlace(along + halfBus) - place;
        const Quaternion rotation = Quaternion::LookRotation(ahead);
        if (IsBarred(place, rotation)) {
            return true;
        }
        if (Dot(behind.Normalized(), ahead.Normalized()) > straight && IsInLane(place, ahead) &&
            HasRoomForBus(place, rotation) && IsWayFree(way, along + halfBus)) {
            _safePosition = place;
            _safeRotation = rotation;
            isFound = true;
            if (along >= least) {
                break;
            }
        }
    }
    return isFound;
}

// Metres along the way from where he only has to roll on into his box; 0 where it doesn't end near by in a yard.
static float FindRunIn(const BusWay& way, int destination) {
    constexpr float nearby = 100.0f, runIn = 25.0f; // metres
    return way.length < nearby && IsInYard(*traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery(), destination)
               ? way.length - runIn
               : 0.0f;
}

// Ahead of where the bus is on its way there. Near its beginning, and without such a place, it goes back to where it
// began, or was put last.
void CheckPointSystem::ChoosePlaceBeforeFirstStand() {
    constexpr float begun = 20.0f;       // metres along the way
    constexpr float beforeStand = 40.0f; // a bus that has driven by can't turn round
    constexpr float step = 5.0f;
    const Vector3 bus = GetRide().bus->TruckTransform->GetPosition();
    const int stand = FindLane(GetRide().destination->DestinationPosition);
    const BusWay way = BusWay::FindAhead(_safePosition, _safeRotation * Vector3::Forward(), stand);
    float nearest = 0.0f;
    for (float along = begun; !way.places.empty() && along < way.length - beforeStand; along += step) {
        const bool isNearer = Flat(way.GetPlace(along) - bus).Length() < Flat(way.GetPlace(nearest) - bus).Length();
        nearest = isNearer ? along : nearest;
    }
    if (nearest > 0.0f) {
        const Vector3 place = way.GetPlace(nearest);
        const BusWay rest = BusWay::FindAhead(place, way.GetPlace(nearest + step) - place, stand);
        TryChoosePlace(rest, FindRunIn(rest, stand));
    }
}

// On the way to where the ride leads, and rather before the entry to a yard than behind it, from where the way leads
// round the block. Without such a place the bus stays where it last drove.
void CheckPointSystem::ChooseRespawnPose() {
    constexpr float gotAway = 60.0f; // metres
    constexpr float step = 25.0f;    // farther at each vain try
    constexpr float roundTheBlock = 150.0f;
    if (!_hasDriven && !GetRide().IsResumed()) {
        return ChoosePlaceBeforeFirstStand();
    }
    const bool isVain = _hasRespawned && HasHadTime() && Distance(_safePosition, _respawnPosition) < gotAway;
    const Vector3 place = GetRide().destination->DestinationPosition;
    const float away = Distance(_safePosition, place);
    const int destination = FindLane(place);
    const auto tryLanes = [&](float apart, float longest) {
        return std::ranges::any_of(ListLanesNearSafePose(destination, apart), [&](int lane) {
            const BusWay way = BusWay::Find(lane, destination);
            const float least = std::max(isVain ? step : 0.0f, FindRunIn(way, destination));
            return way.length <= longest && TryChoosePlace(way, least); // from where it was put last
        });
    };
    const float near = 2.0f * away + roundTheBlock;
    constexpr float few = 10.0f, many = 1.0f; // metres apart; a few may all be lanes that lead away from there
    tryLanes(few, near) || tryLanes(many, near) || tryLanes(few, infinity);
    _respawnPosition = _safePosition;
    _respawnTime = Time::GetNow();
    _hasRespawned = true;
}

Routine CheckPointSystem::Reposition() {
    const Ref<VehicleController> vehicle = GetRide().bus->GetVehicleController();
    const Ref<Body> body = vehicle ? vehicle->GetComponent<Body>() : Ref<Body>();
    if (!body || !_hasSafePose) {
        GetRide().Degrade("Tow service could not move the bus — no rigidbody on the player vehicle.");
        co_return;
    }
    body->SetKinematic(true);
    body->GetObject().SetPose(_safePosition + Vector3{0.0f, 0.6f, 0.0f}, _safeRotation);
    GetRide().traffic->DespawnTrafficAround(_safePosition);
    OnPlayerRepositioned.Raise();
    co_await Seconds(1);
    body->SetKinematic(false);
}

} // namespace gameflow
