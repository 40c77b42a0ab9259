#pragma once
// TextLayout: a text with tags (TextTags.h), shaped, wrapped and placed, ready to be drawn or measured.

#include "engine/maths/Vector.h"
#include "engine/text/TextTags.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

GAME_ENUM(HorizontalAlignment, int, Left, Center, Right)
GAME_ENUM(VerticalAlignment, int, Top, Middle, Bottom)
GAME_ENUM(TextOverflow, int, Overflow, Ellipsis, Cut)

struct TextStyle {
    std::shared_ptr<Font> font = nullptr; // the default one
    FontStyle weight = FontStyle::Regular;
    float size = 32.0f;
    HorizontalAlignment horizontal = HorizontalAlignment::Left;
    VerticalAlignment vertical = VerticalAlignment::Top;
    bool wraps = true;
    bool hasTags = true; // off for what players write
    bool isUnderlined = false;
    TextOverflow overflow = TextOverflow::Overflow;
    // Takes the largest size between these that fits the box.
    bool isAutoSized = false;
    float smallestSize = 12.0f;
    float largestSize = 72.0f;
    float lineSpacing = 1.0f; // share of the font's own

    RECORD(TextStyle, font, weight, size, horizontal, vertical, wraps, hasTags, isUnderlined, overflow, isAutoSized,
           smallestSize, largestSize, lineSpacing)
};

// All places are counted from the box's top left corner, with y going down.

struct PlacedGlyph {
    const FontFace* face = nullptr;
    std::uint32_t glyph = 0;
    Vector2 origin; // its place on the baseline
    float size = 0.0f;
    int cluster = 0;            // the first byte of its characters in the plain text
    std::optional<Color> color; // from a tag; otherwise that of the whole text
};

struct PlacedLine {
    int firstCluster = 0; // bytes of the plain text, with the blank or line break that ends the line
    int endCluster = 0;
    float width = 0.0f; // without blanks at its end
    float baseline = 0.0f;
    float top = 0.0f;
    float bottom = 0.0f;
};

// What a reader counts as one: a letter with its signs, a conjunct, a blank, a picture, a line break.
struct PlacedCharacter {
    int cluster = 0;
    int line = 0;
    Vector2 min; // its part of the line
    Vector2 max;
    bool isVisible = true;
    bool isUnderlined = false;
    std::optional<Color> color;
    int picture = -1; // its place in `pictures`
};

class TextLayout {
public:
    // `box` of 0 in a direction is without limit.
    static TextLayout Make(std::string_view text, const TextStyle& style, Vector2 box);

    std::vector<PlacedGlyph> glyphs;
    std::vector<PlacedLine> lines; // at least one
    std::vector<PlacedCharacter> characters;
    std::vector<TextPicture> pictures;

    Vector2 size;             // that the text takes
    float longestWord = 0.0f; // in a narrower box it is taken apart
    float fontSize = 0.0f;    // after fitting
    std::string plainText;    // without its tags
};

} // namespace engine
