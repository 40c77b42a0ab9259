/*
 * Converts between places in the world and units of a canvas by the rule that things look smaller
 * in proportion to their depth. The constructor works out the scales once, and the other methods
 * combine them with the depth of a place.
 */
#include "game/country/LandOnScreen.h"

#include "engine/maths/Maths.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace country {

// The slant is kept at 0.1 or more, since FindAround divides by it and a level view would make it
// zero.
LandOnScreen::LandOnScreen(const Camera& camera, const Canvas& canvas)
    : _camera(camera), _pixels(canvas.GetScale()),
      _metre(canvas.GetComponent<RectTransform>()->GetSize().y /
             (2.0f * std::tan(camera.fieldOfView * 0.5f * degreesToRadians))),
      _slant(std::max(-camera.GetObject().GetForward().y, 0.1f)) {}

// At least 1, so that lengths stay finite and positive near or behind the camera.
float LandOnScreen::GetDistance(Vector3 place) const { return std::max(_camera.WorldToScreen(place).z, 1.0f); }

Vector2 LandOnScreen::GetPlace(Vector3 place) const {
    constexpr Vector2 nowhere{-5000.0f, -5000.0f};
    const Vector3 pixel = _camera.WorldToScreen(place);
    return pixel.z > 0.0f ? Vector2{pixel.x, pixel.y} / _pixels : nowhere;
}

float LandOnScreen::GetLength(float metres, Vector3 place) const { return metres * _metre / GetDistance(place); }

std::function<Vector3(Vector2)> LandOnScreen::FindAround(Vector3 known) const {
    const float unit = GetDistance(known) / _metre;
    // Captures values only, so the function doesn't need this object later. It treats the land as
    // level at the known height and the camera as looking along z, and takes the depth of `known`
    // for its surroundings.
    return [known, unit, slant = _slant, from = GetPlace(known)](Vector2 place) {
        const Vector2 way = (place - from) * unit;
        return known + Vector3{way.x, 0, way.y / slant};
    };
}

} // namespace country
