#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/building/TileSurfaces.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector3;

namespace {

Color Coat(RoadPaint paint) { return Color::White().WithAlpha(static_cast<float>(paint) / 255.0f); }

PaintedStretch FindPaint(const PlannedRoad& road, float distance, float side) {
    for (const PaintedStretch& stretch : road.paint) {
        if (distance > stretch.from && distance < stretch.to && (stretch.side == 0 || stretch.side == side)) {
            return stretch;
        }
    }
    return {0, 0, road.road.section.IsDivided() ? RoadPaint::Dashed : RoadPaint::Bare, 0};
}

// A row of the road's surface between two distances.
struct Row {
    float near, far;
};

class AsphaltBuilder {
public:
    AsphaltBuilder(const TilePlan& plan, int road) : _plan(plan), _index(road), _road(plan.GetRoad(road)) {}

    MeshData Build() {
        for (auto row = _road.rows.begin(); std::next(row) != _road.rows.end(); ++row) {
            // Neighbours overlap by a hand, or a wheel could find the line between them.
            constexpr float overlap = 0.05f;
            const bool isLast = std::next(row, 2) == _road.rows.end();
            const Row strip{*row == 0 ? -overlap : *row, *std::next(row) + (isLast ? overlap : 0)};
            const float middle = (strip.near + strip.far) * 0.5f;
            if (_road.IsCut(middle) || strip.far - strip.near < 1e-3f) {
                continue;
            }
            if (_road.road.section.IsDivided()) {
                AddSide(strip, -1);
                AddSide(strip, 1);
            } else {
                const float edge = _road.road.section.GetEdge();
                AddStrip(strip, {-edge, edge}, {-edge, edge}, {-edge, edge}, {-edge, edge}, strip,
                         Coat(FindPaint(_road, middle, 0).paint));
            }
        }
        return std::move(_mesh);
    }

private:
    struct Pair {
        float left, right;
    };

    void AddStrip(Row row, Pair near, Pair far, Pair nearU, Pair farU, Row v, Color color) {
        const auto first = static_cast<std::uint32_t>(_mesh.vertices.size());
        const auto add = [&](float distance, float across, float x, float y) {
            _mesh.AddVertex({_plan.Beside(_index, distance, across), Vector3::Up(), {x, y}, color});
        };
        add(row.near, near.left, nearU.left, v.near);
        add(row.near, near.right, nearU.right, v.near);
        add(row.far, far.left, farU.left, v.far);
        add(row.far, far.right, farU.right, v.far);
        _mesh.AddTriangle(first, first + 2, first + 3);
        _mesh.AddTriangle(first, first + 3, first + 1);
    }

    void AddSide(Row row, float side) {
        const RoadSection& section = _road.road.section;
        const float middle = (row.near + row.far) * 0.5f;
        const PaintedStretch paint = FindPaint(_road, middle, side);
        const float edge = section.GetEdge();
        const float center = section.GetLane(0) + section.laneWidth * 0.5f; // between the lanes
        const auto across = [&](float distance) {
            const float end = _road.GetEdge(distance);
            return side < 0 ? Pair{-end, 0} : Pair{0, end};
        };
        // The line between the lanes becomes that in the middle of a narrow road.
        const auto paintAcross = [&](float distance) {
            const float narrowness = _road.GetNarrowness(distance);
            const float outer = engine::Lerp(edge - center, TileRoad::narrowEdge, narrowness);
            const float inner = engine::Lerp(-center, 0, narrowness);
            return side < 0 ? Pair{outer, inner} : Pair{inner, outer};
        };
        AddStrip(row, across(row.near), across(row.far), paintAcross(row.near), paintAcross(row.far),
                 GetAlong(row, paint, side), Coat(paint.paint));
        const Pair near = GetYard(row.near, side), far = GetYard(row.far, side);
        if (near.left < near.right || far.left < far.right) { // its bays are painted from its middle
            const float start = FindYard(middle, side);
            const auto out = [&](Pair yard) { return Pair{std::fabs(yard.left), std::fabs(yard.right)}; };
            AddStrip(row, near, far, out(near), out(far), {row.near - start, row.far - start}, Coat(RoadPaint::Yard));
        }
    }

    // What a yard adds to the road there, metres from the middle line.
    Pair GetYard(float distance, float side) const {
        const float inner = _road.GetEdge(distance), outer = _plan.GetEdge(_index, distance, side);
        return side < 0 ? Pair{-outer, -inner} : Pair{inner, outer};
    }

    Row GetAlong(Row row, const PaintedStretch& paint, float side) const {
        if (paint.paint == RoadPaint::Arrows) { // laid from where vehicles come
            return side < 0 ? Row{row.near - paint.from, row.far - paint.from}
                            : Row{paint.to - row.near, paint.to - row.far};
        }
        // Dashes meet at the seams, whichever way the neighbour runs: each edge lies in the middle of one.
        constexpr float dashes = 9.0f;
        const float length = _road.curve.GetLength();
        const float stretch = std::round(length / dashes) * dashes / length;
        return {dashes * 0.5f + row.near * stretch, dashes * 0.5f + row.far * stretch};
    }

    float FindYard(float distance, float side) const {
        for (const TileForecourt& court : _plan.description.forecourts) {
            if (court.road == _index && court.side == side &&
                std::fabs(court.middle - distance) < court.platform * 0.5f + yard::taper) {
                constexpr float beyondBays =
                    1000.0f; // vehicles halt between the bays, at pumps and where they are mended
                return GetYardKind(court.kind).areBaysUsed ? court.middle : court.middle - beyondBays;
            }
        }
        return 0;
    }

    const TilePlan& _plan;
    const int _index;
    const PlannedRoad& _road;
    MeshData _mesh;
};

} // namespace

MeshData BuildAsphalt(const TilePlan& plan, int road) { return AsphaltBuilder(plan, road).Build(); }

} // namespace world
