#pragma once
// Mesh: triangles to be drawn. Triangles are clockwise seen from outside, and their outward normal is cross(b - a, c -
// a).

#include "engine/core/Object.h"
#include "engine/maths/Color.h"
#include "engine/maths/Shapes.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

struct Vertex {
    Vector3 position;
    Vector3 normal = Vector3::Up();
    Vector2 uv;
    Color color = Color::White(); // stored in bytes
};

// A mesh in the making, and what programs that build houses, roads and buses work with.
struct MeshData {
    std::vector<Vertex> vertices;
    // One list of triangles for each material slot.
    std::vector<std::vector<std::uint32_t>> submeshes{{}};

    std::uint32_t AddVertex(const Vertex& vertex);
    void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c, int submesh = 0);
    // Corners clockwise from outside; flat normal; uv over the whole face.
    void AddQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color = Color::White(), int submesh = 0);
    void AddBox(Vector3 center, Vector3 size, Color color = Color::White(), int submesh = 0);
    void AddCylinder(Vector3 bottom, float radiusBottom, float radiusTop, float height, int sides,
                     Color color = Color::White(), int submesh = 0);
    void Append(const MeshData& other, const Matrix4x4& place);

    void RecalculateNormals(); // smooth where vertices are shared
    Bounds GetBounds() const;
    std::size_t GetTriangleCount() const;
};

class Mesh final : public Object {
public:
    static std::shared_ptr<Mesh> Create(MeshData data, std::string name = {});
    ~Mesh() override;

    const std::string& GetName() const { return _name; }
    const Bounds& GetBounds() const { return _bounds; }
    int GetVertexCount() const { return _vertexCount; }
    int GetSubmeshCount() const { return static_cast<int>(_submeshes.size()); }
    int GetIndexCount(int submesh) const;
    std::size_t GetMemory() const;

    // Replaces everything; the next picture shows it.
    void SetData(MeshData data);

    // Null after Release.
    const MeshData* GetData() const { return _data.get(); }

    // Frees the copy in memory; the mesh then can't be read or changed.
    void Release() { _data.reset(); }

private:
    friend class Renderer;

    struct Submesh {
        std::uint32_t firstIndex;
        std::uint32_t indexCount;
    };

    Mesh() = default;

    std::string _name;
    Bounds _bounds;
    int _vertexCount = 0;
    std::vector<Submesh> _submeshes;
    std::unique_ptr<MeshData> _data;
    unsigned _vertexBuffer = 0;
    unsigned _indexBuffer = 0;
    bool _isUploaded = false;
};

} // namespace engine
