#include "engine/text/TextLayout.h"

#include "engine/core/Text.h"
#include "engine/text/TextShaper.h"

#include <algorithm>
#include <span>

namespace engine {

namespace {

constexpr std::string_view pictureCharacter = "\uFFFC";
constexpr float pictureWidth = 1.2f; // of the font size, with its margins
constexpr float tolerance = 0.01f;   // a text fits a box that was made for it

// What is never taken apart at the end of a line: a word, blanks, a line break or a picture.
struct Piece {
    enum class Kind {
        Word,
        Blank,
        LineBreak,
        Picture
    };

    Kind kind = Kind::Word;
    int start = 0; // byte of the plain text
    std::span<const ShapedGlyph> glyphs;
    float width = 0.0f; // share of its font size
    const TextMark* mark = nullptr;
    bool canBeginLine = false;
};

struct Line {
    std::size_t first = 0; // pieces
    std::size_t end = 0;
    float width = 0.0f; // without blanks at its end
    float ascent = 0.0f;
    float descent = 0.0f;
    bool isCut = false; // it ends where `limit` is reached
    float limit = 0.0f;

    float GetHeight() const { return ascent + descent; }
};

float GetAlignedShare(HorizontalAlignment alignment) { return static_cast<float>(alignment) * 0.5f; }
float GetAlignedShare(VerticalAlignment alignment) { return static_cast<float>(alignment) * 0.5f; }

class LayoutMaker {
public:
    LayoutMaker(std::string_view text, const TextStyle& style, Vector2 box)
        : _style(style), _font(style.font ? *style.font : *Font::Default()),
          _text(style.hasTags ? TaggedText::Parse(text) : TaggedText::WithoutTags(text)),
          _width(box.x > 0.0f ? box.x : infinity), _height(box.y > 0.0f ? box.y : infinity) {
        std::ranges::replace_if(_text.plain, [](char c) { return c >= 0 && c < ' ' && c != '\n'; }, ' ');
    }

    TextLayout Make() {
        TakeApart();
        const float size = _style.isAutoSized ? FindLargestSize() : _style.size;
        _layout.longestWord = MeasureLongestWord(size);
        if (_style.wraps) {
            SplitLongWords(size);
        }
        std::vector<Line> lines = Wrap(size);
        if (_style.overflow != TextOverflow::Overflow) {
            CutToBox(lines, size);
        }
        _layout.fontSize = size;
        Place(lines, size);
        _layout.pictures = std::move(_text.pictures);
        _layout.plainText = std::move(_text.plain);
        return std::move(_layout);
    }

private:
    FontStyle GetWeight(const TextMark& mark) const { return mark.isBold ? FontStyle::Bold : _style.weight; }

    static float GetSize(const TextMark& mark, float size) { return mark.size > 0.0f ? mark.size : size * mark.scale; }

    // --- Pieces ---

