/*
 * Makes faces, rounds their normals and then removes double vertices, in this order. AddFacet
 * gives each triangle three vertices with the normal of its face, which is what Smooth needs to
 * compare faces. Weld comes last, because it joins vertices only where their normals agree too,
 * and so keeps the creases that Smooth left sharp.
 */
#include "game/world/vehicles/VehicleMesh.h"

#include <array>
#include <cmath>
#include <map>

namespace world::vehicles {

using engine::Color;
using engine::MeshData;
using engine::Vector3;

void AddFacet(MeshData& mesh, const Vector3 (&corner)[4], Color color, int submesh) {
    for (int half = 0; half < 2; ++half) {
        const Vector3 a = corner[0], b = corner[half + 1], c = corner[half + 2];
        const Vector3 normal = Cross(b - a, c - a);
        // The length is twice the triangle's area. When a corner stands twice, one half has no
        // area and is dropped, so that a triangle remains.
        if (normal.Length() < 2e-5f) {
            continue;
        }
        // Scaled up first so that a small face doesn't arrive with a tiny length: 2e-5 becomes
        // 0.2.
        const Vector3 unit = (normal * 1e4f).Normalized();
        const std::uint32_t first = mesh.AddVertex({a, unit, {0, 0}, color});
        mesh.AddVertex({b, unit, {}, color});
        mesh.AddVertex({c, unit, {}, color});
        mesh.AddTriangle(first, first + 1, first + 2, submesh);
    }
}

// Rounds what meets at less than `crease` degrees, among the vertices from `first` on.
// `beside` are faces that touch a place without having a corner there.
using Touching = std::vector<std::pair<Vector3, Vector3>>; // place and normal
// Gives each vertex the sum of the face normals at its place that lie within `crease` of its own.
// At 48 degrees the least cosine is 0.67: faces that meet at 45 degrees (0.71) blend, those at 90
// (0) stay sharp.
void Smooth(MeshData& mesh, std::size_t first, float crease, const Touching& beside) {
    const auto key = [](Vector3 p) {
        // Places count as one when they round to the same step of 0.002.
        return std::array<int, 3>{engine::RoundToInt(p.x * 500), engine::RoundToInt(p.y * 500),
                                  engine::RoundToInt(p.z * 500)};
    };
    std::map<std::array<int, 3>, std::vector<std::size_t>> sharing;
    std::vector<Vector3> faces;
    for (std::size_t i = first; i < mesh.vertices.size(); ++i) {
        sharing[key(mesh.vertices[i].position)].push_back(i);
        // A copy of the flat normals, since the loop below overwrites those in the mesh while
        // others still have to be compared with them.
        faces.push_back(mesh.vertices[i].normal);
    }
    std::map<std::array<int, 3>, std::vector<Vector3>> touching;
    for (const auto& [place, normal] : beside) {
        touching[key(place)].push_back(normal);
    }
    const float least = std::cos(crease * engine::degreesToRadians);
    for (const auto& [place, members] : sharing) {
        for (std::size_t i : members) {
            Vector3 sum;
            for (std::size_t j : members) {
                if (Dot(faces[i - first], faces[j - first]) > least) {
                    sum += faces[j - first];
                }
            }
            if (const auto found = touching.find(place); found != touching.end()) {
                for (const Vector3& normal : found->second) {
                    // Counts double, as much as the two triangles of a facet would.
                    sum += Dot(faces[i - first], normal) > least ? normal * 2.0f : Vector3{};
                }
            }
            mesh.vertices[i].normal = sum.Normalized();
        }
    }
}

void Weld(MeshData& mesh) {
    MeshData welded;
    std::map<std::array<int, 10>, std::uint32_t> known;
    std::vector<std::uint32_t> moved;
    for (const engine::Vertex& v : mesh.vertices) {
        const auto r = [](float f, float scale) { return engine::RoundToInt(f * scale); };
        // Position, normal, texture place, colour and alpha must all agree after rounding. Alpha
        // is part of it because it holds the stuff and flags: paint never merges with trim at the
        // same place.
        const std::array<int, 10> key{
            r(v.position.x, 2000), r(v.position.y, 2000), r(v.position.z, 2000),
            r(v.normal.x, 100),    r(v.normal.y, 100),    r(v.normal.z, 100),
            r(v.uv.x, 1000),       r(v.uv.y, 1000),       static_cast<int>(v.color.ToBytes() & 0xFFFFFF),
            r(v.color.a, 255)};
        const auto [place, isNew] = known.try_emplace(key, static_cast<std::uint32_t>(welded.vertices.size()));
        if (isNew) {
            welded.vertices.push_back(v);
        }
        moved.push_back(place->second);
    }
    welded.submeshes = mesh.submeshes;
    for (auto& submesh : welded.submeshes) {
        for (std::uint32_t& corner : submesh) {
            // The triangles stay as they were and only point to the first vertex of each group.
            corner = moved[corner];
        }
    }
    mesh = std::move(welded);
}

} // namespace world::vehicles
