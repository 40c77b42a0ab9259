/*
 * Splits the tree below a place into pieces, then switches them on or destroys them one by one,
 * asking for frame time before each.
 */
#include "engine/scene/Pieces.h"

#include "engine/scene/Background.h"

namespace engine {

// Whose components use what is below them is taken whole: half of it would be missing for some frames.
static bool IsOnePiece(const SceneObject& object) {
    constexpr int largest = 40; // objects
    int count = 0;
    // With components, size does not matter. Without them, the 40th object visited still passes
    // and the 41st fails.
    return !object.GetAllComponents().empty() ||
           object.VisitTree(true, [&count](const SceneObject&) { return ++count <= largest; });
}

static void Collect(const SceneObject& place, Pieces& pieces) {
    for (SceneObject* child : place.GetChildren()) {
        if (!child->IsActiveSelf()) {
            continue;
        }
        if (IsOnePiece(*child)) {
            pieces.emplace_back(child);
        } else {
            // The child itself is no piece then: it stays active, and Remove leaves it standing.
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
