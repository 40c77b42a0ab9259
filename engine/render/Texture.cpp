#include "engine/render/Texture.h"

#include "engine/maths/Maths.h"
#include "engine/render/GraphicsCard.h"
#include "engine/render/Mips.h"
#include "engine/render/TextureLimits.h"
#include "engine/render/UploadTimer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <atomic>
#include <bit>
#include <cstring>
#include <stdexcept>

namespace engine {

namespace {

struct FormatInfo {
    GLenum storage;
    GLenum srgbStorage;
    GLenum channels;
    GLenum type;
    std::size_t pixelSize; // bytes
};

const FormatInfo& GetInfo(TextureFormat format) {
    static constexpr FormatInfo infos[] = {
        {GL_RGBA8, GL_SRGB8_ALPHA8, GL_RGBA, GL_UNSIGNED_BYTE, 4},
        {GL_R8, GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1},
        {GL_RG8, GL_RG8, GL_RG, GL_UNSIGNED_BYTE, 2},
        {GL_RGBA16F, GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, 8},
        {GL_R16F, GL_R16F, GL_RED, GL_HALF_FLOAT, 2},
        {GL_RG16F, GL_RG16F, GL_RG, GL_HALF_FLOAT, 4},
        {GL_RGBA32F, GL_RGBA32F, GL_RGBA, GL_FLOAT, 16},
        {GL_R32F, GL_R32F, GL_RED, GL_FLOAT, 4},
        {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, 4},
        {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT, 2},
    };
    static_assert(std::size(infos) == memberCount<TextureFormat>);
    return infos[static_cast<std::size_t>(format)];
}

std::atomic<std::size_t> totalMemory{0};

// Binding to change a texture must not disturb what drawing code has bound.
class TemporaryBinding {
public:
    TemporaryBinding(GLenum target, unsigned handle) : _target(target) {
        glActiveTexture(GL_TEXTURE15);
        glBindTexture(target, handle);
    }

