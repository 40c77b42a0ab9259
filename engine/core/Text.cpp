/*
 * Reads and writes UTF-8 one character at a time and builds case changes, comparison, counting and
 * conversions on that. TakeCharacter decodes from the front of a view and shortens it;
 * AppendCharacter encodes. Malformed input never stops them: it becomes the replacement character,
 * and only IsUtf8 reports it. Hex, Base64 and GUIDs work on raw bytes instead.
 */
#include "engine/core/Text.h"

#include "engine/core/Crypto.h"
#include "engine/core/Random.h"

#include <algorithm>
#include <locale.h>
#include <wctype.h>

namespace engine {

namespace {

constexpr char32_t replacement = 0xFFFD;

// Leaves out 0xD800 to 0xDFFF, the halves of UTF-16 pairs, which are no characters of their own.
bool IsCharacter(char32_t value) { return value <= 0x10FFFF && (value < 0xD800 || value >= 0xE000); }

// Letters have the same two cases for every player, whatever the language of the system.
locale_t GetLetterTable() {
    static const locale_t table = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return table;
}

char32_t ToLowerLetter(char32_t c) {
    // ASCII needs no table. If the table couldn't be made, other letters stay as they are.
    if (c < 0x80 || !GetLetterTable()) {
        return c >= 'A' && c <= 'Z' ? c + 32 : c;
    }
    return static_cast<char32_t>(towlower_l(static_cast<wint_t>(c), GetLetterTable()));
}

char32_t ToUpperLetter(char32_t c) {
    if (c < 0x80 || !GetLetterTable()) {
        return c >= 'a' && c <= 'z' ? c - 32 : c;
    }
    return static_cast<char32_t>(towupper_l(static_cast<wint_t>(c), GetLetterTable()));
}

// Changes one character into one, so the result can't gain characters, though its length in bytes
// may differ. Malformed bytes come out as the replacement character.
template <class Change>
std::string ForEachCharacter(std::string_view text, Change change) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        AppendCharacter(result, change(TakeCharacter(text)));
    }
    return result;
}

constexpr std::string_view base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

} // namespace

// The text must not be empty. At least one byte is taken each time, so loops over a text come to
// an end.
char32_t TakeCharacter(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (first < 0x80) {
        return first;
    }
    const int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    // 0x80 to 0xBF only continue a character, 0xC0 and 0xC1 could only start needlessly long
    // forms, and above 0xF4 lies nothing valid.
    if (first < 0xC2 || first > 0xF4) {
        return replacement;
    }
    // Keeps the lead byte's own bits: 5, 4 or 3 for one, two or three following bytes. 0xC3 0xA9
    // gives 3, then 3 << 6 | 0x29, which is 0xE9.
    char32_t character = first & (0x3F >> following);
    for (int i = 0; i < following; ++i) {
        if (text.empty() || (static_cast<unsigned char>(text.front()) & 0xC0) != 0x80) {
            // The byte that doesn't fit is not taken, so a good character after a broken one
            // survives.
            return replacement;
        }
        character = character << 6 | (static_cast<unsigned char>(text.front()) & 0x3F);
        text.remove_prefix(1);
    }
    // Refuses characters written in more bytes than they need: 0xE0 0x80 0x80 would give 0, which
    // is below 0x800.
    const char32_t smallest = following == 3 ? 0x10000 : following == 2 ? 0x800 : 0x80;
    return character >= smallest && IsCharacter(character) ? character : replacement;
}

// Writes the lead byte, then six bits in each further byte. 0x20AC becomes 0xE2 0x82 0xAC. A value
// that is no character is written as the replacement.
void AppendCharacter(std::string& text, char32_t character) {
    character = IsCharacter(character) ? character : replacement;
    const auto add = [&text](char32_t byte) { text += static_cast<char>(byte); };
    if (character < 0x80) {
        add(character);
        return;
    }
    if (character < 0x800) {
        add(0xC0 | character >> 6);
    } else {
        if (character < 0x10000) {
            add(0xE0 | character >> 12);
        } else {
            add(0xF0 | character >> 18);
            add(0x80 | (character >> 12 & 0x3F));
        }
        add(0x80 | (character >> 6 & 0x3F));
    }
    add(0x80 | (character & 0x3F));
}

std::string ToLower(std::string_view text) { return ForEachCharacter(text, ToLowerLetter); }
std::string ToUpper(std::string_view text) { return ForEachCharacter(text, ToUpperLetter); }

// The result points into the given text and must not outlive it. Only ASCII blanks are cut.
std::string_view Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\f\v";
    const std::size_t first = text.find_first_not_of(blanks);
    return first == std::string_view::npos ? std::string_view()
                                           : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

// Gives one part more than there are separators: "a,,b" gives "a", "" and "b", and an empty text
// gives one empty part.
std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (;;) {
        const std::size_t end = text.find(separator);
        parts.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos) {
            return parts;
        }
        text.remove_prefix(end + 1);
    }
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (const std::string& part : parts) {
        // Compares addresses, not contents, so a later part equal to the first still gets its
        // separator.
        if (&part != &parts.front()) {
            text += separator;
        }
        text += part;
    }
    return text;
}

