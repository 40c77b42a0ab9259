#pragma once

namespace devtools {

// The scene "buses": all models of the catalogue side by side, and room to drive one of them.
void RegisterBusesScene();

} // namespace devtools
