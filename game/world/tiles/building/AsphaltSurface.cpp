#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/building/TileSurfaces.h"

#include "engine/maths/Flat.h"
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
    AsphaltBuilder(const TilePlan& plan, int road)
        : _plan(plan), _index(road), _road(plan.GetRoad(road)), _columns(FindColumns(_road)) {}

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
                AddBank(strip, -1);
                AddBank(strip, 1);
            } else {
                const float edge = _road.road.section.GetEdge();
                const Pair all{-edge, edge};
                AddStrip({strip, all, all, all, all, strip}, Coat(FindPaint(_road, middle, 0).paint));
            }
        }
        return std::move(_mesh);
    }

private:
    // Where a road gets wider, as in hairpins, two triangles would bend each line: narrow ones hardly do. All rows have
    // as many, or one would see through between them.
    static int FindColumns(const PlannedRoad& road) {
        constexpr float unseen = 0.1f; // metres
        const bool isEven = std::ranges::adjacent_find(road.rows, [&](float here, float next) {
                                return std::fabs(road.GetEdge(next) - road.GetEdge(here)) > unseen;
                            }) == road.rows.end();
        return isEven ? 1 : 4;
    }

    struct Pair {
        float left, right;

        float GetWidth() const { return right - left; }
        Pair Cut(float from, float to) const {
            return {engine::Lerp(left, right, from), engine::Lerp(left, right, to)};
        }
    };

    struct Strip {
        Row row;
        Pair near, far;   // metres from the middle line
        Pair nearU, farU; // what is painted there
        Row v;
    };

    void AddStrip(const Strip& strip, Color color) {
        for (int column = 0; column < _columns; ++column) {
            const float from = static_cast<float>(column) / static_cast<float>(_columns);
            const float to = static_cast<float>(column + 1) / static_cast<float>(_columns);
            AddQuad({strip.row, strip.near.Cut(from, to), strip.far.Cut(from, to), strip.nearU.Cut(from, to),
                     strip.farU.Cut(from, to), strip.v},
                    color);
        }
    }

    void AddQuad(const Strip& strip, Color color) {
        const auto first = static_cast<std::uint32_t>(_mesh.vertices.size());
        const auto add = [&](float distance, float across, float x, float y) {
            _mesh.AddVertex({_plan.Beside(_index, distance, across), Vector3::Up(), {x, y}, color});
        };
        add(strip.row.near, strip.near.left, strip.nearU.left, strip.v.near);
        add(strip.row.near, strip.near.right, strip.nearU.right, strip.v.near);
        add(strip.row.far, strip.far.left, strip.farU.left, strip.v.far);
        add(strip.row.far, strip.far.right, strip.farU.right, strip.v.far);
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
        AddStrip({row, across(row.near), across(row.far), paintAcross(row.near), paintAcross(row.far),
                  GetAlong(row, paint, side)},
                 Coat(paint.paint));
        const Pair near = GetYard(row.near, side), far = GetYard(row.far, side);
        if (near.left < near.right || far.left < far.right) { // its bays are painted from its middle
            const float start = FindYard(middle, side);
            const auto out = [&](Pair yard) { return Pair{std::fabs(yard.left), std::fabs(yard.right)}; };
            AddStrip({row, near, far, out(near), out(far), {row.near - start, row.far - start}}, Coat(RoadPaint::Yard));
        }
    }

    // Where the land falls away, one would see through below the asphalt: its earth reaches down to there.
    void AddBank(Row row, float side) {
        constexpr float width = 1.1f, depth = 0.9f; // metres
        if (_plan.reliefs.empty() || _plan.IsOnBridge(_index, row.near) ||
            (!FallsAway(row.near, side) && !FallsAway(row.far, side))) {
            return;
        }
        const auto first = static_cast<std::uint32_t>(_mesh.vertices.size());
        for (const float distance : {row.near, row.far}) {
            const float edge = _plan.GetEdge(_index, distance, side);
            const Vector3 top = _plan.Beside(_index, distance, side * edge);
            Vector3 foot = _plan.Beside(_index, distance, side * (edge + width));
            foot.y = top.y - depth;
            _mesh.AddVertex({top, Vector3::Up(), {side * (edge + 1), distance}, Coat(RoadPaint::Bare)});
            _mesh.AddVertex({foot, Vector3::Up(), {side * (edge + 2), distance}, Coat(RoadPaint::Bare)});
        }
        const std::uint32_t left = first + (side < 0 ? 1 : 0), right = first + (side < 0 ? 0 : 1);
        _mesh.AddTriangle(left, left + 2, right + 2);
        _mesh.AddTriangle(left, right + 2, right);
    }

    bool FallsAway(float distance, float side) const {
        constexpr float verge = 4.0f, least = 0.1f; // metres
        const Vector3 beside = _plan.Beside(_index, distance, side * (_plan.GetEdge(_index, distance, side) + verge));
        return beside.y - _plan.GetGroundHeight(FromAbove(beside)) > least;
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
    const int _columns;
    MeshData _mesh;
};

} // namespace

MeshData BuildAsphalt(const TilePlan& plan, int road) { return AsphaltBuilder(plan, road).Build(); }

} // namespace world
