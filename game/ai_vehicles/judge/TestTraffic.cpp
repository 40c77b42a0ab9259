/*
 * Keeps a fixed number of drivers on the roads of a scene for a test. At the start it collects the
 * waypoints at which a vehicle may begin, makes all vehicles and, if asked to, lines some up
 * behind the player's bus. From then on each frame takes drivers that are inactive, want to
 * despawn or near the end of the roads, and puts them at a random free entry. Vehicles are used
 * again rather than destroyed; an inactive one is simply waiting for a place.
 */
#include "game/ai_vehicles/judge/TestTraffic.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Random;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using traffic::RuntimeWaypoint;
using world::VehicleKind;

COMPONENT_CODE(TestTraffic)

namespace {

constexpr float entrySpeed = 8.0f; // m/s
constexpr float freeAhead = 25.0f; // metres around whoever begins
constexpr float freeBehind = 45.0f;
constexpr float roadReach = 2000.0f;
constexpr float queueGap = 3.0f;
constexpr float brakingForEnd = 90.0f;

// Needs a merge system in the scene; its path query is fetched at each call and not kept.
const traffic::IPathQueryService& GetRoads() { return *traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery(); }

int GetTag(const char* name) { return traffic::WaypointSystemRegistry::Get("Vehicle")->TagBit(name); }

} // namespace

void TestTraffic::WhenStarted() {
    _player = engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    VehicleLODSettings& lod = VehiclePhysicsManager::GetInstance()->lod;
    lod.cullDistance = engine::infinity;
    // A single band without end, together with the endless cull distance, treats vehicles far from
    // the player like those close to him.
    lod.bands = {{engine::infinity, 1, true}};
    const int closed = GetTag("ServiceLane") | GetTag("Narrow");
    std::vector<int> all;
    GetRoads().GetWaypointsInRadius({}, roadReach, all, {.typeMask = traffic::WaypointType::Vehicle});
    std::ranges::copy_if(all, std::back_inserter(_entries), [&](int id) {
        // A waypoint drops out if it has at least one of the closed tags.
        const RuntimeWaypoint& waypoint = *GetRoads().TryGetWaypoint(id);
        return waypoint.isSpawnPoint && (waypoint.tags & closed) == 0;
    });
    // Without entries TryPlace would have nothing to draw from.
    if (_entries.empty()) {
        throw std::logic_error("there is no road for the traffic");
    }
    for (int i = 0; i < vehicles; ++i) {
        AddVehicle();
    }
    // Comes last, since it takes its queue from the drivers just made.
    StandBehindBus();
}

void TestTraffic::AddVehicle() {
    const VehicleKind kind = world::VehicleClasses::Choose(kinds, Random::Shared().Value());
    SceneObject& object = engine::Instantiate(*LoadTrafficTemplate(kind), {}, {}, &GetObject());
    // Stays asleep if no entry is free now; EachFrame then tries again.
    object.SetActive(false);
    const Driver driver = object.GetComponent<BehaviourTreeVehicleBrain>();
    _drivers.push_back(driver);
    TryPlace(*driver);
}

void TestTraffic::StandBehindBus() {
    const Ref<SceneObject> bus = _player->GetPlayer();
    if (!bus || queue <= 0) {
        return;
    }
    const Vector3 back = bus->GetForward() * -1;
    const float length = world::GetVehicleBox(VehicleKind::Bus).size.z;
    // Everybody gets the room of a bus, whatever he drives. With a bus of 12 m, the first middle
    // lies 6 + 3 + 6 = 15 m behind the player's, the end moves to 21 m, and the second middle lies
    // at 30 m.
    float end = length / 2; // metres behind its middle
    for (int i = 0; i < std::min(queue, static_cast<int>(_drivers.size())); ++i) {
        BehaviourTreeVehicleBrain& driver = *_drivers[static_cast<std::size_t>(i)];
        const Vector3 place = bus->GetPosition() + back * (end + queueGap + length / 2);
        int waypoint;
        // Where no road is within 20 m the queue ends, even if more were asked for.
        if (!GetRoads().TryGetNearestWaypoint(place, 20, waypoint, traffic::WaypointType::Vehicle)) {
            break;
        }
        Place(driver, *GetRoads().TryGetWaypoint(waypoint), 0);
        // Place has put it on the waypoint, so the pose in the queue has to be set after that.
        driver.GetObject().SetPose(place, bus->GetRotation());
        end += queueGap + length;
    }
    // Whoever was there already begins somewhere else.
    for (std::size_t i = static_cast<std::size_t>(queue); i < _drivers.size(); ++i) {
        const Vector3 way = _drivers[i]->GetObject().GetPosition() - bus->GetPosition();
        // Clears the bus's own lane, 2 m to either side, from its middle to 25 m behind the queue.
        // Those put to sleep here get a new entry from EachFrame.
        if (std::abs(Dot(way, bus->GetRight())) < 2 && Dot(way, back) > 0 && Dot(way, back) < end + freeAhead) {
            _drivers[i]->GetObject().SetActive(false);
        }
    }
}

