#pragma once
// TrafficSpawnSystem: keeps road users living around the player. They appear where he can't see them, one at a time,
// and are taken away and used again once he has left them behind. One system puts vehicles on the road, another one
// people on the footpaths.
//
//   spawner->SetPlayer(bus);
//   spawner->SpawnInitialBunch(true);              // behind the loading screen
//   spawner->TrySpawnAt(busTemplate, waypoint);    // somebody in particular; none when there is no room
//
// How many there are follows from the tiles: each path says how many a cell of 20 m holds.

#include "engine/physics/Layers.h"
#include "engine/render/Camera.h"
#include "game/foundation/structures/CopyPool.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/spawning/ActiveAgent.h"
#include "game/traffic/spawning/SpawnRing.h"

#include <map>
#include <optional>
#include <utility>
#include <vector>

namespace traffic {

// One kind of road user.
struct SpawnEntry {
    engine::Ref<engine::SceneObject> prefab;
    int pedType = 1;           // its kind of agent: spawn points are open to some of them
    float weight = 1.0f;       // how common it is, beside the others
    int preWarm = 0;           // copies made at the start
    bool scriptedOnly = false; // comes only when somebody asks for it
    float towedAt = 0.0f;      // metres from its middle back to that of what it may tow; 0 when it tows nothing
    RECORD(SpawnEntry, prefab, pedType, weight, preWarm, scriptedOnly, towedAt)
};

// Seen from the player, on his own road.
GAME_ENUM(SpawnZone, int, Any, Behind, Ahead)

class TrafficSpawnSystem : public engine::Component {
    COMPONENT(TrafficSpawnSystem, Component)

public:
    std::vector<SpawnEntry> _spawnEntries;
    WaypointType _spawnPointType = WaypointType::Pedestrian;

    // How many.
    int _maxAgents = 20;
    int _reservedAgentSlots = 0;       // of them, kept free for those who are asked for
    float _agentsPerSpawnPoint = 0.0f; // fewer where there are few roads; 0 doesn't look
    float _mostStanding = 1.0f;        // share of the vehicles that go one way; while more stand, none joins them
    float _mostOneWay = 1.0f;          // share of all that there may be, of those who go the same way
    int _minAgentsPerGrid = 1;         // cells below it come first
    int _maxAgentsPerGrid = 3;
    int _initialBunchCount = 10;

    // Where, in cells of 20 m.
    int _innerGridRadius = 1;
    int _outerGridRadius = 4;
    int _backInnerGridRadius = -1; // -1 is as ahead
    int _backGridRadius = 0;       // 0 is half of that ahead
    int _roadGridRadius = 0;       // on the player's own road, ahead, if that is farther

    // Seconds.
    float _spawnInterval = 0.5f;
    float _retryDelay = 1.0f; // after finding no place
    float _despawnCheckInterval = 0.5f;
    float _minAgentLifetime = 8.0f;
    // Seconds until one that asks to go may vanish in sight, as the player may be wedged in behind it; 0 is never.
    float _longestFarewell = 0.0f;
    int _maxDespawnsPerFrame = 2;

    // Room, in metres.
    engine::Vector3 _spawnCheckHalfExtents = engine::Vector3::One(); // must be free of what blocks
    engine::LayerMask _spawnBlockerMask = 0;
    float _minAgentSpacing = 8.0f;
    float _fellThroughDrop = 50.0f; // below the player

    // Sight. Vehicles appear beside the picture or far away, people also behind walls. Nobody goes while he is seen.
    float _spawnViewDistanceRatio = 1.0f;    // of the camera's far plane; 0 lets vehicles appear anywhere
    float _noSpawnInViewDistance = 60.0f;    // metres, for people
    float _despawnHiddenBeyond = 150.0f;     // metres; 0 never takes away whoever is in the picture
    float _exitDespawnVisibleBeyond = 60.0f; // the same for those who ask to go, as they block the others
    engine::LayerMask _visibilityBlockerMask = ~engine::LayerMask(0);

