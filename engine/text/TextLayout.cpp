/*
 * Turns a text, its style and a box into placed glyphs, characters and lines. One LayoutMaker
 * handles one text in fixed steps: pieces, font size, splitting of long words, lines, cutting,
 * placing. Lines are ranges of indices into the list of pieces, so that list must not change after
 * the final wrapping. Piece widths are shares of a font size and are multiplied by it only when
 * needed, so several sizes can be tried without shaping anew. Lines are placed from left to right
 * in byte order, and parts read from the right are mirrored afterwards.
 */
#include "engine/text/TextLayout.h"

#include "engine/core/Text.h"
#include "engine/text/TextPieces.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float tolerance = 0.01f; // a text fits a box that was made for it

// A half-open range of pieces: `end` is the `first` of the next line, and both are equal for the
// empty line behind a final line break.
struct Line {
    std::size_t first = 0; // pieces
    std::size_t end = 0;
    float width = 0.0f; // without blanks at its end
    float ascent = 0.0f;
    float descent = 0.0f;
    bool isCut = false; // it ends where `limit` is reached
    // Counted from the line's left edge without the dots, and read only if `isCut` is set.
    float limit = 0.0f;

    float GetHeight() const { return ascent + descent; }
};

// Relies on the enumerators counting 0, 1, 2 in their order: Left gives 0, Center 0.5 and Right 1
// of the free room.
float GetAlignedShare(HorizontalAlignment alignment) { return static_cast<float>(alignment) * 0.5f; }
float GetAlignedShare(VerticalAlignment alignment) { return static_cast<float>(alignment) * 0.5f; }

// Good for a single Make, which moves the results out. The style and its font are held by
// reference and have to outlive it.
class LayoutMaker {
public:
    LayoutMaker(std::string_view text, const TextStyle& style, Vector2 box)
        : _style(style), _font(style.font ? *style.font : *Font::Default()),
          _text(style.hasTags ? TaggedText::Parse(text) : TaggedText::WithoutTags(text)),
          _width(box.x > 0.0f ? box.x : infinity), _height(box.y > 0.0f ? box.y : infinity) {
        // One byte is replaced by one byte, so the places of marks and pictures still hold. The
        // test for c >= 0 spares the bytes of longer UTF-8 characters where char is signed.
        std::ranges::replace_if(_text.plain, [](char c) { return c >= 0 && c < ' ' && c != '\n'; }, ' ');
        _hasRightToLeft = HasRightToLeft(_text.plain);
    }

    TextLayout Make() {
        _pieces = TakeApart(_text, _font, _style.weight);
        // Sizes are tried with whole words, so a word that is too wide makes the text smaller
        // before it is ever split.
        const float size = _style.isAutoSized ? FindLargestSize() : _style.size;
        // Has to come before the splitting, or it would measure the parts instead of the words.
        _layout.longestWord = MeasureLongestWord(_pieces, size);
        if (_style.wraps) {
            // Wrap can only break where a piece may begin a line, which the later parts of a split
            // word may. The room is the same as in Wrap, so a part that fits here fits there.
            _pieces = SplitLongWords(_pieces, size, _width + tolerance);
        }
        std::vector<Line> lines = Wrap(size);
        if (_style.overflow != TextOverflow::Overflow) {
            CutToBox(lines, size);
        }
        _layout.fontSize = size;
        // Place still reads the plain text and the pictures, so they are moved out only after it.
        Place(lines, size);
        _layout.pictures = std::move(_text.pictures);
        _layout.plainText = std::move(_text.plain);
        return std::move(_layout);
    }

private:
    // --- Lines ---

