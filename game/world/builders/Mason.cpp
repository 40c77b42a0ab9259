/*
 * Builds the meshes of one house from walls, boxes, sheets, signs and lathed pieces. A part goes
 * into every level that is to show it, and parts that matter for the shadow also go into a coarser
 * mesh of their own. Coat joins surface and paint in one Color, which the vertices carry until
 * Finish lays the surfaces. Finish comes last and once, because it moves the meshes out.
 */
#include "game/world/builders/Mason.h"

#include <algorithm>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

// A rectangle on a wall's face, `out` metres before it.
void AddPatch(MeshData& mesh, const Wall& wall, float left, float bottom, float right, float top, float out,
              Color coat) {
    // Callers rely on this. An opening at the very edge of a wall leaves a strip of width 0;
    // overlapping openings, or a wall narrower than both shadow insets, give a negative width.
    if (right - left < 1e-3f || top - bottom < 1e-3f) {
        return;
    }
    mesh.AddQuad(wall.At(left, bottom, out), wall.At(left, top, out), wall.At(right, top, out),
                 wall.At(right, bottom, out), coat);
}

// A box that stands out of a wall; its back isn't built.
void AddLedge(MeshData& mesh, const Wall& wall, float left, float bottom, float width, float height, float out,
              Color coat) {
    const Vector3 near[] = {wall.At(left, bottom, out), wall.At(left, bottom + height, out),
                            wall.At(left + width, bottom + height, out), wall.At(left + width, bottom, out)};
    // Leads from the front edge straight back to the wall's face, where the four narrow sides end.
    const Vector3 back = wall.GetOutside() * -out;
    mesh.AddQuad(near[0], near[1], near[2], near[3], coat);
    mesh.AddQuad(near[1], near[1] + back, near[2] + back, near[2], coat);
    mesh.AddQuad(near[0] + back, near[0], near[3], near[3] + back, coat);
    mesh.AddQuad(near[0] + back, near[1] + back, near[1], near[0], coat);
    mesh.AddQuad(near[3], near[2], near[2] + back, near[3] + back, coat);
}

constexpr float hoodReach = 0.45f;
// The shadow's wall lies this far behind the face and also stops this far short of both ends, so
// the shadow walls of a rectangular house still meet at its corners.
constexpr float shadowInset = 0.65f;
constexpr float closedInset = 0.7f; // behind all windows

// Seen from afar a hood is its top and its front edge.
void AddHoodTop(MeshData& mesh, const Wall& wall, const Opening& opening) {
    // These edges repeat those of the ledge in AddOpening: 0.15 m wider at each side, from 0.05 to
    // 0.14 m above the opening. Change both together, or hoods jump when the level changes.
    const float left = opening.left - 0.15f;
    const float right = opening.left + opening.width + 0.15f;
    const float top = opening.bottom + opening.height + 0.14f;
    mesh.AddQuad(wall.At(left, top, hoodReach), wall.At(left, top), wall.At(right, top), wall.At(right, top, hoodReach),
                 wall.trim);
    AddPatch(mesh, wall, left, top - 0.09f, right, top, hoodReach, wall.trim);
}

} // namespace

// `right` must be level and of length 1, or widths and depths come out wrong. With right = -x,
// GetOutside gives +z, so At(2, 1, 0.5) lies 2 m towards -x, 1 m up and 0.5 m towards +z from the
// corner.
Vector3 Wall::At(float along, float up, float out) const {
    return corner + right * along + Vector3::Up() * up + GetOutside() * out;
}

void Mason::AddWall(const Wall& wall) {
    AddNearWall(wall);
    MeshData& middle = GetLevel(Detail::Middle);
    AddPatch(middle, wall, 0, 0, wall.width, wall.height, 0, wall.coat);
    for (const Opening& opening : wall.openings) {
        // The wall isn't cut at this level, so panels stand 3 cm before it; in the same plane the
        // two would flicker.
        AddPatch(middle, wall, opening.left, opening.bottom, opening.left + opening.width,
                 opening.bottom + opening.height, 0.03f, Coat(opening.panel, opening.paint));
        if (opening.hasHood) {
            AddHoodTop(middle, wall, opening);
            AddHoodTop(_shadow, wall, opening);
        }
    }
    // Behind the deepest panels, or the wall would throw its own shadow into its openings.
    AddPatch(_shadow, wall, shadowInset, 0, wall.width - shadowInset, wall.height, -shadowInset, wall.coat);
    // Without walls Finish hands over no shadow mesh, and ModelAsset then lets the levels cast
    // their own shadows.
    _hasWalls = true;
}

