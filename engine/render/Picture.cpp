#include "engine/render/Picture.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cstring>
#include <mutex>
#include <set>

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

} // namespace

Picture Picture::Filled(int width, int height, Color color) {
    Picture picture;
    picture.width = std::max(width, 0);
    picture.height = std::max(height, 0);
    picture.rgba.resize(static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height) * 4);
    if (color.ToBytes() == 0) {
        return picture; // as it is
    }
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
