#include "engine/render/MeshFormat.h"

#include "engine/render/Mesh.h"

#include <epoxy/gl.h>

#include <cstddef>

namespace engine {

namespace {

constexpr unsigned vertexBuffer = 0;
constexpr unsigned instanceBuffer = 1;

std::uint32_t PackNormal(Vector3 normal) {
    const auto pack = [](float value) {
        return static_cast<std::uint32_t>(RoundToInt(Clamp(value, -1.0f, 1.0f) * 511.0f)) & 1023u;
    };
    return pack(normal.x) | pack(normal.y) << 10 | pack(normal.z) << 20;
}

unsigned MakeFormat() {
    unsigned format = 0;
    glGenVertexArrays(1, &format);
    glBindVertexArray(format);
    const auto add = [](unsigned place, unsigned buffer, int size, GLenum type, bool isShare, std::size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribFormat(place, size, type, isShare, static_cast<unsigned>(offset));
        glVertexAttribBinding(place, buffer);
    };
    add(0, vertexBuffer, 3, GL_FLOAT, false, offsetof(PackedVertex, position));
    add(1, vertexBuffer, 4, GL_INT_2_10_10_10_REV, true, offsetof(PackedVertex, normal));
    add(2, vertexBuffer, 2, GL_FLOAT, false, offsetof(PackedVertex, uv));
    add(3, vertexBuffer, 4, GL_UNSIGNED_BYTE, true, offsetof(PackedVertex, color));
    for (unsigned row = 0; row < 3; ++row) {
        add(4 + row, instanceBuffer, 4, GL_FLOAT, false, offsetof(Instance, rows) + row * sizeof(Vector4));
    }
    add(7, instanceBuffer, 4, GL_FLOAT, false, offsetof(Instance, tint));
    glEnableVertexAttribArray(8);
    glVertexAttribIFormat(8, 3, GL_UNSIGNED_INT, offsetof(Instance, renderingLayers));
    glVertexAttribBinding(8, instanceBuffer);
    glVertexBindingDivisor(instanceBuffer, 1);
    return format;
}

} // namespace

PackedMesh::PackedMesh(const MeshData& data) {
    vertices.reserve(data.vertices.size());
    for (const Vertex& vertex : data.vertices) {
        vertices.push_back({vertex.position, PackNormal(vertex.normal), vertex.uv, vertex.color.ToBytes()});
    }
    const bool areShort = vertices.size() <= 65536;
    for (const std::vector<std::uint32_t>& submesh : data.submeshes) {
        if (areShort) {
            shortIndices.insert(shortIndices.end(), submesh.begin(), submesh.end());
        } else {
            longIndices.insert(longIndices.end(), submesh.begin(), submesh.end());
        }
    }
}

void BindMeshFormat() {
    thread_local const unsigned format = MakeFormat();
    glBindVertexArray(format);
}

void BindNoMesh() {
    thread_local const unsigned nothing = [] {
        unsigned made = 0;
        glGenVertexArrays(1, &made);
        return made;
    }();
    glBindVertexArray(nothing);
}

} // namespace engine
