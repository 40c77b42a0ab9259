#include "game/gameflow/ride/RoadEventManager.h"

#include "engine/assets/Resources.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/facilities/events/RoadEventScenes.h"
#include "game/facilities/events/RoadEventStuckDespawn.h"
#include "game/facilities/events/RoadEventWarning.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/world/roads/TerrainExitDirectionsMarker.h"

#include <algorithm>

using namespace engine;
using foundation::GameDebug;
using world::TerrainMergeDirection;

namespace gameflow {

COMPONENT_CODE(RoadEventManager)

template <class List>
static const auto& PickOne(const List& list) {
    return list[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(list.size())))];
}

RoadEventManager& RoadEventManager::Add(SceneObject& object) {
    auto& events = object.AddComponent<RoadEventManager>();
    for (const RoadEventType type : EnumValues<RoadEventType>()) {
        events._prefabs.push_back({.type = type, .prefabs = facilities::LoadRoadEvents(type)});
    }
    return events;
}

// --- Planning ---

void RoadEventManager::PlanRide(const std::vector<std::string>& tileIds, const std::vector<bool>& isCity,
                                jobs::DistanceType band) {
    _eligibleTiles.clear();
    _plannedTiles.clear();
    _cityTiles.clear();
    for (std::size_t i = 0; i < tileIds.size(); ++i) {
        if (!tileIds[i].empty() && isCity[i]) {
            _cityTiles.insert(tileIds[i]);
        }
    }
    _placements.clear();
    _routeIndex.clear();
    _eventAt.clear();
    _alwaysPicked.clear();
    _spawnedEvents.clear();
    _reachedEvents.clear();
    _delay = 0.0f;
    _carried = 0;
    bool isOn;
    _enabled = services::ABTestingManager::Instance().TryGetValue("zel_ff_road_events_enabled", isOn, false) && isOn;
    if (!_enabled) {
        GameDebug::Log("[RoadEvents] off by Remote Config.", this);
        return;
    }

    std::vector<std::string> candidates;
    for (std::size_t i = 1; i + 1 < tileIds.size(); ++i) { // no city where a ride begins or ends
        if (!tileIds[i].empty() && _eligibleTiles.insert(tileIds[i]).second) {
            candidates.push_back(tileIds[i]);
            _routeIndex[tileIds[i]] = static_cast<int>(i);
        }
    }
    std::array<int, 2> budget{};
    for (const BandBudget& each : _budgets) {
        budget = each.band == band ? each.eventCount : budget;
    }
    const int count = Random::Shared().Range(budget[0], budget[1] + 1);
    Random::Shared().Shuffle(candidates);
    for (std::size_t i = 0; i < candidates.size() && std::ssize(_plannedTiles) < count; ++i) {
        _plannedTiles.insert(candidates[i]);
    }
    GameDebug::Log(Format("[RoadEvents] {0}: {1} of {2} event(s) planned over {3} interior tile(s).", ToText(band),
                          _plannedTiles.size(), count, candidates.size()),
                   this);
}

void RoadEventManager::Resume(const RoadEventPlan& plan) {
    _plannedTiles = {plan.plannedTiles.begin(), plan.plannedTiles.end()};
    _carried = plan.carried;
    for (const PlacedRoadEvent& placed : plan.placed) {
        if (const Prefab prefab = Resources::LoadTemplate(placed.event)) {
            _placements[placed.tile] = {placed.point, prefab};
        }
    }
}

void RoadEventManager::LeaveOut(const std::string& tileId) {
    _eligibleTiles.erase(tileId);
    _carried += static_cast<int>(_plannedTiles.erase(tileId));
}

RoadEventPlan RoadEventManager::GetPlan() const {
    RoadEventPlan plan{{_plannedTiles.begin(), _plannedTiles.end()}, _carried, {}};
    for (const auto& [tile, placement] : _placements) {
        plan.placed.push_back({tile, placement.point, Resources::GetPathOf(placement.prefab.GetId())});
    }
    return plan;
}

// --- A tile has come ---

