#pragma once
// UnicodeToLegacyHindi: Hindi for old display fonts, which have the letters in the places of Latin ones, and draw them
// in the order in which they were typed: the short i before its consonants, an r without vowel behind its syllable.
//
// Our own text needs none of this: it is drawn from Unicode. What has no place in such a font stays as it is.

#include <string>
#include <string_view>

namespace world {

class UnicodeToLegacyHindi {
public:
    static std::string ConvertToLegacyHindi(std::string_view text);
};

} // namespace world
