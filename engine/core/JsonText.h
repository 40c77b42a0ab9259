#pragma once
// What reading and writing the texts of a JSON document have in common.

#include <algorithm>
#include <string_view>

namespace engine {

// The front of a text up to what can't stand in quotes as it is.
inline std::string_view TakePlainText(std::string_view text) {
    const auto isSpecial = [](char c) { return c == '"' || c == '\\' || static_cast<unsigned char>(c) < 0x20; };
    return text.substr(0, static_cast<std::size_t>(std::ranges::find_if(text, isSpecial) - text.begin()));
}

} // namespace engine
