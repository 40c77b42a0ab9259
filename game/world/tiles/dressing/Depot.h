#pragma once
// Depot: what a bus depot is made of. All are of the town's material, stand at y = 0 and look along +z at the road.

#include "game/world/builders/Model.h"

namespace world {

inline constexpr float depotBay = 7.0f; // metres, from the middle of a bus in the hall to that of the next one

// A shed that is open at the front; its bays lie side by side.
Model BuildDepotHall(float width, float depth);
// White: the board along the hall's front, to be tinted.
Model BuildDepotBand(float width, float depth);
// Half of a gate of iron bars, which reaches along x from its hinge, and the post on which it hangs.
Model BuildGateLeaf(float length);
Model BuildGatePost();
// A fence along x, with its middle at the origin.
Model BuildDepotFence(float length);

} // namespace world
