/*
 * One object, made on first use and kept across scene loads, serves as the parent of the pools.
 */
#include "game/foundation/helpers/ObjectPool.h"

using namespace engine;

namespace foundation {

SceneObject& GetPoolRoot() {
    static Ref<SceneObject> root;
    if (!root) {
        root = &SceneObject::Create("Object Pools");
        Scenes::KeepAcrossLoads(*root);
    }
    return *root;
}

} // namespace foundation
