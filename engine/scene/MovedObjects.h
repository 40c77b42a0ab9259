#pragma once
// MovedObjects: the watched objects whose pose in the world has changed. SceneObject::TakeMoved hands them out.

#include "engine/scene/SceneObject.h"

#include <atomic>
#include <vector>

namespace engine {

class MovedObjects {
public:
    static void Add(SceneObject& object);
    static std::vector<Ref<SceneObject>> Take();
    static bool AreWaiting(); // may be asked from any thread
    static void Clear();

    // How often any object was given another layer, watched or not.
    static inline std::atomic<int> layerChanges = 0;
};

} // namespace engine
