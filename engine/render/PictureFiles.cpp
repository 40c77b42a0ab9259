// Pictures as PNG and JPEG files. Both are left to the system's own libraries: a picture may come from anywhere, and
// their faults are mended with the system.

#include "engine/render/Picture.h"

#include <cstdio> // jpeglib.h needs it before itself
#include <jpeglib.h>
#include <memory>
#include <png.h>
#include <stdexcept>

namespace engine {

namespace {

constexpr std::size_t mostPixels = 64'000'000; // a tiny file may claim to hold any number

bool IsTooLarge(std::size_t width, std::size_t height) { return width * height > mostPixels; }

void RefuseEmpty(const Picture& picture) {
    if (picture.width <= 0 || picture.height <= 0) {
        throw std::invalid_argument("a picture without pixels can't be encoded");
    }
}

bool TryDecodePng(std::span<const std::uint8_t> bytes, Picture& picture) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
        return false;
    }
    image.format = PNG_FORMAT_RGBA;
    if (IsTooLarge(image.width, image.height)) {
        png_image_free(&image);
        return false;
    }
    Picture read = Picture::Filled(static_cast<int>(image.width), static_cast<int>(image.height), Color::Clear());
    const int fromTheBottom = -4 * read.width;
    if (!png_image_finish_read(&image, nullptr, read.rgba.data(), fromTheBottom, nullptr)) {
        return false;
    }
    picture = std::move(read);
    return true;
}

// Left alone, libjpeg ends the program when something is wrong.
void ThrowReason(j_common_ptr jpeg) {
    char reason[JMSG_LENGTH_MAX] = {};
    jpeg->err->format_message(jpeg, reason);
    throw std::runtime_error(reason);
}

template <class Coder>
struct Jpeg {
    jpeg_error_mgr errors{};
    Coder coder{};

    Jpeg() {
        coder.err = jpeg_std_error(&errors);
        errors.error_exit = ThrowReason;
        errors.output_message = [](j_common_ptr) {}; // warnings
    }

    ~Jpeg() { jpeg_destroy(reinterpret_cast<j_common_ptr>(&coder)); }
};

bool TryDecodeJpeg(std::span<const std::uint8_t> bytes, Picture& picture) {
    Jpeg<jpeg_decompress_struct> jpeg;
    jpeg_create_decompress(&jpeg.coder);
    jpeg_mem_src(&jpeg.coder, bytes.data(), bytes.size());
    jpeg_read_header(&jpeg.coder, TRUE);
    if (IsTooLarge(jpeg.coder.image_width, jpeg.coder.image_height)) {
        return false;
    }
    jpeg.coder.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg.coder);
    Picture read = Picture::Filled(static_cast<int>(jpeg.coder.output_width),
                                   static_cast<int>(jpeg.coder.output_height), Color::Clear());
    const std::size_t rowSize = static_cast<std::size_t>(read.width) * 4;
    while (jpeg.coder.output_scanline < jpeg.coder.output_height) {
        JSAMPROW row = read.rgba.data() + (jpeg.coder.output_height - 1 - jpeg.coder.output_scanline) * rowSize;
        jpeg_read_scanlines(&jpeg.coder, &row, 1);
    }
    jpeg_finish_decompress(&jpeg.coder);
    picture = std::move(read);
    return true;
}

} // namespace

bool Picture::TryDecode(std::span<const std::uint8_t> bytes, Picture& picture) {
    try {
        return TryDecodePng(bytes, picture) || TryDecodeJpeg(bytes, picture);
    } catch (const std::runtime_error&) { // it is neither, or damaged
        return false;
    }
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
    unsigned char* buffer = nullptr;
    unsigned long size = 0;
    Jpeg<jpeg_compress_struct> jpeg;
    jpeg_create_compress(&jpeg.coder);
    jpeg_mem_dest(&jpeg.coder, &buffer, &size);
    jpeg.coder.image_width = static_cast<JDIMENSION>(width);
    jpeg.coder.image_height = static_cast<JDIMENSION>(height);
    jpeg.coder.input_components = 4;
    jpeg.coder.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&jpeg.coder);
    jpeg_set_quality(&jpeg.coder, quality, TRUE);
    jpeg_start_compress(&jpeg.coder, TRUE);
    for (int y = height - 1; y >= 0; --y) {
        JSAMPROW row = const_cast<JSAMPROW>(rgba.data() + static_cast<std::ptrdiff_t>(y) * width * 4);
        jpeg_write_scanlines(&jpeg.coder, &row, 1);
    }
    jpeg_finish_compress(&jpeg.coder);
    const std::vector<std::uint8_t> bytes(buffer, buffer + size);
    std::free(buffer);
    return bytes;
}

} // namespace engine
