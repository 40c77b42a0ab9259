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

void PaintSignBoards(SurfacePainter& painter, const StateLook& look, int part) {
    for (int i = 0; i < boardsPerSignSurface; ++i) {
        const ShopSign& sign = look.signs[static_cast<std::size_t>(part * boardsPerSignSurface + i)];
        const float low = boardHeight * static_cast<float>(i);
        const Color ground = sign.ground.WithAlpha(0.75f);
        const Color ink = sign.ink.WithAlpha(0.75f);
        painter.Rect({0, low}, {1, low + boardHeight}, ground);
        painter.Rect({0.008f, low + 0.010f}, {0.992f, low + 0.240f}, ink, 0.010f);
        painter.Rect({0.015f, low + 0.018f}, {0.985f, low + 0.232f}, ground, 0.008f);
        painter.Rect({0.015f, low + 0.018f}, {0.985f, low + 0.070f}, ink);
    }
}

void WriteSign(SurfacePainter& painter, const StateLook& look, int part, int board) {
    const ShopSign& sign = look.signs[static_cast<std::size_t>(part * boardsPerSignSurface + board)];
    const float low = boardHeight * static_cast<float>(board);
    painter.Write(sign.name, {0.04f, low + 0.075f}, {0.96f, low + 0.225f}, sign.ink.WithAlpha(0.75f));
    painter.Write(sign.trade, {0.04f, low + 0.018f}, {0.96f, low + 0.070f}, sign.ground.WithAlpha(0.75f));
}

// From below: the sign over the windscreen, the name on the sides, number and plate. The bus wears them wherever it
// goes, and so they are written in the letters that all states read.
void PaintBusBoards(SurfacePainter& painter, const StateLook& home) {
    const Color black = Color::FromHex(0x0A0B0C).WithAlpha(0.6f);
    const Color amber = Color::FromHex(0xFFB02E);
    painter.Rect({0, 0}, {1, 0.25f}, black);
    painter.Write("42  CENTRAL BUS STAND", {0.02f, 0.01f}, {0.98f, 0.24f}, amber);
    painter.Rect({0, 0.25f}, {1, 0.5f}, Color::FromHex(0xB3261E).WithAlpha(0.5f));
    painter.Write("CITY BUS", {0.02f, 0.27f}, {0.98f, 0.48f}, Color::FromHex(0xFBF4E4).WithAlpha(0.5f));
    painter.Rect({0, 0.5f}, {0.5f, 0.75f}, black);
    painter.Write("42", {0.05f, 0.51f}, {0.45f, 0.74f}, amber);
    painter.Rect({0.5f, 0.5f}, {1, 0.75f}, Color::FromHex(0xF2C830));
    painter.Write(home.words.plate + " 07 B", {0.53f, 0.63f}, {0.97f, 0.735f}, Color::FromHex(0x141414));
    painter.Write("4242", {0.53f, 0.515f}, {0.97f, 0.62f}, Color::FromHex(0x141414));
}

} // namespace world
