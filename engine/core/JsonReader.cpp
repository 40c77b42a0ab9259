// Reads the text of a JSON document.

#include "engine/core/Json.h"
#include "engine/core/JsonText.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <charconv>
#include <set>

namespace engine {

namespace {

// Depth counts the lists and objects around a value, from 0 at the root: a value at depth 128 is
// read, one at 129 is refused. Reading recurses, so this is what bounds the stack that a document
// can take.
constexpr int deepestNesting = 128;

// A recursive descent over one text. _place is the next byte to read, and the functions move it
// behind what they took. A false goes straight up to Read, with the reason and the place left in
// _error by Fail.
class JsonReader {
public:
    explicit JsonReader(std::string_view text) : _text(text) {}

    // False with a reason; the result then stays as it was.
    bool Read(Json& result, std::string& error) {
        if (_text.starts_with("\xEF\xBB\xBF")) { // some editors put it in front
            _place = 3;
        }
        Json read;
        if (ReadValue(read, 0)) {
            SkipBlanks();
            if (_place == _text.size()) {
                result = std::move(read);
                return true;
            }
            Fail("there is something behind the end");
        }
        error = _error;
        return false;
    }

private:
    // Chooses by the first character alone. At the end of the text Peek gives '\0', which ends up
    // in ReadNumber and fails there as a missing value. After a false, result may hold a half-read
    // value; Read drops it.
    bool ReadValue(Json& result, int depth) {
        if (depth > deepestNesting) {
            return Fail("it is nested too deeply");
        }
        SkipBlanks();
        switch (Peek()) {
        case '{':
            return ReadObject(result, depth);
        case '[':
            return ReadList(result, depth);
        case '"': {
            std::string text;
            if (!ReadText(text)) {
                return false;
            }
            result = std::move(text);
            return true;
        }
        case 't':
            result = true;
            return TakeWord("true");
        case 'f':
            result = false;
            return TakeWord("false");
        case 'n':
            result = nullptr;
            return TakeWord("null");
        default:
            return ReadNumber(result);
        }
    }

    bool ReadObject(Json& result, int depth) {
        ++_place;
        Json::Members members;
        // An object without its "}" can't loop for ever: at the end Peek gives '\0', so another
        // round starts and fails. The comma is taken at the start of a round, after which a name
        // must follow, so {"a":1,} is refused.
        for (SkipBlanks(); Peek() != '}'; SkipBlanks()) {
            if (!members.empty() && !Take(',')) {
                return Fail("\",\" or \"}\" was expected");
            }
            SkipBlanks();
            std::string name;
            Json value;
            if (Peek() != '"') {
                return Fail("a member's name was expected");
            }
            if (!ReadText(name)) {
                return false;
            }
            SkipBlanks();
            if (!Take(':')) {
                return Fail("\":\" was expected");
            }
            if (!ReadValue(value, depth + 1)) {
                return false;
            }
            members.emplace_back(std::move(name), std::move(value));
        }
        ++_place;
        KeepLastOfEachName(members);
        result = std::move(members);
        return true;
    }

    // Sorting puts equal names side by side, so the set is needed only when a name is there twice.
    // One _names serves all objects, since inner ones are finished before the outer one gets here.
    // Its views go stale when the members move, hence the clearing before use.
    void KeepLastOfEachName(Json::Members& members) {
        _names.clear();
        for (const auto& member : members) {
            _names.push_back(member.first);
        }
        std::ranges::sort(_names);
        if (std::ranges::adjacent_find(_names) == _names.end()) {
            return;
        }
        std::set<std::string> later;
        const auto isReplaced = [&later](const auto& member) { return !later.insert(member.first).second; };
        // Going backwards, the last member of a name is met first and kept. The kept ones gather
        // at the back in their old order, and base() is where they start: a:1, b:2, a:3 becomes
        // b:2, a:3. The set holds copies of the names, as the members are moved about meanwhile.
        const auto firstKept = std::remove_if(members.rbegin(), members.rend(), isReplaced).base();
        members.erase(members.begin(), firstKept);
    }

    bool ReadList(Json& result, int depth) {
        ++_place;
        Json::List list;
        for (SkipBlanks(); Peek() != ']'; SkipBlanks()) {
            if (!list.empty() && !Take(',')) {
                return Fail("\",\" or \"]\" was expected");
            }
            // The value is read right into its place in the list. The reference stays good because
            // inner lists fill lists of their own.
            if (!ReadValue(list.emplace_back(), depth + 1)) {
                return false;
            }
        }
        ++_place;
        result = std::move(list);
        return true;
    }

    bool ReadText(std::string& text) {
        ++_place;
        for (;;) {
            const std::string_view plain = TakePlainText(_text.substr(_place));
            text += plain;
            _place += plain.size();
            // Asked before the signs are tried: Peek gives '\0' at the end, and the error would
            // otherwise speak of a control character.
            if (_place == _text.size()) {
                return Fail("a text has no end");
            }
            if (Take('"')) {
                return true;
            }
            if (!Take('\\')) {
                return Fail("a text holds a control character");
            }
            if (!ReadEscape(text)) {
                return Fail("a text has an unknown escape");
            }
        }
    }

