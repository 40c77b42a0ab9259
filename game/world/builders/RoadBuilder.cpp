/*
 * Turns the edge line of a road into the mesh of a kerb, a pavement and its back edge. The line
 * becomes frames that hold a position, a direction to the right and the distance so far; frames
 * that a straight stretch doesn't need are dropped. Three profiles are then swept along the same
 * frames into one mesh, each with its own surface and texture scale.
 */
#include "game/world/builders/RoadBuilder.h"

#include "game/world/builders/Surfaces.h"

#include <algorithm>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::SweepFrame;
using engine::Vector2;
using engine::Vector3;

namespace {

// The direction at a point comes from its two neighbours, or from one at the ends. The path needs
// at least two points, and neighbours must lie apart as seen from above, or `right` has no
// direction.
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
    // The lower bound keeps the division finite when frames coincide.
    const float share = (frame.distance - before.distance) / std::max(after.distance - before.distance, 1e-3f);
    const Vector3 off = frame.position - Lerp(before.position, after.position, share);
    // The directions must agree too, to about 0.17 degrees, or a bend would lose its shape.
    const Vector3 turn = frame.right - Lerp(before.right, after.right, share);
    return off.SquareLength() < least * least && turn.SquareLength() < least * least;
}

// Leaves out those that change nothing, as on straight stretches.
std::vector<SweepFrame> Thin(const std::vector<SweepFrame>& frames) {
    constexpr std::size_t most = 8; // that become one
    std::vector<SweepFrame> kept;
    // Stretches each piece as far as every frame skipped still fits, and always keeps the first
    // and last frame. Ten frames in a straight line leave 0, 8 and 9.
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
    // Only the vertices added by this call are scaled, as earlier strips in the mesh have sizes of
    // their own.
    const std::size_t first = mesh.vertices.size();
    mesh.AddSweep(profile, frames, Coat(surface, paint));
    for (std::size_t i = first; i < mesh.vertices.size(); ++i) {
        mesh.vertices[i].uv = mesh.vertices[i].uv * (1 / size);
    }
}

} // namespace

MeshData BuildPavement(const EdgePath& path, float width) {
    constexpr float pavementHeight = 0.19f; // above the asphalt, at its back
    constexpr Vector2 kerb[] = {{-0.03f, -0.1f}, {0.02f, 0.155f}, {0.05f, 0.165f}, {0.20f, 0.165f}};
    // The paving starts 5 mm below the kerb's top and rises to the back; `width` must exceed 0.20.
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
