#pragma once
// RockShape: a rock in beds, with walls between slopes of scree.

#include "engine/render/Mesh.h"

namespace world {

struct RockPlan {
    float radius = 10.0f, height = 10.0f; // metres
    float top = 3.0f;                     // radius of its flat top
    int beds = 1;                         // each with a wall
    std::uint32_t rock = 0xFFFFFF, scree = 0xFFFFFF;
    int sides = 24;
    std::uint32_t seed = 1;
};

engine::MeshData BuildRock(const RockPlan& plan);

} // namespace world
