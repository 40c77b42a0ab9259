#include "game/sky/clouds/CloudBody.h"

#include "engine/core/Workers.h"
#include "engine/maths/Maths.h"
#include "engine/maths/Noise.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace sky {

using engine::Clamp01;
using engine::Vector3;

namespace {

constexpr int billowSize = 64;
constexpr float slice = 8.0f; // pixels of depth of a cell; it is one pixel wide and high

float GetKnob(Vector3 place, int cells, std::uint32_t seed) {
    const Vector3 p = place * static_cast<float>(cells);
    const int cx = static_cast<int>(p.x), cy = static_cast<int>(p.y), cz = static_cast<int>(p.z);
    const auto wrap = [cells](int i) { return (i + cells) % cells; };
    float nearest = 9.0f;
    for (int neighbour = 0; neighbour < 27; ++neighbour) {
        const int x = cx + neighbour % 3 - 1, y = cy + neighbour / 3 % 3 - 1, z = cz + neighbour / 9 - 1;
        const int key = (wrap(z) * cells + wrap(y)) * cells + wrap(x);
        const Vector3 middle{static_cast<float>(x) + engine::HashNoise(key, 1, seed),
                             static_cast<float>(y) + engine::HashNoise(key, 2, seed),
                             static_cast<float>(z) + engine::HashNoise(key, 3, seed)};
        nearest = std::min(nearest, (middle - p).SquareLength());
    }
    return Clamp01(1.0f - nearest);
}

// The cells of one cloud, and how light gets through them.
class Body {
public:
    Body(const CloudShape& shape, const Billows& billows);

    CloudSprite Look();

private:
    // A way through all cells: `count` steps, each over a layer of `across` rows.
    struct Way {
        int count;
        std::ptrdiff_t first;
        std::ptrdiff_t step;
        int across;
        std::ptrdiff_t acrossStep;
    };

    void FillSlice(int z, const CloudShape& shape, const Billows& billows);
    std::vector<float> GetRoughShape(float z, const CloudShape& shape) const;
    void Shine(const Way& way);
    void Show(CloudSprite& sprite, float CloudLight::* side) const;
    std::size_t At(int x, int y, int z) const { return static_cast<std::size_t>((z * _height + y) * _width + x); }

