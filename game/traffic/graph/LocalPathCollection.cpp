/*
 * Brings an object's paths into the road graph and takes them out again, with one path id for each
 * pair of root object and asset. RegisterAll and UnregisterAll go through the entries and leave
 * the work to the static placement methods, which share one table of ids and one pool among all
 * collections. isRegistered marks the entries that have something to give back.
 */
#include "game/traffic/graph/LocalPathCollection.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/traffic/graph/IndexPool.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <map>

namespace traffic {

using engine::Log;
using engine::ObjectId;
using engine::Ref;
using engine::SceneObject;

COMPONENT_CODE(LocalPathCollection)

namespace {

struct Placements {
    std::map<std::pair<ObjectId, ObjectId>, int> pathIds; // by root and asset
    // Has to stand before pool, which is copied from it: members are initialised in the order of
    // their declaration.
    const IndexPool allFree = [] {
        IndexPool pool(highestPathCount);
        pool.SetMaxIndexExclusive(highestPathCount);
        return pool;
    }();
    IndexPool pool = allFree;

    void StartAnew() {
        pathIds.clear();
        pool = allFree;
    }
};

Placements& GetPlacements() {
    static Placements placements;
    return placements;
}

} // namespace

int LocalPathCollection::RegisterPlacement(Ref<LocalPathAsset> asset, Ref<SceneObject> root) {
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::GetInstance();
    if (!asset || !root || !graph) {
        return -1;
    }
    Placements& placements = GetPlacements();
    // An empty graph holds no path, so no id in the table is still in use there. This has to come
    // before the lookup below, which would otherwise find old ids.
    if (graph->GetChunksByPathId().empty()) {
        placements.StartAnew(); // whatever the last ride has left, the same tiles get the same ids
    }
    const std::pair place{root.GetId(), asset.GetId()};
    const auto known = placements.pathIds.find(place);
    if (known != placements.pathIds.end() && graph->TryGetChunk(known->second)) {
        graph->RegisterPath(asset, root, known->second); // says that it is there already
        return known->second;
    }
    // A pair whose chunk has gone from the graph keeps its old id; a new pair draws one, or -1
    // when the pool has run out.
    const int pathId = known != placements.pathIds.end() ? known->second : placements.pool.GetIndex();
    if (pathId >= 0 && graph->RegisterPath(asset, root, pathId)) {
        placements.pathIds[place] = pathId;
        return pathId;
    }
    // Undoes either case: erase does nothing for a pair that was not entered, and Return ignores
    // -1.
    placements.pathIds.erase(place);
    placements.pool.Return(pathId);
    return -1;
}

bool LocalPathCollection::UnregisterPlacement(Ref<LocalPathAsset> asset, Ref<SceneObject> root) {
    Placements& placements = GetPlacements();
    const auto known = placements.pathIds.find({root.GetId(), asset.GetId()});
    if (known == placements.pathIds.end()) {
        return false;
    }
    // Copied first, because erase makes the iterator invalid.
    const int pathId = known->second;
    placements.pathIds.erase(known);
    if (const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::TryGetInstance()) {
        graph->UnregisterPath(pathId);
    }
    // Comes after the graph has let go of the path, since the id returned last is the next one
    // handed out.
    placements.pool.Return(pathId);
    return true;
}

int LocalPathCollection::GetPlacementPathId(Ref<LocalPathAsset> asset, Ref<SceneObject> root) {
    const auto known = GetPlacements().pathIds.find({root.GetId(), asset.GetId()});
    return known == GetPlacements().pathIds.end() ? -1 : known->second;
}

void LocalPathCollection::RegisterAll() {
    for (std::size_t i = 0; i < _entries.size(); ++i) {
        PathEntry& entry = _entries[i];
        if (!entry.asset) {
            Log::Warning(engine::Format("[{0}] LocalPathCollection: Entry {1} has no LocalPathAsset assigned.",
                                        GetObject().GetName(), i));
            continue;
        }
        entry.isRegistered = RegisterPlacement(entry.asset, &GetObject()) >= 0;
        if (!entry.isRegistered) {
            Log::Error(engine::Format("[{0}] LocalPathCollection: Entry {1} ('{2}') is not part of the road graph.",
                                      GetObject().GetName(), i, entry.asset->GetName()));
        }
    }
}

void LocalPathCollection::UnregisterAll() {
    for (PathEntry& entry : _entries) {
        // The flag makes a second call do nothing, so being disabled and then destroyed gives each
        // id back once.
        if (entry.isRegistered) {
            UnregisterPlacement(entry.asset, &GetObject());
            entry.isRegistered = false;
        }
    }
}

int LocalPathCollection::GetRegisteredCount() const {
    return static_cast<int>(std::ranges::count(_entries, true, &PathEntry::isRegistered));
}

void LocalPathCollection::WhenEnabled() {
    if (_registerOnEnable) {
        RegisterAll();
    }
}

void LocalPathCollection::WhenDisabled() {
    // Without _registerOnEnable the paths outlast disabling and stay until UnregisterAll is called
    // or the component is destroyed.
    if (_registerOnEnable) {
        UnregisterAll();
    }
}

} // namespace traffic
