// Boards with writing: what shops are called, and where a bus goes.

#include "game/world/builders/BusParts.h"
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

// The places are those of BusParts.h. The bus wears them wherever it goes, and so they are written in the letters that
// all states read.
void PaintBusBoards(SurfacePainter& painter, const StateLook& home) {
    const Color black = Color::FromHex(0x0A0B0C).WithAlpha(0.6f);
    const Color amber = Color::FromHex(0xFFB02E);
    const Color yellow = Color::FromHex(0xF2C830);
    const Color ink = Color::FromHex(0x141414);
    const auto write = [&](const BusBoard& board, const std::string& text, Color ground, Color letters) {
        // Lines leave room above and below capitals, which a board can't spare; most of it below.
        const float height = board.high.y - board.low.y;
        painter.Rect(board.low, board.high, ground);
        painter.Write(text, board.low + Vector2{0.005f, -0.12f * height}, board.high + Vector2{-0.005f, 0.06f * height},
                      letters);
    };
    write(destinationBoard, "CENTRAL BUS STAND", black, amber);
    for (std::size_t i = 0; i < classWords.size(); ++i) {
        write(GetClassBoard(i), classWords[i], Color::FromHex(i == 0 ? 0xB3261E : 0x22252A).WithAlpha(0.5f),
              Color::FromHex(0xFBF4E4).WithAlpha(0.5f));
    }
    write(plateBoard, home.words.plate + " 07 B", yellow, ink);
    for (int digit = 0; digit < 10; ++digit) {
        const Vector2 shift{digitStep * static_cast<float>(digit), 0};
        write({plateDigit.low + shift, plateDigit.high + shift}, std::to_string(digit), yellow, ink);
        write({routeDigit.low + shift, routeDigit.high + shift}, std::to_string(digit), black, amber);
    }
}

} // namespace world
