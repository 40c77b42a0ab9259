#pragma once
// FigureBuilder: makes the shape of a person in three levels of detail. On any thread.

#include "engine/render/Mesh.h"
#include "game/people/figures/FigurePlan.h"

#include <array>

namespace people {

inline constexpr int detailLevels = 3;

// From near to far: about 1,300, 300 and 80 triangles.
std::array<engine::MeshData, detailLevels> BuildFigure(const FigurePlan& plan);

} // namespace people
