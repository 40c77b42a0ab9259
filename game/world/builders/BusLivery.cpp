#include "game/world/builders/BusLivery.h"

#include "game/world/builders/SurfacePainter.h"

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

constexpr int width = 2048;
constexpr int height = 1024;
constexpr float metresHigh = 3.2f; // of a side, in the lower half of the picture

float CoverBelow(float value, float edge, float softness) { return engine::Clamp01(0.5f + (edge - value) / softness); }

// The upper edge of the wave, in metres, at a share of the length counted from the back.
float GetWave(float along) {
    const float share = 1 - along;
    return 0.78f + 1.75f * engine::SmoothStep(0, 1, (share - 0.35f) / 0.65f) * engine::SmoothStep(0, 1, share * 1.6f) +
           0.12f * std::sin(share * 7);
}

} // namespace

engine::Picture PaintLivery(const BusLivery& livery) {
    SurfacePainter painter(width, height, livery.body, 17);
    constexpr float pixel = metresHigh / (height / 2);
    painter.Each([&](Vector2 place, Color) {
        const bool isSide = place.y < 0.5f;
        const bool isRoof = !isSide && place.x > 1.0f;
        if (isRoof) {
            return Color::FromHex(0xF4F2EC);
        }
        const bool isBack = !isSide && place.x > 0.5f;
        const float up = (isSide ? place.y : place.y - 0.5f) * 2 * metresHigh;
        const float along = isSide ? place.x * 0.5f : isBack ? 0.0f : 1.0f;
        const float wave = GetWave(along);
        Color color = livery.body;
        color = Lerp(color, livery.line, CoverBelow(up, wave + 0.13f, pixel) - CoverBelow(up, wave + 0.07f, pixel));
        color = Lerp(color, livery.wave, CoverBelow(up, wave, pixel));
        color = Lerp(color, livery.skirt, CoverBelow(up, 0.56f, pixel));
        color = Lerp(color, livery.wave, CoverBelow(2.62f, up, pixel) * CoverBelow(up, 2.80f, pixel));
        if (up > 0.95f) {
            return color;
        }
        const float dust = 0.30f * engine::Clamp01((0.95f - up) / 0.6f) * painter.Noise(place, 16, 4);
        return Lerp(color, Color::FromHex(0x9A7A5A), dust);
    });
    // Seams between the panels of the sides.
    for (float along : {-4.4f, -2.0f, 1.4f, 2.5f, 4.2f}) {
        const float x = (along + 6.0f) / 12.0f * 2.0f;
        painter.Line({x, 0.0f}, {x, 1.15f / metresHigh * 0.5f}, 0.0012f, Color::Black(), 0.35f);
    }
    // The back, for those who follow.
    constexpr float metre = 0.5f / metresHigh;
    const Vector2 back{0.75f, 0.5f};
    painter.Rect(back + Vector2{-0.19f, 1.42f * metre}, back + Vector2{0.19f, 1.62f * metre}, livery.line, 0.006f);
    painter.Write("KEEP DISTANCE  •  कृपया दूरी रखें", back + Vector2{-0.185f, 1.43f * metre},
                  back + Vector2{0.185f, 1.61f * metre}, livery.skirt);
    return painter.GetPicture();
}

} // namespace world
