#include "engine/render/InterfaceDrawing.h"

#include "engine/render/FrameCounters.h"
#include "engine/render/ShaderProgram.h"

#include <epoxy/gl.h>

#include <cmath>
#include <cstddef>

namespace engine {

namespace {

constexpr std::size_t mostQuads = 16384; // in one draw: their corners are counted with 16 bits

struct QuadBuffers {
    unsigned format = 0;
    unsigned vertices = 0;
    unsigned indices = 0;
};

unsigned MakeQuadIndices() {
    std::vector<std::uint16_t> indices;
    for (std::size_t quad = 0; quad < mostQuads; ++quad) {
        for (const int corner : {0, 1, 2, 0, 2, 3}) {
            indices.push_back(static_cast<std::uint16_t>(quad * 4 + static_cast<std::size_t>(corner)));
        }
    }
    unsigned buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof indices[0]), indices.data(),
                 GL_STATIC_DRAW);
    return buffer;
}

const QuadBuffers& GetQuadBuffers() {
    static const QuadBuffers buffers = [] {
        QuadBuffers made;
        glGenVertexArrays(1, &made.format);
        glBindVertexArray(made.format);
        const auto add = [](unsigned place, int size, GLenum type, bool isShare, std::size_t offset) {
            glEnableVertexAttribArray(place);
            glVertexAttribFormat(place, size, type, isShare, static_cast<unsigned>(offset));
            glVertexAttribBinding(place, 0);
        };
        add(0, 3, GL_FLOAT, false, offsetof(InterfaceVertex, position));
        add(1, 2, GL_FLOAT, false, offsetof(InterfaceVertex, uv));
        add(2, 4, GL_UNSIGNED_BYTE, true, offsetof(InterfaceVertex, color));
        add(3, 4, GL_FLOAT, false, offsetof(InterfaceVertex, extra));
        made.indices = MakeQuadIndices();
        glGenBuffers(1, &made.vertices);
        return made;
    }();
    return buffers;
}

const Material& GetPlainMaterial() {
    static const std::shared_ptr<Material> material = Material::Create("interface", "Interface");
    return *material;
}

} // namespace

InterfaceDrawing::InterfaceDrawing(const Matrix4x4& toClip, Vector2 size, const Texture& target)
    : _toClip(toClip),
      _pixelScale{static_cast<float>(target.GetWidth()) / size.x, static_cast<float>(target.GetHeight()) / size.y},
      _isTargetSrgb(target.GetSettings().format == TextureFormat::Rgba8 && target.GetSettings().isSrgb) {}

void InterfaceDrawing::Draw(const InterfaceBatch& batch) {
    if (batch.quads.size() < 4) {
        return;
    }
    const Material& material = batch.material ? *batch.material : GetPlainMaterial();
    const std::shared_ptr<Texture>& texture = batch.texture ? batch.texture : Texture::White();
    const TextureSettings& settings = texture->GetSettings();
    ShaderValues values;
    values.SetMatrix("_ToClip", _toClip);
    values.SetTexture("_MainTex", texture);
    values.SetFloat("_IsTextureSrgb", settings.format == TextureFormat::Rgba8 && settings.isSrgb ? 1.0f : 0.0f);
    values.SetFloat("_IsTargetSrgb", _isTargetSrgb ? 1.0f : 0.0f);
    material.GetProgram(ShaderPass::Color).Use({&values, &material.values, &ShaderGlobals::Get(), nullptr});

    if (batch.clip) {
        const auto toPixel = [](float value, float scale) { return static_cast<int>(std::lround(value * scale)); };
        const int left = toPixel(batch.clip->x, _pixelScale.x);
        const int bottom = toPixel(batch.clip->y, _pixelScale.y);
        const int right = toPixel(batch.clip->z, _pixelScale.x);
        const int top = toPixel(batch.clip->w, _pixelScale.y);
        glEnable(GL_SCISSOR_TEST);
        glScissor(left, bottom, std::max(right - left, 0), std::max(top - bottom, 0));
    }
    const QuadBuffers& buffers = GetQuadBuffers();
    glBindVertexArray(buffers.format);
    for (std::size_t first = 0; first + 4 <= batch.quads.size(); first += mostQuads * 4) {
        const std::span<const InterfaceVertex> part =
            batch.quads.subspan(first, std::min(mostQuads * 4, batch.quads.size() - first));
        glBindBuffer(GL_ARRAY_BUFFER, buffers.vertices);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(part.size_bytes()), part.data(), GL_STREAM_DRAW);
        glBindVertexBuffer(0, buffers.vertices, 0, sizeof(InterfaceVertex));
        const auto indexCount = static_cast<GLsizei>(part.size() / 4 * 6);
        glDrawElements(GL_TRIANGLES, indexCount, GL_UNSIGNED_SHORT, nullptr);
        ++frameCounters.draws;
        frameCounters.triangles += indexCount / 3;
    }
    if (batch.clip) {
        glDisable(GL_SCISSOR_TEST);
    }
}

} // namespace engine
