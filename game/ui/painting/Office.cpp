#include "game/ui/painting/Office.h"

#include "engine/core/Format.h"
#include "game/ui/painting/Motifs.h"
#include "game/ui/painting/PaintedImage.h"

using namespace engine;
using namespace ui::motifs;

namespace ui {

namespace {

constexpr float middle = officeSize.x / 2;
constexpr float ground = 40.0f;
constexpr float shopHeight = 168.0f;
constexpr float floorHeight = 104.0f;
constexpr float half = 300.0f; // of its width

void PaintWindow(Painting& painting, Vector2 at, Vector2 size) {
    const Vector2 half = size * 0.5f;
    painting.Fill(Box(at - half - Vector2{7, 7}, at + half + Vector2{7, 7}, 8),
                  {.top = Hex(0xFFF6E4), .bottom = Hex(0xE4D3B8), .shade = 0.3f, .reach = 4});
    painting.Fill(Box(at - half, at + half, 4),
                  {.top = Hex(0x4C7FA8), .bottom = Hex(0x9FD0E4), .shade = 0.35f, .reach = 8});
    painting.Fill({at + Vector2{-half.x, half.y * 0.3f}, at + Vector2{-half.x * 0.2f, half.y},
                   at + Vector2{half.x * 0.3f, half.y}, at + Vector2{-half.x, -half.y * 0.6f}},
                  {.top = Color::White().WithAlpha(0.3f)});
    painting.Fill(Box(at - Vector2{2.5f, half.y}, at + Vector2{2.5f, half.y}), {.top = Hex(0xFFF6E4)});
    painting.Fill(Box(at + Vector2{-half.x - 13, -half.y - 16}, at + Vector2{half.x + 13, -half.y - 5}, 4),
                  {.top = Hex(0xFFF6E4), .bottom = Hex(0xD8C3A2), .shade = 0.3f, .reach = 3}); // the sill
}

void PaintBalcony(Painting& painting, Vector2 at, float width) {
    for (float x = -width / 2; x <= width / 2; x += 13.0f) {
        painting.Fill(Box(at + Vector2{x - 2, 0}, at + Vector2{x + 2, 32}), {.top = Hex(0x3A4668)});
    }
    painting.Fill(Box(at + Vector2{-width / 2 - 6, 30}, at + Vector2{width / 2 + 6, 38}, 4), {.top = Hex(0x4E5C86)});
    painting.Fill(Box(at + Vector2{-width / 2 - 10, -10}, at + Vector2{width / 2 + 10, 2}, 3),
                  {.top = Hex(0xF3E4C8), .bottom = Hex(0xC9B28C)});
    for (float x = -width / 2 + 6; x < width / 2; x += 19.0f) {
        painting.Fill(Oval(at + Vector2{x, 40}, {14, 10}), {.top = Hex(0x3FA35B), .bottom = Hex(0x2B7C46)});
        painting.Fill(Oval(at + Vector2{x + 3, 45}, {6, 6}), {.top = Hex(0xFF5C8A), .bottom = Hex(0xD93A6A)});
    }
}

void PaintShop(Painting& painting) {
    constexpr float front = half + 10.0f;
    painting.Fill(Box({middle - front, ground}, {middle + front, ground + shopHeight}, 6),
                  {.top = Hex(0xE9DCC4), .bottom = Hex(0xC8B596), .light = 0.15f, .shade = 0.25f, .reach = 18});
    for (const float x : {-205.0f, 205.0f}) { // show windows
        painting.Fill(Box({middle + x - 78, ground + 26}, {middle + x + 78, ground + 118}, 6),
                      {.top = Hex(0x2E5274), .bottom = Hex(0xF7D98C), .shade = 0.4f, .reach = 14});
        painting.Fill(Box({middle + x - 40, ground + 28}, {middle + x + 40, ground + 58}, 8), {.top = Hex(0xE8434F)});
        painting.Fill(Box({middle + x - 32, ground + 42}, {middle + x + 30, ground + 55}, 3), {.top = Hex(0xCFEAF5)});
        for (const float wheel : {-22.0f, 22.0f}) { // a model of a bus stands there
            painting.Fill(Oval({middle + x + wheel, ground + 28}, {8, 8}), {.top = Hex(0x232B4D)});
        }
    }
    painting.Fill(Box({middle - 74, ground}, {middle + 74, ground + 116}, 8),
                  {.top = Hex(0x8A5028), .bottom = Hex(0x6B3B1C), .shade = 0.3f, .reach = 8});
    for (const float side : {-1.0f, 1.0f}) {
        painting.Fill(Box({middle + side * 35 - 30, ground + 6}, {middle + side * 35 + 30, ground + 108}, 4),
                      {.top = Hex(0x9FD0E4), .bottom = Hex(0xFFE9B0), .shade = 0.25f, .reach = 8});
        painting.Fill(Box({middle + side * 10 - 3, ground + 40}, {middle + side * 10 + 3, ground + 66}, 3),
                      {.top = Hex(0xFFD772)});
    }
    const int stripes = 15;
    const float step = 2 * (front + 8) / static_cast<float>(stripes);
    for (int i = 0; i < stripes; ++i) { // the awning
        const float x = middle - front - 8 + step * static_cast<float>(i);
        const Color cloth = Hex(i % 2 == 0 ? 0xE8434F : 0xFFF6E8);
        painting.Fill(Box({x, ground + 114}, {x + step, ground + 152}, 7),
                      {.top = Darker(cloth, 0.12f), .bottom = cloth});
    }
}

void PaintFloor(Painting& painting, float bottom) {
    const Color wall = Hex(0xF6C667);
    const Outline block = Box({middle - half, bottom}, {middle + half, bottom + floorHeight + 4}, 3);
    painting.Fill(block, {.top = Lighter(wall, 0.08f), .bottom = wall, .light = 0.22f, .shade = 0.3f, .reach = 22});
    painting.Fill(
        Box({middle - half - 10, bottom + floorHeight - 8}, {middle + half + 10, bottom + floorHeight + 6}, 4),
        {.top = Hex(0xFFF1D6), .bottom = Darker(wall, 0.2f), .shade = 0.2f, .reach = 3});
    constexpr int windows = 5;
    constexpr float step = 2 * half / windows;
    for (int i = 0; i < windows; ++i) {
        const float x = middle - half + step * (static_cast<float>(i) + 0.5f);
        PaintWindow(painting, {x, bottom + 50}, {54.0f, 56});
        if (i % 2 == 1) {
            PaintBalcony(painting, {x, bottom + 10}, step * 0.7f);
        }
    }
}

void PaintRoof(Painting& painting, float bottom) {
    painting.Fill(Box({middle - half, bottom}, {middle + half, bottom + 24}, 4),
                  {.top = Hex(0xFFF1D6), .bottom = Hex(0xD6BF98), .shade = 0.3f, .reach = 5});
    painting.Fill(Box({middle + half - 96, bottom + 20}, {middle + half - 34, bottom + 62}, 8), // the water tank
                  {.top = Hex(0x3B4257), .bottom = Hex(0x262C40), .light = 0.3f, .shade = 0.3f, .reach = 10});
    painting.Fill(Box({middle - 4, bottom + 20}, {middle + 4, bottom + 106}, 4), {.top = Hex(0x6E7AA6)});
    painting.Fill(Smooth({{middle + 3, bottom + 102},
                          {middle + 3, bottom + 102},
                          {middle + 44, bottom + 96},
                          {middle + 82, bottom + 100},
                          {middle + 82, bottom + 100},
                          {middle + 76, bottom + 62},
                          {middle + 76, bottom + 62},
                          {middle + 40, bottom + 58},
                          {middle + 3, bottom + 64},
                          {middle + 3, bottom + 64}}),
                  {.top = Hex(0xF04E58), .bottom = Hex(0xC93440), .light = 0.3f, .shade = 0.25f, .reach = 8});
    painting.Fill(Oval({middle + 42, bottom + 80}, {11, 11}), {.top = Hex(0xFFC93C)});
}

} // namespace

Painting PaintOffice(int floors) {
    const float height = officeSize.y + floorHeight * static_cast<float>(floors - 1);
    Painting painting(static_cast<int>(officeSize.x), static_cast<int>(height));
    painting.Shadow(Oval({middle, ground}, {340, 22}), {0, -8}, 14, 0.45f);
    float top = ground + shopHeight - 12.0f;
    for (int floor = 0; floor < floors; ++floor) {
        PaintFloor(painting, top);
        top += floorHeight;
    }
    PaintRoof(painting, top);
    PaintShop(painting);
    return painting;
}

std::string GetOfficePainting(int floors) {
    std::string name = Format("Office {0}", floors);
    PaintedImage::Register(name, [floors] { return PaintOffice(floors); });
    return name;
}

} // namespace ui
