#pragma once
// PostEffects: what a lens and a film do to the picture on the screen. Each is a strength from 0, which is none and
// costs nothing.

namespace engine {

struct PostEffects {
    float bloom = 0.0f;     // bright lamps and the sun shine over what lies around them
    float filmGrain = 0.0f; // 1 is coarse
    float vignette = 0.0f;  // 1 makes the corners black

    static PostEffects& Get();
};

} // namespace engine
