#pragma once
// FindView: from where the map's camera sees all of these places in a part of the picture.

#include "engine/cameras/TouchCamera.h"
#include "engine/ui/RectTransform.h"

#include <vector>

namespace country {

struct MapView {
    engine::Vector3 center; // of the picture
    float zoom = 0.0f;      // see TouchCamera
};

// `room` in shares of the picture, from its bottom left.
MapView FindView(const engine::TouchCamera& camera, const std::vector<engine::Vector3>& places, engine::Rect room);

} // namespace country
