#pragma once
// The same number for the same text on every machine and in every version: groups of players and names of reports
// depend on it. FNV-1a over units of UTF-16.

#include <cstdint>
#include <string_view>

namespace services {

std::uint32_t HashUtf16(std::string_view text);

} // namespace services
