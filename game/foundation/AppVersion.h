#pragma once
// The version of the game, as players and reports see it.

#include <string_view>

namespace foundation {

inline constexpr std::string_view appVersion = "0.2.0";

} // namespace foundation
