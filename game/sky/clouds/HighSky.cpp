/*
 * Paints two square pictures: high clouds in two channels, and stars with dust. Each pixel of the
 * clouds is worked out from noise alone, so threads can share the rows. Stars overlap, so their
 * light is first summed in a buffer of floats and turned into bytes afterwards. The seeds are
 * fixed, so each run paints the same.
 */
#include "game/sky/clouds/HighSky.h"

#include "engine/core/Workers.h"
#include "engine/maths/Noise.h"
#include "game/sky/WeatherRandom.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Clamp01;
using engine::FractalNoise;
using engine::HashNoise;
using engine::Texture;
using engine::Vector2;

// Must stay a power of two, because AddStar wraps its pixels with `size - 1` as a mask.
static constexpr int size = 1024;

// How far it is to the nearest middle of a flock's clouds, squared, in widths of one.
static float GetNearestCell(Vector2 place) {
    constexpr int cells = 44;
    const Vector2 p = place * static_cast<float>(cells);
    float nearest = 9.0f;
    for (int neighbour = 0; neighbour < 9; ++neighbour) {
        const int x = engine::FloorToInt(p.x) + neighbour % 3 - 1, y = engine::FloorToInt(p.y) + neighbour / 3 - 1;
        // Cells wrap round so that both borders see the same clouds. A bent place can lie a little
        // below zero, and the added multiple keeps the remainder positive: -1 becomes 175 % 44 =
        // 43.
        const int wx = (x + 4 * cells) % cells, wy = (y + 4 * cells) % cells;
        // The random part uses the wrapped cell but the distance the unwrapped one, so it runs on
        // smoothly over the border. Each middle keeps 0.15 away from the sides of its cell, and
        // the 0.8 stretches the clouds in y.
        const Vector2 way{static_cast<float>(x) + 0.15f + 0.7f * HashNoise(wx, wy, 31) - p.x,
                          (static_cast<float>(y) + 0.15f + 0.7f * HashNoise(wx, wy, 32) - p.y) * 0.8f};
        nearest = std::min(nearest, way.SquareLength());
    }
    return nearest;
}

static float GetFlock(Vector2 place, Vector2 bent) {
    const float patches = FractalNoise(place * 5.0f, 4, 41, 5);
    const float fine = FractalNoise(place * 96.0f, 3, 42, 96);
    // Without the fine noise a cloud ends where the squared distance is 1 / 1.7, about 0.77 cells
    // from its middle. The noise frays that edge, and the patches leave wide gaps between flocks.
    return Clamp01((1.0f - 1.7f * GetNearestCell(bent)) * 0.85f + 0.8f * (fine - 0.45f)) *
           engine::SmoothStep(0, 1, (patches - 0.47f) * 5.0f);
}

// They don't repeat, but end before the border.
static float GetStreaks(Vector2 place, Vector2 bent, float bend) {
    // 42 across against 6 along makes the streaks about seven times as long as they are wide.
    const float along = bent.y * 42.0f + 3.0f * FractalNoise(place * 6.0f, 3, 51, 6);
    const float ice = FractalNoise({bent.x * 6.0f + 0.7f * bend, along}, 4, 52, 0);
    const float patches = Clamp01((FractalNoise(place * 3.0f, 3, 53, 3) - 0.4f) * 3.4f);
    const float border = std::min({place.x, place.y, 1.0f - place.x, 1.0f - place.y});
    // The last factor reaches 1 at a twelfth of the picture, some 85 pixels from the border, and
    // is 0 on the border itself. That hides the seam.
    return Clamp01((ice - 0.38f) * 1.7f) * patches * Clamp01(border * 12.0f);
}

std::shared_ptr<Texture> PaintHighClouds() {
    std::vector<std::byte> bytes(size * size * 2);
    // Each slice of rows writes only its own bytes, so the threads need no lock.
    engine::ParallelFor(size, 16, [&bytes](std::size_t first, std::size_t end) {
        for (std::size_t i = first * size; i < end * size; ++i) {
            const Vector2 place{static_cast<float>(i % size) / size, static_cast<float>(i / size) / size};
            const float bend = FractalNoise(place * 4.0f, 3, 21, 4) - 0.5f;
            const Vector2 bent{place.x + 0.05f * bend, place.y + 0.08f * bend};
            bytes[i * 2] = static_cast<std::byte>(engine::ToByte(GetFlock(place, bent)));
            bytes[i * 2 + 1] = static_cast<std::byte>(engine::ToByte(GetStreaks(place, bent, bend)));
        }
    });
    auto texture =
        Texture::Create(size, size, {.format = engine::TextureFormat::Rg8, .isSrgb = false, .hasMips = false});
    texture->UploadRaw(bytes);
    return texture;
}

static void AddStar(std::vector<float>& light, WeatherRandom& random) {
    // The high power makes most stars faint: 0.5 adds almost nothing to the 0.07, while 0.95 gives
    // about 0.61.
    const float bright = 0.07f + 1.1f * std::pow(random.NextFloat(), 14.0f), warm = random.NextFloat();
    const float x = random.NextFloat() * size, y = random.NextFloat() * size, radius = 0.75f + 0.95f * bright;
    // A window of 9 by 9 pixels around the star. Even the widest, with a radius of about 1.86, has
    // less than a ten-thousandth of light left outside it.
    for (int i = 0; i < 81; ++i) {
        const int px = static_cast<int>(x) + i % 9 - 4, py = static_cast<int>(y) + i / 9 - 4;
        const float away = std::hypot(static_cast<float>(px) + 0.5f - x, static_cast<float>(py) + 0.5f - y) / radius;
        const float value = bright * std::exp(-2.2f * away * away);
        // The mask carries a star over the border to the other side: -2 becomes 1022.
        float* const pixel = &light[static_cast<std::size_t>(((py & (size - 1)) * size + (px & (size - 1))) * 3)];
        pixel[0] += value * engine::Lerp(1.0f, 0.78f, warm);
        pixel[1] += value * 0.88f;
        pixel[2] += value * engine::Lerp(0.7f, 1.0f, warm);
    }
}

std::shared_ptr<Texture> PaintStars() {
    std::vector<float> light(size * size * 3);
    WeatherRandom random(77);
    for (int i = 0; i < 1500; ++i) {
        AddStar(light, random);
    }
    std::vector<std::byte> bytes;
    bytes.reserve(size * size * 4);
    for (std::size_t i = 0; i < size * size; ++i) {
        for (std::size_t channel = 0; channel < 3; ++channel) {
            // The root keeps more steps for faint light: 0.04 is stored as 0.2.
            bytes.push_back(static_cast<std::byte>(engine::ToByte(std::sqrt(light[i * 3 + channel]))));
        }
        const Vector2 place{static_cast<float>(i % size) / size, static_cast<float>(i / size) / size};
        const float dust = engine::SmoothStep(0, 1, (FractalNoise(place * 7.0f, 4, 61, 7) - 0.32f) / 0.4f);
        bytes.push_back(static_cast<std::byte>(engine::ToByte(dust)));
    }
    auto texture = Texture::Create(size, size, {.isSrgb = false, .hasMips = false});
    texture->UploadRaw(bytes);
    return texture;
}

} // namespace sky
