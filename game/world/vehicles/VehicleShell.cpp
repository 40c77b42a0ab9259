/*
 * Turns a table of cross sections along z into the body of a vehicle. The constructor cuts the
 * wheel arches and makes a ring of eight points for each section, for the right half only; the
 * left is mirrored when faces are added. Skin then covers the rings and leaves out what its
 * callback marks as a hole, which Windows and Screen can fill. Patch and Strip lay further faces
 * on the same surface, which At finds. Skin, Windows and Screen each smooth just the vertices they
 * added themselves.
 */
#include "game/world/vehicles/VehicleShell.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace world::vehicles {

using engine::Color;
using engine::Lerp;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

// The table needs two stations or more, in ascending z. Beyond its ends the shape of the end
// station holds, though with the `z` that was asked for.
Station FindStation(const std::vector<Station>& table, float z) {
    std::size_t i = 0;
    while (i + 2 < table.size() && z > table[i + 1].z) {
        ++i;
    }
    const Station &a = table[i], &b = table[i + 1];
    const float t = engine::Clamp01((z - a.z) / (b.z - a.z));
    return {z,
            Lerp(a.floor, b.floor, t),
            Lerp(a.belt, b.belt, t),
            Lerp(a.top, b.top, t),
            Lerp(a.wide, b.wide, t),
            Lerp(a.topWide, b.topWide, t)};
}

// Degrees around an arch at which it has a ring.
std::span<const float> GetArchAngles(int detail) {
    static constexpr float near[] = {0, 30, 66, 114, 150, 180};
    static constexpr float middle[] = {0, 50, 130, 180};
    // The farthest level gets no rings for arches, and `rise` in CutArches is 0 there as well, so
    // its floor stays uncut.
    return detail == 0   ? std::span<const float>(near)
           : detail == 1 ? std::span<const float>(middle)
                         : std::span<const float>();
}

} // namespace

Shell::Shell(MeshData& mesh, const std::vector<Station>& table, std::span<const Axle> axles, int detail, float round,
             float flank)
    : _mesh(mesh), _detail(detail), _round(round), _flank(flank) {
    std::vector<Station> kept;
    // A station is dropped from the levels after its `last`, so the coarser ones have fewer rings.
    std::ranges::copy_if(table, std::back_inserter(kept), [&](const Station& s) { return s.last >= detail; });
    std::vector<Station> all = kept;
    CutArches(kept, axles, all);
    // CutArches appends its stations at the end, but neighbours in `_z` and `_rings` have to be
    // neighbours along the body.
    std::ranges::sort(all, {}, &Station::z);
    for (const Station& station : all) {
        _z.push_back(station.z);
        _rings.push_back(MakeRing(station));
        if (!station.isArch) {
            // Rings without those added for arches. The upper rows use only these, so an arch
            // doesn't split the faces above it.
            _base.push_back(_z.size() - 1);
        }
    }
}

// Lifts the floor to the circle of each wheel and adds stations where the circle needs corners.
// `kept` stays uncut, so new stations start from the true floor even after `all` has been raised.
void Shell::CutArches(const std::vector<Station>& kept, std::span<const Axle> axles, std::vector<Station>& all) const {
    for (const Axle& axle : axles) {
        const auto rise = [&](float z) {
            // For a radius of 0.4 and a z 0.24 from the axle, the root of 0.16 - 0.0576 gives 0.32
            // above `axle.y`. At the arch's ends the square is about 0, and the floor stays as it
            // is.
            const float square = axle.radius * axle.radius - (z - axle.z) * (z - axle.z);
            return _detail == 2 || square <= 1e-4f ? 0.0f : axle.y + std::sqrt(square);
        };
        for (Station& station : all) {
            // Remembers the floor before any cut. A second axle must not replace it with one that
            // the first has already raised.
            station.sill = station.sill > 0 ? station.sill : station.floor;
            station.floor = std::max(station.floor, rise(station.z));
        }
        for (float angle : GetArchAngles(_detail)) {
            Station station = FindStation(kept, axle.z - axle.radius * std::cos(angle * engine::degreesToRadians));
            station.sill = station.floor;
            station.floor = std::max(station.floor, rise(station.z));
            // A ring closer than 0.03 to another would make slivers. The one already there has
            // been lifted by the same circle and serves instead.
            if (std::ranges::none_of(all, [&](const Station& s) { return std::fabs(s.z - station.z) < 0.03f; })) {
                station.isArch = true;
                all.push_back(station);
            }
        }
    }
}

