#pragma once
// ExtendedComponent: a component with short ways to its object's pose and to where a point lies from it. The
// interface's elements and screens derive from it.

#include "engine/scene/Component.h"

namespace foundation {

GAME_ENUM(Space, int, World, Self)

class ExtendedComponent : public engine::Component {
    COMPONENT(ExtendedComponent, Component)

public:
    using Vector3 = engine::Vector3;
    using Quaternion = engine::Quaternion;

    // --- Pose; angles in degrees ---

    Vector3 GetPosition() const { return GetObject().GetPosition(); }
    Vector3 GetEulerAngles() const { return GetObject().GetEulerAngles(); }
    Vector3 GetLocalPosition() const { return GetObject().GetLocalPosition(); }
    Vector3 GetLocalEulerAngles() const { return GetObject().GetLocalEulerAngles(); }
    Vector3 GetScale() const { return GetObject().GetLocalScale(); }
    Vector3 GetForward() const { return GetObject().GetForward(); }
    Vector3 GetRight() const { return GetObject().GetRight(); }
    Vector3 GetUp() const { return GetObject().GetUp(); }

    void SetActive(bool active) { GetObject().SetActive(active); }
    void SetTransform(Vector3 position, Vector3 rotation, Space space = Space::World);
    void SetTransform(Vector3 position, Quaternion rotation, Space space = Space::World);
    void SetPosition(Vector3 position, Space space = Space::World);
    void SetRotation(Vector3 rotation, Space space = Space::World);
    void SetRotation(Quaternion rotation, Space space = Space::World);
    void SetScale(Vector3 scale) { GetObject().SetLocalScale(scale); }
    void SetScale(float scale) { SetScale({scale, scale, scale}); }

    // At `speed` metres a second, if `direction` has the length 1.
    void Move(Vector3 direction, float speed, Space space = Space::World);
    void Rotate(Vector3 axis, float angle, Space space = Space::Self);
    // Turns a share of frame time x speed of the way.
    void LookAtSmooth(Vector3 target, float speed);
    void ClampPosition(Vector3 minBounds, Vector3 maxBounds);
    void ClampRotation(Vector3 minRotation, Vector3 maxRotation); // 0..360 degrees

    // --- Where a point of the world lies; the object's own place counts as in front and to the right ---

    float Distance(Vector3 position) const { return engine::Distance(GetPosition(), position); }
    bool IsFront(Vector3 position) const { return Dot(position) >= 0.0f; }
    bool IsBack(Vector3 position) const { return Dot(position) < 0.0f; }
    bool IsRight(Vector3 position) const { return Cross(position) >= 0.0f; }
    bool IsLeft(Vector3 position) const { return Cross(position) < 0.0f; }
    bool IsAbove(Vector3 position) const { return position.y > GetPosition().y; }
    bool IsBelow(Vector3 position) const { return position.y < GetPosition().y; }

    // How far it lies ahead, -1..1, and to the right on the ground.
    float Dot(Vector3 position) const { return engine::Dot(GetForward(), DirectionTo(position)); }
    float Cross(Vector3 position) const;

    // Between an axis of the object and the point, 0..180 degrees.
    float AngleX(Vector3 position) const { return Angle(GetRight(), position); }
    float AngleY(Vector3 position) const { return Angle(GetUp(), position); }
    float AngleZ(Vector3 position) const { return Angle(GetForward(), position); }
    float Angle(Vector3 direction, Vector3 position) const;

    // The same, below 0 when the point lies to the left, seen from above.
    float SignedAngleX(Vector3 position) const { return SignedAngle(GetRight(), position); }
    float SignedAngleY(Vector3 position) const { return SignedAngle(GetUp(), position); }
    float SignedAngleZ(Vector3 position) const { return SignedAngle(GetForward(), position); }
    float SignedAngle(Vector3 direction, Vector3 position) const;

private:
    Vector3 DirectionTo(Vector3 position) const { return (position - GetPosition()).Normalized(); }
};

} // namespace foundation
