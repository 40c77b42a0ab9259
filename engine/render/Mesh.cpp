#include "engine/render/Mesh.h"

#include "engine/render/GraphicsCard.h"
#include "engine/render/MeshFormat.h"
#include "engine/render/UploadTimer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <atomic>
#include <stdexcept>

namespace engine {

namespace {

std::atomic<std::size_t> totalMemory{0};
std::atomic<std::uint32_t> lastVersion{0};

void CheckCorners(const MeshData& data, const std::string& name) {
    for (const std::vector<std::uint32_t>& submesh : data.submeshes) {
        const auto highest = std::ranges::max_element(submesh);
        if (submesh.size() % 3 != 0 || (highest != submesh.end() && *highest >= data.vertices.size())) {
            throw std::invalid_argument("the mesh \"" + name + "\" has a triangle with a corner that doesn't exist");
        }
    }
}

template <class Value>
std::size_t Fill(unsigned& buffer, const std::vector<Value>& values) {
    const std::size_t size = values.size() * sizeof(Value);
    if (buffer == 0) {
        glGenBuffers(1, &buffer);
    }
    glBindBuffer(GL_ARRAY_BUFFER, buffer); // for indices, too: bound as such they would join a vertex layout
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), values.data(), GL_STATIC_DRAW);
    return size;
}

} // namespace

Mesh::Mesh() = default;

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

std::size_t Mesh::GetMemory() const { return _memory; }

std::size_t Mesh::GetTotalMemory() { return totalMemory; }

void Mesh::SetData(MeshData data) {
    CheckCorners(data, _name);
    _bounds = data.GetBounds();
    _core = data.core;
    _vertexCount = static_cast<int>(data.vertices.size());
    _submeshes.clear();
    std::uint32_t firstIndex = 0;
    for (const std::vector<std::uint32_t>& submesh : data.submeshes) {
        _submeshes.push_back({firstIndex, static_cast<std::uint32_t>(submesh.size())});
        firstIndex += _submeshes.back().indexCount;
    }
    _data = std::make_unique<MeshData>(std::move(data));
    _packed.reset();
    _isUploaded = false;
    _version = ++lastVersion;
}

void Mesh::Release() {
    if (_data && !_isUploaded) {
        _packed = std::make_unique<PackedMesh>(*_data);
    }
    _data.reset();
}

const Mesh::Buffers& Mesh::GetBuffers() {
    if (!_isUploaded) {
        Upload();
    }
    return _buffers;
}

void Mesh::Upload() {
    const UploadTimer timer;
    const std::unique_ptr<PackedMesh> packed = _packed ? std::move(_packed) : std::make_unique<PackedMesh>(*_data);
    totalMemory -= _memory;
    _memory = Fill(_buffers.vertices, packed->vertices);
    _buffers.hasShortIndices = packed->longIndices.empty();
    _memory += _buffers.hasShortIndices ? Fill(_buffers.indices, packed->shortIndices)
                                        : Fill(_buffers.indices, packed->longIndices);
    totalMemory += _memory;
    _isUploaded = true;
}

} // namespace engine
