/*
 * Turns a list of lamps into the bytes of one band, a square grid of ground texels around a
 * middle. AddLamp adds a lamp to the texels in its range, as a vector whose length is the
 * brightness and a height weighted by it; PaintStreetLights then packs each texel into four bytes.
 * Rows run along z and columns along x.
 */
#include "game/world/lamps/StreetLightMap.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Vector3;

static constexpr int resolution = StreetLightBand::resolution;

namespace {

struct Texel {
    Vector3 light; // towards where it comes from, as long as it is bright
    float height = 0.0f;
};

// Lamps far below or beside others hang at other heights: the brighter one counts more.
void AddLamp(const LampLight& lamp, const StreetLightBand& band, Vector3 middle, std::vector<Texel>& texels) {
    const float texel = band.GetTexel();
    // At least half a metre, so that `way` never has length zero and its length can be divided by
    // below.
    const float height = std::max(lamp.height, 0.5f);
    const float reach = std::sqrt(std::max(lamp.range * lamp.range - height * height, 0.0f));
    const auto getTexel = [&](float metres) {
        return static_cast<int>(std::floor((metres + 0.5f * band.size) / texel));
    };
    const float x = lamp.position.x - middle.x, z = lamp.position.z - middle.z;
    const float hangsAt = lamp.position.y - middle.y + lampHeightsBelow;
    for (int row = std::max(getTexel(z - reach), 1); row <= std::min(getTexel(z + reach), resolution - 2); ++row) {
        for (int column = std::max(getTexel(x - reach), 1); column <= std::min(getTexel(x + reach), resolution - 2);
             ++column) {
            const Vector3 way{x + 0.5f * band.size - (static_cast<float>(column) + 0.5f) * texel, height,
                              z + 0.5f * band.size - (static_cast<float>(row) + 0.5f) * texel};
            const float square = way.SquareLength();
            const float share = 1.0f - square / (lamp.range * lamp.range);
            if (share > 0.0f) {
                const float light = lamp.intensity * share * share / (1.0f + 0.25f * square);
                Texel& place = texels[static_cast<std::size_t>(row * resolution + column)];
                // Must come before the light is added, as it weighs the new lamp against the sum
                // so far: a lamp as bright as that sum moves the height halfway.
                place.height += (hangsAt - place.height) * light / (place.light.Length() + light);
                place.light += way * (light / std::sqrt(square));
            }
        }
    }
}

std::byte ToByte(float share) { return static_cast<std::byte>(engine::Clamp01(share) * 255.0f + 0.5f); }

} // namespace

std::vector<std::byte> PaintStreetLights(std::span<const LampLight> lamps, const StreetLightBand& band,
                                         Vector3 middle) {
    constexpr float brightest = 8.0f; // light.glsl has the same
    std::vector<Texel> texels(static_cast<std::size_t>(resolution * resolution));
    for (const LampLight& lamp : lamps) {
        AddLamp(lamp, band, middle, texels);
    }
    std::vector<std::byte> pixels(texels.size() * 4);
    for (std::size_t i = 0; i < texels.size(); ++i) {
        const float light = texels[i].light.Length();
        const Vector3 way = light > 0.0f ? texels[i].light / light : Vector3::Up();
        // A light of 2 gives sqrt(2 / 8) = 0.5 and so byte 128; from 8 on it stays at 255.
        pixels[4 * i] = ToByte(std::sqrt(light / brightest));
        pixels[4 * i + 1] = ToByte(0.5f + 0.5f * way.x);
        pixels[4 * i + 2] = ToByte(0.5f + 0.5f * way.z);
        // A head 6 m above the middle is written as 46 of 128 m, which is byte 92.
        pixels[4 * i + 3] = ToByte(texels[i].height / lampHeightRange);
    }
    return pixels;
}

} // namespace world
