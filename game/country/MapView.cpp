#include "game/country/MapView.h"

#include "engine/render/Camera.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace country {

// What the places take up of the picture, from there.
static Rect Frame(const std::vector<Vector3>& places, const MapView& view, const TouchCamera& touch, Vector2 halfSize) {
    const Quaternion back = touch.GetRotation(view.zoom).Inverse();
    Rect seen{{1e9f, 1e9f}, {-1e9f, -1e9f}};
    for (const Vector3 place : places) {
        const Vector3 at = back * (place - view.center) + Vector3{0, 0, touch.GetDistance(view.zoom)};
        const float away = std::max(at.z, 0.1f);
        const Vector2 shown = Vector2{0.5f, 0.5f} + Vector2{at.x / halfSize.x, at.y / halfSize.y} * (0.5f / away);
        seen.min = {std::min(seen.min.x, shown.x), std::min(seen.min.y, shown.y)};
        seen.max = {std::max(seen.max.x, shown.x), std::max(seen.max.y, shown.y)};
    }
    return seen;
}

MapView FindView(const TouchCamera& touch, const std::vector<Vector3>& places, Rect room) {
    const Camera& camera = *touch.GetComponent<Camera>();
    const float halfHeight = std::tan(camera.fieldOfView * 0.5f * degreesToRadians); // of the picture, a metre away
    const Vector2 halfSize{halfHeight * camera.GetAspect(), halfHeight};
    MapView view{{}, touch.zoomMax};
    for (const Vector3 place : places) {
        view.center = view.center + place / static_cast<float>(places.size());
    }
    for (int round = 0; round < 24; ++round) { // each comes nearer to what is asked for
        const Rect seen = Frame(places, view, touch, halfSize);
        const Vector2 size = room.GetSize();
        const float share = std::max(seen.GetSize().x / size.x, seen.GetSize().y / size.y);
        const Vector2 off = seen.GetCenter() - room.GetCenter();
        const float distance = touch.GetDistance(view.zoom);
        const float down = view.zoom / distance;
        view.center.x += off.x * 2.0f * halfSize.x * distance;
        view.center.z += off.y * 2.0f * halfSize.y * distance / down;
        view.zoom = Clamp(view.zoom * std::pow(std::max(share, 0.05f), 0.8f), touch.zoomMin, touch.zoomMax);
    }
    return view;
}

} // namespace country
