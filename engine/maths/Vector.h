#pragma once
// Vectors of two, three and four single-precision numbers. Axes: x right, y up, z forward, left-handed; metres.

#include "engine/core/Fields.h"
#include "engine/maths/Maths.h"

namespace engine {

struct Vector2 {
    float x = 0.0f;
    float y = 0.0f;

    static constexpr Vector2 Zero() { return {0, 0}; }
    static constexpr Vector2 One() { return {1, 1}; }
    static constexpr Vector2 Up() { return {0, 1}; }
    static constexpr Vector2 Right() { return {1, 0}; }
    constexpr float SquareLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SquareLength()); }

    // Zero for vectors shorter than 1e-5.
    Vector2 Normalized() const;
    constexpr float operator[](int axis) const { return axis == 0 ? x : y; }
    constexpr float& operator[](int axis) { return axis == 0 ? x : y; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = {x + o.x, y + o.y}; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = {x - o.x, y - o.y}; }
    constexpr Vector2& operator*=(float f) { return *this = {x * f, y * f}; }

    RECORD(Vector2, x, y)
};

struct Vector3 {
    float x = 0.0f;
    float y = 0.0f;
    float z = 0.0f;

    static constexpr Vector3 Zero() { return {0, 0, 0}; }
    static constexpr Vector3 One() { return {1, 1, 1}; }
    static constexpr Vector3 Right() { return {1, 0, 0}; }
    static constexpr Vector3 Left() { return {-1, 0, 0}; }
    static constexpr Vector3 Up() { return {0, 1, 0}; }
    static constexpr Vector3 Down() { return {0, -1, 0}; }
    static constexpr Vector3 Forward() { return {0, 0, 1}; }
    static constexpr Vector3 Back() { return {0, 0, -1}; }
    constexpr float SquareLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SquareLength()); }

    // Zero for vectors shorter than 1e-5.
    Vector3 Normalized() const;
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr Vector3& operator+=(Vector3 o) { return *this = {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3& operator-=(Vector3 o) { return *this = {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3& operator*=(float f) { return *this = {x * f, y * f, z * f}; }

    RECORD(Vector3, x, y, z)
};

struct Vector4 {
    float x = 0.0f;
    float y = 0.0f;
    float z = 0.0f;
    float w = 0.0f;

    constexpr bool operator==(const Vector4&) const = default;

    RECORD(Vector4, x, y, z, w)
};

constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
constexpr Vector2 operator*(Vector2 a, float f) { return {a.x * f, a.y * f}; }
constexpr Vector2 operator*(float f, Vector2 a) { return a * f; }
constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vector2 operator/(Vector2 a, float f) { return {a.x / f, a.y / f}; }

constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vector3 operator-(Vector3 a) { return {-a.x, -a.y, -a.z}; }
constexpr Vector3 operator*(Vector3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
constexpr Vector3 operator*(float f, Vector3 a) { return a * f; }

// Axis by axis.
constexpr Vector3 operator*(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr Vector3 operator/(Vector3 a, float f) { return {a.x / f, a.y / f, a.z / f}; }

// Positions count as equal when they are less than 0.01 mm apart.
constexpr bool operator==(Vector2 a, Vector2 b) { return (a - b).SquareLength() < 9.9999994e-11f; }
constexpr bool operator==(Vector3 a, Vector3 b) { return (a - b).SquareLength() < 9.9999994e-11f; }

// Equal to the last digit: for whoever looks for changes.
constexpr bool AreSame(Vector2 a, Vector2 b) { return a.x == b.x && a.y == b.y; }
constexpr bool AreSame(Vector3 a, Vector3 b) { return a.x == b.x && a.y == b.y && a.z == b.z; }

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

// Left-handed like the axes: Cross(up, forward) is right.
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }

constexpr Vector2 Lerp(Vector2 a, Vector2 b, float share) { return a + (b - a) * Clamp01(share); }
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float share) { return a + (b - a) * Clamp01(share); }

constexpr Vector3 Min(Vector3 a, Vector3 b) {
    return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z};
}

constexpr Vector3 Max(Vector3 a, Vector3 b) {
    return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z};
}

Vector2 MoveTowards(Vector2 current, Vector2 target, float step);
Vector3 MoveTowards(Vector3 current, Vector3 target, float step);
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float deltaTime,
                   float maxSpeed = infinity);

inline bool IsFinite(Vector3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

// The part of `vector` along `normal`, and what is left without it.
Vector3 Project(Vector3 vector, Vector3 normal);
Vector3 ProjectOnPlane(Vector3 vector, Vector3 normal);
Vector3 ClampLength(Vector3 vector, float longest);

// 0..180 degrees.
float Angle(Vector3 from, Vector3 to);
// -180..180 degrees; above 0 when `to` lies clockwise of `from`, seen against `axis`: to the right for the up axis.
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);

} // namespace engine
