#pragma once
// Where a line meets a box, on which side something lies, and whether two places are the same: each shown with things
// that one moves.

#include "engine/physics/Collider.h"

namespace devtools {

struct LineSegment {
    engine::Vector3 start;
    engine::Vector3 end;
    RECORD(LineSegment, start, end)
};

class LineSegmentIntersection {
public:
    // Whether the segment's line, which goes on beyond both ends, meets the box, and where it enters. The box may be
    // turned and scaled.
    static bool IntersectsBoxWithRotation(const LineSegment& segment, const engine::BoxCollider& box,
                                          engine::Vector3& point);
    // Whether the point lies between the ends, seen along the segment.
    static bool IsPointInLineSegment(engine::Vector3 point, const LineSegment& segment);
};

// Shows its line: green with a cross where it enters the box, or red.
class LineIntersectionTester : public engine::Component {
    COMPONENT(LineIntersectionTester, Component)

public:
    LineSegment lineSegment;
    engine::Ref<engine::BoxCollider> boxCollider;
    FIELDS(lineSegment, boxCollider)

    // "Intersection point: (1.00, 0.50, 2.00)", or that there is none.
    std::string Describe();

private:
    void EachFrame();

    engine::Vector3 _intersectionPoint;
    std::string _lastSaid;
};

// Says whenever its target comes to another side: 1 is right, -1 left, 0 ahead or behind.
class DirLeftRightTesting : public engine::Component {
    COMPONENT(DirLeftRightTesting, Component)

public:
    engine::Ref<engine::SceneObject> target;
    engine::Ref<engine::SceneObject> current;
    float rightGaurdValue = 0.1f;
    float lefttGaurdValue = -0.1f;
    FIELDS(target, current, rightGaurdValue, lefttGaurdValue)

    int GetSide() const { return _side.value_or(0); }

private:
    void EachFrame();

    std::optional<int> _side; // none before the first frame
};

class ApproximateTester : public engine::Component {
    COMPONENT(ApproximateTester, Component)

public:
    engine::Ref<engine::SceneObject> pointOne;
    engine::Ref<engine::SceneObject> pointTwo;
    float tolerance = 0.01f; // metres along each axis
    FIELDS(pointOne, pointTwo, tolerance)

    bool IsSame() const;
    void Check() const; // says so in the log

private:
    void WhenStarted() { Check(); }
};

// Goes straight to its target and stays there.
class Vehicle_Movement : public engine::Component {
    COMPONENT(Vehicle_Movement, Component)

public:
    engine::Ref<engine::SceneObject> target;
    FIELDS(target)

private:
    void EachFrame();
};

} // namespace devtools
