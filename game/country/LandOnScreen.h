#pragma once
// LandOnScreen: where the model's land lies in the picture, in units of a canvas from its lower left. For one frame.

#include "engine/maths/Vector.h"

#include <functional>

namespace engine {
class Camera;
class Canvas;
} // namespace engine

namespace country {

class LandOnScreen {
public:
    LandOnScreen(const engine::Camera& camera, const engine::Canvas& canvas);

    // Far outside for what lies behind the camera.
    engine::Vector2 GetPlace(engine::Vector3 place) const;
    // How long so many metres look there.
    float GetLength(float metres, engine::Vector3 place) const;
    // The other way round: the land near a place that is known.
    std::function<engine::Vector3(engine::Vector2)> FindAround(engine::Vector3 known) const;

private:
    float GetDistance(engine::Vector3 place) const;

    const engine::Camera& _camera;
    float _pixels; // of a unit
    float _metre;  // how long one looks, 1 m before the camera
    float _slant;  // the land looks that much shorter
};

} // namespace country
