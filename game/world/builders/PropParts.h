#pragma once
// What several things beside the road are made of.

#include "game/world/builders/Mason.h"

namespace world {

inline const engine::Color concrete = Coat(Surface::Concrete, engine::Color::FromHex(0xE6E2DA));
inline const engine::Color steel = Coat(Surface::Metal, engine::Color::FromHex(0x8C9196));

// A thin round bar.
void AddRod(Mason& mason, engine::Vector3 from, engine::Vector3 to, float radius, engine::Color coat,
            Detail last = Detail::Middle);

// A charpoy, as roadside places have them: 1.9 m along x and 0.95 m along z; `foot` is on the ground below its middle.
void AddStringBed(Mason& mason, engine::Vector3 foot, engine::Color webbing);
inline constexpr float stringBedHeight = 0.515f; // metres up to the webbing

// A finished model as a part of a larger one, in all its levels of detail.
void AddModel(Mason& mason, const Model& model, engine::Vector3 place, float turn = 0.0f);

} // namespace world
