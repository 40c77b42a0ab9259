#pragma once
// GrassBuilder: tufts of grass and weeds, many in one mesh. Of the material of plants.

#include "engine/render/Mesh.h"
#include "game/world/builders/Foliage.h"

#include <span>

namespace world {

struct Tuft {
    engine::Vector3 position;
    float size = 0.6f; // metres across
    Leaf leaf = Leaf::Grass;
    engine::Color tint = engine::Color::White();
    float height = 0.62f; // against its size
};

// `share` of the tufts, the larger the fewer there are.
engine::MeshData BuildGrass(std::span<const Tuft> tufts, float share = 1.0f);

} // namespace world
