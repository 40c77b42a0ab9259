#pragma once
// The scene "gallery": every part of the interface in one picture, to see what a change of the theme does.

namespace devtools {

void RegisterGallery();

} // namespace devtools
