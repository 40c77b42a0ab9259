#include "game/sky/clouds/CloudBands.h"

#include "engine/core/Workers.h"
#include "engine/maths/Noise.h"
#include "game/sky/WeatherRandom.h"
#include "game/sky/clouds/CloudBody.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Lerp;
using engine::SmoothStep;
using engine::Texture;

namespace {

constexpr int bandWidth = 4096;
constexpr int bandHeight = 400;
constexpr float highest = 0.6f; // of a direction's y; the sky's shader has the same
constexpr float pixelsPerUnit = bandWidth / (2.0f * engine::pi);

WeatherRandom MakeRandom(std::uint32_t seed) { return WeatherRandom(seed * 2654435761u + 97u); }

// A fair-weather heap: broad, flat below, with a few heads.
CloudSprite PaintHeap(std::uint32_t seed, const Billows& billows) {
    WeatherRandom random = MakeRandom(seed);
    const float width = random.Range(190.0f, 300.0f), height = width * random.Range(0.34f, 0.5f);
    std::vector<Puff> puffs;
    const int heads = 2 + static_cast<int>(random.NextFloat() * 3.0f);
    for (int i = 0; i < heads; ++i) {
        const float share = (static_cast<float>(i) + random.NextFloat()) / static_cast<float>(heads);
        const float x = width * (0.24f + 0.52f * share);
        const float top = height * random.Range(0.5f, 0.88f);
        for (float y = 0.0f; y < top; y += 10.0f) {
            const float radius = Lerp(0.15f, 0.07f, y / top) * width * random.Range(0.8f, 1.15f);
            const float aside = random.Range(-0.1f, 0.1f) * width, behind = random.Range(-0.1f, 0.1f) * width;
            puffs.push_back({{x + aside, std::min(y, top - radius * 0.6f) + 6.0f, behind}, radius});
        }
    }
    for (int i = 0; i < 7; ++i) { // its foot
        const float x = width * random.Range(0.2f, 0.8f), z = width * random.Range(-0.12f, 0.12f);
        puffs.push_back({{x, 12.0f, z}, width * random.Range(0.05f, 0.09f)});
    }
    AddKnobs(puffs, random, 3, 0.45f);
    return PaintCloud({std::move(puffs), random.NextFloat() * 64.0f, 9.0f, 0.24f}, billows);
}

// What brings the monsoon's rain: several columns that boil up from one body.
CloudSprite PaintTower(std::uint32_t seed, const Billows& billows) {
    constexpr int columns = 6;
    WeatherRandom random = MakeRandom(seed);
    const float width = random.Range(430.0f, 560.0f), height = random.Range(255.0f, 335.0f);
    std::vector<Puff> puffs;
    const int tallest = 1 + static_cast<int>(random.NextFloat() * 4.0f);
    for (int i = 0; i < 16; ++i) {
        const float x = random.Range(0.12f, 0.88f), y = random.Range(0.05f, 0.34f) * std::sin(x * engine::pi);
        const float z = random.Range(-0.12f, 0.12f) * width;
        puffs.push_back({{x * width, height * y, z}, width * random.Range(0.09f, 0.14f)});
    }
    for (int i = 0; i < columns; ++i) {
        const float x = width * (0.2f + 0.6f * (static_cast<float>(i) + random.Range(0.2f, 0.8f)) / columns);
        const float top = height * (i == tallest ? 0.88f : random.Range(0.38f, 0.8f));
        const float lean = random.Range(-0.1f, 0.1f) * width;
        for (float y = 0.0f; y < top; y += 17.0f) {
            const float t = y / top;
            const float radius =
                (0.12f - 0.045f * t + 0.016f * std::sin(t * 9.0f + x)) * width * random.Range(0.85f, 1.15f);
            const float aside = random.Range(-0.045f, 0.045f) * width, behind = random.Range(-0.1f, 0.1f) * width;
            puffs.push_back({{x + lean * t + aside, std::min(y, top - 0.5f * radius), behind}, radius});
        }
    }
    AddKnobs(puffs, random, 4, 0.42f);
    return PaintCloud({std::move(puffs), random.NextFloat() * 64.0f, 13.0f, 0.0f}, billows);
}

template <class Paint>
std::vector<CloudSprite> PaintAll(std::uint32_t count, std::uint32_t firstSeed, const Billows& billows, Paint paint) {
    std::vector<CloudSprite> sprites(count);
    engine::ParallelFor(count, 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            sprites[i] = paint(firstSeed + static_cast<std::uint32_t>(i), billows);
        }
    });
    return sprites;
}

struct Place {
    float middle; // pixels of the band
    float foot;
    float scale;
    bool isTurned; // its left is its right
};

class Band {
public:
    Band() : _pixels(static_cast<std::size_t>(bandWidth * bandHeight)) {}

    // In front of what is there.
    void Put(const CloudSprite& cloud, const Place& place);
    std::shared_ptr<Texture> MakeTexture() const;

private:
    static CloudLight GetAverage(const CloudSprite& cloud, const Place& place, int x, int y);

    std::vector<CloudLight> _pixels;
};

// Of all pixels of the cloud that lie below one of the band.
CloudLight Band::GetAverage(const CloudSprite& cloud, const Place& place, int x, int y) {
    const int taps = std::max(engine::CeilToInt(1.0f / place.scale), 1);
    const float share = 1.0f / static_cast<float>(taps * taps);
    CloudLight sum;
    for (int t = 0; t < taps * taps; ++t) {
        const float across = static_cast<float>(x) + (static_cast<float>(t % taps) + 0.5f) / static_cast<float>(taps);
        const float up = static_cast<float>(y) + (static_cast<float>(t / taps) + 0.5f) / static_cast<float>(taps);
        const float column = across / place.scale;
        const CloudLight light =
            cloud.At(place.isTurned ? static_cast<float>(cloud.width) - column : column, up / place.scale);
        sum.right += share * (place.isTurned ? light.left : light.right);
        sum.left += share * (place.isTurned ? light.right : light.left);
        sum.above += share * light.above;
        sum.cover += share * light.cover;
    }
    return sum;
}

