#include "game/world/tiles/dressing/RoadPosters.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

Color Paint(std::uint32_t rgb, float dullness = 0.7f) { return Color::FromHex(rgb).WithAlpha(dullness); }

void DrawSteam(SurfacePainter& painter, float x) {
    constexpr int puffs = 14;
    for (int i = 0; i < puffs; ++i) {
        const float up = static_cast<float>(i) / (puffs - 1);
        painter.Circle({x + 0.025f * std::sin(up * 9), 0.71f + 0.2f * up}, 0.014f, Paint(0xFFF6E4), 0.01f, 0.8f);
    }
}

// A glass on its saucer, before the sun.
void DrawTea(SurfacePainter& painter) {
    painter.Circle({0.5f, 0.5f}, 0.42f, Paint(0xF7B733), 0.04f);
    painter.Circle({0.5f, 0.16f}, 0.3f, Paint(0x8A1A12), 0.02f, 0.6f);
    painter.Rect({0.2f, 0.1f}, {0.8f, 0.16f}, Paint(0xF8F2E4), 0.03f);
    painter.Rect({0.31f, 0.15f}, {0.69f, 0.66f}, Paint(0xF4E8D0), 0.05f);
    painter.Rect({0.34f, 0.18f}, {0.66f, 0.56f}, Paint(0xB5652B), 0.04f);
    painter.Rect({0.34f, 0.51f}, {0.66f, 0.58f}, Paint(0xE2B07A), 0.02f);
    painter.Rect({0.38f, 0.2f}, {0.41f, 0.62f}, Paint(0xFFF6E4), 0.01f, 0.01f, 0.6f);
    for (const float x : {0.4f, 0.5f, 0.6f}) {
        DrawSteam(painter, x);
    }
}

// A heap of round ones on a tray.
void DrawSweets(SurfacePainter& painter) {
    painter.Circle({0.52f, 0.42f}, 0.46f, Paint(0xFFD98A), 0.1f, 0.7f);
    painter.Rect({0.08f, 0.12f}, {0.96f, 0.19f}, Paint(0xF4F4F0), 0.03f);
    for (int row = 0; row < 4; ++row) {
        for (int i = 0; i < 4 - row; ++i) {
            const Vector2 place{0.52f + 0.2f * (static_cast<float>(i) - 0.5f * static_cast<float>(3 - row)),
                                0.28f + 0.165f * static_cast<float>(row)};
            painter.Circle(place, 0.108f, Paint(0xB8560E));
            painter.Circle(place + Vector2{-0.008f, 0.01f}, 0.094f, Paint(0xF2941E), 0.02f);
            painter.Circle(place + Vector2{-0.03f, 0.035f}, 0.035f, Paint(0xFFCB66), 0.03f);
        }
    }
}

void DrawFolds(SurfacePainter& painter, float left, Color cloth) {
    for (int fold = 0; fold < 3; ++fold) {
        const float x = left + 0.03f + 0.05f * static_cast<float>(fold);
        painter.Rect({x, 0.2f}, {x + 0.012f, 0.9f}, (cloth * 0.7f).WithAlpha(0.7f), 0, 0.015f, 0.7f);
    }
}

void DrawBorder(SurfacePainter& painter, float left) {
    painter.Rect({left, 0.1f}, {left + 0.17f, 0.2f}, Paint(0xF2C84A), 0.01f);
    for (int dot = 0; dot < 4; ++dot) {
        painter.Circle({left + 0.025f + 0.04f * static_cast<float>(dot), 0.15f}, 0.014f, Paint(0x9A1E2E));
    }
}

// Hanging side by side over a rail.
void DrawSarees(SurfacePainter& painter) {
    static constexpr std::uint32_t cloths[] = {0x1F7A6C, 0xE8A41E, 0xD6336C, 0x2F4FA8, 0xF2EEE2};
    for (int i = 0; i < 5; ++i) {
        const float left = 0.06f + 0.185f * static_cast<float>(i);
        const Color cloth = Paint(cloths[i]);
        painter.Rect({left, 0.1f}, {left + 0.17f, 0.9f}, cloth, 0.02f);
        DrawFolds(painter, left, cloth);
        DrawBorder(painter, left);
    }
    painter.Line({0.02f, 0.9f}, {1.0f, 0.9f}, 0.035f, Paint(0x5A3A20));
}

// A necklace of two rows.
void DrawGold(SurfacePainter& painter) {
    painter.Circle({0.52f, 0.5f}, 0.46f, Paint(0xB8323C), 0.2f, 0.8f);
    for (const float size : {1.0f, 0.74f}) {
        for (int i = 0; i <= 22; ++i) {
            const float share = static_cast<float>(i) / 11 - 1;
            const Vector2 place{0.52f + 0.36f * share * size, 0.5f - 0.3f * size + 0.62f * size * share * share};
            painter.Circle(place, 0.034f, Paint(0x8A5A10));
            painter.Circle(place + Vector2{-0.004f, 0.006f}, 0.026f, Paint(0xF6CF5A));
        }
    }
    painter.Circle({0.52f, 0.14f}, 0.085f, Paint(0xF6CF5A));
    painter.Circle({0.52f, 0.14f}, 0.045f, Paint(0x1E8A5A));
}

constexpr RoadPoster posters[] = {
    {YardBoard::TeaPoster, 0xC23A1C, 0xFFF0C8, DrawTea, 2},
    {YardBoard::SweetsPoster, 0xF5B32A, 0x8A1E14, DrawSweets, 9},
    {YardBoard::SareePoster, 0xFBEBD2, 0xA81E54, DrawSarees, 10},
    {YardBoard::GoldPoster, 0x6E1220, 0xF6D274, DrawGold, 15},
};

} // namespace

const RoadPoster* FindRoadPoster(YardBoard board) {
    const auto* found = std::ranges::find(posters, board, &RoadPoster::board);
    return found == std::end(posters) ? nullptr : found;
}

} // namespace world