    // Speed of new vehicles.
    float _behindSpawnShare = 0.35f; // of them, that come from behind
    float _aheadSpawnShare = 0.25f;
    float _chaseSpeedBonusKmh = 10.0f;             // that they are faster than the player
    engine::Vector2 _aheadSpeedRatio{0.6f, 0.85f}; // of the player's speed, for those ahead of him
    float _aheadMinSpeedKmh = 45.0f;
    float _playerRoadHalfWidth = 12.0f; // metres
    engine::Vector2 _initialSpeedRangeKmh{20.0f, 50.0f};

    FIELDS(_spawnEntries, _spawnPointType, _maxAgents, _reservedAgentSlots, _agentsPerSpawnPoint, _mostStanding,
           _mostOneWay, _minAgentsPerGrid, _maxAgentsPerGrid, _initialBunchCount, _innerGridRadius, _outerGridRadius,
           _backInnerGridRadius, _backGridRadius, _roadGridRadius, _spawnInterval, _retryDelay, _despawnCheckInterval,
           _minAgentLifetime, _longestFarewell, _maxDespawnsPerFrame, _spawnCheckHalfExtents, _spawnBlockerMask,
           _minAgentSpacing, _fellThroughDrop, _spawnViewDistanceRatio, _noSpawnInViewDistance, _despawnHiddenBeyond,
           _exitDespawnVisibleBeyond, _visibilityBlockerMask, _behindSpawnShare, _aheadSpawnShare, _chaseSpeedBonusKmh,
           _aheadSpeedRatio, _aheadMinSpeedKmh, _playerRoadHalfWidth, _initialSpeedRangeKmh)

    // None centres all on the world's origin, which is logged.
    void SetPlayer(engine::Ref<engine::SceneObject> player);
    engine::Ref<engine::SceneObject> GetPlayer() const { return _player; }
    // Whose picture counts; else the main camera's.
    void SetSpawnCamera(engine::Ref<engine::Camera> camera) { _spawnCamera = camera; }

    void SetMaxAgents(int count) { _maxAgents = std::max(count, 0); }
    // Of all who would come by themselves only this share does, 0..1. Those who are asked for still come.
    void SetShare(float share) { _share = share; }
    int GetActiveAgentCount() const { return static_cast<int>(_active.size()); }
    const std::vector<ActiveAgent>& GetActiveAgents() const { return _active; }

    // Fills the surroundings at once and returns with how many. With `viewHidden` also what the camera sees.
    int SpawnInitialBunch(bool viewHidden = false);
    // Once they are there, and before anybody looks: TrySpawnAt may add somebody before the camera.
    engine::Event<> OnInitialBunch;

    // Somebody in particular, at any waypoint, from rest. None when there is no room, or the player would see it. A
    // companion needs no room of his own.
    engine::Ref<engine::SceneObject> TrySpawnAt(const engine::Ref<engine::SceneObject>& prefab, int globalWaypointId,
                                                bool rejectVisible = false, bool comesWithSomebody = false);
    engine::Ref<engine::SceneObject> TrySpawnAt(int agentTypeMask, int globalWaypointId, bool rejectVisible = false);

    // The next one who comes by himself is of such a kind, where it may drive.
    void AskFor(int agentTypeMask) { _askedFor = agentTypeMask; }

    bool Despawn(const engine::Ref<engine::SceneObject>& agent); // false when it isn't one of these
    void DespawnAll();
    // Where he was put: whoever stands there goes, and whoever comes from behind and couldn't stop.
    void MakeRoomForPlayer(engine::Vector3 place);

private:
    struct Density {
        int least = 0;
        int most = 0;
    };

    struct SpawnPoint {
        RuntimeWaypoint waypoint;
        std::optional<foundation::GridCell> barrier; // where the road ends, when it only leads there

        // Else whoever comes is out of sight before he gets to the barrier.
        bool EndsWithin(const SpawnRing& ring) const { return barrier && ring.Contains(*barrier); }
    };

    struct SpawnPlan {
        float speed = 0.0f;      // m/s, at the beginning
        float cruiseCap = -1.0f; // m/s; below 0 is none
    };

    void WhenCreated();
    void WhenDestroyed();
    void EachFrame();

    bool IsForVehicles() const { return Matches(_spawnPointType, WaypointType::Vehicle); }
    bool IsWayFull(const RuntimeWaypoint& waypoint) const;
    int GetAmbientBudget() const;

