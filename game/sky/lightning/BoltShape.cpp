#include "game/sky/lightning/BoltShape.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace sky {

using engine::degreesToRadians;
using engine::Vector2;

static Vector2 Turn(Vector2 way, float degrees) {
    const float c = std::cos(degrees * degreesToRadians), s = std::sin(degrees * degreesToRadians);
    return {way.x * c - way.y * s, way.x * s + way.y * c};
}

BoltShape BoltShape::MakeClassic(WeatherRandom& random) {
    struct Variant {
        Vector2 from, to;
    };

    static constexpr std::array<Variant, 3> variants{
        {{{-0.42f, 0.2f}, {0.45f, 0.17f}}, {{0.04f, 0.28f}, {0.1f, 0.06f}}, {{-0.38f, 0.27f}, {0.37f, 0.09f}}}};
    BoltShape shape;
    const Variant& variant = variants[static_cast<std::size_t>(random.Range(0.0f, 2.999f))];
    const Vector2 aside{random.Range(-0.16f, 0.16f), 0.0f};
    const float mirror = random.NextFloat() < 0.5f ? -1.0f : 1.0f;
    const float tilt = random.Range(-12.0f, 12.0f);
    const Vector2 middle = (variant.from + variant.to) * 0.5f;
    const auto place = [&](Vector2 way) { return Turn({mirror * way.x, way.y}, tilt); };
    shape.from = middle + aside + place(variant.from - middle);
    shape.to = middle + aside + place(variant.to - middle);
    shape.branches = {{0.34f, place({-0.13f, -0.065f}), 0.64f},
                      {0.61f, place({0.15f, -0.08f}), 0.58f},
                      {0.78f, place({-0.12f, -0.06f}), 0.43f}};
    shape.seed = random.NextUInt();
    return shape;
}

BoltShape BoltShape::MakeProcedural(WeatherRandom& random) {
    struct Style {
        Vector2 length, angle; // degrees below the horizon
        int fewest, most;      // branches
        Vector2 branchAngle, branchLength;
    };

    static constexpr std::array<Style, 3> styles{{{{0.2f, 0.34f}, {72, 108}, 1, 3, {20, 45}, {0.2f, 0.45f}},
                                                  {{0.55f, 0.95f}, {-12, 12}, 3, 4, {30, 70}, {0.1f, 0.28f}},
                                                  {{0.35f, 0.7f}, {25, 60}, 2, 4, {25, 55}, {0.15f, 0.38f}}}};
    const auto pick = [&random](Vector2 range) { return random.Range(range.x, range.y); };
    const float kind = random.NextFloat();
    const Style& style = styles[kind < 0.4f ? 0 : kind < 0.7f ? 1 : 2];
    const float length = pick(style.length);
    const float angle = pick(style.angle);
    const int count =
        style.fewest + static_cast<int>(random.NextFloat() * (static_cast<float>(style.most - style.fewest) + 0.999f));
    const Vector2 way = Turn({1, 0}, -(random.NextFloat() < 0.5f ? 180.0f - angle : angle));
    const float margin = std::max(0.0f, 0.45f - 0.5f * length * std::fabs(way.x));
    BoltShape shape;
    const float high = 0.2f + 0.14f * random.NextFloat() - std::max(0.0f, length * way.y);
    shape.from = {random.Range(-margin, margin) - 0.5f * length * way.x, high};
    shape.to = shape.from + way * length;
    for (int i = 0; i < count; ++i) {
        const float at = 0.15f + 0.7f * (static_cast<float>(i) + random.NextFloat()) / static_cast<float>(count);
        const float width = random.Range(0.35f, 0.7f);
        const float turn = pick(style.branchAngle);
        const Vector2 a = Turn(way, turn), b = Turn(way, -turn);
        shape.branches.push_back({at, (a.y < b.y ? a : b) * (length * pick(style.branchLength)), width});
    }
    shape.seed = random.NextUInt();
    return shape;
}

// --- Its picture ---

namespace {

// A ragged way, bright in its middle, with a glow around it.
class BoltPainter {
public:
    explicit BoltPainter(std::uint32_t seed) : _random(seed) {}

    std::vector<Vector2> Trace(Vector2 from, Vector2 to, float strength) {
        const std::vector<Vector2> way = MakeRagged(from, to);
        for (std::size_t i = 0; i + 1 < way.size(); ++i) {
            const float along = static_cast<float>(i) / static_cast<float>(way.size());
            const float fade = strength * (1.0f - 0.6f * along) * std::min(0.15f + 8.0f * along, 1.0f);
            constexpr int steps = 4; // between two corners, so that no gap shows
            for (int step = 0; step < steps; ++step) {
                Glow(way[i] + (way[i + 1] - way[i]) * (static_cast<float>(step) / steps), fade);
            }
        }
        return way;
    }

    std::vector<std::byte> GetPixels() const {
        std::vector<std::byte> pixels;
        pixels.reserve(_light.size());
        for (const float light : _light) {
            pixels.push_back(static_cast<std::byte>(std::sqrt(engine::Clamp01(light)) * 255.0f));
        }
        return pixels;
    }

private:
    std::vector<Vector2> MakeRagged(Vector2 from, Vector2 to) {
        std::vector<Vector2> way{from, to};
        float rough = 0.13f * (to - from).Length();
        for (int level = 0; level < 6; ++level, rough *= 0.46f) {
            std::vector<Vector2> finer;
            for (std::size_t i = 0; i + 1 < way.size(); ++i) {
                const Vector2 step = way[i + 1] - way[i];
                const Vector2 side = Vector2{-step.y, step.x}.Normalized() * _random.Range(-rough, rough);
                finer.insert(finer.end(), {way[i], way[i] + step * 0.5f + side});
            }
            finer.push_back(way.back());
            way = std::move(finer);
        }
        return way;
    }

    void Glow(Vector2 place, float strength) {
        constexpr int reach = 7, width = boltWidth, height = boltHeight; // pixels
        const float x = (place.x + 0.5f) * width, y = place.y * 2.0f * height;
        const int left = static_cast<int>(x), low = static_cast<int>(y);
        for (int py = std::max(low - reach, 1); py <= std::min(low + reach, height - 2); ++py) {
            for (int px = std::max(left - reach, 1); px <= std::min(left + reach, width - 2); ++px) {
                const float ax = static_cast<float>(px) + 0.5f - x, ay = static_cast<float>(py) + 0.5f - y;
                const float squared = ax * ax + ay * ay;
                const float glow =
                    strength * (std::exp(-squared / (0.3f + 0.4f * strength)) + 0.035f * std::exp(-squared / 10.0f));
                float& light = _light[static_cast<std::size_t>(py * width + px)];
                light = std::max(light, glow);
            }
        }
    }

    WeatherRandom _random;
    std::vector<float> _light = std::vector<float>(boltWidth * boltHeight);
};

} // namespace

std::vector<std::byte> PaintBolt(const BoltShape& shape) {
    BoltPainter painter(shape.seed);
    const std::vector<Vector2> way = painter.Trace(shape.from, shape.to, shape.width);
    for (const BoltShape::Branch& branch : shape.branches) {
        const Vector2 from = way[static_cast<std::size_t>(branch.at * static_cast<float>(way.size() - 1))];
        painter.Trace(from, from + branch.way, 0.6f * shape.width * branch.width);
    }
    return painter.GetPixels();
}

} // namespace sky
