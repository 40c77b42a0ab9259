#pragma once

#include <span>
#include <string>

namespace ui {

// "after SECONDS COMMAND": for what a scene can't do before it stands.
void AddAfterCommand();

// What a command answers goes to the log, as an error when it fails.
void RunAndLog(const std::string& command);
// The words of a command as one line, which has them again.
std::string JoinCommand(std::span<const std::string> words);

} // namespace ui
