#include "game/devtools/proving/ConfigurableJointRestPose.h"

#include "engine/core/Format.h"
#include "game/foundation/logging/GameDebug.h"

using namespace engine;

namespace devtools {

COMPONENT_CODE(ConfigurableJointRestPose)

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

} // namespace devtools
