#pragma once
// Console commands that show what agents do and why.

namespace foundation {

void AddAgentCommands();

} // namespace foundation
