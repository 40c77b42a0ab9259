/*
 * Sets up the spawn system that fills the roads around the player with driven vehicles, and ties
 * their number to his settings. Build runs when the template is made: it enters each kind of
 * vehicle with its prefab and weight, then sets the limits, distances and checks for spawning and
 * despawning. TrafficAmount sits on the same object and passes on a share between 0 and 1 whenever
 * the settings change.
 */
#include "game/ai_vehicles/control/VehicleSpawner.h"

#include "engine/assets/Resources.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/ai_vehicles/stops/InHouseBusBridgeBootstrap.h"
#include "game/foundation/Layers.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/traffic/TrafficReach.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/world/vehicles/RoadVehicles.h"
#include "game/world/vehicles/VehicleClasses.h"

namespace ai_vehicles {

using foundation::Layer;
using foundation::SettingsSaveData;
using traffic::SpawnRing;
using traffic::TrafficReach;

namespace {

// As many as the player wants to meet.
class TrafficAmount : public engine::Component {
    COMPONENT(TrafficAmount, Component)

private:
    void WhenEnabled() {
        // Applies the current settings by hand, since the event reports only later changes.
        HandleSettings(*SettingsSaveData::Instance());
        SettingsSaveData::OnChanged.Add(this, &TrafficAmount::HandleSettings);
    }
    void WhenDisabled() { SettingsSaveData::OnChanged.Remove(this, &TrafficAmount::HandleSettings); }

    void HandleSettings(const SettingsSaveData& settings) {
        // This many or more give the full share: an AICount of 15 gives 0.5, one of 45 is cut to
        // 1.
        constexpr float all = 30.0f;
        GetComponent<traffic::TrafficSpawnSystem>()->SetShare(
            engine::Clamp01(static_cast<float>(settings.graphicsSaveData.AICount) / all));
    }
};

COMPONENT_CODE(TrafficAmount)

constexpr float trailerAt = world::trailerHitch.z - world::truckHitch.z;

// Whole cells only; a started cell is dropped, so a radius may come out shorter than the metres
// asked for.
constexpr int ToCells(float metres) { return static_cast<int>(metres) / SpawnRing::cellSize; }

void Build(engine::SceneObject& root) {
    root.AddComponent<InHouseBusBridgeBootstrap>();
    auto& spawner = root.AddComponent<traffic::TrafficSpawnSystem>();
    spawner._spawnPointType = traffic::WaypointType::Vehicle;
    for (const world::VehicleKind kind : engine::EnumValues<world::VehicleKind>()) {
        // Only a truck tows something; its trailer's place follows from where both hitches sit, so
        // the two meet there.
        spawner._spawnEntries.push_back({.prefab = LoadTrafficTemplate(kind),
                                         .pedType = GetAgentMask(kind),
                                         .weight = world::VehicleClasses::Get(kind).share,
                                         .towedAt = kind == world::VehicleKind::Truck ? trailerAt : 0.0f});
    }
    spawner._maxAgents = 60;
    spawner._reservedAgentSlots = 2; // for buses that are sent to stands
    spawner._agentsPerSpawnPoint = 0.6f;
    spawner._mostStanding = 0.3f;
    spawner._mostOneWay = 0.5f;
    spawner._initialBunchCount = 60;
    spawner._innerGridRadius = ToCells(TrafficReach::aheadFrom);
    spawner._outerGridRadius = ToCells(TrafficReach::aheadTo);
    spawner._backInnerGridRadius = ToCells(TrafficReach::behindFrom);
    spawner._backGridRadius = ToCells(TrafficReach::behindTo);
    // Where nobody can overtake the slowest one leads all others, and whoever comes in slowly makes them brake.
    spawner._aheadMinSpeedKmh = 55.0f;
    spawner._aheadSpeedRatio = {0.8f, 0.95f};
    spawner._initialSpeedRangeKmh = {50.0f, 80.0f};
    spawner._spawnInterval = 0.25f;
    spawner._retryDelay = 0.5f;
    spawner._spawnViewDistanceRatio = TrafficReach::ToShareOfView(TrafficReach::seenWithin);
    // The same distance as in the line above, so that both rules agree on how far the player sees.
    spawner._despawnHiddenBeyond = TrafficReach::seenWithin;
    spawner._exitDespawnVisibleBeyond = TrafficReach::leavesBeyond;
    spawner._longestFarewell = 45.0f; // the player may be wedged in behind him
    spawner._visibilityBlockerMask = foundation::wallLayers | foundation::MaskOf({Layer::Terrain, Layer::Road});
    // Half sizes: the box that has to be free is 2.8 m wide, 2 m high and 13 m long.
    spawner._spawnCheckHalfExtents = {1.4f, 1.0f, 6.5f};
    spawner._spawnBlockerMask = foundation::MaskOf(
        {Layer::AIVehicle, Layer::Player, Layer::Pedestrian, Layer::Environment, Layer::Obstacle, Layer::Passenger});
    spawner._minAgentSpacing = 16.0f;
    // Comes after the spawn system, which it looks up on this object as soon as it is enabled.
    root.AddComponent<TrafficAmount>();
}

} // namespace

void RegisterVehicleSpawner() { engine::Resources::RegisterTemplate("Traffic/Vehicle Spawner", Build); }

} // namespace ai_vehicles
