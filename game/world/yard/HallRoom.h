#pragma once
// What the company's hall is built of: GarageHall.h puts it up.

#include "engine/render/Mesh.h"

#include <string>

namespace world {

struct HallMeasures { // metres from the middle of the stage
    static constexpr float halfWidth = 19.0f;
    static constexpr float backWall = 9.5f;
    static constexpr float frontWall = -36.0f;
    static constexpr float ceiling = 8.4f;
    static constexpr float stageRadius = 6.6f;
    static constexpr float lampGap = 5.2f; // between pillars, beams and what hangs from them
};

// Walls, beams and lamps, for the shader "hall".
engine::MeshData BuildHallRoom();
// Tyres, tools, drums, pots for plants and garlands, for the material of the town.
engine::MeshData BuildHallThings();
inline constexpr engine::Vector3 hallPots[] = {{-7.3f, 0, 8.4f}, {7.6f, 0, 8.4f}, {13.2f, 0, 8.4f}};
// The board high on the wall that shows what PaintLightSign made.
engine::MeshData BuildHallSign();

} // namespace world
