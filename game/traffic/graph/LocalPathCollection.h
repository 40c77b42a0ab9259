#pragma once
// LocalPathCollection: the paths that an object brings into the road graph while it is there. Each tile has one.
//
// A path that is put into the world twice, under two objects, is two paths there. What the graph had no id for isn't
// part of it; ids go back when the object goes, whatever became of the graph.

#include "engine/scene/SceneObject.h"
#include "game/traffic/graph/LocalPathAsset.h"

namespace traffic {

struct PathEntry {
    engine::Ref<LocalPathAsset> asset;
    bool isRegistered = false; // made at run time
    RECORD(PathEntry, asset)
};

class LocalPathCollection : public engine::Component {
    COMPONENT(LocalPathCollection, Component)

public:
    std::vector<PathEntry> _entries;
    bool _registerOnEnable = true; // else somebody calls RegisterAll
    FIELDS(_entries, _registerOnEnable)

    void RegisterAll();
    void UnregisterAll();
    int GetRegisteredCount() const;

    // The path's id in the graph, or -1. One that is registered already keeps its id.
    static int RegisterPlacement(engine::Ref<LocalPathAsset> asset, engine::Ref<engine::SceneObject> root);
    static bool UnregisterPlacement(engine::Ref<LocalPathAsset> asset, engine::Ref<engine::SceneObject> root);
    static int GetPlacementPathId(engine::Ref<LocalPathAsset> asset, engine::Ref<engine::SceneObject> root);

private:
    void WhenEnabled();
    void WhenDisabled();
    void WhenDestroyed() { UnregisterAll(); }
};

} // namespace traffic
