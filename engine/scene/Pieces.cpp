#include "engine/scene/Pieces.h"

#include "engine/scene/Background.h"

namespace engine {

static void Collect(const SceneObject& place, Pieces& pieces) {
    constexpr int largest = 40; // objects
    for (SceneObject* child : place.GetChildren()) {
        if (!child->IsActiveSelf()) {
            continue;
        }
        int count = 0;
        if (child->VisitTree(true, [&count](const SceneObject&) { return ++count <= largest; })) {
            pieces.emplace_back(child);
        } else {
            Collect(*child, pieces);
        }
    }
}

Pieces PutToSleep(SceneObject& place) {
    Pieces pieces;
    Collect(place, pieces);
    for (const Ref<SceneObject>& piece : pieces) {
        piece->SetActive(false);
    }
    return pieces;
}

Task<> Wake(Pieces pieces) {
    for (const Ref<SceneObject>& piece : pieces) {
        co_await TimeLeft();
        if (piece) {
            piece->SetActive(true);
        }
    }
}

Task<> Remove(Pieces pieces) {
    for (const Ref<SceneObject>& piece : pieces) {
        co_await TimeLeft();
        if (piece) {
            piece->DestroyNow();
        }
    }
}

} // namespace engine
