#include "game/devtools/testground/roads/GeometryTesters.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/render/DebugLines.h"
#include "game/foundation/helpers/Numbers.h"
#include "game/foundation/helpers/Placing.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using foundation::GameDebug;

namespace devtools {

COMPONENT_CODE(LineIntersectionTester)
COMPONENT_CODE(DirLeftRightTesting)
COMPONENT_CODE(ApproximateTester)
COMPONENT_CODE(Vehicle_Movement)

// --- A line and a box ---

// In the box's own space, where its sides lie along the axes. A share of the way is the same in both.
bool LineSegmentIntersection::IntersectsBoxWithRotation(const LineSegment& segment, const BoxCollider& box,
                                                        Vector3& point) {
    const SceneObject& object = box.GetObject();
    const Vector3 from = object.InverseTransformPoint(segment.start) - box.GetCenter();
    const Vector3 way = object.InverseTransformPoint(segment.end) - box.GetCenter() - from;
    const Vector3 half = box.GetSize() * 0.5f;
    float enters = -infinity;
    float leaves = infinity;
    for (float Vector3::* axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        if (std::abs(way.*axis) < 1e-6f) {
            if (std::abs(from.*axis) > half.*axis) {
                return false;
            }
            continue;
        }
        const auto [near, far] =
            std::minmax({(-half.*axis - from.*axis) / way.*axis, (half.*axis - from.*axis) / way.*axis});
        enters = std::max(enters, near);
        leaves = std::min(leaves, far);
    }
    const bool isInsideForEver = std::isinf(enters); // a segment of no length
    point = segment.start + (segment.end - segment.start) * (isInsideForEver ? 0.0f : enters);
    return enters <= leaves;
}

bool LineSegmentIntersection::IsPointInLineSegment(Vector3 point, const LineSegment& segment) {
    const Vector3 way = segment.end - segment.start;
    return Dot(point - segment.start, way) >= 0.0f && Dot(point - segment.end, way) <= 0.0f;
}

std::string LineIntersectionTester::Describe() {
    _intersectionPoint = {};
    if (!LineSegmentIntersection::IntersectsBoxWithRotation(lineSegment, *boxCollider, _intersectionPoint)) {
        return "No intersection 11111"; // nor does its line, however long
    }
    return LineSegmentIntersection::IsPointInLineSegment(_intersectionPoint, lineSegment)
               ? Format("Intersection point: {0}", _intersectionPoint)
               : "No intersection";
}

void LineIntersectionTester::EachFrame() {
    const std::string now = Describe();
    if (now != _lastSaid) {
        GameDebug::Log(now);
        _lastSaid = now;
    }
    const bool isHit = now.starts_with("Intersection");
    DebugLines::Add(lineSegment.start, lineSegment.end, isHit ? Color::FromHex(0x30C050) : Color::FromHex(0xE03030));
    for (const Vector3 arm : {Vector3::Up(), Vector3::Right(), Vector3::Forward()}) {
        if (isHit) {
            DebugLines::Add(_intersectionPoint - arm * 0.5f, _intersectionPoint + arm * 0.5f, Color::FromHex(0xFFFFFF));
        }
    }
}

// --- Places ---

void DirLeftRightTesting::EachFrame() {
    const Vector3 way = (target->GetPosition() - current->GetPosition()).Normalized();
    const int side =
        foundation::DirLeftRight(current->GetForward(), way, current->GetUp(), rightGaurdValue, lefttGaurdValue);
    if (_side != side) {
        GameDebug::Log(Format("{0}", side), this);
        _side = side;
    }
}

bool ApproximateTester::IsSame() const {
    return foundation::Approximately(pointOne->GetPosition(), pointTwo->GetPosition(), tolerance);
}

void ApproximateTester::Check() const {
    if (IsSame()) {
        GameDebug::Log("Is Same Position", this);
    }
}

void Vehicle_Movement::EachFrame() {
    constexpr float speed = 5.0f; // metres a second
    GetObject().SetPosition(MoveTowards(GetObject().GetPosition(), target->GetPosition(), speed * Time::GetDelta()));
}

} // namespace devtools
