#include "game/devtools/proving/CabSuspension.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace devtools {

COMPONENT_CODE(ConfigurableJointRestPose)
COMPONENT_CODE(ShockAbsorber)

// --- Rest ---

bool ConfigurableJointRestPose::IsComplete(const char* step) const {
    if (_rigidBody && _joint) {
        return true;
    }
    foundation::GameDebug::LogError(Format("[ConfigurableJointRestPose/{0}]: {1} rigid body: {2}, joint: {3}", step,
                                           GetObject().GetName(), bool(_rigidBody), bool(_joint)));
    return false;
}

// Where the two are connected, seen from the other body. The joint works that out by itself only in the next step of
// the physics: its own value may be an empty one still.
static Vector3 FindConnectedAnchor(const ConfigurableJoint& joint) {
    if (!joint.isConnectedAnchorAutomatic) {
        return joint.connectedAnchor;
    }
    const SceneObject& own = joint.GetObject();
    const Vector3 place = own.GetPosition() + own.GetRotation() * joint.anchor;
    if (!joint.connectedBody) {
        return place;
    }
    const SceneObject& other = joint.connectedBody->GetObject();
    return other.GetRotation().Inverse() * (place - other.GetPosition());
}

void ConfigurableJointRestPose::WhenCreated() {
    _rigidBody = GetComponent<Body>();
    _joint = GetComponent<ConfigurableJoint>();
    if (!IsComplete("WhenCreated")) {
        return;
    }
    _cabLocalPos0 = GetObject().GetLocalPosition();
    _cabLocalRot0 = GetObject().GetLocalRotation();
    _anchor0 = _joint->anchor;
    _connectedAnchor0 = FindConnectedAnchor(*_joint);
    _joint->isConnectedAnchorAutomatic = false;
}

void ConfigurableJointRestPose::WhenEnabled() {
    if (!IsComplete("WhenEnabled")) {
        return;
    }
    _rigidBody->SetKinematic(true);
    GetObject().SetLocalPose(_cabLocalPos0, _cabLocalRot0);
    _joint->isConnectedAnchorAutomatic = false;
    _joint->anchor = _anchor0;
    _joint->connectedAnchor = _connectedAnchor0;
    _rigidBody->SetKinematic(false); // both switches leave it at rest
}

void ConfigurableJointLimitsData::Apply(ConfigurableJoint& joint) const {
    joint.angularXMotion = xMotion;
    joint.lowAngularXLimit.limit = lowAngularXLimit;
    joint.highAngularXLimit.limit = highAngularXLimit;
    joint.angularYMotion = yMotion;
    joint.angularYLimit.limit = angularYLimit;
    joint.angularZMotion = zMotion;
    joint.angularZLimit.limit = angularZLimit;
}

// --- Dampers ---

Vector3 ShockAbsorber::GetBezierPosition(float share) const {
    std::vector<Vector3> points;
    for (std::size_t i = 0; i < std::min<std::size_t>(_controllPoints.size(), 4); ++i) {
        points.push_back(GetObject().InverseTransformPoint(_controllPoints[i]->GetPosition()));
    }
    for (std::size_t count = points.size(); count > 1; --count) { // each round leaves one point less
        for (std::size_t i = 0; i + 1 < count; ++i) {
            points[i] += (points[i + 1] - points[i]) * share;
        }
    }
    return points.front();
}

// On the straight lines between the curve's samples.
bool ShockAbsorber::TryGetPlace(Vector3& position, Quaternion& rotation) const {
    const int last = std::max(_interpolationPoints, 2) - 1;
    const float place = Clamp01(_splineParameter) * static_cast<float>(last);
    const int first = std::min(static_cast<int>(place), last - 1);
    const Vector3 from = GetBezierPosition(static_cast<float>(first) / static_cast<float>(last));
    const Vector3 to = GetBezierPosition(static_cast<float>(first + 1) / static_cast<float>(last));
    if ((to - from).Length() <= 1e-5f) {
        return false;
    }
    const SceneObject& object = GetObject();
    position = object.TransformPoint(Lerp(from, to, place - static_cast<float>(first))) +
               object.GetRotation() * _positionOffset;
    rotation = Quaternion::LookRotation(object.TransformVector(to - from)) * Quaternion::Euler(_rotationOffset);
    return true;
}

void ShockAbsorber::Initialize() {
    Vector3 position;
    Quaternion rotation;
    if (_controllPoints.size() >= 2 && TryGetPlace(position, rotation)) {
        GetObject().SetPose(position, rotation);
    }
}

void ShockAbsorber::UpdateComponent(float seconds) {
    Vector3 position;
    Quaternion rotation;
    if (_controllPoints.size() >= 2 && TryGetPlace(position, rotation)) {
        GetObject().SetPose(position, Slerp(GetObject().GetRotation(), rotation, Clamp01(seconds / _smoothTime)));
    }
}

void ShockAbsorber::EachFrame() { UpdateComponent(Time::GetDelta()); }

} // namespace devtools
