#include "engine/render/MeshFormat.h"

#include <epoxy/gl.h>

#include <cstddef>

namespace engine {

namespace {

constexpr unsigned vertexBuffer = 0;
constexpr unsigned instanceBuffer = 1;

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

void BindMeshFormat() {
    static const unsigned format = MakeFormat();
    glBindVertexArray(format);
}

} // namespace engine
