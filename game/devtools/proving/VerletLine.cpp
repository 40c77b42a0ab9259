#include "game/devtools/proving/VerletLine.h"

#include <stdexcept>

using namespace engine;

namespace devtools {

COMPONENT_CODE(VerletPoint)
COMPONENT_CODE(VerletLine)

void VerletPoint::SyncOldPos() { oldPosition = GetObject().GetPosition(); }

void VerletPoint::Move() {
    const Vector3 now = GetObject().GetPosition();
    GetObject().SetPosition(now + (now - oldPosition) * FRICTION);
    oldPosition = now;
}

void VerletPoint::EachFrame() {
    if (isUpdating) {
        Move();
    }
}

void VerletLine::Initialize() {
    if (!_point1 || !_point2) {
        throw std::invalid_argument("point1 or point2 is null");
    }
    IsUpdating = _point1->isUpdating = _point2->isUpdating = true;
    _length = Distance(_point1->GetObject().GetPosition(), _point2->GetObject().GetPosition());
    _startPositionPoint1 = _point1->GetObject().GetLocalPosition();
    _startPositionPoint2 = _point2->GetObject().GetLocalPosition();
    _point1->SyncOldPos();
    _point2->SyncOldPos();
}

void VerletLine::Hold() {
    SceneObject& first = _point1->GetObject();
    SceneObject& second = _point2->GetObject();
    const Vector3 way = second.GetPosition() - first.GetPosition();
    const float length = way.Length();
    if (length < 1e-5f) {
        return; // neither side is the right one
    }
    const Vector3 correction = way * ((_length - length) / length * 0.5f);
    first.SetPosition(first.GetPosition() - correction);
    second.SetPosition(second.GetPosition() + correction);
}

void VerletLine::EachFrame() {
    if (IsUpdating) {
        Hold();
    }
}

void VerletLine::ResetLine() {
    for (const auto& [point, start] : {std::pair{_point1, _startPositionPoint1}, {_point2, _startPositionPoint2}}) {
        point->GetObject().SetLocalPosition(start);
        point->GetObject().SetRotation(GetObject().GetRotation());
        point->SyncOldPos();
    }
}

Vector3 VerletLine::GetMiddlePoint() const {
    return (_point1->GetObject().GetPosition() + _point2->GetObject().GetPosition()) * 0.5f;
}

Quaternion VerletLine::GetRotation() const {
    return Quaternion::LookRotation(_point1->GetObject().GetPosition() - _point2->GetObject().GetPosition());
}

} // namespace devtools
