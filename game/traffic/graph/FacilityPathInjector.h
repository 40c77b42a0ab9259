#pragma once
// FacilityPathInjector: lanes or footpaths that an object brings along, as the way round a temple. They are joined to
// what lies near it, wherever it is put, and go with it.

#include "engine/scene/Component.h"
#include "game/traffic/graph/LocalPathAsset.h"

namespace traffic {

class FacilityPathInjector : public engine::Component {
    COMPONENT(FacilityPathInjector, Component)

public:
    engine::Ref<LocalPathAsset> _path;      // in the frame of
    engine::Ref<engine::SceneObject> _root; // this; none is its own object
    FIELDS(_path, _root)

    void SetPath(engine::Ref<LocalPathAsset> path);               // another one in place of the present one
    int GetRegisteredPathId() const { return _registeredPathId; } // -1 while it isn't part of the graph

private:
    void WhenEnabled() { _isPending = true; } // until all stands that it may be joined to
    void EachFrame();
    void WhenDisabled() { Unregister(); }
    void TryRegister();
    void Unregister();

    engine::Ref<LocalPathAsset> _registeredPath;
    engine::Ref<engine::SceneObject> _registeredRoot;
    int _registeredPathId = -1;
    bool _isPending = false;
};

} // namespace traffic
