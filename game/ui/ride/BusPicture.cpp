#include "game/ui/ride/BusPicture.h"

#include "engine/ui/CanvasPainter.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(BusPicture)

namespace {

constexpr Color white = Color::FromHex(0xFBF6EC);
constexpr Color glass = Color::FromHex(0x2B3A55);
constexpr Color tyre = Color::FromHex(0x20242E);
constexpr Color rim = Color::FromHex(0xC9CED8);
constexpr Color light = Color::FromHex(0xFFF3C4);
constexpr float wheels[] = {42.0f, 132.0f};

} // namespace

void BusPicture::SetPaint(Color paint) {
    _paint = paint;
    NoticeChanged();
}

// Places count from the bottom left of its shape; the bus drives to the right.
void BusPicture::Paint(CanvasPainter& painter, Color color) const {
    const Rect rect = GetRect();
    const float unit = rect.GetSize().x / shape.x;
    const auto add = [&](Vector2 min, Vector2 max, float radius, Color top, Color bottom) {
        painter.AddPlainBox({rect.min + min * unit, rect.min + max * unit}, {.radius = radius * unit}, top * color,
                            bottom * color);
    };
    const Color shadow = colors::night.WithAlpha(0.18f);
    add({6, 0}, {196, 6}, 3, shadow, shadow);
    add({2, 11}, {198, 80}, 11, white, white);
    add({2, 11}, {198, 42}, 9, Shade(_paint, 1.1f), Shade(_paint, 0.88f));
    add({2, 38}, {198, 43}, 0, colors::sun, colors::sun);
    add({2, 71}, {196, 76}, 2, _paint, _paint);
    for (int i = 0; i < 5; ++i) {
        const float left = 10.0f + 28.0f * static_cast<float>(i);
        add({left, 45}, {left + 25, 68}, 3, Shade(glass, 1.35f), glass);
    }
    add({151, 15}, {170, 68}, 3, Shade(glass, 1.35f), glass); // the door
    add({160, 15}, {161.5f, 68}, 0, white, white);
    add({175, 40}, {198, 70}, 5, Shade(glass, 1.5f), glass);
    add({191, 22}, {198, 30}, 3, light, colors::sun);
    for (const float x : wheels) {
        add({x - 15, 2}, {x + 15, 32}, 15, tyre, Shade(tyre, 0.65f));
        add({x - 7, 10}, {x + 7, 24}, 7, rim, Shade(rim, 0.7f));
    }
}

BusPicture& AddBusPicture(SceneObject& parent, float width, Color paint) {
    BusPicture& picture = parent.AddChild("Bus Picture").AddComponent<BusPicture>();
    picture.takesPointers = false;
    picture.SetPaint(paint);
    FixSize(picture, BusPicture::shape * (width / BusPicture::shape.x));
    return picture;
}

} // namespace ui
