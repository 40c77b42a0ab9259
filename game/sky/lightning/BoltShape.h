#pragma once
// BoltShape: the way of one bolt of lightning, and its branches, as the eye sees them: to the right and up, 1 being as
// far as the clouds in which it strikes.

#include "engine/maths/Vector.h"
#include "game/sky/WeatherRandom.h"

#include <vector>

namespace sky {

struct BoltShape {
    struct Branch {
        float at = 0.0f;     // 0..1 of the way
        engine::Vector2 way; // from there
        float width = 0.0f;  // against that of the bolt
    };

    engine::Vector2 from, to;
    float width = 1.0f;
    std::vector<Branch> branches; // four at most
    std::uint32_t seed = 0;       // of its ragged edges

    static BoltShape MakeClassic(WeatherRandom& random);    // one of three, turned a little
    static BoltShape MakeProcedural(WeatherRandom& random); // down to the ground, across the clouds, or between
};

// Brightness of the bolt in a picture of the sky that is twice as wide as high; its border is black. GetBolt in
// sky.glsl knows how much it shows.
constexpr std::size_t boltWidth = 1024, boltHeight = 512;
constexpr float boltSpan = 1.6f; // from its left to its right
std::vector<std::byte> PaintBolt(const BoltShape& shape);

} // namespace sky
