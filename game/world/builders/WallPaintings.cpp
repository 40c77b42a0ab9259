// Walls, roofs and floors.

#include "game/world/builders/SurfacePaintings.h"

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

Color Light(Color color, float light) { return {color.r * light, color.g * light, color.b * light, color.a}; }

float Fraction(float value) { return value - std::floor(value); }

} // namespace

void PaintPlaster(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        const float stain = engine::SmoothStep(0, 1, (painter.Noise(place, 5, 5) - 0.52f) * 4.0f);
        const float grain = painter.Noise(place, 128, 2, 1) - 0.5f;
        const float light = 0.95f - 0.13f * stain + 0.07f * grain;
        return Color{light, light * (1.0f - 0.015f * stain), light * (1.0f - 0.045f * stain), 1.0f};
    });
    for (int i = 0; i < 46; ++i) { // what rain has washed down
        const float x = painter.random.Value();
        const float top = painter.random.Range(0.3f, 0.95f);
        const float width = painter.random.Range(0.004f, 0.02f);
        const float length = painter.random.Range(0.08f, 0.28f);
        painter.Rect({x - width, top - length}, {x + width, top}, Color::FromHex(0x6F6A60), 0, width * 3, 0.10f);
    }
}

void PaintConcrete(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        const float light =
            0.66f + 0.22f * (painter.Noise(place, 6, 5) - 0.5f) + 0.10f * (painter.Noise(place, 96, 2, 1) - 0.5f);
        return Color{light, light * 0.985f, light * 0.95f, 1.0f};
    });
    for (int board = 0; board < 5; ++board) { // where the boards of the form met
        const float y = (static_cast<float>(board) + 0.5f) / 5.0f;
        painter.Line({0, y}, {1, y}, 0.004f, Color::FromHex(0x6E6A62), 0.5f);
    }
    for (int i = 0; i < 24; ++i) {
        const float x = painter.random.Value();
        const float top = painter.random.Range(0.4f, 0.95f);
        const float width = painter.random.Range(0.01f, 0.03f);
        painter.Rect({x - width, top - 0.3f}, {x + width, top}, Color::FromHex(0x4A463F), 0, width * 3, 0.16f);
    }
}

void PaintBrick(SurfacePainter& painter) {
    constexpr int courses = 14;
    constexpr int bricks = 5;
    painter.Each([&](Vector2 place, Color) {
        const float row = place.y * courses;
        const int course = static_cast<int>(row);
        const float column = place.x * bricks + (course % 2 ? 0.5f : 0.0f);
        const int brick = static_cast<int>(column) % bricks;
        const Vector2 inside{Fraction(column), Fraction(row)};
        const bool isMortar = inside.x < 0.045f || inside.y < 0.14f;
        const float grain = 0.9f + 0.25f * painter.Noise(place, 64, 3);
        if (isMortar) {
            return Light(Color::FromHex(0xA79C8C), grain * 0.9f);
        }
        const float tone = engine::HashNoise(brick, course, 5);
        return Light(Lerp(Color::FromHex(0x9C4A33), Color::FromHex(0xBD6E4C), tone), grain * 0.92f);
    });
}

void PaintRoofTile(SurfacePainter& painter) {
    constexpr int rows = 7;
    constexpr int columns = 9;
    painter.Each([&](Vector2 place, Color) {
        const float row = place.y * rows;
        const float column = place.x * columns;
        const int tile = static_cast<int>(column) % columns;
        const float across = Fraction(column);
        const float up = Fraction(row + 0.12f * std::cos(across * 2 * engine::pi));
        const float curve = 0.72f + 0.30f * std::cos((across - 0.42f) * 2 * engine::pi);
        const float edge = engine::SmoothStep(0.35f, 1.0f, up / 0.16f);
        const float tone = engine::HashNoise(tile, static_cast<int>(row), 3);
        const float moss = engine::SmoothStep(0, 0.5f, (painter.Noise(place, 5, 5) - 0.5f) * 4);
        const Color clay = Lerp(Color::FromHex(0xA44A2C), Color::FromHex(0xC56A41), tone);
        return Light(Lerp(clay, Color::FromHex(0x5C4A3A), moss), curve * edge);
    });
}

