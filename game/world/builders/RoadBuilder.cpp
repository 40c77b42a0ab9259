#include "game/world/builders/RoadBuilder.h"

#include "game/world/builders/Surfaces.h"

#include <algorithm>
#include <set>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::SweepFrame;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float rowLength = 4.0f;
constexpr float bayRamp = 12.0f;

RoadPaint FindPaint(const Road& road, float distance) {
    for (const RoadMarking& marking : road.markings) {
        if (distance >= marking.from && distance < marking.to) {
            return marking.paint;
        }
    }
    return RoadPaint::Dashed;
}

std::vector<SweepFrame> MakeFrames(const EdgePath& path) {
    std::vector<SweepFrame> frames;
    float distance = 0.0f;
    for (std::size_t i = 0; i < path.size(); ++i) {
        const Vector3 before = path[i == 0 ? 0 : i - 1];
        const Vector3 after = path[std::min(i + 1, path.size() - 1)];
        distance += engine::Distance(before, path[i]);
        frames.push_back({path[i], Cross(Vector3::Up(), after - before).Normalized(), Vector3::Up(), distance});
    }
    return frames;
}

// Whether a frame lies where it would lie without it.
bool IsBetween(const SweepFrame& frame, const SweepFrame& before, const SweepFrame& after) {
    constexpr float least = 0.003f; // metres
    const float share = (frame.distance - before.distance) / std::max(after.distance - before.distance, 1e-3f);
    const Vector3 off = frame.position - Lerp(before.position, after.position, share);
    const Vector3 turn = frame.right - Lerp(before.right, after.right, share);
    return off.SquareLength() < least * least && turn.SquareLength() < least * least;
}

// Leaves out those that change nothing, as on straight stretches.
std::vector<SweepFrame> Thin(const std::vector<SweepFrame>& frames) {
    constexpr std::size_t most = 8; // that become one
    std::vector<SweepFrame> kept;
    for (std::size_t from = 0; from < frames.size();) {
        kept.push_back(frames[from]);
        std::size_t to = from + 1;
        const auto isStraightTo = [&](std::size_t next) {
            return std::all_of(frames.begin() + static_cast<std::ptrdiff_t>(from) + 1,
                               frames.begin() + static_cast<std::ptrdiff_t>(next),
                               [&](const SweepFrame& frame) { return IsBetween(frame, frames[from], frames[next]); });
        };
        while (to + 1 < frames.size() && to - from < most && isStraightTo(to + 1)) {
            ++to;
        }
        from = to;
    }
    return kept;
}

// Sweeps a part of the profile; its surface repeats along the path, not along the axes of the world.
void AddStrip(MeshData& mesh, std::span<const Vector2> profile, std::span<const SweepFrame> frames, Surface surface,
              Color paint, float size) {
    const std::size_t first = mesh.vertices.size();
    mesh.AddSweep(profile, frames, Coat(surface, paint));
    for (std::size_t i = first; i < mesh.vertices.size(); ++i) {
        mesh.vertices[i].uv = mesh.vertices[i].uv * (1 / size);
    }
}

} // namespace

float Road::GetEdge(float distance, float side) const {
    float edge = curve.At(distance).width * 0.5f;
    for (const RoadBay& bay : bays) {
        if (bay.side == side) {
            const float in = engine::SmoothStep(0, 1, (distance - bay.from + bayRamp) / bayRamp);
            const float out = engine::SmoothStep(0, 1, (bay.to + bayRamp - distance) / bayRamp);
            edge += bay.depth * std::min(in, out);
        }
    }
    return edge;
}