    std::vector<Line> Wrap(float size) const {
        // Without wrapping only line breaks begin new lines.
        const float room = _style.wraps ? _width + tolerance : infinity;
        std::vector<Line> lines(1);
        std::size_t lastBreak = 0; // where the line may end, if that lies within it
        float width = 0.0f;
        float widthAtBreak = 0.0f;
        for (std::size_t i = 0; i < _pieces.size(); ++i) {
            const TextPiece& piece = _pieces[i];
            Line& line = lines.back();
            if (piece.kind == TextPiece::Kind::LineBreak) {
                // The line is finished before the next is added, since emplace_back may move the
                // lines and leave the reference `line` dangling.
                FinishLine(line, i + 1, size);
                lines.emplace_back().first = i + 1;
                width = 0.0f;
                continue;
            }
            // A break at the line's own first piece would leave an empty line, so it isn't noted.
            // Noting it before the width test lets the current piece itself move to the next line.
            if (piece.canBeginLine && i > line.first) {
                lastBreak = i;
                widthAtBreak = width;
            }
            const float advance = piece.width * piece.GetSize(size);
            // Blanks never cause a break, they hang over the end. With room 100 and pieces of 60,
            // a blank of 10 and 50, the last makes 120: the line ends before it. If there is no
            // break within the line, the piece stays and the line becomes too wide.
            if (piece.kind != TextPiece::Kind::Blank && width + advance > room && lastBreak > line.first) {
                FinishLine(line, lastBreak, size);
                lines.emplace_back().first = lastBreak;
                // What stood since the break is already on the new line: in the example 70 - 70
                // leaves 0, and the 50 is added below.
                width -= widthAtBreak;
            }
            width += advance;
        }
        FinishLine(lines.back(), _pieces.size(), size);
        return lines;
    }

    // Sets the line's end, width and height. The width is taken over only at seen pieces, so
    // blanks count between words but not at the end.
    void FinishLine(Line& line, std::size_t end, float size) const {
        line.end = end;
        float width = 0.0f;
        bool isEmpty = true;
        for (std::size_t i = line.first; i < end; ++i) {
            const TextPiece& piece = _pieces[i];
            const float pieceSize = piece.GetSize(size);
            width += piece.width * pieceSize;
            if (piece.IsSeen()) {
                line.width = width;
            }
            // A line break adds no height to a line that has other pieces. Alone it gives the
            // empty line the height of its own font size.
            if (piece.kind != TextPiece::Kind::LineBreak || isEmpty) {
                GrowLine(line, pieceSize);
                isEmpty = false;
            }
        }
        // Only a line without pieces gets here, as for an empty text or behind a final line break.
        // It still needs a height.
        if (isEmpty) {
            GrowLine(line, size);
        }
    }

    // The tallest piece decides, separately above and below the baseline, so mixed sizes share one
    // baseline.
    void GrowLine(Line& line, float size) const {
        line.ascent = std::max(line.ascent, _font.GetAscent() * size);
        line.descent = std::max(line.descent, (_font.GetLineHeight() - _font.GetAscent()) * size);
    }

    // Added above each line but the first. With a height of 40, a spacing of 1.5 gives 20, and one
    // below 1 gives a negative gap that moves lines together.
    float GetGap(const Line& line) const { return (_style.lineSpacing - 1.0f) * line.GetHeight(); }

    Vector2 Measure(std::span<const Line> lines) const {
        Vector2 size;
        for (const Line& line : lines) {
            size.x = std::max(size.x, line.width);
            size.y += line.GetHeight() + (&line == lines.data() ? 0.0f : GetGap(line));
        }
        return size;
    }

    bool Fits(float size) const {
        const Vector2 taken = Measure(Wrap(size));
        return taken.x <= _width + tolerance && taken.y <= _height + tolerance;
    }

    // Halves the range eight times: from 12 to 72 the answer is at most 60 / 256, about 0.23,
    // below the limit. `fitting` is never tested at the start, so the smallest size is returned
    // even if the text doesn't fit at it.
    float FindLargestSize() const {
        float fitting = std::min(_style.smallestSize, _style.largestSize);
        float tooLarge = _style.largestSize;
        if (Fits(tooLarge)) {
            return tooLarge;
        }
        for (int step = 0; step < 8; ++step) {
            const float middle = (fitting + tooLarge) / 2;
            (Fits(middle) ? fitting : tooLarge) = middle;
        }
        return fitting;
    }

