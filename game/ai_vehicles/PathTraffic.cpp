#include "game/ai_vehicles/PathTraffic.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Random.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/ai_vehicles/AIVehicleBuilder.h"
#include "game/ai_vehicles/modules/VehicleLampModule.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/traffic/TrafficReach.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/world/vehicles/VehicleClasses.h"

#include <algorithm>

namespace ai_vehicles {

using namespace engine;
using traffic::TrafficReach;

COMPONENT_CODE(PathTraffic)

namespace {

// The player's bus, or where one looks from when there is none.
Vector3 FindPlayer() {
    const auto player = Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    if (player && player->HasPlayer()) {
        return player->GetPlayer()->GetPosition();
    }
    const Ref<Camera> camera = Camera::GetMain();
    return camera ? camera->GetObject().GetPosition() : Vector3::Zero();
}

} // namespace

void PathTraffic::EachFrame() {
    KeepDistances();
    _untilNext -= Time::GetDelta();
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    if (_untilNext > 0 || !graph) {
        return;
    }
    _untilNext = 0.5f;
    RemoveFarOnes();
    AddVehicles(*graph->GetPathQuery());
}

void PathTraffic::KeepDistances() const {
    const Ref<VehiclePhysicsManager> physics = VehiclePhysicsManager::TryGetInstance();
    for (const Ref<PathFollowingDriver>& driver : _drivers) {
        if (!driver) {
            continue;
        }
        const PhysicsVehicleController& vehicle = *driver->GetComponent<PhysicsVehicleController>();
        VehicleSensor& sensor = *driver->GetComponent<VehicleSensor>();
        const float speed = vehicle.GetCurrentSpeed(), braking = 0.6f * vehicle.GetBrakeDecelMS2();
        sensor.SetDriveState(vehicle.GetCurrentTurnAngle(), vehicle.GetCurrentGear(),
                             speed * speed / (2 * braking) + speed, vehicle.GetCurrentTurnAngle(), false, {}, false);
        const PerceptionHit& ahead = sensor.GetPerception().NearestAhead();
        const float nose = Distance(sensor.GetFrontOrigin(), vehicle.GetObject().GetPosition());
        physics->SetSafetyEnvelope(vehicle.GetVehicleId(), {.HazardPoint = ahead.Point,
                                                            .HasHazard = ahead.Has,
                                                            .Gap = nose + 3,
                                                            .BrakeDecel = braking,
                                                            .EmergencyTTC = 1,
                                                            .EmergencyDistance = nose + 1,
                                                            .StationarySpeed = 0.3f,
                                                            .HazardBody = ahead.Body,
                                                            .HazardLocalPoint = ahead.LocalPoint});
    }
}

void PathTraffic::RemoveFarOnes() {
    std::erase_if(_drivers, [](const Ref<PathFollowingDriver>& driver) {
        const bool isFar = driver && driver->GetComponent<PhysicsVehicleController>()->IsFrozen();
        if (isFar) {
            driver->GetObject().Destroy();
        }
        return isFar || !driver;
    });
}

bool PathTraffic::IsFree(Vector3 place) const {
    constexpr float between = 14.0f; // metres
    return std::ranges::none_of(_drivers, [&](const Ref<PathFollowingDriver>& driver) {
        return Distance(driver->GetObject().GetPosition(), place) < between;
    });
}

void PathTraffic::AddVehicles(const traffic::IPathQueryService& roads) {
    const Vector3 player = FindPlayer();
    std::vector<int> near;
    roads.GetWaypointsInRadius(player, TrafficReach::aheadTo, near, {.typeMask = traffic::WaypointType::Vehicle});
    Random::Shared().Shuffle(near);
    const float nearest = _isFull ? TrafficReach::seenWithin : 14.0f;
    for (const int id : near) {
        const traffic::RuntimeWaypoint place = *roads.TryGetWaypoint(id);
        _isFull |= static_cast<int>(_drivers.size()) >= wantedCount;
        if (static_cast<int>(_drivers.size()) >= wantedCount) {
            return;
        }
        if (place.isSpawnPoint && Distance(place.worldPosition, player) > nearest && IsFree(place.worldPosition)) {
            const auto kind = world::VehicleClasses::Choose(EnumValues<world::VehicleKind>(), Random::Shared().Value());
            SceneObject& vehicle = Instantiate(*LoadVehicleTemplate(kind), place.worldPosition, place.worldRotation);
            vehicle.GetComponent<VehicleLampModule>()->autoSignalFromSteer = true;
            _drivers.push_back(&vehicle.AddComponent<PathFollowingDriver>());
        }
    }
}

void AddPathTrafficCommand() {
    Console::Add("traffic.drive", "N: this many vehicles follow the lanes around the bus",
                 [](const std::vector<std::string>& words) {
                     Ref<PathTraffic> traffic = Scenes::FindFirst<PathTraffic>();
                     if (!traffic) {
                         SceneObject& object = SceneObject::Create("Path Traffic");
                         Scenes::KeepAcrossLoads(object);
                         traffic = &object.AddComponent<PathTraffic>();
                     }
                     traffic->wantedCount = engine::ReadNumber<int>(words, 0, 20);
                     return std::string();
                 });
}

} // namespace ai_vehicles
