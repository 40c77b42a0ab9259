#pragma once
// MenuScreens: the table of the screens in the company's menu. A new one is a line in its source file.

#include <string_view>

namespace menus {

inline constexpr const char* menuScreens = "Menu"; // GetScreenController(menuScreens)

void RegisterMenuScreens();

} // namespace menus