    static constexpr int grid = 4; // pixels between places at which the distance to all puffs is measured
    int _width;
    int _height;
    int _depth;
    std::vector<float> _density;
    std::vector<float> _light;
};

Body::Body(const CloudShape& shape, const Billows& billows) {
    float last = 0.0f, top = 0.0f;
    for (const Puff& puff : shape.puffs) {
        last = std::max(last, puff.middle.x + puff.radius);
        top = std::max(top, puff.middle.y + puff.radius);
    }
    const float margin = 1.1f * shape.rough;
    _width = static_cast<int>(last + margin);
    _height = static_cast<int>(top + margin);
    _depth = std::max(static_cast<int>(static_cast<float>(_width) * 0.55f / slice), 8);
    _density.resize(At(0, 0, _depth));
    _light.resize(_density.size());
    for (int z = 0; z < _depth; ++z) {
        FillSlice(z, shape, billows);
    }
}

// How deep inside the puffs each place of the grid lies. Where all are so far away that the cloud ends before, it
// counts as far outside.
std::vector<float> Body::GetRoughShape(float z, const CloudShape& shape) const {
    const int columns = _width / grid + 2, rows = _height / grid + 2;
    const float reach = shape.rough + 1.5f * grid; // more than the way across a square of the grid
    std::vector<float> inside;
    inside.reserve(static_cast<std::size_t>(columns * rows));
    std::vector<Puff> near;
    for (int row = 0; row < rows; ++row) {
        const float y = static_cast<float>(row * grid);
        near.clear();
        std::ranges::copy_if(shape.puffs, std::back_inserter(near), [&](const Puff& puff) {
            return std::hypot(puff.middle.y - y, puff.middle.z - z) < puff.radius + reach;
        });
        for (int column = 0; column < columns; ++column) {
            const Vector3 place{static_cast<float>(column * grid), y, z};
            float deepest = -99.0f;
            for (const Puff& puff : near) {
                deepest = std::max(deepest, puff.radius - (place - puff.middle).Length());
            }
            inside.push_back(deepest);
        }
    }
    return inside;
}

void Body::FillSlice(int z, const CloudShape& shape, const Billows& billows) {
    constexpr float knobs = 0.36f; // of the billows, a pixel
    const float depth = (static_cast<float>(z) - 0.5f * static_cast<float>(_depth)) * slice;
    const std::vector<float> rough = GetRoughShape(depth, shape);
    const std::size_t columns = static_cast<std::size_t>(_width / grid + 2);
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            const std::size_t corner =
                static_cast<std::size_t>(y / grid) * columns + static_cast<std::size_t>(x / grid);
            const float fx = static_cast<float>(x % grid) / grid, fy = static_cast<float>(y % grid) / grid;
            const float low = engine::Lerp(rough[corner], rough[corner + 1], fx);
            const float high = engine::Lerp(rough[corner + columns], rough[corner + columns + 1], fx);
            const float inside = engine::Lerp(low, high, fy);
            if (inside < -shape.rough) {
                continue;
            }
            const Vector3 p =
                Vector3{static_cast<float>(x), static_cast<float>(y), depth} * knobs + Vector3{shape.place, 0, 0};
            const float heaps = 0.6f * billows.At(p.x * 0.8f, p.y * 0.8f, p.z * 0.8f) +
                                0.4f * billows.At(p.x * 2.1f, p.y * 2.1f, p.z * 2.1f);
            const float side = 2.0f * static_cast<float>(x) / static_cast<float>(_width) - 1.0f;
            const float foot = 2.0f + shape.rounding * static_cast<float>(_height) * side * side +
                               26.0f * (1.0f - heaps) * (0.35f + 0.65f * billows.At(p.x * 0.3f, 7.0f, p.z * 0.3f));
            const float aboveFoot = static_cast<float>(y) - foot;
            _density[At(x, y, z)] =
                Clamp01(std::min((inside + (heaps - 0.6f) * 2.6f * shape.rough) * 0.24f, aboveFoot * 0.1f));
        }
    }
}

// Light loses itself on its way, and spreads a little with each step.
void Body::Shine(const Way& way) {
    constexpr float thickness = 0.16f;
    const auto count = static_cast<std::size_t>(way.across * _depth);
    std::vector<float> lost(count), next(count);
    for (int i = 0; i < way.count; ++i) {
        for (int z = 0; z < _depth; ++z) {
            for (int a = 0; a < way.across; ++a) {
                const auto before = [&](int da, int dz) {
                    const int row = std::clamp(z + dz, 0, _depth - 1), column = std::clamp(a + da, 0, way.across - 1);
                    return lost[static_cast<std::size_t>(row * way.across + column)];
                };
                const float spread = 0.6f * before(0, 0) + 0.14f * (before(1, 0) + before(-1, 0)) +
                                     0.06f * (before(0, 1) + before(0, -1));
                const auto cell = static_cast<std::size_t>(way.first + i * way.step + a * way.acrossStep +
                                                           static_cast<std::ptrdiff_t>(At(0, 0, z)));
                const float here = _density[cell] * thickness;
                next[static_cast<std::size_t>(z * way.across + a)] = spread + here;
                const float way01 = spread + 0.5f * here;
                _light[cell] = 0.78f * std::exp(-way01) + 0.22f * std::exp(-0.1f * way01);
            }
        }
        std::swap(lost, next);
    }
}