    void TakeApart() {
        const std::string_view plain = _text.plain;
        std::size_t mark = 0;
        bool afterBlank = false;
        for (std::size_t place = 0; place < plain.size();) {
            while (mark + 1 < _text.marks.size() && _text.marks[mark + 1].first <= static_cast<int>(place)) {
                ++mark;
            }
            Piece piece;
            piece.start = static_cast<int>(place);
            piece.mark = &_text.marks[mark];
            piece.canBeginLine = afterBlank;
            std::size_t end = place + 1;
            if (plain[place] == '\n') {
                piece.kind = Piece::Kind::LineBreak;
            } else if (plain.substr(place).starts_with(pictureCharacter) && IsPicture(place)) {
                piece.kind = Piece::Kind::Picture;
                piece.width = pictureWidth;
                end = place + pictureCharacter.size();
            } else {
                const bool isBlank = plain[place] == ' ';
                piece.kind = isBlank ? Piece::Kind::Blank : Piece::Kind::Word;
                end = isBlank ? std::min(plain.find_first_not_of(' ', place), plain.size()) : FindWordEnd(place, mark);
                const ShapedWord& word =
                    TextShaper::Shape(_font, GetWeight(*piece.mark), plain.substr(place, end - place));
                piece.glyphs = word.glyphs;
                piece.width = word.width;
            }
            afterBlank = piece.kind == Piece::Kind::Blank;
            _pieces.push_back(piece);
            place = end;
        }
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
            if (rest.front() == ' ' || rest.front() == '\n' ||
                (place > start && rest.starts_with(pictureCharacter) && IsPicture(place))) {
                return place;
            }
            while (mark + 1 < _text.marks.size() && _text.marks[mark + 1].first <= static_cast<int>(place)) {
                ++mark;
            }
            const TextMark& now = _text.marks[mark];
            const bool looksElse = now.isBold != look.isBold || now.size != look.size || now.scale != look.scale;
            const char32_t character = TakeCharacter(rest);
            if (looksElse && !TextShaper::JoinsPrevious(previous, character)) {
                return place;
            }
            previous = character;
        }
        return plain.size();
    }

    float MeasureLongestWord(float size) const {
        float longest = 0.0f;
        float width = 0.0f;
        for (const Piece& piece : _pieces) {
            const bool isPart = piece.kind == Piece::Kind::Word || piece.kind == Piece::Kind::Picture;
            width = isPart ? width + piece.width * GetSize(*piece.mark, size) : 0.0f;
            longest = std::max(longest, width);
        }
        return longest;
    }

    // Words that are wider than the box go on in the next line.
    void SplitLongWords(float size) {
        std::vector<Piece> split;
        for (const Piece& piece : _pieces) {
            const float room = _width / GetSize(*piece.mark, size);
            if (piece.kind != Piece::Kind::Word || piece.width <= room + tolerance) {
                split.push_back(piece);
                continue;
            }
            std::size_t first = 0;
            float width = 0.0f;
            for (std::size_t i = 0; i < piece.glyphs.size();) {
                std::size_t end = i;
                const float advance = TakeCluster(piece.glyphs, end);
                if (i > first && width + advance > room) {
                    AddPart(split, piece, first, i, width);
                    first = i;
                    width = 0.0f;
                }
                width += advance;
                i = end;
            }
            AddPart(split, piece, first, piece.glyphs.size(), width);
        }
        _pieces = std::move(split);
    }

    static void AddPart(std::vector<Piece>& parts, const Piece& word, std::size_t first, std::size_t end, float width) {
        Piece part = word;
        part.glyphs = word.glyphs.subspan(first, end - first);
        part.width = width;
        part.canBeginLine = word.canBeginLine || first > 0;
        parts.push_back(part);
    }

    // Moves `i` behind the glyphs that belong together and returns their width.
    static float TakeCluster(std::span<const ShapedGlyph> glyphs, std::size_t& i) {
        const int cluster = glyphs[i].cluster;
        float width = 0.0f;
        for (; i < glyphs.size() && glyphs[i].cluster == cluster; ++i) {
            width += glyphs[i].advance;
        }
        return width;
    }

    // --- Lines ---

    std::vector<Line> Wrap(float size) const {
        const float room = _style.wraps ? _width + tolerance : infinity;
        std::vector<Line> lines(1);
        std::size_t lastBreak = 0; // where the line may end, if that lies within it
        float width = 0.0f;
        float widthAtBreak = 0.0f;
        for (std::size_t i = 0; i < _pieces.size(); ++i) {
            const Piece& piece = _pieces[i];
            Line& line = lines.back();
            if (piece.kind == Piece::Kind::LineBreak) {
                FinishLine(line, i + 1, size);
                lines.emplace_back().first = i + 1;
                width = 0.0f;
                continue;
            }
            if (piece.canBeginLine && i > line.first) {
                lastBreak = i;
                widthAtBreak = width;
            }
            const float advance = piece.width * GetSize(*piece.mark, size);
            if (piece.kind != Piece::Kind::Blank && width + advance > room && lastBreak > line.first) {
                FinishLine(line, lastBreak, size);
                lines.emplace_back().first = lastBreak;
                width -= widthAtBreak;
            }
            width += advance;
        }
        FinishLine(lines.back(), _pieces.size(), size);
        return lines;
    }

