#include "game/people/figures/FigureParts.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace people {

using Detail::far;
using Detail::middle;
using Detail::near;
using engine::Clamp01;
using engine::Vector3;

namespace {

struct Limb {
    float at, width, depth;
    int bone, other;
    float share;
    int last;
};

void AddAlongArm(Sculptor& to, int side, Stuff stuff, std::span<const Limb> limbs, std::array<int, 3> sides,
                 int last = far) {
    const float x = side ? 1.0f : -1.0f;
    const Vector3 down{armDown.x * x, armDown.y, 0};
    const Vector3 across{-armDown.y * x, armDown.x, 0};
    const Vector3 shoulder = GetManJoints()[side ? Bone::ArmR : Bone::ArmL];
    const int shift = side ? 3 : 0;
    std::vector<Ring> rings;
    for (const Limb& limb : limbs) {
        const float hand = engine::Clamp01((limb.at - 0.55f) / 0.16f); // fingers hang a little inwards
        const float cap = Clamp01((0.045f - limb.at) / 0.085f);
        rings.push_back({.center = shoulder + down * limb.at + Vector3{-0.016f * x, 0, 0.012f} * (hand * hand) +
                                   Vector3{-0.045f * x, 0, 0} * (cap * cap),
                         .width = limb.width,
                         .front = limb.depth,
                         .back = limb.depth,
                         .bone = limb.bone + shift,
                         .other = cap > 0          ? static_cast<int>(Bone::Chest)
                                  : limb.other < 0 ? -1
                                                   : limb.other + shift,
                         .share = cap > 0 ? cap * 0.7f : limb.share,
                         .last = limb.last});
    }
    to.Add({.stuff = stuff, .space = side ? Space::ArmR : Space::ArmL, .right = across, .sides = sides, .last = last},
           rings);
}

} // namespace