    // --- What doesn't fit ---

    void CutToBox(std::vector<Line>& lines, float size) const {
        // Lines are dropped from the bottom until the rest fits, but one stays even in a box that
        // is too low.
        std::size_t fitting = lines.size();
        while (fitting > 1 && Measure(std::span(lines).first(fitting)).y > _height + tolerance) {
            --fitting;
        }
        const bool hasMore = fitting < lines.size();
        lines.resize(fitting);
        for (Line& line : lines) {
            // The last line that is kept is cut even if it is narrow, so that its dots show that
            // more text follows.
            if (line.width > _width + tolerance || (hasMore && &line == &lines.back())) {
                Cut(line, size);
            }
        }
    }

    // Finds how much of the line can stay before the dots, in whole clusters. With a box of 100
    // and dots of 12 the limit is 88: if clusters end at 80 and 92, the limit becomes 80 and the
    // line's width 92. PlaceLine does the actual dropping.
    void Cut(Line& line, float size) const {
        const float dots = _style.overflow == TextOverflow::Ellipsis ? GetDots().width * size : 0.0f;
        line.isCut = true;
        line.limit = std::max(_width - dots, 0.0f);
        float width = 0.0f;
        line.width = 0.0f;
        for (std::size_t i = line.first; i < line.end; ++i) {
            const TextPiece& piece = _pieces[i];
            const float pieceSize = piece.GetSize(size);
            if (piece.glyphs.empty()) {
                width += piece.width * pieceSize;
            }
            for (std::size_t glyph = 0; glyph < piece.glyphs.size();) {
                width += TakeCluster(piece.glyphs, glyph) * pieceSize;
                if (width <= line.limit && piece.kind == TextPiece::Kind::Word) {
                    line.width = width;
                }
            }
            if (width <= line.limit && piece.kind == TextPiece::Kind::Picture) {
                line.width = width;
            }
        }
        line.limit = line.width; // blanks before the dots go too
        line.width += dots;
    }

    // The reference points into the shaper's store and holds until that is emptied.
    const ShapedWord& GetDots() const { return TextShaper::Shape(_font, _style.weight, "…"); }

    // --- Places ---

    void Place(const std::vector<Line>& lines, float size) {
        _layout.size = Measure(lines);
        // Without a box width the lines are aligned to the widest of them. In Overflow mode the
        // free room can be negative: a centered line then sticks out on both sides.
        const float room = _width < infinity ? _width : _layout.size.x;
        float top = _height < infinity ? (_height - _layout.size.y) * GetAlignedShare(_style.vertical) : 0.0f;
        for (const Line& line : lines) {
            top += &line == lines.data() ? 0.0f : GetGap(line);
            PlacedLine placed;
            placed.firstCluster = GetFirstCluster(line.first);
            placed.endCluster = GetFirstCluster(line.end);
            placed.width = line.width;
            placed.top = top;
            placed.baseline = top + line.ascent;
            placed.bottom = top + line.GetHeight();
            // Has to be added before PlaceLine, because AddCharacter takes the line's number from
            // the count of lines.
            _layout.lines.push_back(placed);
            PlaceLine(line, placed, (room - line.width) * GetAlignedShare(_style.horizontal), size);
            top = placed.bottom;
        }
    }

    // Behind the last piece this is the length of the text, so the final line ends there.
    int GetFirstCluster(std::size_t piece) const {
        return piece < _pieces.size() ? _pieces[piece].GetFirstCluster() : static_cast<int>(_text.plain.size());
    }