void TestTraffic::EachFrame() {
    for (const Driver& driver : _drivers) {
        if (!driver->GetObject().IsActive() || driver->WantsDespawn() || LeavesRoads(*driver)) {
            driver->OnDespawned();
            driver->GetObject().SetActive(false);
            TryPlace(*driver);
        }
    }
}

// Before it brakes for the end of the last tile, behind which others would wait.
bool TestTraffic::LeavesRoads(const BehaviourTreeVehicleBrain& driver) {
    const std::vector<int>& route = driver.GetContext()->route.GetWaypoints();
    Vector3 end;
    // True only if the route's last waypoint has no successor in its lane and is less than 90 m
    // away. A route that merely ends for now, with road behind it, doesn't count.
    return !route.empty() && GetRoads().TryGetWaypointPosition(route.back(), end) &&
           GetRoads().GetNextInLane(route.back()) == traffic::noWaypoint &&
           Distance(end, driver.GetObject().GetPosition()) < brakingForEnd;
}

bool TestTraffic::TryPlace(BehaviourTreeVehicleBrain& driver) {
    // Draws at random and may draw the same entry twice; the limit keeps a full road from holding
    // up the frame.
    for (int i = 0; i < 50; ++i) {
        const int entry = Random::Shared().Range(0, static_cast<int>(_entries.size()));
        const RuntimeWaypoint* waypoint = GetRoads().TryGetWaypoint(_entries[static_cast<std::size_t>(entry)]);
        if (waypoint && IsFree(*waypoint, driver)) { // its tile may have gone
            Place(driver, *waypoint, entrySpeed);
            return true;
        }
    }
    return false; // in the next frame, perhaps
}

void TestTraffic::Place(BehaviourTreeVehicleBrain& driver, const RuntimeWaypoint& waypoint, float speed) {
    SceneObject& object = driver.GetObject();
    // The pose comes before waking, so a sleeping vehicle doesn't appear at its old place first.
    object.SetPose(waypoint.worldPosition, waypoint.worldRotation);
    object.SetActive(true);
    driver.OnSpawned(waypoint, nullptr);
    driver.SetInitialSpeed(speed);
}

bool TestTraffic::IsFree(const RuntimeWaypoint& waypoint, const BehaviourTreeVehicleBrain& driver) const {
    const auto isNear = [&](const SceneObject& other) {
        const Vector3 way = Flat(other.GetPosition() - waypoint.worldPosition), forward = waypoint.GetForward();
        const float ahead = Dot(way, forward);
        // Needs more room behind than ahead, because a newcomer does just 8 m/s and others may
        // come up fast: somebody 30 m ahead doesn't matter, somebody 30 m behind does.
        return std::abs(Dot(way, RightOf(forward))) < 6 && ahead < freeAhead && ahead > -freeBehind;
    };
    const Ref<SceneObject> bus = _player->GetPlayer();
    return !(bus && isNear(*bus)) && std::ranges::none_of(_drivers, [&](const Driver& other) {
        // Leaves out the driver to be placed, whose old position says nothing, and those asleep.
        return other.Get() != &driver && other->GetObject().IsActive() && isNear(other->GetObject());
    });
}

} // namespace ai_vehicles
