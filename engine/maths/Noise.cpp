/*
 * Makes repeatable noise by blending hashed values at the corners of a grid. FractalNoise sums
 * layers of SmoothNoise, which takes four corners from HashNoise. No state is kept, so the result
 * depends on the arguments alone.
 */
#include "engine/maths/Noise.h"

namespace engine {

namespace {

int WrapInto(int value, int period) {
    if (period <= 0) {
        return value;
    }
    // The remainder takes the sign of the value: -1 % 4 is -1, which has to become 3.
    const int rest = value % period;
    return rest < 0 ? rest + period : rest;
}

} // namespace

float HashNoise(int x, int y, std::uint32_t seed) {
    // Unsigned numbers wrap on overflow, which would be undefined for int.
    std::uint32_t hash =
        static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u + seed * 2246822519u;
    hash = (hash ^ hash >> 13) * 1274126177u;
    hash ^= hash >> 16;
    // A float holds 24 bits exactly, so both 0 and 1 can be reached.
    return static_cast<float>(hash & 0xFFFFFF) / static_cast<float>(0xFFFFFF);
}

float SmoothNoise(Vector2 place, std::uint32_t seed, int period) {
    const float cellX = std::floor(place.x);
    const float cellY = std::floor(place.y);
    // The smoothed share has no slope at either end, so neighbouring cells meet without a crease.
    const float shareX = SmoothStep(0, 1, place.x - cellX);
    const float shareY = SmoothStep(0, 1, place.y - cellY);
    const int left = WrapInto(static_cast<int>(cellX), period);
    const int right = WrapInto(static_cast<int>(cellX) + 1, period);
    const int bottom = WrapInto(static_cast<int>(cellY), period);
    const int top = WrapInto(static_cast<int>(cellY) + 1, period);
    return LerpUnclamped(LerpUnclamped(HashNoise(left, bottom, seed), HashNoise(right, bottom, seed), shareX),
                         LerpUnclamped(HashNoise(left, top, seed), HashNoise(right, top, seed), shareX), shareY);
}

float FractalNoise(Vector2 place, int octaves, std::uint32_t seed, int period) {
    float sum = 0.0f;
    float strength = 1.0f;
    float total = 0.0f;
    for (int octave = 0; octave < octaves; ++octave) {
        sum += SmoothNoise(place, seed + static_cast<std::uint32_t>(octave), period) * strength;
        total += strength;
        strength *= 0.5f;
        place = place * 2.0f;
        // Place and period double together, so each layer repeats over the same original distance.
        period *= 2;
    }
    // Dividing by the summed strengths, 1.75 for three octaves, keeps the result within 0..1.
    return total > 0 ? sum / total : 0.0f;
}

} // namespace engine
