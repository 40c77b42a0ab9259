#include "game/people/figures/FigureParts.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace people {

using Detail::far;
using Detail::middle;
using Detail::near;
using Drape::shins;
using Drape::thighs;
using engine::Clamp01;

namespace {

// Thighs are slimmer below cloth, which would show them through its folds.
enum class Cover {
    None,
    Shirt,
    Kurta // down to the knees: there legs begin, as a long stride would take them through it
};

void AddLegs(Sculptor& to, Stuff stuff, Cover cover, float thigh, float shin, float hem, float end, int last = far) {
    for (int side = 0; side < 2; ++side) {
        const float x = side ? 1.0f : -1.0f;
        const int upper = side ? Bone::ThighR : Bone::ThighL;
        const auto ring = [&](float y, float width, float depth, int bone, int other, float share, int lastLevel) {
            return Ring{.center = {x * (0.088f + 0.004f * (0.9f - y)), y,
                                   y < 0.45f ? -0.012f * Clamp01((0.45f - y) * 5) * Clamp01(y * 6) : 0.004f},
                        .width = width,
                        .front = depth,
                        .back = depth * 1.04f,
                        .bone = bone,
                        .other = other,
                        .share = share,
                        .last = lastLevel,
                        .square = 2.15f};
        };
        std::vector<Ring> rings;
        const bool isLong = end < 0.4f;
        if (cover == Cover::Kurta) {
            rings.push_back(ring(0.555f, 0.036f, 0.036f, upper, -1, 0, far));
        } else {
            const float slim = cover == Cover::Shirt ? 0.92f : 1.0f;
            rings.push_back(ring(0.82f, 0.086f * thigh * slim, 0.098f * thigh * slim, upper, -1, 0, far));
            if (isLong) { // the knee
                rings.push_back(ring(0.560f, 0.066f * thigh, 0.073f * thigh, upper, -1, 0, near));
            }
        }
        if (isLong) {
            rings.push_back(ring(0.485f, 0.061f * shin, 0.068f * shin, upper, upper + 1, 0.5f, middle));
            rings.push_back(ring(0.410f, 0.057f * shin, 0.065f * shin, upper + 1, -1, 0, near));
            rings.push_back(ring(end + 0.10f, 0.3f * 0.056f * shin + 0.7f * hem,
                                 0.3f * 0.06f * shin + 0.72f * hem * 1.12f, upper + 1, -1, 0, near));
            rings.push_back(ring(end, hem, hem * 1.16f, upper + 1, -1, 0, far));
        } else {
            rings.push_back(ring(end, 0.074f * thigh, 0.080f * thigh, upper, -1, 0, far));
            rings.push_back(ring(end + 0.004f, 0.05f, 0.055f, upper, -1, 0, near));
        }
        to.Add({.stuff = stuff, .sides = {8, 5, 3}, .last = last}, rings);
    }
}

// Bare legs or socks below a hem.
void AddShins(Sculptor& to, Stuff stuff, float from, float end, int last = middle) {
    for (int side = 0; side < 2; ++side) {
        const float x = side ? 1.0f : -1.0f;
        const int shin = side ? Bone::ShinR : Bone::ShinL;
        std::vector<Ring> rings;
        if (from > 0.5f) {
            rings.push_back(
                {.center = {x * 0.090f, from, 0}, .width = 0.060f, .front = 0.064f, .back = 0.066f, .bone = shin - 1});
            rings.push_back({.center = {x * 0.090f, 0.485f, 0.002f},
                             .width = 0.048f,
                             .front = 0.054f,
                             .back = 0.054f,
                             .bone = shin - 1,
                             .other = shin,
                             .share = 0.5f});
        }
        const auto add = [&](float y, float width, float depth, float z, int lastLevel) {
            if (y < from && y >= end) {
                rings.push_back({.center = {x * 0.091f, y, z},
                                 .width = width,
                                 .front = depth,
                                 .back = depth * 1.15f,
                                 .bone = shin,
                                 .last = lastLevel});
            }
        };
        add(std::min(from, 0.42f) - 0.001f, 0.046f, 0.050f, -0.008f, far);
        add(0.34f, 0.050f, 0.052f, -0.014f, near);
        add(0.22f, 0.040f, 0.042f, -0.012f, near);
        add(0.10f, 0.030f, 0.034f, -0.008f, middle);
        add(0.055f, 0.032f, 0.038f, -0.006f, far);
        to.Add({.stuff = stuff, .sides = {8, 4, 3}, .last = last}, rings);
    }
}

} // namespace

