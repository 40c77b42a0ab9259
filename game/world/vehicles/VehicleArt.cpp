/*
 * Paints the one picture that holds the vehicles' borders, signs and plates, and hands it out as a
 * shared texture. GetVehicleArt passes two callbacks to MakeStateBoards: PaintArt draws the ground
 * without looking at the state, and WriteText writes a single text chosen by number from the list
 * GetTexts makes. A state's own words thus come in through the texts alone. Drawing is laid out in
 * shares of named places, which At turns into picture units, so a place can move without its
 * drawing code changing.
 */
#include "game/world/vehicles/VehicleArt.h"

#include "engine/maths/Maths.h"
#include "game/world/builders/StateBoards.h"
#include "game/world/builders/StateLooks.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <string>
#include <vector>

namespace world::vehicles {

using engine::Color;
using engine::Lerp;
using engine::Vector2;

namespace {

constexpr std::uint32_t ink = 0x141414, cream = 0xF8F2E0, yellow = 0xF6D24A;

// In shares of the picture, which is twice as wide as high.
Vector2 At(const ArtPlace& art, float x, float y) {
    // Doubling x gives units that are equally long both ways, so circles come out round. In a
    // place from 0.25 to 0.75 across, an x of 0.5 becomes 2 * 0.5 = 1, the middle of the picture.
    return {2 * Lerp(art.low.x, art.high.x, x), Lerp(art.low.y, art.high.y, y)};
}

// The petals' centres are 0.62 of size from the middle and their radius is 0.36, so the flower
// reaches 0.98 of size. The heart has to come last, as it covers the petals' inner ends.
void PaintFlower(SurfacePainter& painter, Vector2 center, float size, std::uint32_t petals, std::uint32_t heart) {
    for (int i = 0; i < 8; ++i) {
        const float a = 2 * engine::pi * static_cast<float>(i) / 8;
        painter.Circle(center + Vector2{std::cos(a), std::sin(a)} * (size * 0.62f), size * 0.36f,
                       Color::FromHex(petals), 0.002f);
    }
    painter.Circle(center, size * 0.42f, Color::FromHex(heart), 0.002f);
}

// Bands run along the two long edges alone, with none at the ends. The width is in picture units,
// not in shares, so it looks the same on any place.
void PaintBorder(SurfacePainter& painter, const ArtPlace& art, float width) {
    const Color outer = Color::FromHex(0xC22A20), inner = Color::FromHex(yellow);
    const Vector2 low = At(art, 0, 0), high = At(art, 1, 1);
    painter.Rect(low, {high.x, low.y + width}, outer);
    painter.Rect({low.x, high.y - width}, high, outer);
    // Dots are 0.6 of the width across and 1.6 apart, which leaves one full width between them.
    for (float x = low.x + width; x < high.x; x += width * 1.6f) {
        painter.Circle({x, low.y + width * 0.5f}, width * 0.3f, inner);
        painter.Circle({x, high.y - width * 0.5f}, width * 0.3f, inner);
    }
}

// One field within another.
struct Field {
    float inset; // shares of the place's width and height
    float insetUp;
    std::uint32_t color;
};

// Fields are painted in the order given, each over the last, so the outermost must come first.
// What stays visible of it is a frame as wide as the difference of the insets.
void PaintFields(SurfacePainter& painter, const ArtPlace& art, std::initializer_list<Field> fields) {
    for (const Field& field : fields) {
        painter.Rect(At(art, field.inset, field.insetUp), At(art, 1 - field.inset, 1 - field.insetUp),
                     Color::FromHex(field.color));
    }
}

// Six bays between the posts.
void PaintTruckSide(SurfacePainter& painter) {
    PaintBorder(painter, truckSide, 0.045f);
    for (int bay = 0; bay < 6; ++bay) {
        const bool isOdd = bay % 2 != 0;
        // Each bay takes the middle eight tenths of its sixth: bay 0 goes from 0.1 / 6 to 0.9 / 6.
        // The rest is left for the posts.
        const Vector2 low = At(truckSide, (static_cast<float>(bay) + 0.1f) / 6, 0.2f),
                      high = At(truckSide, (static_cast<float>(bay) + 0.9f) / 6, 0.8f);
        const Vector2 middle = (low + high) * 0.5f;
        const Color ground = Color::FromHex(isOdd ? 0xF4E6C4 : 0x1E6A8A);
        painter.Rect(low, high, ground, 0.03f);
        // Painting the ground again 0.008 further in turns this colour into a thin ring.
        painter.Rect(low + Vector2{0.01f, 0.01f}, high - Vector2{0.01f, 0.01f},
                     Color::FromHex(isOdd ? 0x2A8A5A : 0xF2B620), 0.025f);
        painter.Rect(low + Vector2{0.018f, 0.018f}, high - Vector2{0.018f, 0.018f}, ground, 0.02f);
        PaintFlower(painter, middle, 0.062f, isOdd ? 0xD63A5A : 0xF6F0E0, isOdd ? 0xF2B620 : 0xE0602A);
        for (float side : {-1.0f, 1.0f}) {
            painter.Circle(middle + Vector2{side * 0.085f, 0.055f}, 0.014f, Color::FromHex(0xE0602A));
            painter.Circle(middle + Vector2{side * 0.085f, -0.055f}, 0.014f, Color::FromHex(0xE0602A));
        }
    }
    for (int post = 0; post < 7; ++post) {
        // A post reaches 0.008 to either side, so the first and last are pushed in by that much to
        // stay within the place: post 0 covers 0 to 0.016 and not -0.008 to 0.008.
        const float x = std::clamp(static_cast<float>(post) / 6, 0.008f, 0.992f);
        painter.Rect(At(truckSide, x - 0.008f, 0), At(truckSide, x + 0.008f, 1), Color::FromHex(0xF2B620));
    }
}

SurfacePainter PaintArt(const StateLook& /*look*/, int /*layer*/) {
    const Color bare{1, 1, 1, 0}; // shows the instance's paint
    // The size must agree with the one GetVehicleArt asks for. Whatever isn't painted below keeps
    // an alpha of 0.
    SurfacePainter painter(1024, 512, bare, 7);
    PaintTruckSide(painter);
    PaintBorder(painter, truckTail, 0.04f);
    painter.Rect(At(truckTail, 0.03f, 0.14f), At(truckTail, 0.97f, 0.86f), Color::FromHex(0xF2B620), 0.02f);
    painter.Rect(At(truckTail, 0.045f, 0.16f), At(truckTail, 0.955f, 0.84f), Color::FromHex(0x1B4468), 0.016f);
    // The flower fills the gap between HORN, which ends at 0.41, and PLEASE, which starts at 0.58:
    // 0.495 is midway, and 0.7 is the middle of their height.
    PaintFlower(painter, At(truckTail, 0.495f, 0.7f), 0.036f, 0xF2B620, 0xD63A2A);
    PaintFields(painter, truckCrown, {{0, 0, 0x8A1E1A}, {0.01f, 0.06f, 0xF2B620}, {0.02f, 0.12f, 0x1E4A7A}});
    PaintFlower(painter, At(truckCrown, 0.075f, 0.5f), 0.045f, 0xF6F0E0, 0xE0602A);
    PaintFlower(painter, At(truckCrown, 0.925f, 0.5f), 0.045f, 0xF6F0E0, 0xE0602A);
    PaintFields(painter, busSign, {{0, 0, 0x16181A}});
    PaintFields(painter, plate, {{0, 0, 0x1A1A1A}, {0.015f, 0.05f, 0xF4F4F0}});
    PaintFields(painter, yellowPlate, {{0, 0, 0x1A1A1A}, {0.015f, 0.05f, 0xF2C01E}});
    PaintFields(painter, digits, {{0, 0, 0xFFFFFF}});
    return painter;
}

struct Text {
    std::string text;
    // Being a reference, this must name a place that outlives the list. It also means a Text can
    // be copied into a vector but not assigned, so sorting the list wouldn't compile.
    const ArtPlace& art;
    Vector2 low, high; // shares of it
    std::uint32_t ink;
};

std::vector<Text> GetTexts(const StateLook& look) {
    std::vector<Text> texts = {
        {"HORN", truckTail, {0.08f, 0.58f}, {0.41f, 0.82f}, cream},
        {"PLEASE", truckTail, {0.58f, 0.58f}, {0.92f, 0.82f}, cream},
        {look.words.keepDistance, truckTail, {0.07f, 0.35f}, {0.93f, 0.57f}, yellow},
        {"KEEP DISTANCE", truckTail, {0.07f, 0.18f}, {0.93f, 0.34f}, cream},
        {"GOODS CARRIER", truckCrown, {0.14f, 0.1f}, {0.86f, 0.9f}, 0xFFF6DC},
        {look.busStand, busSign, {0.04f, 0.1f}, {0.96f, 0.9f}, 0xF8E8B0},
        {look.words.plate + " 07 B", plate, {0.03f, 0.2f}, {plateNumber - 0.03f, 0.8f}, ink},
        {look.words.plate + " 07 C", yellowPlate, {0.03f, 0.2f}, {plateNumber - 0.03f, 0.8f}, ink},
    };
    for (int digit = 0; digit < 10; ++digit) { // the shader lays four of these onto each plate
        // Each digit has a tenth of the strip with 0.015 free on both sides, so that its
        // neighbours don't show at the edges. Digit 3 fills 0.315 to 0.385.
        const float left = static_cast<float>(digit) / 10;
        texts.push_back({std::to_string(digit), digits, {left + 0.015f, 0.12f}, {left + 0.085f, 0.88f}, ink});
    }
    return texts;
}

// Eight fixed texts and ten digits. This must follow GetTexts: if it is too small the last texts
// are never written, and if too large, at() in WriteText throws.
constexpr int textCount = 18;

void WriteText(SurfacePainter& painter, const StateLook& look, int /*layer*/, int text) {
    // The list is made anew for every text written, and next points into it, so it has to stay
    // alive until Write has been called.
    const std::vector<Text> texts = GetTexts(look);
    const Text& next = texts.at(static_cast<std::size_t>(text));
    painter.Write(next.text, At(next.art, next.low.x, next.low.y), At(next.art, next.high.x, next.high.y),
                  Color::FromHex(next.ink));
}

} // namespace

std::shared_ptr<engine::Texture> GetVehicleArt() {
    // The static is set up on the first call alone, and later callers share the same texture.
    static const std::shared_ptr<engine::Texture> texture = MakeStateBoards(
        {.width = 1024, .height = 512, .textsPerLayer = textCount, .paint = PaintArt, .write = WriteText});
    return texture;
}

} // namespace world::vehicles
