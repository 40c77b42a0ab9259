#pragma once
// NoiseBaker: paints the noise from which puddles are made into a texture, before the next picture. Until then shaders
// see none, and RoadWaterSampler counts it out.

namespace weatherfx {

class NoiseBaker {
public:
    static void Bake(); // another part of the noise each time
    static void Teardown();

private:
    static void Paint();
};

} // namespace weatherfx
