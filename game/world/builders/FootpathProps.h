#pragma once
// FootpathProps: small things against the houses, at most half a metre deep, so that people pass. As those of
// StreetProps.h they are of the town's material, stand at y = 0 and look along +z.

#include "game/world/builders/Model.h"

namespace world {

Model BuildPostBox();
Model BuildElectricBox(); // a cabinet of the power company
Model BuildWaterPots();   // drinking water for all who pass
Model BuildCrates(std::uint32_t seed);
Model BuildCoconuts(std::uint32_t seed); // green or orange ones, to drink
Model BuildFlowerTub(std::uint32_t seed);
Model BuildShopStand(int board); // a sign that a shop puts out

} // namespace world
