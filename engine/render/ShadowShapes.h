#pragma once
// ShadowShapes: the simpler mesh that casts the shadow of a detailed one. A texel of a shadow is as wide as a hand, and
// what is nearest has the most triangles.
//
//   ShadowShapes::Set(*figure, *sameFigureFromAfar);

#include "engine/render/Mesh.h"

namespace engine {

class ShadowShapes {
public:
    // Both have the same slots. The simpler one is only lent: without it each casts its own shadow again.
    static void Set(const Mesh& mesh, Mesh& simpler);
    // The mesh itself when nothing else was set.
    static Mesh& Find(Mesh& mesh);
};

} // namespace engine
