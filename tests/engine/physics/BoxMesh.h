#pragma once
// MakeBoxMesh: a closed box made of triangles, clockwise from outside.

#include "engine/physics/TriangleMesh.h"

namespace engine {

inline std::shared_ptr<const TriangleMesh> MakeBoxMesh(Vector3 half) {
    std::vector<Vector3> corners;
    for (int i = 0; i < 8; ++i) {
        corners.push_back({i & 1 ? half.x : -half.x, i & 2 ? half.y : -half.y, i & 4 ? half.z : -half.z});
    }
    return CookTriangles(corners, {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 4, 2, 2, 4, 6,
                                   1, 3, 5, 3, 7, 5, 0, 1, 4, 1, 5, 4, 2, 6, 3, 3, 6, 7});
}

} // namespace engine
