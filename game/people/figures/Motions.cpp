#include "game/people/figures/Motions.h"

#include "engine/maths/Maths.h"
#include "game/people/figures/Gait.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace people {

using engine::Clamp01;
using engine::pi;
using engine::Quaternion;
using engine::SmoothStep;
using engine::Vector3;

namespace {

constexpr float sittingLength = 8.0f;
constexpr float sitDownLength = 1.3f;

constexpr std::array<MotionInfo, 27> infos = {{{9.0f},                               // Stand
                                               {12.0f},                              // StandBored
                                               {walking.period, 2},                  // Still
                                               {walking.period, 24, true, &walking}, // Walk
                                               {walking.period, 24, true, &walking}, // WalkCarrying
                                               {running.period, 30, true, &running}, // Run
                                               {sitDownLength, 20, false},           // SitDown
                                               {sittingLength, 8},                   // Sit
                                               {sitDownLength, 20, false},           // StandUp
                                               {sittingLength, 5},                   // Sleep
                                               {8.0f, 10},                           // Phone
                                               {9.0f, 10},                           // ReadPhone
                                               {2.4f, 18},                           // Wave
                                               {2.4f, 15, false},                    // Greet
                                               {6.0f, 15},                           // Talk
                                               {4.0f, 12},                           // Eat
                                               {6.0f, 10},                           // SitTalkLeft
                                               {6.0f, 10},                           // SitTalkRight
                                               {12.0f, 4},                           // LookOutLeft
                                               {12.0f, 4},                           // LookOutRight
                                               {8.0f, 4},                            // Drive
                                               {sittingLength, 4},                   // Lie
                                               {7.0f, 10},                           // Bathe
                                               {2.4f, 15},                           // Wash
                                               {3.6f, 12},                           // Pick
                                               {sittingLength, 5},                   // SitLow
                                               {9.0f, 12}}};                         // Smoke

float Swing(float t, float seconds, float shift = 0) { return std::sin(2 * pi * (t / seconds + shift)); }

// Eases from one side to the other and rests there.
float Lazy(float wave) { return std::tanh(2.2f * wave) / std::tanh(2.2f); }

// The weight lies on one leg, then on the other; `look` turns the head.
void PoseStand(Poser& poser, float t, float length, float weight, Vector3 look, float slump = 0) {
    const Body& body = poser.GetBody();
    const float side = Lazy(Swing(t, length)) * weight;
    const float breath = Swing(t, length / std::max(std::round(length / 3.4f), 1.0f));
    const float hipTurn = 4 * side;
    const float drop = -0.008f - 0.012f * std::fabs(side);
    poser.SetTrunk({0.038f * side * body.hips, drop * body.legs, 0.005f}, Quaternion::Euler(0, hipTurn, 3.2f * side),
                   Quaternion::Euler(slump + 0.6f * breath, -2 * side, -2.2f * side),
                   Quaternion::Euler(look.x + slump * 0.4f, look.y, look.z - 1.5f * side));
    for (int foot = 0; foot < 2; ++foot) {
        const float x = foot ? 1.0f : -1.0f;
        const Vector3 rest = poser.GetRest(foot ? Bone::FootR : Bone::FootL);
        poser.PutFoot(foot, {rest.x * 1.12f * body.feetApart, rest.y, rest.z + (foot ? 0.035f : -0.02f) * body.legs}, 0,
                      9 + 3 * x);
    }
}

void HangArm(Poser& poser, int side, float t, float length) {
    const float slow = Swing(t, length, side ? 0.1f : 0.35f);
    poser.SwingArm(side, 2 + 2.0f * slow, 6.0f + 1.0f * slow, 20 + 5 * slow, {-0.14f, 0, 1});
}

void PoseStill(Poser& poser) {
    poser.SetTrunk({0, -0.008f, 0}, Quaternion::Identity(), Quaternion::Euler(1, 0, 0), Quaternion::Identity());
    for (int side = 0; side < 2; ++side) {
        const Vector3 rest = poser.GetRest(side ? Bone::FootR : Bone::FootL);
        poser.PutFoot(side, {rest.x * 0.9f * poser.GetBody().feetApart, rest.y, rest.z}, 0);
        poser.SwingArm(side, 3, 7, 16);
    }
}

// Looks down the road for the bus, arms folded.
void PoseBored(Poser& poser, float t, float length) {
    const Body& body = poser.GetBody();
    PoseStand(poser, t, length, -1, {2, 38 * Clamp01(Lazy(Swing(t, length, 0.1f))) - 8, 0}, 3);
    const Vector3 chest =
        poser.place[Bone::Chest] + poser.turn[Bone::Chest] * Vector3{0, 0.155f * body.torso, 0.150f + body.bust};
    const float reach = 0.005f * body.shoulders;
    poser.PutHand(0, chest + Vector3{reach, 0.00f, 0.010f}, {-0.7f, -0.8f, -0.1f}, -28, 75);
    poser.PutHand(1, chest + Vector3{-reach, -0.035f, 0.030f}, {0.7f, -0.8f, -0.1f}, -28, 75);
}

void PosePhone(Poser& poser, float t, float length) {
    PoseStand(poser, t, length, 1, {4, 12 * Swing(t, length, 0.2f), 7});
    HangArm(poser, 0, t, length);
    const Vector3 besideEar = Vector3{0.125f, -0.040f, 0.085f} * poser.GetBody().head;
    poser.PutHand(1, poser.place[Bone::Head] + poser.turn[Bone::Head] * besideEar, {0.75f, -1, 0.25f}, 0, -30);
}

void PoseReadPhone(Poser& poser, float t, float length) {
    const Body& body = poser.GetBody();
    PoseStand(poser, t, length, 0.8f, {24 + 3 * Swing(t, length), 4, 0}, 3);
    HangArm(poser, 0, t, length);
    const Vector3 place =
        poser.place[Bone::Chest] + Vector3{0.115f * body.shoulders, 0.145f * body.torso, 0.27f * body.arms};
    poser.PutHand(1, place, {0.35f, -1, -0.5f}, 0, -100);
}

void PoseWave(Poser& poser, float t, float length) {
    PoseStand(poser, t, length, 0.4f, {-6, 4, -3});
    HangArm(poser, 0, t, length);
    poser.SwingArm(1, 20, 128, 48 + 16 * Swing(t, length / 3), {-1.0f, 0.3f, 0.35f});
}

// Palms together before the chest, and a small bow.
void PoseGreet(Poser& poser, float t, float length) {
    const Body& body = poser.GetBody();
    const float share = SmoothStep(0, 1, t / 0.5f) - SmoothStep(0, 1, (t - length + 0.5f) / 0.5f);
    PoseStand(poser, 0, length, 0, {10 * share, 0, 0}, 6 * share);
    HangArm(poser, 0, 0, length);
    HangArm(poser, 1, 0, length);
    Poser folded = poser;
    const Vector3 chest =
        poser.place[Bone::Chest] + poser.turn[Bone::Chest] * Vector3{0, 0.19f * body.torso, 0.20f + body.bust};
    folded.PutHand(0, chest - Vector3{0.022f, 0, 0}, {-0.9f, -0.7f, -0.1f}, 8, -30);
    folded.PutHand(1, chest + Vector3{0.022f, 0, 0}, {0.9f, -0.7f, -0.1f}, 8, -30);
    poser.Blend(folded, share, false);
}

// The left hand may hold a bag or a stick, and stays down.
void PoseTalk(Poser& poser, float t, float length) {
    PoseStand(poser, t, length, 0.9f,
              {1 + 4 * Swing(t, length / 4), 6 * Swing(t, length / 2), 3 * Swing(t, length / 3)});
    const float beat = Swing(t, length / 5);
    const float other = Swing(t, length / 3, 0.2f);
    poser.SwingArm(0, 3 + 2 * other, 9, 10 + 5 * other, {-0.1f, 0.1f, 1});
    poser.SwingArm(1, 16 + 7 * beat, 14 + 4 * other, 80 + 16 * beat, {-0.15f, 0.1f, 1});
}

// From a glass or a leaf in the right hand.
void PoseEat(Poser& poser, float t, float length) {
    const Body& body = poser.GetBody();
    const float bite = Clamp01(Lazy(Swing(t, length)) * 0.5f + 0.5f); // 0 before the chest, 1 at the mouth
    PoseStand(poser, t, length, 0.6f, {12 - 9 * bite, 4 * Swing(t, length / 2), 0}, 2);
    HangArm(poser, 0, t, length);
    const Vector3 chest = poser.place[Bone::Chest] + Vector3{0.07f, 0.08f * body.torso, 0.27f * body.arms};
    const Vector3 mouth =
        poser.place[Bone::Head] + poser.turn[Bone::Head] * (Vector3{0.03f, -0.045f, 0.155f} * body.head);
    poser.PutHand(1, Lerp(chest, mouth, SmoothStep(0, 1, bite)), {0.8f, -1, -0.1f});
}

// Bent over what both hands do, which are given in the man's measures.
void PoseStoop(Poser& poser, float bow, Vector3 left, Vector3 right) {
    const Body& body = poser.GetBody();
    const float drop = -0.0011f * bow * body.legs; // the knees give way, and the hips go back
    poser.SetTrunk({0, drop, -0.0026f * bow}, Quaternion::Euler(0.5f * bow, 0, 0), Quaternion::Euler(bow, 0, 0),
                   Quaternion::Euler(0.8f * bow, 0, 0));
    for (int side = 0; side < 2; ++side) {
        const float x = side ? 1.0f : -1.0f;
        const Vector3 rest = poser.GetRest(side ? Bone::FootR : Bone::FootL);
        poser.PutFoot(side, {rest.x * 1.5f * body.feetApart, rest.y, rest.z + 0.04f * x}, 0, 12);
        const Vector3 hand = side ? right : left;
        poser.PutHand(side, {hand.x, hand.y * body.legs, hand.z * body.arms}, {0.8f * x, 0.3f, -0.4f}, 0, -30);
    }
}

// Two draws, and between them the hand rests before his belt.
void PoseSmoke(Poser& poser, float t, float length) {
    const Body& body = poser.GetBody();
    const float draw = SmoothStep(0, 1, 2.2f * Swing(t, length / 2) - 0.6f);
    PoseStand(poser, t, length, 0.9f, {-5 * draw, 12 * Swing(t, length), 0});
    HangArm(poser, 0, t, length);
    const Vector3 rest =
        poser.place[Bone::Chest] + Vector3{0.17f * body.shoulders, 0.02f * body.torso, 0.22f * body.arms};
    const Vector3 mouth =
        poser.place[Bone::Head] + poser.turn[Bone::Head] * (Vector3{0.045f, -0.060f, 0.150f} * body.head);
    poser.PutHand(1, Lerp(rest, mouth, draw), {0.8f, -1, -0.1f});
}

// Forearms on the knees; he looks about.
void PoseSitLow(Poser& poser, float t, float length) {
    const Body& body = poser.GetBody();
    const float slow = Swing(t, length);
    const float seat = stepHeight + 0.095f * body.limbs; // of the hips
    poser.SetTrunk({0, seat - poser.GetRest(Bone::ThighL).y, -0.16f}, Quaternion::Euler(2, 0, 0),
                   Quaternion::Euler(20 + 1.5f * slow, 3 * slow, 0),
                   Quaternion::Euler(4, 28 * Lazy(Swing(t, length, 0.2f)), 0));
    for (int side = 0; side < 2; ++side) {
        const float x = side ? 1.0f : -1.0f;
        const Vector3 rest = poser.GetRest(side ? Bone::FootR : Bone::FootL);
        poser.PutFoot(side, {x * 0.13f * body.feetApart, rest.y, (0.30f + 0.03f * x) * body.legs}, 0, 10);
        const Vector3 knee = poser.place[side ? Bone::ShinR : Bone::ShinL];
        poser.PutHand(side, knee + Vector3{-x * 0.05f, 0.07f * body.limbs, 0.05f}, {x, -0.6f, -0.4f}, 0, 40);
    }
}

// Scoops water up with a pot, empties it over his head, and rubs it in with the other hand.
void PoseBathe(Poser& poser, float t, float length) {
    const float share = t / length;
    const float lift = SmoothStep(0, 1, (share - 0.22f) / 0.2f) - SmoothStep(0, 1, (share - 0.72f) / 0.2f);
    const float rub = 0.05f * Swing(t, length / 9);
    const float bow = 24 - 14 * lift;
    PoseStoop(poser, bow, {-0.10f, 0.95f, 0.36f}, {0.12f, 0.93f, 0.38f});
    poser.turn[Bone::Head] = poser.turn[Bone::Chest] * Quaternion::Euler(20 * lift, 0, 0);
    Poser above = poser;
    const float size = poser.GetBody().head;
    const Vector3 neck = poser.place[Bone::Head];
    above.PutHand(1, neck + Vector3{0.10f, 0.36f, 0.06f} * size, {1, -0.2f, 0.3f}, 0, 20);
    above.PutHand(0, neck + Vector3{-0.14f, 0.17f + rub, 0.09f - rub} * size, {-1, -0.3f, 0.4f}, 0, 20);
    poser.Blend(above, lift, false);
}

// Rubs a cloth and now and then wrings it.
void PoseWash(Poser& poser, float t, float length) {
    const float rub = 0.09f * Swing(t, length / 3);
    const float up = 0.05f * (1 + Swing(t, length));
    PoseStoop(poser, 56 - 60 * up, {-0.07f, 0.50f + up, 0.46f - rub}, {0.07f, 0.50f + up, 0.46f + rub});
}

// One hand after the other reaches out and comes back: for leaves, nets and whatever lies at the height of the hips.
void PosePick(Poser& poser, float t, float length) {
    const float left = Swing(t, length / 3), right = Swing(t, length / 3, 0.5f);
    const auto reach = [](float x, float way) {
        return Vector3{x * (1.6f + 0.5f * way), 0.92f + 0.05f * way, 0.44f + 0.10f * way};
    };
    PoseStoop(poser, 22 + 4 * Swing(t, length), reach(-0.09f, left), reach(0.09f, right));
    poser.turn[Bone::Head] = Quaternion::Euler(30, 18 * Swing(t, length), 0);
}

void PoseSleep(Poser& poser, float t, float length) {
    PoseSit(poser, 0, 1);
    const float breath = Swing(t, length / 2);
    const Quaternion nod = Quaternion::Euler(33 + 2 * breath, 6, -9);
    poser.turn[Bone::Head] = poser.turn[Bone::Chest] * nod;
}

// To the neighbour on one side, with the hand that is farther from him.
void PoseSeatedTalk(Poser& poser, float t, float length, float side) {
    PoseSit(poser, 0, 1);
    const float nod = Swing(t, length / 4);
    poser.turn[Bone::Head] = Quaternion::Euler(2 + 4 * nod, side * (50 + 6 * Swing(t, length / 2)), 3 * nod);
    const float beat = Swing(t, length / 5);
    const float lifted = Clamp01(0.5f + 0.8f * Swing(t, length, 0.2f)); // between two points it rests
    Poser speaking = poser;
    speaking.SwingArm(side > 0 ? 0 : 1, 26 + 6 * beat, 10, 72 + 16 * beat, {-0.3f, 0.1f, 1});
    poser.Blend(speaking, SmoothStep(0, 1, lifted), false);
}

// At what passes the window, and now and then ahead.
void PoseLookOut(Poser& poser, float t, float length, float side) {
    PoseSit(poser, 0, 1);
    const float outside = Clamp01(0.8f + 0.9f * Swing(t, length));
    const float follows = 7 * Swing(t, length / 3);
    poser.turn[Bone::Head] =
        Quaternion::Euler(3, side * (12 + 50 * SmoothStep(0, 1, outside) + follows), -4 * side * outside);
}

// At the wheel of a bus; now and then he looks into his mirrors.
void PoseDrive(Poser& poser, float t, float length) {
    constexpr Vector3 hub{0, 0.58f, 0.53f};
    constexpr float radius = 0.235f;
    constexpr Vector3 palm{0.01f, -0.03f, 0.08f}; // from the wrist
    PoseSit(poser, 0, 1, 24);
    const float mirror = std::pow(Swing(t, length), 5.0f);
    poser.turn[Bone::Head] = Quaternion::Euler(4, 34 * mirror, 0);
    for (int side = 0; side < 2; ++side) {
        const float x = side ? 1.0f : -1.0f;
        poser.PutHand(side, hub + Vector3{x * (radius + palm.x), 0, 0} - Vector3{0, palm.y, palm.z},
                      {x * 0.7f, -1, -0.2f}, 0, -60);
    }
}

} // namespace

