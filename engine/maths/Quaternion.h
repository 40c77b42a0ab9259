#pragma once
// Quaternion: a rotation. Positive yaw turns right, positive pitch looks down.

#include "engine/maths/Vector.h"

namespace engine {

struct Quaternion {
    float x = 0.0f;
    float y = 0.0f;
    float z = 0.0f;
    float w = 1.0f;

    static constexpr Quaternion Identity() { return {0, 0, 0, 1}; }

    // Degrees about the x, y and z axes, applied in the order z, x, y.
    static Quaternion Euler(float x, float y, float z);
    static Quaternion Euler(Vector3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    // Turns +z to `forward`, with +y as near to `up` as possible. A zero `forward` gives no rotation.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());
    static Quaternion FromToRotation(Vector3 from, Vector3 to);

    // Degrees, each 0..360.
    Vector3 ToEuler() const;
    Quaternion Normalized() const;
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }

    constexpr Vector3 operator*(Vector3 v) const {
        const Vector3 axis{x, y, z};
        const Vector3 t = Cross(axis, v) * 2.0f;
        return v + t * w + Cross(axis, t);
    }

    RECORD(Quaternion, x, y, z, w)
};

// First b, then a.
constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

constexpr float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
constexpr bool operator==(Quaternion a, Quaternion b) { return Dot(a, b) > 0.999999f; }

// 0..180 degrees.
float Angle(Quaternion a, Quaternion b);
// Both take the shorter way and hold `share` within 0..1.
Quaternion Slerp(Quaternion a, Quaternion b, float share);
Quaternion Lerp(Quaternion a, Quaternion b, float share);
Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees);

} // namespace engine