    // --- Where and who ---

    void RefreshSpawnPoints();
    std::vector<const RuntimeWaypoint*> FindPlacesAround() const;
    void MeasureRoom();
    int CountAgentsBeforeBarriers() const;
    std::optional<foundation::GridCell> FindBarrier(int waypoint) const;
    SpawnRing GetRing() const;
    Density GetDensity(foundation::GridCell cell) const;
    void CountAgents();
    int CountAgentsIn(foundation::GridCell cell) const;
    const SpawnEntry& GetEntry(int poolIndex) const { return _spawnEntries[static_cast<std::size_t>(poolIndex)]; }
    int PickPoolIndex(int allowedMask) const; // -1 when none may
    int PickNextKind(int allowedMask) const;  // one that was asked for comes first
    std::vector<const RuntimeWaypoint*> FindCandidates() const;
    bool TrySpawnInNearbyGrids();
    void SpawnBunch();

    // --- Placing: TrafficSpawnPlacement.cpp ---

    engine::Vector3 GetOrigin() const;
    float GetPlayerSpeed() const;
    bool StandsFreely() const;    // the player's bus, with nobody before it
    bool HasPlayerParked() const; // for others to get past him: he isn't held up himself
    SpawnZone RollZone() const;
    SpawnZone GetZone(engine::Vector3 place, engine::Vector3 forward) const;
    SpawnPlan PlanSpeed(const RuntimeWaypoint& waypoint) const;
    float CapSpeed(const RuntimeWaypoint& waypoint, float speed) const;
    engine::Vector3 FindRear(const ActiveAgent& agent) const; // the middle of what it tows, or else its own
    bool CanStopBehindPlayer(const engine::SceneObject& agent, engine::Vector3 place) const;
    bool CanFollowersStop(const RuntimeWaypoint& waypoint, int poolIndex, float speed) const;
    bool HasRoom(const RuntimeWaypoint& waypoint, int poolIndex) const;
    bool IsFree(engine::Vector3 place, engine::Quaternion rotation) const;
    bool IsClosureAhead(const RuntimeWaypoint& waypoint) const;
    engine::Ref<engine::Camera> FindCamera() const;
    bool IsInPicture(engine::Vector3 place, float within) const;
    bool IsBehindWall(engine::Vector3 place) const; // as somebody on his feet
    bool IsSpawnPointVisible(engine::Vector3 place) const;
    bool IsAgentVisible(const ActiveAgent& agent, float hiddenBeyond) const;

    // --- Coming and going ---

    engine::Ref<engine::SceneObject> SpawnAt(const RuntimeWaypoint& waypoint, int poolIndex, const SpawnPlan& plan);
    void SweepAgents(); // takes away whoever isn't needed any more
    bool IsLeftBehind(const ActiveAgent& agent, const SpawnRing& ring) const;
    void DespawnAt(std::size_t index);

    engine::Ref<engine::SceneObject> _player;
    engine::Ref<engine::Camera> _spawnCamera;
    engine::Ref<IPathQueryService> _roads;
    engine::Ref<engine::SceneObject> _parking; // of those who are free; inactive

    std::vector<foundation::CopyPool<engine::SceneObject>> _pools; // by entry
    std::vector<ActiveAgent> _active;                              // in the order in which they came
    std::vector<SpawnPoint> _spawnPoints;
    std::map<foundation::GridCell, std::vector<int>> _spawnPointsByGrid; // places in _spawnPoints
    std::map<foundation::GridCell, int> _cellPathCaps;
    std::map<foundation::GridCell, int> _cellAgentCounts;    // at the last count
    std::vector<std::pair<engine::Vector3, bool>> _headings; // where each looked then, and whether it stood

    int _askedFor = 0;   // a mask
    int _roomAround = 0; // for so many, besides
    int _waiting = 0;    // those before barriers
    float _share = 1.0f;
    double _parkedSince = engine::infinity; // the player's bus; game time
    float _spawnTimer = 0.0f;               // seconds
    float _despawnTimer = 0.0f;
    bool _viewHidden = false; // behind a loading screen
};

} // namespace traffic
