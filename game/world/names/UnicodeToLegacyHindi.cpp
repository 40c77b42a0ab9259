/*
 * Rewrites Hindi from Unicode into the characters of an old font, in UTF-32 so that a letter is
 * one element. It pairs straight quotes and joins dotted letters, then moves the short i and the
 * reph to where the font has them, and at last replaces the letters through the places table. The
 * moves have to come before the table, since they look for Unicode signs that the table takes
 * away.
 */
#include "game/world/names/UnicodeToLegacyHindi.h"

#include "engine/core/Text.h"

#include <utility>

namespace world {

using Text = std::u32string;
using View = std::u32string_view;

namespace {

constexpr char32_t shortI = U'\u093F';
constexpr char32_t halant = U'\u094D'; // takes the vowel from a consonant
constexpr char32_t nukta = U'\u093C';
// MoveReph takes these two characters out and puts a single "Z" behind the syllable.
constexpr View reph = U"\u0930\u094D";
// MoveReph steps over these, so that its "Z" doesn't come between a consonant and its signs.
constexpr View followingSigns = U"\u093E\u093F\u0940\u0941\u0942\u0943\u0947\u0948\u094B\u094C\u0902:\u0901\u0945";

// In this order, as some of the later ones are parts of earlier ones.
constexpr std::pair<View, View> places[] = {
    // clang-format off
    {U"\u2018", U"^"}, {U"\u2019", U"*"}, {U"\u201C", U"\u00DE"}, {U"\u201D", U"\u00DF"}, {U"(", U"\u00BC"},
    {U")", U"\u00BD"}, {U"{", U"\u00BF"}, {U"}", U"\u00C0"}, {U"=", U"\u00BE"}, {U"।", U"A"}, {U"?", U"\\"},
    {U"-", U"&"}, {U"\u00B5", U"&"}, {U"॰", U"\u0152"}, {U",", U"]"}, {U".", U"-"}, {U"\u094D ", U"~ "},
    {U"०", U"\u00E5"}, {U"१", U"\u0192"}, {U"२", U"\u201E"}, {U"३", U"\u2026"}, {U"४", U"\u2020"},
    {U"५", U"\u2021"}, {U"६", U"\u02C6"}, {U"७", U"\u2030"}, {U"८", U"\u0160"}, {U"९", U"\u2039"},
    {U"x", U"\u00DB"}, {U"\u095E्", U"\u00B6"}, {U"\u0958", U"d"}, {U"\u0959", U"[k"}, {U"\u095A", U"x"},
    {U"\u095B्", U"T"}, {U"\u095B", U"t"}, {U"\u095C", U"M+"}, {U"\u095D", U"<+"}, {U"\u095E", U"Q"},
    {U"\u095F", U";"}, {U"ऱ", U"j"}, {U"ऩ", U"u"}, {U"त्त्", U"\u00D9"}, {U"त्त", U"\u00D9k"}, {U"क्त", U"Dr"},
    {U"दृ", U"\u2013"}, {U"कृ", U"\u2014"}, {U"ह्न", U"\u00E0"}, {U"ह्य", U"\u00E1"}, {U"हृ", U"\u00E2"},
    {U"ह्म", U"\u00E3"}, {U"ह्र", U"\u00BAz"}, {U"ह्", U"\u00BA"}, {U"द्द", U"\u00ED"}, {U"क्ष्", U"{"},
    {U"क्ष", U"{k"}, {U"त्र्", U"\u00AB"}, {U"त्र", U"="}, {U"ज्ञ", U"K"}, {U"छ्य", U"N\u00EE"},
    {U"ट्य", U"V\u00EE"}, {U"ठ्य", U"B\u00EE"}, {U"ड्य", U"M\u00EE"}, {U"ढ्य", U"<\u00EE"}, {U"द्य", U"|"},
    {U"द्व", U"}"}, {U"श्र", U"J"}, {U"ट्र", U"V\u00AA"}, {U"ड्र", U"M\u00AA"}, {U"ढ्र", U"<\u00AA\u00AA"},
    {U"छ्र", U"N\u00AA"}, {U"क्र", U"\u00D8"}, {U"फ्र", U"\u00DD"}, {U"द्र", U"\u00E6"}, {U"प्र", U"\u00E7"},
    {U"ग्र", U"xz"}, {U"रु", U"#"}, {U"रू", U":"}, {U"\u094Dर", U"z"}, {U"ओ", U"vks"}, {U"औ", U"vkS"},
    {U"आ", U"vk"}, {U"अ", U"v"}, {U"ई", U"bZ"}, {U"इ", U"b"}, {U"उ", U"m"}, {U"ऊ", U"\u00C5"}, {U"ऐ", U",s"},
    {U"ए", U","}, {U"ऋ", U"_"}, {U"क्", U"D"}, {U"क", U"d"}, {U"क्क", U"\u00F4"}, {U"ख्", U"["}, {U"ख", U"[k"},
    {U"ग्", U"X"}, {U"ग", U"x"}, {U"घ्", U"?"}, {U"घ", U"?k"}, {U"ङ", U"\u00B3"}, {U"चै", U"pkS"}, {U"च्", U"P"},
    {U"च", U"p"}, {U"छ", U"N"}, {U"ज्", U"T"}, {U"ज", U"t"}, {U"झ्", U"\u00F7"}, {U"झ", U">"}, {U"ञ", U"\u00A5"},
    {U"ट्ट", U"\u00EA"}, {U"ट्ठ", U"\u00EB"}, {U"ट", U"V"}, {U"ठ", U"B"}, {U"ड्ड", U"\u00EC"}, {U"ड्ढ", U"\u00EF"},
    {U"ड", U"M"}, {U"ढ", U"<"}, {U"ण्", U"."}, {U"ण", U".k"}, {U"त्", U"R"}, {U"त", U"r"}, {U"थ्", U"F"},
    {U"थ", U"Fk"}, {U"द्ध", U")"}, {U"द", U"n"}, {U"ध्", U"/"}, {U"ध", U"/k"}, {U"न्", U"U"}, {U"न", U"u"},
    {U"प्", U"I"}, {U"प", U"i"}, {U"फ्", U"\u00B6"}, {U"फ", U"Q"}, {U"ब्", U"C"}, {U"ब", U"c"}, {U"भ्", U"H"},
    {U"भ", U"Hk"}, {U"म्", U"E"}, {U"म", U"e"}, {U"य्", U"\u00B8"}, {U"य", U";"}, {U"र", U"j"}, {U"ल्", U"Y"},
    {U"ल", U"y"}, {U"ळ", U"G"}, {U"व्", U"O"}, {U"व", U"o"}, {U"श्", U"'"}, {U"श", U"'k"}, {U"ष्", U"\""},
    {U"ष", U"\"k"}, {U"स्", U"L"}, {U"स", U"l"}, {U"ह", U"g"}, {U"ऑ", U"v\u201A"}, {U"\u0949", U"\u201A"},
    {U"\u094B", U"ks"}, {U"\u094C", U"kS"}, {U"\u093E", U"k"}, {U"\u0940", U"h"}, {U"\u0941", U"q"},
    {U"\u0942", U"w"}, {U"\u0943", U"`"}, {U"\u0947", U"s"}, {U"\u0948", U"S"}, {U"\u0902", U"a"},
    {U"\u0901", U"\u00A1"}, {U"\u0903", U"%"}, {U"\u0945", U"W"}, {U"\u093D", U"\u00B7"}, {U"\u094D", U"~"},
    // clang-format on
};

constexpr std::pair<char32_t, char32_t> dottedLetters[] = {
    {U'क', U'\u0958'}, {U'ख', U'\u0959'}, {U'ग', U'\u095A'}, {U'ज', U'\u095B'}, {U'ड', U'\u095C'},
    {U'ढ', U'\u095D'}, {U'न', U'\u0929'}, {U'फ', U'\u095E'}, {U'य', U'\u095F'}, {U'र', U'\u0931'}};

// The second range holds dotted letters that JoinDots makes; the joined forms of न and र lie
// within the first.
bool IsConsonant(char32_t letter) { return (letter >= U'क' && letter <= U'ह') || (letter >= 0x958 && letter <= 0x95F); }

// One that has no partner stays straight.
void PairQuotes(Text& text, char32_t quote, char32_t opening, char32_t closing) {
    // Both quotes of a pair are replaced, so the search can start at the front each time. Of three
    // quotes the first two become a pair and the third stays.
    for (std::size_t first = text.find(quote); first != Text::npos; first = text.find(quote)) {
        const std::size_t second = text.find(quote, first + 1);
        if (second == Text::npos) {
            return;
        }
        text[first] = opening;
        text[second] = closing;
    }
}

// MoveShortI and MoveReph count one character for a consonant; a separate dot would put their
// marks in the wrong place.
void JoinDots(Text& text) {
    for (const auto& [letter, dotted] : dottedLetters) {
        for (std::size_t i = text.find(Text{letter, nukta}); i != Text::npos; i = text.find(Text{letter, nukta}, i)) {
            text.replace(i, 2, 1, dotted);
        }
    }
}

// Before all the consonants that it follows, as "f".
void MoveShortI(Text& text) {
    // The search starts at 1, as a sign at the very front has nothing to move before.
    for (std::size_t sign = text.find(shortI, 1); sign != Text::npos; sign = text.find(shortI, sign + 1)) {
        std::size_t first = sign - 1;
        // Each halant joins one more consonant in front. In स्थि the sign is at 3, and first goes
        // from 2 to 0, which gives fस्थ.
        while (first >= 2 && text[first - 1] == halant) {
            first -= 2;
        }
        // The sign lies behind first, so erasing it leaves that index right. The length ends up
        // the same, and the search can go on at sign + 1.
        text.erase(sign, 1);
        text.insert(first, 1, U'f');
    }
}

// Behind the consonants that follow it and their signs, as "Z".
void MoveReph(Text& text) {
    for (std::size_t i = text.find(reph); i != Text::npos && i > 0; i = text.find(reph, i + 1)) {
        std::size_t end = i + reph.size();
        if (end == text.size()) {
            return;
        }
        ++end;
        while (end + 1 < text.size() && text[end] == halant && IsConsonant(text[end + 1])) {
            end += 2;
        }
        while (end < text.size() && followingSigns.find(text[end]) != View::npos) {
            ++end;
        }
        // Inserted before the reph is erased, as erasing first would shift end by two. कर्म
        // becomes कमZ.
        text.insert(end, 1, U'Z');
        text.erase(i, reph.size());
    }
}

} // namespace

std::string UnicodeToLegacyHindi::ConvertToLegacyHindi(std::string_view unicode) {
    Text text = engine::ToUtf32(unicode);
    // Quotes are paired before the table runs, because the table itself writes straight quotes for
    // the half forms of श and ष.
    PairQuotes(text, U'\'', U'^', U'*');
    PairQuotes(text, U'"', U'ß', U'Þ');
    JoinDots(text);
    MoveShortI(text);
    MoveReph(text);
    for (const auto& [letters, place] : places) {
        // The order also keeps Latin marks apart: "-" becomes "&" before "." becomes "-", so a
        // full stop doesn't end as "&". No value contains its own key, so each search comes to an
        // end. For कर्ति the moves give कfतZ, and the table makes that dfrZ.
        for (std::size_t i = text.find(letters); i != Text::npos; i = text.find(letters)) {
            text.replace(i, letters.size(), place);
        }
    }
    return engine::FromUtf32(text);
}

} // namespace world
