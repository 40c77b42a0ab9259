#pragma once

namespace devtools {

// The scene "buses": all models of the catalogue side by side.
void RegisterBusesScene();

} // namespace devtools