void AddArms(Sculptor& to, const FigurePlan& plan) {
    const bool isLong = plan.hasLongSleeves || plan.top == TopKind::Kurta;
    constexpr Stuff sleeve = Stuff::Collar; // without what is painted on the front of shirts
    const float end = plan.top == TopKind::Blouse ? 0.13f : plan.top == TopKind::Kameez ? 0.25f : 0.20f;
    const float loose = plan.top == TopKind::Blouse || plan.top == TopKind::Kameez ? 0.90f : 1.0f;
    for (int side = 0; side < 2; ++side) {
        if (isLong) {
            const Limb limbs[] = {{-0.040f, 0, 0, Bone::ArmL, -1, 0, far},
                                  {-0.018f, 0.040f, 0.048f, Bone::ArmL, -1, 0, near},
                                  {0.045f, 0.051f, 0.060f, Bone::ArmL, -1, 0, middle},
                                  {0.230f, 0.044f, 0.047f, Bone::ArmL, Bone::ForearmL, 0.15f, near},
                                  {0.275f, 0.043f, 0.046f, Bone::ArmL, Bone::ForearmL, 0.5f, far},
                                  {0.320f, 0.043f, 0.045f, Bone::ArmL, Bone::ForearmL, 0.85f, near},
                                  {0.505f, 0.033f, 0.036f, Bone::ForearmL, -1, 0, far},
                                  {0.500f, 0.022f, 0.026f, Bone::ForearmL, -1, 0, near}};
            AddAlongArm(to, side, sleeve, limbs, {8, 4, 3});
        } else {
            const Limb limbs[] = {{-0.040f, 0, 0, Bone::ArmL, -1, 0, middle},
                                  {-0.018f, 0.040f * loose, 0.048f * loose, Bone::ArmL, -1, 0, near},
                                  {0.045f, 0.052f * loose, 0.061f * loose, Bone::ArmL, -1, 0, middle},
                                  {end, 0.053f * loose, 0.060f * loose, Bone::ArmL, -1, 0, middle},
                                  {end - 0.004f, 0.036f, 0.040f, Bone::ArmL, -1, 0, near}};
            AddAlongArm(to, side, sleeve, limbs, {8, 4, 3}, middle);
            const Limb skin[] = {{end - 0.03f, 0.038f, 0.043f, Bone::ArmL, -1, 0, middle},
                                 {0.275f, 0.034f, 0.038f, Bone::ArmL, Bone::ForearmL, 0.5f, middle},
                                 {0.335f, 0.036f, 0.039f, Bone::ForearmL, -1, 0, near},
                                 {0.520f, 0.019f, 0.026f, Bone::ForearmL, Bone::HandL, 0.5f, middle}};
            AddAlongArm(to, side, Stuff::Skin, skin, {7, 4, 3}, middle);
            if (to.level == far) { // one piece, in the colour that shows most
                const Limb arm[] = {{-0.03f, 0.02f, 0.03f, Bone::ArmL, -1, 0, far},
                                    {0.27f, 0.042f, 0.046f, Bone::ArmL, Bone::ForearmL, 0.5f, far},
                                    {0.66f, 0.016f, 0.03f, Bone::HandL, -1, 0, far}};
                AddAlongArm(to, side, Stuff::Skin, arm, {8, 4, 3});
            }
        }
        const Limb hand[] = {{0.495f, 0.018f, 0.024f, Bone::ForearmL, Bone::HandL, 0.3f, middle},
                             {0.562f, 0.0175f, 0.038f, Bone::HandL, -1, 0, near},
                             {0.620f, 0.0165f, 0.040f, Bone::HandL, -1, 0, middle},
                             {0.680f, 0.012f, 0.030f, Bone::HandL, -1, 0, near},
                             {0.704f, 0, 0, Bone::HandL, -1, 0, middle}};
        AddAlongArm(to, side, Stuff::Skin, hand, {6, 3, 3}, middle);
        if (to.level == near) {
            const float x = side ? 1.0f : -1.0f;
            const Vector3 wrist = GetManJoints()[side ? Bone::HandR : Bone::HandL];
            const int bone = side ? Bone::HandR : Bone::HandL;
            const Ring thumb[] = {{.center = wrist + Vector3{0, -0.020f, 0.022f},
                                   .width = 0.013f,
                                   .front = 0.012f,
                                   .back = 0.012f,
                                   .bone = bone},
                                  {.center = wrist + Vector3{-0.006f * x, -0.058f, 0.047f},
                                   .width = 0.0105f,
                                   .front = 0.010f,
                                   .back = 0.011f,
                                   .bone = bone},
                                  {.center = wrist + Vector3{-0.010f * x, -0.090f, 0.053f},
                                   .width = 0.008f,
                                   .front = 0.007f,
                                   .back = 0.008f,
                                   .bone = bone},
                                  {.center = wrist + Vector3{-0.011f * x, -0.098f, 0.054f}, .bone = bone}};
            to.Add({.stuff = Stuff::Skin, .space = side ? Space::ArmR : Space::ArmL, .sides = {4, 4, 3}}, thumb);
        }
        if (plan.hasPhone && side == 1 && to.level < far) {
            const Vector3 palm = GetManJoints()[Bone::HandR] + Vector3{-0.024f, -0.085f, 0.012f};
            const Ring phone[] = {{.center = palm + Vector3{0, -0.075f, 0}, .bone = Bone::HandR},
                                  {.center = palm + Vector3{0, -0.075f, 0},
                                   .width = 0.005f,
                                   .front = 0.037f,
                                   .back = 0.037f,
                                   .bone = Bone::HandR,
                                   .square = 8},
                                  {.center = palm + Vector3{0, 0.075f, 0},
                                   .width = 0.005f,
                                   .front = 0.037f,
                                   .back = 0.037f,
                                   .bone = Bone::HandR,
                                   .square = 8},
                                  {.center = palm + Vector3{0, 0.075f, 0}, .bone = Bone::HandR}};
            to.Add({.stuff = Stuff::Stick, .space = Space::ArmR, .sides = {4, 4, 3}}, phone);
        }
    }
}

void AddFeet(Sculptor& to, const FigurePlan& plan) {
    for (int side = 0; side < 2; ++side) {
        const float x = side ? 1.0f : -1.0f;
        const int bone = side ? Bone::FootR : Bone::FootL;
        const Vector3 at{0.092f * x, 0, 0};
        const auto build = [&](Stuff stuff, float height, float wide, float sole, int last) {
            const auto ring = [&](float z, float width, float top, int lastLevel) {
                const float h = top * height;
                return Ring{.center = at + Vector3{0.004f * x * (z > 0.05f), sole + h * 0.42f, z},
                            .width = width * wide,
                            .front = h * 0.58f,
                            .back = h * 0.42f,
                            .bone = bone,
                            .last = lastLevel,
                            .square = 2.7f};
            };
            const Ring rings[] = {ring(-0.070f, 0, 0, far),           ring(-0.060f, 0.029f, 0.070f, near),
                                  ring(0.015f, 0.036f, 0.082f, far),  ring(0.085f, 0.043f, 0.056f, middle),
                                  ring(0.150f, 0.037f, 0.038f, near), ring(0.178f, 0, 0, far)};
            to.Add({.stuff = stuff, .ahead = Vector3::Up(), .sides = {7, 4, 3}, .last = last}, rings);
        };
        build(plan.hasSandals ? Stuff::White : Stuff::Shoes, plan.hasSandals ? 0.95f : 1.08f,
              plan.hasSandals ? 0.98f : 1.08f, 0, middle);
    }
}

} // namespace people
