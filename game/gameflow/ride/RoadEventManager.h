#pragma once
// RoadEventManager: what happens beside the road of a ride: police checks, barricades, broken-down vehicles. It decides
// once how many there are and on which tiles, and sets them up as the tiles come. A tile that comes again shows the
// same event at the same place.

#include "game/facilities/events/RoadEventPoint.h"
#include "game/gameflow/ride/RoadEventPlan.h"
#include "game/jobs/JobTypes.h"
#include "game/world/tiles/TerrainTypes.h"

#include <map>
#include <optional>
#include <set>

namespace traffic {
class TrafficSpawnSystem;
}

namespace gameflow {

using facilities::RoadEventPoint;
using facilities::RoadEventType;

struct EventPrefabs {
    RoadEventType type = RoadEventType::PoliceCheck;
    float weight = 1.0f; // how common it is, beside the others
    std::vector<engine::Ref<engine::SceneObject>> prefabs;
    RECORD(EventPrefabs, type, weight, prefabs)
};

struct BandBudget {
    jobs::DistanceType band = jobs::DistanceType::Short;
    std::array<int, 2> eventCount{}; // fewest and most, both included
    RECORD(BandBudget, band, eventCount)
};

class RoadEventManager : public engine::Component {
    COMPONENT(RoadEventManager, Component)

public:
    static constexpr float MinEventSpacing = 500.0f; // metres from those of the neighbouring tiles

    std::vector<EventPrefabs> _prefabs;
    // Each closes a lane, and everybody has to queue. Police checks in the cities on the way come on top, or in
    // place of what was planned there.
    std::vector<BandBudget> _budgets{{jobs::DistanceType::Short, {0, 1}},
                                     {jobs::DistanceType::Medium, {1, 1}},
                                     {jobs::DistanceType::Long, {1, 2}},
                                     {jobs::DistanceType::VeryLong, {2, 4}}};
    bool _spawnAtEveryPoint = false; // to look at them
    FIELDS(_prefabs, _budgets, _spawnAtEveryPoint)

    // With all events that there are.
    static RoadEventManager& Add(engine::SceneObject& object);

    // The tiles in the order of the route. Forgets the last ride.
    void PlanRide(const std::vector<std::string>& tileIds, const std::vector<bool>& isCity, jobs::DistanceType band);
    // Goes on with what was planned and placed before the ride was left.
    void Resume(const RoadEventPlan& plan);
    RoadEventPlan GetPlan() const;
    // Nothing new is set up where the bus begins: it may stand just there.
    void LeaveOut(const std::string& tileId);

    // Each time that a tile has come. The sides by which the route enters and leaves it are those of the tile as it was
    // designed.
    void OnTileReady(const std::string& tileId, engine::Ref<engine::SceneObject> tileRoot,
                     engine::Ref<traffic::TrafficSpawnSystem> traffic, bool isCity, world::TerrainMergeDirection entry,
                     world::TerrainMergeDirection exit);

    // Each frame on the road: where the bus is, its speed in m/s, and the seconds since then.
    void TrackPlayer(engine::Vector3 busPosition, float busSpeed, float deltaTime);
    int GetReachedCount() const { return static_cast<int>(_reachedEvents.size()); }
    float GetDelay() const { return _delay; } // seconds that the bus has stood at events

    // Sets an event up, in the place of the tile's planned one or beside it.
    engine::SceneObject& Spawn(RoadEventPoint& point, const engine::SceneObject& prefab, const std::string& tileId);

    // Puts all parts of an event onto the road or the ground below them, each by itself.
    static void SnapToGround(engine::SceneObject& root);

private:
    using Points = std::vector<engine::Ref<RoadEventPoint>>;
    using Prefab = engine::Ref<engine::SceneObject>;

    enum class Pick {
        Any,
        NoPolice
    };
    struct Placement {
        int point = 0; // among those that don't always have an event
        Prefab prefab;
    };

    static bool IsPolice(RoadEventType type);
    RoadEventType GetType(const engine::SceneObject& prefab) const;
    void SpawnAlways(const Points& points, const std::string& tileId);
    void SpawnPlanned(const Points& points, const std::string& tileId);
    void Place(const Points& points, const std::string& tileId, const Placement& placement);

    Prefab TryPickPrefab(const RoadEventPoint& point, bool isPoliceOnly = false) const;
    std::optional<Placement> TryPickPoliceOnPath(const Points& points, const std::string& tileId,
                                                 world::TerrainMergeDirection entry,
                                                 world::TerrainMergeDirection exit) const;
    std::optional<Placement> TryPickPlacement(const Points& points, Pick pick) const;
    float Weight(const EventPrefabs& entry, const Points& points, Pick pick, bool anyWeight) const;
    Points PointsClearOfEvents(const Points& points, const std::string& tileId) const;

    void ClearTraffic(const engine::SceneObject& root) const;
    engine::SceneObject& Staging();

    bool _enabled = false;
    std::set<std::string> _eligibleTiles;
    std::set<std::string> _plannedTiles;
    std::set<std::string> _cityTiles;
    std::map<std::string, int> _routeIndex;
    std::map<int, engine::Vector3> _eventAt; // by place in the route
    std::map<std::string, Placement> _placements;
    std::map<std::string, Prefab> _alwaysPicked; // by tile and point
    int _carried = 0;
    std::map<std::string, engine::Ref<engine::SceneObject>> _spawnedEvents; // their places, by tile and point
    std::set<std::string> _reachedEvents;
    float _delay = 0.0f;
    engine::Ref<traffic::TrafficSpawnSystem> _traffic;
    engine::Ref<engine::SceneObject> _staging; // inactive: what is below it doesn't live yet
};

} // namespace gameflow
