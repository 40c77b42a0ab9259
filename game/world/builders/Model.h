#pragma once
// Model: what a builder returns: the same thing in several levels of detail, and the boxes that vehicles bump into.

#include "engine/render/Mesh.h"

#include <cstddef>
#include <vector>

namespace world {

struct ColliderBox {
    engine::Vector3 center;
    engine::Vector3 size;
};

struct Model {
    std::vector<engine::MeshData> levels; // from near to far
    engine::MeshData shadow;              // casts the shadow when it isn't empty: simpler, and a little smaller
    engine::MeshData farShadow;           // the same from the second level on, when there is one: solid, without holes
    std::size_t shadowLevels = 2;         // does so in that many levels; those beyond are the simpler ones
    std::vector<ColliderBox> boxes;       // in the model's own space
};

} // namespace world
