#pragma once
// RestPlace: what stands on the platform of a rest stop. Both are of the town's material, stand at y = 0 and look along
// +z.

#include "game/world/builders/Model.h"

#include <array>

namespace world {

// Metres along the platform, from its middle on in the way of travel.
inline constexpr float teaStall = 1.0f;                                 // its counter, which looks ahead
inline constexpr float teaStallDepth = 1.44f;                           // from the counter to its painted back
inline constexpr std::array restBenches{-24.0f, -17.0f, -11.6f, -7.0f}; // between the posts of the roof
inline constexpr float restroomDoors = 21.0f;
inline constexpr float restroomsAside = -0.25f; // from its middle line, as buses that set out pass close by
// On which drivers sleep, between two posts and at the edge where no doors open: the middle of its foot.
inline constexpr engine::Vector3 restBed{-1.08f, 0.0f, 11.6f};
inline constexpr engine::Vector2 restBedSize{1.0f, 2.0f}; // across and along the platform

// A counter under an awning.
Model BuildTeaStall();
// Lies along x, with a pillow at its end there.
Model BuildRestBed();
// A block with four narrow rooms side by side: for men on its left, for women on its right, seen along +z. Their doors
// are things of their own.
Model BuildRestrooms();
// From its hinge along +x, closed.
engine::MeshData BuildRestroomDoor(bool isForWomen);
inline constexpr float restroomDepth = 4.4f;
inline constexpr float restroomDoorWidth = 0.56f;
inline constexpr float restroomWidth = 0.63f; // of each room

} // namespace world
