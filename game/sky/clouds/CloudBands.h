#pragma once
// CloudBands: two rings of clouds around the horizon. Heights go up to where a direction's y is 0.6. Red, green and
// blue are light from the right, the left and above, alpha is cover.

#include "engine/render/Texture.h"

#include <memory>

namespace sky {

struct CloudBands {
    std::shared_ptr<engine::Texture> heaps;  // of fair weather
    std::shared_ptr<engine::Texture> towers; // that bring rain

    static CloudBands Paint();
};

} // namespace sky
