#pragma once
// LampShadow: what stands before the headlamps that are nearest to the camera, as seen from between them. What lies
// behind something there is in its shade.

#include "engine/maths/Shapes.h"
#include "engine/render/Texture.h"

#include <array>
#include <memory>

namespace engine {

class Camera;
struct FrameValues;

struct LampShadow {
    static inline bool isOn = false; // only the best quality has time for it

    static constexpr float reach = 30.0f; // metres, of lamps from the camera, and of what throws a shadow from them
    // Larger things, as houses, shade only what stands behind them, where little of the light comes to.
    static constexpr float largest = 12.0f; // metres

    Matrix4x4 offsetToShadow;    // for places counted from the camera
    std::array<Plane, 6> planes; // of the space whose things are drawn
    Vector3 towardsLamp;
    std::shared_ptr<Texture> map;

    // False by day, when no headlamps are lit near the camera, or when it shows no shadows.
    static bool TryFit(const Camera& camera, const FrameValues& values, LampShadow& shadow);

    // Over all solid things, once the map is drawn.
    void Darken(const Texture& light, const std::shared_ptr<Texture>& depth) const;
};

} // namespace engine
