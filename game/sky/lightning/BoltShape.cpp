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

// Ragged ways that lose twigs: thin and white, with a glow around them.
class BoltPainter {
public:
    struct Stroke {
        Vector2 from, to;
        float strength = 1.0f;
        float atEnd = 0.0f;  // what is left of it there
        float hidden = 0.0f; // how much of it clouds hide here and there
        int twigs = 0;
    };

    explicit BoltPainter(std::uint32_t seed) : _random(seed) {}

    std::vector<Vector2> Draw(const Stroke& stroke) {
        const std::vector<Vector2> way = MakeRagged(stroke.from, stroke.to);
        const float clouds = _random.Range(0.0f, 6.28f);
        const auto getStrength = [&](float along) {
            const float cover = stroke.hidden * (0.5f + 0.5f * std::sin(clouds + 11.0f * along));
            return stroke.strength * (1.0f - cover) * std::min(0.1f + 8.0f * along, 1.0f) *
                   engine::Lerp(1.0f, stroke.atEnd, along * along);
        };
        const auto corners = static_cast<float>(way.size() - 1);
        for (std::size_t i = 0; i + 1 < way.size(); ++i) {
            DrawLine(way[i], way[i + 1], getStrength(static_cast<float>(i) / corners));
        }
        for (int i = 0; i < stroke.twigs; ++i) {
            const float along = _random.Range(0.05f, 0.95f);
            const float angle = _random.Range(20.0f, 60.0f) * (_random.NextFloat() < 0.5f ? -1.0f : 1.0f);
            const Vector2 from = way[static_cast<std::size_t>(along * corners)];
            const Vector2 twig = Turn(stroke.to - stroke.from, angle) * _random.Range(0.04f, 0.16f);
            Draw({.from = from, .to = from + twig, .strength = 0.35f * getStrength(along)});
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
        for (int level = 0; level < 7; ++level, rough *= 0.52f) {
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

    void DrawLine(Vector2 from, Vector2 to, float strength) {
        constexpr float pixels = boltWidth / boltSpan;
        const Vector2 start = from * pixels + Vector2{0.5f * boltWidth, 0.0f}, way = (to - from) * pixels;
        const int steps = 1 + static_cast<int>(2.0f * way.Length()); // so that no gap shows
        for (int step = 0; step < steps; ++step) {
            const Vector2 place = start + way * (static_cast<float>(step) / static_cast<float>(steps));
            Glow(place, strength, 0.2f + 0.7f * strength, 3);
        }
        Glow(start, 0.02f * strength, 40.0f, 13);
    }

    // `area` is that of the spot, and `reach` where it ends, in pixels.
    void Glow(Vector2 place, float strength, float area, int reach) {
        constexpr int width = boltWidth, height = boltHeight;
        const int left = static_cast<int>(place.x), low = static_cast<int>(place.y);
        for (int y = std::max(low - reach, 1); y <= std::min(low + reach, height - 2); ++y) {
            for (int x = std::max(left - reach, 1); x <= std::min(left + reach, width - 2); ++x) {
                const float ax = static_cast<float>(x) + 0.5f - place.x, ay = static_cast<float>(y) + 0.5f - place.y;
                float& light = _light[static_cast<std::size_t>(y * width + x)];
                light = std::max(light, strength * std::exp(-(ax * ax + ay * ay) / area));
            }
        }
    }

    WeatherRandom _random;
    std::vector<float> _light = std::vector<float>(boltWidth * boltHeight);
};

} // namespace

std::vector<std::byte> PaintBolt(const BoltShape& shape) {
    BoltPainter painter(shape.seed);
    const Vector2 way = shape.to - shape.from;
    const bool isSteep = -way.y > std::fabs(way.x);
    const float toGround = isSteep ? std::max(shape.from.y / -way.y, 1.0f) : 1.0f; // it doesn't end in the air
    const std::vector<Vector2> main = painter.Draw({.from = shape.from,
                                                    .to = shape.from + way * toGround,
                                                    .strength = shape.width,
                                                    .atEnd = isSteep ? 0.8f : 0.0f,
                                                    .hidden = isSteep ? 0.0f : 0.8f,
                                                    .twigs = 9});
    for (const BoltShape::Branch& branch : shape.branches) {
        const Vector2 from = main[static_cast<std::size_t>(branch.at * static_cast<float>(main.size() - 1))];
        painter.Draw(
            {.from = from, .to = from + branch.way, .strength = 0.6f * shape.width * branch.width, .twigs = 4});
    }
    return painter.GetPixels();
}

} // namespace sky
