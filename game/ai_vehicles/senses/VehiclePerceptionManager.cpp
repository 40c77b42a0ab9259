/*
 * Decides when each registered vehicle looks around, and stores what it found in its sensor.
 * EachFrame gathers time until a look is due, then handles the horn, sets each vehicle's stride by
 * its distance to the camera, runs a SenseTick for those whose turn it is and counts their
 * neighbours in one batch. The horn comes first because Sense copies its outcome into the
 * perceptions. Sensors lie in a dense list, with a map from id to index that Register and
 * Unregister keep in step.
 */
#include "game/ai_vehicles/senses/VehiclePerceptionManager.h"

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Profiler.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/ai_vehicles/senses/SenseTick.h"
#include "game/foundation/grid/GridData.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Ref;
using engine::SceneObject;
using engine::Time;
using engine::Vector3;
using foundation::GridData;
using foundation::GridEntityType;
using foundation::NearbyEntityHit;

COMPONENT_CODE(VehiclePerceptionManager)

namespace {

constexpr float NeighbourRange = 75.0f; // metres
constexpr int NeighbourCellRadius = 4;
constexpr int HoldTicks = 2;                 // looks for which something is remembered
constexpr double SideScanInterval = 0.25;    // seconds, of those who look less often
constexpr float CloseHazardDistance = 15.0f; // metres; a driver that close behind somebody looks more often

// Where the player's horn asks a vehicle to let him pass: metres ahead of the bus and beside its line.
constexpr float GiveWayMinAhead = 3.0f;
constexpr float GiveWayMaxAhead = 30.0f;
constexpr float GiveWayMaxLateral = 2.0f;
// About 35 degrees, so oncoming and crossing vehicles aren't asked.
constexpr float GiveWayMinHeading = 0.82f; // cosine between both directions
constexpr float GiveWayMinSpeed = 1.0f;    // m/s
constexpr double GiveWayHoldSeconds = 4.0;
// Counted from the same moment as the hold, so a vehicle that has given way for 4 seconds is left
// alone for 4 more.
constexpr double GiveWayVehicleCooldown = 8.0;

// Leaves height out, so a vehicle higher up on a slope is judged by its place on the map. Nothing
// is normalized: a direction that points uphill counts a little less.
float DotOnGround(Vector3 a, Vector3 b) { return a.x * b.x + a.z * b.z; }

} // namespace

// --- One for all vehicles ---

Ref<VehiclePerceptionManager> VehiclePerceptionManager::TryGetInstance() { return _instance; }

Ref<VehiclePerceptionManager> VehiclePerceptionManager::GetInstance() {
    if (!_instance && !engine::World::IsQuitting()) {
        SceneObject& object = SceneObject::Create("VehiclePerceptionManager");
        engine::Scenes::KeepAcrossLoads(object);
        // The new component enters itself as _instance in WhenCreated, which is why _instance is
        // returned below. While the world quits nothing is made, and the result may be null.
        object.AddComponent<VehiclePerceptionManager>();
    }
    return _instance;
}

void VehiclePerceptionManager::WhenCreated() {
    // A second manager removes itself before it subscribes to anything or registers a player.
    // WhenDestroyed compares with _instance, so its end leaves the first one in place.
    if (_instance) {
        Destroy();
        return;
    }
    _instance = this;
    _runtimePlayerData = engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    _runtimePlayerData->OnPlayerUpdated.Add(this, &VehiclePerceptionManager::FollowPlayer);
    // The event only tells of changes from now on, so a player who is already there is taken over
    // by hand.
    FollowPlayer(_runtimePlayerData->GetPlayer());
}

void VehiclePerceptionManager::WhenDestroyed() {
    if (_instance == this) {
        FollowPlayer(nullptr);
        _instance = nullptr;
    }
}

Ref<SceneObject> VehiclePerceptionManager::GetPlayerTransform() const { return _runtimePlayerData->GetPlayer(); }

void VehiclePerceptionManager::FollowPlayer(Ref<SceneObject> player) {
    // The grid was given a plain pointer, so the entity has to be taken out there before it is
    // freed.
    if (_playerGridEntity) {
        GridData::UnregisterEntity(_playerGridEntity.get());
        _playerGridEntity.reset();
    }
    if (player) {
        _playerGridEntity = std::make_unique<foundation::TransformGridEntity>(*player, GridEntityType::Player);
        GridData::RegisterEntity(_playerGridEntity.get());
    }
}

// --- Who takes part ---

void VehiclePerceptionManager::Register(VehicleSensor& sensor) {
    // The count before adding is the index that the new sensor will get. Registering the same id
    // again changes nothing.
    const auto [place, isNew] = _idToIndex.try_emplace(sensor.GetSensorId(), GetSensorCount());
    if (isNew) {
        // Phases run from 0 to 7, as 8 is the longest stride, so that vehicles with the same
        // stride don't all look at once.
        _sensors.push_back({.sensor = &sensor, .phase = GetSensorCount() % 8});
    }
}

