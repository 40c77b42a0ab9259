#pragma once
// What several waysides have: blocks with a footing, roofs, domes, arches.

#include "game/world/builders/PropParts.h"

namespace world {

engine::Color Paint(std::uint32_t color, Surface surface = Surface::Plaster);

// `foot` is the middle of its underside. What stands on the ground reaches into it.
void AddBlock(Mason& mason, engine::Vector3 foot, engine::Vector3 size, engine::Color coat, Detail last = Detail::Far);

// Falls to all sides, with its ridge along x when it is wider than deep.
void AddHipRoof(Mason& mason, engine::Vector3 foot, engine::Vector2 size, float rise, engine::Color coat);

// An onion with a golden pot on top.
void AddOnionDome(Mason& mason, engine::Vector3 foot, float radius, engine::Color coat);
// A dome on four pillars, `width` wide.
void AddKiosk(Mason& mason, engine::Vector3 foot, float width, engine::Color stone, engine::Color dome);

// Posts of a roof, so many along its front and back.
void AddPosts(Mason& mason, engine::Vector3 foot, engine::Vector3 size, int count, float thickness, engine::Color coat);

// A wall that looks along `outside`, with the middle of its foot at `middle`.
Wall MakeFace(engine::Vector3 middle, engine::Vector3 outside, float width, float height);

struct Arch {
    float middle = 0.0f; // metres along the wall from its middle
    float bottom = 0.0f;
    float width = 1.0f, height = 2.0f;
};

// A pointed panel before a wall, as an opening in the shade or a painted niche.
void AddArch(Mason& mason, const Wall& wall, const Arch& arch, engine::Color coat, float out = 0.05f);
// So many side by side in the middle of the wall, `spacing` apart.
void AddArcade(Mason& mason, const Wall& wall, Arch arch, int count, float spacing, engine::Color coat,
               float out = 0.05f);

// Puts a mesh of one's own into all levels of detail.
void AddToAll(Mason& mason, const engine::MeshData& mesh, const engine::Matrix4x4& place);

template <class Build, class... Settings>
Model Make(Build build, Settings... settings) {
    Mason mason;
    build(mason, settings...);
    return mason.Finish();
}

} // namespace world
