/*
 * Keeps the one graph that all registered paths share: waypoints with their edges and lane links,
 * connectors, and a chunk per path that lists what belongs to it. Registering builds a path apart
 * from the graph, adds its waypoints before whatever refers to them, and then joins its connectors
 * to others. Unregistering follows the chunk's lists to take all this out again, along with the
 * edges of other paths that led there. Two grids find waypoints and connectors by place and have
 * to be kept in step with the maps. Changes to the paths give the graph a new version and tell the
 * listeners.
 */
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathBuilder.h"

#include <algorithm>
#include <exception>
#include <optional>

namespace traffic {

using engine::Log;
using engine::Ref;
using engine::SceneObject;

COMPONENT_CODE(RuntimePathMergeSystem)

static Ref<RuntimePathMergeSystem> current;
// Keeps GetInstance from making a new graph while the application shuts down.
static bool isQuitting = false;

Ref<RuntimePathMergeSystem> RuntimePathMergeSystem::TryGetInstance() { return current; }

// Makes the graph on first use and relies on WhenCreated to set current by the time it returns.
// Null when the application is quitting and no graph is left, so callers at that stage have to
// check.
Ref<RuntimePathMergeSystem> RuntimePathMergeSystem::GetInstance() {
    if (!current && !isQuitting) {
        // Tiles ask for it while they wake; it must not go with the first of them.
        engine::Scenes::GetActive().AddObject("[RuntimePathMergeSystem]").AddComponent<RuntimePathMergeSystem>();
    }
    return current;
}

void RuntimePathMergeSystem::WhenCreated() {
    // A second graph removes its whole object and leaves the first one in place.
    if (current) {
        GetObject().Destroy();
        return;
    }
    current = this;
    isQuitting = false;
    _waypointBuckets = std::make_unique<WaypointGrid>(waypointBucketSize);
    _connectorBuckets = std::make_unique<WaypointGrid>(connectorBucketSize);
}

void RuntimePathMergeSystem::WhenDestroyed() {
    // A surplus graph is destroyed as well, and must not clear the entry of the one in use.
    if (current == this) {
        current = nullptr;
    }
}

void RuntimePathMergeSystem::EachFrame() {
    // However many attributes change within a frame, they make one new version. The flag is
    // cleared before the listeners run, so a change made by one of them is picked up in the next
    // frame.
    if (std::exchange(_haveAttributesChanged, false)) {
        MarkChanged();
    }
}

void RuntimePathMergeSystem::WhenQuitting() { isQuitting = true; }

// --- Paths come and go ---

// Nothing, and an error in the log, for one that can't be built.
static std::optional<RuntimePath> BuildPath(LocalPathAsset& asset, const SceneObject& root, int pathId) {
    try {
        RuntimePath path = RuntimePathBuilder::Build(asset, root, pathId);
        // The flag stays with the asset, so its gaps are reported for the first successful build
        // only, even if many tiles use it.
        if (!std::exchange(asset.isChecked, true)) { // wherever it lies, it lacks the same
            if (const std::string gaps = RuntimePathBuilder::FindGaps(path); !gaps.empty()) {
                Log::Warning(
                    engine::Format("[RuntimePathMergeSystem] waypoints of '{0}': {1}.", asset.GetName(), gaps));
            }
        }
        return path;
    } catch (const std::exception&) {
        Log::Exception("registering the path " + asset.GetName(), std::current_exception());
        return {};
    }
}

// False for a missing asset or root, an id already in use, or a path that can't be built. All of
// these are found before the graph is touched.
bool RuntimePathMergeSystem::RegisterPath(Ref<LocalPathAsset> asset, Ref<SceneObject> root, int pathId) {
    if (!asset || !root) {
        Log::Warning("RegisterPath failed. Asset or root is null.");
        return false;
    }
    if (_chunksByPathId.contains(pathId)) {
        Log::Warning(engine::Format("[RuntimePathMergeSystem] Path {0} ('{1}') is "
                                    "already registered — ignoring the duplicate registration.",
                                    pathId, asset->GetName()));
        return false;
    }
    // Built apart from the graph, so a failure leaves no half-filled chunk behind.
    const std::optional<RuntimePath> path = BuildPath(*asset, *root, pathId);
    if (!path) {
        return false;
    }

    RuntimePathChunk& chunk = _chunksByPathId[pathId];
    chunk.PathId = pathId;
    chunk.waypointType = asset->waypointType;
    chunk.MaxAgentsPerCell = asset->globalDefaultMaxPeds;
    // Waypoints go in before edges and lane links, because AddEdge and AddLaneLink throw for a
    // start that isn't in the map.
    for (const RuntimeWaypoint& waypoint : path->waypoints) {
        chunk.Waypoints.push_back(waypoint.globalId);
        _globalWaypoints[waypoint.globalId].waypoint = waypoint;
        _waypointBuckets->Add(waypoint.globalId, waypoint.worldPosition);
    }
    for (const RuntimeWaypointEdge& edge : path->edges) {
        AddEdge(edge);
    }
    for (const RuntimeLaneLink& link : path->laneLinks) {
        AddLaneLink(link);
    }
    for (const RuntimeWorldConnector& connector : path->connectors) {
        chunk.Connectors.push_back(connector.globalId);
        _connectorsByGlobalId[connector.globalId] = connector;
        _connectorBuckets->Add(connector.globalId, connector.worldPosition);
    }
    // Only now are all of the chunk's connectors in the map and the grid, which the merge needs.
    // The events come after it, so listeners see the path already joined.
    MergeNewChunkConnectors(chunk);
    MarkChanged();
    PathRegistered.Raise(pathId, *root);
    if (logRegistration) {
        Log::Info(
            engine::Format("Registered path {0}. Total waypoints: {1}", asset->GetName(), _globalWaypoints.size()));
    }
    return true;
}

void RuntimePathMergeSystem::UnregisterPath(int pathId) {
    if (!_chunksByPathId.contains(pathId)) {
        return;
    }
    // Raised while the path is still complete, so listeners can look its waypoints up for the last
    // time.
    PathUnregistered.Raise(pathId);
    // Takes the chunk out of the map but keeps its lists alive for the loops below.
    const auto chunk = _chunksByPathId.extract(pathId);
    for (const int waypoint : chunk.mapped().Waypoints) {
        // The grid needs the position to find the entry, so this comes before the waypoint is
        // erased.
        _waypointBuckets->Remove(waypoint, _globalWaypoints.at(waypoint).waypoint.worldPosition);
        _globalWaypoints.erase(waypoint);
        if (_service) {
            _service->Enable(waypoint); // its id may soon be another one's
        }
    }
    for (const int connector : chunk.mapped().Connectors) {
        _connectorBuckets->Remove(connector, _connectorsByGlobalId.at(connector).worldPosition);
        _connectorsByGlobalId.erase(connector);
    }
    // The path's own edges went with its waypoints; what remains are edges from other paths.
    RemoveEdgesInto(pathId);
    MarkChanged();
}

// Goes through every waypoint of the graph, as nothing records who leads into a path. Lane links
// can stay, since the builder ties only waypoints of the same path with them.
void RuntimePathMergeSystem::RemoveEdgesInto(int pathId) {
    for (auto& [id, node] : _globalWaypoints) {
        std::erase_if(node.edges, [pathId](const RuntimeWaypointEdge& edge) {
            return GlobalWaypointIdUtility::UnpackPathId(edge.toGlobalId) == pathId;
        });
    }
}

void RuntimePathMergeSystem::AddEdge(const RuntimeWaypointEdge& edge) {
    std::vector<RuntimeWaypointEdge>& edges = _globalWaypoints.at(edge.fromGlobalId).edges;
    // A merged edge and one of the path's own may lead to the same target side by side. Among
    // edges of the same kind the first stays, and a later one is dropped even if its cost differs.
    const bool isKnown = std::ranges::any_of(edges, [&](const RuntimeWaypointEdge& other) {
        return other.toGlobalId == edge.toGlobalId && other.isMergedExternalEdge == edge.isMergedExternalEdge;
    });
    if (!isKnown) {
        edges.push_back(edge);
    }
}

void RuntimePathMergeSystem::AddLaneLink(const RuntimeLaneLink& link) {
    std::vector<RuntimeLaneLink>& links = _globalWaypoints.at(link.fromGlobalId).laneLinks;
    // One link per target; the side given first is kept.
    if (std::ranges::find(links, link.toGlobalId, &RuntimeLaneLink::toGlobalId) == links.end()) {
        links.push_back(link);
    }
}

void RuntimePathMergeSystem::SetTag(int globalId, int tag, bool isSet) {
    if (const auto node = _globalWaypoints.find(globalId); node != _globalWaypoints.end()) {
        int& tags = node->second.waypoint.tags;
        // Other bits stay as they are: with tags 5, setting 4 leaves 5 and clearing it gives 1. An
        // unknown id is ignored.
        tags = isSet ? tags | tag : tags & ~tag;
    }
}

void RuntimePathMergeSystem::MarkChanged() {
    static int lastVersion = 0; // of all graphs: what somebody remembers of the last ride's isn't true of this one
    // If one graph ended with version 7, the next starts with 8. The number is set before the
    // event, so listeners already read the new one.
    _graphVersion = ++lastVersion;
    RuntimePathRefreshCompleted.Raise();
}

// --- Asked by others ---

const RuntimePathMergeSystem::Node* RuntimePathMergeSystem::FindNode(int globalId) const {
    // Pointers from this and the lookups below go stale once the path is unregistered, so look
    // them up again after a change of version.
    const auto found = _globalWaypoints.find(globalId);
    return found == _globalWaypoints.end() ? nullptr : &found->second;
}

const RuntimeWaypoint* RuntimePathMergeSystem::TryGetWaypoint(int globalId) const {
    const Node* node = FindNode(globalId);
    return node ? &node->waypoint : nullptr;
}

const std::vector<RuntimeWaypointEdge>* RuntimePathMergeSystem::TryGetEdges(int globalId) const {
    const Node* node = FindNode(globalId);
    return node ? &node->edges : nullptr;
}

const std::vector<RuntimeLaneLink>* RuntimePathMergeSystem::TryGetLaneLinks(int globalId) const {
    const Node* node = FindNode(globalId);
    // Null for an unknown waypoint and for one without lane links alike; TryGetEdges, in contrast,
    // returns an empty list for a waypoint without edges.
    return node && !node->laneLinks.empty() ? &node->laneLinks : nullptr;
}

const RuntimeWorldConnector* RuntimePathMergeSystem::TryGetConnector(int globalId) const {
    const auto found = _connectorsByGlobalId.find(globalId);
    return found == _connectorsByGlobalId.end() ? nullptr : &found->second;
}

const RuntimePathChunk* RuntimePathMergeSystem::TryGetChunk(int pathId) const {
    const auto found = _chunksByPathId.find(pathId);
    return found == _chunksByPathId.end() ? nullptr : &found->second;
}

Ref<PathSystemService> RuntimePathMergeSystem::GetService() {
    // Made on first request and kept from then on. UnregisterPath therefore has to allow for there
    // being none yet.
    if (!_service) {
        _service = std::make_unique<PathSystemService>(*this);
    }
    return _service.get();
}

Ref<IPathQueryService> RuntimePathMergeSystem::GetPathQuery() { return GetService(); }

} // namespace traffic
