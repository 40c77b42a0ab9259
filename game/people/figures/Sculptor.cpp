#include "game/people/figures/Sculptor.h"

#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Clamp01;
using engine::Color;
using engine::degreesToRadians;
using engine::pi;
using engine::SmoothStep;
using engine::Vector3;
using engine::Vertex;

namespace {

Color Pack(int bone, int other, float share, Stuff stuff) {
    const auto byte = [](int value) { return static_cast<float>(value) / 255.0f; };
    return {byte(bone), byte(other < 0 ? bone : other), share, byte(static_cast<int>(stuff) * 16 + 15)};
}

// Between the axes of an ellipse, rounder or boxier.
float Bend(float value, float square) { return std::copysign(std::pow(std::fabs(value), 2 / square), value); }

struct Weights {
    int bone;
    int other;
    float share;
};

Weights GetWeights(const Ring& ring, Vector3 p, float ahead) {
    if (ring.drape == Drape::none) {
        return {ring.bone, ring.other, ring.share};
    }
    // The tail of a shirt half stays behind when one sits down.
    if (ring.drape == Drape::thighs && p.y > 0.76f && ahead < 0.1f) {
        const int leg = p.x > 0.001f ? Bone::ThighR : Bone::ThighL; // the same on both sides of the seam
        return {Bone::Hips, leg, std::fabs(p.x) < 0.02f ? 0.25f : 0.5f};
    }
    const float share = SmoothStep(0, 1, (p.x + 0.11f) / 0.22f);
    return ring.drape == Drape::thighs ? Weights{Bone::ThighL, Bone::ThighR, share}
                                       : Weights{Bone::ShinL, Bone::ShinR, share};
}

// On the clothes of the trunk; the angle is 0 at the back.
Vector3 OnTrunk(float y, float angle, float away) {
    struct Row {
        float y, width, front, back;
    };
    static constexpr Row rows[] = {{0.40f, 0.185f, 0.130f, 0.135f},  {0.80f, 0.184f, 0.122f, 0.130f},
                                   {0.92f, 0.178f, 0.116f, 0.126f},  {1.04f, 0.156f, 0.106f, 0.106f},
                                   {1.14f, 0.160f, 0.110f, 0.104f},  {1.27f, 0.178f, 0.116f, 0.110f},
                                   {1.37f, 0.184f, 0.101f, 0.107f},  {1.418f, 0.157f, 0.080f, 0.091f},
                                   {1.455f, 0.085f, 0.058f, 0.070f}, {1.50f, 0.05f, 0.05f, 0.05f}};
    Row r = rows[0];
    for (std::size_t i = 0; i + 1 < std::size(rows); ++i) {
        if (y >= rows[i].y) {
            const float t = Clamp01((y - rows[i].y) / (rows[i + 1].y - rows[i].y));
            r = {y, std::lerp(rows[i].width, rows[i + 1].width, t), std::lerp(rows[i].front, rows[i + 1].front, t),
                 std::lerp(rows[i].back, rows[i + 1].back, t)};
        }
    }
    const float s = Bend(std::sin(angle), 2.3f), c = -Bend(std::cos(angle), 2.3f);
    return {(r.width + away) * s, y, -0.004f + ((c > 0 ? r.front : r.back) + away) * c};
}

// Straight lines between two points on the body would cut through it.
Vector3 Between(const OnBody& left, const OnBody& right, float share) {
    if (left.isFree || right.isFree) {
        return Lerp(left.Get(), right.Get(), share);
    }
    return OnTrunk(std::lerp(left.y, right.y, share), std::lerp(left.degrees, right.degrees, share) * degreesToRadians,
                   std::lerp(left.away, right.away, share));
}

} // namespace

Vector3 OnBody::Get() const { return isFree ? free : OnTrunk(y, degrees * degreesToRadians, away); }

Stuff GetStuff(const Vertex& vertex) { return static_cast<Stuff>(static_cast<int>(vertex.color.a * 255 + 0.5f) / 16); }

void SetOpenness(Vertex& vertex, float openness) {
    const float stuff = static_cast<float>(static_cast<int>(GetStuff(vertex)));
    vertex.color.a = (stuff * 16 + std::round(Clamp01(openness) * 15)) / 255;
}