    void PlaceLine(const Line& line, const PlacedLine& placed, float left, float size) {
        _x = left;
        const std::size_t firstCharacter = _layout.characters.size();
        const std::size_t firstGlyph = _layout.glyphs.size();
        for (std::size_t i = line.first; i < line.end; ++i) {
            const TextPiece& piece = _pieces[i];
            const float pieceSize = piece.GetSize(size);
            // Line breaks and pictures have no glyphs and count as one character each.
            if (piece.glyphs.empty()) {
                const float width = piece.width * pieceSize;
                if (line.isCut && _x + width > left + line.limit + tolerance) {
                    break;
                }
                AddCharacter(piece, piece.start, width, placed);
                continue;
            }
            bool isFull = false;
            for (std::size_t glyph = 0; glyph < piece.glyphs.size() && !isFull;) {
                const std::size_t first = glyph;
                const float width = TakeCluster(piece.glyphs, glyph) * pieceSize;
                // Cut added the same widths from 0 and here they are added from `left`; the
                // tolerance keeps rounding from dropping the last cluster.
                isFull = line.isCut && _x + width > left + line.limit + tolerance;
                if (!isFull) {
                    AddCluster(piece, piece.glyphs.subspan(first, glyph - first), pieceSize, width, placed);
                }
            }
            if (isFull) {
                break;
            }
        }
        if (_hasRightToLeft) {
            TurnRightToLeft(firstCharacter, firstGlyph);
        }
        // Comes after the turning: the dots stay at the right end, and GetDirection never meets
        // their cluster, which may be the end of the text.
        if (line.isCut && _style.overflow == TextOverflow::Ellipsis) {
            AddDots(placed, size);
        }
    }

    // --- Letters that are read from the right ---

    // Hebrew, Arabic and their like begin with such bytes.
    static bool HasRightToLeft(std::string_view plain) {
        // The Hebrew letter U+05D0 begins with 0xD7 and matches, while Cyrillic with 0xD0 or 0xD1
        // doesn't. A false hit only costs time, as GetDirection decides later for each character.
        return std::ranges::any_of(plain, [](char c) { return (c & 0xF0) == 0xD0 && (c & 0x0F) >= 6; });
    }

    ReadingDirection GetDirection(std::size_t character) const {
        std::string_view rest =
            std::string_view(_text.plain).substr(static_cast<std::size_t>(_layout.characters[character].cluster));
        return TextShaper::GetDirection(TakeCharacter(rest));
    }

    // What has been placed from left to right, from the first such letter to the last, or to a number behind it.
    // Numbers among them are turned twice, and so stay as they are written.
    void TurnRightToLeft(std::size_t firstCharacter, std::size_t firstGlyph) {
        const std::size_t count = _layout.characters.size();
        for (std::size_t first = firstCharacter; first < count; ++first) {
            if (GetDirection(first) != ReadingDirection::ToLeft) {
                continue;
            }
            std::size_t end = first + 1;
            for (std::size_t i = end; i < count && GetDirection(i) != ReadingDirection::ToRight; ++i) {
                // Blanks and signs count only if a letter from the right or a number follows, so
                // those at the end keep their place.
                end = GetDirection(i) != ReadingDirection::Any ? i + 1 : end;
            }
            Turn(first, end, firstGlyph);
            for (std::size_t i = first; i < end; ++i) {
                const std::size_t number = i;
                while (i < end && GetDirection(i) == ReadingDirection::Number) {
                    ++i;
                }
                // Digits at 0 to 10 and 10 to 20 in a part from 0 to 60 go to 50 to 60 and 40 to
                // 50, and this second turn puts them at 40 to 50 and 50 to 60. Where no number
                // stands, the range is empty and nothing moves.
                Turn(number, i, firstGlyph);
            }
            first = end;
        }
    }

