#pragma once
// TextShaper: turns words into glyphs. Letters of the Indian scripts join, stack and change their order; HarfBuzz knows
// how. Every word is shaped once and remembered.

#include "engine/maths/Vector.h"
#include "engine/text/Font.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

// Lengths are shares of the font size.
struct ShapedGlyph {
    const FontFace* face = nullptr;
    std::uint32_t glyph = 0;
    int cluster = 0; // the first byte of the characters that it belongs to; these can't be taken apart
    float advance = 0.0f;
    Vector2 offset; // from its place on the baseline, y up
};

struct ShapedWord {
    std::vector<ShapedGlyph> glyphs; // as they are read, with rising clusters; only TextLayout goes from right to left
    float width = 0.0f;
};

// Blanks and signs go with the letters around them.
enum class ReadingDirection {
    ToRight,
    ToLeft,
    Number, // to the right, whatever stands around it
    Any
};

class TextShaper {
public:
    // Valid until words are forgotten. Blanks are words too.
    static const ShapedWord& Shape(const Font& font, FontStyle weight, std::string_view word);

    // Between two scenes, which show other words.
    static void ForgetWords();
    // Numbers that change all the time would fill the memory. Called before each layout.
    static void ForgetTooManyWords();

    // Whether a character is drawn together with the one before it: vowel signs, accents, halves of a conjunct.
    static bool JoinsPrevious(char32_t previous, char32_t character);
    static ReadingDirection GetDirection(char32_t character);
};

} // namespace engine
