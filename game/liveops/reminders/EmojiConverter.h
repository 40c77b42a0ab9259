#pragma once
// EmojiConverter: puts emoji in the place of their codes, as ":bus:". Other words between colons stay.

#include <string>

namespace liveops {

class EmojiConverter {
public:
    static std::string ReplaceEmojiNamesWithUnicodeEscapes(const std::string& text);
};

} // namespace liveops