void RoadEventManager::OnTileReady(const std::string& tileId, Ref<SceneObject> tileRoot,
                                   Ref<traffic::TrafficSpawnSystem> traffic, bool isCity, TerrainMergeDirection entry,
                                   TerrainMergeDirection exit) {
    if (!_enabled || !tileRoot) {
        return;
    }
    _traffic = traffic;
    Points points = tileRoot->GetComponentsInChildren<RoadEventPoint>();
    if (_spawnAtEveryPoint) {
        for (const Ref<RoadEventPoint>& point : points) {
            if (const Prefab prefab = TryPickPrefab(*point)) {
                Spawn(*point, *prefab, tileId);
            }
        }
        return;
    }
    SpawnAlways(points, tileId);
    std::erase_if(points, [](const Ref<RoadEventPoint>& point) { return point->_alwaysSpawn; });

    if (const auto known = _placements.find(tileId); known != _placements.end()) {
        if (known->second.point < std::ssize(points)) {
            Spawn(*points[static_cast<std::size_t>(known->second.point)], *known->second.prefab, tileId);
        }
        return;
    }
    if (isCity && _eligibleTiles.contains(tileId)) {
        if (const auto police = TryPickPoliceOnPath(points, tileId, entry, exit)) {
            _plannedTiles.erase(tileId);
            Place(points, tileId, *police);
            return;
        }
    }
    SpawnPlanned(points, tileId);
}

void RoadEventManager::SpawnAlways(const Points& points, const std::string& tileId) {
    for (std::size_t i = 0; i < points.size(); ++i) {
        if (!points[i]->_alwaysSpawn) {
            continue;
        }
        Prefab& prefab = _alwaysPicked[Format("{0}#{1}", tileId, i)];
        prefab = prefab ? prefab : TryPickPrefab(*points[i]);
        if (prefab) {
            Spawn(*points[i], *prefab, tileId);
        }
    }
}

// A tile without room for its event leaves it to one that comes later.
void RoadEventManager::SpawnPlanned(const Points& points, const std::string& tileId) {
    const bool isPlanned = _plannedTiles.erase(tileId) > 0;
    if (!isPlanned && (_carried <= 0 || !_eligibleTiles.contains(tileId))) {
        return;
    }
    const Points clear = PointsClearOfEvents(points, tileId);
    std::optional<Placement> placement =
        TryPickPlacement(clear, _cityTiles.contains(tileId) ? Pick::NoPolice : Pick::Any);
    if (!placement) {
        _carried += isPlanned ? 1 : 0;
        return;
    }
    const auto chosen = std::ranges::find(points, clear[static_cast<std::size_t>(placement->point)]);
    placement->point = static_cast<int>(chosen - points.begin());
    _carried -= isPlanned ? 0 : 1;
    Place(points, tileId, *placement);
}

void RoadEventManager::Place(const Points& points, const std::string& tileId, const Placement& placement) {
    _placements[tileId] = placement;
    Spawn(*points[static_cast<std::size_t>(placement.point)], *placement.prefab, tileId);
}

void RoadEventManager::TrackPlayer(Vector3 busPosition, float busSpeed, float deltaTime) {
    constexpr float reach = 60.0f;       // metres
    constexpr float stoppedSpeed = 1.0f; // m/s
    const auto near = std::ranges::find_if(_spawnedEvents, [busPosition](const auto& event) {
        return event.second && Distance(event.second->GetPosition(), busPosition) <= reach;
    });
    if (near != _spawnedEvents.end()) {
        if (_reachedEvents.insert(near->first).second) {
            analytics::RideBreadcrumbs::Push("road_event");
        }
        _delay += busSpeed < stoppedSpeed ? deltaTime : 0.0f;
    }
}

// --- Choosing ---

bool RoadEventManager::IsPolice(RoadEventType type) {
    return type == RoadEventType::PoliceCheck || type == RoadEventType::PoliceCheckPost;
}

RoadEventType RoadEventManager::GetType(const SceneObject& prefab) const {
    const auto entry = std::ranges::find_if(_prefabs, [&](const EventPrefabs& each) {
        return std::ranges::any_of(each.prefabs, [&](const Prefab& one) { return one.Get() == &prefab; });
    });
    return entry != _prefabs.end() ? entry->type : RoadEventType::Barricade;
}

RoadEventManager::Prefab RoadEventManager::TryPickPrefab(const RoadEventPoint& point, bool isPoliceOnly) const {
    std::vector<Prefab> fitting;
    for (const RoadEventType type : point._allowedEvents) {
        for (const EventPrefabs& entry : _prefabs) {
            if (entry.type == type && (!isPoliceOnly || IsPolice(type))) {
                std::ranges::copy_if(entry.prefabs, std::back_inserter(fitting),
                                     [](const Prefab& prefab) { return bool(prefab); });
            }
        }
    }
    return fitting.empty() ? Prefab() : PickOne(fitting);
}