// The point on the body at any z and any row, also between rows: 4.25 is a quarter of the way from
// Belt to Rail. `out` moves it sideways only, away from the middle, or inwards if negative.
Vector3 Shell::At(float side, float z, float row, float out) const {
    std::size_t i = 0;
    while (i + 2 < _z.size() && z > _z[i + 1]) {
        ++i;
    }
    const float t = engine::Clamp01((z - _z[i]) / (_z[i + 1] - _z[i]));
    // The last row has none above it, so Middle is reached as the end of the step from Edge.
    const int low = std::min(static_cast<int>(row), rowCount - 2);
    const auto on = [&](int r) {
        const auto number = static_cast<std::size_t>(r);
        return _rings[i][number] + (_rings[i + 1][number] - _rings[i][number]) * t;
    };
    const Vector2 a = on(low);
    const Vector2 p = a + (on(low + 1) - a) * (row - static_cast<float>(low));
    return {side * (p.x + out), p.y, z};
}

// Where a strip has to bend with the body.
std::vector<float> Shell::FindCuts(float from, float to, float margin) const {
    std::vector<float> cuts{from, to};
    for (std::size_t i : _base) {
        // Stations within `margin` of either end are passed over, as they would leave very narrow
        // pieces. With 0.02, a strip from 0 to 1 is cut at a station at 0.5 but not at 0.01.
        if (_z[i] > from + margin && _z[i] < to - margin) {
            cuts.push_back(_z[i]);
        }
    }
    std::ranges::sort(cuts);
    return cuts;
}

void Shell::Patch(float from, float to, float low, float high, Color color, int submesh, float out) {
    const std::vector<float> cuts = FindCuts(from, to, 0.004f);
    for (std::size_t i = 0; i + 1 < cuts.size(); ++i) {
        const float a = cuts[i], b = cuts[i + 1];
        AddFacet(_mesh, {At(1, a, low, out), At(1, a, high, out), At(1, b, high, out), At(1, b, low, out)}, color,
                 submesh);
        // Begins at `b` instead of `a`, so the mirrored corners still run clockwise from outside.
        AddFacet(_mesh, {At(-1, b, low, out), At(-1, b, high, out), At(-1, a, high, out), At(-1, a, low, out)}, color,
                 submesh);
    }
}

// Unlike Patch, takes `low` and `high` as heights, so a strip stays level where the rows of the
// body rise or fall.
void Shell::Strip(float from, float to, float low, float high, Color color, float out) {
    const auto at = [&](float side, float z, float y) {
        float row = Sill;
        // Climbs in quarter rows while the next one is still below `y`. With Flank at 0.4 and
        // Shoulder at 0.7, a height of 0.5 stops at row 2.25 (0.475). The width comes from there,
        // the height is kept exactly. The search ends at Belt.
        while (row < Belt && At(1, z, row + 0.25f).y < y) {
            row += 0.25f;
        }
        return Vector3{side * (At(1, z, row).x + out), y, z};
    };
    const std::vector<float> cuts = FindCuts(from, to, 0.02f);
    for (std::size_t i = 0; i + 1 < cuts.size(); ++i) {
        const float a = cuts[i], b = cuts[i + 1];
        AddFacet(_mesh, {at(1, a, low), at(1, a, high), at(1, b, high), at(1, b, low)}, color);
        AddFacet(_mesh, {at(-1, b, low), at(-1, b, high), at(-1, a, high), at(-1, a, low)}, color);
    }
}

// Coarser levels skip rows, and a face then spans the gap. At detail 2 Edge is gone and the roof's
// face begins at Rail, which CarSkin and Screen have to match. With bands, Flank stays even there,
// so that a colour can change at it.
std::vector<int> Shell::ChooseRows(bool hasBands) const {
    if (_detail == 0) {
        return {Under, Sill, Flank, Shoulder, Belt, Rail, Edge, Middle};
    }
    if (_detail == 1) {
        return {Sill, Flank, Belt, Rail, Edge, Middle};
    }
    return hasBands ? std::vector<int>{Sill, Flank, Belt, Rail, Middle} : std::vector<int>{Sill, Belt, Rail, Middle};
}

