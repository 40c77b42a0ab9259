#include "game/world/tiles/building/TileSurfaces.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

using Outline = std::vector<Vector2>;

void AddArc(Outline& outline, Vector2 center, Vector2 from, Vector2 to) {
    constexpr int steps = 10; // as many as kerbs have
    for (int step = 0; step <= steps; ++step) {
        const float angle = 0.5f * engine::pi * static_cast<float>(step) / steps;
        outline.push_back(center + (from - center) * std::cos(angle) + (to - center) * std::sin(angle));
    }
}

// What is seen whole from `center`, in rings, so that it follows the heights of the road.
void AddPatch(MeshData& mesh, const TilePlan& plan, Vector2 center, const Outline& outline) {
    constexpr int rings = 4;
    const Color bare = Color::White().WithAlpha(static_cast<float>(RoadPaint::Bare) / 255.0f);
    std::vector<std::uint32_t> before;
    for (int ring = 0; ring <= rings; ++ring) {
        std::vector<std::uint32_t> points;
        for (const Vector2& point : outline) {
            const Vector2 place = Lerp(center, point, static_cast<float>(ring) / rings);
            points.push_back(mesh.AddVertex({plan.Lift(place), Vector3::Up(), {1.7f, place.y}, bare}));
        }
        for (std::size_t i = 0; !before.empty() && i < outline.size(); ++i) {
            const std::size_t next = (i + 1) % outline.size();
            mesh.AddTriangle(before[i], points[i], points[next]);
            if (ring > 1) {
                mesh.AddTriangle(before[i], points[next], before[next]);
            }
        }
        before = std::move(points);
    }
}

void AddCrossing(MeshData& mesh, const TilePlan& plan, const PlannedCrossing& crossing) {
    const CurvePoint middle = plan.GetRoad(crossing.roads[0]).curve.At(crossing.at[0]);
    const float near = crossing.reach - crossingCorner;
    Outline outline;
    Vector2 f = middle.forward, r = middle.right;
    for (int arm = 0; arm < 4; ++arm) {
        outline.push_back(middle.place + f * crossing.reach); // below the median
        AddArc(outline, middle.place + (f + r) * crossing.reach, middle.place + f * crossing.reach + r * near,
               middle.place + f * near + r * crossing.reach);
        f = std::exchange(r, f * -1);
    }
    AddPatch(mesh, plan, middle.place, outline);
}

void AddMouth(MeshData& mesh, const TilePlan& plan, const PlannedMouth& mouth) {
    const PlannedRoad& trunk = plan.GetRoad(mouth.trunk);
    const CurvePoint middle = trunk.curve.At(mouth.at);
    const Vector2 out = middle.right * mouth.side, along = middle.forward * mouth.side;
    const Vector2 base = middle.place + out * trunkSection.GetEdge(), depth = out * mouthCorner;
    const float reach = mouth.halfWidth + mouthCorner;
    std::vector<float> rows; // of the road beside it, against `along`
    for (float row : trunk.rows) {
        if (std::fabs(row - mouth.at) < reach - 0.01f) {
            rows.push_back((row - mouth.at) * mouth.side);
        }
    }
    std::sort(rows.rbegin(), rows.rend());
    Outline outline;
    const auto follow = [&](float from, float to) {
        for (float row : rows) {
            if (row > from && row < to) {
                outline.push_back(base + along * row);
            }
        }
    };
    outline.push_back(base);
    follow(-reach, -0.01f);
    AddArc(outline, base - along * reach + depth, base - along * reach, base - along * mouth.halfWidth + depth);
    AddArc(outline, base + along * reach + depth, base + along * mouth.halfWidth + depth, base + along * reach);
    follow(0.01f, reach);
    AddPatch(mesh, plan, base + depth * 0.3f, outline);
}

// Whichever way an outline ran.
void FaceUp(MeshData& mesh) {
    std::vector<std::uint32_t>& corners = mesh.submeshes[0];
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Vector3 a = mesh.vertices[corners[i]].position;
        const Vector3 b = mesh.vertices[corners[i + 1]].position, c = mesh.vertices[corners[i + 2]].position;
        if (Cross(b - a, c - a).y < 0) {
            std::swap(corners[i + 1], corners[i + 2]);
        }
    }
}

} // namespace

MeshData BuildJunctions(const TilePlan& plan) {
    MeshData mesh;
    for (const PlannedCrossing& crossing : plan.crossings) {
        AddCrossing(mesh, plan, crossing);
    }
    for (const PlannedMouth& mouth : plan.mouths) {
        AddMouth(mesh, plan, mouth);
    }
    if (!mesh.submeshes.empty()) {
        FaceUp(mesh);
    }
    return mesh;
}

} // namespace world
