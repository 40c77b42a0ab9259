#include "game/people/figures/CornerShade.h"

#include "game/people/figures/Sculptor.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Vector3;

namespace {

constexpr int rays = 32;
constexpr float reach = 0.30f; // metres

struct Triangle {
    Vector3 a, e1, e2;
    Vector3 center;
    float radius;
};

std::vector<Triangle> GetTriangles(const engine::MeshData& mesh) {
    std::vector<Triangle> triangles;
    const std::vector<std::uint32_t>& corners = mesh.submeshes[0];
    for (std::size_t i = 0; i < corners.size(); i += 3) {
        const Vector3 a = mesh.vertices[corners[i]].position, b = mesh.vertices[corners[i + 1]].position,
                      c = mesh.vertices[corners[i + 2]].position;
        const Vector3 center = (a + b + c) / 3.0f;
        const float radius = std::max({Distance(a, center), Distance(b, center), Distance(c, center)});
        triangles.push_back({a, b - a, c - a, center, radius});
    }
    return triangles;
}

bool Hits(const Triangle& triangle, Vector3 from, Vector3 way) {
    const Vector3 p = Cross(way, triangle.e2);
    const float area = Dot(triangle.e1, p);
    if (std::fabs(area) < 1e-9f) {
        return false;
    }
    const Vector3 s = from - triangle.a;
    const float u = Dot(s, p) / area;
    const Vector3 q = Cross(s, triangle.e1);
    const float v = Dot(way, q) / area;
    const float hit = Dot(triangle.e2, q) / area;
    return u >= 0 && v >= 0 && u + v <= 1 && hit > 0.002f && hit < reach;
}

// Evenly over the sphere.
Vector3 GetWay(int ray) {
    const float y = 1 - 2 * (static_cast<float>(ray) + 0.5f) / rays;
    const float angle = 2.399963f * static_cast<float>(ray);
    const float r = std::sqrt(1 - y * y);
    return {r * std::cos(angle), y, r * std::sin(angle)};
}

} // namespace

void ShadeCorners(engine::MeshData& mesh, const engine::MeshData& around) {
    const std::vector<Triangle> triangles = GetTriangles(around);
    std::vector<const Triangle*> close;
    for (engine::Vertex& vertex : mesh.vertices) {
        const Vector3 from = vertex.position + vertex.normal * 0.012f;
        close.clear();
        for (const Triangle& triangle : triangles) {
            const float far = reach + triangle.radius;
            if ((triangle.center - from).SquareLength() < far * far &&
                Dot(triangle.center - from, vertex.normal) > -triangle.radius) {
                close.push_back(&triangle);
            }
        }
        float open = 0, all = 0;
        for (int ray = 0; ray < rays; ++ray) {
            const Vector3 way = GetWay(ray);
            const float facing = Dot(way, vertex.normal);
            if (facing <= 0.05f) {
                continue;
            }
            all += facing;
            if (std::ranges::none_of(close, [&](const Triangle* triangle) { return Hits(*triangle, from, way); })) {
                open += facing;
            }
        }
        SetOpenness(vertex, all > 0 ? 0.25f + 0.75f * open / all : 1);
    }
}

} // namespace people
