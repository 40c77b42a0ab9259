#pragma once
// The shape of a bus takes a moment to build: code that can wait lets another thread do it.
//
//   if (PrepareBus(design)) { AddBus(parent, "Bus", livery, design); } // else ask again in the next frame

#include "game/world/builders/BusDesign.h"

namespace world {

// True when the shape is there. AddBus waits for one that is under way.
bool PrepareBus(const BusDesign& design);

} // namespace world
