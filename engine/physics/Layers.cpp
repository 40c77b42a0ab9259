/*
 * Keeps one mask of colliding layers for each layer and writes a pair into both masks, so the
 * answer is the same either way round. Layers must be 0 to 31.
 */
#include "engine/physics/Layers.h"

namespace engine {

void Layers::SetCollide(int a, int b, bool collide) {
    const auto set = [collide](LayerMask& mask, int layer) {
        const LayerMask bit = MaskOf({layer});
        mask = collide ? mask | bit : mask & ~bit;
    };
    set(_collidingWith[static_cast<std::size_t>(a)], b);
    set(_collidingWith[static_cast<std::size_t>(b)], a);
}

LayerMask Layers::GetCollidingWith(LayerMask layers) {
    LayerMask colliding = 0;
    for (std::size_t layer = 0; layer < _collidingWith.size(); ++layer) {
        // Layers 0 and 2 give their two masks united; an empty set gives 0.
        colliding |= layers >> layer & 1 ? _collidingWith[layer] : 0;
    }
    return colliding;
}

void Layers::Reset() { _collidingWith.fill(allLayers); }

} // namespace engine
