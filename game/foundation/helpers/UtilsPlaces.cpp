// The places of Utils: on the screen and in the world.

#include "engine/device/Window.h"
#include "engine/render/Camera.h"
#include "engine/ui/RectTransform.h"
#include "game/foundation/helpers/Utils.h"

#include <stdexcept>

using namespace engine;

namespace foundation {

// --- On the screen ---

Vector2 Utils::GetScreenPositionFromRect(const RectTransform& rect) {
    // The result is the middle of the window in the rect's own coordinates, not the rect's place
    // on the screen.
    Vector2 local;
    rect.ScreenToLocal(Window::GetSize() * 0.5f, local);
    return local;
}

// The middle is seen from the rect, which turns the sides round: a local x of 300 puts the middle
// to the right, so the rect is on the left. Zero counts as Left.
ScreenSide Utils::GetScreenSideX(const RectTransform& rect) {
    return GetScreenPositionFromRect(rect).x >= 0.0f ? ScreenSide::Left : ScreenSide::Right;
}

ScreenSide Utils::GetScreenSideY(const RectTransform& rect) {
    return GetScreenPositionFromRect(rect).y >= 0.0f ? ScreenSide::Bottom : ScreenSide::Top;
}

Vector2 Utils::GetScreenPositionRect(const RectTransform& rect) {
    const Vector3 center = FindCenterPoint(rect.GetWorldCorners());
    return {center.x, center.y};
}

bool Utils::IsWithinScreenBounds(Vector2 screenPosition) {
    return Rect{{}, Window::GetSize()}.Contains(screenPosition);
}

// Moves nothing, only returns the place. The limits are drawn in by half the element's size: a
// border from -100 to 100 and a width of 40 leave -80 to 80, so 95 becomes 80. This takes the
// anchored position as the element's middle.
Vector2 Utils::GetBoundaryPositionForRect(const RectTransform& border, const RectTransform& element) {
    const Rect inside = border.GetRect();
    const Vector2 half = element.GetSize() * 0.5f;
    const Vector2 place = element.GetAnchoredPosition();
    return {Clamp(place.x, inside.min.x + half.x, inside.max.x - half.x),
            Clamp(place.y, inside.min.y + half.y, inside.max.y - half.y)};
}

Vector3 Utils::GetWorldPositionOffsetByScreenRelative(Ref<Camera> camera, Vector3 worldPosition,
                                                      Vector2 screenRelativeOffset) {
    // A missing camera counts as depth zero, so the return below covers it too and the camera can
    // be used afterwards.
    const float depth = camera ? camera->WorldToScreen(worldPosition).z : 0.0f;
    if (depth <= 0.0f) {
        return worldPosition;
    }
    // The height of the picture in world units at this depth. With a field of view of 60 degrees
    // and a depth of 10 it is about 11.5, so an offset of 0.5 moves the point up by about 5.8.
    const float pictureHeight = camera->isOrthographic
                                    ? 2.0f * camera->orthographicSize
                                    : 2.0f * depth * std::tan(camera->fieldOfView * 0.5f * degreesToRadians);
    const SceneObject& eye = camera->GetObject();
    return worldPosition + eye.GetRight() * (screenRelativeOffset.x * pictureHeight * camera->GetAspect()) +
           eye.GetUp() * (screenRelativeOffset.y * pictureHeight);
}

// --- In the world ---

Vector3 Utils::FindCenterPoint(std::span<const Vector3> points) {
    Vector3 sum;
    for (const Vector3 point : points) {
        sum += point;
    }
    return sum / static_cast<float>(points.size());
}

// Squared lengths give the same order without a root. Of equally near points the first wins; no
// points give -1.
int Utils::GetClosestIndex(Vector3 point, std::span<const Vector3> points) {
    const auto closest =
        std::ranges::min_element(points, {}, [point](Vector3 other) { return (other - point).SquareLength(); });
    return closest == points.end() ? -1 : static_cast<int>(closest - points.begin());
}

// Projects the point onto the way: from (0,0,0) to (10,0,0) the point (4,3,0) gives 40 / 100 =
// 0.4. Start and end must differ, as the squared length divides.
float Utils::InverseLerp(Vector3 start, Vector3 end, Vector3 point) {
    const Vector3 way = end - start;
    return Clamp01(Dot(way, point - start) / Dot(way, way));
}

Vector3 Utils::GetRandomPointInWorld(Vector3 center, float range, float min, float height) {
    constexpr float noMinimum = -1.0f;
    if (min > range) {
        throw std::invalid_argument("The least distance of a random point is larger than the largest.");
    }
    const auto draw = [range, min] {
        const float way = engine::Random::Shared().Range(-range, range);
        if (min == noMinimum) {
            return way;
        }
        // Pushes a draw that is too near out to the least distance, on its own side: with a
        // minimum of 3, -1 becomes -3 and 2 becomes 3. It holds for x and z separately.
        return way < 0.0f ? std::min(way, -min) : std::max(way, min);
    };
    const float x = draw();
    const float z = draw();
    return center + Vector3{x, height, z};
}

} // namespace foundation