static_assert(infos.size() == engine::memberCount<Motion>);

const MotionInfo& GetInfo(Motion motion) { return infos[static_cast<std::size_t>(motion)]; }

void PoseSit(Poser& poser, float t, float share, float bow) {
    const Body& body = poser.GetBody();
    const float slow = Swing(t, sittingLength);
    // The seat is 0.485 m high whoever sits on it; short legs dangle.
    const Vector3 seated{0, 0.485f + 0.095f * body.limbs - poser.GetRest(Bone::ThighL).y, -0.075f};
    const Vector3 standing{0, -0.01f, seatDepth};
    const float s = share;
    const float lean = std::sin(pi * Clamp01(s)) * 23; // the seat in front is near
    Vector3 hips = standing + (seated - standing) * SmoothStep(0, 1, s);
    hips.z = standing.z + (seated.z - standing.z) * SmoothStep(0, 1, std::min(s * 1.15f, 1.0f));
    poser.SetTrunk(hips, Quaternion::Euler(lean * 0.6f - 8 * s, 0, 0),
                   Quaternion::Euler(lean + bow + (-4 + 1.0f * slow) * s, 2 * slow * s, 0),
                   Quaternion::Euler(lean * 0.3f + 2 * s, 14 * Lazy(slow) * s, 0));
    const float knee = poser.GetRest(Bone::ThighL).y - poser.GetRest(Bone::ShinL).y;
    Poser inLap = poser;
    for (int side = 0; side < 2; ++side) {
        const float x = side ? 1.0f : -1.0f;
        const Vector3 rest = poser.GetRest(side ? Bone::FootR : Bone::FootL);
        const float shin = poser.GetRest(Bone::ShinL).y - rest.y;
        // Soft seats let thighs sink in; people with shorter legs stand on their toes, or let them hang.
        const float dangle = std::max(0.0f, 0.485f + 0.035f * body.limbs - shin - rest.y - 0.03f) * s;
        const float z = 0.33f + std::min(knee - 0.415f, 0.0f) * s;
        poser.PutFoot(side,
                      {x * (0.075f + 0.03f * s * body.feetApart), rest.y + dangle, z + (side ? 0.02f : -0.02f) * s},
                      dangle > 0.05f ? 15 * s : 400 * dangle);
        const float reach = 0.15f + 0.40f * s; // along the thigh
        const Vector3 lap = poser.place[side ? Bone::ShinR : Bone::ShinL] * reach +
                            poser.place[side ? Bone::ThighR : Bone::ThighL] * (1 - reach) +
                            Vector3{-x * 0.015f, 0.100f * body.limbs, 0};
        poser.SwingArm(side, 2 + 30 * s - lean * 0.4f, 8, 14 + 40 * s, {-0.4f, 0, 1});
        inLap.PutHand(side, lap, {x * 0.75f, -0.4f, -0.6f}, 0, 62);
    }
    poser.Blend(inLap, SmoothStep(0, 1, s / 0.4f), false); // hands hold on to the thighs on the way
}

