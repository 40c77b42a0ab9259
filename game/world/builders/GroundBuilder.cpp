/*
 * Turns functions of height, cover and clearance into a mesh. BuildGround first samples them on a
 * regular grid of vertices, then makes two triangles of each cell and cuts them where the
 * clearance falls below 0. Cells in which the cut would not be straight are divided further before
 * that. At last the outer edges get skirts. The grid's vertices must come first in the mesh, since
 * cells and skirts find them by row and column; cuts, pieces and skirts only append.
 */
#include "game/world/builders/GroundBuilder.h"

#include <algorithm>

namespace world {

using engine::MeshData;
using engine::Vector3;
using engine::Vertex;

namespace {

// A vertex of the mesh, by its index, with the clearance there. The index stays valid while the
// mesh grows, which a reference would not.
struct Corner {
    std::uint32_t vertex;
    float clearance;
};

// Mixes each field, so that a cut changes neither shading nor cover along the edge. A mix of two
// unit normals is shorter than 1, hence Normalized.
Vertex Between(const Vertex& a, const Vertex& b, float share) {
    return {Lerp(a.position, b.position, share), Lerp(a.normal, b.normal, share).Normalized(), Lerp(a.uv, b.uv, share),
            Lerp(a.color, b.color, share)};
}

// Lets the edge from `a` to `b` hang down. Seen from outside, a is on the left.
void AddSkirt(MeshData& mesh, const Corner& a, const Corner& b, float depth) {
    // One end on pavement is enough to leave out the whole skirt. The ends of a cut have a
    // clearance of 0 and pass.
    if (a.clearance < 0 || b.clearance < 0) {
        return;
    }
    const auto lower = [&](std::uint32_t vertex) {
        // A copy, as AddVertex may move the array. It keeps normal and colour, so the skirt is
        // shaded like the ground above it.
        Vertex hanging = mesh.vertices[vertex];
        hanging.position.y -= depth;
        return mesh.AddVertex(hanging);
    };
    const std::uint32_t lowA = lower(a.vertex);
    const std::uint32_t lowB = lower(b.vertex);
    mesh.AddTriangle(lowA, a.vertex, b.vertex);
    mesh.AddTriangle(lowA, b.vertex, lowB);
}

// Adds the part of a triangle where the clearance is above 0. Below a cliff it may rise before the pavement ends: its
// edge hangs down there, or one would see through below it.
void AddClipped(MeshData& mesh, const GroundPlan& plan, const Corner (&corners)[3]) {
    // Walks around the triangle and collects the corners that stay and the points where an edge
    // crosses 0. This gives no points, three or four, in the order of the corners, so the fan
    // below faces the same way as the whole triangle.
    std::vector<std::uint32_t> outline;
    Corner cut[2]{}; // seen from what is paved, the first is on the right
    float rise = 0;
    for (int i = 0; i < 3; ++i) {
        const Corner& from = corners[i];
        const Corner& to = corners[(i + 1) % 3];
        if (from.clearance >= 0) {
            outline.push_back(from.vertex);
        }
        if ((from.clearance >= 0) != (to.clearance >= 0)) {
            // The signs differ here, so the divisor is not 0. From 3 to -1 the share is 3 / 4: the
            // cut lies three quarters along the edge.
            const float share = from.clearance / (from.clearance - to.clearance);
            const Vertex end = Between(mesh.vertices[from.vertex], mesh.vertices[to.vertex], share);
            outline.push_back(mesh.AddVertex(end));
            // The first is where the outline leaves the ground, the second where it comes back.
            cut[from.clearance >= 0 ? 0 : 1].vertex = outline.back();
            // The cut lies on the straight edge of a cell, which may be well above the true height
            // at that place. The larger gap of the two ends counts.
            rise = std::max(rise, end.position.y - plan.height(end.position.x, end.position.z));
        }
    }
    for (std::size_t i = 2; i < outline.size(); ++i) {
        mesh.AddTriangle(outline[0], outline[i - 1], outline[i]);
    }
    constexpr float unseen = 0.03f; // metres
    if (rise > unseen) {
        // Goes 3 cm deeper than the larger gap, so that it ends below the true ground at both
        // ends: a gap of 0.5 m gives a skirt of 0.53.
        AddSkirt(mesh, cut[1], cut[0], rise + unseen);
    }
}

// Whether the outline of what is paved is no straight line in this cell, as at corners and ends.
bool IsBent(const MeshData& mesh, const GroundPlan& plan, const Corner (&corners)[4]) {
    const auto [nearest, farthest] =
        std::minmax({corners[0].clearance, corners[1].clearance, corners[2].clearance, corners[3].clearance});
    // Farther than a cell from the outline on either side, the sample in the middle is not worth
    // its cost.
    if (nearest > plan.cellSize || farthest < -plan.cellSize) {
        return false;
    }
    const Vector3 middle =
        (mesh.vertices[corners[0].vertex].position + mesh.vertices[corners[2].vertex].position) * 0.5f;
    // Along a straight outline the clearance changes evenly, and the middle has the mean of the
    // corners: 4, 4, -4 and -4 give 0. A middle that is off by more than 0.25 m tells of a bend.
    const float expected =
        (corners[0].clearance + corners[1].clearance + corners[2].clearance + corners[3].clearance) * 0.25f;
    return std::fabs(plan.clearance(middle.x, middle.z) - expected) > 0.25f;
}

// Such a cell, in pieces small enough to follow the outline. The pieces lie on the
// cell's own corners, so that they fit to its neighbours.
void AddFineCell(MeshData& mesh, const GroundPlan& plan, const Corner (&corners)[4]) {
    constexpr int pieces = 4;
    Corner fine[pieces + 1][pieces + 1];
    for (int row = 0; row <= pieces; ++row) {
        for (int column = 0; column <= pieces; ++column) {
            const float right = static_cast<float>(column) / pieces;
            const float up = static_cast<float>(row) / pieces;
            // Heights are mixed from the four corners and not asked of the plan. Points on the
            // border thus stay on the straight edge that an undivided neighbour has, and no crack
            // opens. Only the clearance is sampled anew.
            const Vertex left = Between(mesh.vertices[corners[0].vertex], mesh.vertices[corners[1].vertex], up);
            const Vertex other = Between(mesh.vertices[corners[3].vertex], mesh.vertices[corners[2].vertex], up);
            const Vertex middle = Between(left, other, right);
            fine[row][column] = {mesh.AddVertex(middle), plan.clearance(middle.position.x, middle.position.z)};
        }
    }
    for (int row = 0; row < pieces; ++row) {
        for (int column = 0; column < pieces; ++column) {
            AddClipped(mesh, plan, {fine[row][column], fine[row + 1][column], fine[row + 1][column + 1]});
            AddClipped(mesh, plan, {fine[row][column], fine[row + 1][column + 1], fine[row][column + 1]});
        }
    }
}

} // namespace

MeshData BuildGround(const GroundPlan& plan) {
    // Rounded up, so that cells are at most cellSize wide, and stretched to end exactly at the
    // border: 100 m at 8 m give 13 columns of 7.7 m. cellSize must be above 0.
    const int columns = std::max(1, engine::CeilToInt((plan.high.x - plan.low.x) / plan.cellSize));
    const int rows = std::max(1, engine::CeilToInt((plan.high.y - plan.low.y) / plan.cellSize));
    MeshData mesh;
    std::vector<float> clearances;
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column) {
            const float x =
                engine::Lerp(plan.low.x, plan.high.x, static_cast<float>(column) / static_cast<float>(columns));
            const float z = engine::Lerp(plan.low.y, plan.high.y, static_cast<float>(row) / static_cast<float>(rows));
            constexpr float reach = 2.0f;
            // The slope over 4 m around the point: ground that rises 1 m along x over that length
            // gives (-1, 4, 0). As it comes from the plan and not from the triangles, meshes that
            // meet get the same normal at their border. The plan must therefore answer 2 m beyond
            // its own bounds too.
            const Vector3 normal{plan.height(x - reach, z) - plan.height(x + reach, z), 2 * reach,
                                 plan.height(x, z - reach) - plan.height(x, z + reach)};
            mesh.AddVertex({{x, plan.height(x, z), z}, normal.Normalized(), {}, plan.cover(x, z)});
            // Open land gets 1 everywhere, so nothing is cut there.
            clearances.push_back(plan.clearance ? plan.clearance(x, z) : 1.0f);
        }
    }
    const auto cornerAt = [&](int column, int row) {
        const auto vertex = static_cast<std::uint32_t>(row * (columns + 1) + column);
        return Corner{vertex, clearances[vertex]};
    };
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const Corner a = cornerAt(column, row);
            const Corner b = cornerAt(column, row + 1);
            const Corner c = cornerAt(column + 1, row + 1);
            const Corner d = cornerAt(column + 1, row);
            // The test for a clearance must come first, since IsBent calls it, and an empty
            // function would throw.
            if (plan.clearance && IsBent(mesh, plan, {a, b, c, d})) {
                AddFineCell(mesh, plan, {a, b, c, d});
                continue;
            }
            AddClipped(mesh, plan, {a, b, c});
            AddClipped(mesh, plan, {a, c, d});
        }
    }
    // Each side runs so that its first corner is on the left for someone outside; the other way
    // round the skirts would face inwards.
    if (plan.skirt > 0) {
        for (int column = 0; column < columns; ++column) {
            AddSkirt(mesh, cornerAt(column, 0), cornerAt(column + 1, 0), plan.skirt);
            AddSkirt(mesh, cornerAt(column + 1, rows), cornerAt(column, rows), plan.skirt);
        }
        for (int row = 0; row < rows; ++row) {
            AddSkirt(mesh, cornerAt(0, row + 1), cornerAt(0, row), plan.skirt);
            AddSkirt(mesh, cornerAt(columns, row), cornerAt(columns, row + 1), plan.skirt);
        }
    }
    return mesh;
}

} // namespace world
