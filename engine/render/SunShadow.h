#pragma once
// SunShadow: the part of the world around a camera as the sun sees it. What lies behind something there is in its
// shade.

#include "engine/maths/Shapes.h"
#include "engine/render/Texture.h"

#include <memory>

namespace engine {

class Camera;
struct FrameValues;
struct SceneLighting;

struct SunShadow {
    static inline int mapSize = 2048; // pixels each way

    Matrix4x4 worldToShadow;
    std::array<Plane, 6> planes; // of the space whose things are drawn

    // False when the sun casts no shadow now, or this camera shows none.
    static bool TryFit(const Camera& camera, const SceneLighting& lighting, SunShadow& shadow);

    // Tells the shaders of a picture where to look their shadow up.
    void AddTo(FrameValues& values, const SceneLighting& lighting) const;

    // One map serves all cameras, one after the other.
    static const std::shared_ptr<Texture>& GetMap();
};

} // namespace engine
