#include "engine/maths/Color.h"
#include "engine/maths/Curve.h"
#include "engine/maths/RandomPoints.h"
#include "engine/maths/Shapes.h"
#include "engine/maths/Spline.h"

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

    for (const float push : {5.0f, -5.0f}) { // away from its goal, to either side
        velocity = push;
        EXPECT_GT(SmoothDamp(10, 10, velocity, 0.3f, 1.0f / 60) * push, 10 * push);
    }
    Vector3 speed;
    EXPECT_TRUE(SmoothDamp({0, 0, 0}, {0, 0, 8}, speed, 0.3f, 1.0f, 2.0f).z < 2.0f);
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
        const Quaternion q = Quaternion::AngleAxis(random.Range(-180.0f, 180.0f), OnUnitSphere(random));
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

TEST(Shapes, TheSixPlanesOfAViewPointInwards) {
    // A square view along +z, 90 degrees wide, from 1 m to 100 m.
    const Matrix4x4 worldToClip{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 101 / 99.0f, 1, 0, 0, -200 / 99.0f, 0}};
    const auto planes = GetFrustumPlanes(worldToClip);
    const Vector3 beyond[] = {{-12, 0, 10}, {12, 0, 10}, {0, -12, 10}, {0, 12, 10}, {0, 0, 0.5f}, {0, 0, 102}};
    for (std::size_t plane = 0; plane < 6; ++plane) {
        for (std::size_t point = 0; point < 6; ++point) {
            EXPECT_EQ(planes[plane].GetDistanceTo(beyond[point]) < 0, plane == point) << plane << " " << point;
        }
        EXPECT_FALSE(IsBoxInside(planes, {beyond[plane], {0.1f, 0.1f, 0.1f}}));
        EXPECT_TRUE(IsBoxInside(planes, {beyond[plane], {3, 3, 3}}));
    }
    EXPECT_NEAR(planes[4].GetDistanceTo({0, 0, 3}), 2, 1e-4f);

    float distance = 0;
    EXPECT_TRUE(Plane::Through({0, 2, 0}, Vector3::Up()).Raycast({{0, 5, 0}, Vector3::Down()}, distance));
    EXPECT_FLOAT_EQ(distance, 3);
    EXPECT_FALSE(Plane::Through({0, 2, 0}, Vector3::Up()).Raycast({{0, 5, 0}, Vector3::Forward()}, distance));
}

TEST(Spline, IsMeasuredAlongItsWay) {
    const Spline line({{0, 0, 0}, {0, 0, 10}, {0, 0, 40}});
    EXPECT_NEAR(line.GetLength(), 40, 0.01f);
    EXPECT_NEAR(line.GetAtDistance(25).position.z, 25, 0.1f);
    EXPECT_TRUE(line.GetAtDistance(99).position == Vector3(0, 0, 40));
    EXPECT_NEAR(line.GetNearestDistance({3, 0, 17}), 17, 0.05f);

    const Spline round({{10, 0, 0}, {0, 0, 10}, {-10, 0, 0}, {0, 0, -10}}, true);
    EXPECT_TRUE(round.GetAtShare(1).position == Vector3(10, 0, 0));
    EXPECT_NEAR(round.GetLength(), 2 * pi * 10, 4); // a little less than the circle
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
    EXPECT_TRUE(Color::TryParse("f80", color));
    EXPECT_EQ(color.ToHtmlRgb(), "FF8800");
    EXPECT_FALSE(Color::TryParse("#12345G", color));
    float hue = 0, saturation = 0, value = 0;
    Color::FromHex(0x3366CC).ToHsv(hue, saturation, value);
    EXPECT_EQ(Color::FromHsv(hue, saturation, value).ToHtmlRgb(), "3366CC");
    EXPECT_EQ(Color::FromHsv(-0.25f, 1, 1).ToHtmlRgb(), Color::FromHsv(0.75f, 1, 1).ToHtmlRgb());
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
        ASSERT_LE(InsideUnitSphere(random).Length(), 1.0001f);
        const float share = random.Range(0.1f, 0.7f);
        ASSERT_TRUE(share >= 0.1f && share <= 0.7f);
    }
    EXPECT_TRUE(sawLowest && sawHighest);
    EXPECT_EQ(random.Range(5, 5), 5);
    constexpr int highest = std::numeric_limits<int>::max();
    EXPECT_EQ(random.Range(highest, highest - 1), highest);
    random.SetState(state);
    const float first = random.Value();
    EXPECT_EQ(first, Random(42).Value());
    random.SetState(state);
    EXPECT_FALSE(random.Chance(0));
    EXPECT_TRUE(random.Chance(1));
    EXPECT_EQ(random.Value(), first); // the sure ones drew nothing
}
