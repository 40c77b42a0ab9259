#include "game/ui/painting/Outline.h"

#include "engine/maths/Spline.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace ui {

namespace {

constexpr int steps = 10; // between two points of a curve

void AddCurve(Outline& outline, const CurvePiece<Vector2>& curve) {
    for (int s = 0; s < steps; ++s) {
        outline.push_back(curve.GetPosition(static_cast<float>(s) / steps));
    }
}

bool IsSame(Vector2 a, Vector2 b) { return (a - b).SquareLength() < 1e-4f; }

} // namespace

Outline Smooth(const Outline& points) {
    const std::size_t count = points.size();
    Outline outline;
    for (std::size_t i = 0; i < count; ++i) {
        const Vector2 b = points[i];
        const Vector2 c = points[(i + 1) % count];
        if (IsSame(b, c)) {
            continue;
        }
        Vector2 a = points[(i + count - 1) % count];
        Vector2 d = points[(i + 2) % count];
        a = IsSame(a, b) ? b : a; // corners
        d = IsSame(c, d) ? c : d;
        AddCurve(outline, {a, b, c, d});
    }
    return outline;
}

Outline Oval(Vector2 middle, Vector2 radii, float degrees) {
    constexpr int corners = 64;
    Outline outline;
    for (int i = 0; i < corners; ++i) {
        const float angle = 360.0f * degreesToRadians * static_cast<float>(i) / corners;
        outline.push_back(middle + Vector2{std::cos(angle) * radii.x, std::sin(angle) * radii.y});
    }
    return degrees == 0.0f ? outline : Turned(std::move(outline), middle, degrees);
}

Outline Box(Vector2 min, Vector2 max, float radius) {
    radius = std::min({radius, (max.x - min.x) / 2, (max.y - min.y) / 2});
    if (radius <= 0.0f) {
        return {min, {max.x, min.y}, max, {min.x, max.y}};
    }
    Outline outline;
    const Vector2 middles[] = {{max.x - radius, max.y - radius},
                               {min.x + radius, max.y - radius},
                               {min.x + radius, min.y + radius},
                               {max.x - radius, min.y + radius}};
    for (int corner = 0; corner < 4; ++corner) {
        for (int i = 0; i <= 8; ++i) {
            const float angle =
                (90.0f * static_cast<float>(corner) + 11.25f * static_cast<float>(i)) * degreesToRadians;
            outline.push_back(middles[corner] + Vector2{std::cos(angle), std::sin(angle)} * radius);
        }
    }
    return outline;
}

Outline Stroke(const Outline& points, std::initializer_list<float> widths) {
    const std::size_t last = points.size() - 1;
    Outline line;
    for (std::size_t i = 0; i < last; ++i) {
        AddCurve(line, {points[i == 0 ? 0 : i - 1], points[i], points[i + 1], points[std::min(i + 2, last)]});
    }
    line.push_back(points.back());
    const std::vector<float> all(widths);
    const auto widthAt = [&all, &line](std::size_t i) {
        const float place =
            static_cast<float>(i) / static_cast<float>(line.size() - 1) * static_cast<float>(all.size() - 1);
        const auto first = std::min(static_cast<std::size_t>(place), all.size() - 1);
        const float share = place - static_cast<float>(first);
        return all[first] + (all[std::min(first + 1, all.size() - 1)] - all[first]) * share;
    };
    Outline right;
    Outline left;
    for (std::size_t i = 0; i < line.size(); ++i) {
        const Vector2 way = (line[std::min(i + 1, line.size() - 1)] - line[i == 0 ? 0 : i - 1]).Normalized();
        const Vector2 side = Vector2{way.y, -way.x} * (widthAt(i) * 0.5f);
        right.push_back(line[i] + side);
        left.push_back(line[i] - side);
    }
    const auto addCap = [](Outline& to, Vector2 middle, Vector2 from, float turn) {
        for (int i = 1; i < 8; ++i) {
            const float angle = turn * 22.5f * static_cast<float>(i) * degreesToRadians;
            to.push_back(middle + Vector2{from.x * std::cos(angle) - from.y * std::sin(angle),
                                          from.x * std::sin(angle) + from.y * std::cos(angle)});
        }
    };
    Outline outline = right;
    addCap(outline, line.back(), right.back() - line.back(), 1.0f);
    outline.insert(outline.end(), left.rbegin(), left.rend());
    addCap(outline, line.front(), left.front() - line.front(), 1.0f);
    return outline;
}

Outline Slice(Vector2 middle, float innerRadius, float outerRadius, float from, float to) {
    const int parts = std::max(2, static_cast<int>((to - from) / 3.0f));
    Outline outline;
    const auto add = [&](float radius, float angle) {
        outline.push_back(middle +
                          Vector2{std::sin(angle * degreesToRadians), std::cos(angle * degreesToRadians)} * radius);
    };
    for (int i = 0; i <= parts; ++i) {
        add(outerRadius, from + (to - from) * static_cast<float>(i) / static_cast<float>(parts));
    }
    for (int i = parts; i >= 0; --i) {
        add(innerRadius, from + (to - from) * static_cast<float>(i) / static_cast<float>(parts));
    }
    return outline;
}

Outline Moved(Outline outline, Vector2 by, float scale) {
    for (Vector2& point : outline) {
        point = point * scale + by;
    }
    return outline;
}

Outline Turned(Outline outline, Vector2 about, float degrees) {
    const float cosine = std::cos(-degrees * degreesToRadians);
    const float sine = std::sin(-degrees * degreesToRadians);
    for (Vector2& point : outline) {
        const Vector2 p = point - about;
        point = about + Vector2{p.x * cosine - p.y * sine, p.x * sine + p.y * cosine};
    }
    return outline;
}

} // namespace ui
