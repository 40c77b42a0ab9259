// Boards with writing: what shops are called, and where a bus goes.

#include "game/world/builders/SurfacePaintings.h"

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

struct Board {
    const char* name;
    const char* trade;
    std::uint32_t ground;
    std::uint32_t ink;
};

// Four languages of the road.
constexpr Board boards[] = {
    {"गणेश किराना स्टोर", "GENERAL STORE", 0x1C4FA0, 0xF5F1E6},
    {"BALAJI HARDWARE", "PAINTS  •  PIPES  •  TOOLS", 0xF2C12E, 0xA81E18},
    {"லட்சுமி தேநீர் கடை", "TEA  •  COFFEE  •  SNACKS", 0xB8241C, 0xF7D33C},
    {"సాయి జనరల్ స్టోర్స్", "GENERAL STORES", 0x167A48, 0xF5F1E6},
    {"अन्नपूर्णा भोजनालय", "PURE VEG", 0xF2EEE2, 0xB03018},
    {"STAR MOBILE CARE", "SALES  •  REPAIR  •  RECHARGE", 0x12302E, 0xF0D890},
    {"முருகன் ஸ்டோர்ஸ்", "PROVISIONS", 0x6A2480, 0xF5D04A},
    {"న్యూ భారత్ టైలర్స్", "NEW BHARAT TAILORS", 0xF2EEE2, 0x1C3F90},
    {"आशा मेडिकल", "CHEMIST & DRUGGIST", 0xF4F4EE, 0x1A7A3E},
    {"GOKUL SWEETS", "BAKERY  •  NAMKEEN", 0xE86A1E, 0xFFFFFF},
    {"மீனாட்சி ஜவுளி", "SAREES  •  READYMADES", 0xB01E5A, 0xFBE6A0},
    {"వెంకటేశ్వర టిఫిన్స్", "TIFFINS  •  MEALS", 0xF2C12E, 0x7A1E18},
    {"राज इलेक्ट्रॉनिक्स", "FANS  •  LAMPS  •  WIRING", 0x1A2A5A, 0xF4C830},
    {"ASHA BOOK DEPOT", "SCHOOL & OFFICE", 0x2A6A8A, 0xFFF4D0},
    {"நிலா ஸ்டுடியோ", "PHOTO  •  XEROX", 0x1E1E22, 0x50C8E0},
    {"శ్రీ లక్ష్మీ జ్యువెలర్స్", "GOLD  •  SILVER", 0x7A1420, 0xF0C850},
};

constexpr float boardHeight = 0.25f;

void PaintSigns(SurfacePainter& painter, int first) {
    for (int i = 0; i < 4; ++i) {
        const Board& board = boards[static_cast<std::size_t>(first + i)];
        const float low = boardHeight * static_cast<float>(i);
        const Color ground = Color::FromHex(board.ground).WithAlpha(0.75f);
        const Color ink = Color::FromHex(board.ink).WithAlpha(0.75f);
        painter.Rect({0, low}, {1, low + boardHeight}, ground);
        painter.Rect({0.008f, low + 0.010f}, {0.992f, low + 0.240f}, ink, 0.010f);
        painter.Rect({0.015f, low + 0.018f}, {0.985f, low + 0.232f}, ground, 0.008f);
        painter.Write(board.name, {0.04f, low + 0.075f}, {0.96f, low + 0.225f}, ink);
        painter.Rect({0.015f, low + 0.018f}, {0.985f, low + 0.070f}, ink);
        painter.Write(board.trade, {0.04f, low + 0.018f}, {0.96f, low + 0.070f}, ground);
    }
    painter.Mottle(0.07f, 6);
}

} // namespace

void PaintSignsA(SurfacePainter& painter) { PaintSigns(painter, 0); }
void PaintSignsB(SurfacePainter& painter) { PaintSigns(painter, 4); }
void PaintSignsC(SurfacePainter& painter) { PaintSigns(painter, 8); }
void PaintSignsD(SurfacePainter& painter) { PaintSigns(painter, 12); }

// From below: the sign over the windscreen, the name on the sides, the number at the back, and the plate.
void PaintBusBoards(SurfacePainter& painter) {
    const Color amber = Color::FromHex(0xFFB02E);
    painter.Rect({0, 0}, {1, 0.25f}, Color::FromHex(0x0A0B0C).WithAlpha(0.6f));
    painter.Write("42  केंद्रीय बस अड्डा", {0.02f, 0.01f}, {0.98f, 0.24f}, amber);
    painter.Rect({0, 0.25f}, {1, 0.5f}, Color::FromHex(0xB3261E).WithAlpha(0.5f));
    painter.Write("नगर परिवहन  •  CITY BUS", {0.02f, 0.27f}, {0.98f, 0.48f}, Color::FromHex(0xFBF4E4).WithAlpha(0.5f));
    painter.Rect({0, 0.5f}, {1, 0.75f}, Color::FromHex(0x0A0B0C).WithAlpha(0.6f));
    painter.Write("42", {0.1f, 0.51f}, {0.9f, 0.74f}, amber);
    painter.Rect({0, 0.75f}, {1, 1}, Color::FromHex(0xF2C830));
    painter.Write("TN 07 B 4242", {0.04f, 0.77f}, {0.96f, 0.98f}, Color::FromHex(0x141414));
}

} // namespace world
