/*
 * Keeps an object's own paths in the road graph while it is enabled. Enabling or a new path only
 * marks the work as pending; EachFrame then tries until the graph exists and gives a number.
 */
#include "game/traffic/graph/FacilityPathInjector.h"

#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <utility>

namespace traffic {

COMPONENT_CODE(FacilityPathInjector)

void FacilityPathInjector::EachFrame() {
    if (_isPending) {
        TryRegister();
    }
}

// Without a free number it tries again in the next frame.
void FacilityPathInjector::TryRegister() {
    const engine::Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::GetInstance();
    // Without a graph it goes on waiting; without a path, or when already registered, it stops.
    if (!graph || !_path || _registeredPath) {
        _isPending = !graph;
        return;
    }
    const engine::Ref<engine::SceneObject> root = _root ? _root : engine::Ref(&GetObject());
    _registeredPathId = LocalPathCollection::RegisterPlacement(_path, root);
    _isPending = _registeredPathId < 0;
    if (!_isPending) {
        graph->StitchConnectorsToForeignWaypoints(_registeredPathId);
        _registeredPath = _path;
        // Remembered so that Unregister names the same pair, even if the fields have changed
        // since.
        _registeredRoot = root;
    }
}

void FacilityPathInjector::Unregister() {
    _isPending = false;
    if (_registeredPath) {
        LocalPathCollection::UnregisterPlacement(std::exchange(_registeredPath, nullptr),
                                                 std::exchange(_registeredRoot, nullptr));
    }
    _registeredPathId = -1;
}

void FacilityPathInjector::SetPath(engine::Ref<LocalPathAsset> path) {
    if (path == _path && _registeredPath) {
        return;
    }
    Unregister();
    _path = path;
    // While disabled the path is just kept, and enabling registers it.
    _isPending = IsActiveAndEnabled();
}

} // namespace traffic
