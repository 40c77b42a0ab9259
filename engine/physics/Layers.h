#pragma once
// Layers: what a scene object is for collisions, queries, cameras and pictures: one of 32 numbers. The game names them.

#include <array>
#include <cstdint>
#include <initializer_list>

namespace engine {

// A set of layers, one bit each.
using LayerMask = std::uint32_t;
inline constexpr LayerMask allLayers = ~0u;

constexpr LayerMask MaskOf(std::initializer_list<int> layers) {
    LayerMask mask = 0;
    for (int layer : layers) {
        mask |= 1u << layer;
    }
    return mask;
}

// Queries pass through it unless they ask for it.
inline constexpr int ignoreRaycastLayer = 2;

// Which layers push each other: all do until told otherwise. Queries and triggers don't ask it.
class Layers {
public:
    static void SetCollide(int a, int b, bool collide);
    static bool DoCollide(int a, int b) { return _collidingWith[static_cast<std::size_t>(a)] >> b & 1; }
    // Those that collide with any of these.
    static LayerMask GetCollidingWith(LayerMask layers);
    static void Reset();

private:
    static inline std::array<LayerMask, 32> _collidingWith = [] {
        std::array<LayerMask, 32> all{};
        all.fill(allLayers);
        return all;
    }();
};

} // namespace engine
