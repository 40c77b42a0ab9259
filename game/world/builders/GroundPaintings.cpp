// The ground and what lies on it, seen from above.

#include "game/world/builders/SurfacePaintings.h"

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

// The braces make sure that x is drawn before y. In the brackets of a call the order would be
// open, and a picture could differ between compilers.
Vector2 PickPlace(SurfacePainter& painter) { return {painter.random.Value(), painter.random.Value()}; }

} // namespace

void PaintAsphalt(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        const float patches = painter.Noise(place, 5, 4) - 0.5f;
        // One value for each of 256 by 256 squares, so the stones keep their size whatever the
        // size of the picture.
        const float stones =
            engine::HashNoise(engine::FloorToInt(place.x * 256), engine::FloorToInt(place.y * 256), 3) - 0.5f;
        const float grain = painter.Noise(place, 128, 2, 1) - 0.5f;
        // With noises from 0 to 1 the light stays between about 0.25 and 0.44. Green and blue are
        // a little lower, for a warm grey.
        const float light = 0.345f + 0.055f * patches + 0.06f * stones + 0.07f * grain;
        return Color{light, light * 0.99f, light * 0.97f, 1.0f};
    });
    for (int crack = 0; crack < 7; ++crack) {
        Vector2 place = PickPlace(painter);
        float angle = painter.random.Range(0.0f, 2 * engine::pi);
        for (int step = 0; step < 9; ++step) {
            // Nine steps of 0.018 make a crack at most 0.16 of the picture long. It bends by up to
            // 0.7 radians, some 40 degrees, between steps, so it wanders but does not turn back at
            // once.
            const Vector2 next = place + Vector2{std::cos(angle), std::sin(angle)} * 0.018f;
            painter.Line(place, next, 0.003f, Color::FromHex(0x2A2927), 0.7f);
            place = next;
            angle += painter.random.Range(-0.7f, 0.7f);
        }
    }
}

void PaintSoil(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        // Widens the contrast: a noise of 0.25 or less gives the dark soil, 0.75 or more the light
        // one.
        const float patches = engine::SmoothStep(0, 1, (painter.Noise(place, 6, 5) - 0.25f) * 2);
        const float grain = painter.Noise(place, 96, 3, 1) - 0.5f;
        const Color soil = Lerp(Color::FromHex(0x8F6A4A), Color::FromHex(0xB89472), patches);
        return (soil * (1 + 0.30f * grain)).WithAlpha(1.0f);
    });
    for (int stone = 0; stone < 420; ++stone) {
        const Vector2 place = PickPlace(painter);
        const float size = painter.random.Range(0.0015f, 0.006f);
        // The shadow goes first and a little aside, so that the stone covers all but a rim of it.
        painter.Circle(place + Vector2{size * 0.4f, -size * 0.5f}, size, Color::FromHex(0x5A4230), 0, 0.6f);
        painter.Circle(place, size, Lerp(Color::FromHex(0x9A8470), Color::FromHex(0xCDB8A0), painter.random.Value()));
    }
}

void PaintTurf(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        return Lerp(Color::FromHex(0x4A5628), Color::FromHex(0x6A6A38), painter.Noise(place, 6, 5));
    });
    constexpr int blades = 9000;
    for (int i = 0; i < blades; ++i) {
        const Vector2 foot = PickPlace(painter);
        const float angle = painter.random.Range(0.0f, 2 * engine::pi);
        const Vector2 tip = foot + Vector2{std::cos(angle), std::sin(angle)} * painter.random.Range(0.006f, 0.018f);
        // Sampled at the foot, so blades that stand together dry together: none at a noise of 0.4,
        // fully from 0.73 on. The random share below still leaves some green ones among them.
        const float dry = engine::Clamp01((painter.Noise(foot, 5, 4, 1) - 0.4f) * 3);
        const Color green = Lerp(Color::FromHex(0x5E7430), Color::FromHex(0x96A04E), painter.random.Value());
        painter.Line(foot, tip, 0.003f, Lerp(green, Color::FromHex(0xB0A062), dry * painter.random.Value()), 0.85f);
    }
}

// Black and white stones in turn, along the height of the picture.
void PaintKerb(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        const bool isWhite = place.y < 0.5f;
        // Distance to the nearest joint, at 0, 0.5 or 1 along the height. At 0.498 it is 0.002,
        // less than 0.006, so the point is darkened. With half a joint at either end, the picture
        // can be repeated.
        const float edge = std::min(std::fabs(place.y - 0.5f), std::min(place.y, 1 - place.y));
        // Wear begins at a noise of 0.5 and is complete at 0.7, where bare stone still lets 35 %
        // of the paint through.
        const float worn = engine::SmoothStep(0, 1, (painter.Noise(place, 8, 5) - 0.50f) * 5);
        const Color paint = isWhite ? Color::FromHex(0xE6E2D6) : Color::FromHex(0x2B2A2A);
        const Color stone = Lerp(paint, Color::FromHex(0x8E887E), 0.65f * worn);
        return (stone * (edge < 0.006f ? 0.6f : 1.0f)).WithAlpha(1.0f);
    });
}

} // namespace world
