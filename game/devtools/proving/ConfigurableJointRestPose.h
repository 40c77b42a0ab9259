#pragma once
// A bus body that is a rigid body of its own and rocks on the chassis, held by a joint.

#include "engine/physics/Joint.h"

namespace devtools {

// Puts the body back to its place each time it is switched on, at rest.
class ConfigurableJointRestPose : public engine::Component {
    COMPONENT(ConfigurableJointRestPose, Component)

private:
    void WhenCreated();
    void WhenEnabled();
    bool IsComplete(const char* step) const;

    engine::Ref<engine::Body> _rigidBody;
    engine::Ref<engine::ConfigurableJoint> _joint;
    engine::Vector3 _cabLocalPos0;
    engine::Quaternion _cabLocalRot0;
    engine::Vector3 _anchor0;
    engine::Vector3 _connectedAnchor0;
};

} // namespace devtools