    ~TemporaryBinding() { glBindTexture(_target, 0); }

private:
    GLenum _target;
};

Picture ToPicture(std::span<const std::byte> pixels, int width, int height) {
    Picture picture;
    picture.width = width;
    picture.height = height;
    picture.rgba.resize(pixels.size());
    std::memcpy(picture.rgba.data(), pixels.data(), pixels.size());
    return picture;
}

std::shared_ptr<Texture> MakePixel(Color color, bool isSrgb) {
    return Texture::FromPicture(Picture::Filled(1, 1, color), {.isSrgb = isSrgb, .hasMips = false});
}

} // namespace

Texture::Texture(int width, int height, TextureSettings settings)
    : _width(width), _height(height), _settings(settings) {}

std::shared_ptr<Texture> Texture::Create(int width, int height, TextureSettings settings) {
    if (width <= 0 || height <= 0 || settings.layers <= 0) {
        throw std::invalid_argument("a texture needs at least one pixel");
    }
    return std::shared_ptr<Texture>(new Texture(width, height, settings));
}

TextureLimits& TextureLimits::Get() {
    static TextureLimits limits;
    return limits;
}

static int CountHalvings(const Picture& picture) {
    constexpr int leastSize = 32; // pixels
    const TextureLimits& limits = TextureLimits::Get();
    int halvings = limits.mipLimit;
    if (static_cast<float>(Texture::GetTotalMemory() >> 20) > limits.memoryMB) {
        halvings = std::max(halvings, limits.mostReduction);
    }
    while (halvings > 0 && std::min(picture.width, picture.height) >> halvings < leastSize) {
        --halvings;
    }
    return halvings;
}

std::shared_ptr<Texture> Texture::FromPicture(const Picture& picture, TextureSettings settings) {
    if (const int halvings = settings.hasMips && !settings.isTarget ? CountHalvings(picture) : 0; halvings > 0) {
        const Picture small = picture.Shrunk(1 << halvings);
        const std::shared_ptr<Texture> texture = Create(small.width, small.height, settings);
        texture->Upload(small);
        return texture;
    }
    std::shared_ptr<Texture> texture = Create(picture.width, picture.height, settings);
    texture->Upload(picture);
    return texture;
}

std::shared_ptr<Texture> Texture::White() {
    static const std::shared_ptr<Texture> texture = MakePixel(Color::White(), true);
    return texture;
}

std::shared_ptr<Texture> Texture::Black() {
    static const std::shared_ptr<Texture> texture = MakePixel(Color::Black(), true);
    return texture;
}

std::shared_ptr<Texture> Texture::FlatNormal() {
    static const std::shared_ptr<Texture> texture = MakePixel({0.5f, 0.5f, 1.0f, 1.0f}, false);
    return texture;
}

Texture::~Texture() {
    totalMemory -= GetMemory();
    GraphicsCard::Drop(GraphicsCard::Kind::Texture, _handle);
}

int Texture::GetLayerCount() const { return _settings.isCube ? 6 : _settings.layers; }

int Texture::GetMipCount() const {
    return _settings.hasMips ? std::bit_width(static_cast<unsigned>(std::max(_width, _height))) : 1;
}

std::size_t Texture::GetMemory() const {
    if (_handle == 0) {
        return 0;
    }
    const std::size_t first = static_cast<std::size_t>(_width) * static_cast<std::size_t>(_height) *
                              static_cast<std::size_t>(GetLayerCount()) * GetInfo(_settings.format).pixelSize;
    return _settings.hasMips ? first * 4 / 3 : first;
}

std::size_t Texture::GetTotalMemory() { return totalMemory; }

unsigned Texture::GetTarget() const {
    if (_settings.isCube) {
        return GL_TEXTURE_CUBE_MAP;
    }
    return _settings.layers > 1 ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D;
}

void Texture::Upload(const Picture& picture, int layer) {
    if (picture.width != _width || picture.height != _height || _settings.format != TextureFormat::Rgba8) {
        throw std::invalid_argument("a picture must have the size and the format of the texture that it's for");
    }
    UploadRaw(std::as_bytes(std::span(picture.rgba)), layer);
}

void Texture::UploadRaw(std::span<const std::byte> pixels, int layer, int firstRow) {
    const std::size_t rowSize = static_cast<std::size_t>(_width) * GetInfo(_settings.format).pixelSize;
    const int rowCount = static_cast<int>(pixels.size() / rowSize);
    const bool isInside = firstRow >= 0 && firstRow + rowCount <= _height && layer >= 0 && layer < GetLayerCount();
    if (pixels.size() % rowSize != 0 || !isInside) {
        throw std::invalid_argument("these pixels aren't whole rows of the texture");
    }
    std::erase_if(_waiting, [&](const Waiting& older) {
        return older.layer == layer && older.firstRow >= firstRow &&
               older.firstRow + older.rowCount <= firstRow + rowCount;
    });
    _waiting.push_back({layer, firstRow, rowCount, {pixels.begin(), pixels.end()}});
}

unsigned Texture::GetHandle() const {
    if (_handle != 0 && _waiting.empty()) {
        return _handle;
    }
    const UploadTimer timer;
    if (_handle == 0) {
        MakeStorage();
    }
    if (!_waiting.empty()) {
        FlushUploads();
    }
    return _handle;
}

void Texture::MakeStorage() const {
    const FormatInfo& info = GetInfo(_settings.format);
    const GLenum target = GetTarget();
    const GLenum storage = _settings.isSrgb ? info.srgbStorage : info.storage;
    glGenTextures(1, &_handle);
    const TemporaryBinding binding(target, _handle);
    if (target == GL_TEXTURE_2D_ARRAY) {
        glTexStorage3D(target, GetMipCount(), storage, _width, _height, _settings.layers);
    } else {
        glTexStorage2D(target, GetMipCount(), storage, _width, _height);
    }
    const bool isSmooth = _settings.filter == TextureFilter::Linear && !IsDepth(_settings.format);
    const GLint between = isSmooth ? GL_LINEAR : GL_NEAREST;
    // Leaves hide where one size changes to the next.
    const bool blendsMips = TextureLimits::Get().blendsMips && !_settings.isCutout;
    const GLint smoothMips = blendsMips ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
    const GLint withMips = isSmooth ? smoothMips : GL_NEAREST_MIPMAP_NEAREST;
    const GLint edge = _settings.wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, between);
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, _settings.hasMips ? withMips : between);
    glTexParameteri(target, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(target, GL_TEXTURE_WRAP_T, edge);
    const float anisotropy = TextureLimits::Get().anisotropy;
    if (isSmooth && _settings.hasMips && anisotropy > 1.0f &&
        epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
        glTexParameterf(target, GL_TEXTURE_MAX_ANISOTROPY_EXT, anisotropy);
    }
    _kind = FindKind();
    totalMemory += GetMemory();
}

