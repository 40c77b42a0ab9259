#pragma once
// Texture: a picture on the graphics card, from a file, from pixels made by program, or as a target to draw into.

#include "engine/core/Object.h"
#include "engine/maths/Color.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

GAME_ENUM(TextureFormat, int, Rgba8, R8, Rg8, Rgba16F, R16F, Rg16F, Rgba32F, R32F, Depth)
GAME_ENUM(TextureFilter, int, Nearest, Linear)
GAME_ENUM(TextureWrap, int, Repeat, Clamp)

struct TextureSettings {
    TextureFormat format = TextureFormat::Rgba8;
    bool isSrgb = true; // colours as they are shown; false for normals, masks and other data
    bool hasMips = true;
    bool isTarget = false; // can be drawn into
    int layers = 1;        // more than one makes an array
    int samples = 1;
    TextureFilter filter = TextureFilter::Linear;
    TextureWrap wrap = TextureWrap::Repeat;
};

// Pixels in memory: four bytes each, row 0 at the bottom.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> rgba;

    static Picture Filled(int width, int height, Color color);
    // PNG or JPEG. An unreadable one is logged once and comes as a checkered placeholder.
    static Picture FromFile(const std::string& path);
    static bool TryDecode(std::span<const std::uint8_t> bytes, Picture& picture);
    std::vector<std::uint8_t> EncodePng() const;
    std::vector<std::uint8_t> EncodeJpeg(int quality = 90) const;
    bool SavePng(const std::string& path) const;

    Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, Color color);
};

class Texture final : public Object {
public:
    static std::shared_ptr<Texture> FromPicture(const Picture& picture, TextureSettings settings = {});
    static std::shared_ptr<Texture> Create(int width, int height, TextureSettings settings);
    // One white, black or flat-normal pixel, shared.
    static std::shared_ptr<Texture> White();
    static std::shared_ptr<Texture> Black();
    static std::shared_ptr<Texture> FlatNormal();
    ~Texture() override;

    int GetWidth() const { return _width; }
    int GetHeight() const { return _height; }
    const TextureSettings& GetSettings() const { return _settings; }
    std::size_t GetMemory() const; // bytes on the graphics card

    void Upload(const Picture& picture, int layer = 0);
    void UploadRaw(std::span<const std::byte> pixels, int layer = 0);
    void GenerateMips();
    Picture Read() const;
    unsigned GetHandle() const { return _handle; }

private:
    Texture(int width, int height, TextureSettings settings);

    int _width;
    int _height;
    TextureSettings _settings;
    unsigned _handle = 0;
};

} // namespace engine
