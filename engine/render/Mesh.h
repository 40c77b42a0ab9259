#pragma once
// Mesh: triangles to be drawn. Triangles are clockwise seen from outside, and their outward normal is cross(b - a, c -
// a).

#include "engine/core/Object.h"
#include "engine/maths/Color.h"
#include "engine/maths/Shapes.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

struct Vertex {
    Vector3 position;
    Vector3 normal = Vector3::Up();
    Vector2 uv{};
    Color color = Color::White(); // stored in bytes
};

// Which sides of a box are wanted: those that nobody sees cost time all the same.
namespace BoxSides {
inline constexpr int left = 1;
inline constexpr int right = 2;
inline constexpr int bottom = 4;
inline constexpr int top = 8;
inline constexpr int back = 16;
inline constexpr int front = 32;
inline constexpr int all = 63;
inline constexpr int standing = all & ~bottom; // on the ground
inline constexpr int around = left | right | back | front;
} // namespace BoxSides

// Where an outline stands while it is swept along a path.
struct SweepFrame {
    Vector3 position;
    Vector3 right = Vector3::Right();
    Vector3 up = Vector3::Up();
    float distance = 0.0f; // metres along the path
};

// A mesh in the making, and what programs that build houses, roads and buses work with. Every shape faces outwards.
struct MeshData {
    std::vector<Vertex> vertices;
    // One list of triangles for each material slot.
    std::vector<std::vector<std::uint32_t>> submeshes{{}};
    // A box inside that one can't see through from any side, as of a house: what stands behind it isn't drawn.
    Bounds core{};

    std::uint32_t AddVertex(const Vertex& vertex);
    void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c, int submesh = 0);
    // Corners clockwise from outside; flat normal; uv over the whole face, with (0, 0) at a and (0, 1) at b.
    void AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color = Color::White(), int submesh = 0);
    void AddBox(Vector3 center, Vector3 size, Color color = Color::White(), int submesh = 0, int sides = BoxSides::all);
    // Edges cut off `bevel` metres wide and shaded round.
    void AddBevelledBox(Vector3 center, Vector3 size, float bevel, Color color = Color::White(), int submesh = 0);
    void AddCylinder(Vector3 bottom, float radiusBottom, float radiusTop, float height, int sides,
                     Color color = Color::White(), int submesh = 0, bool isClosed = true);
    // Turns a line of (radius, height) points, from bottom to top, about the y axis through `center`. Shaded round, but
    // with a sharp edge where a point stands twice.
    void AddLathe(Vector3 center, std::span<const Vector2> profile, int sides, Color color = Color::White(),
                  int submesh = 0);
    // A round bar through these points, open at its ends; one radius for each point, or one for all.
    void AddTube(std::span<const Vector3> path, std::span<const float> radii, int sides, Color color = Color::White(),
                 int submesh = 0);
    // A flat outline of (x, y) points, clockwise seen along -z, as a plate from `back` to `front` along z.
    void AddPlate(std::span<const Vector2> outline, float back, float front, Color color = Color::White(),
                  int submesh = 0);
    // Pulls an open line of (right, up) points along a path. From left to right it faces up. Uv in metres: across and
    // along.
    void AddSweep(std::span<const Vector2> profile, std::span<const SweepFrame> path, Color color = Color::White(),
                  int submesh = 0);
    // Mirrored places keep their outsides outside.
    void Append(const MeshData& other, const Matrix4x4& place);

    void RecalculateNormals(); // smooth where vertices are shared
    Bounds GetBounds() const;
    std::size_t GetTriangleCount() const;
};

struct PackedMesh;

class Mesh final : public Object {
public:
    static std::shared_ptr<Mesh> Create(MeshData data, std::string name = {});
    ~Mesh() override;

    const std::string& GetName() const { return _name; }
    std::string_view GetDisplayName() const override { return _name; }
    const Bounds& GetBounds() const { return _bounds; }
    const Bounds& GetCore() const { return _core; } // see MeshData; of no size when there is none
    int GetVertexCount() const { return _vertexCount; }
    int GetSubmeshCount() const { return static_cast<int>(_submeshes.size()); }
    std::size_t GetMemory() const; // bytes on the graphics card, once it is there
    bool IsThere() const { return _isUploaded; }

    // Replaces everything; the next picture shows it. Throws std::invalid_argument when a triangle has a corner that
    // doesn't exist.
    void SetData(MeshData data);

    // Null after Release.
    const MeshData* GetData() const { return _data.get(); }

    // Frees the copy in memory; the mesh then can't be read any more, but still be replaced.
    void Release();

    // --- For drawing code ---

    struct Submesh {
        std::uint32_t firstIndex;
        std::uint32_t indexCount;
    };

    struct Buffers {
        unsigned vertices = 0;
        unsigned indices = 0;
        bool hasShortIndices = false; // 16 bits instead of 32
    };

    const Submesh& GetSubmesh(int submesh) const { return _submeshes[static_cast<std::size_t>(submesh)]; }

    // Uploads what has changed.
    const Buffers& GetBuffers();
    // Another one after each change of its shape, and never one that another mesh had.
    std::uint32_t GetVersion() const { return _version; }

    // Of all meshes on the graphics card.
    static std::size_t GetTotalMemory();

private:
    Mesh();
    void Upload();

    std::string _name;
    Bounds _bounds;
    Bounds _core;
    int _vertexCount = 0;
    std::vector<Submesh> _submeshes;
    std::unique_ptr<MeshData> _data;
    std::unique_ptr<PackedMesh> _packed; // of a mesh that was released before it was drawn
    Buffers _buffers;
    std::size_t _memory = 0;
    std::uint32_t _version = 0;
    bool _isUploaded = false;
};

} // namespace engine
