#include "engine/render/Mesh.h"

#include "engine/render/GraphicsCard.h"
#include "engine/render/MeshFormat.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <atomic>
#include <stdexcept>

namespace engine {

namespace {

std::atomic<std::size_t> totalMemory{0};

std::uint32_t PackNormal(Vector3 normal) {
    const auto pack = [](float value) {
        return static_cast<std::uint32_t>(RoundToInt(Clamp(value, -1.0f, 1.0f) * 511.0f)) & 1023u;
    };
    return pack(normal.x) | pack(normal.y) << 10 | pack(normal.z) << 20;
}

std::uint32_t PackColor(Color color) {
    const auto pack = [](float value) { return static_cast<std::uint32_t>(Clamp01(value) * 255.0f + 0.5f); };
    return pack(color.r) | pack(color.g) << 8 | pack(color.b) << 16 | pack(color.a) << 24;
}

void CheckCorners(const MeshData& data, const std::string& name) {
    for (const std::vector<std::uint32_t>& submesh : data.submeshes) {
        const auto highest = std::ranges::max_element(submesh);
        if (submesh.size() % 3 != 0 || (highest != submesh.end() && *highest >= data.vertices.size())) {
            throw std::invalid_argument("the mesh \"" + name + "\" has a triangle with a corner that doesn't exist");
        }
    }
}

void Fill(unsigned& buffer, const void* bytes, std::size_t size) {
    if (buffer == 0) {
        glGenBuffers(1, &buffer);
    }
    glBindBuffer(GL_ARRAY_BUFFER, buffer); // for indices, too: bound as such they would join a vertex layout
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), bytes, GL_STATIC_DRAW);
}

template <class Index>
std::size_t FillIndices(unsigned& buffer, const MeshData& data) {
    std::vector<Index> indices;
    for (const std::vector<std::uint32_t>& submesh : data.submeshes) {
        std::ranges::transform(submesh, std::back_inserter(indices),
                               [](std::uint32_t index) { return static_cast<Index>(index); });
    }
    Fill(buffer, indices.data(), indices.size() * sizeof(Index));
    return indices.size() * sizeof(Index);
}

} // namespace

std::shared_ptr<Mesh> Mesh::Create(MeshData data, std::string name) {
    std::shared_ptr<Mesh> mesh(new Mesh);
    mesh->_name = std::move(name);
    mesh->SetData(std::move(data));
    return mesh;
}

Mesh::~Mesh() {
    totalMemory -= _memory;
    GraphicsCard::Drop(GraphicsCard::Kind::Buffer, _buffers.vertices);
    GraphicsCard::Drop(GraphicsCard::Kind::Buffer, _buffers.indices);
}

int Mesh::GetIndexCount(int submesh) const { return static_cast<int>(GetSubmesh(submesh).indexCount); }

std::size_t Mesh::GetMemory() const { return _memory; }

std::size_t Mesh::GetTotalMemory() { return totalMemory; }

void Mesh::SetData(MeshData data) {
    CheckCorners(data, _name);
    _bounds = data.GetBounds();
    _vertexCount = static_cast<int>(data.vertices.size());
    _submeshes.clear();
    std::uint32_t firstIndex = 0;
    for (const std::vector<std::uint32_t>& submesh : data.submeshes) {
        _submeshes.push_back({firstIndex, static_cast<std::uint32_t>(submesh.size())});
        firstIndex += _submeshes.back().indexCount;
    }
    _data = std::make_unique<MeshData>(std::move(data));
    _isUploaded = false;
    _isReleased = false;
    ++_version;
}

void Mesh::Release() {
    _isReleased = true;
    if (_isUploaded) {
        _data.reset();
    }
}

const Mesh::Buffers& Mesh::GetBuffers() {
    if (!_isUploaded) {
        Upload();
    }
    return _buffers;
}

void Mesh::Upload() {
    std::vector<PackedVertex> vertices;
    vertices.reserve(_data->vertices.size());
    for (const Vertex& vertex : _data->vertices) {
        vertices.push_back({vertex.position, PackNormal(vertex.normal), vertex.uv, PackColor(vertex.color)});
    }
    Fill(_buffers.vertices, vertices.data(), vertices.size() * sizeof(PackedVertex));
    _buffers.hasShortIndices = vertices.size() <= 65536;
    const std::size_t indexMemory = _buffers.hasShortIndices ? FillIndices<std::uint16_t>(_buffers.indices, *_data)
                                                             : FillIndices<std::uint32_t>(_buffers.indices, *_data);
    totalMemory -= _memory;
    _memory = vertices.size() * sizeof(PackedVertex) + indexMemory;
    totalMemory += _memory;
    _isUploaded = true;
    if (_isReleased) {
        _data.reset();
    }
}

} // namespace engine
