#pragma once
// VerletLine: holds two points at a distance from each other while each goes on as it moved before, so that something
// can trail behind a point that is steered. Once a frame, without gravity.

#include "engine/scene/Component.h"

namespace devtools {

class VerletPoint : public engine::Component {
    COMPONENT(VerletPoint, Component)

public:
    static constexpr float FRICTION = 0.95f; // share of a frame's way that the next one keeps

    engine::Vector3 oldPosition; // in the frame before
    bool isUpdating = false;     // once a line has it
    FIELDS(oldPosition, isUpdating)

    void SyncOldPos(); // it stands still now
    void Move();

private:
    void EachFrame();
};

class VerletLine : public engine::Component {
    COMPONENT(VerletLine, Component)

public:
    engine::Ref<VerletPoint> _point1;
    engine::Ref<VerletPoint> _point2;
    FIELDS(_point1, _point2)

    void Initialize(); // throws std::invalid_argument without both points
    void ResetLine();
    void Hold(); // brings both to their distance

    float GetLength() const { return _length; }
    engine::Vector3 GetMiddlePoint() const;
    engine::Quaternion GetRotation() const; // from the second point towards the first

    bool IsUpdating = false; // made at run time; off lets the points drift

private:
    void EachFrame();

    float _length = 0.0f; // metres
    engine::Vector3 _startPositionPoint1;
    engine::Vector3 _startPositionPoint2;
};

} // namespace devtools
