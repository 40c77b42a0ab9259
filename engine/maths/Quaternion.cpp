/*
 * Makes rotations from angles, axes and directions, reads them back as angles, and blends between
 * them. Most of the code relies on unit quaternions, so the builders and Mix return normalized
 * ones. A quaternion and its negative are the same rotation, which is why the comparisons and
 * blends look at the sign of Dot. Directions or axes without length give the identity instead of a
 * division by zero.
 */
#include "engine/maths/Quaternion.h"

namespace engine {

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    const Vector3 unit = axis.Normalized();
    if (unit.SquareLength() == 0.0f) {
        return Identity();
    }
    // Rotating a vector applies the quaternion on both sides, so it stores half the angle: 90
    // degrees about +y gives y and w of about 0.707.
    const float half = degrees * degreesToRadians * 0.5f;
    const Vector3 v = unit * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::Euler(float x, float y, float z) {
    const auto about = [](float degrees, Vector3 axis) { return AngleAxis(degrees, axis); };
    // The right factor acts first, so this is z, then x, then y. ToEuler is derived from this very
    // order, and the two have to change together.
    return about(y, Vector3::Up()) * about(x, Vector3::Right()) * about(z, Vector3::Forward());
}

Vector3 Quaternion::ToEuler() const {
    const Quaternion q = Normalized();
    // Rounding can push the sine slightly past 1, where asin gives NaN.
    const float sinPitch = Clamp(2.0f * (q.w * q.x - q.y * q.z), -1.0f, 1.0f);
    Vector3 degrees;
    if (std::abs(sinPitch) > 0.999999f) { // straight up or down: yaw and roll are the same turn
        // The whole turn goes into yaw, and roll is set to 0.
        degrees = {std::copysign(90.0f, sinPitch), 2.0f * std::atan2(q.y, q.w) * radiansToDegrees, 0.0f};
    } else {
        degrees.x = std::asin(sinPitch) * radiansToDegrees;
        degrees.y =
            std::atan2(2.0f * (q.w * q.y + q.x * q.z), 1.0f - 2.0f * (q.x * q.x + q.y * q.y)) * radiansToDegrees;
        degrees.z =
            std::atan2(2.0f * (q.w * q.z + q.x * q.y), 1.0f - 2.0f * (q.x * q.x + q.z * q.z)) * radiansToDegrees;
    }
    const auto positive = [](float angle) { return angle < 0.0f ? angle + 360.0f : angle; };
    return {positive(degrees.x), positive(degrees.y), positive(degrees.z)};
}

// The rotation that turns the axes to these, which stand upright on each other.
static Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
    // The trace of a rotation is 4w² - 1. While it is positive, w is large enough to divide by;
    // otherwise the largest diagonal entry picks the component to start from. Half a turn about y
    // has the diagonal -1, 1, -1, so s is 4 and y is 1.
    const float trace = right.x + up.y + forward.z;
    if (trace > 0.0f) {
        const float s = std::sqrt(trace + 1.0f) * 2.0f;
        return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, 0.25f * s};
    }
    if (right.x > up.y && right.x > forward.z) {
        const float s = std::sqrt(1.0f + right.x - up.y - forward.z) * 2.0f;
        return {0.25f * s, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    }
    if (up.y > forward.z) {
        const float s = std::sqrt(1.0f + up.y - right.x - forward.z) * 2.0f;
        return {(up.x + right.y) / s, 0.25f * s, (forward.y + up.z) / s, (forward.x - right.z) / s};
    }
    const float s = std::sqrt(1.0f + forward.z - right.x - up.y) * 2.0f;
    return {(forward.x + right.z) / s, (forward.y + up.z) / s, 0.25f * s, (right.y - up.x) / s};
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    const Vector3 ahead = forward.Normalized();
    if (ahead.SquareLength() == 0.0f) {
        return Identity();
    }
    const Vector3 right = Cross(up, ahead).Normalized();
    if (right.SquareLength() == 0.0f) { // looking along `up`
        return FromToRotation(Vector3::Forward(), ahead);
    }
    // The up axis is computed anew, because the given `up` need not stand upright on `ahead`.
    return FromAxes(right, Cross(ahead, right), ahead);
}

Quaternion Quaternion::FromToRotation(Vector3 from, Vector3 to) {
    const Vector3 a = from.Normalized();
    const Vector3 b = to.Normalized();
    const float cosine = Dot(a, b);
    // For opposite directions the cross product and 1 + cosine both approach 0, which leaves
    // nothing to normalize.
    if (cosine < -0.999999f) { // half a turn, about any axis that stands upright on it
        // The helper axis must not lie along a, or the cross product would vanish; x serves unless
        // a is already close to it.
        const Vector3 axis = Cross(std::abs(a.x) < 0.9f ? Vector3::Right() : Vector3::Up(), a);
        return AngleAxis(180.0f, axis);
    }
    const Vector3 axis = Cross(a, b);
    // The cross product has the length sin(angle), and sin(angle) to 1 + cos(angle) is as sin to
    // cos of the half angle. Normalizing therefore halves the angle without any trigonometry.
    return Quaternion{axis.x, axis.y, axis.z, 1.0f + cosine}.Normalized();
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    return length > 1e-15f ? Quaternion{x / length, y / length, z / length, w / length} : Identity();
}

float Angle(Quaternion a, Quaternion b) {
    const float cosine = std::abs(Dot(a, b));
    // This also keeps rounded values above 1 from acos. Turns below about 0.16 degrees count as 0.
    return cosine > 0.999999f ? 0.0f : std::acos(cosine) * 2.0f * radiansToDegrees;
}

static Quaternion Mix(Quaternion a, float shareOfA, Quaternion b, float shareOfB) {
    return Quaternion{a.x * shareOfA + b.x * shareOfB, a.y * shareOfA + b.y * shareOfB, a.z * shareOfA + b.z * shareOfB,
                      a.w * shareOfA + b.w * shareOfB}
        .Normalized();
}

Quaternion Lerp(Quaternion a, Quaternion b, float share) {
    const float t = Clamp01(share);
    // Negating the share of b blends towards its equal on the nearer side, which gives the shorter
    // way.
    return Mix(a, 1.0f - t, b, Dot(a, b) < 0.0f ? -t : t);
}

Quaternion Slerp(Quaternion a, Quaternion b, float share) {
    const float t = Clamp01(share);
    const float cosine = std::abs(Dot(a, b));
    // For nearly equal rotations the sine below approaches 0, and the straight blend is as good.
    if (cosine > 0.9995f) {
        return Lerp(a, b, t);
    }
    const float angle = std::acos(cosine);
    const float sine = std::sin(angle);
    const float shareOfB = std::sin(t * angle) / sine;
    return Mix(a, std::sin((1.0f - t) * angle) / sine, b, Dot(a, b) < 0.0f ? -shareOfB : shareOfB);
}

Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees) {
    const float angle = Angle(from, to);
    // Arriving returns `to` itself, so repeated calls end exactly there. Negative degrees give a
    // share below 0, which Slerp holds at 0, so `from` stays.
    return angle <= degrees || angle == 0.0f ? to : Slerp(from, to, degrees / angle);
}

} // namespace engine
