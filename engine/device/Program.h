#pragma once
// StartProgram: another program of the machine does something for the player, as opening a page. It goes on by itself,
// and prints nothing. The first word is its name, the others are handed to it as they are: no shell reads them.

#include <string>
#include <vector>

namespace engine {

bool StartProgram(std::vector<std::string> words); // false when the machine has none of that name

} // namespace engine