void VehiclePerceptionManager::Unregister(SensorId id) {
    const auto place = _idToIndex.find(id);
    if (place == _idToIndex.end()) {
        return;
    }
    Sensor& gone = _sensors[static_cast<std::size_t>(place->second)];
    // Closes the gap without moving the rest: of five sensors, when index 1 goes, the one at 4
    // moves to 1 and its map entry is set to 1. The order of the list therefore changes.
    if (&gone != &_sensors.back()) { // the last one takes its place
        gone = _sensors.back();
        _idToIndex[gone.sensor->GetSensorId()] = place->second;
    }
    _sensors.pop_back();
    _idToIndex.erase(id);
}

// The pointer goes into the vector, so it must not be kept across Register or Unregister.
const VehiclePerceptionManager::Sensor* VehiclePerceptionManager::Find(SensorId id) const {
    const auto place = _idToIndex.find(id);
    return place == _idToIndex.end() ? nullptr : &_sensors[static_cast<std::size_t>(place->second)];
}

bool VehiclePerceptionManager::TryGetSenseStride(SensorId id, int& stride) const {
    const Sensor* sensor = Find(id);
    stride = sensor ? sensor->stride : 1;
    return sensor != nullptr;
}

int VehiclePerceptionManager::GetNeighbours(SensorId id, std::span<NearbyEntityHit> hits) const {
    const Sensor* sensor = Find(id);
    if (!sensor || sensor->neighbourTotal < 0) {
        return -1;
    }
    // The returned total can be larger than what is copied: with 12 neighbours and room for 4
    // hits, 4 are written and 12 is returned. Callers must not read `hits` up to the total.
    const auto count =
        std::min({static_cast<std::size_t>(sensor->neighbourTotal), sensor->neighbours.size(), hits.size()});
    std::copy_n(sensor->neighbours.begin(), count, hits.begin());
    return sensor->neighbourTotal;
}

// --- Looking ---

void VehiclePerceptionManager::EachFrame() {
    if (_sensors.empty()) {
        return;
    }
    const float period = senseHz > 0.01f ? 1 / senseHz : 0.0f;
    _senseTimer += Time::GetDelta();
    if (_senseTimer < period) {
        return;
    }
    // After a frame of 0.2 s at 15 Hz, 0.133 s would be left over; it is cut to 0.067 s, so the
    // next frame looks once more and the rest is dropped. This keeps slow frames from piling up
    // work.
    _senseTimer = std::min(_senseTimer - period, period); // at most one look is owed
    static engine::ProfilerMarker marker("VehiclePerception.Sense");
    const engine::ProfilerSample sample(marker);
    ++_frame;
    const double now = Time::GetNow();
    TickHorn(now);
    RefreshStrides();
    std::vector<int> active;
    for (int i = 0; i < GetSensorCount(); ++i) {
        // With stride 4 and phase 1 a vehicle looks at counts 3, 7, 11 and so on. Those that are
        // passed over keep their last perception and neighbours.
        Sensor& sensor = _sensors[static_cast<std::size_t>(i)];
        // Frozen vehicles far away see nothing: they cost no sweeps.
        if ((_frame + sensor.phase) % sensor.stride == 0 && !sensor.sensor->GetBody()->IsKinematic()) {
            Sense(sensor, now);
            active.push_back(i);
        }
    }
    CountNeighbours(active);
}

void VehiclePerceptionManager::RefreshStrides() {
    const Ref<engine::Camera> camera = engine::Camera::GetMain();
    for (Sensor& sensor : _sensors) {
        // Without a camera each vehicle counts as near and looks every time.
        const float distance =
            camera ? Distance(camera->GetObject().GetPosition(), sensor.sensor->GetObject().GetPosition()) : 0.0f;
        sensor.stride = distance <= nearDistance ? 1 : distance <= midDistance ? 2 : distance <= farDistance ? 4 : 8;
        const PerceptionHit& ahead = sensor.sensor->GetPerception().Forward;
        // This goes by the vehicle's last look, so somebody far away reaches the shorter stride
        // only after he has found the hazard.
        if (ahead.Has && ahead.Distance < CloseHazardDistance) {
            sensor.stride = std::min(sensor.stride, 2);
        }
    }
}

