#include "game/people/figures/DriverSteeringIK.h"

#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "game/people/figures/DriverArms.h"
#include "game/people/figures/Motions.h"
#include "game/people/figures/Poser.h"

#include <cmath>
#include <utility>

using namespace engine;

namespace people {

COMPONENT_CODE(DriverSteeringIK)

static float Wrap(float degrees) { return Repeat(degrees + 180.0f, 360.0f) - 180.0f; }

void DriverSteeringIK::ResetGrip() {
    const float turn = wheelTransform ? GetWheelTurn() : 0.0f;
    for (int side = 0; side < 2; ++side) {
        Hand& hand = _hands[side];
        hand.grip = GetClock(side) - turn;
        hand.hold = gripHoldTime;
        hand.lift = 0.0f;
        hand.isReleased = false;
    }
}

void DriverSteeringIK::WhenEnabled() {
    ResetGrip();
    Camera::OnBeforeAny.Add(this, &DriverSteeringIK::ShowTo);
}

void DriverSteeringIK::WhenDisabled() { Camera::OnBeforeAny.Remove(this, &DriverSteeringIK::ShowTo); }

void DriverSteeringIK::WhenStarted() {
    _instance = GetComponent<GPUAnimatorInstance>();
    static const std::shared_ptr<Material> material = Material::Create("lit", "Driver's Arms");
    const auto add = [this](const char* name, const std::shared_ptr<Mesh>& mesh) {
        SceneObject& part = GetObject().AddChild(name);
        part.SetLayer(GetObject().GetLayer());
        MeshRenderer& renderer = part.AddComponent<MeshRenderer>();
        renderer.SetMesh(mesh, material);
        renderer.shadowCasting = ShadowCasting::Off;
        renderer.isForcedOff = true;
        return Ref<MeshRenderer>(&renderer);
    };
    for (Hand& hand : _hands) {
        hand.model = add("Own Hand", GetGrippingHand());
        hand.forearm = add("Own Forearm", GetForearm());
    }
    ResetGrip();
}

// How far the wheel stands turned, clockwise: besides it only leans away from the driver.
float DriverSteeringIK::GetWheelTurn() const {
    const Vector3 top = wheelTransform->GetLocalRotation() * Vector3::Up();
    const Vector3 right = wheelTransform->GetLocalRotation() * Vector3::Right();
    return std::atan2(-right.y, top.y) * radiansToDegrees;
}

void DriverSteeringIK::UpdateGrip(int side, float turn) {
    constexpr float arrived = 2.0f;   // degrees
    constexpr float liftSpeed = 8.0f; // a second
    constexpr float aside = 15.0f;    // degrees; with the wheel straight again no hand stays farther from home
    const float carried = _withoutWork > settlesAfter ? aside : releaseAngleDeg;
    Hand& hand = _hands[side];
    const float delta = Time::GetDelta();
    const float away = Wrap(GetClock(side) - turn - hand.grip);
    hand.hold = std::max(hand.hold - delta, 0.0f);
    if (!hand.isReleased) {
        hand.isReleased = std::fabs(away) > carried && !_hands[1 - side].isReleased && hand.hold <= 0.0f;
    } else {
        hand.grip += Clamp(away, -repositionSpeed * delta, repositionSpeed * delta);
        if (std::fabs(Wrap(GetClock(side) - turn - hand.grip)) < arrived) {
            hand.isReleased = false;
            hand.hold = gripHoldTime;
        }
    }
    hand.lift = MoveTowards(hand.lift, hand.isReleased ? 1.0f : 0.0f, liftSpeed * delta);
}

void DriverSteeringIK::UpdateRest(float turn) {
    constexpr float straight = 12.0f; // degrees that the wheel may stand aside on a straight road
    constexpr float touched = 4.0f;
    constexpr float rolling = 0.5f; // m/s
    const float delta = Time::GetDelta();
    const Vector3 place = GetObject().GetPosition();
    const bool isRolling = Distance(place, std::exchange(_place, place)) > rolling * delta;
    const bool setsOut = !std::exchange(_wasRolling, isRolling) && isRolling;
    if (setsOut || std::fabs(turn) > straight || std::fabs(turn - _steeredTo) > touched) {
        _steeredTo = turn;
        _withoutWork = 0.0f;
        GoToWheel();
    } else if ((_withoutWork += delta) > restsAfter) {
        GoToRest();
    }
    for (const int side : {0, 1}) {
        const bool keepsHold = side == 1 && isRolling;
        const float wanted = _isResting && !keepsHold ? 1.0f : 0.0f;
        _hands[side].rest = MoveTowards(_hands[side].rest, wanted, restTransitionSpeed * delta);
    }
}

// --- As the driver sees himself ---

static Vector3 GetLap(int side) { return {side ? 0.17f : -0.17f, 0.62f, 0.33f}; }

// Asked as each picture is drawn: before that, the camera is where it was a frame ago.
void DriverSteeringIK::ShowTo(Camera& camera) {
    constexpr float near = 0.6f; // metres, with what a crash shakes him
    if (!_instance) {
        return; // it starts with the next frame
    }
    const Vector3 head = GetObject().TransformPoint({0, 1.13f, -0.15f});
    const bool isOwnView = Distance(camera.GetObject().GetPosition(), head) < near;
    GetComponent<MeshRenderer>()->isForcedOff = isOwnView;
    for (const Hand& hand : _hands) {
        hand.model->isForcedOff = hand.forearm->isForcedOff = !isOwnView;
    }
}

void DriverSteeringIK::PlaceOwnArm(int side) {
    const Hand& hand = _hands[side];
    const float x = side ? 1.0f : -1.0f;
    const float angle = hand.grip * degreesToRadians;
    const Vector3 out{std::sin(angle), std::cos(angle), 0};
    const Vector3 away = Vector3{out.x * 0.02f, out.y * 0.02f, -0.055f} * hand.lift;
    const Quaternion toRim = wheelTransform->GetRotation() * Quaternion::Euler(0, 0, x * 90.0f - hand.grip);
    const Vector3 rim = wheelTransform->TransformPoint(out * wheelRadius + away);
    SceneObject& model = hand.model->GetObject();
    model.SetPose(Lerp(rim, GetObject().TransformPoint(GetLap(side)), hand.rest), toRim);
    model.SetLocalScale({x, 1, 1});
    const Vector3 wrist = model.TransformPoint(gripWrist);
    const Vector3 elbow = GetObject().TransformPoint({x * 0.40f, 0.30f, 0.05f});
    hand.forearm->GetObject().SetPose(wrist, Quaternion::LookRotation(elbow - wrist));
}

// --- As others see him ---

void DriverSteeringIK::PutHand(Poser& pose, int side) const {
    const Hand& hand = _hands[side];
    const float x = side ? 1.0f : -1.0f;
    const float angle = hand.grip * degreesToRadians;
    const Vector3 direction{std::sin(angle), std::cos(angle), 0};
    const Vector3 rim = GetObject().InverseTransformPoint(wheelTransform->TransformPoint(direction * wheelRadius));
    const Vector3 hub = GetObject().InverseTransformPoint(wheelTransform->GetPosition());
    const Vector3 out = (rim - hub).Normalized();
    const Vector3 wrist = rim + out * 0.015f + Vector3{x * 0.012f, 0.020f, -0.085f - 0.07f * hand.lift};
    const float height = Clamp(out.y, -1.0f, 1.0f);
    pose.PutHand(side, Lerp(wrist, GetLap(side), hand.rest), {x * 0.8f, -1, -0.25f}, 0, -60 + 38 * height);
}

void DriverSteeringIK::EachLateFrame() {
    if (!_instance || !wheelTransform) {
        return; // it starts with the next frame
    }
    _time = Repeat(_time + Time::GetDelta(), GetInfo(Motion::Drive).length);
    const float turn = GetWheelTurn();
    UpdateRest(turn);
    for (const int side : {1, 0}) {
        UpdateGrip(side, turn);
        PlaceOwnArm(side);
    }
    Poser pose(*_instance->animationData->body);
    MakePose(pose, Motion::Drive, _time);
    PutHand(pose, 1);
    PutHand(pose, 0);
    _instance->ShowPose(pose);
}

} // namespace people
