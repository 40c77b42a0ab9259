/*
 * Turns a few targets into a place and a turn for the bones of a body. SetTrunk has to come first,
 * as it places the shoulders and the tops of the thighs, from which PutFoot, SwingArm and PutHand
 * lay the limbs. Blend and Fade mix two finished poses, Move and Turn shift the whole. Turns are
 * absolute, not relative to the parent, but places hang on the parent, so whatever moves a bone
 * has to place those below it again.
 */
#include "game/people/figures/Poser.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Quaternion;
using engine::Slerp;
using engine::Vector3;

// The rotation that lays a bone which rests along `rest` along `wanted`, its front towards `front`.
static Quaternion Aim(Vector3 rest, Vector3 wanted, Vector3 front) {
    // Makes axes with y against the bone and z towards its front. The result undoes the resting
    // axes and applies the wanted ones: a bone that rests downwards and is wanted downwards, front
    // ahead, gets no turn. `towards` must not be parallel to `along`, or no front is left.
    const auto frame = [](Vector3 along, Vector3 towards) {
        const Vector3 flat = (towards - along * Dot(towards, along)).Normalized();
        return Quaternion::LookRotation(flat, -along);
    };
    return frame(wanted, front) * frame(rest, Vector3::Forward()).Inverse();
}

static Vector3 GetArmRest(int side) { return {side ? armDown.x : -armDown.x, armDown.y, 0}; }

Poser::Poser(const Body& body) : _body(&body) {
    for (int bone = 0; bone < Bone::count; ++bone) {
        _rest[bone] = body.GetJoint(bone);
    }
}

void Poser::SetTrunk(Vector3 hips, Quaternion hipTurn, Quaternion chestTurn, Quaternion headTurn) {
    place[Bone::Hips] = _rest[Bone::Hips] + hips;
    turn[Bone::Hips] = hipTurn;
    // The chest takes the whole stoop and the head 35 % of it: of 20 degrees, 20 and 7. The head
    // doesn't inherit the lean of the chest, as its turn is absolute.
    turn[Bone::Chest] = Quaternion::Euler(_body->stoop, 0, 0) * chestTurn;
    turn[Bone::Head] = Quaternion::Euler(_body->stoop * 0.35f, 0, 0) * headTurn;
    Follow(Bone::Chest, Bone::Hips);
    Follow(Bone::Head, Bone::Chest);
    for (int arm : {Bone::ArmL, Bone::ArmR}) {
        Follow(arm, Bone::Chest);
    }
    for (int leg : {Bone::ThighL, Bone::ThighR}) {
        Follow(leg, Bone::Hips);
    }
}

void Poser::PutFoot(int side, Vector3 ankle, float pitch, float out) {
    const int thigh = side ? Bone::ThighR : Bone::ThighL;
    const float x = side ? 1.0f : -1.0f;
    // The knee points ahead, a little up and outwards. With the ankle straight ahead of the hip,
    // the forward part drops out in Bend and the upward one lifts the knee.
    const Vector3 front = Vector3{0.10f * x, 0.25f, 1}.Normalized();
    Bend(thigh, ankle, front, Vector3::Down(), true);
    turn[thigh + 2] = Quaternion::Euler(pitch, out * x, 0);
    Follow(thigh + 2, thigh + 1);
}

void Poser::SwingArm(int side, float forward, float out, float elbow, Vector3 bend) {
    const int arm = side ? Bone::ArmR : Bone::ArmL;
    const float x = side ? 1.0f : -1.0f;
    const Quaternion upright = Quaternion::Euler(0, turn[Bone::Chest].ToEuler().y, 0);
    // The arms take half of the chest's lean: when it bends 20 degrees forwards, they hang as if
    // it were 10.
    const Quaternion chest = Slerp(turn[Bone::Chest], upright, 0.5f);
    const Vector3 upper =
        chest * (Quaternion::Euler(-forward, 0, 0) * Quaternion::Euler(0, 0, out * x) * Vector3::Down());
    Vector3 towards = chest * Quaternion::Euler(-forward, 0, 0) * Vector3{bend.x * x, bend.y, bend.z};
    towards = (towards - upper * Dot(towards, upper)).Normalized();
    const float angle = elbow * engine::degreesToRadians;
    const Vector3 lower = upper * std::cos(angle) + towards * std::sin(angle);
    const Vector3 rest = GetArmRest(side);
    turn[arm] = Aim(rest, upper, towards);
    Follow(arm + 1, arm);
    // At an elbow of 90 degrees the forearm lies along `towards`, which alone would leave Aim no
    // front; taking off a part of `upper` keeps one.
    turn[arm + 1] = Aim(rest, lower, towards - upper * std::sin(angle));
    Follow(arm + 2, arm + 1);
    turn[arm + 2] = turn[arm + 1];
}

