#pragma once
// TextPieces: a text taken apart into what is never divided at the end of a line.

#include "engine/text/TextShaper.h"
#include "engine/text/TextTags.h"

#include <span>
#include <vector>

namespace engine {

struct TextPiece {
    enum class Kind {
        Word, // or a part of one that looks different
        Blank,
        LineBreak,
        Picture,
    };

    Kind kind = Kind::Word;
    int start = 0; // byte of the plain text
    std::span<const ShapedGlyph> glyphs;
    float width = 0.0f; // share of its font size
    const TextMark* mark = nullptr;
    bool canBeginLine = false;

    bool IsSeen() const { return kind == Kind::Word || kind == Kind::Picture; }
    // Its font size, where the whole text has this one.
    float GetSize(float size) const { return mark->size > 0.0f ? mark->size : size * mark->scale; }
    // The byte that it begins with: parts of a long word begin within it.
    int GetFirstCluster() const { return start + (glyphs.empty() ? 0 : glyphs.front().cluster); }
};

// Moves `i` behind the glyphs that belong together and returns their width.
float TakeCluster(std::span<const ShapedGlyph> glyphs, std::size_t& i);

// `text` has to outlive the pieces, and so have the words of the shaper.
std::vector<TextPiece> TakeApart(const TaggedText& text, const Font& font, FontStyle weight);

// With words that are wider than `room` in several parts.
std::vector<TextPiece> SplitLongWords(const std::vector<TextPiece>& pieces, float size, float room);

float MeasureLongestWord(const std::vector<TextPiece>& pieces, float size);

} // namespace engine