    void FinishLine(Line& line, std::size_t end, float size) const {
        line.end = end;
        float width = 0.0f;
        bool isEmpty = true;
        for (std::size_t i = line.first; i < end; ++i) {
            const Piece& piece = _pieces[i];
            const float pieceSize = GetSize(*piece.mark, size);
            width += piece.width * pieceSize;
            if (piece.kind == Piece::Kind::Word || piece.kind == Piece::Kind::Picture) {
                line.width = width;
            }
            if (piece.kind != Piece::Kind::LineBreak || isEmpty) {
                GrowLine(line, pieceSize);
                isEmpty = false;
            }
        }
        if (isEmpty) {
            GrowLine(line, size);
        }
    }

    void GrowLine(Line& line, float size) const {
        line.ascent = std::max(line.ascent, _font.GetAscent() * size);
        line.descent = std::max(line.descent, (_font.GetLineHeight() - _font.GetAscent()) * size);
    }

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
        std::size_t fitting = lines.size();
        while (fitting > 1 && Measure(std::span(lines).first(fitting)).y > _height + tolerance) {
            --fitting;
        }
        const bool hasMore = fitting < lines.size();
        lines.resize(fitting);
        for (Line& line : lines) {
            if (line.width > _width + tolerance || (hasMore && &line == &lines.back())) {
                Cut(line, size);
            }
        }
    }

    void Cut(Line& line, float size) const {
        const float dots = _style.overflow == TextOverflow::Ellipsis ? GetDots().width * size : 0.0f;
        line.isCut = true;
        line.limit = std::max(_width - dots, 0.0f);
        float width = 0.0f;
        line.width = 0.0f;
        for (std::size_t i = line.first; i < line.end; ++i) {
            const Piece& piece = _pieces[i];
            const float pieceSize = GetSize(*piece.mark, size);
            if (piece.kind == Piece::Kind::Picture) {
                width += pictureWidth * pieceSize;
            }
            for (std::size_t glyph = 0; glyph < piece.glyphs.size();) {
                width += TakeCluster(piece.glyphs, glyph) * pieceSize;
                if (width <= line.limit && piece.kind == Piece::Kind::Word) {
                    line.width = width;
                }
            }
            if (width <= line.limit && piece.kind == Piece::Kind::Picture) {
                line.width = width;
            }
        }
        line.limit = line.width; // blanks before the dots go too
        line.width += dots;
    }

    const ShapedWord& GetDots() const { return TextShaper::Shape(_font, _style.weight, "…"); }

    // --- Places ---

    void Place(const std::vector<Line>& lines, float size) {
        _layout.size = Measure(lines);
        const float room = _width < infinity ? _width : _layout.size.x;
        float top = _height < infinity ? (_height - _layout.size.y) * GetAlignedShare(_style.vertical) : 0.0f;
        for (const Line& line : lines) {
            top += &line == lines.data() ? 0.0f : GetGap(line);
            PlacedLine placed;
            placed.firstCluster = GetStart(line.first);
            placed.endCluster = GetStart(line.end);
            placed.width = line.width;
            placed.top = top;
            placed.baseline = top + line.ascent;
            placed.bottom = top + line.GetHeight();
            _layout.lines.push_back(placed);
            PlaceLine(line, placed, (room - line.width) * GetAlignedShare(_style.horizontal), size);
            top = placed.bottom;
        }
    }

