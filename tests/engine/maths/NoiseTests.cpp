#include "engine/maths/Noise.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Noise, IsSmoothFillsItsRangeAndFitsAtThePeriod) {
    constexpr int period = 8;
    float lowest = 1.0f;
    float highest = 0.0f;
    for (int i = 0; i < 4000; ++i) {
        const Vector2 place{static_cast<float>(i % 61) * 0.131f - 4.0f, static_cast<float>(i) * 0.002f - 4.0f};
        const float value = FractalNoise(place, 4, 3, period);
        lowest = std::min(lowest, value);
        highest = std::max(highest, value);
        EXPECT_NEAR(value, FractalNoise(place + Vector2{period, -period}, 4, 3, period), 1e-4f);
        EXPECT_NEAR(value, FractalNoise(place + Vector2{0.001f, 0}, 4, 3, period), 0.02f);
    }
    EXPECT_GE(lowest, 0.0f);
    EXPECT_LT(lowest, 0.3f);
    EXPECT_LE(highest, 1.0f);
    EXPECT_GT(highest, 0.7f);
}

} // namespace
} // namespace engine
