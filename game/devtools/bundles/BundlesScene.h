#pragma once
// The scene "bundles", where things come into the game that no build of it contains: "bundles.show" on the console.

namespace devtools {

void RegisterBundlesScene();

} // namespace devtools
