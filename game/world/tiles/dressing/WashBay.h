#pragma once
// WashBay: what a place where buses are washed is made of. All are of the town's material. The bus stands at the origin
// and looks along +z.

#include "game/world/builders/Model.h"

namespace world {

namespace washBay {
inline constexpr float reach = 8.2f;  // metres from the middle of the bus to where the gantry turns back
inline constexpr float post = 2.45f;  // the same to the side
inline constexpr float brush = 0.5f;  // radius
inline constexpr float parked = 4.5f; // height of the upper brush while buses drive in and out
inline constexpr float name = 5.3f;   // height of the middle of the boards before and behind the gantry
inline constexpr float face = 0.97f;  // from its middle to what is written on them; over it they would hide the bus
} // namespace washBay

// Rails, and a drain between them.
Model BuildWashRails();
// Pumps and what foams, in a hut on the platform; its front looks along +z.
Model BuildWashHut();
// The portal that rolls along the bus.
Model BuildWashGantry();
// What carries the upper brush; its middle is that of the brush.
Model BuildWashCarriage();
// A brush of this length that turns round the z-axis.
Model BuildWashBrush(float length);

} // namespace world
