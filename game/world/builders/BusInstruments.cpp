// The painted panel of the dashboard. What is bright is lit from behind at night; the shader adds all that moves.

#include "game/world/builders/BusParts.h"
#include "game/world/builders/SurfacePainter.h"

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

// Painted places: x to 3, y to 1. An alpha of 0 isn't lit.
constexpr Vector2 middle{1.5f, 0.5f};
const Color ink = Color::FromHex(0xEAF2EE);
const Color red = Color::FromHex(0xFF4630);

Color Dark(std::uint32_t hex) { return Color::FromHex(hex).WithAlpha(0); }

struct Scale {
    Vector2 hub;
    float radius;
    int last;
    int step; // from one number to the next
    int redFrom;
    int redTo;
    const char* unit;
};

void PaintScale(SurfacePainter& painter, const Scale& scale) {
    const Vector2 hub = middle + scale.hub;
    const float r = scale.radius;
    painter.Circle(hub, r * 1.06f, Dark(0x6A7076));
    painter.Circle(hub, r * 1.02f, Dark(0x0A0C0E));
    painter.Circle(hub, r * 0.55f, Dark(0x101418), 0.05f);
    const auto direction = [](float share) {
        const float angle = (210.0f - 240.0f * share) * engine::degreesToRadians;
        return Vector2{std::cos(angle), std::sin(angle)};
    };
    const int marks = scale.last / scale.step;
    const int fine = marks * 4;
    for (int mark = 0; mark <= fine; ++mark) {
        const float share = static_cast<float>(mark) / static_cast<float>(fine);
        const float value = share * static_cast<float>(scale.last);
        const bool isRed = value >= static_cast<float>(scale.redFrom) && value <= static_cast<float>(scale.redTo);
        const float length = mark % 4 == 0 ? 0.16f : mark % 2 == 0 ? 0.10f : 0.06f;
        painter.Line(hub + direction(share) * (r * (0.97f - length)), hub + direction(share) * (r * 0.97f),
                     r * (mark % 4 == 0 ? 0.030f : 0.016f), isRed ? red : ink);
        if (mark % 4 == 0) {
            const Vector2 place = hub + direction(share) * (r * 0.62f);
            const Vector2 half{r * 0.155f, r * 0.105f};
            painter.Write(std::to_string(mark / 4 * scale.step), place - half, place + half, isRed ? red : ink);
        }
    }
    painter.Write(scale.unit, hub + Vector2{-r * 0.34f, -r * 0.62f}, hub + Vector2{r * 0.34f, -r * 0.44f},
                  Color::FromHex(0x9FC4B4));
}

void PaintSmallScale(SurfacePainter& painter, Vector2 at, const char* low, const char* high, const char* unit) {
    const Vector2 hub = middle + at;
    constexpr float r = 0.165f;
    painter.Circle(hub, r * 1.07f, Dark(0x4A5056));
    painter.Circle(hub, r * 1.02f, Dark(0x0A0C0E));
    for (int mark = 0; mark <= 8; ++mark) {
        const float angle = (210.0f - 30.0f * static_cast<float>(mark)) * engine::degreesToRadians;
        const Vector2 direction{std::cos(angle), std::sin(angle)};
        painter.Line(hub + direction * (r * (mark % 4 == 0 ? 0.74f : 0.84f)), hub + direction * (r * 0.96f), r * 0.055f,
                     mark < 2 ? red : ink);
    }
    painter.Write(low, hub + Vector2{-0.135f, -0.125f}, hub + Vector2{-0.085f, -0.075f}, red);
    painter.Write(high, hub + Vector2{0.085f, -0.125f}, hub + Vector2{0.135f, -0.075f}, ink);
    painter.Write(unit, hub + Vector2{-0.07f, -0.13f}, hub + Vector2{0.07f, -0.085f}, Color::FromHex(0x9FC4B4));
}

void PaintArrow(SurfacePainter& painter, Vector2 at, float way) {
    const Color green = Color::FromHex(0x38F070);
    const Vector2 place = middle + at;
    for (int i = 0; i <= 20; ++i) { // a head of lines, and its shaft
        const float share = static_cast<float>(i) / 20;
        const float x = place.x + way * (0.055f - 0.055f * share);
        painter.Line({x, place.y - 0.048f * share}, {x, place.y + 0.048f * share}, 0.005f, green);
    }
    painter.Line({place.x - way * 0.045f, place.y}, {place.x, place.y}, 0.036f, green);
}

