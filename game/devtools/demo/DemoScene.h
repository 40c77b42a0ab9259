#pragma once
// The scene "demo": a small interface of the game as it is meant to be, to look at and to try out its parts.

namespace devtools {

void RegisterDemo();

} // namespace devtools
