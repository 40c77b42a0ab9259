#pragma once
// Texture: a picture on the graphics card, from a file, from pixels made by program, or as a target to draw into.
//
// Its pixels wait in memory until something is drawn with it, so that textures can be made on any thread, and without a
// graphics card. Whoever holds a texture keeps it alive: materials and global values never point at one that is gone.

#include "engine/core/Enum.h"
#include "engine/core/Object.h"
#include "engine/render/Picture.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

GAME_ENUM(TextureFormat, int, Rgba8, R8, Rg8, Rgba16F, R16F, Rg16F, Rgba32F, R32F, Depth, Depth16)

constexpr bool IsDepth(TextureFormat format) {
    return format == TextureFormat::Depth || format == TextureFormat::Depth16;
}
GAME_ENUM(TextureFilter, int, Nearest, Linear)
GAME_ENUM(TextureWrap, int, Repeat, Clamp)

struct TextureSettings {
    TextureFormat format = TextureFormat::Rgba8;
    int layers = 1;      // more than one makes an array
    bool isCube = false; // its layers are the sides +x, -x, +y, -y, +z, -z
    bool isSrgb = true;  // colours as they are shown; false for normals, masks and other data
    bool hasMips = true;
    bool isTarget = false; // can be drawn into
    // Leaves, grates: far away as much of it stays solid as there is from near, where alpha is above a half.
    bool isCutout = false;
    TextureFilter filter = TextureFilter::Linear;
    TextureWrap wrap = TextureWrap::Repeat;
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
    int GetLayerCount() const; // 6 for a cube
    int GetMipCount() const;
    const TextureSettings& GetSettings() const { return _settings; }
    std::size_t GetMemory() const; // bytes on the graphics card, once it is there

    // Of the texture's own size. Throws std::invalid_argument for another one.
    void Upload(const Picture& picture, int layer = 0);
    // Whole rows, upwards from `firstRow`, in the texture's own format.
    void UploadRaw(std::span<const std::byte> pixels, int layer = 0, int firstRow = 0);
    // Also done after each upload and by Renderer::DrawInto; needed after a camera has drawn into the texture.
    void GenerateMips();

    // What stands on the graphics card now; values beyond 0..1 are cut.
    Picture Read(int layer = 0) const;

    // For drawing code: what has waited is uploaded by this. The graphics card must be open.
    unsigned GetHandle() const;
    unsigned GetTarget() const;        // the kind of texture that the handle is
    unsigned GetKind() const;          // the same number for all that shaders read in the same way
    unsigned GetSide(int layer) const; // of a cube, to draw into; for others the target

    // Of all textures on the graphics card.
    static std::size_t GetTotalMemory();

private:
    struct Waiting {
        int layer;
        int firstRow;
        int rowCount;
        std::vector<std::byte> pixels;
    };

    Texture(int width, int height, TextureSettings settings);
    void MakeStorage() const;
    unsigned FindKind() const;
    void FlushUploads() const;

    int _width;
    int _height;
    TextureSettings _settings;
    mutable unsigned _handle = 0;
    mutable unsigned _kind = 0;
    mutable std::vector<Waiting> _waiting;
};

} // namespace engine
