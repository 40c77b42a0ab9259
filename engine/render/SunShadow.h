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
    // So many times the map has half the pixels each way that its picture deserves.
    static inline int coarseness = 0;

    Matrix4x4 offsetToShadow;    // for places counted from the camera
    std::array<Plane, 6> planes; // of the space whose things are drawn
    std::shared_ptr<Texture> map;

    // Whether the sun casts any now.
    static bool IsCast(const SceneLighting& lighting);
    // False when it doesn't, or this camera shows none.
    static bool TryFit(const Camera& camera, const SceneLighting& lighting, int pictureHeight, SunShadow& shadow);

    // Tells the shaders of a picture where to look their shadow up.
    void AddTo(FrameValues& values, const SceneLighting& lighting) const;
};

// Distances from a lamp or the sun. Reading it compares them.
std::shared_ptr<Texture> TakeShadowMap(int width, int height);

} // namespace engine
