/*
 * Walks once through the plain text and cuts it into words, runs of blanks, line breaks and
 * pictures, with words and blanks shaped on the way. Each piece notes whether a line may begin
 * with it, which is all that wrapping needs to know. Pieces don't own their glyphs: they look into
 * the shaper's store, and parts of a split word look at sections of the same glyphs. Widths are
 * shares of the font size until a caller multiplies them.
 */
#include "engine/text/TextPieces.h"

#include "engine/core/Text.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float pictureWidth = 1.2f; // of the font size, with its margins

class PieceMaker {
public:
    PieceMaker(const TaggedText& text, const Font& font, FontStyle weight)
        : _text(text), _font(font), _weight(weight) {}

    std::vector<TextPiece> Make() const {
        const std::string_view plain = _text.plain;
        std::vector<TextPiece> pieces;
        std::size_t mark = 0;
        for (std::size_t place = 0; place < plain.size();) {
            mark = FindMark(mark, place);
            TextPiece piece;
            piece.start = static_cast<int>(place);
            piece.mark = &_text.marks[mark];
            // Only a blank allows a break behind it. A word whose middle turns bold gives two
            // pieces, and the second can't begin a line.
            piece.canBeginLine = !pieces.empty() && pieces.back().kind == TextPiece::Kind::Blank;
            std::size_t end = place + 1;
            if (plain[place] == '\n') {
                piece.kind = TextPiece::Kind::LineBreak;
            } else if (IsPicture(place)) {
                piece.kind = TextPiece::Kind::Picture;
                piece.width = pictureWidth;
                end = place + pictureCharacter.size();
            } else {
                const bool isBlank = plain[place] == ' ';
                piece.kind = isBlank ? TextPiece::Kind::Blank : TextPiece::Kind::Word;
                // A run of blanks is one piece. At the end of the text the search finds nothing,
                // and the length is taken instead.
                end = isBlank ? std::min(plain.find_first_not_of(' ', place), plain.size()) : FindWordEnd(place, mark);
                const FontStyle weight = piece.mark->isBold ? FontStyle::Bold : _weight;
                const ShapedWord& word = TextShaper::Shape(_font, weight, plain.substr(place, end - place));
                piece.glyphs = word.glyphs;
                piece.width = word.width;
            }
            // For a picture, a blank and "50" the blank would allow a break before "50"; it is
            // taken back here.
            if (piece.kind == TextPiece::Kind::Word && IsAfterPicture(pieces)) {
                piece.canBeginLine = false; // an amount stays beside its picture
            }
            pieces.push_back(piece);
            place = end;
        }
        return pieces;
    }

private:
    static bool IsAfterPicture(const std::vector<TextPiece>& pieces) {
        const std::size_t count = pieces.size();
        return count > 1 && pieces[count - 1].kind == TextPiece::Kind::Blank &&
               pieces[count - 2].kind == TextPiece::Kind::Picture;
    }

    // The mark that holds at `place`, from one that began before it.
    std::size_t FindMark(std::size_t mark, std::size_t place) const {
        // Marks have to be sorted by `first`. The search goes on from the last result, so the
        // whole text is passed only once.
        while (mark + 1 < _text.marks.size() && _text.marks[mark + 1].first <= static_cast<int>(place)) {
            ++mark;
        }
        return mark;
    }

    bool IsPicture(std::size_t place) const {
        return std::ranges::find(_text.pictures, static_cast<int>(place), &TextPicture::place) != _text.pictures.end();
    }

    // A word also ends where its letters become larger or bolder, but never inside of what is drawn as one.
    std::size_t FindWordEnd(std::size_t start, std::size_t mark) const {
        const std::string_view plain = _text.plain;
        const TextMark& look = _text.marks[mark];
        char32_t previous = 0;
        for (std::string_view rest = plain.substr(start); !rest.empty();) {
            const std::size_t place = plain.size() - rest.size();
            if (rest.front() == ' ' || rest.front() == '\n' || IsPicture(place)) {
                return place;
            }
            mark = FindMark(mark, place);
            const TextMark& now = _text.marks[mark];
            const bool looksElse = now.isBold != look.isBold || now.size != look.size || now.scale != look.scale;
            const char32_t character = TakeCharacter(rest);
            // If the look changes between a letter and its accent, the accent stays with the
            // letter and the word ends at the next character that can stand alone.
            if (looksElse && !TextShaper::JoinsPrevious(previous, character)) {
                return place;
            }
            previous = character;
        }
        return plain.size();
    }

    const TaggedText& _text;
    const Font& _font;
    FontStyle _weight;
};

// `start` stays that of the whole word, because the glyphs' clusters are still counted from there.
// The first part keeps the word's own right to begin a line, and later ones may always do so.
void AddPart(std::vector<TextPiece>& parts, const TextPiece& word, std::size_t first, std::size_t end, float width) {
    TextPiece part = word;
    part.glyphs = word.glyphs.subspan(first, end - first);
    part.width = width;
    part.canBeginLine = word.canBeginLine || first > 0;
    parts.push_back(part);
}

} // namespace

// Needs `i` within the glyphs, and glyphs of one cluster side by side. A letter and an accent
// drawn as two glyphs give one width.
float TakeCluster(std::span<const ShapedGlyph> glyphs, std::size_t& i) {
    const int cluster = glyphs[i].cluster;
    float width = 0.0f;
    for (; i < glyphs.size() && glyphs[i].cluster == cluster; ++i) {
        width += glyphs[i].advance;
    }
    return width;
}

std::vector<TextPiece> TakeApart(const TaggedText& text, const Font& font, FontStyle weight) {
    return PieceMaker(text, font, weight).Make();
}

std::vector<TextPiece> SplitLongWords(const std::vector<TextPiece>& pieces, float size, float room) {
    std::vector<TextPiece> split;
    for (const TextPiece& piece : pieces) {
        // Widths are shares, so the room is made one too: 100 at size 20 is 5. Clusters of 2, 2
        // and 2 then give parts of 4 and 2.
        const float share = room / piece.GetSize(size);
        if (piece.kind != TextPiece::Kind::Word || piece.width <= share) {
            split.push_back(piece);
            continue;
        }
        std::size_t first = 0;
        float width = 0.0f;
        for (std::size_t i = 0; i < piece.glyphs.size();) {
            std::size_t end = i;
            const float advance = TakeCluster(piece.glyphs, end);
            // A part takes at least one cluster, even one wider than the room, so no part is empty
            // and the loop ends.
            if (i > first && width + advance > share) {
                AddPart(split, piece, first, i, width);
                first = i;
                width = 0.0f;
            }
            width += advance;
            i = end;
        }
        AddPart(split, piece, first, piece.glyphs.size(), width);
    }
    return split;
}

float MeasureLongestWord(const std::vector<TextPiece>& pieces, float size) {
    float longest = 0.0f;
    float width = 0.0f;
    for (const TextPiece& piece : pieces) {
        // Pieces that touch are added up, as a word with a bold middle is several of them. Blanks
        // and line breaks begin anew.
        width = piece.IsSeen() ? width + piece.width * piece.GetSize(size) : 0.0f;
        longest = std::max(longest, width);
    }
    return longest;
}

} // namespace engine
