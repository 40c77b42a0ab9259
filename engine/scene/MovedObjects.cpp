/*
 * Gathers references to moved objects until Take hands over the batch, with an atomic flag beside
 * the unlocked list so that AreWaiting need not read the list.
 */
#include "engine/scene/MovedObjects.h"

#include <atomic>
#include <utility>

namespace engine {

static std::vector<Ref<SceneObject>> movedObjects;
static std::atomic<bool> areMovesWaiting = false;

void MovedObjects::Add(SceneObject& object) {
    movedObjects.emplace_back(&object);
    areMovesWaiting.store(true, std::memory_order_relaxed);
}

bool MovedObjects::AreWaiting() { return areMovesWaiting.load(); }

std::vector<Ref<SceneObject>> MovedObjects::Take() {
    areMovesWaiting = false;
    std::vector<Ref<SceneObject>> moved = std::exchange(movedObjects, {});
    // Must come before the loop, which uses each remaining reference without a test.
    std::erase_if(moved, [](const Ref<SceneObject>& object) { return !object; });
    for (const Ref<SceneObject>& object : moved) {
        object->GetLocalToWorld(); // its next move is noticed again only from a known pose
    }
    return moved;
}

void MovedObjects::Clear() {
    movedObjects.clear();
    areMovesWaiting = false;
}

} // namespace engine
