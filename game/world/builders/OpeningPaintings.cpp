// Windows and doors. They are painted in white and grey, for the house to colour; glass stays dark.

#include "game/world/builders/SurfacePaintings.h"

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

const Color frame = Color::FromHex(0xE6E2DA);
const Color iron = Color::FromHex(0x6A6A6C);

// What is seen through a pane: a dark room with a curtain at one side.
void PaintPane(SurfacePainter& painter, Vector2 low, Vector2 high) {
    painter.Rect(low, high, Color::FromHex(0x161C20).WithAlpha(0.0f));
    // The curtain covers 20 to 50 percent of the pane from its left edge. Each pane draws twice
    // from painter.random, so another draw here changes all that is painted after it with the same
    // generator.
    const float width = (high.x - low.x) * painter.random.Range(0.2f, 0.5f);
    const Color cloth = Color::FromHsv(painter.random.Value(), 0.25f, 0.42f).WithAlpha(0.15f);
    const int folds = 4;
    for (int fold = 0; fold < folds; ++fold) {
        const float left = low.x + width * static_cast<float>(fold) / folds;
        // Every second fold is darker. The factor may touch alpha as well, so the next line sets
        // it again.
        const Color shade = cloth * (fold % 2 ? 0.75f : 1.0f);
        painter.Rect({left, low.y}, {left + width / folds, high.y}, shade.WithAlpha(0.15f));
    }
    // Under the lintel it is darker.
    painter.Rect({low.x, high.y - 0.05f}, high, Color::Black().WithAlpha(0.1f), 0, 0.08f, 0.6f);
}

void PaintLouvres(SurfacePainter& painter, Vector2 low, Vector2 high) {
    painter.Rect(low, high, frame);
    const Vector2 border{0.025f, 0.03f};
    const Vector2 inner = low + border;
    const Vector2 outer = high - border;
    painter.Rect(inner, outer, Color::FromHex(0x77736C));
    const int slats = 16;
    const float step = (outer.y - inner.y) / slats;
    for (int slat = 0; slat < slats; ++slat) {
        const float y = inner.y + step * static_cast<float>(slat);
        // Leaves the lowest 30 percent of each step dark as the gap between slats. In a shutter
        // from 0.03 to 0.97 a step is 0.055 high, and about 0.017 of it stays dark.
        painter.Rect({inner.x, y + step * 0.3f}, {outer.x, y + step}, Color::FromHex(0xD2CDC4));
    }
}

} // namespace

void PaintGrilleWindow(SurfacePainter& painter) {
    // The frame fills the whole picture first; what the four panes leave uncovered remains as
    // posts and crossbar, 0.04 and 0.05 thick in the middle.
    painter.Rect({0, 0}, {1, 1}, frame);
    for (float left : {0.05f, 0.52f}) {
        PaintPane(painter, {left, 0.05f}, {left + 0.43f, 0.68f});
        PaintPane(painter, {left, 0.73f}, {left + 0.43f, 0.95f});
    }
    // Eight bars, 0.07 apart, from 0.12 to 0.61. Bars 0 and 9 would lie on the frame, and the
    // small upper panes get none.
    for (int bar = 1; bar < 9; ++bar) {
        const float y = 0.05f + 0.63f * static_cast<float>(bar) / 9.0f;
        painter.Line({0.05f, y}, {0.95f, y}, 0.014f, iron);
    }
    // 0.265 and 0.735 are the middles of the two wings, and 0.365 is half the height of the lower
    // panes. Move them along with the panes.
    for (float x : {0.265f, 0.735f}) { // a rhombus in each wing
        const Vector2 corners[] = {{x, 0.24f}, {x + 0.12f, 0.365f}, {x, 0.49f}, {x - 0.12f, 0.365f}};
        for (int i = 0; i < 4; ++i) {
            painter.Line(corners[i], corners[(i + 1) % 4], 0.014f, iron);
        }
    }
}

void PaintWoodenWindow(SurfacePainter& painter) {
    painter.Rect({0, 0}, {1, 1}, Color::FromHex(0xB5AFA4));
    PaintPane(painter, {0.30f, 0.04f}, {0.70f, 0.96f});
    for (int bar = 1; bar < 7; ++bar) {
        const float x = 0.30f + 0.40f * static_cast<float>(bar) / 7.0f;
        painter.Line({x, 0.04f}, {x, 0.96f}, 0.012f, iron);
    }
    // The shutters come last and cover the pane's edges by 0.01, so that no strip of wall shows
    // between them.
    PaintLouvres(painter, {0.02f, 0.03f}, {0.31f, 0.97f});
    PaintLouvres(painter, {0.69f, 0.03f}, {0.98f, 0.97f});
}

void PaintSlidingWindow(SurfacePainter& painter) {
    painter.Rect({0, 0}, {1, 1}, Color::FromHex(0x9EA2A4).WithAlpha(0.6f));
    PaintPane(painter, {0.035f, 0.04f}, {0.485f, 0.96f});
    PaintPane(painter, {0.515f, 0.04f}, {0.965f, 0.96f});
    // Covers the inner edges of both panes, at 0.485 and 0.515, and so must follow them.
    painter.Rect({0.47f, 0.03f}, {0.53f, 0.97f}, Color::FromHex(0xC4C8CA).WithAlpha(0.6f));
}

void PaintPanelDoor(SurfacePainter& painter) {
    painter.Rect({0, 0}, {1, 1}, Color::FromHex(0x8C8780));
    painter.Rect({0.06f, 0}, {0.94f, 0.97f}, frame);
    for (float left : {0.14f, 0.54f}) {
        for (float low : {0.06f, 0.37f, 0.68f}) {
            const Vector2 corner{left, low};
            const Vector2 size{0.32f, 0.24f};
            painter.Rect(corner, corner + size, Color::FromHex(0x8F8A82));
            // The lighter field leaves a dark strip at the left and the top, which makes the panel
            // look sunk into the door.
            painter.Rect(corner + Vector2{0.03f, 0.0f}, corner + size - Vector2{0.0f, 0.02f}, Color::FromHex(0xCFCAC1));
        }
    }
    painter.Line({0.5f, 0}, {0.5f, 0.97f}, 0.012f, Color::FromHex(0x55514B));
    painter.Circle({0.46f, 0.47f}, 0.02f, Color::FromHex(0xC9A44E).WithAlpha(0.5f));
}

void PaintGrilleDoor(SurfacePainter& painter) {
    painter.Rect({0, 0}, {1, 1}, Color::FromHex(0x17181A));
    painter.Rect({0.1f, 0}, {0.9f, 0.85f}, Color::FromHex(0x3A332B), 0, 0.1f);
    // Eleven bars from 0.02 to 0.98; they come after the dark doorway, which would otherwise hide
    // them.
    for (int bar = 0; bar <= 10; ++bar) {
        const float x = 0.02f + 0.96f * static_cast<float>(bar) / 10.0f;
        painter.Line({x, 0}, {x, 1}, 0.018f, frame);
    }
    for (float y : {0.02f, 0.33f, 0.66f, 0.98f}) {
        painter.Line({0, y}, {1, y}, 0.022f, frame);
    }
}

} // namespace world
