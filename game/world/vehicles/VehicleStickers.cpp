/*
 * Lays lamps, plates and their glow on a finished vehicle body by asking its triangles how far
 * they reach along z at a given x and y. FindFace answers that from submesh 0, so the body has to
 * be in there before anything is placed. Stick builds a domed patch from the samples of FindPoint,
 * StickBoth mirrors it, and AddLamps picks what a level of detail gets. The same code serves front
 * and rear, with `sign` turning depths into z and back.
 */
#include "game/world/vehicles/VehicleStickers.h"

#include <algorithm>
#include <cmath>

namespace world::vehicles {

using engine::Color;
using engine::Lerp;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float nothing = -90; // metres; less is no place on a vehicle

// How far the solid reaches towards `sign` of z at a place of (x, y).
float FindFace(const MeshData& mesh, Vector2 place, float sign) {
    // Measured as sign times z, so that the outermost face has the largest number: for sign -1, a
    // rear wall at z -4 counts as 4 and a front at z 4 as -4. Callers multiply by sign again to
    // get z. A place that no triangle covers keeps -99, which is below `nothing`.
    float best = -99;
    for (std::size_t i = 0; i + 2 < mesh.submeshes[0].size(); i += 3) {
        const Vector3 a = mesh.vertices[mesh.submeshes[0][i]].position,
                      b = mesh.vertices[mesh.submeshes[0][i + 1]].position,
                      c = mesh.vertices[mesh.submeshes[0][i + 2]].position;
        // Twice the signed area as seen along z. Faces seen edge-on have next to none and are
        // skipped, as the divisions below would blow up.
        const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        if (std::fabs(area) < 1e-7f) {
            continue;
        }
        // Shares of the way from a to b and from a to c. With a at (0, 0), b at (1, 0) and c at
        // (0, 1), the place (0.25, 0.5) gives 0.25 and 0.5, whose sum of 0.75 puts it inside. The
        // sign of the area cancels out, so winding doesn't matter.
        const float v = ((place.x - a.x) * (c.y - a.y) - (place.y - a.y) * (c.x - a.x)) / area;
        const float w = ((b.x - a.x) * (place.y - a.y) - (b.y - a.y) * (place.x - a.x)) / area;
        if (v >= -1e-3f && w >= -1e-3f && v + w <= 1.001f) {
            best = std::max(best, sign * (a.z + (b.z - a.z) * v + (c.z - a.z) * w));
        }
    }
    return best;
}

struct Point {
    Vector3 place;
    Vector2 uv;
    bool isHit; // there is a body behind it
};

// A point of a ring around the sticker's middle; `share` is how far out it lies.
Point FindPoint(const MeshData& mesh, const Sticker& sticker, float sign, float share, int number) {
    // Half a step on, so that four corners lie at 45, 135, 225 and 315 degrees and make an upright
    // box, not a diamond.
    const float angle = 2 * engine::pi * (static_cast<float>(number) + 0.5f) / static_cast<float>(sticker.corners);
    const float c = std::cos(angle), s = std::sin(angle);
    // Distance to the edge of a superellipse in this direction. At 45 degrees and share 1, power 2
    // gives 1, a circle, while power 12 gives about 1.33, which puts the point at 0.94 of the half
    // width and height.
    const float reach = share * std::pow(std::pow(std::fabs(c), sticker.power) + std::pow(std::fabs(s), sticker.power),
                                         -1 / sticker.power);
    const Vector2 unit{c * reach, s * reach};
    Vector2 place = sticker.center + Vector2{unit.x * sticker.size.x, unit.y * sticker.size.y} * 0.5f;
    // Counted from the middle of the vehicle, so that both sides rise outwards alike: with skew
    // 0.2, x 0.8 on a sticker at 0.7 goes up by 0.02, and so does -0.8 on one at -0.7. Has to come
    // before FindFace, which needs the final height.
    place.y += sticker.skew * (std::fabs(place.x) - std::fabs(sticker.center.x));
    const float face = FindFace(mesh, place, sign);
    // The bulge fades towards the rim: share 0.6 gets 0.4 of it, share 1 none. After a miss this z
    // means nothing until Stick replaces it.
    return {{place.x, place.y, sign * (face + sticker.lift + sticker.bulge * (1 - share))},
            unit * (sticker.corners == 4 ? 0.5f : 1.0f),
            face > nothing};
}

} // namespace

