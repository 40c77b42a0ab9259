#pragma once
// Poser: lays the bones of a body by targets for hips, feet and hands. Knees and elbows follow.
//
// All is in the body's own space: feet on the ground at y = 0, looking along +z. Sides are 0 for left and 1 for right.

#include "game/people/figures/Body.h"

namespace people {

class Poser {
public:
    explicit Poser(const Body& body);

    const Body& GetBody() const { return *_body; }
    engine::Vector3 GetRest(int bone) const { return _rest[bone]; }

    // `hips` moves the whole body from where it stands; the turns are those of the world.
    void SetTrunk(engine::Vector3 hips, engine::Quaternion hipTurn, engine::Quaternion chestTurn,
                  engine::Quaternion headTurn);
    // The pitch is in degrees with the toes down, `out` turns them outwards.
    void PutFoot(int side, engine::Vector3 ankle, float pitch, float out = 6);
    // Degrees: forwards, outwards, at the elbow. The forearm bends towards `bend`, seen from the chest.
    void SwingArm(int side, float forward, float out, float elbow, engine::Vector3 bend = {-0.25f, 0, 1});
    // The elbow points to `elbow`; `bendHand` and `roll` turn the hand about the forearm's end, in degrees.
    void PutHand(int side, engine::Vector3 wrist, engine::Vector3 elbow, float bendHand = 0, float roll = 0);
    void Move(engine::Vector3 by);
    void Turn(engine::Quaternion by); // the whole body, about its origin
    // A stick stays upright whatever the arm does.
    void KeepStickUpright();

    // Takes a share of what another one does with its trunk and arms, or only with its arms. Bones turn, so that no
    // limb gets shorter half way. The legs have to be put down again after the trunk has moved.
    void Blend(const Poser& other, float share, bool isTrunkToo);
    // The whole body half way to another pose; feet go straight there.
    void Fade(const Poser& other, float share);

    engine::Vector3 place[Bone::count];
    engine::Quaternion turn[Bone::count];

private:
    void Follow(int bone, int parent) { place[bone] = place[parent] + turn[parent] * (_rest[bone] - _rest[parent]); }
    // Two bones whose joint between them points to `hint`.
    void Bend(int first, engine::Vector3 end, engine::Vector3 hint, engine::Vector3 rest, bool isKnee);

    const Body* _body;
    engine::Vector3 _rest[Bone::count];
};

} // namespace people