void VehiclePerceptionManager::Sense(Sensor& sensor, double now) {
    // Grows with the stride, so that memory spans two of the vehicle's own looks: at 15 Hz 0.13 s
    // with stride 1, and 0.53 s with stride 4.
    const double memory = sensor.stride * HoldTicks / std::max(static_cast<double>(senseHz), 0.01);
    // Each wish prolongs the rear scan, so it goes on for a moment after the driver has stopped
    // asking.
    if (sensor.sensor->_drive.RearScanWanted) {
        sensor.rearArmUntil = now + memory;
    }
    // At 15 Hz a vehicle with stride 2 looks every 0.13 s and so scans its sides each second time;
    // with stride 4 or 8 its looks are over 0.25 s apart and each one scans them.
    const bool scansSides = sensor.stride == 1 || now >= sensor.nextSideScan;
    if (scansSides) {
        sensor.nextSideScan = now + SideScanInterval;
    }
    VehiclePerception& perception = sensor.sensor->_perception;
    perception =
        SenseTick(*sensor.sensor,
                  {.now = now, .memory = memory, .scansSides = scansSides, .scansRear = now < sensor.rearArmUntil})
            .Run();
    // Has to follow the assignment above, which replaces the whole perception. A vehicle therefore
    // learns of the horn at its own next look.
    perception.NeedToGiveWayForPlayer = sensor.sensor == _nearestFrontVehicleOfPlayer;
}

void VehiclePerceptionManager::CountNeighbours(const std::vector<int>& active) {
    std::vector<foundation::NearbyEntitiesRequest> requests;
    for (const int index : active) {
        const SceneObject& object = _sensors[static_cast<std::size_t>(index)].sensor->GetObject();
        requests.push_back({.OriginWorldPosition = object.GetPosition(),
                            .OriginGridPosition = GridData::WorldToGridPosition(object.GetPosition()),
                            .RequiredTypeMask = GridEntityType::Player | GridEntityType::Vehicle,
                            .MaxRadius = NeighbourCellRadius,
                            .MaxDistance = NeighbourRange,
                            .IgnoreEntityId = object.GetInstanceId()});
    }
    // Request i owns the eight places from i * 8 on, so the third one has 16 to 23. Requests,
    // counts and `active` share the same order.
    std::vector<NearbyEntityHit> hits(requests.size() * NeighbourSlots);
    std::vector<int> counts(requests.size());
    GridData::ScheduleNearbyEntityQueries(requests, hits, counts, NeighbourSlots);
    // The results are read right here, so the queries must have finished when the call returns. A
    // count may exceed the eight stored hits.
    for (std::size_t i = 0; i < active.size(); ++i) {
        Sensor& sensor = _sensors[static_cast<std::size_t>(active[i])];
        sensor.neighbourTotal = counts[i];
        std::copy_n(hits.begin() + static_cast<std::ptrdiff_t>(i * NeighbourSlots), NeighbourSlots,
                    sensor.neighbours.begin());
    }
}

// --- The player's horn ---

// Each time it sounds anew it asks one vehicle.
void VehiclePerceptionManager::TickHorn(double now) {
    if (now >= _giveWayUntil) {
        _nearestFrontVehicleOfPlayer = nullptr;
    }
    const Ref<SceneObject> player = GetPlayerTransform();
    const auto bus = player ? player->GetComponent<engine::VehicleController>() : nullptr;
    const bool sounds = bus && bus->input.values.horn;
    // When the horn is silent, exchange isn't reached and _hornHeld becomes false. When it sounds,
    // exchange sets it to true and gives back the old value: true means it was held already and
    // ends here, false is a new press and goes on.
    if (!sounds || std::exchange(_hornHeld, true)) {
        _hornHeld = sounds;
        return;
    }
    // With the expired ones gone, the search only has to check whether an id is in the map.
    std::erase_if(_giveWayCooldown, [now](const auto& each) { return now >= each.second; });
    if (const Ref<VehicleSensor> asked = FindWhoHearsTheHorn()) {
        // A new press can move the request to another vehicle before the old one's time is up.
        _nearestFrontVehicleOfPlayer = asked;
        _giveWayUntil = now + GiveWayHoldSeconds;
        _giveWayCooldown[asked->GetSensorId()] = now + GiveWayVehicleCooldown;
    }
}

Ref<VehicleSensor> VehiclePerceptionManager::FindWhoHearsTheHorn() const {
    // Needs a player; TickHorn calls it only after finding his bus.
    const SceneObject& player = *GetPlayerTransform();
    Ref<VehicleSensor> nearest;
    float least = GiveWayMaxAhead;
    for (const Sensor& each : _sensors) {
        const SceneObject& object = each.sensor->GetObject();
        const Vector3 way = object.GetPosition() - player.GetPosition();
        const float ahead = DotOnGround(player.GetForward(), way);
        // `least` starts at 30 m and shrinks with each find: after one at 20 m, one at 12 m
        // replaces it and one at 15 m is then refused.
        const bool isOnItsWay = ahead >= GiveWayMinAhead && ahead <= least &&
                                std::fabs(DotOnGround(player.GetRight(), way)) <= GiveWayMaxLateral &&
                                DotOnGround(player.GetForward(), object.GetForward()) >= GiveWayMinHeading;
        if (isOnItsWay && each.sensor->GetBody()->GetVelocity().Length() >= GiveWayMinSpeed &&
            !_giveWayCooldown.contains(each.sensor->GetSensorId())) {
            nearest = each.sensor;
            least = ahead;
        }
    }
    return nearest;
}

} // namespace ai_vehicles