void Mason::AddFarWalls(float width, float depth, float bottom, float height, Color paint, Surface picture,
                        int floors) {
    // Each call replaces the core, and the new one reaches from the footing up to the top of these
    // floors. That is why the upper floors, which aren't larger, come last: their outline also
    // fits inside the floors below. A house 8 m wide gets a core from -3.3 to 3.3.
    const Vector2 half{width * 0.5f - closedInset, depth * 0.5f - closedInset};
    _core = engine::Bounds::FromMinMax({-half.x, -footing, -half.y}, {half.x, bottom + height, half.y});
    for (MeshData* mesh : {&GetLevel(Detail::Far), &_distant}) {
        const std::size_t first = mesh->vertices.size();
        mesh->AddBox({0, bottom + height * 0.5f, 0}, {width, height, depth}, Coat(picture, paint), 0,
                     engine::BoxSides::around);
        // Starts at this call's own vertices, or the pictures of floors added earlier would be
        // repeated once more.
        for (std::size_t i = first; i < mesh->vertices.size(); ++i) {
            engine::Vertex& vertex = mesh->vertices[i];
            const float length = std::fabs(vertex.normal.x) > 0.5f ? depth : width;
            // One picture stands for about 3.1 m of wall: 10 m give 3.2, so 3 bays, and a short
            // side still gets one.
            const float bays = std::max(1.0f, std::round(length / 3.1f));
            vertex.uv = vertex.uv * Vector2{bays, static_cast<float>(floors)};
            if (picture == Surface::FarGround && vertex.normal.z < 0.5f) {
                vertex.color = Coat(Surface::FarUpper, paint); // shops are in front only
            }
        }
    }
}

void Mason::AddLid(float width, float depth, float height, Color coat) {
    constexpr float above = 1.45f; // a parapet, and something of what stands behind it
    _hasLid = true;
    // The box begins where the walls end: for a height of 9 m it reaches from 9 to 10.45 m.
    const Vector3 middle{0, height + above * 0.5f, 0}, size{width, above, depth};
    _distant.AddBox(middle, size, coat, 0, engine::BoxSides::around);
    _distant.AddBox(middle, size, Coat(Surface::Concrete), 0, engine::BoxSides::top);
}

// The wall is cut into bands at the lower and upper edges of its openings; in each band it fills what they leave.
void Mason::AddNearWall(const Wall& wall) {
    MeshData& mesh = GetLevel(Detail::Near);
    std::vector<Opening> openings = wall.openings;
    // From left to right, because `left` below moves along the band from one opening to the next.
    std::sort(openings.begin(), openings.end(), [](const Opening& a, const Opening& b) { return a.left < b.left; });
    std::vector<float> cuts{0, wall.height};
    for (const Opening& opening : openings) {
        cuts.push_back(opening.bottom);
        cuts.push_back(opening.bottom + opening.height);
    }
    std::sort(cuts.begin(), cuts.end());
    // A wall 6 m wide and 3 m high with a window at left 2, bottom 1, of 1.2 by 1.3 m, is cut at
    // 0, 1, 2.3 and 3. The middle band gets strips from 0 to 2 and from 3.2 to 6; the others are
    // filled whole. Windows that share a sill height give equal cuts, whose empty bands are
    // skipped.
    for (std::size_t i = 0; i + 1 < cuts.size(); ++i) {
        const float bottom = cuts[i];
        const float top = cuts[i + 1];
        if (top - bottom < 1e-3f) {
            continue;
        }
        float left = 0;
        for (const Opening& opening : openings) {
            // An edge of a band may also be the edge of an opening that ends there; its middle
            // tells clearly whether the opening crosses it.
            const float middle = (bottom + top) * 0.5f;
            if (middle < opening.bottom || middle > opening.bottom + opening.height) {
                continue;
            }
            AddPatch(mesh, wall, left, bottom, opening.left, top, 0, wall.coat);
            left = opening.left + opening.width;
        }
        AddPatch(mesh, wall, left, bottom, wall.width, top, 0, wall.coat);
    }
    float inset = closedInset;
    for (const Opening& opening : openings) {
        AddOpening(mesh, wall, opening);
        // Keeps the closing wall behind deep openings too: one of 1 m moves it to 1.05 m.
        inset = std::max(inset, opening.depth + 0.05f);
    }
    if (!openings.empty()) {
        // Where bands meet, a stray pixel may show what lies behind: let it be a wall too.
        AddPatch(mesh, wall, 0.02f, 0, wall.width - 0.02f, wall.height, -inset, wall.coat);
    }
}

