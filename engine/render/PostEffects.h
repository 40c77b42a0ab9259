#pragma once
// PostEffects: what a lens and a film do to the picture on the screen. Each has a strength from 0, which is none and
// costs nothing.

namespace engine {

struct PostEffects {
    static constexpr float plainThreshold = 1.2f;

    float bloom = 0.0f;                    // bright lamps and the sun shine over what lies around them
    float filmGrain = 0.0f;                // 1 is coarse
    float vignette = 0.0f;                 // 1 makes the corners black
    float bloomThreshold = plainThreshold; // how bright something is that shines so; white paper in the sun is 1

    static PostEffects& Get();
};

} // namespace engine
