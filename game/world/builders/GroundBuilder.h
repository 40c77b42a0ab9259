#pragma once
// GroundBuilder: land as a grid of cells, cut off where something is paved.

#include "engine/render/Mesh.h"

#include <functional>

namespace world {

struct GroundPlan {
    engine::Vector2 low; // metres along x and z
    engine::Vector2 high;
    float cellSize = 8.0f;
    float skirt = 0.0f; // metres that its edges hang down, so that coarser neighbours leave no gaps
    std::function<float(float x, float z)> height;
    // Metres to what is paved; below 0 there is no ground. Empty for open land.
    std::function<float(float x, float z)> clearance;
    // What grows: red is grass against bare soil, green is woods seen from afar, blue is fields.
    std::function<engine::Color(float x, float z)> cover;
};

engine::MeshData BuildGround(const GroundPlan& plan);

} // namespace world
