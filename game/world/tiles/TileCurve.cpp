#include "game/world/tiles/TileCurve.h"

#include "engine/maths/Maths.h"
#include "game/world/builders/NearestSample.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace world {

using engine::Vector2;

namespace {

struct Fine {
    Vector2 place;
    float heading; // radians, 0 along z, positive to the right
    float curvature;
};

Vector2 Along(float heading) { return {std::sin(heading), std::cos(heading)}; }

// A bend that starts at the origin along z: curvature grows evenly to that of the arc, and goes back.
std::vector<Fine> MakeBend(float turn, float radius) {
    const double angle = std::fabs(turn);
    const double easement = std::min<double>(0.45 * radius, 0.9 * angle * radius);
    const double arc = angle * radius - easement;
    const double length = arc + 2 * easement;
    const int steps = std::max(8, static_cast<int>(length / 0.5));
    const double step = length / steps;
    const double sign = turn < 0 ? -1 : 1;
    std::vector<Fine> points;
    double x = 0, z = 0, heading = 0;
    const auto curvatureAt = [&](double s) {
        const double in = std::min({1.0, s / easement, (length - s) / easement});
        return std::max(0.0, in) / radius;
    };
    for (int i = 0; i <= steps; ++i) {
        const double s = step * i;
        points.push_back({{static_cast<float>(sign * x), static_cast<float>(z)},
                          static_cast<float>(sign * heading),
                          static_cast<float>(sign * curvatureAt(s))});
        const double middle = heading + curvatureAt(s + step * 0.25) * step * 0.5;
        x += std::sin(middle) * step;
        z += std::cos(middle) * step;
        heading += curvatureAt(s + step * 0.5) * step;
    }
    return points;
}

} // namespace

TileCurve::TileCurve(std::span<const CoursePoint> course) {
    std::vector<Fine> fine;
    float free = engine::Distance(course[0].place, course[1].place); // of the straight before the next corner
    fine.push_back({course[0].place, 0, 0});
    std::vector<std::size_t> middles{0}; // of bends
    for (std::size_t i = 1; i + 1 < course.size(); ++i) {
        const Vector2 in = (course[i].place - course[i - 1].place).Normalized();
        const Vector2 out = (course[i + 1].place - course[i].place).Normalized();
        const float heading = std::atan2(in.x, in.y);
        const float turn = std::atan2(out.x * in.y - out.y * in.x, Dot(in, out));
        const std::vector<Fine> bend = MakeBend(turn, course[i].radius);
        const Vector2 end = bend.back().place;
        const float tangent = end.y - end.x / std::tan(turn);
        const float next = engine::Distance(course[i].place, course[i + 1].place);
        if (tangent > free + 0.01f || tangent > next + 0.01f) {
            throw std::invalid_argument("A bend doesn't fit between the corners of its road.");
        }
        free = next - tangent;
        const Vector2 start = course[i].place - in * tangent;
        const Vector2 right{in.y, -in.x};
        middles.push_back(fine.size() + bend.size() / 2);
        for (const Fine& point : bend) {
            fine.push_back(
                {start + right * point.place.x + in * point.place.y, heading + point.heading, point.curvature});
        }
    }
    fine.push_back({course.back().place, 0, 0});
    const Vector2 first = (course[1].place - course[0].place).Normalized();
    const Vector2 last = (course.back().place - course[course.size() - 2].place).Normalized();
    fine.front().heading = std::atan2(first.x, first.y);
    fine.back().heading = std::atan2(last.x, last.y);

    std::vector<float> lengths{0};
    for (std::size_t i = 1; i < fine.size(); ++i) {
        lengths.push_back(lengths.back() + engine::Distance(fine[i - 1].place, fine[i].place));
    }
    _length = lengths.back();
    for (const std::size_t middle : middles) {
        _corners.push_back(lengths[middle]);
    }
    _corners.push_back(_length);
    const int steps = std::max(1, engine::RoundToInt(_length));
    _spacing = _length / static_cast<float>(steps);
    std::size_t next = 1;
    for (int step = 0; step <= steps; ++step) {
        const float distance = _spacing * static_cast<float>(step);
        while (next + 1 < fine.size() && lengths[next] < distance) {
            ++next;
        }
        const float share = engine::InverseLerp(lengths[next - 1], lengths[next], distance);
        const Fine& a = fine[next - 1];
        const Fine& b = fine[next];
        const Vector2 forward = (Along(a.heading) * (1 - share) + Along(b.heading) * share).Normalized();
        _samples.push_back({Lerp(a.place, b.place, share), forward, engine::Lerp(a.curvature, b.curvature, share)});
    }
}

CurvePoint TileCurve::At(float distance) const {
    const float inside = engine::Clamp(distance, 0.0f, _length);
    const auto index = std::min(static_cast<std::size_t>(inside / _spacing), _samples.size() - 2);
    const float share = inside / _spacing - static_cast<float>(index);
    const Sample& a = _samples[index];
    const Sample& b = _samples[index + 1];
    CurvePoint point;
    point.forward = (a.forward * (1 - share) + b.forward * share).Normalized();
    point.place = Lerp(a.place, b.place, share) + point.forward * (distance - inside);
    point.right = {point.forward.y, -point.forward.x};
    point.curvature = engine::Lerp(a.curvature, b.curvature, share);
    return point;
}

TileCurve::Place TileCurve::Find(Vector2 place) const {
    const auto squareTo = [&](std::size_t i) { return (_samples[i].place - place).SquareLength(); };
    const std::size_t nearest = FindNearestSample(_samples.size(), 24, squareTo);
    const Sample& sample = _samples[nearest];
    const Vector2 offset = place - sample.place;
    const Vector2 right{sample.forward.y, -sample.forward.x};
    return {static_cast<float>(nearest) * _spacing + Dot(offset, sample.forward), Dot(offset, right)};
}

} // namespace world
