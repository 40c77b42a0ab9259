#pragma once
// The one table of layers: what a scene object is for collisions, queries, cameras and pictures.

#include "engine/core/Enum.h"

#include <array>
#include <cstdint>
#include <initializer_list>

namespace engine {

GAME_ENUM(Layer, int, Default = 0, TransparentFX = 1, IgnoreRaycast = 2, Water = 4, UI = 5, SignText = 6, Garage = 7,
          Environment = 8, AIVehicle = 9, Player = 10, Pedestrian = 11, MapItem = 12, Terrain = 13, Road = 14,
          Minimap = 15, Obstacle = 16, BoundryColliders = 17, LowPolyPlayer = 18, Marker = 19, Facility = 20,
          Passenger = 21, HiddenFromPictures = 22, Capture = 31)

// A set of layers, one bit each.
using LayerMask = std::uint32_t;
inline constexpr LayerMask allLayers = ~0u;

constexpr LayerMask MaskOf(std::initializer_list<Layer> layers) {
    LayerMask mask = 0;
    for (Layer layer : layers) {
        mask |= 1u << static_cast<int>(layer);
    }
    return mask;
}

// What vehicles stand on.
inline constexpr LayerMask groundLayers = MaskOf({Layer::Default, Layer::Terrain, Layer::Road});

// Which layers push each other: all do until told otherwise. Queries and triggers don't ask it.
class Layers {
public:
    static void SetCollide(Layer a, Layer b, bool collide);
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