void Body::Show(CloudSprite& sprite, float CloudLight::* side) const {
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            float through = 1.0f, sum = 0.0f;
            for (int z = 0; z < _depth && through > 0.004f; ++z) {
                const std::size_t cell = At(x, y, z);
                const float hidden = 1.0f - std::exp(-0.9f * _density[cell]);
                sum += through * hidden * _light[cell];
                through *= 1.0f - hidden;
            }
            CloudLight& pixel = sprite.pixels[At(x, y, 0)];
            pixel.*side = sum;
            pixel.cover = 1.0f - through;
        }
    }
}

CloudSprite Body::Look() {
    CloudSprite sprite{_width, _height, std::vector<CloudLight>(At(0, 0, 1))};
    Shine({_width, _width - 1, -1, _height, _width});
    Show(sprite, &CloudLight::right);
    Shine({_width, 0, 1, _height, _width});
    Show(sprite, &CloudLight::left);
    Shine({_height, static_cast<std::ptrdiff_t>(At(0, _height - 1, 0)), -_width, _width, 1});
    Show(sprite, &CloudLight::above);
    return sprite;
}

} // namespace

void AddKnobs(std::vector<Puff>& puffs, WeatherRandom& random, int count, float size) {
    const std::size_t old = puffs.size();
    for (std::size_t i = 0; i < old * static_cast<std::size_t>(count); ++i) {
        const Puff puff = puffs[i / static_cast<std::size_t>(count)];
        const float angle = random.Range(-0.4f, engine::pi + 0.4f), turn = random.Range(-1.2f, 1.2f);
        const Vector3 out{std::cos(angle) * std::cos(turn), std::sin(angle) * std::cos(turn), std::sin(turn)};
        puffs.push_back({puff.middle + out * (puff.radius * 0.85f), puff.radius * size * random.Range(0.7f, 1.2f)});
    }
}

CloudLight CloudSprite::At(float x, float y) const {
    const int column = std::clamp(static_cast<int>(x), 0, width - 1);
    const int row = std::clamp(static_cast<int>(y), 0, height - 1);
    return pixels[static_cast<std::size_t>(row * width + column)];
}

Billows::Billows() : _values(billowSize * billowSize * billowSize) {
    engine::ParallelFor(_values.size(), 8192, [this](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            const auto coordinate = [i](std::size_t step) {
                return static_cast<float>(i / step % billowSize) / billowSize;
            };
            const Vector3 place{coordinate(1), coordinate(billowSize), coordinate(billowSize * billowSize)};
            _values[i] = 0.58f * GetKnob(place, 4, 1) + 0.28f * GetKnob(place, 9, 2) + 0.14f * GetKnob(place, 18, 3);
        }
    });
}

float Billows::At(float x, float y, float z) const {
    const float fx = std::floor(x), fy = std::floor(y), fz = std::floor(z);
    const int ix = static_cast<int>(fx), iy = static_cast<int>(fy), iz = static_cast<int>(fz);
    const auto read = [&](int dx, int dy, int dz) {
        constexpr int mask = billowSize - 1;
        return _values[static_cast<std::size_t>((((iz + dz) & mask) * billowSize + ((iy + dy) & mask)) * billowSize +
                                                ((ix + dx) & mask))];
    };
    const auto row = [&](int dy, int dz) { return read(0, dy, dz) + (read(1, dy, dz) - read(0, dy, dz)) * (x - fx); };
    const float low = row(0, 0) + (row(1, 0) - row(0, 0)) * (y - fy);
    const float high = row(0, 1) + (row(1, 1) - row(0, 1)) * (y - fy);
    return low + (high - low) * (z - fz);
}

CloudSprite PaintCloud(CloudShape shape, const Billows& billows) {
    float first = engine::infinity;
    for (const Puff& puff : shape.puffs) {
        first = std::min(first, puff.middle.x - puff.radius);
    }
    for (Puff& puff : shape.puffs) {
        puff.middle.x += 1.1f * shape.rough - first;
    }
    return Body(shape, billows).Look();
}

} // namespace sky
