#include "game/sky/clouds/CloudVolume.h"

#include "engine/core/FrameBudget.h"
#include "engine/core/Workers.h"
#include "engine/maths/Maths.h"
#include "game/sky/clouds/HeapField.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstddef>
#include <future>

namespace sky {

using engine::Clamp01;
using engine::Texture;
using engine::Vector3;

namespace {

// cloudsraymarch.glsl has the same.
constexpr int cells = 256;      // from west to east, and from south to north
constexpr int layers = 24;      // upwards
constexpr float cell = 50.0f;   // metres
constexpr float reach = 800.0f; // metres from a surface, beyond which it doesn't matter how far it is

constexpr float size = cells * cell;
constexpr std::size_t layerSize = static_cast<std::size_t>(cells) * cells;
constexpr std::size_t cellCount = layerSize * layers;

// --- How deep in a heap each cell lies, in metres; below 0 outside ---

constexpr float margin = 120.0f; // around each heap, where that is measured exactly

float GetRadius(const CloudHeap& heap) { return 0.72f * heap.width; }

float GetWayAround(float from, float to) { return std::remainder(to - from, size); }

// Seen from above, how far it is at least to the next heap.
std::vector<float> MeasureOpenSky(const std::vector<CloudHeap>& heaps) {
    std::vector<float> open(layerSize, -reach);
    for (std::size_t i = 0; i < layerSize; ++i) {
        const float x = static_cast<float>(i % cells) * cell, z = static_cast<float>(i / cells) * cell;
        for (const CloudHeap& heap : heaps) {
            const float way = std::hypot(GetWayAround(heap.middle.x, x), GetWayAround(heap.middle.z, z));
            open[i] = std::max(open[i], std::min(GetRadius(heap) - way, 0.0f) - margin);
        }
    }
    return open;
}

// `place` is counted from the heap's middle; `knob` is 1 on knobs and 0 in the creases between them.
float MeasureDepth(const CloudHeap& heap, Vector3 place, float knob) {
    float deepest = -reach;
    for (const Puff& puff : heap.puffs) {
        deepest = std::max(deepest, puff.radius - (place - puff.middle).Length());
    }
    const float out = 2.0f * std::hypot(place.x, place.z) / heap.width;
    const float foot = 25.0f + 0.06f * heap.width * out * out + 70.0f * (1.0f - knob); // it rises towards the sides
    return std::min(deepest + 170.0f * (knob - 0.6f), place.y - foot);
}

// Into a layer that holds the open sky.
void AddHeap(float* layer, float height, const CloudHeap& heap, const Billows& billows) {
    constexpr float billowsPerMetre = 64.0f * 12.0f / size;
    const auto wrap = [](int i) { return (i + 4 * cells) % cells; };
    const int radius = static_cast<int>((GetRadius(heap) + margin) / cell) + 1;
    const int middleX = static_cast<int>(heap.middle.x / cell), middleZ = static_cast<int>(heap.middle.z / cell);
    for (int z = middleZ - radius; z <= middleZ + radius; ++z) {
        for (int x = middleX - radius; x <= middleX + radius; ++x) {
            const Vector3 place = Vector3{static_cast<float>(x) * cell, height, static_cast<float>(z) * cell};
            const Vector3 inSky{static_cast<float>(wrap(x)) * cell, height, static_cast<float>(wrap(z)) * cell};
            const Vector3 knob = inSky * billowsPerMetre;
            float& shown = layer[wrap(z) * cells + wrap(x)];
            shown = std::max(shown, MeasureDepth(heap, place - heap.middle, billows.At(knob.x, knob.y, knob.z)));
        }
    }
}

std::vector<float> MeasureDepths(const Billows& billows) {
    const std::vector<CloudHeap> heaps = PlaceHeaps(size);
    const std::vector<float> open = MeasureOpenSky(heaps);
    std::vector<float> depths(cellCount);
    engine::ParallelFor(layers, 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t y = first; y < end; ++y) {
            float* const layer = &depths[y * layerSize];
            std::ranges::copy(open, layer);
            for (const CloudHeap& heap : heaps) {
                AddHeap(layer, (static_cast<float>(y) + 0.5f) * cell, heap, billows);
            }
        }
    });
    return depths;
}

// --- How much light arrives in each cell, 0..1 ---

struct Axis {
    int count;
    std::ptrdiff_t step; // to the next cell
    bool isRound;        // after its last cell comes the first

    int GetNear(int i) const { return isRound ? (i + count) % count : std::clamp(i, 0, count - 1); }
};

constexpr Axis alongX{cells, 1, true}, alongZ{cells, cells, true}, alongY{layers, layerSize, false};

// What light has lost on its way to each cell of a slice, which lies across the way.
struct Slice {
    Axis across, aside;
    std::vector<float> lost = std::vector<float>(static_cast<std::size_t>(across.count * aside.count));