void Mason::AddOpening(MeshData& mesh, const Wall& wall, const Opening& opening) {
    const float left = opening.left;
    const float right = left + opening.width;
    const float bottom = opening.bottom;
    const float top = bottom + opening.height;
    const float in = -opening.depth;
    AddPatch(mesh, wall, left, bottom, right, top, in, Coat(opening.panel, opening.paint));

    // The four sides of the hole are darker than the wall, but keep the alpha of its coat.
    const Color shade = (wall.coat * 0.8f).WithAlpha(wall.coat.a);
    mesh.AddQuad(wall.At(left, bottom, in), wall.At(left, bottom), wall.At(left, top), wall.At(left, top, in), shade);
    mesh.AddQuad(wall.At(right, bottom), wall.At(right, bottom, in), wall.At(right, top, in), wall.At(right, top),
                 shade);
    mesh.AddQuad(wall.At(left, top, in), wall.At(left, top), wall.At(right, top), wall.At(right, top, in), shade);
    mesh.AddQuad(wall.At(left, bottom), wall.At(left, bottom, in), wall.At(right, bottom, in), wall.At(right, bottom),
                 shade);
    // Doors and shop fronts near the ground get no sill, which would lie across the way in.
    if (opening.bottom > 0.3f) {
        AddLedge(mesh, wall, left - 0.08f, bottom - 0.08f, opening.width + 0.16f, 0.08f, 0.08f, wall.trim);
    }
    if (opening.hasHood) {
        AddLedge(mesh, wall, left - 0.15f, top + 0.05f, opening.width + 0.3f, 0.09f, hoodReach, wall.trim);
    }
}

void Mason::AddBox(Vector3 center, Vector3 size, Color coat, Detail last, int sides) {
    for (int level = 0; level <= static_cast<int>(last); ++level) {
        _levels[level].AddBox(center, size, coat, 0, sides);
    }
    // Parts that show only from near stay out of the shadow.
    if (last != Detail::Near) {
        _shadow.AddBox(center, size, coat, 0, sides & ~engine::BoxSides::bottom);
    }
}

void Mason::AddSheet(const Vector3 (&corners)[4], Color coat, Detail last) {
    const Color below = (coat * 0.7f).WithAlpha(coat.a);
    for (int level = 0; level <= static_cast<int>(last); ++level) {
        _levels[level].AddQuad(corners[0], corners[1], corners[2], corners[3], coat);
        _levels[level].AddQuad(corners[3], corners[2], corners[1], corners[0], below);
    }
    _shadow.AddQuad(corners[0], corners[1], corners[2], corners[3], coat);
}

void Mason::AddSignBoard(const Wall& wall, float left, float bottom, float width, float height, int board) {
    // The upper edge stands 0.18 m further out than the lower one, which turns the face down
    // towards the street.
    const Vector3 corners[] = {wall.At(left, bottom, 0.10f), wall.At(left, bottom + height, 0.28f),
                               wall.At(left + width, bottom + height, 0.28f), wall.At(left + width, bottom, 0.10f)};
    const Vector3 back = wall.GetOutside() * -0.1f;
    const Color iron = Coat(Surface::Metal, Color::FromHex(0x4A4C50));
    for (Detail detail : {Detail::Near, Detail::Middle}) {
        MeshData& mesh = GetLevel(detail);
        mesh.AddQuad(corners[0], corners[1], corners[2], corners[3], Coat(GetSignSurface(board)));
        // LayBoard is told only the mesh and the board, so it is called while the face is the last
        // quad, before the iron edges follow.
        LayBoard(mesh, board);
        mesh.AddQuad(corners[1], corners[1] + back, corners[2] + back, corners[2], iron);
        mesh.AddQuad(corners[0] + back, corners[0], corners[3], corners[3] + back, iron);
        mesh.AddQuad(corners[0] + back, corners[1] + back, corners[1], corners[0], iron);
        mesh.AddQuad(corners[3], corners[2], corners[2] + back, corners[3] + back, iron);
    }
}

void Mason::AddLathe(Vector3 center, std::span<const Vector2> profile, Color coat, Detail last) {
    for (int level = 0; level <= static_cast<int>(last); ++level) {
        _levels[level].AddLathe(center, profile, level == 0 ? 12 : 6, coat);
    }
    if (last != Detail::Near) {
        // The profile mustn't be empty. Of five points the shadow keeps the first, third and last.
        const Vector2 outline[] = {profile.front(), profile[profile.size() / 2], profile.back()};
        _shadow.AddLathe(center, outline, 6, coat);
    }
}

Model Mason::Finish() {
    const auto add = [this](MeshData& mesh) {
        for (engine::Vertex& vertex : mesh.vertices) {
            // Light rises from 0.68 at the ground and below it to 1 at 1.1 m; at 0.55 m it is
            // 0.84.
            const float light = 0.68f + 0.32f * engine::Clamp01(vertex.position.y / 1.1f);
            vertex.color = (vertex.color * light).WithAlpha(vertex.color.a);
        }
        LaySurfaces(mesh);
        mesh.core = _core;
        _model.levels.push_back(std::move(mesh));
    };
    std::ranges::for_each(_levels, add);
    if (_hasLid) {
        add(_distant);
    }
    if (_hasWalls) {
        _model.shadow = std::move(_shadow);
    }
    return std::move(_model);
}

} // namespace world
