#pragma once
// Picture: pixels in memory, and PNG and JPEG files.

#include "engine/maths/Color.h"

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

namespace engine {

struct Picture {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> rgba; // four bytes a pixel, row 0 at the bottom

    static Picture Filled(int width, int height, Color color);

    // PNG or JPEG. An unreadable one is logged once and comes as a checkered placeholder.
    static Picture FromFile(const std::filesystem::path& path);
    // False leaves `picture` as it was.
    static bool TryDecode(std::span<const std::uint8_t> bytes, Picture& picture);

    // An empty picture can't be encoded: throws std::invalid_argument.
    std::vector<std::uint8_t> EncodePng() const;
    std::vector<std::uint8_t> EncodeJpeg(int quality = 90) const; // without alpha
    // False is logged with its reason.
    bool SavePng(const std::filesystem::path& path) const;

    // Outside it is clear, and nothing changes.
    Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, Color color);

    // Every `factor` x `factor` pixels become one.
    Picture Shrunk(int factor) const;

private:
    std::size_t FindPixel(int x, int y) const; // past the end when it is outside
};

} // namespace engine
