// Open shops, seen from the street: a lit room with its goods.

#include "game/world/builders/SurfacePaintings.h"

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

constexpr Vector2 backLow{0.13f, 0.20f};
constexpr Vector2 backHigh{0.87f, 0.88f};

// Floor, ceiling, side walls and back wall of a room that is looked into.
void PaintRoom(SurfacePainter& painter, Color wall) {
    painter.Each([&](Vector2 place, Color) {
        const float left = place.x / backLow.x;
        const float right = (1 - place.x) / (1 - backHigh.x);
        const float floor = place.y / backLow.y;
        const float ceiling = (1 - place.y) / (1 - backHigh.y);
        const float depth = std::min({left, right, floor, ceiling, 1.0f}); // 0 at the street, 1 at the back
        const float side = floor == depth ? 0.45f : ceiling == depth ? 0.5f : depth < 1 ? 0.62f : 0.8f;
        const float light = side * (0.55f + 0.45f * depth);
        return Color{wall.r * light, wall.g * light, wall.b * light, 1.0f};
    });
    painter.Rect({0.30f, 0.915f}, {0.70f, 0.935f}, Color::FromHex(0xFFFFF4), 0.005f);
    painter.Rect({0.25f, 0.86f}, {0.75f, 0.98f}, Color::FromHex(0xF4F0D8), 0.03f, 0.12f, 0.25f);
}

Color PickGoods(SurfacePainter& painter) {
    static constexpr std::uint32_t packets[] = {0xC8281E, 0xE0A21C, 0x1F7A3A, 0x1E4FA0, 0xE8E2D0, 0xD8602A,
                                                0x7A2A72, 0x39A0B8, 0xF0D040, 0xB0B4B8, 0x8A4A20, 0xE05880};
    const auto index = static_cast<std::size_t>(painter.random.Range(0, static_cast<int>(std::size(packets))));
    return Color::FromHex(packets[index]) * painter.random.Range(0.6f, 0.95f);
}

// A board with things on it, as high as `high`.
void PaintShelf(SurfacePainter& painter, Vector2 low, Vector2 high, float thing) {
    painter.Rect(low, high, Color::FromHex(0x2A211A));
    for (float x = low.x + 0.004f; x < high.x - thing;) {
        const float width = thing * painter.random.Range(0.7f, 1.3f);
        const float top = low.y + (high.y - low.y) * painter.random.Range(0.55f, 0.92f);
        const Color color = PickGoods(painter).WithAlpha(1.0f);
        const int alike = painter.random.Range(1, 4); // things of one kind stand together
        for (int i = 0; i < alike && x < high.x - width; ++i) {
            painter.Rect({x, low.y}, {x + width * 0.92f, top}, color);
            painter.Rect({x + width * 0.2f, low.y + (top - low.y) * 0.35f},
                         {x + width * 0.72f, low.y + (top - low.y) * 0.65f}, Color::FromHex(0xEFE8D4), 0, 0, 0.6f);
            x += width;
        }
    }
    painter.Rect({low.x, low.y - 0.010f}, {high.x, low.y}, Color::FromHex(0x9A7A52));
}

void PaintCounter(SurfacePainter& painter, Color color) {
    painter.Rect({0.02f, 0.0f}, {0.72f, 0.30f}, color);
    painter.Rect({0.02f, 0.0f}, {0.72f, 0.08f}, Color::Black(), 0, 0.1f, 0.4f);
    painter.Rect({0.0f, 0.29f}, {0.74f, 0.32f}, Color::FromHex(0xD8CDB8));
}

} // namespace

void PaintGrocery(SurfacePainter& painter) {
    PaintRoom(painter, Color::FromHex(0xBFD0C0));
    for (int shelf = 0; shelf < 5; ++shelf) {
        const float low = 0.33f + 0.108f * static_cast<float>(shelf);
        PaintShelf(painter, {backLow.x, low}, {backHigh.x, low + 0.095f}, 0.030f);
    }
    PaintCounter(painter, Color::FromHex(0x2F6E8A));
    for (int jar = 0; jar < 8; ++jar) {
        const float x = 0.05f + 0.078f * static_cast<float>(jar);
        painter.Rect({x, 0.32f}, {x + 0.06f, 0.42f}, PickGoods(painter), 0.01f);
        painter.Rect({x + 0.005f, 0.415f}, {x + 0.055f, 0.435f}, Color::FromHex(0xC83028));
    }
    for (int strip = 0; strip < 9; ++strip) { // sachets hang from the lintel
        const float x = 0.04f + 0.107f * static_cast<float>(strip);
        const Color color = PickGoods(painter);
        const int count = painter.random.Range(4, 9);
        for (int i = 0; i < count; ++i) {
            const float y = 0.985f - 0.036f * static_cast<float>(i);
            painter.Rect({x, y - 0.032f}, {x + 0.04f, y}, color);
            painter.Rect({x + 0.01f, y - 0.022f}, {x + 0.03f, y - 0.010f}, Color::FromHex(0xF2EAD8));
        }
    }
}

