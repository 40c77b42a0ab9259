#pragma once
// TextLayout: a text with tags, shaped, wrapped and placed, ready to be drawn.
//
// Tags: <b>, <u>, <color=#FFB020> or <color=red>, <size=24> or <size=150%>, <sprite=0>, <sprite name=cash>, <br>. One
// that isn't closed holds to the end; an unknown one is shown as it stands.

#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"
#include "engine/text/Font.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

GAME_ENUM(HorizontalAlignment, int, Left, Center, Right)
GAME_ENUM(VerticalAlignment, int, Top, Middle, Bottom)
GAME_ENUM(TextOverflow, int, Overflow, Ellipsis, Cut)

struct TextStyle {
    std::shared_ptr<Font> font; // null is the default one
    FontStyle weight = FontStyle::Regular;
    float size = 32.0f;
    Color color = Color::White();
    HorizontalAlignment horizontal = HorizontalAlignment::Left;
    VerticalAlignment vertical = VerticalAlignment::Top;
    bool wraps = true;
    TextOverflow overflow = TextOverflow::Overflow;
    // Takes the largest size between these that fits the box.
    bool isAutoSized = false;
    float smallestSize = 12.0f;
    float largestSize = 72.0f;
    float lineSpacing = 1.0f; // share of the font's own
};

// One drawn sign: a quad with its place in the glyph atlas, or an inline picture.
struct PlacedGlyph {
    Vector2 min; // from the box's top left corner, y down
    Vector2 max;
    Vector2 uvMin;
    Vector2 uvMax;
    Color color;
    int cluster = 0; // the first byte of its text, tags not counted
    int sprite = -1; // of inline pictures
    std::string spriteName;
};

struct PlacedLine {
    int firstCluster = 0;
    int endCluster = 0;
    float width = 0.0f;
    float baseline = 0.0f; // from the top
};

// A character as a reader counts them, to be revealed one after the other.
struct PlacedCharacter {
    int cluster = 0;
    int line = 0;
    Vector2 min;
    Vector2 max;
    bool isVisible = true;
};

class TextLayout {
public:
    // `box` of 0 in a direction is without limit.
    static TextLayout Make(std::string_view text, const TextStyle& style, Vector2 box);

    std::vector<PlacedGlyph> glyphs;
    std::vector<PlacedLine> lines;
    std::vector<PlacedCharacter> characters;
    Vector2 size; // that the text takes
    float fontSize = 0.0f;

    // Without its tags.
    std::string plainText;
};

} // namespace engine
