#pragma once
// FuelStation: what a fuel station is made of. All are of the town's material, stand at y = 0 and look along +z at the
// road; the platform runs along x.

#include "engine/core/Enum.h"
#include "game/world/builders/Model.h"

#include <cstdint>

namespace world {

// The companies that run stations, each with its colours and name.
GAME_ENUM(StationBrand, int, Urja, Neelam, Harit)

struct BrandColors {
    std::uint32_t ground, edge, door, drop; // door: of pumps
};
const BrandColors& GetColors(StationBrand brand);

// A flat roof over the platform and the lanes on both of its sides, with lamps below it.
Model BuildStationRoof(StationBrand brand, float length);
// Serves both sides. Without hoses somebody else hangs them on it.
Model BuildPump(StationBrand brand, bool hasHoses);
// A hose with its nozzle, from where it leaves the pump. The longer its way, the less is left to hang down.
engine::MeshData BuildFuelHose(engine::Vector3 outlet, engine::Vector3 nozzle);
// For the side that looks along +z.
inline constexpr engine::Vector3 hoseOutlet{0.3f, 1.86f, 0.2f};
inline constexpr engine::Vector3 nozzleHolster{-0.3f, 1.0f, 0.34f};

// Tall boards for those who come: with the prices, or with one large face for a place to rest, a workshop or a depot.
Model BuildPriceMast(StationBrand brand);
Model BuildServiceMast();
inline constexpr float serviceBoard = 5.4f;      // metres from the ground to the middle of that face
inline constexpr float serviceBoardWidth = 3.4f; // metres
// Where the money is kept: a shop with a flat roof.
Model BuildStationShop(StationBrand brand, float width, float depth);

} // namespace world
