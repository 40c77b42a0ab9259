#include "game/ui/painting/Festive.h"

#include "game/ui/painting/Motifs.h"

using namespace engine;
using namespace ui::motifs;

namespace ui {

namespace {

constexpr float left = 52, right = 460, foot = 26, rim = 186; // closed, it takes up the lower 65 % of its picture

const Outline body = Box({left, foot}, {right, rim}, 16);
const Outline closedLid = Smooth({{left - 8, rim - 6},
                                  {left - 8, rim - 6},
                                  {left + 2, 276},
                                  {left + 62, 328},
                                  {right - 62, 328},
                                  {right - 2, 276},
                                  {right + 8, rim - 6},
                                  {right + 8, rim - 6}});
const Outline openLid = Smooth({{left - 4, rim},
                                {left - 4, rim},
                                {left + 6, 376},
                                {left + 60, 436},
                                {right - 60, 436},
                                {right - 6, 376},
                                {right + 4, rim},
                                {right + 4, rim}});
const Outline footBand = Box({left - 6, foot - 4}, {right + 6, foot + 22}, 8);
const Outline rimBand = Box({left - 6, rim - 22}, {right + 6, rim}, 6);

Brush GetWood(std::uint32_t color) {
    return {.top = Lighter(Hex(color), 0.1f),
            .bottom = Darker(Hex(color), 0.2f),
            .light = 0.25f,
            .shade = 0.35f,
            .reach = 16};
}

Brush GetMetal(Color metal) {
    return {.top = Lighter(metal, 0.3f), .bottom = Darker(metal, 0.12f), .light = 0.45f, .shade = 0.4f, .reach = 5};
}

void PaintBody(Painting& painting, Color metal) {
    painting.Fill(body, GetWood(0x9A5A2C));
    for (const float height : {76.0f, 126.0f}) { // between its planks
        painting.Fill(Box({left + 6, height}, {right - 6, height + 4}), {.top = Hex(0x5A3016).WithAlpha(0.6f)});
    }
    for (const float x : {left + 52, right - 88}) {
        painting.Fill(Box({x, foot}, {x + 36, rim}, 4), GetMetal(metal));
    }
    painting.Fill(footBand, GetMetal(metal));
    painting.Fill(rimBand, GetMetal(metal));
}

void PaintClosedLid(Painting& painting, Color metal) {
    painting.Shadow(closedLid, {0, -8}, 8, 0.4f);
    painting.Fill(closedLid, GetWood(0xAE6A34));
    painting.Within(closedLid);
    for (const float x : {left + 52, right - 88}) {
        painting.Fill(Box({x, rim}, {x + 36, 340}, 4), GetMetal(metal));
    }
    painting.Fill(Box({left - 20, rim - 8}, {right + 20, rim + 16}), GetMetal(metal));
    painting.Within({});
    const Vector2 lock{(left + right) / 2, rim};
    painting.Shadow(Oval(lock, {38, 44}), {0, -5}, 6, 0.4f);
    painting.Fill(Oval(lock, {38, 44}), GetMetal(metal));
    painting.Fill(Oval(lock + Vector2{0, 8}, {9, 9}), {.top = Hex(0x3A2010)});
    painting.Fill({lock + Vector2{-5, 6}, lock + Vector2{5, 6}, lock + Vector2{10, -20}, lock + Vector2{-10, -20}},
                  {.top = Hex(0x3A2010)});
}

// The lid leans back, and coins look over the rim.
void PaintOpenLid(Painting& painting, Color metal) {
    painting.Fill(openLid, GetMetal(metal));
    painting.Fill(Moved(openLid, Vector2{256, 300} * 0.08f, 0.92f),
                  {.top = Hex(0x4A2612), .bottom = Hex(0xE09A2A), .shade = 0.5f, .reach = 26});
    for (int row = 0; row < 4; ++row) {
        for (int i = 0; i < 10 - row; ++i) {
            const auto askew = static_cast<float>((i * 37 + row * 61) % 40 - 20); // degrees, and units
            const Vector2 coin{left + 42 + 36 * (static_cast<float>(i) + 0.5f * static_cast<float>(row)) + 0.3f * askew,
                               rim + 4 + 22 * static_cast<float>(row) + 0.4f * askew};
            painting.Fill(Oval(coin, {28, 22}, askew),
                          {.top = Hex(0xFFE58A), .bottom = Hex(0xE09A1A), .light = 0.4f, .shade = 0.4f, .reach = 5});
        }
    }
}

} // namespace

Painting PaintChest(std::uint32_t metal, ChestPart part) {
    Painting painting(512, 512);
    if (part == ChestPart::ClosedLight || part == ChestPart::OpenLight) {
        for (const Outline& shape : {body, footBand, rimBand, part == ChestPart::OpenLight ? openLid : closedLid}) {
            painting.Fill(shape, {.top = Color::White()});
        }
        return painting;
    }
    painting.Shadow(Oval({256, foot}, {220, 18}), {0, -8}, 12, 0.5f);
    if (part == ChestPart::Open) {
        PaintOpenLid(painting, Hex(metal));
        PaintBody(painting, Hex(metal));
    } else {
        PaintBody(painting, Hex(metal));
        PaintClosedLid(painting, Hex(metal));
    }
    return painting;
}

} // namespace ui
