/*
 * Makes the object that holds free pool items on first use, and anew once it is gone.
 */
#include "game/foundation/structures/ObjectPool.h"

namespace foundation {

engine::SceneObject& GetPoolRoot() {
    static engine::Ref<engine::SceneObject> root;
    if (!root) {
        root = &engine::SceneObject::Create("Object Pools");
        engine::Scenes::KeepAcrossLoads(*root);
    }
    return *root;
}

} // namespace foundation
