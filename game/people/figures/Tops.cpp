#include "game/people/figures/FigureParts.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace people {

using Detail::far;
using Detail::middle;
using Detail::near;
using Drape::thighs;
using engine::Vector3;

void AddTrunk(Sculptor& to, Stuff stuff, std::span<const Stripe> stripes, std::array<int, 3> sides, int last) {
    std::vector<Ring> rings;
    for (const Stripe& s : stripes) {
        rings.push_back({.center = {0, s.y, -0.004f},
                         .width = s.width,
                         .front = s.front,
                         .back = s.back,
                         .bone = s.bone,
                         .other = s.other,
                         .share = s.share,
                         .last = s.last,
                         .drape = s.drape,
                         .square = s.y > 1.2f ? 2.35f : 2.2f});
    }
    to.Add({.stuff = stuff, .sides = sides, .last = last}, rings);
}

// The end of a sari: from the right hip across the chest over the left shoulder and down the back. Angles: 90 is the
// right, 180 the front, 270 the left.
static void AddPallu(Sculptor& to) {
    const BandPoint points[] = {
        {OnBody(1.015f, 70, 0.010f), OnBody(0.86f, 95, 0.012f), Bone::Hips, -1, 0, near},
        {OnBody(1.055f, 115, 0.014f), OnBody(0.87f, 140, 0.016f), Bone::Hips, Bone::Chest, 0.3f, middle},
        {OnBody(1.15f, 150, 0.016f), OnBody(0.96f, 185, 0.018f), Bone::Hips, Bone::Chest, 0.6f, near},
        {OnBody(1.265f, 176, 0.018f), OnBody(1.08f, 222, 0.018f), Bone::Chest, -1, 0, middle},
        {OnBody(1.365f, 200, 0.018f), OnBody(1.24f, 246, 0.020f), Bone::Chest, -1, 0, near},
        {OnBody(1.42f, 222, 0.018f), OnBody(1.375f, 258, 0.020f), Bone::Chest, -1, 0, near},
        {Vector3{-0.080f, 1.470f, -0.015f}, Vector3{-0.178f, 1.436f, -0.010f}, Bone::Chest, -1, 0, middle},
        {OnBody(1.37f, 336, 0.020f), OnBody(1.34f, 300, 0.024f), Bone::Chest, -1, 0, near},
        {OnBody(1.10f, 338, 0.030f), OnBody(1.08f, 296, 0.036f), Bone::Chest, Bone::Hips, 0.4f, near},
        {OnBody(0.68f, 342, 0.040f), OnBody(0.66f, 292, 0.046f), Bone::ThighL, Bone::Hips, 0.4f, middle}};
    to.AddBand(Stuff::Cloth, points, 3);
}

// A long scarf: behind the neck and down over both sides of the chest.
void AddScarf(Sculptor& to) {
    for (bool isLeft : {false, true}) {
        const float x = isLeft ? -1.0f : 1.0f;
        const auto at = [&](float y, float degrees, float away) {
            return OnBody(y, isLeft ? 360 - degrees : degrees, away);
        };
        const BandPoint half[] = {
            {Vector3{0, 1.468f, -0.088f}, Vector3{0, 1.405f, -0.118f}, Bone::Chest, -1, 0, near},
            {Vector3{0.072f * x, 1.472f, -0.030f}, Vector3{0.150f * x, 1.440f, -0.030f}, Bone::Chest, -1, 0, far},
            {at(1.385f, 150, 0.014f), at(1.375f, 112, 0.018f), Bone::Chest, -1, 0, near},
            {at(1.25f, 161, 0.020f), at(1.24f, 122, 0.020f), Bone::Chest, -1, 0, middle},
            {at(1.05f, 160, 0.022f), at(1.04f, 120, 0.022f), Bone::Chest, Bone::Hips, 0.5f, near},
            {at(0.74f, 164, 0.030f), at(0.72f, 116, 0.034f), Bone::ThighL, Bone::ThighR, isLeft ? 0.25f : 0.75f, far}};
        std::vector<BandPoint> points(half, half + std::size(half));
        to.AddBand(Stuff::Cloth, points, 2);
    }
}