std::optional<RoadEventManager::Placement> RoadEventManager::TryPickPoliceOnPath(const Points& points,
                                                                                 const std::string& tileId,
                                                                                 TerrainMergeDirection entry,
                                                                                 TerrainMergeDirection exit) const {
    bool hasMarked = false;
    std::vector<int> fitting;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const auto marker = points[i]->GetComponent<world::TerrainExitDirectionsMarker>();
        hasMarked |= bool(marker);
        if (marker && marker->HasExitDirection(exit, entry) && TryPickPrefab(*points[i], true)) {
            fitting.push_back(static_cast<int>(i));
        }
    }
    if (!fitting.empty()) {
        const int point = PickOne(fitting);
        return Placement{point, TryPickPrefab(*points[static_cast<std::size_t>(point)], true)};
    }
    if (hasMarked) {
        GameDebug::Log(Format("[RoadEvents] city tile {0}: no police point marked for entry {1} / exit {2}.", tileId,
                              ToText(entry), ToText(exit)),
                       this);
    }
    return {};
}

float RoadEventManager::Weight(const EventPrefabs& entry, const Points& points, Pick pick, bool anyWeight) const {
    const bool isUsable =
        (pick != Pick::NoPolice || !IsPolice(entry.type)) &&
        std::ranges::any_of(entry.prefabs, [](const Prefab& prefab) { return bool(prefab); }) &&
        std::ranges::any_of(points, [&](const Ref<RoadEventPoint>& point) { return point->Allows(entry.type); });
    return !isUsable ? 0.0f : anyWeight ? entry.weight : 1.0f;
}

std::optional<RoadEventManager::Placement> RoadEventManager::TryPickPlacement(const Points& points, Pick pick) const {
    const bool anyWeight = std::ranges::any_of(_prefabs, [](const EventPrefabs& entry) { return entry.weight > 0.0f; });
    float sum = 0.0f;
    for (const EventPrefabs& entry : _prefabs) {
        sum += Weight(entry, points, pick, anyWeight);
    }
    if (sum <= 0.0f) {
        return {};
    }
    float left = Random::Shared().Value() * sum;
    const EventPrefabs* chosen = nullptr;
    for (const EventPrefabs& entry : _prefabs) {
        const float weight = Weight(entry, points, pick, anyWeight);
        if (weight > 0.0f) {
            chosen = &entry;
            left -= weight;
            if (left <= 0.0f) {
                break;
            }
        }
    }
    std::vector<int> places;
    for (std::size_t i = 0; i < points.size(); ++i) {
        if (points[i]->Allows(chosen->type)) {
            places.push_back(static_cast<int>(i));
        }
    }
    std::vector<Prefab> prefabs = chosen->prefabs;
    std::erase_if(prefabs, [](const Prefab& prefab) { return !prefab; });
    const int point = PickOne(places);
    return Placement{point, PickOne(prefabs)};
}

RoadEventManager::Points RoadEventManager::PointsClearOfEvents(const Points& points, const std::string& tileId) const {
    const auto index = _routeIndex.find(tileId);
    if (index == _routeIndex.end()) {
        return points;
    }
    Points clear = points;
    for (const int neighbour : {index->second - 1, index->second + 1}) {
        if (const auto event = _eventAt.find(neighbour); event != _eventAt.end()) {
            std::erase_if(clear, [&](const Ref<RoadEventPoint>& point) {
                return Distance(point->GetObject().GetPosition(), event->second) < MinEventSpacing;
            });
        }
    }
    return clear;
}

// --- Setting up ---

// What is below it doesn't live until it stands where it belongs.
SceneObject& RoadEventManager::Staging() {
    if (!_staging) {
        _staging = &GetObject().AddChild("RoadEvent Staging");
        _staging->SetActive(false);
    }
    return *_staging;
}

SceneObject& RoadEventManager::Spawn(RoadEventPoint& point, const SceneObject& prefab, const std::string& tileId) {
    SceneObject& place = point.GetObject();
    if (const auto index = _routeIndex.find(tileId); index != _routeIndex.end()) {
        _eventAt[index->second] = place.GetPosition();
    }
    SceneObject& event = Instantiate(prefab, &Staging());
    event.SetLocalPose({}, Quaternion::Identity());
    if (const auto layout = event.GetComponent<facilities::RoadEventLayout>()) {
        layout->Apply(point);
    }
    event.SetParent(&place, false);
    SnapToGround(event);
    ClearTraffic(event);
    for (const Ref<AudioSource>& sound : event.GetComponentsInChildren<AudioSource>()) {
        if (sound->loops && sound->clip) { // several events don't sound in step
            sound->SetTime(Random::Shared().Value() * sound->clip->GetLength());
        }
    }
    event.AddComponent<facilities::RoadEventStuckDespawn>();
    facilities::RoadEventWarning::Attach(event, GetType(prefab));
    _spawnedEvents[Format("{0}#{1}#{2}", tileId, place.GetSiblingIndex(), place.GetName())] = &place;
    GameDebug::Log(Format("[RoadEvents] '{0}' at '{1}' on tile {2}.", prefab.GetName(), place.GetName(), tileId),
                   &point);
    return event;
}

} // namespace gameflow