void PaintSheet(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        const float ridge = 0.84f + 0.16f * std::cos(place.x * 12 * 2 * engine::pi);
        const float rust = engine::SmoothStep(0, 1, (painter.Noise(place, 4, 5) - 0.54f) * 6);
        const Color metal = Light(Color::FromHex(0xD9DCDD), ridge);
        return Lerp(metal, Light(Color::FromHex(0x8A5638), ridge), rust * 0.7f).WithAlpha(0.8f + 0.2f * rust);
    });
}

void PaintShutter(SurfacePainter& painter) {
    constexpr int slats = 15;
    painter.Each([&](Vector2 place, Color) {
        const float up = Fraction(place.y * slats);
        const float curve = 0.70f + 0.30f * std::sin(up * engine::pi);
        const float gap = up < 0.10f ? 0.45f : 1.0f;
        const float dirt = 0.90f + 0.2f * (painter.Noise(place, 5, 4) - 0.5f);
        const float light = curve * gap * dirt;
        return Color{light, light, light * 0.99f, 0.85f};
    });
}

void PaintWood(SurfacePainter& painter) {
    constexpr int planks = 7;
    painter.Each([&](Vector2 place, Color) {
        const int plank = static_cast<int>(place.x * planks);
        const float across = Fraction(place.x * planks);
        const float grain = painter.Noise({place.x, place.y * 0.125f}, 64, 3, static_cast<std::uint32_t>(plank));
        const float gap = across < 0.05f ? 0.4f : 1.0f;
        const float tone = 0.86f + 0.22f * engine::HashNoise(plank, 1, 9);
        return Light(Color::FromHex(0xB0825A), gap * tone * (0.8f + 0.35f * grain));
    });
}

// Blocks in the shape of bricks, laid in twos.
void PaintPaving(SurfacePainter& painter) {
    constexpr int cells = 8;
    painter.Each([&](Vector2 place, Color) {
        const int column = static_cast<int>(place.x * cells);
        const int row = static_cast<int>(place.y * cells);
        const bool isUpright = (column / 2 + row / 2) % 2 != 0;
        const Vector2 pair{Fraction(place.x * cells / 2), Fraction(place.y * cells / 2)};
        const float along = isUpright ? pair.y : pair.x;
        const float across = Fraction(isUpright ? place.x * cells : place.y * cells);
        const bool isJoint = along < 0.03f || across < 0.06f;
        const int block = isUpright ? column * 64 + row / 2 : row * 64 + column / 2 + 9000;
        const float tone = engine::HashNoise(block, 0, 4);
        const float wear = 0.86f + 0.28f * painter.Noise(place, 8, 5);
        const Color stone = Lerp(Color::FromHex(0xA99F92), Color::FromHex(0xC3B9A8), tone);
        return Light(isJoint ? Color::FromHex(0x6B6358) : stone, wear);
    });
}

void PaintMetal(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        const float light = 0.93f + 0.08f * (painter.Noise(place, 6, 4) - 0.5f);
        return Color{light, light, light, 0.55f};
    });
}

// Cement blocks with holes, four by four.
void PaintJali(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        const Vector2 inside{std::fabs(Fraction(place.x * 3) - 0.5f), std::fabs(Fraction(place.y * 3) - 0.5f)};
        const float petal = std::fabs(inside.x - inside.y);
        const bool isHole = inside.x < 0.40f && inside.y < 0.40f && petal > 0.07f;
        const float light = 0.9f + 0.12f * (painter.Noise(place, 8, 4) - 0.5f);
        const float depth = isHole && inside.y < 0.36f ? 0.13f : isHole ? 0.35f : light;
        return Color{depth, depth, depth, 1.0f};
    });
}

// A dense hedge or the inside of a far crown.
void PaintLeaves(SurfacePainter& painter) {
    painter.Each([](Vector2, Color) { return Color::FromHex(0x26331A); });
    for (int i = 0; i < 2600; ++i) {
        const Vector2 place{painter.random.Value(), painter.random.Value()};
        const float angle = painter.random.Range(0.0f, 2 * engine::pi);
        const Vector2 reach{std::cos(angle) * 0.016f, std::sin(angle) * 0.016f};
        const float tone = static_cast<float>(i) / 2600.0f * 0.7f + painter.random.Value() * 0.3f;
        painter.Line(place - reach, place + reach, 0.014f,
                     Lerp(Color::FromHex(0x33481C), Color::FromHex(0xA3B565), tone));
    }
}

void PaintGlass(SurfacePainter& painter) {
    painter.Each([](Vector2, Color) { return Color::FromHex(0x1E272B).WithAlpha(0.0f); });
}

} // namespace world