// `pick` gets the z halfway between two rings and the lower row of the face, and its answer holds
// for the whole face. A colour can therefore change only at a station or a row.
void Shell::Skin(const std::function<Color(float, int)>& pick, bool hasBands) {
    const std::size_t first = _mesh.vertices.size();
    const std::vector<int> rows = ChooseRows(hasBands);
    std::vector<std::size_t> every(_z.size());
    std::iota(every.begin(), every.end(), std::size_t{0});
    for (std::size_t r = 0; r + 1 < rows.size(); ++r) {
        // Below Flank the faces follow each ring of the arches; from Flank up they reach from one
        // station of the table to the next.
        const std::vector<std::size_t>& rings = rows[r] >= Flank ? _base : every;
        for (std::size_t i = 0; i + 1 < rings.size(); ++i) {
            const Color color = pick((_z[rings[i]] + _z[rings[i + 1]]) * 0.5f, rows[r]);
            // Full alpha marks a hole, and no face is added.
            if (color.a < 1) {
                AddBand(rings[i], rings[i + 1], rows[r], rows[r + 1], color);
            }
        }
    }
    AddEnd(false, rows, pick);
    AddEnd(true, rows, pick);
    Smooth(_mesh, first, 48, FindTouching());
}

// Closes the body with faces from side to side. In the topmost one both upper corners are at x =
// 0, so AddFacet makes a triangle of it. Holes aren't looked for here: the colour that `pick`
// gives for the end is drawn as it is.
void Shell::AddEnd(bool isFront, const std::vector<int>& rows, const std::function<Color(float, int)>& pick) {
    const Ring& ring = isFront ? _rings.back() : _rings.front();
    const float z = isFront ? _z.back() : _z.front();
    for (std::size_t r = 0; r + 1 < rows.size(); ++r) {
        if (rows[r] == Under) {
            continue;
        }
        const Vector2 a = ring[static_cast<std::size_t>(rows[r])];
        const Vector2 b = ring[static_cast<std::size_t>(rows[r + 1])];
        const float side = isFront ? 1.0f : -1.0f;
        AddFacet(_mesh, {{side * a.x, a.y, z}, {side * b.x, b.y, z}, {-side * b.x, b.y, z}, {-side * a.x, a.y, z}},
                 pick(z, rows[r]));
    }
}

// Fills the belt from `from` to `to` with panes and pillars between them. The panes have to be in
// order along z, and there has to be at least one. `low` and `high` are shares of the way from
// Belt to Rail.
void Shell::Windows(float from, float to, std::span<const Pane> panes, Color pillar, float low, float high) {
    const std::size_t first = _mesh.vertices.size();
    float z = from;
    // Puts a pillar between the end of the last pane and `end`. Panes at 0.1 to 0.9 and 1 to 1.8
    // within 0 to 1.9 get pillars at 0 to 0.1, 0.9 to 1 and 1.8 to 1.9.
    const auto fill = [&](float end) {
        if (end > z + 0.005f) {
            Patch(z, end, Belt, Rail, pillar);
        }
    };
    const Pane whole{panes.front().from, panes.back().to};
    // From afar one dark pane runs from the first to the last, across the pillars.
    for (const Pane& pane : _detail == 2 ? std::span(&whole, 1) : panes) {
        fill(pane.from);
        if (_detail == 0) {
            Patch(pane.from, pane.to, Belt, Belt + low, black);
            Patch(pane.from, pane.to, Belt + high, Rail, Of(Stuff::DarkGlass)); // tinted against the sun
            // Set in by 0.012, so the clear pane lies behind its frame, and in the glass submesh.
            Patch(pane.from, pane.to, Belt + low, Belt + high, Of(Glow::Pane), glass, -0.012f);
        } else {
            Patch(pane.from, pane.to, Belt, Rail, Of(Stuff::DarkGlass));
        }
        z = pane.to;
    }
    fill(to);
    Smooth(_mesh, first, 30);
}

void Shell::Screen(float from, float to) {
    const std::size_t first = _mesh.vertices.size();
    if (_detail == 0) {
        // The frame at each end takes a twentieth of the length: 0.04 for a screen 0.8 long.
        const float frame = 0.05f * (to - from);
        Patch(from, from + frame, Edge, Middle, black);
        Patch(to - frame, to, Edge, Middle, black);
        Patch(from + frame, to - frame, Edge, Edge + 0.045f, black);
        Patch(from + frame, to - frame, Edge + 0.045f, Middle, Of(Glow::Pane), glass);
    } else {
        // Has to begin at the row where CarSkin leaves its hole at this level.
        Patch(from, to, _detail == 2 ? Rail : Edge, Middle, Of(Stuff::DarkGlass));
    }
    Smooth(_mesh, first, 30);
}