void PaintTailor(SurfacePainter& painter) {
    PaintRoom(painter, Color::FromHex(0xD8C8B8));
    for (int row = 0; row < 6; ++row) { // folded cloth
        const float low = 0.32f + 0.09f * static_cast<float>(row);
        for (int pile = 0; pile < 8; ++pile) {
            const float left = backLow.x + 0.0925f * static_cast<float>(pile);
            for (int fold = 0; fold < 5; ++fold) {
                const float y = low + 0.016f * static_cast<float>(fold);
                const Color cloth = Color::FromHsv(painter.random.Value(), 0.7f, painter.random.Range(0.45f, 0.85f));
                painter.Rect({left, y}, {left + 0.084f, y + 0.014f}, cloth, 0.005f);
            }
        }
        painter.Rect({backLow.x, low - 0.008f}, {backHigh.x, low}, Color::FromHex(0x8A6A48));
    }
    for (int sari = 0; sari < 7; ++sari) { // and hanging in front
        const float left =
            sari < 4 ? 0.02f + 0.055f * static_cast<float>(sari) : 0.80f + 0.062f * static_cast<float>(sari - 4);
        const Color cloth = Color::FromHsv(painter.random.Value(), 0.8f, 0.8f);
        painter.Rect({left, 0.25f}, {left + 0.052f, 0.97f}, cloth);
        painter.Rect({left + 0.034f, 0.25f}, {left + 0.052f, 0.97f}, Color::Black(), 0, 0, 0.25f);
        painter.Rect({left, 0.25f}, {left + 0.052f, 0.31f}, Color::FromHex(0xE0B040));
    }
    PaintCounter(painter, Color::FromHex(0x8A5A32));
}

void PaintHardware(SurfacePainter& painter) {
    PaintRoom(painter, Color::FromHex(0xC8C8C0));
    for (int shelf = 0; shelf < 4; ++shelf) {
        const float low = 0.32f + 0.135f * static_cast<float>(shelf);
        PaintShelf(painter, {backLow.x, low}, {backHigh.x, low + 0.12f}, 0.055f);
    }
    for (int bucket = 0; bucket < 6; ++bucket) {
        const float x = 0.05f + 0.155f * static_cast<float>(bucket);
        const Color plastic = PickGoods(painter);
        for (int i = 0; i < 3; ++i) {
            const float y = 0.02f + 0.05f * static_cast<float>(i);
            painter.Rect({x, y}, {x + 0.13f, y + 0.12f}, plastic * (0.8f + 0.1f * static_cast<float>(i)), 0.02f);
            painter.Rect({x, y + 0.10f}, {x + 0.13f, y + 0.12f}, Color::Black(), 0, 0, 0.25f);
        }
    }
    for (int pipe = 0; pipe < 12; ++pipe) {
        const float x = 0.88f + 0.009f * static_cast<float>(pipe);
        painter.Line({x, 0.05f}, {x + 0.004f, 0.95f}, 0.007f,
                     pipe % 3 ? Color::FromHex(0xC8CCD0) : Color::FromHex(0x3C70B0));
    }
}

void PaintTeaStall(SurfacePainter& painter) {
    PaintRoom(painter, Color::FromHex(0x8FB4C8));
    PaintShelf(painter, {backLow.x, 0.62f}, {backHigh.x, 0.74f}, 0.04f);
    PaintShelf(painter, {backLow.x, 0.47f}, {backHigh.x, 0.58f}, 0.035f);
    PaintCounter(painter, Color::FromHex(0xA83A2A));
    painter.Rect({0.10f, 0.32f}, {0.24f, 0.47f}, Color::FromHex(0xB8BCC0).WithAlpha(0.5f), 0.02f); // the samovar
    painter.Rect({0.14f, 0.46f}, {0.20f, 0.50f}, Color::FromHex(0x8A8E92).WithAlpha(0.5f), 0.01f);
    for (int glass = 0; glass < 9; ++glass) {
        const float x = 0.30f + 0.045f * static_cast<float>(glass);
        painter.Rect({x, 0.32f}, {x + 0.025f, 0.37f}, Color::FromHex(0xC08850));
    }
    for (int fruit = 0; fruit < 60; ++fruit) { // a bunch of bananas
        const Vector2 place{painter.random.Range(0.80f, 0.90f), painter.random.Range(0.60f, 0.86f)};
        painter.Line(place, place + Vector2{0.022f, 0.016f}, 0.012f,
                     Color::FromHex(0xD8B430) * painter.random.Range(0.7f, 1.0f));
    }
}

} // namespace world
