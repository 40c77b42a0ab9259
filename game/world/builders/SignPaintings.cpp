// Boards with writing: what shops are called, and where a bus goes.

#include "game/world/builders/StateLooks.h"
#include "game/world/builders/SurfacePaintings.h"
#include "game/world/builders/Surfaces.h"

#include <string>

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

constexpr float boardHeight = 0.25f;

} // namespace

void PaintSigns(SurfacePainter& painter, const StateLook& look, int part) {
    for (int i = 0; i < boardsPerSignSurface; ++i) {
        const ShopSign& sign = look.signs[static_cast<std::size_t>(part * boardsPerSignSurface + i)];
        const float low = boardHeight * static_cast<float>(i);
        const Color ground = sign.ground.WithAlpha(0.75f);
        const Color ink = sign.ink.WithAlpha(0.75f);
        painter.Rect({0, low}, {1, low + boardHeight}, ground);
        painter.Rect({0.008f, low + 0.010f}, {0.992f, low + 0.240f}, ink, 0.010f);
        painter.Rect({0.015f, low + 0.018f}, {0.985f, low + 0.232f}, ground, 0.008f);
        painter.Write(sign.name, {0.04f, low + 0.075f}, {0.96f, low + 0.225f}, ink);
        painter.Rect({0.015f, low + 0.018f}, {0.985f, low + 0.070f}, ink);
        painter.Write(sign.trade, {0.04f, low + 0.018f}, {0.96f, low + 0.070f}, ground);
    }
    painter.Mottle(0.07f, 6);
}

namespace {

// A round scale from `first` to `last`, over 240 degrees, with a number at every second mark.
void PaintDial(SurfacePainter& painter, Vector2 center, int last, int step, const char* unit, int redFrom) {
    constexpr float radius = 0.112f;
    const Color ink = Color::FromHex(0xE8ECEA);
    const Color red = Color::FromHex(0xE0402A);
    painter.Circle(center, radius, Color::FromHex(0x3A3E42));
    painter.Circle(center, radius - 0.004f, Color::FromHex(0x101214));
    const int marks = last / step;
    for (int mark = 0; mark <= marks * 2; ++mark) {
        const float angle =
            (210.0f - 240.0f * static_cast<float>(mark) / static_cast<float>(marks * 2)) * engine::degreesToRadians;
        const Vector2 direction{std::cos(angle), std::sin(angle)};
        const bool isLong = mark % 2 == 0;
        const Color color = mark * step / 2 >= redFrom ? red : ink;
        painter.Line(center + direction * (isLong ? 0.090f : 0.097f), center + direction * 0.104f, 0.0035f, color);
        if (isLong) {
            const Vector2 place = center + direction * 0.073f;
            painter.Write(std::to_string(mark * step / 2), place - Vector2{0.016f, 0.010f},
                          place + Vector2{0.016f, 0.010f}, color);
        }
    }
    painter.Write(unit, center + Vector2{-0.03f, -0.075f}, center + Vector2{0.03f, -0.055f}, ink);
}

void PaintDials(SurfacePainter& painter, float low) {
    painter.Rect({0, low}, {1, low + 0.25f}, Color::FromHex(0x17191B));
    PaintDial(painter, {0.22f, low + 0.125f}, 120, 20, "km/h", 1000);
    PaintDial(painter, {0.78f, low + 0.125f}, 30, 5, "x100 rpm", 25);
    static constexpr std::uint32_t lamps[] = {0x2E9A4A, 0x2E6AC8, 0xC8901E, 0xB82A1E, 0x3A3E42, 0x2E9A4A};
    for (int lamp = 0; lamp < 6; ++lamp) {
        const Vector2 place{0.44f + 0.06f * static_cast<float>(lamp % 3),
                            low + 0.15f - 0.055f * static_cast<float>(lamp / 3)};
        painter.Rect(place - Vector2{0.02f, 0.015f}, place + Vector2{0.02f, 0.015f},
                     Color::FromHex(lamps[lamp]) * 0.55f, 0.006f);
    }
    painter.Write("888.8", {0.43f, low + 0.185f}, {0.57f, low + 0.225f}, Color::FromHex(0x7ABF9A));
}

} // namespace

// From below: the sign over the windscreen, the name on the sides, number and plate, the instruments.
void PaintBusBoards(SurfacePainter& painter) {
    const Color black = Color::FromHex(0x0A0B0C).WithAlpha(0.6f);
    const Color amber = Color::FromHex(0xFFB02E);
    painter.Rect({0, 0}, {1, 0.25f}, black);
    painter.Write("42  केंद्रीय बस अड्डा", {0.02f, 0.01f}, {0.98f, 0.24f}, amber);
    painter.Rect({0, 0.25f}, {1, 0.5f}, Color::FromHex(0xB3261E).WithAlpha(0.5f));
    painter.Write("नगर परिवहन  •  CITY BUS", {0.02f, 0.27f}, {0.98f, 0.48f}, Color::FromHex(0xFBF4E4).WithAlpha(0.5f));
    painter.Rect({0, 0.5f}, {0.5f, 0.75f}, black);
    painter.Write("42", {0.05f, 0.51f}, {0.45f, 0.74f}, amber);
    painter.Rect({0.5f, 0.5f}, {1, 0.75f}, Color::FromHex(0xF2C830));
    painter.Write("TN 07 B", {0.53f, 0.63f}, {0.97f, 0.735f}, Color::FromHex(0x141414));
    painter.Write("4242", {0.53f, 0.515f}, {0.97f, 0.62f}, Color::FromHex(0x141414));
    PaintDials(painter, 0.75f);
}

} // namespace world