std::string ReplaceAll(std::string text, std::string_view what, std::string_view with) {
    // An empty text is found at every place, so the loop below would never end.
    if (what.empty()) {
        return text;
    }
    // Goes on behind what was put in, so replacing "a" by "aa" comes to an end.
    for (std::size_t place = text.find(what); place != std::string::npos;
         place = text.find(what, place + with.size())) {
        text.replace(place, what.size(), with);
    }
    return text;
}

// Lengths aren't compared first, because the two cases of a letter may differ in bytes.
bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    while (!a.empty() && !b.empty()) {
        if (ToLowerLetter(TakeCharacter(a)) != ToLowerLetter(TakeCharacter(b))) {
            return false;
        }
    }
    return a.empty() && b.empty();
}

// Cuts only between characters, and gives the whole text when it has fewer than `count`. The
// result points into the given text.
std::string_view FirstCharacters(std::string_view text, std::size_t count) {
    std::string_view rest = text;
    while (count-- > 0 && !rest.empty()) {
        TakeCharacter(rest);
    }
    return text.substr(0, text.size() - rest.size());
}

std::size_t CountCharacters(std::string_view text) {
    std::size_t count = 0;
    for (; !text.empty(); ++count) {
        TakeCharacter(text);
    }
    return count;
}

std::u32string ToUtf32(std::string_view text) {
    std::u32string result;
    while (!text.empty()) {
        result += TakeCharacter(text);
    }
    return result;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string result;
    while (!text.empty()) {
        const char32_t character = TakeCharacter(text);
        if (character < 0x10000) {
            result += static_cast<char16_t>(character);
        } else {
            // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 >> 10 would add. 0x1F600 gives 0xD83D
            // here and 0xDE00 below.
            result += static_cast<char16_t>(0xD7C0 + (character >> 10));
            result += static_cast<char16_t>(0xDC00 | (character & 0x3FF));
        }
    }
    return result;
}

std::string FromUtf32(std::u32string_view text) {
    std::string result;
    for (const char32_t character : text) {
        AppendCharacter(result, character);
    }
    return result;
}

bool IsUtf8(std::string_view text) {
    while (!text.empty()) {
        // Has to be looked at before the character is taken: a replacement character that really
        // stands in the text is valid.
        const bool isReplacement = text.starts_with("\uFFFD");
        if (TakeCharacter(text) == replacement && !isReplacement) {
            return false;
        }
    }
    return true;
}

std::string ToHex(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const char byte : bytes) {
        // Without the cast, a byte from 0x80 up could be negative as a char and give a negative
        // index.
        text += "0123456789abcdef"[static_cast<unsigned char>(byte) >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

std::string ToBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        std::uint32_t group = 0;
        for (std::size_t k = 0; k < 3; ++k) {
            // Bytes past the end count as zero, so the last group is also 24 bits wide.
            group = group << 8 | (i + k < bytes.size() ? static_cast<unsigned char>(bytes[i + k]) : 0u);
        }
        for (std::size_t k = 0; k < 4; ++k) {
            // A group of n bytes has n + 1 digits, and the rest is padding: the single byte 0x4D
            // gives "TQ==".
            text += i + k > bytes.size() ? '=' : base64Digits[group >> (18 - 6 * k) & 63];
        }
    }
    return text;
}

// Skips line breaks and does without missing padding, but refuses digits after padding. `bytes` is
// changed only on success.
bool TryFromBase64(std::string_view text, std::string& bytes) {
    std::string result;
    std::uint32_t group = 0;
    int bits = 0;
    std::size_t padding = 0;
    for (const char c : text) {
        if (c == '\n' || c == '\r') {
            continue;
        }
        if (c == '=') {
            ++padding;
            continue;
        }
        // A space stands for '+', which is what decoding a web form makes of a plus sign.
        const std::size_t digit = base64Digits.find(c == ' ' ? '+' : c);
        if (digit == std::string_view::npos || padding > 0) {
            return false;
        }
        // Old bits run out at the top, which does no harm, as they have already been written.
        group = group << 6 | static_cast<std::uint32_t>(digit);
        bits += 6;
        if (bits >= 8) {
            bits -= 8;
            result += static_cast<char>(group >> bits & 255);
        }
    }
    // Six bits left over mean a last digit on its own, too little for a byte. Two or three last
    // digits leave 4 or 2 bits, which are dropped.
    if (bits == 6 || padding > 2) {
        return false;
    }
    bytes = std::move(result);
    return true;
}

// Needs 16 bytes. Sets the bits that mark a random GUID of version 4, so 122 of the 128 bits stay
// random.
static std::string ToGuid(std::string bytes) {
    bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);
    bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
    std::string text = ToHex(bytes);
    // From back to front, so that a dash doesn't shift the places still to come. The groups have
    // 8, 4, 4, 4 and 12 digits.
    for (const std::size_t place : {20u, 16u, 12u, 8u}) {
        text.insert(place, 1, '-');
    }
    return text;
}

std::string NewGuid() { return ToGuid(Crypto::RandomBytes(16)); }

// Repeatable: the same state of `random` gives the same GUID. It draws 16 times and keeps the low
// byte of each draw.
std::string NewGuid(Random& random) {
    std::string bytes(16, '\0');
    std::ranges::generate(bytes, [&random] { return static_cast<char>(random.NextBits()); });
    return ToGuid(std::move(bytes));
}

} // namespace engine
