#include "engine/render/InterfaceDrawing.h"

#include "engine/render/FrameCounters.h"
#include "engine/render/GraphicsCard.h"
#include "engine/render/ShaderRehearsal.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <utility>

namespace engine {

namespace {

constexpr std::size_t mostQuads = 16384; // in one draw: their corners are counted with 16 bits
constexpr unsigned colorLocation = 7;

unsigned GetQuadIndices() {
    static const unsigned buffer = [] {
        std::vector<std::uint16_t> indices;
        for (std::size_t quad = 0; quad < mostQuads; ++quad) {
            for (const std::size_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) {
                indices.push_back(static_cast<std::uint16_t>(quad * 4 + corner));
            }
        }
        unsigned made = 0;
        glGenBuffers(1, &made);
        glBindBuffer(GL_ARRAY_BUFFER, made);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof indices[0]), indices.data(),
                     GL_STATIC_DRAW);
        return made;
    }();
    return buffer;
}

unsigned MakeFormat(std::size_t cornerSize) {
    unsigned format = 0;
    glGenVertexArrays(1, &format);
    glBindVertexArray(format);
    const unsigned floatCount = static_cast<unsigned>(cornerSize / 4 - 1);
    for (unsigned first = 0; first < floatCount; first += 4) {
        const unsigned location = first / 4;
        glEnableVertexAttribArray(location);
        glVertexAttribFormat(location, static_cast<int>(std::min(floatCount - first, 4u)), GL_FLOAT, GL_FALSE,
                             first * 4);
        glVertexAttribBinding(location, 0);
    }
    glEnableVertexAttribArray(colorLocation);
    glVertexAttribFormat(colorLocation, 4, GL_UNSIGNED_BYTE, GL_TRUE, floatCount * 4);
    glVertexAttribBinding(colorLocation, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, GetQuadIndices());
    return format;
}

const Material& GetPlainMaterial() {
    static const std::shared_ptr<Material> material = Material::Create("interface", "Interface");
    return *material;
}

} // namespace

// --- Quads ---

QuadBuffer::~QuadBuffer() { GraphicsCard::Drop(GraphicsCard::Kind::Buffer, _buffer); }

void QuadBuffer::SetBytes(std::span<const std::byte> bytes, std::size_t cornerSize) {
    _waiting.assign(bytes.begin(), bytes.end());
    _cornerSize = cornerSize;
    _quadCount = static_cast<int>(bytes.size() / cornerSize / 4);
    _isUploaded = false;
}

void QuadBuffer::Upload() {
    if (_isUploaded) {
        return;
    }
    if (_buffer == 0) {
        glGenBuffers(1, &_buffer);
    }
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_waiting.size()), _waiting.data(), GL_DYNAMIC_DRAW);
    _waiting = {};
    _isUploaded = true;
}

void QuadBuffer::Bind() {
    static std::map<std::size_t, unsigned> formats; // by the size of a corner
    Upload();
    unsigned& format = formats[_cornerSize];
    if (format == 0) {
        format = MakeFormat(_cornerSize);
    }
    glBindVertexArray(format);
}

// --- Drawing ---

InterfaceDrawing::InterfaceDrawing(const Matrix4x4& toClip, Vector3 eye, Vector2 size, const Texture& target)
    : _toClip(toClip), _eye(eye),
      _pixelScale{static_cast<float>(target.GetWidth()) / size.x, static_cast<float>(target.GetHeight()) / size.y},
      _isTargetSrgb(target.GetSettings().format == TextureFormat::Rgba8 && target.GetSettings().isSrgb) {}

void InterfaceDrawing::Draw(const InterfaceBatch& batch) {
    const int quadCount = batch.quadCount < 0 ? batch.quads->GetQuadCount() - batch.firstQuad : batch.quadCount;
    if (quadCount <= 0) {
        return;
    }
    if (_prepare) {
        std::exchange(_prepare, nullptr)();
    }
    const Material& material = batch.material ? *batch.material : GetPlainMaterial();
    const std::shared_ptr<Texture>& texture = batch.texture ? batch.texture : Texture::White();
    const TextureSettings& settings = texture->GetSettings();
    ShaderValues values;
    Matrix4x4 place = batch.place;
    for (int row = 0; row < 3; ++row) {
        place.At(row, 3) -= _eye[row];
    }
    values.SetMatrix("_ToClip", _toClip * place);
    values.SetTexture("_MainTex", texture);
    values.SetFloat("_IsTextureSrgb", settings.format == TextureFormat::Rgba8 && settings.isSrgb ? 1.0f : 0.0f);
    values.SetFloat("_IsTargetSrgb", _isTargetSrgb ? 1.0f : 0.0f);
    const bool isPlain = !batch.material; // as words are, which can't be left out; its shader is small
    const ShaderRehearsal::Patience patience(isPlain || ShaderRehearsal::IsWaiting());
    const ShaderSources sources{&values, &material.values, &ShaderGlobals::Get(), nullptr};
    if (!material.Use(ShaderPass::Color, sources, DrawStyle::Blended)) {
        return;
    }
    if (batch.clip) {
        SetClip(*batch.clip);
    }
    batch.quads->Bind();
    for (int done = 0; done < quadCount; done += static_cast<int>(mostQuads)) {
        const int first = batch.firstQuad + done;
        const int count = std::min(quadCount - done, static_cast<int>(mostQuads));
        const std::size_t start = static_cast<std::size_t>(first) * 4 * batch.quads->_cornerSize;
        glBindVertexBuffer(0, batch.quads->_buffer, static_cast<GLintptr>(start),
                           static_cast<GLsizei>(batch.quads->_cornerSize));
        glDrawElements(GL_TRIANGLES, count * 6, GL_UNSIGNED_SHORT, nullptr);
        ++frameCounters.draws;
        ++frameCounters.singles;
        frameCounters.triangles += count * 2;
    }
    if (batch.clip) {
        glDisable(GL_SCISSOR_TEST);
    }
}

void InterfaceDrawing::SetClip(const Vector4& clip) const {
    const auto toPixel = [](float value, float scale) { return RoundToInt(value * scale); };
    const int left = toPixel(clip.x, _pixelScale.x);
    const int bottom = toPixel(clip.y, _pixelScale.y);
    const int right = toPixel(clip.z, _pixelScale.x);
    const int top = toPixel(clip.w, _pixelScale.y);
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, std::max(right - left, 0), std::max(top - bottom, 0));
}

} // namespace engine
