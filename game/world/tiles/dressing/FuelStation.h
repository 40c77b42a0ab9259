#pragma once
// FuelStation: what a fuel station is made of. All are of the town's material, stand at y = 0 and look along +z at the
// road; the platform runs along x.

#include "engine/render/Material.h"
#include "game/world/builders/Model.h"

#include <memory>

namespace world {

// The companies that run stations, each with its colours and name.
GAME_ENUM(StationBrand, int, Urja, Neelam, Harit)

// A flat roof over the platform and the lanes on both of its sides, with lamps below it.
Model BuildStationRoof(StationBrand brand, float length);
// Serves both sides. Without hoses somebody else hangs them on it.
Model BuildPump(StationBrand brand, bool hasHoses);
// A hose with its nozzle, from where it leaves the pump. The longer its way, the less is left to hang down.
engine::MeshData BuildFuelHose(engine::Vector3 outlet, engine::Vector3 nozzle);
// For the side that looks along +z.
inline constexpr engine::Vector3 hoseOutlet{0.3f, 1.86f, 0.2f};
inline constexpr engine::Vector3 nozzleHolster{-0.3f, 1.0f, 0.34f};

// Tall boards for those who come: with the prices, or blue for a place to rest.
Model BuildPriceMast(StationBrand brand);
Model BuildRestMast();
// Where the money is kept: a shop with a flat roof.
Model BuildStationShop(StationBrand brand, float width, float depth);

// The names of the brands: on roof, mast and shop. Prices: on the mast. Pump: what it shows. Rest and Restrooms: at
// rest stops. Workshop: at repair yards. Wash: where buses are washed. Depot: where they start.
GAME_ENUM(StationBoard, int, UrjaName, NeelamName, HaritName, Prices, Pump, Rest, Restrooms, Workshop, Wash, Depot)

// A flat piece of its own in front of something, with its middle at the origin. `width` in metres.
Model BuildStationFace(StationBoard board, float width);
std::shared_ptr<engine::Material> GetStationBoards();

} // namespace world
