#pragma once

namespace ui {

// "after SECONDS COMMAND": for what a scene can't do before it stands.
void AddAfterCommand();

} // namespace ui
