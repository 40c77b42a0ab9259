/*
 * Lets a component move, turn and measure its own scene object without going through GetObject.
 * The overloads with Euler angles convert to a quaternion and call the others, and Space chooses
 * between local and world values. Move and LookAtSmooth advance by one frame's time, so they are
 * meant to be called once a frame.
 */
#include "game/foundation/helpers/ExtendedComponent.h"

#include "engine/core/Time.h"

namespace foundation {

using namespace engine;

COMPONENT_CODE(ExtendedComponent)

static Vector3 ClampEach(Vector3 value, Vector3 low, Vector3 high) {
    return {Clamp(value.x, low.x, high.x), Clamp(value.y, low.y, high.y), Clamp(value.z, low.z, high.z)};
}

void ExtendedComponent::SetTransform(Vector3 position, Vector3 rotation, Space space) {
    SetTransform(position, Quaternion::Euler(rotation), space);
}

void ExtendedComponent::SetTransform(Vector3 position, Quaternion rotation, Space space) {
    SetPosition(position, space);
    SetRotation(rotation, space);
}

void ExtendedComponent::SetPosition(Vector3 position, Space space) {
    if (space == Space::Self) {
        GetObject().SetLocalPosition(position);
    } else {
        GetObject().SetPosition(position);
    }
}

void ExtendedComponent::SetRotation(Vector3 rotation, Space space) { SetRotation(Quaternion::Euler(rotation), space); }

void ExtendedComponent::SetRotation(Quaternion rotation, Space space) {
    if (space == Space::Self) {
        GetObject().SetLocalRotation(rotation);
    } else {
        GetObject().SetRotation(rotation);
    }
}

void ExtendedComponent::Move(Vector3 direction, float speed, Space space) {
    // `direction` isn't normalized, so its length multiplies the speed: (0, 0, 2) at speed 3
    // covers 6 metres a second.
    const Vector3 way = direction * (speed * Time::GetDelta());
    SetPosition((space == Space::Self ? GetLocalPosition() : GetPosition()) + way, space);
}

void ExtendedComponent::Rotate(Vector3 axis, float angle, Space space) {
    const Quaternion turn = Quaternion::AngleAxis(angle, axis);
    const Quaternion current = GetObject().GetRotation();
    // The order decides whose axis is meant: the turn on the right goes about the object's own
    // axis, on the left about the world's.
    GetObject().SetRotation(space == Space::Self ? current * turn : turn * current);
}

void ExtendedComponent::LookAtSmooth(Vector3 target, float speed) {
    const Quaternion wanted = Quaternion::LookRotation(target - GetPosition());
    // Covers a share of the remaining turn, so it slows down near the target: a speed of 5 and a
    // frame of 0.02 seconds give a tenth.
    GetObject().SetRotation(Slerp(GetObject().GetRotation(), wanted, Time::GetDelta() * speed));
}

void ExtendedComponent::ClampPosition(Vector3 minBounds, Vector3 maxBounds) {
    GetObject().SetPosition(ClampEach(GetPosition(), minBounds, maxBounds));
}

void ExtendedComponent::ClampRotation(Vector3 minRotation, Vector3 maxRotation) {
    GetObject().SetEulerAngles(ClampEach(GetEulerAngles(), minRotation, maxRotation));
}

// The upward part of the cross product of forward and direction. Facing +z, a target towards +x
// gives a positive value and one towards -x a negative.
float ExtendedComponent::Cross(Vector3 position) const {
    const Vector3 forward = GetForward();
    const Vector3 direction = DirectionTo(position);
    return forward.z * direction.x - forward.x * direction.z;
}

float ExtendedComponent::Angle(Vector3 direction, Vector3 position) const {
    return engine::Angle(direction.Normalized(), DirectionTo(position));
}

// Measured about the world's up axis, so unlike Angle the sign tells the two sides apart.
float ExtendedComponent::SignedAngle(Vector3 direction, Vector3 position) const {
    return engine::SignedAngle(direction.Normalized(), DirectionTo(position), Vector3::Up());
}

} // namespace foundation