    // Parts of a long word begin within it.
    int GetStart(std::size_t piece) const {
        if (piece >= _pieces.size()) {
            return static_cast<int>(_text.plain.size());
        }
        const Piece& it = _pieces[piece];
        return it.start + (it.glyphs.empty() ? 0 : it.glyphs.front().cluster);
    }

    void PlaceLine(const Line& line, const PlacedLine& placed, float left, float size) {
        _x = left;
        for (std::size_t i = line.first; i < line.end; ++i) {
            const Piece& piece = _pieces[i];
            const float pieceSize = GetSize(*piece.mark, size);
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
                isFull = line.isCut && _x + width > left + line.limit + tolerance;
                if (!isFull) {
                    AddCluster(piece, piece.glyphs.subspan(first, glyph - first), pieceSize, width, placed);
                }
            }
            if (isFull) {
                break;
            }
        }
        if (line.isCut && _style.overflow == TextOverflow::Ellipsis) {
            AddDots(placed, size);
        }
    }

    void AddCluster(const Piece& piece, std::span<const ShapedGlyph> glyphs, float size, float width,
                    const PlacedLine& line) {
        const int cluster = piece.start + glyphs.front().cluster;
        const float start = _x;
        AddCharacter(piece, cluster, width, line);
        if (piece.kind == Piece::Kind::Blank) {
            return;
        }
        float x = start;
        for (const ShapedGlyph& glyph : glyphs) {
            PlacedGlyph placed;
            placed.face = glyph.face;
            placed.glyph = glyph.glyph;
            placed.origin = {x + glyph.offset.x * size, line.baseline - glyph.offset.y * size};
            placed.size = size;
            placed.cluster = cluster;
            placed.color = _layout.characters.back().color;
            _layout.glyphs.push_back(placed);
            x += glyph.advance * size;
        }
    }

    void AddCharacter(const Piece& piece, int cluster, float width, const PlacedLine& line) {
        while (_mark + 1 < _text.marks.size() && _text.marks[_mark + 1].first <= cluster) {
            ++_mark;
        }
        const TextMark& mark = _text.marks[_mark];
        PlacedCharacter character;
        character.cluster = cluster;
        character.line = static_cast<int>(_layout.lines.size()) - 1;
        character.min = {_x, line.top};
        character.max = {_x + width, line.bottom};
        character.isVisible = piece.kind == Piece::Kind::Word || piece.kind == Piece::Kind::Picture;
        character.isUnderlined = mark.isUnderlined || _style.isUnderlined;
        character.color = mark.color;
        if (piece.kind == Piece::Kind::Picture) {
            character.picture = static_cast<int>(std::ranges::find(_text.pictures, cluster, &TextPicture::place) -
                                                 _text.pictures.begin());
        }
        _layout.characters.push_back(character);
        _x += width;
    }

    void AddDots(const PlacedLine& placed, float size) {
        Piece dots;
        dots.start = placed.endCluster;
        dots.glyphs = GetDots().glyphs;
        AddCluster(dots, dots.glyphs, size, GetDots().width * size, placed);
    }

    const TextStyle& _style;
    const Font& _font;
    TaggedText _text;
    float _width;
    float _height;
    std::vector<Piece> _pieces;
    TextLayout _layout;
    float _x = 0.0f;
    std::size_t _mark = 0;
};

} // namespace

TextLayout TextLayout::Make(std::string_view text, const TextStyle& style, Vector2 box) {
    TextShaper::ForgetOldWords();
    return LayoutMaker(text, style, box).Make();
}

int TextLayout::FindCharacter(Vector2 point) const {
    int line = 0;
    while (line + 1 < static_cast<int>(lines.size()) && point.y > lines[static_cast<std::size_t>(line)].bottom) {
        ++line;
    }
    int found = 0;
    for (const PlacedCharacter& character : characters) {
        const bool isBefore =
            character.line < line || (character.line == line && point.x > (character.min.x + character.max.x) / 2);
        found += isBefore;
    }
    return found;
}

} // namespace engine
