#include "engine/render/Picture.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cstdio> // jpeglib.h needs it before itself
#include <cstring>
#include <jpeglib.h>
#include <memory>
#include <mutex>
#include <png.h>
#include <set>
#include <stdexcept>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 16384
#include <stb_image.h>

namespace engine {

namespace {

// What nobody takes for a real picture.
Picture MakePlaceholder() {
    constexpr int side = 16;
    Picture picture = Picture::Filled(side, side, Color{1.0f, 0.0f, 1.0f, 1.0f});
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            if ((x / 4 + y / 4) % 2 == 0) {
                picture.SetPixel(x, y, Color{0.2f, 0.2f, 0.2f, 1.0f});
            }
        }
    }
    return picture;
}

void LogUnreadable(const std::filesystem::path& path) {
    static std::mutex mutex;
    static std::set<std::filesystem::path> logged;
    const std::scoped_lock lock(mutex);
    if (logged.insert(path).second) {
        Log::Error("The picture " + path.string() + " can't be read; a placeholder is shown.");
    }
}

void RefuseEmpty(const Picture& picture) {
    if (picture.width <= 0 || picture.height <= 0) {
        throw std::invalid_argument("a picture without pixels can't be encoded");
    }
}

} // namespace

Picture Picture::Filled(int width, int height, Color color) {
    Picture picture;
    picture.width = std::max(width, 0);
    picture.height = std::max(height, 0);
    picture.rgba.resize(static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height) * 4);
    const std::uint8_t pixel[4] = {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)};
    for (std::size_t i = 0; i < picture.rgba.size(); i += 4) {
        std::memcpy(&picture.rgba[i], pixel, 4);
    }
    return picture;
}

Picture Picture::FromFile(const std::filesystem::path& path) {
    Picture picture;
    const std::optional<std::string> bytes = Files::Read(path);
    if (!bytes || !TryDecode({reinterpret_cast<const std::uint8_t*>(bytes->data()), bytes->size()}, picture)) {
        LogUnreadable(path);
        return MakePlaceholder();
    }
    return picture;
}

bool Picture::TryDecode(std::span<const std::uint8_t> bytes, Picture& picture) {
    int width = 0;
    int height = 0;
    int channels = 0;
    stbi_set_flip_vertically_on_load_thread(1);
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(bytes.data(), static_cast<int>(bytes.size()), &width, &height, &channels, 4),
        stbi_image_free);
    if (!pixels) {
        return false;
    }
    picture.width = width;
    picture.height = height;
    picture.rgba.assign(pixels.get(),
                        pixels.get() + static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4);
    return true;
}

std::vector<std::uint8_t> Picture::EncodePng() const {
    RefuseEmpty(*this);
    std::vector<std::uint8_t> bytes;
    const auto append = [](png_structp png, png_bytep data, png_size_t size) {
        auto* output = static_cast<std::vector<std::uint8_t>*>(png_get_io_ptr(png));
        output->insert(output->end(), data, data + size);
    };
    const auto fail = [](png_structp, png_const_charp reason) { throw std::runtime_error(reason); };
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, fail, nullptr);
    png_infop info = png_create_info_struct(png);
    png_set_write_fn(png, &bytes, append, nullptr);
    png_set_compression_level(png, 1); // a tenth of the time for a little more size
    png_set_filter(png, 0, PNG_FILTER_SUB);
    png_set_IHDR(png, info, static_cast<png_uint_32>(width), static_cast<png_uint_32>(height), 8, PNG_COLOR_TYPE_RGBA,
                 PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_write_info(png, info);
    for (int y = height - 1; y >= 0; --y) {
        png_write_row(png, rgba.data() + static_cast<std::ptrdiff_t>(y) * width * 4);
    }
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return bytes;
}

std::vector<std::uint8_t> Picture::EncodeJpeg(int quality) const {
    RefuseEmpty(*this);
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors{};
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* buffer = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &buffer, &size);
    jpeg.image_width = static_cast<JDIMENSION>(width);
    jpeg.image_height = static_cast<JDIMENSION>(height);
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    for (int y = height - 1; y >= 0; --y) {
        JSAMPROW row = const_cast<JSAMPROW>(rgba.data() + static_cast<std::ptrdiff_t>(y) * width * 4);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    const std::vector<std::uint8_t> bytes(buffer, buffer + size);
    std::free(buffer);
    return bytes;
}

bool Picture::SavePng(const std::filesystem::path& path) const {
    const std::vector<std::uint8_t> bytes = EncodePng();
    std::string error;
    if (!Files::WriteSafely(path, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}, error)) {
        Log::Error("The picture isn't saved: " + error);
        return false;
    }
    return true;
}

std::size_t Picture::FindPixel(int x, int y) const {
    const bool isInside = x >= 0 && y >= 0 && x < width && y < height;
    return isInside ? (static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)) * 4
                    : rgba.size();
}

Color Picture::GetPixel(int x, int y) const {
    const std::size_t pixel = FindPixel(x, y);
    if (pixel == rgba.size()) {
        return Color::Clear();
    }
    const auto share = [&](std::size_t channel) { return static_cast<float>(rgba[pixel + channel]) / 255.0f; };
    return {share(0), share(1), share(2), share(3)};
}

void Picture::SetPixel(int x, int y, Color color) {
    const std::size_t pixel = FindPixel(x, y);
    if (pixel == rgba.size()) {
        return;
    }
    rgba[pixel] = ToByte(color.r);
    rgba[pixel + 1] = ToByte(color.g);
    rgba[pixel + 2] = ToByte(color.b);
    rgba[pixel + 3] = ToByte(color.a);
}

Picture Picture::Shrunk(int factor) const {
    Picture small = Filled(width / factor, height / factor, Color::Clear());
    const std::size_t rowSize = static_cast<std::size_t>(width) * 4;
    const unsigned count = static_cast<unsigned>(factor * factor);
    std::uint8_t* output = small.rgba.data();
    for (int y = 0; y < small.height; ++y) {
        for (int x = 0; x < small.width * 4; ++x) {
            const std::uint8_t* corner = rgba.data() + static_cast<std::size_t>(y * factor) * rowSize +
                                         static_cast<std::size_t>(x / 4 * factor * 4 + x % 4);
            unsigned sum = 0;
            for (int row = 0; row < factor; ++row) {
                for (int column = 0; column < factor; ++column) {
                    sum += corner[static_cast<std::size_t>(row) * rowSize + static_cast<std::size_t>(column) * 4];
                }
            }
            *output++ = static_cast<std::uint8_t>((sum + count / 2) / count);
        }
    }
    return small;
}

} // namespace engine
