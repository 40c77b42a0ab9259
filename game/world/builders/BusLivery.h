#pragma once
// BusLivery: what a bus wears on its outside: colours, a pattern, and the names of its company.
//
//   std::shared_ptr<Material> paint = MakeBusPaint(livery, measures);
//   WearLivery(*paint, other, measures); // at once: no picture is painted for another colour
//
// A pattern is one picture for all buses. It only says where the colours go, so they are mere values of the paint. The
// names of a company are another one, and the shader puts them where they can be read, on both sides.

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "game/world/builders/BusDesign.h"

namespace world {

// Stored, so that new ones come last. The first six are patterns of companies, and but for the Wave in one colour with
// its tones; the others are stickers, in three colours of their own.
GAME_ENUM(BusPattern, int, Wave, Ribbon, Rays, Feathers, Border, Hills, Festival, Lotus, Routes)

struct BusLivery {
    engine::Color body = engine::Color::FromHex(0xF2EBDC);
    engine::Color wave = engine::Color::FromHex(0xB3261E);  // of the pattern
    engine::Color line = engine::Color::FromHex(0xE8A326);  // its light parts
    engine::Color skirt = engine::Color::FromHex(0x1F3A5F); // its dark parts
    engine::Color text = engine::Color::FromHex(0x1F3A5F);
    BusPattern pattern = BusPattern::Wave;
    std::string name = {};      // of the company, along both sides
    std::string shortName = {}; // in front and at the back
    std::string website = {};

    RECORD(BusLivery, body, wave, line, skirt, text, pattern, name, shortName, website)
    bool operator==(const BusLivery&) const = default;

    // With a light and a dark tone that go with it: the standard one keeps its own.
    void SetPatternColor(engine::Color color);
};

// How finely the picture of a pattern is painted. A coarse one takes a fraction of the time, and is enough for buses
// that are as small as a card.
enum class PatternDetail {
    Fine,
    Coarse
};

// Black or white, whichever differs more: for what is written on it, or round it.
engine::Color GetContrast(engine::Color color);
// 1 for the same colour up to 21 for black and white.
float MeasureContrast(engine::Color a, engine::Color b);

std::shared_ptr<engine::Material> MakeBusPaint(const BusLivery& livery, const BusMeasures& bus);
void WearLivery(engine::Material& paint, const BusLivery& livery, const BusMeasures& bus,
                PatternDetail detail = PatternDetail::Fine);

} // namespace world
