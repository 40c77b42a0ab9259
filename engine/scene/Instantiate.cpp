// The operations that copy scene objects.

#include "engine/scene/Background.h"
#include "engine/scene/Cloner.h"
#include "engine/scene/Pieces.h"

#include <stdexcept>

namespace engine {

static std::unique_ptr<SceneObject> CopyAtOnce(const SceneObject& original) {
    Cloner cloner({const_cast<SceneObject*>(&original)});
    cloner.Finish();
    // The cloner was given one original, so the front of its result is the copy of that one.
    return std::move(cloner.Take().front());
}

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent) {
    return Cloner::Place(CopyAtOnce(original), parent, nullptr, nullptr);
}

SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent) {
    return Cloner::Place(CopyAtOnce(original), parent, &position, &rotation);
}

// The references are taken by value because the coroutine lives on after the call, over several
// frames.
Task<Ref<SceneObject>> InstantiateLater(Ref<SceneObject> original, Vector3 position, Quaternion rotation,
                                        Ref<SceneObject> parent) {
    if (original->GetScene()) {
        throw std::invalid_argument(original->GetPath() + " may change while it is copied: only templates stand still");
    }
    Cloner cloner({original.Get()});
    while (!cloner.GoOn()) {
        co_await NextFrame();
    }
    // An id of 0 means that no parent was given, which differs from a parent that has gone.
    SceneObject* const above = parent.GetId() != 0 ? &*parent : nullptr; // throws when it was destroyed meanwhile
    std::unique_ptr<SceneObject> copy = std::move(cloner.Take().front());
    // Must come before Place, or the whole copy could wake at once in the scene.
    const Pieces pieces = PutToSleep(*copy);
    // Held as a reference because waking takes several frames, in which the copy may be destroyed.
    const Ref<SceneObject> placed = &Cloner::Place(std::move(copy), above, &position, &rotation);
    co_await Wake(pieces);
    co_return placed;
}

} // namespace engine
