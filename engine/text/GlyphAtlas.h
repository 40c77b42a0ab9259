#pragma once
// GlyphAtlas: one picture that holds the distance field of every sign that was drawn, from letters to icons. It serves
// every size, on the screen and in the world, so that a whole interface is drawn at once.

#include "engine/text/DistanceField.h"
#include "engine/text/FontFace.h"

#include <cstdint>
#include <span>

namespace engine {

// Where a sign is in the atlas, and the rectangle it is drawn in: for letters from their place on the baseline, in
// shares of the font size; for shapes from their middle, in shares of their own size. y goes up.
struct AtlasSign {
    Vector2 min;
    Vector2 max;
    Vector2 uvMin; // of the rectangle's top left corner: row 0 of the atlas is on top
    Vector2 uvMax;
    bool isEmpty = true; // as a blank
};

class GlyphAtlas {
public:
    static constexpr int size = 2048;     // pixels
    static constexpr int fontPixels = 48; // an em
    static constexpr int shapePixels = 64;
    static constexpr int spread = 6;

    // Drawn into the atlas when they are first asked for. When it is full it starts anew: signs asked for before are
    // then somewhere else, and GetGeneration tells.
    static AtlasSign GetGlyph(const FontFace& face, std::uint32_t glyph);
    static AtlasSign GetShape(int shape);
    static int GetGeneration();

    // A sign made by a formula. It is kept for as long as the game runs.
    static int AddShape(DistanceFormula formula);

    // One byte a pixel, row 0 on top.
    static std::span<const std::uint8_t> GetPixels();
    // The rows that were drawn since the last call, from `first` up to but without `end`.
    struct Rows {
        int first = 0;
        int end = 0;
    };
    static Rows TakeChangedRows();
};

} // namespace engine
