#pragma once
// RuntimePathMergeSystem: the road graph of a ride. Tiles bring their paths as they are laid, and take them away again;
// here they are joined into one graph. Code that only asks for ways and waypoints uses IPathQueryService.
//
//   const engine::Ref<IPathQueryService> roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
//
// Two paths are joined where a connector of the one lies near a connector of the other, whichever came first.

#include "engine/scene/SceneObject.h"
#include "game/traffic/graph/LocalPathAsset.h"
#include "game/traffic/graph/WaypointGrid.h"

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <unordered_map>

namespace traffic {

class IPathQueryService;
class PathSystemService;

// What is known of a registered path.
struct RuntimePathChunk {
    int PathId = 0;
    WaypointType waypointType = WaypointType::Vehicle;
    int MaxAgentsPerCell = 0;    // of those who spawn on it
    std::vector<int> Waypoints;  // global ids
    std::vector<int> Connectors; // global ids
};

class RuntimePathMergeSystem : public engine::Component {
    COMPONENT(RuntimePathMergeSystem, Component)

public:
    float connectorBucketSize = 10.0f; // metres
    float waypointBucketSize = 10.0f;
    float mergedEdgeCostMultiplier = 1.0f; // of what joins two paths
    bool enableDirectionalMergeCheck = true;
    bool logRegistration = false;
    FIELDS(connectorBucketSize, waypointBucketSize, mergedEdgeCostMultiplier, enableDirectionalMergeCheck,
           logRegistration)

    // The one of the scene; made when there is none. None while the game ends.
    static engine::Ref<RuntimePathMergeSystem> GetInstance();
    static engine::Ref<RuntimePathMergeSystem> TryGetInstance(); // never makes one

    // Whether it became part of the graph: an id that is taken and a path with two waypoints of one id are refused.
    bool RegisterPath(engine::Ref<LocalPathAsset> asset, engine::Ref<engine::SceneObject> root, int pathId);
    void UnregisterPath(int pathId);
    // Joins a path to roads or footpaths that know nothing of it: each of its connectors to the nearest waypoint of
    // another path, or to the middle of a long way between two. Returns how many found one.
    int StitchConnectorsToForeignWaypoints(int pathId);
    // Nothing happens when the waypoint isn't there any more.
    void SetTag(int globalId, int tag, bool isSet);
    // Waypoints were closed or opened, or have other tags: from the next frame on all look for their ways anew.
    void NotifyWaypointAttributesChanged() { _haveAttributesChanged = true; }

    // Null when there is none. Good until paths come or go.
    const RuntimeWaypoint* TryGetWaypoint(int globalId) const;
    const std::vector<RuntimeWaypointEdge>* TryGetEdges(int globalId) const;
    const std::vector<RuntimeLaneLink>* TryGetLaneLinks(int globalId) const;
    const RuntimeWorldConnector* TryGetConnector(int globalId) const;
    const RuntimePathChunk* TryGetChunk(int pathId) const;
    const std::map<int, RuntimePathChunk>& GetChunksByPathId() const { return _chunksByPathId; }

    const WaypointGrid& GetWaypointGrid() const { return *_waypointBuckets; }
    int GetWaypointCount() const { return static_cast<int>(_globalWaypoints.size()); }
    int GetGraphVersion() const { return _graphVersion; } // another one after each change, and for each graph

    // All interfaces of the graph.
    engine::Ref<PathSystemService> GetService();
    engine::Ref<IPathQueryService> GetPathQuery();

    engine::Event<> RuntimePathRefreshCompleted; // after each change
    engine::Event<int, engine::SceneObject&> PathRegistered;
    engine::Event<int> PathUnregistered; // while it is still there

private:
    struct Node {
        RuntimeWaypoint waypoint;
        std::vector<RuntimeWaypointEdge> edges;
        std::vector<RuntimeLaneLink> laneLinks;
    };

    void WhenCreated();
    void EachFrame();
    void WhenDestroyed();
    void WhenQuitting();

    const Node* FindNode(int globalId) const;
    void AddEdge(const RuntimeWaypointEdge& edge);
    void AddLaneLink(const RuntimeLaneLink& link);
    void RemoveEdgesInto(int pathId);
    void MarkChanged();

    // Joins a new path to those that are there: RuntimePathMergeConnectors.cpp.
    void MergeNewChunkConnectors(const RuntimePathChunk& chunk);
    bool CanMerge(const RuntimeWorldConnector& a, const RuntimeWorldConnector& b) const;
    void MergeConnectorPair(const RuntimeWorldConnector& a, const RuntimeWorldConnector& b);
    bool AreMerged(int a, int b) const;

    // RuntimePathMergeStitching.cpp
    struct ForeignEdge {
        int from = noWaypoint, to = noWaypoint;
        engine::Vector3 place; // on it, nearest to whoever asks
        float distance = 0.0f;
    };
    int ResolveConnectorAttachPoint(const RuntimeWorldConnector& connector);
    bool TryFindNearestForeignEdge(const RuntimeWorldConnector& connector, ForeignEdge& found) const;
    int SplitEdgeAt(const ForeignEdge& edge, int pathId);
    void JoinBothWays(int a, int b, bool isOwnWayBack);

    std::map<int, RuntimePathChunk> _chunksByPathId;
    std::unordered_map<int, Node> _globalWaypoints;
    std::unordered_map<int, RuntimeWorldConnector> _connectorsByGlobalId;
    std::unique_ptr<WaypointGrid> _waypointBuckets;
    std::unique_ptr<WaypointGrid> _connectorBuckets;
    std::unique_ptr<PathSystemService> _service;
    int _graphVersion = 0;
    int _syntheticCounter = 0; // of waypoints that were set into the middle of a way
    bool _haveAttributesChanged = false;
};

} // namespace traffic