    float& At(int a, int b) { return lost[static_cast<std::size_t>(b * across.count + a)]; }
    // It spreads a little with each step.
    float GetSpread(int a, int b) {
        return 0.6f * At(a, b) + 0.1f * (At(across.GetNear(a - 1), b) + At(across.GetNear(a + 1), b) +
                                         At(a, aside.GetNear(b - 1)) + At(a, aside.GetNear(b + 1)));
    }
};

// `fading` is what is left of a shadow after a cell of clear air.
std::vector<float> Shine(const std::vector<float>& depths, Axis along, bool isBackwards, Slice slice, float fading) {
    constexpr float thickness = 0.62f; // of a full cell
    std::vector<float> light(cellCount);
    Slice next = slice;
    const int rounds = along.isRound ? 2 : 1; // the first one finds out what shades the border
    for (int i = 0; i < rounds * along.count; ++i) {
        const int step = isBackwards ? along.count - 1 - i % along.count : i % along.count;
        for (int b = 0; b < slice.aside.count; ++b) {
            for (int a = 0; a < slice.across.count; ++a) {
                const auto index =
                    static_cast<std::size_t>(step * along.step + a * slice.across.step + b * slice.aside.step);
                const float spread = slice.GetSpread(a, b);
                const float here = thickness * Clamp01((depths[index] + 25.0f) / 90.0f);
                const float way = spread + 0.5f * here;
                light[index] = 0.78f * std::exp(-way) + 0.22f * std::exp(-0.12f * way);
                next.At(a, b) = (here > 0.0f ? spread : spread * fading) + here;
            }
        }
        std::swap(slice.lost, next.lost);
    }
    return light;
}

// --- Textures ---

std::byte ToByte(float value) { return static_cast<std::byte>(engine::ToByte(value)); }

// `read` gives the value of a cell in a layer. Red has a layer and green the next one, in a format that all machines
// read fast.
template <class Read>
std::shared_ptr<Texture> MakePairs(int width, int count, Read read) {
    auto texture = Texture::Create(width, width, {.layers = count, .isSrgb = false, .hasMips = false});
    std::vector<std::byte> bytes(static_cast<std::size_t>(width * width * 4));
    for (int y = 0; y < count; ++y) {
        for (int i = 0; i < width * width; ++i) {
            bytes[static_cast<std::size_t>(i * 4)] = ToByte(read(i, y));
            bytes[static_cast<std::size_t>(i * 4 + 1)] = ToByte(read(i, y + 1));
        }
        texture->UploadRaw(bytes, y);
    }
    return texture;
}

std::shared_ptr<Texture> MakeShape(const std::vector<float>& depths) {
    return MakePairs(cells, layers, [&depths](int i, int y) {
        const auto layer = static_cast<std::size_t>(std::min(y, layers - 1));
        return Clamp01(0.5f + 0.5f * depths[layer * layerSize + static_cast<std::size_t>(i)] / reach);
    });
}

std::shared_ptr<Texture> MakeDetail(const Billows& billows) {
    constexpr int knobs = 64;
    return MakePairs(knobs, knobs, [&billows](int i, int y) {
        return billows.At(static_cast<float>(i % knobs), static_cast<float>(y % knobs), static_cast<float>(i / knobs));
    });
}

std::shared_ptr<Texture> MakeLight(const std::vector<float>& depths) {
    constexpr float inTheOpen = 0.92f;
    const std::vector<float> east = Shine(depths, alongX, true, {alongZ, alongY}, inTheOpen);
    const std::vector<float> west = Shine(depths, alongX, false, {alongZ, alongY}, inTheOpen);
    const std::vector<float> above = Shine(depths, alongY, true, {alongX, alongZ}, 1.0f);
    auto texture = Texture::Create(cells, cells, {.layers = layers, .isSrgb = false, .hasMips = false});
    std::vector<std::byte> bytes;
    for (int y = 0; y < layers; ++y) {
        bytes.clear();
        for (std::size_t i = static_cast<std::size_t>(y) * layerSize; bytes.size() < layerSize * 4; ++i) {
            bytes.insert(bytes.end(), {ToByte(east[i]), ToByte(west[i]), ToByte(above[i]), std::byte(255)});
        }
        texture->UploadRaw(bytes, y);
    }
    return texture;
}

} // namespace

CloudVolume CloudVolume::Paint() {
    const Billows billows;
    const std::vector<float> depths = MeasureDepths(billows);
    return {MakeShape(depths), MakeDetail(billows), MakeLight(depths)};
}

const CloudVolume* CloudVolume::Find() {
    static const std::shared_future<std::shared_ptr<CloudVolume>> painting =
        engine::BeginInBackground([] { return std::make_shared<CloudVolume>(Paint()); }).share();
    // Without a player the picture waits for it, so that each run shows the same.
    const auto patience = std::chrono::seconds(engine::FrameBudget::HasLimit() ? 0 : 3600);
    return painting.wait_for(patience) == std::future_status::ready ? painting.get().get() : nullptr;
}

} // namespace sky