void Stick(MeshData& mesh, const Sticker& sticker, float sign, Color color) {
    std::vector<Point> points;
    for (float share : sticker.hasRing ? std::vector<float>{0.6f, 1.0f} : std::vector<float>{1.0f}) {
        for (int i = 0; i < sticker.corners; ++i) {
            points.push_back(FindPoint(mesh, sticker, sign, share, i));
        }
    }
    // What hangs over the body's edge stays level with the rest.
    float sum = 0, hits = 0;
    for (const Point& point : points) {
        sum += point.isHit ? point.place.z : 0;
        hits += point.isHit ? 1.0f : 0.0f;
    }
    // Without a single hit this is 0 / 1, not a division by zero.
    const float mean = sum / std::max(hits, 1.0f);
    const float center = sign * (FindFace(mesh, sticker.center, sign) + sticker.lift);
    // The one further out wins, which keeps the middle level with its surroundings over a hole or
    // recess: a miss there counts as about -99 and loses to the mean.
    const Vector3 middle{sticker.center.x, sticker.center.y,
                         sign * (std::max(sign * center, sign * mean) + sticker.bulge)};
    const std::uint32_t first = mesh.AddVertex({middle, Vector3{0, 0, sign}, {}, color});
    for (Point& point : points) {
        point.place.z = point.isHit ? point.place.z : mean;
        // Normals lean outwards, by about 24 degrees on a flat sticker, which shades it like a
        // dome.
        const Vector3 out = (point.place - middle).Normalized();
        mesh.AddVertex({point.place, (Vector3{0, 0, sign} + out * 0.45f).Normalized(), point.uv, color});
    }
    const auto count = static_cast<std::uint32_t>(sticker.corners);
    for (std::uint32_t i = 0; i < count; ++i) {
        // The inner ring follows the middle, the outer one lies `count` further on, and the last
        // corner wraps round: with first 100 and 12 corners, i 11 joins 112 to 101, and 124 to 113
        // outside. The order flips with the sign, so that triangles face the way the sticker
        // looks.
        const std::uint32_t a = first + 1 + i, b = first + 1 + (i + 1) % count;
        mesh.AddTriangle(first, sign > 0 ? a : b, sign > 0 ? b : a);
        if (sticker.hasRing) {
            mesh.AddTriangle(a, sign > 0 ? a + count : b + count, sign > 0 ? b + count : a + count);
            mesh.AddTriangle(a, sign > 0 ? b + count : b, sign > 0 ? b : b + count);
        }
    }
}

void StickBoth(MeshData& mesh, Sticker sticker, float sign, Color color) {
    Stick(mesh, sticker, sign, color);
    // The sticker is a copy, so the caller's stays as it was.
    sticker.center.x = -sticker.center.x;
    Stick(mesh, sticker, sign, color);
}

// The glow before a lamp, and the light on the road.
void AddGlow(MeshData& mesh, Vector3 center, float size, Glow glow, float sign) {
    const Vector3 x{size * 0.5f * sign, 0, 0}, y{0, size * 0.5f, 0};
    mesh.AddQuad(center + x - y, center + x + y, center - x + y, center - x - y, Of(glow), glass);
}

void AddPool(MeshData& mesh, float nose, float wide) {
    mesh.AddQuad({-wide, 0.07f, nose - 0.3f}, {-wide, 0.07f, nose + 9}, {wide, 0.07f, nose + 9},
                 {wide, 0.07f, nose - 0.3f}, Of(Glow::Pool), glass);
}

// Corners clockwise from outside, from the lower left.
void AddArt(MeshData& mesh, const Vector3 (&corner)[4], const ArtPlace& art) {
    mesh.AddQuad(corner[0], corner[1], corner[2], corner[3], Of(Stuff::Art));
    // Relies on AddQuad having just appended its four vertices at the end.
    for (std::size_t i = mesh.vertices.size() - 4; i < mesh.vertices.size(); ++i) {
        Vector2& uv = mesh.vertices[i].uv;
        uv = {Lerp(art.low.x, art.high.x, uv.x), Lerp(art.low.y, art.high.y, uv.y)};
    }
}