// Low beam, high beam, handbrake, door, fuel, air, battery: as the bits of the shader. They stand between the arrows,
// where the wheel doesn't hide them from the driver.
void PaintWarnings(SurfacePainter& painter) {
    const auto place = [](int number) {
        return middle + Vector2{-0.276f + 0.092f * static_cast<float>(number), 0.37f};
    };
    for (int beam = 0; beam < 2; ++beam) {
        const Color color = Color::FromHex(beam ? 0x4A90FF : 0x40E878);
        const Vector2 p = place(beam);
        painter.Circle(p + Vector2{0.012f, 0}, 0.026f, color);
        painter.Rect(p + Vector2{-0.016f, -0.03f}, p + Vector2{0.010f, 0.03f}, Dark(0x0A0C0E));
        painter.Line(p + Vector2{0.010f, -0.025f}, p + Vector2{0.010f, 0.025f}, 0.007f, color);
        for (float y : {-0.018f, 0.0f, 0.018f}) {
            painter.Line(p + Vector2{-0.038f, y - (beam ? 0 : 0.010f)}, p + Vector2{-0.004f, y}, 0.006f, color);
        }
    }
    const Color alarm = Color::FromHex(0xFF3A24);
    const Color amber = Color::FromHex(0xFFB020);
    painter.Circle(place(2), 0.040f, alarm);
    painter.Circle(place(2), 0.032f, Dark(0x0A0C0E));
    painter.Write("P", place(2) - Vector2{0.02f, 0.024f}, place(2) + Vector2{0.02f, 0.024f}, alarm);
    for (float x : {-0.017f, 0.017f}) {
        painter.Rect(place(3) + Vector2{x - 0.014f, -0.036f}, place(3) + Vector2{x + 0.014f, 0.036f}, amber, 0.003f);
        painter.Rect(place(3) + Vector2{x - 0.008f, -0.004f}, place(3) + Vector2{x + 0.008f, 0.028f}, Dark(0x0A0C0E));
    }
    painter.Rect(place(4) + Vector2{-0.028f, -0.034f}, place(4) + Vector2{0.010f, 0.034f}, amber, 0.004f);
    painter.Rect(place(4) + Vector2{-0.020f, 0.006f}, place(4) + Vector2{0.002f, 0.026f}, Dark(0x0A0C0E));
    painter.Line(place(4) + Vector2{0.022f, -0.020f}, place(4) + Vector2{0.022f, 0.022f}, 0.007f, amber);
    painter.Write("AIR", place(5) - Vector2{0.045f, 0.024f}, place(5) + Vector2{0.045f, 0.024f}, alarm);
    painter.Rect(place(6) + Vector2{-0.036f, -0.026f}, place(6) + Vector2{0.036f, 0.020f}, alarm, 0.004f);
    painter.Write("- +", place(6) + Vector2{-0.03f, -0.022f}, place(6) + Vector2{0.03f, 0.016f}, Dark(0x0A0C0E));
}

} // namespace

std::shared_ptr<engine::Texture> GetInstrumentTexture() {
    static const std::shared_ptr<engine::Texture> texture = [] {
        constexpr int height = 384;
        SurfacePainter painter(3 * height, height, Dark(0x15181B), 7);
        painter.Rect({0.62f + 0.3f, 0.12f}, {2.08f, 0.92f}, Dark(0x0E1012), 0.05f);
        PaintScale(painter, {{-1.0f, -0.02f}, 0.43f, 120, 20, 200, 200, "km/h"});
        PaintScale(painter, {{1.0f, -0.02f}, 0.43f, 30, 5, 24, 30, "x100"});
        PaintSmallScale(painter, {-0.42f, 0.02f}, "E", "F", "FUEL");
        PaintSmallScale(painter, {0.42f, 0.02f}, "0", "10", "BAR");
        painter.Write("km/h", middle + Vector2{-0.06f, 0.025f}, middle + Vector2{0.06f, 0.065f},
                      Color::FromHex(0x9FC4B4));
        PaintArrow(painter, {-0.40f, 0.37f}, -1);
        PaintArrow(painter, {0.40f, 0.37f}, 1);
        PaintWarnings(painter);
        auto made = engine::Texture::Create(3 * height, height, {.wrap = engine::TextureWrap::Clamp});
        made->Upload(painter.GetPicture());
        return made;
    }();
    return texture;
}

} // namespace world
