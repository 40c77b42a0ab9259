#pragma once
// SplineMeshBuild: makes one mesh out of copies of others along a line: a rail out of pieces that are bent to follow
// it, and the posts that carry it, at equal distances. Plain data in, plain data out, on any thread.

#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "engine/maths/Spline.h"
#include "engine/render/Mesh.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace world {

GAME_ENUM(SplineChannelType, int, Extrude, Place)

// Of source meshes x lies to the right of the line, y up, and z along it.
struct SplineMeshChannel {
    std::string name;
    SplineChannelType type = SplineChannelType::Extrude;
    std::shared_ptr<engine::Mesh> mesh; // null shows nothing
    int count = 1;                      // pieces that are bent, side by side over the whole length
    float spacing = 0.0f;               // placed: metres from one to the next; bent: share of a piece that is left out
    double clipFrom = 0.0;              // shares of the line's length
    double clipTo = 1.0;
    bool useLastPart = false; // place one at the very end, too, unless the last one is within 0.1 % of it, not 10 %
    engine::Vector2 offset;   // metres to the right and up
    RECORD(SplineMeshChannel, name, type, mesh, count, spacing, clipFrom, clipTo, useLastPart, offset)
};

struct SplineMeshFault {
    int channel = 0;
    double clipFrom = 0.0, clipTo = 0.0;
    double failedPercent = 0.0; // share of the line
    std::string reason;
};

struct SplineMeshBuild {
    engine::MeshData mesh;
    std::vector<SplineMeshFault> faults; // the rest is built all the same

    static SplineMeshBuild Make(const engine::Spline* spline, std::span<const SplineMeshChannel> channels);
};

} // namespace world
