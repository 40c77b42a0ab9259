#include "engine/render/Mips.h"

#include <algorithm>
#include <array>

namespace engine {

namespace {

constexpr int solidFrom = 128; // alpha, as shaders cut it

// Colours count by their alpha, or the holes' colour would bleed into the edges.
void AveragePixels(const Picture& large, int x, int y, std::uint8_t* output) {
    std::array<int, 4> sum{};
    int count = 0;
    for (int row = 2 * y; row < std::min(2 * y + 2, large.height); ++row) {
        for (int column = 2 * x; column < std::min(2 * x + 2, large.width); ++column) {
            const std::uint8_t* pixel = &large.rgba[static_cast<std::size_t>(row * large.width + column) * 4];
            for (std::size_t i = 0; i < 3; ++i) {
                sum[i] += pixel[i] * (pixel[3] + 1);
            }
            sum[3] += pixel[3];
            ++count;
        }
    }
    for (std::size_t i = 0; i < 3; ++i) {
        output[i] = static_cast<std::uint8_t>(sum[i] / (sum[3] + count));
    }
    output[3] = static_cast<std::uint8_t>(sum[3] / count);
}

Picture MakeHalf(const Picture& large) {
    return Picture::Filled(std::max(large.width / 2, 1), std::max(large.height / 2, 1), Color::Clear());
}

Picture Halve(const Picture& large) {
    Picture half = MakeHalf(large);
    const std::size_t right = large.width > 1 ? 4 : 0;
    const std::size_t below = large.height > 1 ? static_cast<std::size_t>(large.width) * 4 : 0;
    std::uint8_t* output = half.rgba.data();
    for (int y = 0; y < half.height; ++y) {
        const std::uint8_t* input = large.rgba.data() + static_cast<std::size_t>(2 * y) * below;
        for (int x = 0; x < half.width; ++x, input += 8, output += 4) {
            for (std::size_t i = 0; i < 4; ++i) {
                const int sum = input[i] + input[i + right] + input[i + below] + input[i + below + right];
                output[i] = static_cast<std::uint8_t>((sum + 2) / 4);
            }
        }
    }
    return half;
}

Picture HalveCutout(const Picture& large) {
    Picture half = MakeHalf(large);
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            AveragePixels(large, x, y, &half.rgba[static_cast<std::size_t>(y * half.width + x) * 4]);
        }
    }
    return half;
}

std::array<std::size_t, 256> CountAlphas(const Picture& picture) {
    std::array<std::size_t, 256> counts{};
    for (std::size_t i = 3; i < picture.rgba.size(); i += 4) {
        ++counts[picture.rgba[i]];
    }
    return counts;
}

// The alpha that has `share` of all pixels at or above it.
int FindAlphaFor(const Picture& picture, double share) {
    const std::array<std::size_t, 256> counts = CountAlphas(picture);
    const double wanted = share * static_cast<double>(picture.rgba.size() / 4);
    std::size_t above = 0;
    for (int alpha = 255; alpha > 0; --alpha) {
        above += counts[static_cast<std::size_t>(alpha)];
        if (static_cast<double>(above) >= wanted) {
            return alpha;
        }
    }
    return 1;
}

std::vector<Picture> MakeAll(const Picture& picture, Picture (*halve)(const Picture&)) {
    std::vector<Picture> mips;
    const Picture* last = &picture;
    while (last->width > 1 || last->height > 1) {
        mips.push_back(halve(*last));
        last = &mips.back();
    }
    return mips;
}

} // namespace

std::vector<Picture> MakeMips(const Picture& picture) { return MakeAll(picture, Halve); }

std::vector<Picture> MakeCutoutMips(const Picture& picture) {
    const std::array<std::size_t, 256> counts = CountAlphas(picture);
    std::size_t solid = 0;
    for (std::size_t alpha = solidFrom; alpha < counts.size(); ++alpha) {
        solid += counts[alpha];
    }
    const double solidShare =
        static_cast<double>(solid) / static_cast<double>(std::max<std::size_t>(picture.rgba.size() / 4, 1));
    std::vector<Picture> mips = MakeAll(picture, HalveCutout);
    for (Picture& mip : mips) {
        const int border = FindAlphaFor(mip, solidShare);
        for (std::size_t i = 3; i < mip.rgba.size(); i += 4) {
            mip.rgba[i] = static_cast<std::uint8_t>(std::min(mip.rgba[i] * solidFrom / border, 255));
        }
    }
    return mips;
}

} // namespace engine
