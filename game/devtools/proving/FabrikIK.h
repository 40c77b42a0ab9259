#pragma once
// FabrikIK: bends a chain of objects so that its last one reaches a target, as an arm does. The older way to keep a
// driver's hands on the wheel; those of rides are posed by DriverSteeringIK and need no objects.
//
//   auto& hand = object.AddComponent<FabrikIK>(); // the last bone
//   hand.ChainLength = 2;                         // with the two above it
//   hand.target = &grip;

#include "engine/scene/Component.h"
#include "game/vehicle/CameraAngles.h"

#include <array>
#include <vector>

namespace devtools {

class FabrikIK : public engine::Component {
    COMPONENT(FabrikIK, Component)

public:
    int ChainLength = 2;                     // bones above the last one
    engine::Ref<engine::SceneObject> target; // made where the last bone is, when there is none
    engine::Ref<engine::SceneObject> pole;   // towards which the joints bend; may be missing
    int iterations = 10;
    float Delta = 0.001f;          // metres that it may miss
    float SnapBackStrength = 1.0f; // 0..1, how much each solution starts from the first pose
    FIELDS(ChainLength, target, pole, iterations, Delta, SnapBackStrength)

    void Init(); // throws std::invalid_argument when there aren't so many bones
    void ResolveIK();

private:
    void WhenCreated() { Init(); }
    void EachLateFrame();
    // All working values are in the space of the object above the chain.
    engine::Vector3 GetPositionRootSpace(const engine::SceneObject& object) const;
    void Reach(engine::Vector3 goal);
    void BendTowardsPole();

    std::vector<engine::Ref<engine::SceneObject>> Bones; // the highest one first
    std::vector<float> BonesLength;
    float CompleteLength = 0.0f;
    std::vector<engine::Vector3> Positions;
    std::vector<engine::Vector3> StartDirectionSucc; // from each bone to the next one
    std::vector<engine::Quaternion> StartRotationBone;
    engine::Ref<engine::SceneObject> Root; // none: the world
};

// Points that a wheel carries round until a hand has to take another grip.
class SteerPointController : public engine::Component {
    COMPONENT(SteerPointController, Component)

public:
    struct SteerPoint {
        engine::Ref<engine::SceneObject> point; // what the hand holds
        float height = 0.0f;                    // of its anchor above the wheel's middle
        float angle = 0.0f;                     // degrees round the wheel, at which it belongs
        RECORD(SteerPoint, point, height, angle)
    };
    std::vector<SteerPoint> steerPoints;
    engine::Ref<engine::SceneObject> steerParent; // the wheel
    float steerRadius = 0.25f;                    // metres
    float maxThreshold = 0.3f;                    // cosine: a grip farther round than this is let go
    float handRepositionTime = 5.0f;              // seconds after which hands go back to their places
    FIELDS(steerPoints, steerParent, steerRadius, maxThreshold, handRepositionTime)

private:
    void EachFrame();

    engine::Vector3 lastSteerAngle;
    double lastSteerTime = 0.0;
    bool isRepositionNeed = false;
};

// Turns what a hand reaches for so that its palm faces the wheel.
class HandModifier : public engine::Component {
    COMPONENT(HandModifier, Component)

public:
    using RequiredComponents = engine::ComponentList<FabrikIK>;

    float sign = 1.0f; // -1 for the other hand
    engine::Ref<engine::SceneObject> steering;
    FIELDS(sign, steering)

private:
    void EachFrame();
};

// Goes to one of four places, by the quarter in which the wheel stands.
class TargetModifier : public engine::Component {
    COMPONENT(TargetModifier, Component)

public:
    engine::Ref<engine::SceneObject> steerParent;
    std::array<engine::Vector3, 4> points; // 0 to 90 degrees, 90 to 180 and so on; in the parent's space
    FIELDS(steerParent, points)

private:
    void EachFrame();
};

// Both hands of a driver, who is smaller while one sits in his place.
class SteeringIKController : public engine::Component {
    COMPONENT(SteeringIKController, Component)

public:
    engine::Ref<engine::SceneObject> steering; // the wheel
    engine::Ref<FabrikIK> leftHandIK;
    engine::Ref<FabrikIK> rightHandIK;
    engine::Ref<engine::SceneObject> leftHandDefaultPoint;
    engine::Ref<engine::SceneObject> rightHandDefaultPoint;
    float followSpeed = 1.0f; // share of the way to its point that a hand goes in a second
    engine::Ref<engine::SceneObject> player;
    engine::Vector3 scaleInsideCabin = engine::Vector3::One();
    engine::Vector3 scaleOutsideCabin = engine::Vector3::One();
    FIELDS(steering, leftHandIK, rightHandIK, leftHandDefaultPoint, rightHandDefaultPoint, followSpeed, player,
           scaleInsideCabin, scaleOutsideCabin)

    void OnCameraChanged(vehicle::CameraAngleEnum angle);
    float GetRot() const { return rot; } // degrees that the wheel was turned in all

private:
    void EachFrame();

    float rot = 0.0f;
    engine::Vector3 lastPoint; // where the wheel's top pointed
};

} // namespace devtools