MeshData BuildRoadSurface(const Road& road, float from, float to) {
    std::set<float> cuts{from, to};
    for (float distance = std::ceil(from / rowLength) * rowLength; distance < to; distance += rowLength) {
        cuts.insert(distance);
    }
    for (const RoadMarking& marking : road.markings) {
        for (float end : {marking.from, marking.to}) {
            if (end > from && end < to) {
                cuts.insert(end);
            }
        }
    }
    MeshData mesh;
    const auto addRow = [&](float distance, Color color) {
        const RoadPoint point = road.curve.At(distance);
        for (float side : {-1.0f, 1.0f}) {
            const float across = side * road.GetEdge(distance, side);
            mesh.AddVertex({point.Beside(across), point.up, {across, distance}, color});
        }
    };
    for (auto cut = cuts.begin(); std::next(cut) != cuts.end(); ++cut) {
        const float near = *cut;
        const float far = *std::next(cut);
        const Color color = Color::White().WithAlpha(static_cast<float>(FindPaint(road, (near + far) * 0.5f)) / 255.0f);
        const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
        addRow(near, color);
        addRow(far, color);
        mesh.AddTriangle(first, first + 2, first + 3);
        mesh.AddTriangle(first, first + 3, first + 1);
    }
    return mesh;
}

EdgePath FollowEdge(const Road& road, float side, float from, float to) {
    EdgePath path;
    const int steps = std::max(1, engine::CeilToInt(std::fabs(to - from) / rowLength));
    for (int step = 0; step <= steps; ++step) {
        const float share = static_cast<float>(step) / static_cast<float>(steps);
        const float distance = side > 0 ? engine::Lerp(from, to, share) : engine::Lerp(to, from, share);
        path.push_back(road.curve.At(distance).Beside(side * road.GetEdge(distance, side)));
    }
    return path;
}

RoundedCorner MakeCorner(const EdgePath& path, const EdgePath& next) {
    const Vector3 start = path.back();
    const Vector3 end = next.front();
    const Vector3 in = (start - path[path.size() - 2]).Normalized();
    const Vector3 out = (next[1] - end).Normalized();
    // Where the two edges would meet, seen from above.
    const float turn = in.x * out.z - in.z * out.x;
    const float along = ((end.x - start.x) * out.z - (end.z - start.z) * out.x) / turn;
    RoundedCorner corner;
    corner.corner = start + in * along;
    corner.corner.y = (start.y + end.y) * 0.5f;
    constexpr int steps = 8;
    for (int step = 0; step <= steps; ++step) {
        const float share = static_cast<float>(step) / steps;
        corner.bend.push_back(Lerp(Lerp(start, corner.corner, share), Lerp(corner.corner, end, share), share));
    }
    return corner;
}

void AddCornerAsphalt(MeshData& mesh, const RoundedCorner& corner) {
    const Color bare = Color::White().WithAlpha(static_cast<float>(RoadPaint::Bare) / 255.0f);
    const auto add = [&](Vector3 position) {
        return mesh.AddVertex({position, Vector3::Up(), {0, position.z}, bare}); // as worn as the middle of a road
    };
    const std::uint32_t middle = add(corner.corner);
    std::uint32_t before = add(corner.bend.front());
    for (std::size_t i = 1; i < corner.bend.size(); ++i) {
        const std::uint32_t point = add(corner.bend[i]);
        mesh.AddTriangle(middle, point, before);
        before = point;
    }
}

MeshData BuildPavement(const EdgePath& path, float width) {
    constexpr Vector2 kerb[] = {{-0.03f, -0.1f}, {0.02f, 0.155f}, {0.05f, 0.165f}, {0.20f, 0.165f}};
    const Vector2 walk[] = {{0.20f, 0.16f}, {width, pavementHeight}};
    const Vector2 back[] = {{width, pavementHeight}, {width + 0.12f, pavementHeight}, {width + 0.12f, -0.4f}};
    const std::vector<SweepFrame> frames = Thin(MakeFrames(path));
    MeshData mesh;
    AddStrip(mesh, kerb, frames, Surface::Kerb, Color::White(), 2.0f);
    AddStrip(mesh, walk, frames, Surface::Paving, Color::White(), GetSurfaceSize(Surface::Paving));
    AddStrip(mesh, back, frames, Surface::Concrete, Color::White(), GetSurfaceSize(Surface::Concrete));
    return mesh;
}

} // namespace world
