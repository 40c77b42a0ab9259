#pragma once
// Lines and plates as developers try them out: a line that grows along a curve, a rope that follows a target, and a
// plate on the driver's map.

#include "engine/maths/Spline.h"
#include "engine/render/Ribbon.h"
#include "game/devtools/proving/VerletLine.h"

#include <vector>

namespace devtools {

// A band that grows along a curve, a step each frame.
class DrawLineOverTime : public engine::Component {
    COMPONENT(DrawLineOverTime, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Ribbon>;

    engine::Event<> OnDrawComplete;
    FIELDS(OnDrawComplete)

    void Initialize(engine::Spline path); // ends the line that is being drawn
    bool IsDrawing() const { return static_cast<bool>(_drawing); }

private:
    engine::Routine Draw(engine::Spline path);

    engine::RoutineRef _drawing;
};

// Two points at a fixed distance: the first one drives towards a target, the other one trails behind it.
class VerletLineTesting : public engine::Component {
    COMPONENT(VerletLineTesting, Component)

public:
    engine::Ref<VerletLine> _verletLine;
    engine::Ref<VerletLine> _verletLine2;           // a second one behind it, or none
    engine::Ref<VerletPoint> _point1;               // that is steered
    float speed = 1.0f;                             // metres a second
    engine::Ref<engine::SceneObject> bodyTransform; // what one sees of each line
    engine::Ref<engine::SceneObject> bodyTransform2;
    engine::Ref<engine::SceneObject> target;
    float rotationSpeedMin = 1.0f; // a second, for a target straight ahead
    float rotationSpeedMax = 10.0f;
    FIELDS(_verletLine, _verletLine2, _point1, speed, bodyTransform, bodyTransform2, target, rotationSpeedMin,
           rotationSpeedMax)

    float GetMaxRotation() const; // degrees a second

private:
    engine::Routine WhenStarted();
    void Steer();
};

// A flat plate of `size` metres over its target, seen only on the driver's map.
class GPSBuildingPlaneTesting : public engine::Component {
    COMPONENT(GPSBuildingPlaneTesting, Component)

public:
    engine::Ref<engine::SceneObject> targetTransform;
    engine::Vector2 size{20.0f, 20.0f}; // x and z
    bool isUpdate = true;               // off keeps the last size
    FIELDS(targetTransform, size, isUpdate)

private:
    void WhenStarted();
    void EachFrame();

    std::shared_ptr<engine::Mesh> _mesh;
    engine::Vector2 _shownSize;
};

} // namespace devtools
