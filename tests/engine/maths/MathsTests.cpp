#include "engine/core/Random.h"
#include "engine/maths/Color.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Shapes.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

TEST(Maths, RoundsHalvesToEvenAndHoldsWhatNoIntCan) {
    EXPECT_EQ(RoundToInt(0.5), 0);
    EXPECT_EQ(RoundToInt(1.5), 2);
    EXPECT_EQ(RoundToInt(-2.5), -2);
    EXPECT_EQ(RoundToInt(1e300), std::numeric_limits<int>::max());
    EXPECT_EQ(FloorToInt(-HUGE_VAL), std::numeric_limits<int>::min());
    EXPECT_EQ(RoundToInt(std::nan("")), 0);
    EXPECT_EQ(Clamp(5, 10, 0), 10); // limits in the wrong order are no trap
}

TEST(Maths, AnglesGoTheShortWay) {
    EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
    EXPECT_FLOAT_EQ(LerpAngle(350, 10, 0.5f), 360);
    EXPECT_FLOAT_EQ(Repeat(-30, 360), 330);
    EXPECT_FLOAT_EQ(PingPong(2.5f, 2), 1.5f);
}

TEST(Maths, SmoothDampArrivesWithoutOvershoot) {
    float value = 0;
    float velocity = 0;
    for (int i = 0; i < 200; ++i) {
        const float next = SmoothDamp(value, 10, velocity, 0.3f, 1.0f / 60);
        ASSERT_GE(next, value);
        ASSERT_LE(next, 10);
        value = next;
    }
    EXPECT_NEAR(value, 10, 0.001f);
}

TEST(Vector, NormalisesTinyOnesToZeroAndIsLeftHanded) {
    EXPECT_EQ(Vector3(1e-6f, 0, 0).Normalized().x, 0);
    EXPECT_TRUE(Cross(Vector3::Up(), Vector3::Forward()) == Vector3::Right());
    EXPECT_FLOAT_EQ(SignedAngle(Vector3::Forward(), Vector3::Right(), Vector3::Up()), 90);
    EXPECT_TRUE(Vector3(0, 0, 0) == Vector3(0, 0, 9e-6f));
    EXPECT_FALSE(Vector3(0, 0, 0) == Vector3(0, 0, 2e-5f));
}

TEST(Quaternion, PositiveYawTurnsRightAndPitchLooksDown) {
    EXPECT_TRUE(Quaternion::Euler(0, 90, 0) * Vector3::Forward() == Vector3::Right());
    EXPECT_TRUE(Quaternion::Euler(90, 0, 0) * Vector3::Forward() == Vector3::Down());
    EXPECT_TRUE(Quaternion::LookRotation({1, 0, 1}) == Quaternion::Euler(0, 45, 0));
    Random random(3);
    for (int i = 0; i < 200; ++i) {
        const Quaternion q = Quaternion::AngleAxis(random.Range(-180.0f, 180.0f), random.OnUnitSphere());
        const Quaternion back = Quaternion::Euler(q.ToEuler());
        ASSERT_GT(std::abs(Dot(q, back)), 0.99999f);
        const Quaternion look = Quaternion::LookRotation(q * Vector3::Forward(), q * Vector3::Up());
        ASSERT_GT(std::abs(Dot(q, look)), 0.99999f);
    }
    const Vector3 straightDown = Quaternion::Euler(90, 30, 0).ToEuler();
    EXPECT_NEAR(straightDown.x, 90, 0.1f);
    EXPECT_NEAR(straightDown.y, 30, 0.1f);
    EXPECT_NEAR(Angle(Quaternion::Identity(), RotateTowards({}, Quaternion::Euler(0, 90, 0), 30)), 30, 0.01f);
}

TEST(Matrix, InvertsWhatItDoes) {
    const Matrix4x4 matrix = Matrix4x4::Trs({1, 2, 3}, Quaternion::Euler(20, 40, 60), {1, 2, 0.5f});
    const Matrix4x4 product = matrix * matrix.Inverse();
    for (int i = 0; i < 16; ++i) {
        EXPECT_NEAR(product.m[static_cast<std::size_t>(i)], i % 5 == 0 ? 1 : 0, 1e-5f);
    }
    EXPECT_EQ(Matrix4x4::Trs({}, {}, {1, 0, 1}).Inverse().m[0], 0);
    const Bounds turned =
        Bounds{{0, 0, 0}, {1, 1, 4}}.Transformed(Matrix4x4::Trs({}, Quaternion::Euler(0, 90, 0), {1, 1, 1}));
    EXPECT_TRUE(turned.extents == Vector3(4, 1, 1));
}

TEST(Curve, PassesItsKeysAndHoldsOutside) {
    const Curve curve = Curve::EaseInOut(0, 0, 2, 10);
    EXPECT_FLOAT_EQ(curve.Evaluate(-1), 0);
    EXPECT_FLOAT_EQ(curve.Evaluate(1), 5);
    EXPECT_FLOAT_EQ(curve.Evaluate(3), 10);
    EXPECT_FLOAT_EQ(Curve::Linear(0, 1, 4, 3).Evaluate(1), 1.5f);
    const Curve steps{{{0, 1, 0, infinity}, {1, 2, infinity, 0}}};
    EXPECT_FLOAT_EQ(steps.Evaluate(0.9f), 1);
}

TEST(Color, ReadsAndConverts) {
    Color color;
    EXPECT_TRUE(Color::TryParse("#FF8000", color));
    EXPECT_EQ(color.ToHtmlRgba(), "FF8000FF");
    EXPECT_TRUE(Color::TryParse("Yellow", color));
    EXPECT_FALSE(Color::TryParse("#FF80", color) && color.a > 0.1f);
    EXPECT_FALSE(Color::TryParse("#12345G", color));
    float hue = 0, saturation = 0, value = 0;
    Color::FromHex(0x3366CC).ToHsv(hue, saturation, value);
    EXPECT_EQ(Color::FromHsv(hue, saturation, value).ToHtmlRgb(), "3366CC");
    EXPECT_NEAR(Color(0.5f, 0.5f, 0.5f).ToLinear().ToSrgb().r, 0.5f, 1e-5f);
}

TEST(Random, KeepsItsLimitsAndRepeatsItself) {
    Random random(42);
    const Random::State state = random.GetState();
    bool sawLowest = false;
    bool sawHighest = false;
    for (int i = 0; i < 2000; ++i) {
        const int value = random.Range(3, 7);
        ASSERT_TRUE(value >= 3 && value < 7);
        sawLowest |= value == 3;
        sawHighest |= value == 6;
        const int down = random.Range(-46, -338);
        ASSERT_TRUE(down <= -46 && down > -338);
        ASSERT_LE(random.InsideUnitSphere().Length(), 1.0001f);
    }
    EXPECT_TRUE(sawLowest && sawHighest);
    EXPECT_EQ(random.Range(5, 5), 5);
    random.SetState(state);
    const float first = random.Value();
    EXPECT_EQ(first, Random(42).Value());
    random.SetState(state);
    EXPECT_FALSE(random.Chance(0));
    EXPECT_TRUE(random.Chance(1));
    EXPECT_EQ(random.Value(), first); // the sure ones drew nothing
}
