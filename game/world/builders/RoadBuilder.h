#pragma once
// RoadBuilder: asphalt, kerbs and pavements along a RoadCurve.

#include "engine/core/Enum.h"
#include "engine/render/Mesh.h"
#include "game/world/builders/RoadCurve.h"

namespace world {

inline constexpr float laneWidth = 3.5f;       // metres
inline constexpr float pavementHeight = 0.19f; // above the asphalt, at its back

// StopLeft and StopRight: a stop line across the lane on that side. Hump: a striped one to slow down for. The others
// are for one side of a divided road. StopAll: a stop line across its lanes. Arrows: where its lanes lead to at a
// crossing. OpenEdge: broken where vehicles leave and join. YardEdge: a yard lies beyond it. Yard: the yard, with its
// bays.
GAME_ENUM(RoadPaint, int, Bare, Dashed, Solid, Crossing, StopLeft, StopRight, Hump, StopAll, Arrows, OpenEdge, YardEdge,
          Yard)

struct RoadMarking {
    float from = 0.0f; // metres along the road
    float to = 0.0f;
    RoadPaint paint = RoadPaint::Dashed;
};

// A place to pull over: the asphalt is wider by `depth` between `from` and `to`, with a ramp of 12 m at both ends.
struct RoadBay {
    float from = 0.0f;
    float to = 0.0f;
    float side = -1.0f; // -1 is left, 1 is right
    float depth = 2.8f;
};

struct Road {
    RoadCurve curve;
    std::vector<RoadBay> bays;
    std::vector<RoadMarking> markings; // by distance; dashed between them

    // Metres from the centre line to the edge of the asphalt.
    float GetEdge(float distance, float side) const;
};

// The asphalt from one distance to another. Uv is (metres right of the centre line, metres along it), alpha the paint.
engine::MeshData BuildRoadSurface(const Road& road, float from, float to);

// A line of points with the road on its left: a kerb and its pavement lie on its right.
using EdgePath = std::vector<engine::Vector3>;

// Along the edge of a road; on the left side it runs against the road's direction.
EdgePath FollowEdge(const Road& road, float side, float from, float to);

// Goes on from the end of `path` round a corner into `next`.
struct RoundedCorner {
    engine::Vector3 corner;
    std::vector<engine::Vector3> bend; // from the end of the first path to the start of the next
};

RoundedCorner MakeCorner(const EdgePath& path, const EdgePath& next);
// The asphalt between a corner and its bend.
void AddCornerAsphalt(engine::MeshData& mesh, const RoundedCorner& corner);

// Of the town's material.
engine::MeshData BuildPavement(const EdgePath& path, float width);

} // namespace world
