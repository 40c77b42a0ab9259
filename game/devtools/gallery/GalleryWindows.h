#pragma once
// The windows that stand side by side on the pages of the gallery.

#include "engine/scene/SceneObject.h"

#include <string>

namespace devtools {

inline constexpr float galleryMargin = 48.0f;

// What the windows stand in, below the top bar; `bottom` is what stays free under it.
engine::SceneObject& AddGalleryWindows(engine::SceneObject& screen, float bottom);

// With a column for its content. `share` is its part of the screen's width.
engine::SceneObject& AddGalleryWindow(engine::SceneObject& windows, std::string heading, float share);

} // namespace devtools