void Band::Put(const CloudSprite& cloud, const Place& place) {
    const int width = static_cast<int>(static_cast<float>(cloud.width) * place.scale);
    const int height = static_cast<int>(static_cast<float>(cloud.height) * place.scale);
    const int foot = static_cast<int>(place.foot);
    for (int y = std::max(-foot, 0); y < std::min(height, bandHeight - foot); ++y) {
        for (int x = 0; x < width; ++x) {
            const int column = (static_cast<int>(place.middle) - width / 2 + x + 4 * bandWidth) % bandWidth;
            CloudLight& pixel = _pixels[static_cast<std::size_t>((foot + y) * bandWidth + column)];
            const CloudLight front = GetAverage(cloud, place, x, y);
            const float rest = 1.0f - front.cover;
            pixel = {pixel.right * rest + front.right, pixel.left * rest + front.left, pixel.above * rest + front.above,
                     pixel.cover * rest + front.cover};
        }
    }
}

std::shared_ptr<Texture> Band::MakeTexture() const {
    std::vector<std::byte> bytes;
    bytes.reserve(_pixels.size() * 4);
    for (std::size_t i = 0; i < _pixels.size(); ++i) {
        const float height = static_cast<float>(i / bandWidth) / bandHeight;
        const float fade = SmoothStep(0, 1, (0.995f - height) / 0.1f); // no cloud is cut off
        for (const float value : {_pixels[i].right, _pixels[i].left, _pixels[i].above, _pixels[i].cover}) {
            bytes.push_back(static_cast<std::byte>(engine::ToByte(value * fade)));
        }
    }
    auto texture = Texture::Create(bandWidth, bandHeight, {.isSrgb = false, .hasMips = false});
    texture->UploadRaw(bytes);
    return texture;
}

struct Taken {
    float middle, half, low, high;
};

// A nearer heap right above another one would look like a totem pole.
bool IsStacked(const Taken& cloud, const std::vector<Taken>& others) {
    return std::ranges::any_of(others, [&cloud](const Taken& other) {
        const float apart = std::fabs(std::remainder(other.middle - cloud.middle, static_cast<float>(bandWidth)));
        return apart < 0.55f * (other.half + cloud.half) && cloud.low < other.low + 1.25f * other.high;
    });
}

// Streets of clouds with open sky between them. Farther ones stand lower and look smaller, and there are more of them.
std::shared_ptr<Texture> MakeHeaps(const std::vector<CloudSprite>& heaps) {
    WeatherRandom random = MakeRandom(5);
    Band band;
    std::vector<Taken> taken;
    for (float height = 0.024f; height < 0.4f; height *= 1.28f) {
        const float size = height * 1.55f * pixelsPerUnit;
        const int count = std::max(static_cast<int>(0.95f * bandWidth / size), 1);
        for (int i = 0; i < count; ++i) {
            const float place = (static_cast<float>(i) + random.NextFloat()) / static_cast<float>(count);
            const float crowd = engine::SmoothNoise({place * 14.0f, height * 31.0f}, 3, 14);
            const float wanted = SmoothStep(0.0f, 1.0f, (crowd - 0.25f) / 0.45f);
            if (random.NextFloat() > wanted) {
                continue;
            }
            const auto which = static_cast<std::size_t>(random.NextFloat() * static_cast<float>(heaps.size()));
            const CloudSprite& heap = heaps[which];
            const float room = bandHeight * (0.95f - 1.12f * height / highest) / static_cast<float>(heap.height);
            const float grown = 0.4f + 0.95f * wanted * random.Range(0.6f, 1.0f);
            const float scale = std::min(size / static_cast<float>(heap.width) * grown, room);
            const Taken cloud{place * bandWidth, 0.5f * scale * static_cast<float>(heap.width),
                              height * random.Range(0.9f, 1.12f) * bandHeight / highest,
                              scale * static_cast<float>(heap.height)};
            if (height > 0.05f && IsStacked(cloud, taken)) {
                continue;
            }
            taken.push_back(cloud);
            band.Put(heap, {cloud.middle, cloud.low, scale, random.NextFloat() < 0.5f});
        }
    }
    return band.MakeTexture();
}

std::shared_ptr<Texture> MakeTowers(const std::vector<CloudSprite>& towers) {
    struct Row {
        int count;
        float foot, smallest, largest;
    };
    constexpr Row rows[] = {{32, 4.0f, 0.22f, 0.38f}, {12, 10.0f, 0.45f, 0.62f}, {8, 16.0f, 0.85f, 1.12f}};
    WeatherRandom random = MakeRandom(11);
    Band band;
    for (const Row& row : rows) {
        for (int i = 0; i < row.count; ++i) {
            const float share = (static_cast<float>(i) + random.Range(0.2f, 0.8f)) / static_cast<float>(row.count);
            const float scale = random.Range(row.smallest, row.largest);
            const auto which = static_cast<std::size_t>(i + row.count / 12) % towers.size();
            band.Put(towers[which], {share * bandWidth, row.foot, scale, random.NextFloat() < 0.5f});
        }
    }
    return band.MakeTexture();
}

} // namespace

CloudBands CloudBands::Paint() {
    const Billows billows;
    return {MakeHeaps(PaintAll(7, 100, billows, PaintHeap)), MakeTowers(PaintAll(4, 200, billows, PaintTower))};
}

} // namespace sky
