/*
 * Fills the places of a text with values. FormatList walks through the text, lets Place take apart
 * what stands between braces, and Place then asks the value to print itself and pads the result.
 * Numbers, dates and spans go on to their own functions with the pattern, which is passed along
 * unchecked.
 */
#include "engine/core/Format.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace engine {

// The type held by the variant picks the overload. Truth values and texts ignore the pattern; the
// parts of a vector share one, with two digits if none is given.
std::string FormatValue::Print(std::string_view pattern) const {
    struct Printer {
        std::string_view pattern;
        std::string operator()(bool value) const { return value ? "True" : "False"; }
        std::string operator()(std::int64_t value) const { return FormatNumber(value, pattern); }
        std::string operator()(float value) const { return FormatNumber(value, pattern); }
        std::string operator()(double value) const { return FormatNumber(value, pattern); }
        std::string operator()(std::string_view value) const { return std::string(value); }
        std::string operator()(DateTime value) const { return FormatDate(value, pattern); }
        std::string operator()(TimeSpan value) const { return FormatSpan(value, pattern); }
        std::string operator()(const Parts& value) const {
            std::string text;
            for (int i = 0; i < value.count; ++i) {
                text += (i == 0 ? "(" : ", ") + FormatNumber(value.values[i], pattern.empty() ? "F2" : pattern);
            }
            return text + ")";
        }
    };
    return std::visit(Printer{pattern}, _value);
}

namespace {

// What stands between braces: "0", "0,-10" or "0,10:F1".
struct Place {
    // Stays at this value when no number can be read, as in "{}", so that FormatList's range check
    // turns the place down.
    std::size_t index = std::string_view::npos;
    int width = 0; // below 0 with the blanks behind
    std::string_view pattern;

    // The colon is looked for first, so a comma in the pattern is not taken for a width: "0:#,##0"
    // gives index 0, width 0 and the pattern "#,##0". A missing mark counts as standing at the
    // end, which leaves its part empty.
    explicit Place(std::string_view text) {
        const std::size_t colon = std::min(text.find(':'), text.size());
        pattern = text.substr(std::min(colon + 1, text.size()));
        text = text.substr(0, colon);
        const std::size_t comma = std::min(text.find(','), text.size());
        std::from_chars(text.data(), text.data() + comma, index);
        // from_chars doesn't skip blanks, so "0, 6" needs the trimming to get its width of 6.
        const std::string_view digits = Trim(text.substr(std::min(comma + 1, text.size())));
        std::from_chars(digits.data(), digits.data() + digits.size(), width);
        // Bounds the padding, and keeps std::abs in Print away from the lowest int, which has no
        // positive counterpart.
        width = std::clamp(width, -1000, 1000);
    }

    void Print(const FormatValue& value, std::string& output) const {
        const std::string text = value.Print(pattern);
        const std::size_t length = CountCharacters(text);
        const std::size_t wanted = static_cast<std::size_t>(std::abs(width));
        const std::size_t blanks = wanted > length ? wanted - length : 0;
        output.append(width > 0 ? blanks : 0, ' ');
        output += text;
        output.append(width < 0 ? blanks : 0, ' ');
    }
};

} // namespace

std::string FormatList(std::string_view text, std::initializer_list<FormatValue> values) {
    std::string output;
    output.reserve(text.size() + 16 * values.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        const bool isBrace = c == '{' || c == '}';
        if (isBrace && text.substr(i + 1).starts_with(c)) { // two braces stand for one
            ++i;
        } else if (isBrace) {
            // For a single "}" the search finds that brace itself and the length wraps round to
            // the largest size, which substr cuts to the rest of the text; the check on c below
            // then throws.
            const std::size_t end = std::min(text.find('}', i), text.size());
            const Place place(text.substr(i + 1, end - i - 1));
            if (c == '}' || end == text.size() || place.index >= values.size()) {
                throw std::invalid_argument("the text \"" + std::string(text) + "\" has a place without a value");
            }
            place.Print(values.begin()[place.index], output);
            // The loop's own step then moves past the closing brace.
            i = end;
            continue;
        }
        output += c;
    }
    return output;
}

} // namespace engine
