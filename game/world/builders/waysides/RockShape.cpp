/*
 * Grows a rock as a grid of rings bent by noise, then cuts it into flat facets. BuildRock climbs
 * from foot to top, four rings to a bed, and uses one broad noise to choose between wall and scree
 * and a fine one to roughen and shade. It joins the rings and a middle point into triangles and
 * passes that mesh to CutFacets, which gives each triangle corners of its own.
 */
#include "game/world/builders/waysides/RockShape.h"

#include "engine/maths/Noise.h"
#include "game/world/builders/waysides/WaysideParts.h"

#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::SmoothNoise;
using engine::Vector2;
using engine::Vector3;

// Rock breaks in flat faces.
static MeshData CutFacets(const MeshData& smooth) {
    MeshData mesh;
    const std::vector<std::uint32_t>& corners = smooth.submeshes[0];
    // The test on i + 2 leaves out an incomplete triple at the end and copes with an empty list.
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        std::uint32_t first = 0;
        for (std::size_t corner = i; corner < i + 3; ++corner) {
            // Taking off the corner's place gives the same first index each time: 6, 7, 8 less 0,
            // 1, 2 is 6.
            first = mesh.AddVertex(smooth.vertices[corners[corner]]) - static_cast<std::uint32_t>(corner - i);
        }
        mesh.AddTriangle(first, first + 1, first + 2);
    }
    // As no triangles share a vertex, each normal comes from a single face and the edges stay
    // sharp.
    mesh.RecalculateNormals();
    return mesh;
}

MeshData BuildRock(const RockPlan& plan) {
    constexpr int rowsEach = 4; // foot of a wall, its top, and two on the slope above it
    // Shares of a bed's height and of its step inwards. The wall climbs half the height while
    // moving in by only a tenth.
    constexpr float ups[rowsEach] = {0, 0.5f, 0.64f, 0.84f}, ins[rowsEach] = {0, 0.1f, 0.4f, 0.72f};
    const Color rock = Paint(plan.rock), scree = Paint(plan.scree);
    // The plan needs at least one bed and one side, as both are divided by below.
    const int rows = rowsEach * plan.beds;
    MeshData mesh;
    for (int row = 0; row <= rows; ++row) {
        const int part = row % rowsEach;
        const float size = 1.0f / static_cast<float>(plan.beds), bed = static_cast<float>(row / rowsEach) * size;
        for (int i = 0; i <= plan.sides; ++i) {
            // The last column wraps to angle 0 and repeats the first exactly, so the seam closes.
            const float angle = 2 * engine::pi * static_cast<float>(i % plan.sides) / static_cast<float>(plan.sides);
            const Vector2 way{std::cos(angle), std::sin(angle)};
            // Sampled by bed, not by row, so that all rings of one wall agree on whether it is
            // rock or scree.
            const float broad = SmoothNoise(way * 1.7f + Vector2{3, bed * 1.5f}, plan.seed);
            const float fine = SmoothNoise(way * 7.0f + Vector2{static_cast<float>(row) * 0.7f, 9}, plan.seed + 1);
            // Here and there scree hides the wall.
            const float steep = engine::SmoothStep(0, 1, (broad - 0.3f) * 4);
            // Where steep is 0, the ring moves in about as fast as it climbs, an even slope. Where
            // it is 1, the wall's profile applies: its top has moved in by 0.1 instead of 0.5.
            const float share = engine::Lerp(ups[part] * 0.9f + 0.05f, ins[part], steep);
            // Runs from about 1 at the foot to exactly 0 on the last ring, which belongs to no bed
            // and so takes no share.
            const float out = 1 - bed - size * (row == rows ? 0 : share);
            // The foot is sunk by 0.14 of the height and gets no noise, so its edge stays under
            // the ground.
            const float up = row == 0 ? -0.14f : bed + size * ups[part] + 0.05f * (fine - 0.5f);
            const float reach = (plan.top + (plan.radius - plan.top) * out) *
                                (1 + ((broad - 0.5f) * 0.7f + (fine - 0.5f) * 0.3f) * std::min(1.0f, 0.3f + out));
            const bool isWall = part == 1 || (part == 0 && row > 0 && row < rows);
            const Color paint =
                Lerp(scree, rock, isWall ? 0.3f + 0.7f * steep : 0.1f) * engine::Lerp(0.74f, 1.06f, fine);
            mesh.AddVertex({{way.x * reach, plan.height * (row == rows ? 1.0f : up), way.y * reach},
                            Vector3::Up(),
                            {},
                            paint.WithAlpha(rock.a)});
        }
    }
    const std::uint32_t middle = mesh.AddVertex({{0, plan.height * 1.03f, 0}, Vector3::Up(), {}, scree});
    // Rows are sides + 1 long because of the repeated column, so i + 1 never needs to wrap.
    const auto at = [&](int row, int i) { return static_cast<std::uint32_t>(row * (plan.sides + 1) + i); };
    for (int i = 0; i < plan.sides; ++i) {
        for (int row = 0; row < rows; ++row) {
            mesh.AddTriangle(at(row, i), at(row + 1, i), at(row + 1, i + 1));
            mesh.AddTriangle(at(row, i), at(row + 1, i + 1), at(row, i + 1));
        }
        mesh.AddTriangle(at(rows, i), middle, at(rows, i + 1));
    }
    return CutFacets(mesh);
}

} // namespace world
