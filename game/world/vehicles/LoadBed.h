#pragma once
// LoadBed: what trucks and their trailers carry, behind painted boards and under a tarpaulin.

#include "engine/render/Mesh.h"

namespace world::vehicles {

// Between two places along z.
void AddLoadBed(engine::MeshData& mesh, int detail, float back, float front);

} // namespace world::vehicles
