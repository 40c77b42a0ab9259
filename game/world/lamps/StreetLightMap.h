#pragma once
// StreetLightMap: the light of all street lamps around the camera, seen from above, so that each surface finds its
// share with one look and no lamp has to be lit by itself. One band shows what is near, another one all the rest.

#include "engine/maths/Vector.h"

#include <cstddef>
#include <span>
#include <vector>

namespace world {

struct LampLight {
    engine::Vector3 position; // in the world
    float height = 0.0f;      // above its ground
    float intensity = 0.0f;
    float range = 0.0f; // metres
};

struct StreetLightBand {
    float size = 0.0f;             // metres from side to side
    float recenterDistance = 0.0f; // that the camera may go before it is painted anew

    float GetTexel() const { return size / resolution; }

    static constexpr int resolution = 256; // texels from side to side
};

// How heights are written: from so far below the camera on, and over so many metres.
constexpr float lampHeightsBelow = 40.0f, lampHeightRange = 128.0f;

// Four bytes a texel: the square root of how much light there is, from where it comes to the side and ahead, and how
// high its lamps hang. `middle` is that of the band; its y is the camera's height.
std::vector<std::byte> PaintStreetLights(std::span<const LampLight> lamps, const StreetLightBand& band,
                                         engine::Vector3 middle);

} // namespace world