void AddPlate(MeshData& mesh, Vector2 center, Vector2 size, float sign, const ArtPlace& art) {
    // A plate is flat, so it goes by the further out of two places near opposite corners, to clear
    // a sloping body. For a size of 0.5 by 0.12 they lie 0.2 across and 0.048 up or down from the
    // centre. At least one needs body behind it, as a miss has no fallback here.
    const float z = sign * (std::max(FindFace(mesh, center + Vector2{size.x * 0.4f, size.y * 0.4f}, sign),
                                     FindFace(mesh, center - Vector2{size.x * 0.4f, size.y * 0.4f}, sign)) +
                            0.016f);
    const float x = size.x * 0.5f * sign, y = size.y * 0.5f;
    AddArt(mesh,
           {{center.x + x, center.y - y, z},
            {center.x + x, center.y + y, z},
            {center.x - x, center.y + y, z},
            {center.x - x, center.y - y, z}},
           art);
}

namespace {

void StickSignals(MeshData& mesh, const LampRow& row) {
    for (float side : {-1.0f, 1.0f}) {
        const Color color = Of(side < 0 ? Stuff::LeftSignal : Stuff::RightSignal);
        Stick(mesh,
              {.center = {side * row.signal.x, row.signal.y}, .size = row.signalSize, .bulge = 0.008f, .corners = 8}, 1,
              color);
        Stick(mesh,
              {.center = {side * row.tailSignal.x, row.tailSignal.y},
               .size = row.tailSignalSize,
               .bulge = 0.008f,
               .corners = 8,
               .lift = 0.012f},
              -1, color);
    }
}

void StickLamps(MeshData& mesh, const LampRow& row, bool isNear) {
    // From afar a lamp is a flat box of five vertices, with power 12 to bring its corners near the
    // full size. Near by, a skewed head lamp gets the extra ring and has 25 vertices instead of
    // 13.
    const float bulge = isNear ? 0.02f : 0.0f;
    StickBoth(mesh,
              {.center = row.head,
               .size = row.headSize,
               .power = isNear ? row.headPower : 12,
               .bulge = bulge,
               .skew = row.headSkew,
               .corners = isNear ? 12 : 4,
               .lift = isNear ? 0.022f : 0.03f,
               .hasRing = isNear && row.headSkew > 0},
              1, Of(Stuff::HeadLamp));
    StickBoth(mesh,
              {.center = row.tail,
               .size = row.tailSize,
               .power = isNear ? 6.0f : 12.0f,
               .bulge = bulge,
               .skew = row.tailSkew,
               .corners = isNear ? 10 : 4,
               .lift = 0.012f,
               .hasRing = isNear && row.tailSkew > 0},
              -1, Of(Stuff::TailLamp));
}

} // namespace

void AddLamps(MeshData& mesh, const LampRow& row, int detail, float nose) {
    // Detail 0 has shaped lamps and signals, 1 only simple lamps, and from 2 on the glow of head
    // and tail lamps is all that is left.
    if (detail < 2) {
        StickLamps(mesh, row, detail == 0);
        AddPool(mesh, nose, 1.6f);
    }
    if (detail == 0) {
        StickSignals(mesh, row);
    }
    const auto glow = [&](Vector2 lamp, float before, float size, Glow kind, float sign) {
        AddGlow(mesh, {lamp.x, lamp.y, sign * (FindFace(mesh, lamp, sign) + before)}, size, kind, sign);
    };
    for (float side : {-1.0f, 1.0f}) {
        glow({side * row.head.x, row.head.y}, 0.10f, 0.95f, Glow::Head, 1);
        glow({side * row.tail.x, row.tail.y}, 0.08f, 0.7f, Glow::Tail, -1);
        if (detail < 2) {
            const Glow signal = side < 0 ? Glow::Left : Glow::Right;
            glow({side * row.signal.x, row.signal.y}, 0.08f, 0.5f, signal, 1);
            glow({side * row.tailSignal.x, row.tailSignal.y}, 0.06f, 0.5f, signal, -1);
        }
    }
}

} // namespace world::vehicles
