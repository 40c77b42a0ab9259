/*
 * Thins a list of tufts evenly to the wanted share and turns each one that is left into a card,
 * enlarged to make up for some of the others.
 */
#include "game/world/builders/GrassBuilder.h"

#include "game/world/builders/LeafCards.h"

#include <cmath>

namespace world {

engine::MeshData BuildGrass(std::span<const Tuft> tufts, float share) {
    engine::MeshData mesh;
    // The fourth root: at a share of 0.25 a tuft grows by 1.41 and covers twice the area, so
    // together they cover half. The share must be above 0.
    const float growth = 1 / std::sqrt(std::sqrt(share));
    float due = 0.0f;
    for (const Tuft& tuft : tufts) {
        // Carries the remainder on: at 0.25 the fourth tuft is taken, then the eighth, the same
        // ones at each call.
        due += share;
        if (due < 1) {
            continue;
        }
        due -= 1;
        const float size = tuft.size * growth;
        AddTuftCard(mesh, tuft.position, size * 0.5f, size * tuft.height, Tint(tuft.leaf, tuft.tint * 0.88f));
    }
    WidenByCards(mesh);
    return mesh;
}

} // namespace world
