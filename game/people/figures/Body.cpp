#include "game/people/figures/Body.h"

#include "engine/maths/Maths.h"

#include <cmath>

namespace people {

using engine::Clamp01;
using engine::SmoothStep;
using engine::Vector3;

static constexpr float hipHeight = 0.90f;
static constexpr float neckHeight = 1.47f;

const std::array<Vector3, Bone::count>& GetManJoints() {
    static const std::array<Vector3, Bone::count> joints = [] {
        std::array<Vector3, Bone::count> j;
        j[Bone::Hips] = {0, 0.96f, 0};
        j[Bone::Chest] = {0, 1.08f, -0.01f};
        j[Bone::Head] = {0, neckHeight, -0.012f};
        for (int side = 0; side < 2; ++side) {
            const float x = side ? 1.0f : -1.0f;
            const Vector3 down{armDown.x * x, armDown.y, 0};
            j[side ? Bone::ArmR : Bone::ArmL] = {0.172f * x, 1.392f, -0.005f};
            j[side ? Bone::ForearmR : Bone::ForearmL] = j[side ? Bone::ArmR : Bone::ArmL] + down * 0.275f;
            j[side ? Bone::HandR : Bone::HandL] = j[side ? Bone::ArmR : Bone::ArmL] + down * 0.525f;
            j[side ? Bone::ThighR : Bone::ThighL] = {0.088f * x, hipHeight, 0};
            j[side ? Bone::ShinR : Bone::ShinL] = {0.090f * x, 0.485f, 0};
            j[side ? Bone::FootR : Bone::FootL] = {0.092f * x, 0.085f, -0.005f};
        }
        return j;
    }();
    return joints;
}

static float Bump(float value, float middle, float width) {
    const float t = (value - middle) / width;
    return std::exp(-t * t);
}

Vector3 Body::Map(Vector3 p, Space space) const {
    if (space == Space::Head) {
        const Vector3 neck = GetManJoints()[Bone::Head];
        return Map(neck, Space::Trunk) + (p - neck) * head;
    }
    if (space != Space::Trunk) {
        const Vector3 shoulder = GetManJoints()[space == Space::ArmL ? Bone::ArmL : Bone::ArmR];
        const Vector3 away = p - shoulder;
        return Map(shoulder, Space::Trunk) +
               Vector3{away.x * (0.4f * arms + 0.6f * limbs), away.y * arms, away.z * limbs};
    }
    const float y = p.y < hipHeight ? p.y * legs : hipHeight * legs + (p.y - hipHeight) * torso;
    float width = hips;
    if (p.y > 0.92f) {
        width = SmoothStep(hips, waist, (p.y - 0.92f) / 0.12f);
    }
    if (p.y > 1.06f) {
        width = SmoothStep(waist, shoulders, (p.y - 1.06f) / 0.2f);
    }
    if (p.y > 1.42f) {
        width = SmoothStep(shoulders, 0.5f * (head + limbs), (p.y - 1.42f) / 0.04f);
    }
    float z = p.z * (0.35f * limbs + 0.65f * width);
    const float front = Clamp01(p.z / 0.08f);
    z += front * (bust * Bump(p.y, 1.265f, 0.065f) + belly * Bump(p.y, 1.04f, 0.13f));
    return {p.x * width, y, z};
}

Vector3 Body::GetJoint(int bone) const {
    const Vector3 p = GetManJoints()[static_cast<std::size_t>(bone)];
    if (bone >= Bone::ArmL && bone <= Bone::HandR) {
        return Map(p, bone <= Bone::HandL ? Space::ArmL : Space::ArmR);
    }
    return Map(p, Space::Trunk);
}

} // namespace people