void Poser::PutHand(int side, Vector3 wrist, Vector3 elbow, float bendHand, float roll) {
    const int arm = side ? Bone::ArmR : Bone::ArmL;
    const float x = side ? 1.0f : -1.0f;
    const Vector3 rest = GetArmRest(side);
    Bend(arm, wrist, elbow, rest, false);
    turn[arm + 2] = turn[arm + 1] * Quaternion::AngleAxis(roll * x, rest) * Quaternion::Euler(0, 0, bendHand * x);
}

void Poser::Move(Vector3 by) {
    for (Vector3& joint : place) {
        joint += by;
    }
}

void Poser::Turn(Quaternion by) {
    for (int bone = 0; bone < Bone::count; ++bone) {
        place[bone] = by * place[bone];
        turn[bone] = by * turn[bone];
    }
}

void Poser::KeepStickUpright() {
    if (_body->hasStick) {
        turn[Bone::HandL] = Quaternion::Identity();
    }
}

void Poser::Blend(const Poser& other, float share, bool isTrunkToo) {
    if (isTrunkToo) {
        place[Bone::Hips] += (other.place[Bone::Hips] - place[Bone::Hips]) * share;
        for (int bone : {Bone::Hips, Bone::Chest, Bone::Head}) {
            turn[bone] = Slerp(turn[bone], other.turn[bone], share);
        }
        Follow(Bone::Chest, Bone::Hips);
        Follow(Bone::Head, Bone::Chest);
        Follow(Bone::ThighL, Bone::Hips);
        Follow(Bone::ThighR, Bone::Hips);
    }
    for (int arm : {Bone::ArmL, Bone::ArmR}) {
        Follow(arm, Bone::Chest);
        for (int bone = arm; bone < arm + 3; ++bone) {
            turn[bone] = Slerp(turn[bone], other.turn[bone], share);
            if (bone > arm) {
                Follow(bone, bone - 1);
            }
        }
    }
}

void Poser::Fade(const Poser& other, float share) {
    Vector3 ankles[2];
    Quaternion feet[2];
    for (int side = 0; side < 2; ++side) {
        const int foot = side ? Bone::FootR : Bone::FootL;
        ankles[side] = Lerp(place[foot], other.place[foot], share);
        feet[side] = Slerp(turn[foot], other.turn[foot], share);
    }
    Blend(other, share, true);
    for (int side = 0; side < 2; ++side) {
        PutFoot(side, ankles[side], 0);
        // PutFoot sets a turn of its own, so the mixed one has to go in after it.
        turn[side ? Bone::FootR : Bone::FootL] = feet[side];
    }
}

void Poser::Bend(int first, Vector3 end, Vector3 hint, Vector3 rest, bool isKnee) {
    const float upper = Distance(_rest[first], _rest[first + 1]);
    const float lower = Distance(_rest[first + 1], _rest[first + 2]);
    const Vector3 from = place[first];
    Vector3 way = end - from;
    // A target out of reach is pulled in along its way, and the limb never gets quite straight:
    // two bones of 0.4 m reach 0.7992 m at most.
    const float length = std::clamp(way.Length(), std::fabs(upper - lower) + 0.01f, (upper + lower) * 0.999f);
    way = way.Normalized();
    // The law of cosines gives the angle at the first joint. With two bones of 0.4 m and the end
    // 0.4 m away the cosine is 0.5, so the middle joint lies 0.2 m along the way and 0.35 m to the
    // side.
    const float cosine =
        std::clamp((upper * upper + length * length - lower * lower) / (2 * upper * length), -1.0f, 1.0f);
    const Vector3 side = (hint - way * Dot(hint, way)).Normalized();
    const Vector3 joint = from + way * (upper * cosine) + side * (upper * std::sqrt(1 - cosine * cosine));
    const Vector3 target = from + way * length;
    // A knee points to where the leg's front looks, an elbow away from the arm's front.
    const Vector3 front = isKnee ? side : -side;
    turn[first] = Aim(rest, (joint - from).Normalized(), front);
    place[first + 1] = from + turn[first] * (_rest[first + 1] - _rest[first]);
    turn[first + 1] = Aim(rest, (target - joint).Normalized(), front);
    place[first + 2] = place[first + 1] + turn[first + 1] * (_rest[first + 2] - _rest[first + 1]);
}

} // namespace people
