// Roads that climb, and the mountains around them.

#include "engine/core/Workers.h"
#include "engine/maths/Maths.h"
#include "engine/maths/Noise.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace world {

using engine::Vector2;

namespace {

struct Sample {
    Vector2 place;
    float height;
};

// Even between the points of the course, and a little flatter at them, where bends are.
class Profile {
public:
    explicit Profile(const PlannedRoad& road) : _at(road.curve.GetCorners()) {
        for (const CoursePoint& point : road.road.course) {
            _heights.push_back(point.height);
        }
        _slopes.assign(_at.size(), 0.0f);
        for (std::size_t i = 1; i + 1 < _at.size(); ++i) {
            const float before = GetSlope(i), after = GetSlope(i + 1);
            _slopes[i] = before * after > 0 ? 1.7f * before * after / (before + after) : 0.0f;
        }
    }

    float At(float distance) const {
        const auto next = std::upper_bound(_at.begin(), _at.end() - 1, distance) - _at.begin();
        const auto i = static_cast<std::size_t>(std::max<std::ptrdiff_t>(1, next));
        const float length = _at[i] - _at[i - 1];
        const float t = engine::Clamp01((distance - _at[i - 1]) / length), s = 1 - t;
        return _heights[i - 1] * s * s * (1 + 2 * t) + _heights[i] * t * t * (3 - 2 * t) +
               length * s * t * (_slopes[i - 1] * s - _slopes[i] * t);
    }

private:
    float GetSlope(std::size_t i) const { return (_heights[i] - _heights[i - 1]) / (_at[i] - _at[i - 1]); }

    const std::vector<float>& _at;
    std::vector<float> _heights, _slopes;
};

// Each place lies as high as the road near it, and what lies between two stretches changes half way.
float Blend(const std::vector<Sample>& samples, Vector2 place) {
    constexpr float soft = 81.0f;
    float sum = 0, weights = 0;
    for (const Sample& sample : samples) {
        const float near = 1.0f / ((sample.place - place).SquareLength() + soft);
        const float weight = near * near * near;
        sum += weight * sample.height;
        weights += weight;
    }
    return sum / weights;
}

// Rock beside the road on the side of the mountain, and a drop on the other one.
float GetCliff(const std::vector<Sample>& samples, std::span<const Sample> road, Vector2 place) {
    constexpr float ahead = 30.0f, share = 0.6f, highest = 9.0f, last = 28.0f; // metres
    const auto squareTo = [place](const Sample& sample) { return (sample.place - place).SquareLength(); };
    const Sample& nearest = *std::ranges::min_element(road, {}, squareTo);
    const Vector2 away = place - nearest.place;
    const float distance = away.Length();
    if (distance > last || distance < 1) {
        return 0.0f;
    }
    const float beyond = Blend(samples, nearest.place + away * ((distance + ahead) / distance)) - nearest.height;
    return engine::Clamp(beyond * share, -highest, highest) * engine::SmoothStep(1, 0, (distance - 14) / (last - 14));
}

// Not on the road itself.
void AddHill(std::vector<Sample>& samples, std::size_t roadSamples, const TileHill& hill) {
    constexpr float spacing = 14.0f, room = 30.0f; // metres
    for (float z = -hill.reach; z <= hill.reach; z += spacing) {
        for (float x = -hill.reach; x <= hill.reach; x += spacing) {
            const Vector2 place = hill.place + Vector2{x, z};
            const bool isFree =
                std::all_of(samples.begin(), samples.begin() + static_cast<std::ptrdiff_t>(roadSamples),
                            [&](const Sample& each) { return engine::Distance(each.place, place) > room; });
            if (x * x + z * z <= hill.reach * hill.reach && isFree) {
                const float round = 1 - 0.45f * (x * x + z * z) / (hill.reach * hill.reach);
                samples.push_back(
                    {place, hill.height * round * (0.85f + 0.3f * engine::SmoothNoise(place * 0.03f, 3))});
            }
        }
    }
}

} // namespace

void PlanRelief(TilePlan& plan) {
    std::vector<Sample> samples;
    bool isFlat = true;
    for (const PlannedRoad& road : plan.roads) {
        const Profile profile(road);
        for (float distance = 0; distance < road.curve.GetLength(); distance += 5) {
            samples.push_back({road.curve.At(distance).place, profile.At(distance)});
            isFlat = isFlat && samples.back().height == 0;
        }
    }
    if (isFlat) {
        return;
    }
    const std::size_t roadSamples = samples.size();
    for (const TileHill& hill : plan.description.mountains) {
        AddHill(samples, roadSamples, hill);
    }
    constexpr std::size_t size = clearanceRows;
    plan.reliefs.resize(size * size);
    plan.cliffs.resize(size * size);
    engine::ParallelFor(size, 4, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first * size; i < end * size; ++i) {
            const Vector2 place{static_cast<float>(i % size) * clearanceStep - tileReach,
                                static_cast<float>(i / size) * clearanceStep - tileReach};
            plan.reliefs[i] = Blend(samples, place);
            plan.cliffs[i] = GetCliff(samples, std::span(samples).first(roadSamples), place);
        }
    });
}

} // namespace world