void PoseLie(Poser& poser, float t) {
    const Body& body = poser.GetBody();
    const float breath = Swing(t, sittingLength / 2);
    PoseStill(poser);
    poser.turn[Bone::Head] = Quaternion::Euler(10, 24, 0);
    const Vector3 belly = poser.place[Bone::Chest] +
                          Vector3{0.085f * body.waist, 0.06f * body.torso, 0.140f + body.belly + 0.006f * breath};
    poser.PutHand(1, belly, {1, -0.4f, -0.1f}, -30, 50);
    const Vector3 thigh = poser.place[Bone::ThighL] + Vector3{-0.04f * body.hips, 0.0f, 0.125f * body.limbs};
    poser.PutHand(0, thigh, {-1, -0.4f, -0.1f});
    poser.turn[Bone::HandL] = Quaternion::Euler(0, 90, 0); // a bag in it lies on his legs
    constexpr float thickness = 0.11f;                     // of a back
    constexpr float towardsHead = 0.08f;
    poser.Move(-poser.place[Bone::Hips]);
    poser.Turn(Quaternion::Euler(-90, 0, 0));
    poser.Move({0, thickness, -towardsHead});
}

void MakePose(Poser& poser, Motion motion, float t) {
    const float length = GetInfo(motion).length;
    switch (motion) {
    case Motion::Stand:
        PoseStand(poser, t, length, 1, {1, 10 * Lazy(Swing(t, length, 0.3f)), 0});
        HangArm(poser, 0, t, length);
        HangArm(poser, 1, t, length);
        break;
    case Motion::StandBored:
        PoseBored(poser, t, length);
        break;
    case Motion::Still:
        PoseStill(poser);
        break;
    case Motion::Walk:
    case Motion::WalkCarrying:
        PoseGait(poser, walking, t / length, motion == Motion::WalkCarrying);
        break;
    case Motion::Run:
        PoseGait(poser, running, t / length);
        break;
    case Motion::SitDown:
        PoseSit(poser, 0, std::min(SmoothStep(0, 1, t / length), 0.999f));
        break;
    case Motion::Sit:
        PoseSit(poser, t, 1);
        break;
    case Motion::StandUp:
        PoseSit(poser, 0, std::min(SmoothStep(1, 0, t / length), 0.999f));
        break;
    case Motion::Sleep:
        PoseSleep(poser, t, length);
        break;
    case Motion::Lie:
        PoseLie(poser, t);
        break;
    case Motion::Phone:
        PosePhone(poser, t, length);
        break;
    case Motion::ReadPhone:
        PoseReadPhone(poser, t, length);
        break;
    case Motion::Wave:
        PoseWave(poser, t, length);
        break;
    case Motion::Greet:
        PoseGreet(poser, t, length);
        break;
    case Motion::Talk:
        PoseTalk(poser, t, length);
        break;
    case Motion::Eat:
        PoseEat(poser, t, length);
        break;
    case Motion::SitTalkLeft:
    case Motion::SitTalkRight:
        PoseSeatedTalk(poser, t, length, motion == Motion::SitTalkLeft ? -1.0f : 1.0f);
        break;
    case Motion::LookOutLeft:
    case Motion::LookOutRight:
        PoseLookOut(poser, t, length, motion == Motion::LookOutLeft ? -1.0f : 1.0f);
        break;
    case Motion::Drive:
        PoseDrive(poser, t, length);
        break;
    case Motion::Bathe:
        PoseBathe(poser, t, length);
        break;
    case Motion::Wash:
        PoseWash(poser, t, length);
        break;
    case Motion::Pick:
        PosePick(poser, t, length);
        break;
    case Motion::SitLow:
        PoseSitLow(poser, t, length);
        break;
    case Motion::Smoke:
        PoseSmoke(poser, t, length);
        break;
    }
    poser.KeepStickUpright();
}

} // namespace people
