#include "game/people/figures/FigureParts.h"

namespace people {

using Detail::middle;
using Detail::near;
using engine::Vector3;

namespace {

void AddBox(Sculptor& to, Stuff stuff, Vector3 center, Vector3 size, int bone, Space space, int last = middle,
            float round = 4) {
    const float h = size.y * 0.5f;
    const Ring rings[] = {{.center = center - Vector3{0, h, 0}, .bone = bone},
                          {.center = center - Vector3{0, h, 0},
                           .width = size.x * 0.42f,
                           .front = size.z * 0.40f,
                           .back = size.z * 0.40f,
                           .bone = bone,
                           .last = near,
                           .square = round},
                          {.center = center - Vector3{0, h * 0.85f, 0},
                           .width = size.x * 0.5f,
                           .front = size.z * 0.5f,
                           .back = size.z * 0.5f,
                           .bone = bone,
                           .square = round},
                          {.center = center + Vector3{0, h * 0.75f, 0},
                           .width = size.x * 0.5f,
                           .front = size.z * 0.46f,
                           .back = size.z * 0.46f,
                           .bone = bone,
                           .square = round},
                          {.center = center + Vector3{0, h, 0},
                           .width = size.x * 0.36f,
                           .front = size.z * 0.30f,
                           .back = size.z * 0.30f,
                           .bone = bone,
                           .last = near,
                           .square = round},
                          {.center = center + Vector3{0, h, 0}, .bone = bone}};
    to.Add({.stuff = stuff, .space = space, .right = Vector3::Right(), .sides = {8, 4, 4}, .last = last}, rings);
}

void AddStrap(Sculptor& to, std::span<const BandPoint> points) { to.AddBand(Stuff::Bag, points, 1, near, 0); }

} // namespace

void AddLuggage(Sculptor& to, const FigurePlan& plan) {
    if (plan.hasBackpack) {
        AddBox(to, Stuff::Bag, {0, 1.20f, -0.195f}, {0.29f, 0.38f, 0.16f}, Bone::Chest, Space::Trunk);
        AddBox(to, Stuff::Bag, {0, 1.13f, -0.285f}, {0.22f, 0.17f, 0.06f}, Bone::Chest, Space::Trunk, near);
        for (float x : {-1.0f, 1.0f}) {
            const auto at = [&](float y, float degrees, float wide) {
                const float angle = x > 0 ? degrees : 360 - degrees;
                return BandPoint{OnBody(y, angle - wide, 0.009f), OnBody(y, angle + wide, 0.009f), Bone::Chest};
            };
            const BandPoint strap[] = {
                at(1.08f, 84, 5),
                at(1.20f, 122, 6),
                at(1.36f, 137, 8),
                {Vector3{0.088f * x, 1.462f, -0.01f}, Vector3{0.130f * x, 1.449f, -0.01f}, Bone::Chest},
                {Vector3{0.088f * x, 1.37f, -0.13f}, Vector3{0.130f * x, 1.37f, -0.13f}, Bone::Chest}};
            AddStrap(to, strap);
        }
    }
    if (plan.hasShoulderBag) { // from the left shoulder to the right hip
        AddBox(to, Stuff::Bag, {0.215f, 0.86f, -0.07f}, {0.08f, 0.23f, 0.27f}, Bone::Hips, Space::Trunk);
        const BandPoint strap[] = {
            {OnBody(0.95f, 72, 0.014f), OnBody(0.94f, 86, 0.014f), Bone::Hips},
            {OnBody(1.03f, 100, 0.016f), OnBody(1.01f, 110, 0.016f), Bone::Hips, Bone::Chest, 0.5f},
            {OnBody(1.12f, 128, 0.016f), OnBody(1.09f, 136, 0.016f), Bone::Chest, Bone::Hips, 0.3f},
            {OnBody(1.21f, 158, 0.016f), OnBody(1.18f, 164, 0.016f), Bone::Chest},
            {OnBody(1.285f, 184, 0.018f), OnBody(1.255f, 190, 0.018f), Bone::Chest},
            {OnBody(1.345f, 205, 0.018f), OnBody(1.32f, 211, 0.018f), Bone::Chest},
            {OnBody(1.41f, 224, 0.015f), OnBody(1.39f, 232, 0.015f), Bone::Chest},
            {Vector3{-0.095f, 1.466f, -0.01f}, Vector3{-0.128f, 1.455f, -0.01f}, Bone::Chest},
            {Vector3{-0.092f, 1.456f, -0.058f}, Vector3{-0.125f, 1.442f, -0.058f}, Bone::Chest},
            {OnBody(1.38f, 325, 0.016f), OnBody(1.36f, 317, 0.016f), Bone::Chest},
            {OnBody(1.30f, 340, 0.018f), OnBody(1.27f, 334, 0.018f), Bone::Chest},
            {OnBody(1.21f, 1, 0.018f), OnBody(1.18f, 355, 0.018f), Bone::Chest},
            {OnBody(1.12f, 22, 0.018f), OnBody(1.09f, 15, 0.018f), Bone::Chest, Bone::Hips, 0.3f},
            {OnBody(1.03f, 43, 0.018f), OnBody(1.01f, 35, 0.018f), Bone::Hips, Bone::Chest, 0.5f},
            {OnBody(0.96f, 62, 0.016f), OnBody(0.94f, 54, 0.016f), Bone::Hips}};
        AddStrap(to, strap);
    }
    const Vector3 left = GetManJoints()[Bone::HandL];
    if (to.body.hasStick) {
        const Vector3 at = left + Vector3{-0.012f, -0.085f, 0.03f};
        const Ring stick[] = {{.center = at + Vector3{0, -0.80f, 0.10f},
                               .width = 0.011f,
                               .front = 0.011f,
                               .back = 0.011f,
                               .bone = Bone::HandL},
                              {.center = at + Vector3{0, 0.05f, 0},
                               .width = 0.014f,
                               .front = 0.014f,
                               .back = 0.014f,
                               .bone = Bone::HandL},
                              {.center = at + Vector3{0, 0.06f, 0}, .bone = Bone::HandL}};
        to.Add({.stuff = Stuff::Stick, .space = Space::ArmL, .sides = {5, 3, 3}, .last = middle}, stick);
    }
}

} // namespace people
