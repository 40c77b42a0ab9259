#pragma once
// The scene "square": a village square full of people who choose for themselves what to do. Shows how agents are made.

namespace devtools {

void RegisterSquareScene();

} // namespace devtools
