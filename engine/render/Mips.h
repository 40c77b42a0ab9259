#pragma once
// Smaller copies of a picture, for what is far away: half the size each, down to a single pixel, without the picture
// itself.

#include "engine/render/Picture.h"

#include <vector>

namespace engine {

std::vector<Picture> MakeMips(const Picture& picture);

// Of a picture with holes, such as leaves. Plain averages would let the solid parts fade with distance, and far trees
// with them.
std::vector<Picture> MakeCutoutMips(const Picture& picture);

} // namespace engine