    bool ReadEscape(std::string& text) {
        const char kind = _place < _text.size() ? _text[_place++] : '\0';
        constexpr std::string_view signs = "\"\\/bfnrt";
        if (const std::size_t sign = signs.find(kind); sign != std::string_view::npos) {
            // Both strings have the same order: 'n' is at 5 in signs, and '\n' is at 5 here.
            text += "\"\\/\b\f\n\r\t"[sign];
            return true;
        }
        std::uint32_t unit = 0;
        if (kind != 'u' || !ReadHexUnit(unit)) {
            return false;
        }
        std::uint32_t second = 0;
        if (unit >= 0xD800 && unit < 0xDC00 && _text.substr(_place).starts_with("\\u")) {
            const std::size_t before = _place;
            _place += 2;
            if (ReadHexUnit(second) && second >= 0xDC00 && second < 0xE000) {
                unit = 0x10000 + ((unit - 0xD800) << 10) + (second - 0xDC00);
            } else {
                // What follows is no second half, so it is left for ReadText to read as an escape
                // of its own, and the first unit is appended alone.
                _place = before;
            }
        }
        AppendCharacter(text, unit);
        return true;
    }

    // Needs exactly four hex digits: "12G4" stops at the G and fails, and so does a text that ends
    // too early. _place moves on even then, but never past the end.
    bool ReadHexUnit(std::uint32_t& unit) {
        const std::string_view digits = _text.substr(std::min(_place, _text.size()), 4);
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16);
        _place += digits.size();
        return digits.size() == 4 && error == std::errc() && end == digits.data() + 4;
    }

    bool ReadNumber(Json& result) {
        // Takes the longest run of characters that a number could have and lets IsNumber judge it,
        // since from_chars alone would also accept "012" or "1.". _place moves only on success, so
        // an error points at the number's start.
        const std::size_t end = std::min(_text.find_first_not_of("+-.0123456789eE", _place), _text.size());
        const std::string_view number = _text.substr(_place, end - _place);
        if (!IsNumber(number)) {
            return Fail("a value was expected");
        }
        const char* const last = number.data() + number.size();
        std::int64_t whole = 0;
        // Whole numbers stay exact. "1.5" and "1e3" stop from_chars early and 9223372036854775808
        // overflows it, so these are read as real numbers instead; 1e999 is too large even for
        // that.
        if (const auto [rest, error] = std::from_chars(number.data(), last, whole);
            error == std::errc() && rest == last) {
            result = whole;
        } else {
            double real = 0.0;
            if (std::from_chars(number.data(), last, real).ec != std::errc()) {
                return Fail("the number is out of range");
            }
            result = real;
        }
        _place = end;
        return true;
    }

    // "-12", "0.5" and "1e+9", but not "012", ".5" or "1.".
    static bool IsNumber(std::string_view text) {
        const auto takeDigits = [&text] {
            const std::size_t count = std::min(text.find_first_not_of("0123456789"), text.size());
            text.remove_prefix(count);
            return count;
        };
        text.remove_prefix(text.starts_with('-'));
        const bool startsWithZero = text.starts_with('0');
        const std::size_t wholeDigits = takeDigits();
        if (wholeDigits == 0 || (startsWithZero && wholeDigits > 1)) {
            return false;
        }
        if (text.starts_with('.')) {
            text.remove_prefix(1);
            if (takeDigits() == 0) {
                return false;
            }
        }
        if (text.starts_with('e') || text.starts_with('E')) {
            text.remove_prefix(1);
            text.remove_prefix(text.starts_with('+') || text.starts_with('-'));
            if (takeDigits() == 0) {
                return false;
            }
        }
        // Something left over means a sign or point in the wrong place: "1-2" leaves "-2".
        return text.empty();
    }

    bool TakeWord(std::string_view word) {
        if (!_text.substr(_place).starts_with(word)) {
            return Fail("a value was expected");
        }
        _place += word.size();
        return true;
    }

    // '\0' stands for the end, so callers can compare without asking for the size first.
    char Peek() const { return _place < _text.size() ? _text[_place] : '\0'; }

    bool Take(char sign) {
        const bool isThere = Peek() == sign;
        _place += isThere;
        return isThere;
    }

    void SkipBlanks() { _place = std::min(_text.find_first_not_of(" \t\r\n", _place), _text.size()); }

    bool Fail(std::string_view reason) {
        const std::string_view before = _text.substr(0, std::min(_place, _text.size()));
        const auto line = std::ranges::count(before, '\n') + 1;
        const std::size_t lastBreak = before.rfind('\n');
        const std::size_t column = CountCharacters(before.substr(lastBreak + 1)) + 1; // npos + 1 is 0
        _error = "line " + std::to_string(line) + ", column " + std::to_string(column) + ": " + std::string(reason);
        return false;
    }

    std::string_view _text;
    std::size_t _place = 0;
    std::string _error;
    std::vector<std::string_view> _names; // kept between objects for its memory
};

} // namespace

// error is written only on failure.
bool Json::TryParse(std::string_view text, Json& result, std::string& error) {
    return JsonReader(text).Read(result, error);
}

} // namespace engine
