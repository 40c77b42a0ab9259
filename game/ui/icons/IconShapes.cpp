/*
 * Computes the signed distances that icons are put together from. Frame builds on Block, Arc on
 * Ring and Disc, Line and Polygon on the distance to a segment, and Star on Polygon. Nothing is
 * kept between calls, so a result depends on the arguments alone.
 */
#include "game/ui/icons/IconShapes.h"

#include <array>
#include <cmath>
#include <vector>

namespace ui::shapes {

using namespace engine;

float Disc(Vector2 p, Vector2 center, float radius) { return Distance(p, center) - radius; }

float Ring(Vector2 p, Vector2 center, float radius, float width) {
    return std::abs(Distance(p, center) - radius) - width / 2;
}

float Arc(Vector2 p, Vector2 center, float radius, float width, float from, float to) {
    const Vector2 q = p - center;
    // With x first, atan2 gives 0 at the top and grows clockwise. For an arc from 0 to 180, a
    // point on the left gets 270 and is measured to the round ends instead.
    const float angle = Repeat(std::atan2(q.x, q.y) * radiansToDegrees - from, 360.0f);
    if (angle <= to - from) {
        return Ring(p, center, radius, width);
    }
    const auto endAt = [&](float degrees) {
        const float a = degrees * degreesToRadians;
        return Disc(q, Vector2{std::sin(a), std::cos(a)} * radius, width / 2);
    };
    return std::min(endAt(from), endAt(to));
}

float Block(Vector2 p, Vector2 center, Vector2 size, float radius) {
    const Vector2 q{std::abs(p.x - center.x) - size.x / 2 + radius, std::abs(p.y - center.y) - size.y / 2 + radius};
    return Vector2{std::max(q.x, 0.0f), std::max(q.y, 0.0f)}.Length() + std::min(std::max(q.x, q.y), 0.0f) - radius;
}

float Frame(Vector2 p, Vector2 center, Vector2 size, float radius, float width) {
    // The band reaches inwards only: with a width of 0.1, its edges are where Block gives 0 and
    // -0.1.
    return std::abs(Block(p, center, size, radius) + width / 2) - width / 2;
}

namespace {

float ToSegment(Vector2 p, Vector2 a, Vector2 b) {
    const Vector2 along = b - a;
    // The lower limit avoids a division by zero if both ends are equal; what remains is the
    // distance to `a`.
    const float share = Clamp01(Dot(p - a, along) / std::max(along.SquareLength(), 1e-12f));
    return Distance(p, a + along * share);
}

} // namespace

float Line(Vector2 p, std::initializer_list<Vector2> points, float width) {
    float nearest = infinity;
    for (const Vector2* point = points.begin(); point + 1 < points.end(); ++point) {
        nearest = std::min(nearest, ToSegment(p, point[0], point[1]));
    }
    return nearest - width / 2;
}

float Polygon(Vector2 p, std::span<const Vector2> corners, float rounding) {
    float nearest = infinity;
    bool isInside = false;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vector2 a = corners[i];
        const Vector2 b = corners[(i + 1) % corners.size()];
        nearest = std::min(nearest, ToSegment(p, a, b));
        // Counts the edges crossed to the right of `p`: an odd number means inside, whichever way
        // the corners run. The first test drops level edges, so the divisor isn't zero.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y)) {
            isInside = !isInside;
        }
    }
    return (isInside ? -nearest : nearest) - rounding;
}

float Star(Vector2 p, Vector2 center, int points, float outerRadius, float innerRadius, float rounding) {
    std::vector<Vector2> corners;
    for (int i = 0; i < points * 2; ++i) {
        const float angle = pi * static_cast<float>(i) / static_cast<float>(points);
        const float radius = i % 2 == 0 ? outerRadius : innerRadius;
        corners.push_back(center + Vector2{std::sin(angle), std::cos(angle)} * radius);
    }
    return Polygon(p, corners, rounding);
}

Vector2 Turned(Vector2 p, float degrees, Vector2 about) {
    const float angle = degrees * degreesToRadians;
    // The point turns anticlockwise, so the shape appears turned clockwise: at 90 degrees, {1, 0}
    // is looked up at {0, 1}, the shape's top.
    const Vector2 q = p - about;
    return about +
           Vector2{q.x * std::cos(angle) - q.y * std::sin(angle), q.x * std::sin(angle) + q.y * std::cos(angle)};
}

} // namespace ui::shapes
