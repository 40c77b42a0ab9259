/*
 * Keeps the roads around the player filled with agents taken from one pool for each spawn entry.
 * Spawn points are sorted into cells when the road graph changes; EachFrame then sweeps out those
 * who may leave, measures how many the surroundings can hold, and adds at most one at a time while
 * the budget allows. The choice of a place relies on counts by cell and heading that CountAgents
 * takes just before. Agents come through SpawnAt and go through DespawnAt, which keep the active
 * list, the pools and the events in step; the tests for room, speed and sight are shared by the
 * different ways to spawn.
 */
#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/physics/Body.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>

namespace traffic {

using engine::Log;
using engine::Random;
using engine::Ref;
using engine::SceneObject;
using engine::Time;
using engine::Vector3;
using foundation::GridCell;

COMPONENT_CODE(TrafficSpawnSystem)

// --- Its life ---

void TrafficSpawnSystem::WhenCreated() {
    _roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    // Closures and new paths change which places may be used, so the points are read again after
    // each refresh. WhenDestroyed takes the handler off again.
    _roads->RuntimePathRefreshCompleted().Add(this, &TrafficSpawnSystem::RefreshSpawnPoints);
    _parking = &GetObject().AddChild("Free");
    // Whatever is parked here sleeps because its parent is inactive; SpawnAt wakes it by giving it
    // another parent.
    _parking->SetActive(false);
    _pools.resize(_spawnEntries.size());
    for (std::size_t i = 0; i < _spawnEntries.size(); ++i) {
        if (!_spawnEntries[i].prefab) {
            Log::Error(engine::Format("[TrafficSpawnSystem] Spawn entry {0} has no prefab.", i));
            // Without a prefab the pool can't be filled, so the component switches itself off
            // before it reads any spawn points.
            SetEnabled(false);
            return;
        }
        std::vector<Ref<SceneObject>> copies;
        for (int copy = 0; copy < _spawnEntries[i].preWarm; ++copy) {
            copies.emplace_back(&_pools[i].Take(*_spawnEntries[i].prefab, _parking.Get()));
        }
        // Given back only after the last has been taken: returned one by one, the same copy could
        // be handed out again and the pool would stay at one.
        std::ranges::for_each(copies, [&](const auto& copy) { _pools[i].GiveBack(*copy); });
    }
    RefreshSpawnPoints();
}

void TrafficSpawnSystem::WhenDestroyed() {
    if (_roads) {
        _roads->RuntimePathRefreshCompleted().Remove(this, &TrafficSpawnSystem::RefreshSpawnPoints);
    }
    // The agents are told that they go, and listeners get their events, even when the whole system
    // ends.
    DespawnAll();
}

void TrafficSpawnSystem::EachFrame() {
    _despawnTimer -= Time::GetDelta();
    // The sweep comes before the budget test, as a full road must still lose those who may leave.
    // MeasureRoom follows it so that it counts those who remain.
    if (_despawnTimer <= 0) {
        _despawnTimer = _despawnCheckInterval;
        SweepAgents();
        MeasureRoom();
    }
    // While the road is full the spawn timer stands still, and what was left of it runs on once
    // there is room.
    if (_spawnPoints.empty() || GetActiveAgentCount() >= GetAmbientBudget()) {
        return;
    }
    _spawnTimer -= Time::GetDelta();
    if (_spawnTimer <= 0) {
        // A failed search is repeated after its own delay, as the player may have moved on or
        // looked away by then.
        _spawnTimer = TrySpawnInNearbyGrids() ? _spawnInterval : _retryDelay;
    }
}

int TrafficSpawnSystem::GetAmbientBudget() const {
    const int most = std::max(_maxAgents - _reservedAgentSlots, 0);
    const auto wanted = _share * static_cast<float>(std::min(most, _roomAround));
    // With 40 agents at most and 10 slots reserved, 30 remain. Room for 20 at a share of 0.5 gives
    // 10; 3 who wait before barriers raise that to 13, but never above the 30.
    return std::min(most, engine::RoundToInt(wanted) + _waiting);
}

// More of those who go the same way would only make the queue longer in which the player waits, too; and they stay with
// him for so long that soon nobody would come towards him.
bool TrafficSpawnSystem::IsWayFull(const RuntimeWaypoint& waypoint) const {
    constexpr float sameWay = 0.7f; // cosine
    const Vector3 way = waypoint.GetForward();
    int vehicles = 0, waiting = 0;
    // _headings is as old as the last CountAgents, and holds only agents that have a body.
    for (const auto& [forward, stands] : _headings) {
        // 0.7 is about 45 degrees to either side, so oncoming and crossing traffic isn't counted.
        if (Dot(forward, way) > sameWay) {
            ++vehicles;
            waiting += stands;
        }
    }
    // With _mostStanding at 0.5, 3 of 4 who stand close this way, as 3 > 2. With _mostOneWay at
    // 0.6 and a budget of 20, the twelfth vehicle that goes this way closes it, even if nobody
    // stands.
    return static_cast<float>(waiting) > _mostStanding * static_cast<float>(vehicles) ||
           static_cast<float>(vehicles) >= _mostOneWay * static_cast<float>(GetAmbientBudget());
}

void TrafficSpawnSystem::SetPlayer(Ref<SceneObject> player) {
    if (!player) {
        Log::Warning("[TrafficSpawnSystem] SetPlayer(null): spawning falls back to world origin.");
    }
    _player = player;
}

// --- Where ---

void TrafficSpawnSystem::RefreshSpawnPoints() {
    // The cells hold indices into _spawnPoints, so these must be emptied together; old indices
    // would point at other places. If there is no graph, the lists stay empty and EachFrame adds
    // nobody.
    _spawnPoints.clear();
    _spawnPointsByGrid.clear();
    _cellPathCaps.clear();
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::TryGetInstance();
    if (!graph) {
        return;
    }
    for (const auto& [pathId, chunk] : graph->GetChunksByPathId()) {
        for (const int id : chunk.Waypoints) {
            const RuntimeWaypoint& waypoint = *graph->TryGetWaypoint(id);
            if (waypoint.isSpawnPoint && Matches(_spawnPointType, waypoint.waypointType)) {
                const GridCell cell = SpawnRing::FindCell(waypoint.worldPosition);
                // The index is the size before the point is added, so this line has to come first.
                _spawnPointsByGrid[cell].push_back(static_cast<int>(_spawnPoints.size()));
                // The barrier is looked up once for each refresh, not again whenever a place is
                // considered.
                _spawnPoints.push_back({waypoint, FindBarrier(id)});
                const auto [cap, isNew] = _cellPathCaps.try_emplace(cell, chunk.MaxAgentsPerCell);
                // Where several paths share a cell the strictest holds: caps of 4 and 2 leave 2.
                cap->second = std::min(cap->second, chunk.MaxAgentsPerCell);
            }
        }
    }
}

std::vector<const RuntimeWaypoint*> TrafficSpawnSystem::FindPlacesAround() const {
    const SpawnRing ring = GetRing();
    std::vector<const RuntimeWaypoint*> places;
    for (const SpawnPoint& point : _spawnPoints) {
        // Contains and not MaySpawnIn: the innermost cells count too, both for the room there is
        // and for the first bunch.
        if (ring.Contains(SpawnRing::FindCell(point.waypoint.worldPosition)) && !point.EndsWithin(ring)) {
            places.push_back(&point.waypoint);
        }
    }
    return places;
}

void TrafficSpawnSystem::MeasureRoom() {
    _roomAround = _maxAgents;
    _waiting = 0;
    // Without a number for each point the room is only bounded by _maxAgents. With 0.25 and 60
    // places it is 15.
    if (_agentsPerSpawnPoint > 0) {
        _roomAround = engine::RoundToInt(_agentsPerSpawnPoint * static_cast<float>(FindPlacesAround().size()));
        _waiting = CountAgentsBeforeBarriers();
    }
}

// On roads that have no places any more: those who wait there leave room for others elsewhere.
int TrafficSpawnSystem::CountAgentsBeforeBarriers() const {
    constexpr float laneReach = 10.0f; // metres
    const SpawnRing ring = GetRing();
    return static_cast<int>(std::ranges::count_if(_active, [&](const ActiveAgent& agent) {
        int waypoint = noWaypoint;
        if (!agent.obj ||
            !_roads->TryGetNearestWaypoint(agent.obj->GetPosition(), laneReach, waypoint, _spawnPointType)) {
            return false;
        }
        const std::optional<GridCell> barrier = FindBarrier(waypoint);
        return barrier && ring.Contains(*barrier);
    }));
}

std::optional<GridCell> TrafficSpawnSystem::FindBarrier(int waypoint) const {
    if (!_roads->IsDeadEnd(waypoint)) {
        return {};
    }
    const int closure = _roads->FindClosureAhead(waypoint);
    // A dead end without a closure simply stops, so the waypoint's own cell stands for the
    // barrier.
    const RuntimeWaypoint* barrier = _roads->TryGetWaypoint(closure != noWaypoint ? closure : waypoint);
    return SpawnRing::FindCell(barrier->worldPosition);
}

SpawnRing TrafficSpawnSystem::GetRing() const {
    SpawnRing ring;
    ring.inner = _innerGridRadius;
    ring.outer = std::max(_outerGridRadius, 1);
    // A negative radius means the same as ahead, so that 0 can still be chosen.
    ring.innerBehind = _backInnerGridRadius >= 0 ? _backInnerGridRadius : _innerGridRadius;
    // Never farther behind than ahead. Zero or less takes half of the outer radius: 5 gives 2, and
    // 1 still gives 1.
    ring.outerBehind = _backGridRadius > 0 ? std::min(_backGridRadius, ring.outer) : std::max(ring.outer / 2, 1);
    ring.onRoad = _roadGridRadius;
    ring.center = SpawnRing::FindCell(GetOrigin());
    if (_player) {
        // Without a player the heading stays zero; then no cell is behind or on the road ahead,
        // and the ring reaches equally far on each side.
        ring.heading = FromAbove(_player->GetForward()).Normalized();
    }
    return ring;
}

TrafficSpawnSystem::Density TrafficSpawnSystem::GetDensity(GridCell cell) const {
    const auto cap = _cellPathCaps.find(cell);
    const int most = cap != _cellPathCaps.end() ? std::min(cap->second, _maxAgentsPerGrid) : _maxAgentsPerGrid;
    // The lower bound is held to the upper one, or a cell with a small cap would count as too
    // empty when it is already full.
    return {std::min(_minAgentsPerGrid, most), most};
}

void TrafficSpawnSystem::CountAgents() {
    constexpr float standing = 1.0f; // m/s
    _cellAgentCounts.clear();
    _headings.clear();
    for (const ActiveAgent& agent : _active) {
        // Objects may have been destroyed since the last sweep, so each entry is tested here.
        if (agent.obj) {
            ++_cellAgentCounts[SpawnRing::FindCell(agent.obj->GetPosition())];
        }
        if (const Ref<engine::Body> body = agent.obj ? agent.obj->GetComponent<engine::Body>() : nullptr) {
            _headings.emplace_back(agent.obj->GetForward(), body->GetVelocity().Length() < standing);
        }
    }
}

int TrafficSpawnSystem::CountAgentsIn(GridCell cell) const {
    const auto count = _cellAgentCounts.find(cell);
    return count != _cellAgentCounts.end() ? count->second : 0;
}

// --- Who ---

int TrafficSpawnSystem::PickNextKind(int allowedMask) const {
    // A mask of 0 allows every kind, so it can't simply be combined with the kinds asked for: the
    // result would be 0 and lose the wish.
    const int both = allowedMask == 0 ? _askedFor : allowedMask & _askedFor;
    const int kind = both != 0 ? PickPoolIndex(both) : -1;
    // If nobody asked for fits here, the place goes to any kind that it allows.
    return kind >= 0 ? kind : PickPoolIndex(allowedMask);
}

int TrafficSpawnSystem::PickPoolIndex(int allowedMask) const {
    const auto mayCome = [allowedMask](const SpawnEntry& entry) {
        return !entry.scriptedOnly && (allowedMask == 0 || (allowedMask & entry.pedType) != 0);
    };
    float total = 0.0f;
    for (const SpawnEntry& entry : _spawnEntries) {
        total += mayCome(entry) ? entry.weight : 0.0f;
    }
    // Weights of 1 and 3 give a roll from 0 to 4. A roll of 2.5 leaves 1.5 after the first entry
    // and -1.5 after the second, which is chosen.
    float chance = total > 0 ? Random::Shared().Range(0.0f, total) : 0.0f;
    int last = -1;
    for (std::size_t i = 0; i < _spawnEntries.size(); ++i) {
        const SpawnEntry& entry = _spawnEntries[i];
        if (mayCome(entry) && entry.weight > 0) {
            // Remembered before the test, so that a remainder left by rounding still yields the
            // last fitting entry. It stays -1 if nobody may come.
            last = static_cast<int>(i);
            chance -= entry.weight;
            if (chance <= 0) {
                break;
            }
        }
    }
    return last;
}

// --- One at a time ---

// Those in cells that are too empty, or else all that have room for more.
std::vector<const RuntimeWaypoint*> TrafficSpawnSystem::FindCandidates() const {
    const SpawnRing ring = GetRing();
    std::vector<const RuntimeWaypoint*> empty, others;
    // The loop covers a square; MaySpawnIn cuts it to the ring.
    const int reach = std::max(ring.outer, ring.onRoad);
    for (int x = -reach; x <= reach; ++x) {
        for (int z = -reach; z <= reach; ++z) {
            const GridCell cell{ring.center.x + x, ring.center.y + z};
            const auto points = _spawnPointsByGrid.find(cell);
            if (points == _spawnPointsByGrid.end() || !ring.MaySpawnIn(cell)) {
                continue;
            }
            const Density density = GetDensity(cell);
            const int count = CountAgentsIn(cell);
            // The count comes from CountAgents, which has to run before this method.
            if (count >= density.most) {
                continue;
            }
            for (const int i : points->second) {
                const SpawnPoint& point = _spawnPoints[static_cast<std::size_t>(i)];
                if (!point.EndsWithin(ring)) {
                    (count < density.least ? empty : others).push_back(&point.waypoint);
                }
            }
        }
    }
    return empty.empty() ? others : empty;
}

bool TrafficSpawnSystem::TrySpawnInNearbyGrids() {
    // FindCandidates and IsWayFull both read these counts, so they are taken anew for each
    // attempt.
    CountAgents();
    std::vector<const RuntimeWaypoint*> candidates = FindCandidates();
    Random::Shared().Shuffle(candidates);
    const SpawnZone zone = RollZone();
    // Places in the rolled zone come first, each group still in its shuffled order. The rest stay
    // behind them, so a zone without a free place doesn't stop the spawning.
    std::ranges::stable_partition(candidates, [&](const RuntimeWaypoint* waypoint) {
        return zone == SpawnZone::Any || GetZone(waypoint->worldPosition, waypoint->GetForward()) == zone;
    });
    for (const RuntimeWaypoint* waypoint : candidates) {
        const int kind = PickNextKind(waypoint->allowedPedTypes);
        // The kind is tested first because HasRoom looks up its entry by that index.
        if (kind < 0 || IsSpawnPointVisible(waypoint->worldPosition) || IsWayFull(*waypoint) ||
            !HasRoom(*waypoint, kind) || IsClosureAhead(*waypoint)) {
            continue;
        }
        const SpawnPlan plan = PlanSpeed(*waypoint);
        // CapSpeed has seen to those ahead; this looks at those behind, who must be able to brake
        // for the planned speed.
        if (CanFollowersStop(*waypoint, kind, plan.speed)) {
            // The wish counts as met, and the next pick goes by weight again.
            _askedFor &= ~GetEntry(kind).pedType;
            return static_cast<bool>(SpawnAt(*waypoint, kind, plan));
        }
    }
    return false;
}

// --- Many at once ---

int TrafficSpawnSystem::SpawnInitialBunch(bool viewHidden) {
    const int before = GetActiveAgentCount();
    _viewHidden = viewHidden;
    engine::Guarded("the first traffic", [this] {
        SpawnBunch();
        OnInitialBunch.Raise();
    });
    // Reset after the bunch and its event, so that later spawns heed the camera again.
    _viewHidden = false;
    return GetActiveAgentCount() - before;
}

// Each cell gets one before any gets a second, so that the road is as busy far away as it is near.
void TrafficSpawnSystem::SpawnBunch() {
    // The pools get their size in WhenCreated, so before that there is nothing to take from.
    if (_pools.empty()) {
        return;
    }
    CountAgents();
    // GetAmbientBudget reads what this measures, so it must come before `wanted`.
    MeasureRoom();
    std::vector<const RuntimeWaypoint*> places = FindPlacesAround();
    Random::Shared().Shuffle(places);
    const int wanted = std::min(GetActiveAgentCount() + _initialBunchCount, GetAmbientBudget());
    for (int round = 1; round <= _maxAgentsPerGrid; ++round) {
        for (const RuntimeWaypoint* waypoint : places) {
            if (GetActiveAgentCount() >= wanted) {
                return;
            }
            const GridCell cell = SpawnRing::FindCell(waypoint->worldPosition);
            const int kind = PickPoolIndex(waypoint->allowedPedTypes);
            // In round 2 a cell that already holds two is passed over, even if its cap is 4. Other
            // than in TrySpawnInNearbyGrids, neither the zone nor a full way matters here.
            if (kind >= 0 && CountAgentsIn(cell) < std::min(round, GetDensity(cell).most) && HasRoom(*waypoint, kind) &&
                !IsClosureAhead(*waypoint) && !IsSpawnPointVisible(waypoint->worldPosition) &&
                SpawnAt(*waypoint, kind, PlanSpeed(*waypoint))) {
                // CountAgents ran once before the rounds, so each newcomer is added by hand;
                // without this the rounds wouldn't limit a cell.
                ++_cellAgentCounts[cell];
            }
        }
    }
}

// --- Somebody in particular ---

Ref<SceneObject> TrafficSpawnSystem::TrySpawnAt(const Ref<SceneObject>& prefab, int globalWaypointId,
                                                bool rejectVisible, bool comesWithSomebody) {
    const auto entry = std::ranges::find(_spawnEntries, prefab, &SpawnEntry::prefab);
    const RuntimeWaypoint* waypoint = _roads->TryGetWaypoint(globalWaypointId);
    const int kind = static_cast<int>(entry - _spawnEntries.begin());
    // The limit is _maxAgents and not the ambient budget: this is where the reserved slots can be
    // used. An unknown prefab makes `kind` one past the end, and is turned away here before
    // HasRoom uses it.
    if (!prefab || entry == _spawnEntries.end() || _pools.empty() || !waypoint || GetActiveAgentCount() >= _maxAgents ||
        (!comesWithSomebody && !HasRoom(*waypoint, kind)) ||
        (rejectVisible && IsSpawnPointVisible(waypoint->worldPosition))) {
        return {};
    }
    return SpawnAt(*waypoint, kind, {});
}

Ref<SceneObject> TrafficSpawnSystem::TrySpawnAt(int agentTypeMask, int globalWaypointId, bool rejectVisible) {
    // Entries marked as scriptedOnly are never picked by mask; they come only by their prefab.
    const int kind = PickPoolIndex(agentTypeMask);
    return kind >= 0 ? TrySpawnAt(GetEntry(kind).prefab, globalWaypointId, rejectVisible) : Ref<SceneObject>();
}

// --- Coming and going ---

Ref<SceneObject> TrafficSpawnSystem::SpawnAt(const RuntimeWaypoint& waypoint, int poolIndex, const SpawnPlan& plan) {
    const auto kind = static_cast<std::size_t>(poolIndex);
    SceneObject& object = _pools[kind].Take(*GetEntry(poolIndex).prefab, _parking.Get());
    // Placed while it still sleeps, so that it doesn't wake at the spot where it was last used.
    object.SetPose(waypoint.worldPosition, IsForVehicles() ? waypoint.worldRotation : engine::Quaternion::Identity());
    object.SetParent(&GetObject()); // wakes it
    const ActiveAgent agent{&object, object.GetComponent<IAgent>(), poolIndex, Time::GetNow(), Time::GetNow()};
    if (!agent.iface) {
        Log::Error("[TrafficSpawnSystem] " + object.GetName() + " has no agent - it spawns inert.");
    } else {
        agent.iface->OnSpawned(waypoint, _player);
    }
    if (const auto mover = object.GetComponent<IInitialSpeed>()) {
        mover->SetInitialSpeed(plan.speed);
        // Zero stands for no cap, as in plans for places that aren't ahead of the player.
        if (plan.cruiseCap > 0) {
            mover->SetCruiseCap(plan.cruiseCap);
        }
    }
    // Listed before the event, so listeners already find it among the active ones.
    _active.push_back(agent);
    TraffciSpawnEvent::OnSpawned.Raise(agent);
    return &object;
}

void TrafficSpawnSystem::DespawnAt(std::size_t index) {
    // A copy, as the entry is erased before the agent and the listeners are told. If one of them
    // calls Despawn for it again, it is no longer found.
    const ActiveAgent agent = _active[index];
    _active.erase(_active.begin() + static_cast<std::ptrdiff_t>(index));
    if (!agent.obj) {
        return; // destroyed by somebody else
    }
    if (agent.iface) {
        agent.iface->OnDespawned();
    }
    TraffciSpawnEvent::OnDeSpawned.Raise(agent);
    // When the parking object is going down with the scene, nothing is hung beneath it or given
    // back any more.
    if (_parking && !_parking->IsBeingDestroyed()) {
        agent.obj->SetParent(_parking.Get());
        _pools[static_cast<std::size_t>(agent.poolIndex)].GiveBack(*agent.obj);
    }
}

bool TrafficSpawnSystem::Despawn(const Ref<SceneObject>& agent) {
    const auto found = std::ranges::find(_active, agent, &ActiveAgent::obj);
    // A null reference could match an entry whose object is gone, so it is refused.
    if (!agent || found == _active.end()) {
        return false;
    }
    DespawnAt(static_cast<std::size_t>(found - _active.begin()));
    return true;
}

void TrafficSpawnSystem::DespawnAll() {
    // The size is read anew each time, as a listener may itself remove agents meanwhile.
    while (!_active.empty()) {
        DespawnAt(_active.size() - 1);
    }
}

void TrafficSpawnSystem::MakeRoomForPlayer(Vector3 place) {
    constexpr float room = 25.0f; // metres
    // Backwards, because DespawnAt erases entry i and moves up only those already seen.
    for (std::size_t i = _active.size(); i-- > 0;) {
        const Ref<SceneObject> agent = _active[i].obj;
        if (!agent || Distance(agent->GetPosition(), place) < room || !CanStopBehindPlayer(*agent, place)) {
            DespawnAt(i);
        }
    }
}

bool TrafficSpawnSystem::IsLeftBehind(const ActiveAgent& agent, const SpawnRing& ring) const {
    const auto exempt = agent.obj->GetComponent<IDistanceCullExempt>();
    // The lifetime keeps somebody who has just come from being culled at once when the ring turns
    // with the player.
    return Time::GetNow() - agent.spawnTime >= _minAgentLifetime && !(exempt && exempt->ExemptFromDistanceCull()) &&
           !ring.Contains(SpawnRing::FindCell(agent.obj->GetPosition()));
}

void TrafficSpawnSystem::SweepAgents() {
    // Must come first: StandsFreely and the loop below use each object without a test.
    std::erase_if(_active, [](const ActiveAgent& agent) { return !agent.obj; });
    // Keeps the first moment at which he stood freely: infinity becomes 100, and at 105 the
    // smaller 100 stays. Any movement sets it back to infinity.
    _parkedSince = !StandsFreely() ? engine::infinity : std::min(_parkedSince, Time::GetNow());
    const SpawnRing ring = GetRing();
    const float lowest = GetOrigin().y - _fellThroughDrop;
    int budget = _maxDespawnsPerFrame;
    for (std::size_t i = _active.size(); i-- > 0;) {
        ActiveAgent& agent = _active[i];
        const auto stuck = agent.obj->GetComponent<IStuckDespawn>();
        const bool hasFallen = agent.obj->GetPosition().y < lowest;
        const bool asksToGo = stuck && stuck->WantsDespawn();
        const bool isMissed = HasPlayerParked() || !asksToGo || !stuck->MayGoBeforeAllEyes();
        // The time runs on only while he asks to go, may go in plain sight and the player hasn't
        // parked; otherwise it starts again from now.
        agent.contentAt = isMissed ? Time::GetNow() : agent.contentAt;
        // Falling through the ground or too long a farewell overrides sight. A limit of 0 switches
        // the farewell off.
        const bool mustGo =
            hasFallen || (_longestFarewell > 0.0f && Time::GetNow() - agent.contentAt > _longestFarewell);
        const float hiddenBeyond = asksToGo ? _exitDespawnVisibleBeyond : _despawnHiddenBeyond;
        const bool mayGo = asksToGo || IsLeftBehind(agent, ring);
        if (!mustGo && (!mayGo || IsAgentVisible(agent, hiddenBeyond))) {
            continue;
        }
        // With a budget of 3 three go, and the fourth who should go ends this sweep.
        if (budget-- == 0) {
            _despawnTimer = 0.0f; // goes on in the next frame
            return;
        }
        DespawnAt(i);
    }
}

} // namespace traffic