void AddBottom(Sculptor& to, const FigurePlan& plan) {
    const bool showsHips = plan.top == TopKind::ShirtIn || plan.top == TopKind::Pinafore;
    if (showsHips && plan.bottom != BottomKind::SchoolSkirt) {
        const Stripe hips[] = {{0.80f, 0.176f, 0.102f, 0.110f, 0, 0, 0, far, thighs},
                               {0.90f, 0.177f, 0.113f, 0.127f, Bone::Hips, -1, 0, middle},
                               {1.01f, 0.160f, 0.110f, 0.110f, Bone::Hips, -1, 0, far}};
        AddTrunk(to, Stuff::Bottom, hips);
        const Stripe belt[] = {{0.975f, 0.168f, 0.115f, 0.119f, Bone::Hips, -1, 0, near},
                               {1.008f, 0.162f, 0.113f, 0.113f, Bone::Hips, -1, 0, near}};
        AddTrunk(to, Stuff::Trim, belt, {12, 8, 4}, near);
    }
    const bool isLong = plan.top == TopKind::Kurta || plan.top == TopKind::Kameez;
    const Cover cover = showsHips ? Cover::None : isLong ? Cover::Kurta : Cover::Shirt;
    switch (plan.bottom) {
    case BottomKind::Trousers:
        AddLegs(to, Stuff::Bottom, cover, 1.0f, 1.06f, 0.060f, 0.045f);
        break;
    case BottomKind::Jeans:
        AddLegs(to, Stuff::Bottom, cover, 0.97f, 0.95f, 0.048f, 0.060f);
        break;
    case BottomKind::Churidar:
        AddLegs(to, Stuff::Bottom, cover, 0.95f, 0.88f, 0.038f, 0.070f);
        break;
    case BottomKind::Shorts:
        AddLegs(to, Stuff::Bottom, cover, 1.04f, 1, 0, 0.56f);
        AddShins(to, Stuff::Skin, 0.60f, 0.05f, far);
        break;
    case BottomKind::Dhoti: {
        const Stripe cloth[] = {{0.185f, 0.10f, 0.08f, 0.08f, 0, 0, 0, near, shins},
                                {0.18f, 0.168f, 0.118f, 0.122f, 0, 0, 0, far, shins},
                                {0.36f, 0.172f, 0.118f, 0.126f, 0, 0, 0, near, shins},
                                {0.52f, 0.176f, 0.120f, 0.128f, 0, 0, 0, middle, thighs},
                                {0.72f, 0.178f, 0.118f, 0.128f, 0, 0, 0, near, thighs},
                                {0.92f, 0.168f, 0.108f, 0.118f, Bone::Hips, -1, 0, far}};
        AddTrunk(to, Stuff::Skirt, cloth, {12, 6, 4});
        AddShins(to, Stuff::Skin, 0.30f, 0.05f);
        break;
    }
    case BottomKind::Sari: {
        const Stripe cloth[] = {{0.045f, 0.13f, 0.09f, 0.09f, 0, 0, 0, near, shins},
                                {0.04f, 0.176f, 0.142f, 0.136f, 0, 0, 0, far, shins},
                                {0.22f, 0.168f, 0.130f, 0.126f, 0, 0, 0, near, shins},
                                {0.42f, 0.168f, 0.122f, 0.124f, 0, 0, 0, middle, shins},
                                {0.56f, 0.174f, 0.120f, 0.126f, 0, 0, 0, near, thighs},
                                {0.74f, 0.180f, 0.118f, 0.130f, 0, 0, 0, middle, thighs},
                                {0.90f, 0.176f, 0.114f, 0.128f, Bone::Hips, -1, 0, far},
                                {0.985f, 0.163f, 0.111f, 0.112f, Bone::Hips, -1, 0, near},
                                {1.03f, 0.154f, 0.107f, 0.104f, Bone::Hips, Bone::Chest, 0.3f, far},
                                {1.028f, 0.14f, 0.095f, 0.09f, Bone::Hips, Bone::Chest, 0.3f, near}};
        AddTrunk(to, Stuff::Skirt, cloth, {14, 6, 4});
        break;
    }
    case BottomKind::SchoolSkirt: {
        const Stripe cloth[] = {{0.505f, 0.15f, 0.11f, 0.11f, 0, 0, 0, near, thighs},
                                {0.50f, 0.222f, 0.172f, 0.176f, 0, 0, 0, far, thighs},
                                {0.70f, 0.205f, 0.150f, 0.156f, 0, 0, 0, near, thighs},
                                {0.88f, 0.180f, 0.120f, 0.130f, Bone::Hips, -1, 0, middle},
                                {1.01f, 0.160f, 0.112f, 0.111f, Bone::Hips, -1, 0, far},
                                {1.008f, 0.14f, 0.095f, 0.095f, Bone::Hips, -1, 0, near}};
        AddTrunk(to, Stuff::Bottom, cloth, {12, 6, 4});
        AddShins(to, Stuff::Skin, 0.58f, 0.22f, far);
        AddShins(to, Stuff::White, 0.26f, 0.05f, far);
        break;
    }
    }
}

} // namespace people
