/*
 * Splits a tagged text into plain bytes, marks that say how it looks from a byte on, and pictures.
 * The parser goes from one "<" to the next: what lies before it is plain text, and a tag that is
 * understood changes the look or adds a sign. The last mark is the current look. Opening tags
 * change a copy of it and put the look before them on a list, from which closing tags take back
 * their own part.
 */
#include "engine/text/TextTags.h"

#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"

namespace engine {

namespace {

constexpr std::size_t longestTag = 128; // or a text of nothing but "<" would be searched through for each of them

std::string_view WithoutQuotes(std::string_view text) {
    const bool isQuoted =
        text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front();
    return isQuoted ? text.substr(1, text.size() - 2) : text;
}

class TagParser {
public:
    TaggedText Parse(std::string_view text) {
        // The first mark stands at byte 0 before anything is read, so `marks.back()` is valid in
        // all the methods below.
        _result.marks.emplace_back();
        while (!text.empty()) {
            const std::size_t start = text.find('<');
            _result.plain += text.substr(0, start);
            if (start == std::string_view::npos) {
                break;
            }
            text.remove_prefix(start);
            // The window begins at the "<", so both brackets count towards the 128 bytes.
            const std::size_t end = text.substr(0, longestTag).find('>');
            if (end != std::string_view::npos && TryApply(text.substr(1, end - 1))) {
                text.remove_prefix(end + 1);
            } else {
                // Only the bracket is given up, not what follows it. In "a < <b>c" the first try
                // reads " <b" and fails, but the search goes on behind that bracket and still
                // finds "<b>".
                _result.plain += '<';
                text.remove_prefix(1);
            }
        }
        return std::move(_result);
    }

private:
    struct OpenTag {
        std::string name;
        TextMark before;
    };

    int GetPlace() const { return static_cast<int>(_result.plain.size()); }

    bool TryApply(std::string_view tag) {
        if (tag.starts_with('/')) {
            return TryClose(ToLower(tag.substr(1)));
        }
        // The name ends at the first "=" or blank: "size=24" gives "size" and "24", "sprite
        // name=cash" gives "sprite" and "name=cash".
        const std::size_t nameEnd = tag.find_first_of("= ");
        const std::string name = ToLower(tag.substr(0, nameEnd));
        const std::string_view value = nameEnd == std::string_view::npos ? "" : Trim(tag.substr(nameEnd + 1));
        if (name == "br" && value.empty()) {
            _result.plain += '\n';
            return true;
        }
        if (name == "sprite") {
            return TryAddPicture(value);
        }
        return TryOpen(name, WithoutQuotes(value));
    }

    // Changes a copy of the current look, so a tag with a bad value returns false before anything
    // is altered and is then shown as text.
    bool TryOpen(const std::string& name, std::string_view value) {
        TextMark mark = _result.marks.back();
        if (name == "b" && value.empty()) {
            mark.isBold = true;
        } else if (name == "u" && value.empty()) {
            mark.isUnderlined = true;
        } else if (name == "color") {
            Color color;
            if (!Color::TryParse(value, color)) {
                return false;
            }
            mark.color = color;
        } else if (name != "size" || !TrySetSize(value, mark)) {
            return false;
        }
        // Has to come before AddMark, which may overwrite the last mark when both stand at the
        // same byte.
        _open.push_back({name, _result.marks.back()});
        AddMark(mark);
        return true;
    }

    static bool TrySetSize(std::string_view value, TextMark& mark) {
        const bool isShare = value.ends_with('%');
        const float number = ParseNumber<float>(value.substr(0, value.size() - (isShare ? 1 : 0))).value_or(0.0f);
        // What can't be read became 0 and is refused here, and so is NaN, as it fails every
        // comparison.
        if (!(number > 0.0f && number <= 1000.0f)) {
            return false;
        }
        // Both are set, so that a new size fully replaces an outer one: "24" gives size 24 and
        // scale 1, "150%" gives size 0 and scale 1.5.
        mark.size = isShare ? 0.0f : number;
        mark.scale = isShare ? number / 100.0f : 1.0f;
        return true;
    }

    // Takes back only what the tag itself did: in "<b><color=red></b></color>" the colour outlives the bold letters.
    bool TryClose(const std::string& name) {
        // From the newest back, so that of two nested tags with the same name the inner one closes
        // first.
        for (std::size_t i = _open.size(); i-- > 0;) {
            if (_open[i].name != name) {
                continue;
            }
            // A copy, as the entry is erased on the next line.
            const TextMark before = _open[i].before;
            _open.erase(_open.begin() + static_cast<std::ptrdiff_t>(i));
            TextMark mark = _result.marks.back();
            if (name == "b") {
                mark.isBold = before.isBold;
            } else if (name == "u") {
                mark.isUnderlined = before.isUnderlined;
            } else if (name == "color") {
                mark.color = before.color;
            } else {
                // Only "b", "u", "color" and "size" get on the list, so this is "size".
                mark.size = before.size;
                mark.scale = before.scale;
            }
            AddMark(mark);
            return true;
        }
        // One too many changes nothing, and nobody wants to read it.
        return name == "b" || name == "u" || name == "color" || name == "size";
    }

    // Keeps the marks rising, with no two at the same byte: "<b><u>A" leaves a single mark at 0
    // that is bold and underlined.
    void AddMark(TextMark mark) {
        mark.first = GetPlace();
        if (_result.marks.back().first == mark.first) {
            _result.marks.back() = mark;
        } else {
            _result.marks.push_back(mark);
        }
    }

    bool TryAddPicture(std::string_view value) {
        TextPicture picture;
        // Taken before the sign is appended, so it is the sign's first byte.
        picture.place = GetPlace();
        const float index = ParseNumber<float>(value).value_or(-1.0f);
        if (value.starts_with("name")) {
            const std::size_t equals = value.find('=');
            if (equals == std::string_view::npos) {
                return false;
            }
            picture.name = WithoutQuotes(Trim(value.substr(equals + 1)));
        } else if (index >= 0.0f && index < 10000.0f) {
            // The limits above keep the number within what an int can hold.
            picture.index = static_cast<int>(index);
        } else {
            return false;
        }
        _result.plain += pictureCharacter;
        _result.pictures.push_back(std::move(picture));
        return true;
    }

    TaggedText _result;
    std::vector<OpenTag> _open;
};

} // namespace

TaggedText TaggedText::Parse(std::string_view text) { return TagParser().Parse(text); }

TaggedText TaggedText::WithoutTags(std::string_view text) { return {std::string(text), {TextMark()}, {}}; }

} // namespace engine