unsigned Texture::GetKind() const { return _handle != 0 ? _kind : FindKind(); }

unsigned Texture::FindKind() const {
    const auto isPower = [](int size) { return std::has_single_bit(static_cast<unsigned>(size)); };
    unsigned kind = static_cast<unsigned>(_settings.format);
    for (const bool each : {_settings.layers > 1, _settings.isCube, _settings.isSrgb, GetMipCount() > 1,
                            _settings.filter == TextureFilter::Linear, _settings.wrap == TextureWrap::Repeat,
                            isPower(_width), isPower(_height), _settings.isCutout, TextureLimits::Get().blendsMips,
                            TextureLimits::Get().anisotropy > 1.0f}) {
        kind = kind * 2 + each;
    }
    return kind;
}

// Of the texture that is bound.
static void MakeMipsOnCard(GLenum target) {
    GraphicsCard::FinishBeforeBaking(); // it draws them
    glGenerateMipmap(target);
}

void Texture::FlushUploads() const {
    const FormatInfo& info = GetInfo(_settings.format);
    const GLenum target = GetTarget();
    const TemporaryBinding binding(target, _handle);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    const auto upload = [&](int mip, int layer, int firstRow, int width, int height, const void* pixels) {
        if (target == GL_TEXTURE_2D_ARRAY) {
            glTexSubImage3D(target, mip, 0, firstRow, layer, width, height, 1, info.channels, info.type, pixels);
        } else {
            glTexSubImage2D(GetSide(layer), mip, 0, firstRow, width, height, info.channels, info.type, pixels);
        }
    };
    // An array is uploaded in parts, for each of which the card would make the mips of all its layers anew.
    const bool hasOwnMips = (_settings.isCutout || target == GL_TEXTURE_2D_ARRAY) && _settings.hasMips &&
                            _settings.format == TextureFormat::Rgba8;
    for (Waiting& waiting : _waiting) {
        upload(0, waiting.layer, waiting.firstRow, _width, waiting.rowCount, waiting.pixels.data());
        if (hasOwnMips) {
            const Picture picture = ToPicture(waiting.pixels, _width, waiting.rowCount);
            const bool isWhole = waiting.rowCount == _height;
            int mip = 0;
            for (const Picture& smaller : _settings.isCutout ? MakeCutoutMips(picture) : MakeMips(picture)) {
                if (!isWhole && (waiting.firstRow | waiting.rowCount) % (2 << mip) != 0) {
                    break; // there they aren't whole rows
                }
                ++mip;
                upload(mip, waiting.layer, waiting.firstRow >> mip, smaller.width, smaller.height, smaller.rgba.data());
            }
            if (!isWhole) { // the smallest ones still show what stood there before
                glTexParameteri(target, GL_TEXTURE_MAX_LEVEL, mip);
            }
        }
        waiting.pixels = {}; // an array of many layers would otherwise be in memory twice
    }
    _waiting = {};
    if (_settings.hasMips && !hasOwnMips) {
        MakeMipsOnCard(target);
    }
}

unsigned Texture::GetSide(int layer) const {
    return _settings.isCube ? GL_TEXTURE_CUBE_MAP_POSITIVE_X + static_cast<GLenum>(layer) : GL_TEXTURE_2D;
}

void Texture::GenerateMips() {
    if (_settings.hasMips && _handle != 0) {
        const TemporaryBinding binding(GetTarget(), _handle);
        MakeMipsOnCard(GetTarget());
    }
}

Picture Texture::Read(int layer) const {
    GraphicsCard::Need();
    const unsigned handle = GetHandle();
    unsigned framebuffer = 0;
    GLint before = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    if (GetTarget() == GL_TEXTURE_2D_ARRAY) {
        glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, handle, 0, layer);
    } else {
        glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GetSide(layer), handle, 0);
    }
    Picture picture = Picture::Filled(_width, _height, Color::Clear());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    if (GetInfo(_settings.format).type == GL_UNSIGNED_BYTE) {
        glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, picture.rgba.data());
    } else {
        std::vector<float> values(picture.rgba.size());
        glReadPixels(0, 0, _width, _height, GL_RGBA, GL_FLOAT, values.data());
        std::ranges::transform(values, picture.rgba.begin(), ToByte);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<unsigned>(before));
    glDeleteFramebuffers(1, &framebuffer);
    return picture;
}

} // namespace engine
