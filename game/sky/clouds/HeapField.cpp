/*
 * Fills a repeating square of sky with heaps of cloud, each a collection of balls. PlaceHeaps
 * tries random places, drops those that are too near another heap or in a thin part of the sky,
 * and has a heap built at each of the others from heads, a foot and knobs. One random sequence
 * with a fixed seed runs through all of it, so an added or removed draw changes all heaps that
 * follow.
 */
#include "game/sky/clouds/HeapField.h"

#include "engine/maths/Maths.h"
#include "engine/maths/Noise.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Clamp01;
using engine::Lerp;
using engine::Vector3;

namespace {

constexpr float roundTurn = 2.0f * engine::pi;

// The plan of a heap: an ellipse that lies any way round.
class Plan {
public:
    // Half a turn is enough for the direction, as an ellipse looks the same after it. Narrow heaps
    // get longer: a width of 600 adds 0.1.
    Plan(float width, WeatherRandom& random)
        : _width(width), _way(random.Range(0.0f, engine::pi)), _longer(random.Range(1.0f, 1.3f) + 60.0f / width) {}

    // `out` is a share of the heap's width.
    Vector3 At(float angle, float out) const {
        // One axis is multiplied and the other divided, so the area stays the same. With a width
        // of 1000, `out` 0.1 and `_longer` 1.25 the reaches are 125 and 80 metres.
        const float x = std::cos(angle) * out * _width * _longer, z = std::sin(angle) * out * _width / _longer;
        return {x * std::cos(_way) - z * std::sin(_way), 0, x * std::sin(_way) + z * std::cos(_way)};
    }

private:
    float _width, _way, _longer;
};

// One head that rises from the heap and leans a little: a column of balls.
void AddHead(CloudHeap& heap, Vector3 foot, Vector3 lean, float top, WeatherRandom& random) {
    const float width = heap.width;
    // The balls are 0.09 widths apart and their radius is at least 0.07 widths, so neighbours
    // overlap and the column has no gaps.
    for (float y = 0.0f; y < top; y += 0.09f * width) {
        const float share = y / top;
        const float radius = Lerp(0.18f, 0.085f, share) * width * random.Range(0.85f, 1.15f);
        // Holds the middle of the upper balls down, so that no more than 0.3 of a radius stands
        // out above `top`, apart from the 40 metres that lift all of them.
        const float height = std::min(y, top - 0.7f * radius) + 40.0f;
        heap.puffs.push_back({foot + lean * share + Vector3{0, height, 0}, radius});
    }
}

void AddHeads(CloudHeap& heap, const Plan& plan, WeatherRandom& random) {
    const float width = heap.width;
    const float height = std::min(width * random.Range(0.3f, 0.52f), 900.0f);
    const float farthest = Lerp(0.15f, 0.3f, Clamp01((width - 500.0f) / 900.0f)); // small heaps would fall apart
    // A width of 840 gives three or four more heads.
    const int others = 1 + static_cast<int>(width / 420.0f + random.NextFloat() * 2.0f);
    const auto lean = [&] { return plan.At(random.Range(0.0f, roundTurn), 0.07f); };
    // The head near the middle is the tallest: the others reach 0.85 of the height at most.
    AddHead(heap, plan.At(0.0f, 0.05f), lean(), 0.95f * height, random);
    for (int i = 0; i < others; ++i) {
        const Vector3 foot = plan.At(random.Range(0.0f, roundTurn), random.Range(0.08f, farthest));
        AddHead(heap, foot, lean(), height * random.Range(0.4f, 0.85f), random);
    }
}

// Broad and flat, without a hole in its middle.
void AddFoot(CloudHeap& heap, const Plan& plan, WeatherRandom& random) {
    constexpr int inner = 4, all = 13;
    for (int i = 0; i < all; ++i) {
        // The first four balls close the middle; the other nine go almost once round it, further
        // out.
        const Vector3 foot = plan.At(0.7f * static_cast<float>(i), i < inner ? 0.12f : random.Range(0.2f, 0.32f));
        heap.puffs.push_back(
            {foot + Vector3{0, 0.05f * heap.width + 30.0f, 0}, heap.width * random.Range(0.09f, 0.14f) + 30.0f});
    }
}

CloudHeap MakeHeap(Vector3 middle, float width, WeatherRandom& random) {
    CloudHeap heap{middle, width, {}};
    const Plan plan(width, random);
    AddHeads(heap, plan, random);
    AddFoot(heap, plan, random);
    AddKnobs(heap.puffs, random, 2, 0.45f);
    return heap;
}

} // namespace

// Large ones first, in streets, and none inside another.
std::vector<CloudHeap> PlaceHeaps(float size) {
    constexpr int tries = 900, mostHeaps = 100;
    constexpr int streets = 5; // of crowded sky, from side to side
    WeatherRandom random(4711);
    std::vector<CloudHeap> heaps;
    for (int i = 0; i < tries && heaps.size() < mostHeaps; ++i) {
        // The root lets the width fall fast at first, so only few tries are for large heaps: try
        // 105 already gives a share of 0.5 and 1330 metres. From try 420 on all are small and fill
        // the gaps.
        const float share = std::sqrt(std::min(static_cast<float>(i) / 420.0f, 1.0f));
        const float width = Lerp(2200.0f, 460.0f, share) * random.Range(0.8f, 1.15f);
        const Vector3 middle{random.NextFloat() * size, 0, random.NextFloat() * size};
        const float crowd = engine::SmoothNoise({middle.x / size * streets, middle.z / size * streets}, 3, streets);
        const bool isTaken = std::ranges::any_of(heaps, [&](const CloudHeap& other) {
            // The nearest copy of the other heap counts, across the border too: in a sky of 10000
            // metres, 9800 and 300 are 500 apart.
            const float x = std::remainder(other.middle.x - middle.x, size);
            const float z = std::remainder(other.middle.z - middle.z, size);
            return std::hypot(x, z) < 0.88f * (other.width + width);
        });
        // Below 0.25 nothing grows and above 0.6 each free place is taken; between them chance
        // decides, which softens the edges of the streets.
        if (!isTaken && crowd > random.Range(0.25f, 0.6f)) {
            heaps.push_back(MakeHeap(middle, width, random));
        }
    }
    return heaps;
}

} // namespace sky
