#pragma once
// Layer: what a scene object is for collisions, queries, cameras and pictures.
//
//   object.SetLayer(static_cast<int>(Layer::Road));
//   Physics::Raycast(ray, 100, hit, {.layers = groundLayers});

#include "engine/core/Enum.h"
#include "engine/physics/Layers.h"

namespace foundation {

GAME_ENUM(Layer, int, Default = 0, TransparentFX = 1, IgnoreRaycast = 2, Water = 4, UI = 5, SignText = 6, Garage = 7,
          Environment = 8, AIVehicle = 9, Player = 10, Pedestrian = 11, MapItem = 12, Terrain = 13, Road = 14,
          Minimap = 15, Obstacle = 16, BoundryColliders = 17, LowPolyPlayer = 18, Marker = 19, Facility = 20,
          Passenger = 21, HiddenFromPictures = 22, Capture = 31)

constexpr engine::LayerMask MaskOf(std::initializer_list<Layer> layers) {
    engine::LayerMask mask = 0;
    for (Layer layer : layers) {
        mask |= engine::MaskOf({static_cast<int>(layer)});
    }
    return mask;
}

// What vehicles and people stand on.
inline constexpr engine::LayerMask groundLayers = MaskOf({Layer::Default, Layer::Terrain, Layer::Road});

// What stands in the way: houses, trees and all that is solid, and the rails and parapets along which a bus slides.
inline constexpr engine::LayerMask wallLayers = MaskOf({Layer::Environment, Layer::BoundryColliders});

// Names ground on which vehicles drive, in contrast to the footpaths beside it: the tag of its collider's object.
inline constexpr const char* carriagewayTag = "Carriageway";

} // namespace foundation
