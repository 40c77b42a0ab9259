// What stands for a whole wall far away, and what is stuck or hung on walls.

#include "game/world/builders/SurfacePaintings.h"

namespace world {

using engine::Color;
using engine::Vector2;

// Places are shares of the picture, with y upwards. Each call paints over the ones before, so the
// order counts: plaster first, then the shade, then the strip above the window that covers the
// middle of that shade, then the frame and its two panes. The panes get alpha 0.
void PaintFarUpper(SurfacePainter& painter) {
    PaintPlaster(painter);
    painter.Rect({0, 0.93f}, {1, 1}, Color::FromHex(0xCFC9BE)); // the edge of the floor above
    painter.Shade({0.22f, 0.84f}, {0.78f, 0.88f}, 0.06f, 0.45f);
    painter.Rect({0.20f, 0.84f}, {0.80f, 0.88f}, Color::FromHex(0xE8E4DC));
    painter.Rect({0.27f, 0.34f}, {0.73f, 0.82f}, Color::FromHex(0xD8D4CC));
    painter.Rect({0.30f, 0.37f}, {0.49f, 0.79f}, Color::FromHex(0x20282C).WithAlpha(0.0f));
    painter.Rect({0.51f, 0.37f}, {0.70f, 0.79f}, Color::FromHex(0x20282C).WithAlpha(0.0f));
}

// Also from back to front: the dark opening comes first, and the two rectangles after it lie
// within its bounds.
void PaintFarGround(SurfacePainter& painter) {
    PaintPlaster(painter);
    painter.Rect({0.07f, 0.1f}, {0.93f, 0.72f}, Color::FromHex(0x2A2622));
    painter.Rect({0.15f, 0.3f}, {0.85f, 0.62f}, Color::FromHex(0x7A6A58), 0, 0.1f);
    painter.Rect({0.07f, 0.1f}, {0.65f, 0.27f}, Color::FromHex(0x4A6478));
    painter.Rect({0.06f, 0.76f}, {0.94f, 0.95f}, Color::FromHex(0x8E94A4));
    painter.Rect({0.2f, 0.82f}, {0.8f, 0.89f}, Color::FromHex(0xE8E4D8));
    painter.Rect({0, 0}, {1, 0.1f}, Color::FromHex(0xA8A298));
}

// The milky glass of street lamps.
void PaintLamplight(SurfacePainter& painter) {
    painter.Each([](Vector2, Color) { return Color::FromHex(0xF4F0DC).WithAlpha(0.5f); });
}

// Four bills of a cinema, a candidate, a school and a soap, two by two.
void PaintPosters(SurfacePainter& painter) {
    static constexpr std::uint32_t grounds[] = {0xB82A1E, 0xE8B030, 0x1E5AA8, 0x2E8A4A};
    static constexpr std::uint32_t inks[] = {0xF8D848, 0xB02818, 0xF4F0E4, 0xF8F0C8};
    for (int i = 0; i < 4; ++i) {
        // The remainder picks the column and the quotient the row: 1 starts at (0.5, 0), 2 at (0,
        // 0.5).
        const Vector2 low{i % 2 ? 0.5f : 0.0f, i / 2 ? 0.5f : 0.0f};
        const auto index = static_cast<std::size_t>(i);
        const Color ground = Color::FromHex(grounds[index]);
        const Color ink = Color::FromHex(inks[index]);
        painter.Rect(low, low + Vector2{0.5f, 0.5f}, ground);
        painter.Rect(low + Vector2{0.0f, 0.34f}, low + Vector2{0.5f, 0.5f}, ink, 0, 0.12f, 0.7f);
        // The face is off the middle of its bill, towards the outer edge in the left column and in
        // the right one.
        const Vector2 face = low + Vector2{i % 2 ? 0.33f : 0.17f, 0.27f};
        painter.Circle(face + Vector2{0, 0.02f}, 0.085f, Color::FromHex(0x1C1410));
        painter.Circle(face, 0.07f, Color::FromHex(0xA86A44));
        painter.Rect(face - Vector2{0.11f, 0.19f}, face + Vector2{0.11f, -0.07f}, Color::FromHex(0xF0ECE4), 0.05f);
        for (int line = 0; line < 3; ++line) {
            const float y = low.y + 0.035f + 0.03f * static_cast<float>(line);
            // Three lines of writing, each shorter than the one below: 0.40, 0.33 and 0.26 wide.
            // They come after the shirt, as the third crosses its lower end.
            painter.Rect({low.x + 0.05f, y}, {low.x + 0.45f - 0.07f * static_cast<float>(line), y + 0.018f}, ink,
                         0.004f);
        }
    }
    // Last, so that it goes over all four bills alike.
    painter.Mottle(0.12f, 6);
}

} // namespace world
