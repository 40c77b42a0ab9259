/*
 * Lays a smooth curve through the knots of a road and answers where a distance along it lies, and
 * which distance belongs to a place. The constructor solves a cubic spline, walks it in fine steps
 * to measure its length, and stores samples about a metre apart. Both queries then work on these
 * evenly spaced samples alone, so that a distance leads to its sample by one division.
 */
#include "game/world/builders/RoadCurve.h"

#include "game/world/builders/NearestSample.h"

#include <algorithm>

namespace world {

using engine::Vector3;

namespace {

// Second derivatives at the knots of the smoothest curve through them: its curvature has no jumps, so that a steering
// wheel hasn't either.
std::vector<Vector3> SolveCurvature(std::span<const RoadKnot> knots, std::span<const float> times) {
    // Each inner knot gives one equation that links its curvature to those of its two neighbours.
    // The first loop eliminates the earlier neighbour, the second fills in the results from the
    // back. The end knots stay at zero, so two knots give a straight line. Neighbouring knots must
    // not coincide, as their distance is a divisor.
    const std::size_t count = knots.size();
    std::vector<Vector3> curvature(count);
    std::vector<float> factors(count);
    std::vector<Vector3> rest(count);
    for (std::size_t i = 1; i + 1 < count; ++i) {
        const float before = times[i] - times[i - 1];
        const float after = times[i + 1] - times[i];
        const Vector3 bend = (knots[i + 1].position - knots[i].position) * (6 / after) -
                             (knots[i].position - knots[i - 1].position) * (6 / before);
        const float pivot = 2 * (before + after) - before * factors[i - 1];
        factors[i] = after / pivot;
        rest[i] = (bend - rest[i - 1] * before) * (1 / pivot);
    }
    for (std::size_t i = count - 1; i-- > 1;) {
        curvature[i] = rest[i] - curvature[i + 1] * factors[i];
    }
    return curvature;
}

} // namespace

RoadCurve::RoadCurve(std::span<const RoadKnot> knots) {
    std::vector<float> times{0};
    for (std::size_t i = 1; i < knots.size(); ++i) {
        times.push_back(times.back() + engine::Distance(knots[i - 1].position, knots[i].position));
    }
    const std::vector<Vector3> curvature = SolveCurvature(knots, times);

    // Fine points first, then evenly spaced samples along them.
    constexpr int pieces = 64;
    std::vector<Sample> fine;
    std::vector<float> lengths;
    for (std::size_t i = 0; i + 1 < knots.size(); ++i) {
        const float span = times[i + 1] - times[i];
        // Later spans skip piece 0, which is the last point of the span before; a repeated point
        // would make a step of no length.
        for (int piece = i == 0 ? 0 : 1; piece <= pieces; ++piece) {
            const float b = static_cast<float>(piece) / pieces;
            const float a = 1 - b;
            // The cubic terms vanish at a = 1 and at b = 1, so the curve passes exactly through
            // its knots.
            const Vector3 position =
                knots[i].position * a + knots[i + 1].position * b +
                (curvature[i] * (a * a * a - a) + curvature[i + 1] * (b * b * b - b)) * (span * span / 6);
            const float width = engine::SmoothStep(knots[i].width, knots[i + 1].width, b);
            lengths.push_back(fine.empty() ? 0 : lengths.back() + engine::Distance(fine.back().position, position));
            fine.push_back({position, {}, width});
        }
    }
    // The spacing is adjusted so that a whole number of steps ends exactly at the end: 100.4 m
    // become 100 steps of 1.004 m.
    const int steps = std::max(1, engine::RoundToInt(lengths.back()));
    _spacing = lengths.back() / static_cast<float>(steps);
    std::size_t next = 1;
    for (int step = 0; step <= steps; ++step) {
        const float distance = _spacing * static_cast<float>(step);
        // `next` only moves forward because the distances grow, so the fine points are walked
        // once.
        while (next + 1 < fine.size() && lengths[next] < distance) {
            ++next;
        }
        const float share = engine::InverseLerp(lengths[next - 1], lengths[next], distance);
        _samples.push_back({Lerp(fine[next - 1].position, fine[next].position, share),
                            {},
                            engine::Lerp(fine[next - 1].width, fine[next].width, share)});
    }
    // Needs a pass of its own, since a direction is taken from the samples on both sides.
    for (std::size_t i = 0; i < _samples.size(); ++i) {
        const Vector3 before = _samples[i == 0 ? 0 : i - 1].position;
        const Vector3 after = _samples[std::min(i + 1, _samples.size() - 1)].position;
        _samples[i].forward = (after - before).Normalized();
    }
}

RoadPoint RoadCurve::At(float distance) const {
    const float inside = engine::Clamp(distance, 0.0f, GetLength());
    // At the very end the division gives the last sample, which has no successor; the limit takes
    // the one before it, with a share of 1.
    const auto index = std::min(static_cast<std::size_t>(inside / _spacing), _samples.size() - 2);
    const float share = inside / _spacing - static_cast<float>(index);
    const Sample& a = _samples[index];
    const Sample& b = _samples[index + 1];
    RoadPoint point;
    point.forward = Lerp(a.forward, b.forward, share).Normalized();
    // The last term is zero on the road itself. On a road of 100 m, a distance of 103 lands 3 m
    // straight beyond the end, and -2 lands 2 m before the start.
    point.position = Lerp(a.position, b.position, share) + point.forward * (distance - inside);
    point.right = Cross(Vector3::Up(), point.forward).Normalized();
    point.up = Cross(point.forward, point.right);
    point.width = engine::Lerp(a.width, b.width, share);
    return point;
}

RoadCurve::Place RoadCurve::Find(Vector3 position) const {
    // Height is left out, so that a point above or below the road finds the same place.
    const auto squareTo = [&](std::size_t i) {
        const Vector3 offset = _samples[i].position - position;
        return offset.x * offset.x + offset.z * offset.z;
    };
    const std::size_t nearest = FindNearestSample(_samples.size(), 12, squareTo);
    const Sample& sample = _samples[nearest];
    const Vector3 offset{position.x - sample.position.x, 0, position.z - sample.position.z};
    const Vector3 forward = Vector3{sample.forward.x, 0, sample.forward.z}.Normalized();
    const Vector3 right = Cross(Vector3::Up(), forward);
    // The offset along the road refines the sample's own distance: sample 40 at a spacing of 1.004
    // m and 0.3 m ahead give 40.46. Off the ends the result falls below 0 or exceeds the length,
    // which At accepts.
    return {static_cast<float>(nearest) * _spacing + Dot(offset, forward), Dot(offset, right)};
}

} // namespace world
