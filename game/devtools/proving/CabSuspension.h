#pragma once
// A bus body that is a rigid body of its own and rocks on the chassis, held by a joint; and the dampers that one sees
// between the two.

#include "engine/physics/Joint.h"

#include <vector>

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

// How far a hitch may turn; degrees.
struct ConfigurableJointLimitsData {
    engine::JointMotion xMotion = engine::JointMotion::Limited;
    float lowAngularXLimit = 0.0f;
    float highAngularXLimit = 0.0f;
    engine::JointMotion yMotion = engine::JointMotion::Limited;
    float angularYLimit = 0.0f;
    engine::JointMotion zMotion = engine::JointMotion::Limited;
    float angularZLimit = 0.0f;
    RECORD(ConfigurableJointLimitsData, xMotion, lowAngularXLimit, highAngularXLimit, yMotion, angularYLimit, zMotion,
           angularZLimit)

    void Apply(engine::ConfigurableJoint& joint) const;
};

// Stays on a curve through its mounting points, which move with body and chassis.
class ShockAbsorber : public engine::Component {
    COMPONENT(ShockAbsorber, Component)

public:
    std::vector<engine::Ref<engine::SceneObject>> _controllPoints; // at least two
    engine::Vector3 _rotationOffset;                               // degrees
    engine::Vector3 _positionOffset;                               // along its own axes
    float _smoothTime = 0.25f;                                     // seconds
    int _interpolationPoints = 10;                                 // at least 2
    float _splineParameter = 0.5f;                                 // 0..1, where on the curve it sits
    FIELDS(_controllPoints, _rotationOffset, _positionOffset, _smoothTime, _interpolationPoints, _splineParameter)

    void Initialize();
    void UpdateComponent(float seconds);

private:
    void WhenStarted() { Initialize(); }
    void EachFrame();
    engine::Vector3 GetBezierPosition(float share) const; // in its own space
    // False when the curve leads nowhere there.
    bool TryGetPlace(engine::Vector3& position, engine::Quaternion& rotation) const;
};

} // namespace devtools
