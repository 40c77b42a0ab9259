#pragma once
// VehicleArt: what is painted or written on vehicles, all in one picture, and partly in the script of the state.

#include "engine/maths/Vector.h"
#include "engine/render/Texture.h"

namespace world::vehicles {

struct ArtPlace {
    engine::Vector2 low, high; // shares of the picture
};

inline constexpr ArtPlace truckSide{{0, 0.6f}, {1, 1}};
inline constexpr ArtPlace truckTail{{0, 0.2f}, {0.32f, 0.6f}};
inline constexpr ArtPlace truckCrown{{0.34f, 0.42f}, {0.8f, 0.58f}};
inline constexpr ArtPlace busSign{{0.34f, 0.24f}, {0.8f, 0.36f}};
inline constexpr ArtPlace plate{{0, 0}, {0.25f, 0.14f}};
inline constexpr ArtPlace yellowPlate{{0.27f, 0}, {0.52f, 0.14f}}; // of those who drive for money
// Each vehicle has a number of its own, from `plateNumber` of its plate's width on. vehicle.glsl knows these places,
// too.
inline constexpr float plateNumber = 0.56f;
inline constexpr ArtPlace digits{{0.54f, 0}, {1, 0.14f}};
// The route of a bus is the first two digits of its plate, so that the buses of a street go to different places.
inline constexpr ArtPlace routeNumber{{yellowPlate.low.x + 0.55f * (yellowPlate.high.x - yellowPlate.low.x), 0},
                                      {yellowPlate.low.x + 0.76f * (yellowPlate.high.x - yellowPlate.low.x), 0.14f}};

// Where it is clear, the vehicle's own paint shows.
std::shared_ptr<engine::Texture> GetVehicleArt();

} // namespace world::vehicles
