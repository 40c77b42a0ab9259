#include "engine/maths/Vector.h"

namespace engine {

static constexpr float shortest = 1e-5f; // no direction can be told from less

Vector2 Vector2::Normalized() const {
    const float length = Length();
    return length > shortest ? *this / length : Zero();
}

Vector3 Vector3::Normalized() const {
    const float length = Length();
    return length > shortest ? *this / length : Zero();
}

template <class V>
static V MoveBy(V current, V target, float step) {
    const V way = target - current;
    const float distance = way.Length();
    return distance <= step || distance == 0.0f ? target : current + way * (step / distance);
}

Vector2 MoveTowards(Vector2 current, Vector2 target, float step) { return MoveBy(current, target, step); }
Vector3 MoveTowards(Vector3 current, Vector3 target, float step) { return MoveBy(current, target, step); }

Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float deltaTime,
                   float maxSpeed) {
    if (deltaTime <= 0.0f) {
        return current;
    }
    const Vector3 way = ClampLength(current - target, maxSpeed * std::fmax(smoothTime, 0.0001f));
    const Vector3 reached = current - way + DampWay(way, velocity, smoothTime, deltaTime);
    if (Dot(target - current, reached - target) > 0.0f) {
        velocity = Vector3::Zero();
        return target;
    }
    return reached;
}

Vector3 Project(Vector3 vector, Vector3 normal) {
    const float square = normal.SquareLength();
    return square < 1e-15f ? Vector3::Zero() : normal * (Dot(vector, normal) / square);
}

Vector3 ProjectOnPlane(Vector3 vector, Vector3 normal) { return vector - Project(vector, normal); }

Vector3 ClampLength(Vector3 vector, float longest) {
    const float length = vector.Length();
    return length > longest ? vector * (longest / length) : vector;
}

float Angle(Vector3 from, Vector3 to) {
    const float lengths = std::sqrt(from.SquareLength() * to.SquareLength());
    return lengths < 1e-15f ? 0.0f : std::acos(Clamp(Dot(from, to) / lengths, -1.0f, 1.0f)) * radiansToDegrees;
}

float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) { return Angle(from, to) * Sign(Dot(axis, Cross(from, to))); }

} // namespace engine
