#pragma once
// FacePaintings: the faces that are laid onto heads from the front. Each is painted from a description of its own.
//
// Red is how light, green the white of the eyes, blue what has the colour of the hair, alpha lips. A picture is 17 cm
// wide and 25 cm high.

#include "engine/render/Picture.h"

namespace people {

inline constexpr int faceCount = 10;
inline constexpr int faceSize = 256; // pixels

engine::Picture PaintFace(int face);

} // namespace people
