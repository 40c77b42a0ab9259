#pragma once
// RoadBuilder: what roads are painted with, and the kerbs and pavements beside them.

#include "engine/core/Enum.h"
#include "engine/render/Mesh.h"

#include <vector>

namespace world {

// StopLeft and StopRight: a stop line across the lane on that side. Hump: a striped one to slow down for. The others
// are for one side of a divided road. StopAll: a stop line across its lanes. Arrows: where its lanes lead to at a
// crossing. OpenEdge: broken where vehicles leave and join. YardEdge: a yard lies beyond it. Yard: the yard, with its
// bays.
GAME_ENUM(RoadPaint, int, Bare, Dashed, Solid, Crossing, StopLeft, StopRight, Hump, StopAll, Arrows, OpenEdge, YardEdge,
          Yard)

// A line of points with the road on its left: a kerb and its pavement lie on its right.
using EdgePath = std::vector<engine::Vector3>;

// Of the town's material.
engine::MeshData BuildPavement(const EdgePath& path, float width);

} // namespace world