Vector3 Sculptor::GetNormal(const Triangle& triangle) const {
    const Vector3 a = mesh.vertices[triangle[0]].position;
    return Cross(mesh.vertices[triangle[1]].position - a, mesh.vertices[triangle[2]].position - a);
}

// Returns the middle of what was added.
Vector3 Sculptor::AddRing(const Loft& loft, const Ring& ring, int sides) {
    Vector3 sum{};
    Vector3 before{};
    float around = 0;
    const std::size_t first = mesh.vertices.size();
    for (int i = 0; i <= sides; ++i) {
        const float angle =
            2 * pi * (loft.from + (loft.to - loft.from) * static_cast<float>(i) / static_cast<float>(sides));
        const float s = Bend(std::sin(angle), ring.square), c = -Bend(std::cos(angle), ring.square);
        Vector3 p = ring.center + loft.right * (ring.width * s) + loft.ahead * ((c > 0 ? ring.front : ring.back) * c);
        if (loft.shape) {
            loft.shape(p, angle);
        }
        around += i ? Distance(p, before) : 0.0f;
        before = p;
        const Weights weights = GetWeights(ring, p, c);
        mesh.vertices.push_back({.position = body.Map(p, loft.space),
                                 .normal = {},
                                 .uv = {around, p.y},
                                 .color = Pack(weights.bone, weights.other, weights.share, loft.stuff)});
        sum += mesh.vertices.back().position;
    }
    for (std::size_t i = first; i < mesh.vertices.size(); ++i) { // measured from the front
        mesh.vertices[i].uv.x -= around * (0.5f - loft.from) / (loft.to - loft.from);
    }
    return sum / static_cast<float>(sides + 1);
}

// `findTwin` gives the first of several vertices that stand in one place and share their normal.
void Sculptor::AddFaces(std::uint32_t first, std::vector<Triangle> triangles, bool flips,
                        const std::function<std::size_t(std::size_t)>& findTwin) {
    std::vector<Vector3> normals(mesh.vertices.size() - first);
    for (Triangle& triangle : triangles) {
        if (flips) {
            std::swap(triangle[1], triangle[2]);
        }
        const Vector3 normal = GetNormal(triangle);
        for (std::uint32_t corner : triangle) {
            normals[findTwin(corner - first)] += normal;
        }
        mesh.AddTriangle(triangle[0], triangle[1], triangle[2]);
    }
    for (std::size_t i = 0; i < normals.size(); ++i) {
        mesh.vertices[first + i].normal = normals[findTwin(i)].Normalized();
    }
}

void Sculptor::Add(const Loft& loft, std::span<const Ring> all) {
    if (level > loft.last) {
        return;
    }
    const int sides = loft.sides[static_cast<std::size_t>(level)];
    const auto columns = static_cast<std::uint32_t>(sides + 1);
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    std::vector<Ring> rings;
    std::vector<Vector3> middles;
    for (const Ring& ring : all) {
        if (level <= ring.last) {
            rings.push_back(ring);
            middles.push_back(AddRing(loft, ring, sides));
        }
    }
    // Which way is out is found once for the whole piece.
    std::vector<Triangle> triangles;
    float outwards = 0;
    const auto add = [&](const Triangle& triangle, Vector3 middle) {
        const Vector3 normal = GetNormal(triangle);
        if (normal.Length() < 1e-7f) {
            return;
        }
        Vector3 center{};
        for (std::uint32_t corner : triangle) {
            center += mesh.vertices[corner].position / 3.0f;
        }
        outwards += Dot(normal, center - middle);
        triangles.push_back(triangle);
    };
    for (std::uint32_t row = 0; row + 1 < rings.size(); ++row) {
        const Vector3 middle = (middles[row] + middles[row + 1]) * 0.5f;
        for (std::uint32_t a = first + row * columns; a < first + row * columns + columns - 1; ++a) {
            const std::uint32_t b = a + columns;
            add({a, b, b + 1}, middle);
            add({a, b + 1, a + 1}, middle);
        }
    }
    const bool isClosed = loft.to - loft.from > 0.999f;
    AddFaces(first, std::move(triangles), (outwards < 0) != loft.isInside, [&](std::size_t vertex) {
        const std::size_t row = vertex / columns;
        const bool isTip = rings[row].width + rings[row].front + rings[row].back < 1e-4f;
        const bool isSeam = isClosed && vertex % columns == columns - 1;
        return isTip || isSeam ? row * columns : vertex;
    });
}

