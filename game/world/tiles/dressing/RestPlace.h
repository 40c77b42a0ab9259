#pragma once
// RestPlace: what stands on the platform of a rest stop. Both are of the town's material, stand at y = 0 and look along
// +z.

#include "game/world/builders/Model.h"

#include <array>

namespace world {

// Metres along the platform, from its middle on in the way of travel.
inline constexpr float teaStall = 1.0f;       // its counter, which looks ahead
inline constexpr float teaStallDepth = 1.44f; // from the counter to its painted back
inline constexpr std::array restBenches{-24.0f, -17.0f, -14.0f, -7.0f};
inline constexpr float restroomDoors = 21.0f;

// A counter under an awning.
Model BuildTeaStall();
// A block with four doors: for men on its left, for women on its right, seen along +z.
Model BuildRestrooms();
inline constexpr float restroomDepth = 4.4f;

} // namespace world
