#include "game/world/tiles/building/TileSurfaces.h"

#include "engine/maths/Maths.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float slabHeight = 0.165f;

// A kerbed slab on the asphalt.
struct Slab {
    int road = 0;
    float from = 0.0f, to = 0.0f;     // metres along the road
    float inner = 0.0f, outer = 0.0f; // metres from its middle line
    Surface top = Surface::Turf;
    bool isRoundFrom = true, isRoundTo = true; // ends
};

class SlabBuilder {
public:
    SlabBuilder(IslandMeshes& meshes, const TilePlan& plan, const Slab& slab)
        : _mesh(meshes.kerbs), _earth(meshes.earth), _plan(plan), _slab(slab), _half((slab.outer - slab.inner) * 0.5f),
          _middle((slab.outer + slab.inner) * 0.5f), _crown(slab.top == Surface::Turf ? 0.08f : 0.0f),
          _tile(GetSurfaceSize(slab.top)) {}

    void Build() {
        const std::vector<Row> rows = MakeRows();
        for (std::size_t i = 0; i + 1 < rows.size(); ++i) {
            AddSide(rows[i], rows[i + 1], -1);
            AddSide(rows[i], rows[i + 1], 1);
        }
    }

private:
    struct Row {
        float distance, half;
    };

    struct Corner {
        Vector3 place;
        Vector2 uv;
    };

    // Half-widths follow a circle at round ends.
    std::vector<Row> MakeRows() const {
        constexpr int roundSteps = 5;
        std::vector<Row> rows;
        const auto addRound = [&](float end, float inwards, int i) {
            const float share = static_cast<float>(i) / roundSteps;
            rows.push_back(
                {end + inwards * _half * share, std::max(0.08f, _half * std::sqrt(1 - (1 - share) * (1 - share)))});
        };
        for (int i = 0; _slab.isRoundFrom && i < roundSteps; ++i) {
            addRound(_slab.from, 1, i);
        }
        const float start = _slab.from + (_slab.isRoundFrom ? _half : 0);
        const float end = _slab.to - (_slab.isRoundTo ? _half : 0);
        const int steps = std::max(2, engine::CeilToInt((_slab.to - _slab.from) / 6));
        for (int i = 0; i <= steps; ++i) {
            rows.push_back({engine::Lerp(start, end, static_cast<float>(i) / static_cast<float>(steps)), _half});
        }
        for (int i = roundSteps - 1; _slab.isRoundTo && i >= 0; --i) {
            addRound(_slab.to, -1, i);
        }
        return rows;
    }

    Vector3 At(const Row& row, float across, float up) const {
        return _plan.Beside(_slab.road, row.distance, _middle + across) + Vector3{0, up, 0};
    }

    // Seen from outside of the right side; the left one is its mirror image.
    void AddQuad(std::array<Corner, 4> corners, float side, Color color) {
        if (side < 0) {
            std::reverse(corners.begin(), corners.end());
        }
        _mesh.AddQuad(corners[0].place, corners[1].place, corners[2].place, corners[3].place, color);
        for (std::size_t i = 0; i < 4; ++i) {
            _mesh.vertices[_mesh.vertices.size() - 4 + i].uv = corners[i].uv;
        }
    }

    void AddSide(const Row& a, const Row& b, float side) {
        const auto edge = [&](const Row& row, float in, float up, float u) {
            return Corner{At(row, side * std::max(0.01f, row.half - in), up), {u, row.distance * 0.5f}};
        };
        const auto lay = [&](Vector3 place) { return Corner{place, {place.x / _tile, place.z / _tile}}; };
        const Color kerb = Coat(Surface::Kerb);
        const Corner footA = edge(a, 0, -0.1f, -0.015f), footB = edge(b, 0, -0.1f, -0.015f);
        const Corner topA = edge(a, 0.03f, slabHeight, 0.04f), topB = edge(b, 0.03f, slabHeight, 0.04f);
        const Corner backA = edge(a, 0.2f, slabHeight, 0.1f), backB = edge(b, 0.2f, slabHeight, 0.1f);
        AddQuad({footA, topA, topB, footB}, side, kerb);
        AddQuad({topA, backA, backB, topB}, side, kerb);
        const Vector3 crownA = At(a, 0, slabHeight + _crown), crownB = At(b, 0, slabHeight + _crown);
        if (_slab.top == Surface::Turf) {
            AddEarth({backA.place, crownA, crownB, backB.place}, side);
        } else {
            AddQuad({lay(backA.place), lay(crownA), lay(crownB), lay(backB.place)}, side, Coat(_slab.top));
        }
    }

    // As bare or green as the verge.
    void AddEarth(std::array<Vector3, 4> corners, float side) {
        constexpr Color cover{0.55f, 0, 0, 1}; // see GroundPlan
        if (side < 0) {
            std::reverse(corners.begin(), corners.end());
        }
        std::array<std::uint32_t, 4> vertices{};
        for (std::size_t i = 0; i < corners.size(); ++i) {
            vertices[i] = _earth.AddVertex({corners[i], Vector3::Up(), {}, cover});
        }
        _earth.AddTriangle(vertices[0], vertices[1], vertices[2]);
        _earth.AddTriangle(vertices[0], vertices[2], vertices[3]);
    }

    MeshData& _mesh;
    MeshData& _earth;
    const TilePlan& _plan;
    const Slab& _slab;
    const float _half, _middle, _crown, _tile;
};

} // namespace

IslandMeshes BuildIslands(const TilePlan& plan) {
    IslandMeshes meshes;
    for (int i = 0; i < static_cast<int>(plan.roads.size()); ++i) {
        const PlannedRoad& road = plan.GetRoad(i);
        if (!road.road.section.IsDivided()) {
            continue;
        }
        const float half = road.road.section.median;
        for (const auto& [from, to] : road.GetMedians()) {
            SlabBuilder(meshes, plan, {i, from, to, -half, half, Surface::Turf, from > 0, to < road.curve.GetLength()})
                .Build();
        }
    }
    for (const PlannedIsland& island : plan.islands) {
        const Surface top = island.isPlatform ? Surface::Paving : Surface::Turf;
        SlabBuilder(meshes, plan, {island.road, island.from, island.to, island.inner, island.outer, top}).Build();
    }
    return meshes;
}

} // namespace world
