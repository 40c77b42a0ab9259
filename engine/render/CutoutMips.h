#pragma once
// Smaller copies of a picture with holes, such as leaves. Plain averages would let the solid parts fade with distance,
// and far trees with them.

#include "engine/render/Picture.h"

#include <vector>

namespace engine {

// Half the size each, down to a single pixel, without the picture itself.
std::vector<Picture> MakeCutoutMips(const Picture& picture);

} // namespace engine
