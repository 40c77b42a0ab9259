#include "game/devtools/proving/FabrikIK.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"

#include <cmath>
#include <stdexcept>

using namespace engine;

namespace devtools {

COMPONENT_CODE(FabrikIK)
COMPONENT_CODE(SteerPointController)
COMPONENT_CODE(HandModifier)
COMPONENT_CODE(TargetModifier)
COMPONENT_CODE(SteeringIKController)

// --- The chain ---

Vector3 FabrikIK::GetPositionRootSpace(const SceneObject& object) const {
    return Root ? Root->GetRotation().Inverse() * (object.GetPosition() - Root->GetPosition()) : object.GetPosition();
}

void FabrikIK::Init() {
    const std::size_t count = static_cast<std::size_t>(std::max(ChainLength, 1)) + 1;
    Bones.assign(count, {});
    SceneObject* bone = &GetObject();
    for (std::size_t i = count; i-- > 0; bone = bone->GetParent()) {
        if (!bone) {
            Bones.clear();
            throw std::invalid_argument("The chain value is longer than the ancestor chain!");
        }
        Bones[i] = bone;
    }
    Root = bone;
    if (!target) {
        target = &SceneObject::Create(GetObject().GetName() + " Target");
        target->SetPosition(GetObject().GetPosition());
    }
    BonesLength.clear();
    StartDirectionSucc.clear();
    StartRotationBone.clear();
    CompleteLength = 0.0f;
    for (std::size_t i = 0; i < count; ++i) {
        const SceneObject& next = i + 1 < count ? *Bones[i + 1] : *target;
        StartDirectionSucc.push_back(GetPositionRootSpace(next) - GetPositionRootSpace(*Bones[i]));
        StartRotationBone.push_back(Root ? Root->GetRotation().Inverse() * Bones[i]->GetRotation()
                                         : Bones[i]->GetRotation());
        if (i + 1 < count) {
            BonesLength.push_back(StartDirectionSucc.back().Length());
            CompleteLength += BonesLength.back();
        }
    }
}

void FabrikIK::EachLateFrame() { ResolveIK(); }

void FabrikIK::ResolveIK() {
    if (!target) {
        return;
    }
    if (static_cast<int>(BonesLength.size()) != ChainLength) {
        Init();
    }
    Positions.clear();
    for (const Ref<SceneObject>& bone : Bones) {
        Positions.push_back(GetPositionRootSpace(*bone));
    }
    Reach(GetPositionRootSpace(*target));
    if (pole) {
        BendTowardsPole();
    }
    const Quaternion root = Root ? Root->GetRotation() : Quaternion::Identity();
    const Vector3 origin = Root ? Root->GetPosition() : Vector3::Zero();
    for (std::size_t i = 0; i < Bones.size(); ++i) { // from above, as each one carries the next
        const Quaternion turn = i + 1 < Bones.size()
                                    ? Quaternion::FromToRotation(StartDirectionSucc[i], Positions[i + 1] - Positions[i])
                                    : Quaternion::Identity();
        Bones[i]->SetPose(origin + root * Positions[i],
                          i + 1 < Bones.size() ? root * turn * StartRotationBone[i] : Bones[i]->GetRotation());
    }
}

void FabrikIK::Reach(Vector3 goal) {
    const std::size_t last = Positions.size() - 1;
    if ((goal - Positions[0]).Length() >= CompleteLength) { // as far as it goes
        const Vector3 way = (goal - Positions[0]).Normalized();
        for (std::size_t i = 0; i < last; ++i) {
            Positions[i + 1] = Positions[i] + way * BonesLength[i];
        }
        return;
    }
    for (std::size_t i = 0; i < last; ++i) {
        Positions[i + 1] = Lerp(Positions[i + 1], Positions[i] + StartDirectionSucc[i], SnapBackStrength);
    }
    for (int round = 0; round < iterations && Distance(Positions[last], goal) >= Delta; ++round) {
        Positions[last] = goal;
        for (std::size_t i = last - 1; i > 0; --i) {
            Positions[i] = Positions[i + 1] + (Positions[i] - Positions[i + 1]).Normalized() * BonesLength[i];
        }
        for (std::size_t i = 0; i < last; ++i) {
            Positions[i + 1] = Positions[i] + (Positions[i + 1] - Positions[i]).Normalized() * BonesLength[i];
        }
    }
}

void FabrikIK::BendTowardsPole() {
    const Vector3 towards = GetPositionRootSpace(*pole);
    for (std::size_t i = 1; i + 1 < Positions.size(); ++i) {
        const Vector3 axis = (Positions[i + 1] - Positions[i - 1]).Normalized();
        const Vector3 bone = ProjectOnPlane(Positions[i] - Positions[i - 1], axis);
        const Vector3 wanted = ProjectOnPlane(towards - Positions[i - 1], axis);
        const Quaternion turn = Quaternion::AngleAxis(SignedAngle(bone, wanted, axis), axis);
        Positions[i] = Positions[i - 1] + turn * (Positions[i] - Positions[i - 1]);
    }
}

// --- Grips ---

void SteerPointController::EachFrame() {
    constexpr float speed = 10.0f; // m/s at which a hand takes another grip
    if (!steerParent) {
        return;
    }
    const Vector3 angles = steerParent->GetLocalEulerAngles();
    if ((angles - lastSteerAngle).SquareLength() >= 1e-10f) {
        isRepositionNeed = true;
        lastSteerAngle = angles;
        lastSteerTime = Time::GetNow();
    }
    const bool hasRested = isRepositionNeed && Time::GetNow() - lastSteerTime > handRepositionTime;
    const Vector3 axis = steerParent->GetForward();
    const Quaternion still =
        steerParent->GetParent() ? steerParent->GetParent()->GetRotation() : Quaternion::Identity();
    bool isSettled = true;
    for (const SteerPoint& grip : steerPoints) {
        const Vector3 middle = steerParent->GetPosition() + axis * grip.height;
        const Vector3 place = Quaternion::AngleAxis(grip.angle, axis) * (still * Vector3::Right());
        Vector3 held = grip.point->GetPosition() - middle;
        if (Dot(held.Normalized(), place) < maxThreshold || hasRested) {
            held = MoveTowards(held, place * steerRadius, speed * Time::GetDelta());
            isSettled &= (held - place * steerRadius).Length() < 1e-3f;
        }
        held = ProjectOnPlane(held, axis);
        grip.point->SetPosition(middle + (held.Length() > 1e-5f ? held.Normalized() : place) * steerRadius);
    }
    isRepositionNeed &= !(hasRested && isSettled);
}

// --- Hands ---

void HandModifier::EachFrame() {
    const Ref<SceneObject> target = GetComponent<FabrikIK>()->target;
    if (target && steering) {
        target->LookAt(steering->GetPosition());
        target->SetRotation(target->GetRotation() * Quaternion::Euler(0, 0, 90.0f * sign));
    }
}

void TargetModifier::EachFrame() {
    constexpr float speed = 10.0f; // m/s
    if (steerParent) {
        const float angle = std::fmod(std::abs(steerParent->GetEulerAngles().z), 360.0f);
        const Vector3 goal = points[static_cast<std::size_t>(angle / 90.0f) % points.size()];
        GetObject().SetLocalPosition(MoveTowards(GetObject().GetLocalPosition(), goal, speed * Time::GetDelta()));
    }
}

void SteeringIKController::OnCameraChanged(vehicle::CameraAngleEnum angle) {
    if (player) {
        player->SetLocalScale(angle == vehicle::CameraAngleEnum::Cabin ? scaleInsideCabin : scaleOutsideCabin);
    }
}

void SteeringIKController::EachFrame() {
    if (!steering || !leftHandIK || !rightHandIK) {
        return;
    }
    const Vector3 top = steering->GetUp();
    rot -= lastPoint.Length() > 0.0f ? SignedAngle(lastPoint, top, steering->GetForward()) : 0.0f;
    lastPoint = top;
    const float share = Clamp01(followSpeed * Time::GetDelta());
    for (const auto& [hand, place] :
         {std::pair{leftHandIK, leftHandDefaultPoint}, {rightHandIK, rightHandDefaultPoint}}) {
        if (hand->target && place) {
            hand->target->SetPosition(Lerp(hand->target->GetPosition(), place->GetPosition(), share));
        }
    }
}

} // namespace devtools
