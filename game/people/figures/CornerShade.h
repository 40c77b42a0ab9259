#pragma once
// CornerShade: corners of a figure lie in the dark, as under an arm or a chin.

#include "engine/render/Mesh.h"

namespace people {

// Writes into the vertices of `mesh` how much of the sky they see past `around`.
void ShadeCorners(engine::MeshData& mesh, const engine::MeshData& around);

} // namespace people