    // Mirrors the boxes within their common extent; widths and the order in the list stay. Glyphs
    // are shifted with their character, not mirrored themselves.
    void Turn(std::size_t first, std::size_t end, std::size_t firstGlyph) {
        const std::span part = std::span(_layout.characters).subspan(first, end - first);
        float left = infinity;
        float right = -infinity;
        for (const PlacedCharacter& character : part) {
            left = std::min(left, character.min.x);
            right = std::max(right, character.max.x);
        }
        for (PlacedCharacter& character : part) {
            const float shift = left + right - character.min.x - character.max.x;
            character.min.x += shift;
            character.max.x += shift;
            // Begins at the line's own glyphs, since the dots of the line before can have the same
            // cluster as this line's first character.
            for (PlacedGlyph& glyph : std::span(_layout.glyphs).subspan(firstGlyph)) {
                glyph.origin.x += glyph.cluster == character.cluster ? shift : 0.0f;
            }
        }
    }

    void AddCluster(const TextPiece& piece, std::span<const ShapedGlyph> glyphs, float size, float width,
                    const PlacedLine& line) {
        // The shaper counts clusters from the start of the word.
        const int cluster = piece.start + glyphs.front().cluster;
        // Kept because AddCharacter moves `_x` on.
        const float start = _x;
        AddCharacter(piece, cluster, width, line);
        if (piece.kind == TextPiece::Kind::Blank) {
            return;
        }
        float x = start;
        for (const ShapedGlyph& glyph : glyphs) {
            PlacedGlyph placed;
            placed.face = glyph.face;
            placed.glyph = glyph.glyph;
            // Offsets in the font go up, while y goes down here.
            placed.origin = {x + glyph.offset.x * size, line.baseline - glyph.offset.y * size};
            placed.size = size;
            placed.cluster = cluster;
            placed.color = _layout.characters.back().color;
            _layout.glyphs.push_back(placed);
            x += glyph.advance * size;
        }
    }

    void AddCharacter(const TextPiece& piece, int cluster, float width, const PlacedLine& line) {
        // The mark only moves forward, so characters have to be added with rising clusters. It
        // also needs at least one mark in the text.
        while (_mark + 1 < _text.marks.size() && _text.marks[_mark + 1].first <= cluster) {
            ++_mark;
        }
        const TextMark& mark = _text.marks[_mark];
        PlacedCharacter character;
        character.cluster = cluster;
        character.line = static_cast<int>(_layout.lines.size()) - 1;
        character.min = {_x, line.top};
        character.max = {_x + width, line.bottom};
        character.isVisible = piece.IsSeen();
        character.isUnderlined = mark.isUnderlined || _style.isUnderlined;
        character.color = mark.color;
        if (piece.kind == TextPiece::Kind::Picture) {
            character.picture = static_cast<int>(std::ranges::find(_text.pictures, cluster, &TextPicture::place) -
                                                 _text.pictures.begin());
        }
        _layout.characters.push_back(character);
        _x += width;
    }

    // The dots take the cluster at which the line ends, behind all that it shows. Their piece has
    // no mark, so size and width are handed over instead of being asked from it.
    void AddDots(const PlacedLine& placed, float size) {
        TextPiece dots;
        dots.start = placed.endCluster;
        dots.glyphs = GetDots().glyphs;
        AddCluster(dots, dots.glyphs, size, GetDots().width * size, placed);
    }

    const TextStyle& _style;
    const Font& _font;
    // The pieces point to its marks, which therefore stay here until the end.
    TaggedText _text;
    float _width;
    float _height;
    std::vector<TextPiece> _pieces;
    TextLayout _layout;
    float _x = 0.0f;
    std::size_t _mark = 0;
    bool _hasRightToLeft = false;
};

} // namespace

TextLayout TextLayout::Make(std::string_view text, const TextStyle& style, Vector2 box) {
    // Only done between layouts: pieces hold spans of the shaper's glyphs, which would dangle if
    // words were forgotten halfway.
    TextShaper::ForgetTooManyWords();
    return LayoutMaker(text, style, box).Make();
}

} // namespace engine
