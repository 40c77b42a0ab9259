#pragma once
// PlaceBuilder: what stands in yards and beside roads. All are of the town's material and stand at y = 0.

#include "game/world/builders/Model.h"

#include <array>

namespace world {

class Mason;

// The slab before a building of a yard, which is `width` and `depth` metres large, up to the asphalt.
void AddApron(Mason& mason, float width, float depth);
// A long roof on posts over a platform along x, open on both sides.
Model BuildPlatformRoof();
inline constexpr std::array roofPosts{-14.5f, -8.7f, -2.9f, 2.9f, 8.7f, 14.5f}; // metres along it, in the middle
// A frame that stands on such a roof, for a board on both of its sides; its middle is at the origin.
Model BuildStandBoard();
// A column beside the road with an arm over the lanes, which reach from it to -x; boards hang on the arm.
Model BuildGantry(float reach);
inline constexpr float gantryBoards = 6.3f; // height of their middles
// What is behind such a board.
Model BuildGantryPanel();
// A green board on two posts, whose names are written on it by others.
Model BuildDirectionBoard();

} // namespace world
