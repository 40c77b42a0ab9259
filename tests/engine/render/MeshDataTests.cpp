#include "engine/render/Mesh.h"

#include <gtest/gtest.h>

#include <functional>

namespace engine {
namespace {

// Six times the volume inside, above 0 when the triangles of a closed shape face outwards.
float MeasureVolume(const MeshData& mesh) {
    float volume = 0.0f;
    for (const std::vector<std::uint32_t>& submesh : mesh.submeshes) {
        for (std::size_t i = 0; i < submesh.size(); i += 3) {
            const Vector3 a = mesh.vertices[submesh[i]].position;
            const Vector3 b = mesh.vertices[submesh[i + 1]].position;
            const Vector3 c = mesh.vertices[submesh[i + 2]].position;
            volume += Dot(a, Cross(b, c)) / 6.0f;
        }
    }
    return volume;
}

void ExpectNormalsOutside(const MeshData& mesh) {
    for (const std::vector<std::uint32_t>& submesh : mesh.submeshes) {
        for (std::size_t i = 0; i < submesh.size(); i += 3) {
            const Vertex& a = mesh.vertices[submesh[i]];
            const Vertex& b = mesh.vertices[submesh[i + 1]];
            const Vertex& c = mesh.vertices[submesh[i + 2]];
            const Vector3 facing = Cross(b.position - a.position, c.position - a.position);
            EXPECT_GT(facing.Length(), 0.0f) << "an empty triangle";
            for (const Vertex& corner : {a, b, c}) {
                EXPECT_GT(Dot(facing, corner.normal), 0.0f);
                EXPECT_NEAR(corner.normal.Length(), 1.0f, 1e-4f);
            }
        }
    }
}

struct Shape {
    const char* name;
    std::function<void(MeshData&)> add;
    float volume; // cubic metres; 0 for open shapes
    Vector3 low;
    Vector3 high;
};

TEST(MeshData, ShapesFaceOutwards) {
    const Vector2 vase[] = {{0, 0}, {1, 0}, {1, 0}, {2, 2}, {2, 2}, {0, 2}};
    const Vector2 hook[] = {{0, 0}, {0, 3}, {1, 3}, {1, 1}, {2, 1}, {2, 0}};
    const Vector2 kerb[] = {{-1, 0}, {0, 0}, {0, 0.5f}, {1, 0.5f}};
    const SweepFrame road[] = {{{0, 0, 0}}, {{0, 0, 5}, Vector3::Right(), Vector3::Up(), 5}};
    const Vector3 rail[] = {{0, 0, 0}, {0, 4, 0}};
    const float thickness[] = {0.5f};
    const Shape shapes[] = {
        {"box", [](MeshData& m) { m.AddBox({1, 2, 3}, {2, 4, 6}); }, 48, {0, 0, 0}, {2, 4, 6}},
        {"bevelled box", [](MeshData& m) { m.AddBevelledBox({}, {2, 2, 2}, 0.1f); }, 7.885f, {-1, -1, -1}, {1, 1, 1}},
        {"cylinder", [](MeshData& m) { m.AddCylinder({}, 1, 1, 2, 64); }, 6.273f, {-1, 0, -1}, {1, 2, 1}},
        {"cone", [](MeshData& m) { m.AddCylinder({}, 1, 0, 3, 64); }, 3.137f, {-1, 0, -1}, {1, 3, 1}},
        {"lathe", [&](MeshData& m) { m.AddLathe({}, vase, 64); }, 14.64f, {-2, 0, -2}, {2, 2, 2}},
        {"plate", [&](MeshData& m) { m.AddPlate(hook, 0, 2); }, 8, {0, 0, 0}, {2, 3, 2}},
        {"sweep", [&](MeshData& m) { m.AddSweep(kerb, road); }, 0, {-1, 0, 0}, {1, 0.5f, 5}},
        {"tube", [&](MeshData& m) { m.AddTube(rail, thickness, 4); }, 0, {-0.5f, 0, -0.5f}, {0.5f, 4, 0.5f}},
    };
    for (const Shape& shape : shapes) {
        SCOPED_TRACE(shape.name);
        MeshData mesh;
        shape.add(mesh);
        ExpectNormalsOutside(mesh);
        if (shape.volume > 0) {
            EXPECT_NEAR(MeasureVolume(mesh), shape.volume, shape.volume * 0.005f);
        }
        EXPECT_LT(Distance(mesh.GetBounds().GetMin(), shape.low), 1e-4f);
        EXPECT_LT(Distance(mesh.GetBounds().GetMax(), shape.high), 1e-4f);
    }
}

TEST(MeshData, AppendKeepsOutsidesOutsideAndSlotsApart) {
    MeshData part;
    part.AddBevelledBox({3, 0, 0}, {1, 2, 3}, 0.1f);
    part.AddBox({3, 4, 0}, {1, 1, 1}, Color::White(), 1);
    MeshData whole;
    whole.AddBox({}, {1, 1, 1});
    const Quaternion turn = Quaternion::Euler(20, 130, 40);
    whole.Append(part, Matrix4x4::Trs({5, 0, 0}, turn, {2, 1, 0.5f}));
    whole.Append(part, Matrix4x4::Trs({-5, 0, 0}, turn, {-2, 1, 0.5f}));

    ExpectNormalsOutside(whole);
    EXPECT_NEAR(MeasureVolume(whole), 1 + 2 * MeasureVolume(part), 1e-3f);
    ASSERT_EQ(whole.submeshes.size(), 2u);
    EXPECT_EQ(whole.submeshes[1].size(), 2 * part.submeshes[1].size());
    EXPECT_EQ(whole.GetTriangleCount(), 12 + 2 * part.GetTriangleCount());
}

TEST(MeshData, NormalsAreSmoothWhereVerticesAreShared) {
    MeshData roof; // two slopes of 45 degrees that share their ridge, some millimetres wide
    for (Vector3 point : {Vector3{-1, 0, 0}, {-1, 0, 1}, {0, 1, 1}, {0, 1, 0}, {1, 0, 1}, {1, 0, 0}}) {
        roof.AddVertex({point * 0.001f, {}, {}});
    }
    roof.AddTriangle(0, 1, 2);
    roof.AddTriangle(0, 2, 3);
    roof.AddTriangle(3, 2, 4);
    roof.AddTriangle(3, 4, 5);
    roof.RecalculateNormals();
    EXPECT_NEAR(roof.vertices[0].normal.x, -std::sqrt(0.5f), 1e-4f);
    EXPECT_NEAR(roof.vertices[5].normal.x, std::sqrt(0.5f), 1e-4f);
    EXPECT_GT(roof.vertices[3].normal.y, 0.9f);
}

} // namespace
} // namespace engine
