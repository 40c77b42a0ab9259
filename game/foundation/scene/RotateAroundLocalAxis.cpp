#include "game/foundation/scene/RotateAroundLocalAxis.h"

#include "engine/core/Time.h"

namespace foundation {

using engine::Quaternion;
using engine::Vector3;

COMPONENT_CODE(RotateAroundLocalAxis)
COMPONENT_CODE(LookAt)

namespace {

Vector3 GetDirection(LocalAxis axis) {
    switch (axis) {
    case LocalAxis::forward:
        return Vector3::Forward();
    case LocalAxis::backward:
        return Vector3::Back();
    case LocalAxis::right:
        return Vector3::Right();
    case LocalAxis::left:
        return Vector3::Left();
    case LocalAxis::up:
        return Vector3::Up();
    case LocalAxis::down:
        break;
    }
    return Vector3::Down();
}

} // namespace

void RotateAroundLocalAxis::WhenEnabled() {
    _axis = GetObject().TransformDirection(GetDirection(localAxisToRotateAround));
    Turn(offset);
}

void RotateAroundLocalAxis::EachFrame() { Turn(speed * engine::Time::GetDelta() * 30.0f); }

void RotateAroundLocalAxis::Turn(float degrees) {
    GetObject().SetRotation(Quaternion::AngleAxis(degrees, _axis) * GetObject().GetRotation());
}

void LookAt::EachFrame() {
    if (lookAtTransform) {
        GetObject().LookAt(lookAtTransform->GetPosition());
    }
}

} // namespace foundation