void Sculptor::AddBand(Stuff stuff, std::span<const BandPoint> points, int across, int last, float swell) {
    if (level > last) {
        return;
    }
    across = level == Detail::near ? across : 1;
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    float along = 0;
    const BandPoint* before = nullptr;
    std::uint32_t rows = 0;
    for (const BandPoint& p : points) {
        if (level > p.last) {
            continue;
        }
        if (before) {
            along += Distance(before->left.Get() + before->right.Get(), p.left.Get() + p.right.Get()) * 0.5f;
        }
        for (int j = 0; j <= across; ++j) {
            const float t = static_cast<float>(j) / static_cast<float>(across);
            Vector3 at = Between(p.left, p.right, t);
            const Vector3 out = Vector3{at.x, 0.2f * (at.y > 1.38f), at.z}.Normalized();
            at += out * (swell * std::sin(pi * t));
            mesh.vertices.push_back({.position = body.Map(at, Space::Trunk),
                                     .normal = {},
                                     .uv = {t, along},
                                     .color = Pack(p.bone, p.other, p.share, stuff)});
        }
        before = &p;
        ++rows;
    }
    const auto columns = static_cast<std::uint32_t>(across + 1);
    std::vector<Triangle> triangles;
    float outwards = 0;
    for (std::uint32_t i = 0; i + 1 < rows; ++i) {
        for (std::uint32_t j = 0; j + 1 < columns; ++j) {
            const std::uint32_t a = first + i * columns + j, b = a + columns;
            for (const Triangle& triangle : {Triangle{a, b, b + 1}, Triangle{a, b + 1, a + 1}}) {
                const Vector3 at = mesh.vertices[a].position;
                outwards += Dot(GetNormal(triangle), Flat(at));
                triangles.push_back(triangle);
            }
        }
    }
    const std::size_t firstIndex = mesh.submeshes[0].size();
    AddFaces(first, std::move(triangles), outwards < 0, [](std::size_t vertex) { return vertex; });
    // The other side, so that the material needs to be drawn from one side only.
    const auto count = static_cast<std::uint32_t>(mesh.vertices.size()) - first;
    for (std::uint32_t i = 0; i < count; ++i) {
        Vertex vertex = mesh.vertices[first + i];
        vertex.normal = -vertex.normal;
        mesh.vertices.push_back(vertex);
    }
    const std::vector<std::uint32_t> front(mesh.submeshes[0].begin() + static_cast<std::ptrdiff_t>(firstIndex),
                                           mesh.submeshes[0].end());
    for (std::size_t i = 0; i < front.size(); i += 3) {
        mesh.AddTriangle(front[i] + count, front[i + 2] + count, front[i + 1] + count);
    }
}

void Sculptor::AddBall(Vector3 center, Vector3 size, Stuff stuff, int bone, Space space, std::array<int, 3> sides,
                       int last) {
    const bool isTiny = sides[0] <= 4;
    std::vector<Ring> rings;
    for (float height : {-1.0f, -0.6f, 0.1f, 0.7f, 1.0f}) {
        if (isTiny && std::fabs(height) > 0.5f && std::fabs(height) < 1) {
            continue;
        }
        const float radius = std::sqrt(std::max(0.0f, 1 - height * height));
        rings.push_back({.center = center + Vector3{0, height * size.y, 0},
                         .width = radius * size.x,
                         .front = radius * size.z,
                         .back = radius * size.z,
                         .bone = bone,
                         .last = height == -0.6f ? Detail::near : Detail::far});
    }
    Add({.stuff = stuff, .space = space, .sides = sides, .last = last}, rings);
}

} // namespace people