// The arches' corners at the flank lie on edges of the larger faces above.
Touching Shell::FindTouching() const {
    Touching touching;
    for (std::size_t b = 0; b + 1 < _base.size(); ++b) {
        const auto on = [&](std::size_t ring, int row) {
            return Vector3{_rings[ring][static_cast<std::size_t>(row)].x, _rings[ring][static_cast<std::size_t>(row)].y,
                           _z[ring]};
        };
        const std::size_t a = _base[b], c = _base[b + 1];
        const Vector3 normal =
            (Cross(on(a, Shoulder) - on(a, Flank), on(c, Shoulder) - on(a, Flank)) * 1e3f).Normalized();
        for (std::size_t i = a + 1; i < c; ++i) {
            const Vector3 place = on(i, Flank);
            touching.push_back({place, normal});
            touching.push_back({{-place.x, place.y, place.z}, {-normal.x, normal.y, normal.z}});
        }
    }
    return touching;
}

// The points run from Under to Middle, in the order of the rows, which serve as their indices.
Shell::Ring Shell::MakeRing(const Station& s) const {
    // Rounds less where the top is barely above the belt: 0.06 gives 0.2, so Rail lies only a
    // fifth as far below the top as on a cabin 0.3 high or more.
    const float rise = std::min(1.0f, (s.top - s.belt) / 0.3f);
    // Keeps the flank 0.05 above a raised floor and 0.05 below the belt, but never under the
    // floor. With `_flank` at 0.5, a floor of 0.7 and a belt of 0.9 it moves to 0.75.
    const float flank = std::min(std::max(_flank, s.floor + 0.05f), std::max(s.belt - 0.05f, s.floor));
    const float shoulder = std::max(s.belt - 0.08f, flank);
    const float edge = std::min(_round, s.topWide * 0.4f);
    // The sill is drawn in fully at its own height and not at all at the flank, so an arch's edge
    // follows the slope of the side. With the flank at 0.5, the sill at 0.2 and the floor cut to
    // 0.35, it is half.
    const float drawnIn = s.sill > 0 ? engine::Clamp01((_flank - s.floor) / std::max(_flank - s.sill, 0.01f)) : 1;
    return {Vector2{s.wide * 0.6f, s.floor + 0.01f},
            {s.wide * (1 - 0.035f * drawnIn), s.floor},
            {s.wide, flank},
            {s.wide * 0.99f, shoulder},
            {s.wide * 0.95f, s.belt},
            {s.topWide, s.top - rise * _round * 0.6f},
            {s.topWide - edge, s.top},
            {0, s.top + 0.022f}};
}

void Shell::AddBand(std::size_t i, std::size_t next, int low, int high, Color color) {
    const auto on = [&](std::size_t ring, int row, float side) {
        const Vector2 p = _rings[ring][static_cast<std::size_t>(row)];
        return Vector3{side * p.x, p.y, _z[ring]};
    };
    AddFacet(_mesh, {on(i, low, 1), on(i, high, 1), on(next, high, 1), on(next, low, 1)}, color);
    AddFacet(_mesh, {on(next, low, -1), on(next, high, -1), on(i, high, -1), on(i, low, -1)}, color);
}

// Makes the callback for Skin, with copies of all it needs, so it can outlive the arguments. The
// holes are tested first, as the roof's rows would otherwise paint over the screens.
std::function<Color(float, int)> CarSkin(const Cabin& cabin, int detail, Color paint, Color low, bool hasRoof) {
    return [=](float z, int row) {
        const auto isIn = [z](const Pane& pane) { return z > pane.from && z < pane.to; };
        if (row == Under) {
            return black;
        }
        if (row == Belt && z > cabin.back && z < cabin.front) {
            return hole;
        }
        if (row == (detail == 2 ? Rail : Edge) && (isIn(cabin.rear) || isIn(cabin.windscreen))) {
            return hole;
        }
        if (hasRoof && row >= Rail && z > cabin.rear.to && z < cabin.windscreen.from) {
            return Of(Stuff::SecondPaint);
        }
        return row == Sill ? low : paint;
    };
}

} // namespace world::vehicles
