#include "game/world/vehicles/VehicleArt.h"

#include "engine/maths/Maths.h"
#include "game/world/builders/SurfacePainter.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace world::vehicles {

using engine::Color;
using engine::Lerp;
using engine::Vector2;

namespace {

engine::Picture PaintArt() {
    const Color bare{1, 1, 1, 0}; // shows the instance's paint
    SurfacePainter painter(1024, 512, bare, 7);
    const auto hex = [](std::uint32_t rgb) { return Color::FromHex(rgb); };
    // All in shares of the picture, x up to 2.
    const auto at = [](const ArtPlace& art, float x, float y) {
        return Vector2{2 * Lerp(art.low.x, art.high.x, x), Lerp(art.low.y, art.high.y, y)};
    };
    const auto flower = [&](Vector2 center, float size, std::uint32_t petals, std::uint32_t heart) {
        for (int i = 0; i < 8; ++i) {
            const float a = 2 * engine::pi * static_cast<float>(i) / 8;
            painter.Circle(center + Vector2{std::cos(a), std::sin(a)} * (size * 0.62f), size * 0.36f, hex(petals),
                           0.002f);
        }
        painter.Circle(center, size * 0.42f, hex(heart), 0.002f);
    };
    const auto border = [&](const ArtPlace& art, float width, std::uint32_t outer, std::uint32_t inner) {
        const Vector2 low = at(art, 0, 0), high = at(art, 1, 1);
        painter.Rect(low, {high.x, low.y + width}, hex(outer));
        painter.Rect({low.x, high.y - width}, high, hex(outer));
        for (float x = low.x + width; x < high.x; x += width * 1.6f) {
            painter.Circle({x, low.y + width * 0.5f}, width * 0.3f, hex(inner));
            painter.Circle({x, high.y - width * 0.5f}, width * 0.3f, hex(inner));
        }
    };
    // The truck's side: six bays between the posts.
    border(truckSide, 0.045f, 0xC22A20, 0xF6D24A);
    for (int bay = 0; bay < 6; ++bay) {
        const Vector2 low = at(truckSide, (static_cast<float>(bay) + 0.1f) / 6, 0.2f),
                      high = at(truckSide, (static_cast<float>(bay) + 0.9f) / 6, 0.8f);
        const Vector2 middle = (low + high) * 0.5f;
        painter.Rect(low, high, hex(bay % 2 ? 0xF4E6C4 : 0x1E6A8A), 0.03f);
        painter.Rect(low + Vector2{0.01f, 0.01f}, high - Vector2{0.01f, 0.01f}, hex(bay % 2 ? 0x2A8A5A : 0xF2B620),
                     0.025f);
        painter.Rect(low + Vector2{0.018f, 0.018f}, high - Vector2{0.018f, 0.018f}, hex(bay % 2 ? 0xF4E6C4 : 0x1E6A8A),
                     0.02f);
        flower(middle, 0.062f, bay % 2 ? 0xD63A5A : 0xF6F0E0, bay % 2 ? 0xF2B620 : 0xE0602A);
        for (float side : {-1.0f, 1.0f}) {
            painter.Circle(middle + Vector2{side * 0.085f, 0.055f}, 0.014f, hex(0xE0602A));
            painter.Circle(middle + Vector2{side * 0.085f, -0.055f}, 0.014f, hex(0xE0602A));
        }
    }
    for (int post = 0; post < 7; ++post) {
        const float x = std::clamp(static_cast<float>(post) / 6, 0.008f, 0.992f);
        painter.Rect(at(truckSide, x - 0.008f, 0), at(truckSide, x + 0.008f, 1), hex(0xF2B620));
    }
    // Its tail.
    border(truckTail, 0.04f, 0xC22A20, 0xF6D24A);
    painter.Rect(at(truckTail, 0.03f, 0.14f), at(truckTail, 0.97f, 0.86f), hex(0xF2B620), 0.02f);
    painter.Rect(at(truckTail, 0.045f, 0.16f), at(truckTail, 0.955f, 0.84f), hex(0x1B4468), 0.016f);
    painter.Write("HORN", at(truckTail, 0.08f, 0.52f), at(truckTail, 0.47f, 0.82f), hex(0xF8F2E0));
    painter.Write("PLEASE", at(truckTail, 0.52f, 0.52f), at(truckTail, 0.92f, 0.82f), hex(0xF8F2E0));
    flower(at(truckTail, 0.49f, 0.35f), 0.042f, 0xF2B620, 0xD63A2A);
    painter.Write("KEEP", at(truckTail, 0.08f, 0.2f), at(truckTail, 0.36f, 0.48f), hex(0xF6D24A));
    painter.Write("DISTANCE", at(truckTail, 0.62f, 0.2f), at(truckTail, 0.92f, 0.48f), hex(0xF6D24A));
    // The crown.
    painter.Rect(at(truckCrown, 0, 0), at(truckCrown, 1, 1), hex(0x8A1E1A));
    painter.Rect(at(truckCrown, 0.01f, 0.06f), at(truckCrown, 0.99f, 0.94f), hex(0xF2B620));
    painter.Rect(at(truckCrown, 0.02f, 0.12f), at(truckCrown, 0.98f, 0.88f), hex(0x1E4A7A));
    painter.Write("GOODS CARRIER", at(truckCrown, 0.14f, 0.1f), at(truckCrown, 0.86f, 0.9f), hex(0xFFF6DC));
    flower(at(truckCrown, 0.075f, 0.5f), 0.045f, 0xF6F0E0, 0xE0602A);
    flower(at(truckCrown, 0.925f, 0.5f), 0.045f, 0xF6F0E0, 0xE0602A);
    painter.Rect(at(busSign, 0, 0), at(busSign, 1, 1), hex(0x16181A));
    painter.Write("7  STATION ROAD", at(busSign, 0.04f, 0.1f), at(busSign, 0.96f, 0.9f), hex(0xF8E8B0));
    painter.Rect(at(plate, 0, 0), at(plate, 1, 1), hex(0x1A1A1A));
    painter.Rect(at(plate, 0.015f, 0.05f), at(plate, 0.985f, 0.95f), hex(0xF4F4F0));
    painter.Write("XX 07 B", at(plate, 0.03f, 0.2f), at(plate, plateNumber - 0.03f, 0.8f), hex(0x141414));
    painter.Rect(at(yellowPlate, 0, 0), at(yellowPlate, 1, 1), hex(0x1A1A1A));
    painter.Rect(at(yellowPlate, 0.015f, 0.05f), at(yellowPlate, 0.985f, 0.95f), hex(0xF2C01E));
    painter.Write("XX 07 C", at(yellowPlate, 0.03f, 0.2f), at(yellowPlate, plateNumber - 0.03f, 0.8f), hex(0x141414));
    // The shader lays four of these onto each plate.
    painter.Rect(at(digits, 0, 0), at(digits, 1, 1), hex(0xFFFFFF));
    for (int digit = 0; digit < 10; ++digit) {
        const float left = static_cast<float>(digit) / 10;
        painter.Write(std::to_string(digit), at(digits, left + 0.015f, 0.12f), at(digits, left + 0.085f, 0.88f),
                      hex(0x141414));
    }
    return painter.GetPicture();
}

} // namespace

std::shared_ptr<engine::Texture> GetVehicleArt() {
    static const std::shared_ptr<engine::Texture> texture = engine::Texture::FromPicture(PaintArt());
    return texture;
}

} // namespace world::vehicles