void AddTop(Sculptor& to, const FigurePlan& plan) {
    const float hem = plan.top == TopKind::Kurta ? 0.47f : 0.52f;
    switch (plan.top) {
    case TopKind::ShirtOut:
    case TopKind::TShirt: {
        const Stripe stripes[] = {{0.805f, 0.150f, 0.090f, 0.095f, 0, 0, 0, near, thighs},
                                  {0.80f, 0.187f, 0.126f, 0.134f, 0, 0, 0, far, thighs},
                                  {0.900f, 0.180f, 0.119f, 0.129f, Bone::Hips, -1, 0, near},
                                  {1.02f, 0.162f, 0.112f, 0.110f, Bone::Hips, Bone::Chest, 0.45f, middle},
                                  {1.15f, 0.164f, 0.112f, 0.105f, Bone::Chest, -1, 0, near},
                                  {1.27f, 0.178f, 0.116f, 0.110f, Bone::Chest, -1, 0, far},
                                  {1.37f, 0.183f, 0.100f, 0.106f, Bone::Chest, -1, 0, near},
                                  {1.418f, 0.155f, 0.078f, 0.090f, Bone::Chest, -1, 0, middle},
                                  {1.455f, 0.078f, 0.058f, 0.070f, Bone::Chest, -1, 0, far}};
        AddTrunk(to, plan.top == TopKind::TShirt ? Stuff::Top : Stuff::Shirt, stripes);
        break;
    }
    case TopKind::ShirtIn:
    case TopKind::Pinafore: {
        const Stripe stripes[] = {{0.985f, 0.152f, 0.104f, 0.104f, Bone::Hips, -1, 0, far},
                                  {1.04f, 0.160f, 0.112f, 0.110f, Bone::Hips, Bone::Chest, 0.5f, near},
                                  {1.14f, 0.163f, 0.113f, 0.106f, Bone::Chest, Bone::Hips, 0.1f, middle},
                                  {1.27f, 0.178f, 0.116f, 0.110f, Bone::Chest, -1, 0, far},
                                  {1.37f, 0.183f, 0.100f, 0.106f, Bone::Chest, -1, 0, near},
                                  {1.418f, 0.155f, 0.078f, 0.090f, Bone::Chest, -1, 0, middle},
                                  {1.455f, 0.078f, 0.058f, 0.070f, Bone::Chest, -1, 0, far}};
        AddTrunk(to, Stuff::Shirt, stripes);
        break;
    }
    case TopKind::Kurta:
    case TopKind::Kameez: {
        const float flare = plan.top == TopKind::Kameez ? 1.12f : 1.0f;
        // Closed below: nobody looks into it when somebody sits.
        const Stripe stripes[] = {{hem + 0.03f, 0, 0, 0, 0, 0, 0, far, thighs},
                                  {hem + 0.005f, 0.150f * flare, 0.100f, 0.100f, 0, 0, 0, near, thighs},
                                  {hem, 0.196f * flare, 0.112f * flare, 0.146f * flare, 0, 0, 0, far, thighs},
                                  {0.66f, 0.188f, 0.106f, 0.138f, 0, 0, 0, near, thighs},
                                  {0.80f, 0.182f, 0.106f, 0.132f, 0, 0, 0, middle, thighs},
                                  {0.905f, 0.176f, 0.112f, 0.127f, Bone::Hips, -1, 0, near},
                                  {1.02f, 0.158f, 0.110f, 0.108f, Bone::Hips, Bone::Chest, 0.45f, middle},
                                  {1.14f, 0.161f, 0.112f, 0.105f, Bone::Chest, Bone::Hips, 0.1f, near},
                                  {1.27f, 0.178f, 0.116f, 0.110f, Bone::Chest, -1, 0, far},
                                  {1.37f, 0.183f, 0.100f, 0.106f, Bone::Chest, -1, 0, near},
                                  {1.418f, 0.155f, 0.078f, 0.090f, Bone::Chest, -1, 0, middle},
                                  {1.455f, 0.078f, 0.058f, 0.070f, Bone::Chest, -1, 0, far}};
        AddTrunk(to, Stuff::Top, stripes);
        break;
    }
    case TopKind::Blouse: {
        const Stripe skin[] = {{1.00f, 0.150f, 0.103f, 0.102f, Bone::Hips, Bone::Chest, 0.3f, far},
                               {1.08f, 0.147f, 0.102f, 0.097f, Bone::Hips, Bone::Chest, 0.7f, near},
                               {1.16f, 0.153f, 0.106f, 0.099f, Bone::Chest, -1, 0, far}};
        AddTrunk(to, Stuff::Skin, skin, {12, 6, 4}, middle);
        const Stripe stripes[] = {{1.145f, 0.145f, 0.100f, 0.092f, Bone::Chest, -1, 0, near},
                                  {1.14f, 0.160f, 0.112f, 0.105f, Bone::Chest, -1, 0, far},
                                  {1.27f, 0.176f, 0.115f, 0.109f, Bone::Chest, -1, 0, far},
                                  {1.37f, 0.180f, 0.098f, 0.104f, Bone::Chest, -1, 0, near},
                                  {1.415f, 0.152f, 0.077f, 0.087f, Bone::Chest, -1, 0, middle},
                                  {1.455f, 0.076f, 0.057f, 0.068f, Bone::Chest, -1, 0, far}};
        AddTrunk(to, Stuff::Top, stripes);
        AddPallu(to);
        break;
    }
    }
    const bool hasCollar = plan.top == TopKind::ShirtOut || plan.top == TopKind::ShirtIn ||
                           plan.top == TopKind::Pinafore || plan.top == TopKind::Kurta;
    if (hasCollar && to.level == near) { // open in front
        const float fold = plan.top == TopKind::Kurta ? 0.0f : 1.0f;
        const Ring collar[] = {
            {.center = {0, 1.436f - 0.004f * fold, -0.008f},
             .width = 0.082f + 0.010f * fold,
             .front = 0.066f + 0.010f * fold,
             .back = 0.072f + 0.006f * fold,
             .bone = Bone::Chest},
            {.center = {0, 1.482f, -0.014f}, .width = 0.062f, .front = 0.060f, .back = 0.064f, .bone = Bone::Chest},
            {.center = {0, 1.470f, -0.012f}, .width = 0.054f, .front = 0.053f, .back = 0.057f, .bone = Bone::Chest}};
        Loft loft{.stuff = Stuff::Collar, .sides = {11, 6, 3}, .from = -0.46f, .to = 0.46f};
        loft.shape = [](Vector3& p, float angle) { // sinks towards the opening
            p.y -= 0.030f * std::pow(std::max(0.0f, -std::cos(angle)), 3.0f);
        };
        to.Add(loft, collar);
    }
}

} // namespace people
