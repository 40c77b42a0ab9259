#include "game/people/figures/FigureParts.h"

#include "engine/maths/Maths.h"
#include "game/people/figures/HeadShape.h"

#include <algorithm>
#include <cmath>

namespace people {

using Detail::middle;
using Detail::near;
using engine::pi;
using engine::SmoothStep;
using engine::Vector3;

namespace {

void AddShell(Sculptor& to, const Shell& shell) {
    const int rows = to.level == near ? shell.rows : to.level == middle ? 2 : 1;
    std::vector<Ring> rings;
    for (int row = 0; row <= rows; ++row) {
        const float t = static_cast<float>(row) / static_cast<float>(rows);
        const bool isTop = row == rows;
        const float size = isTop ? 0.0f : 1.0f;
        rings.push_back({.center = {0, t, 0}, .width = size, .front = size, .back = size, .bone = Bone::Head});
    }
    Loft loft{.stuff = shell.stuff, .space = Space::Head, .sides = shell.sides};
    loft.shape = [&](Vector3& p, float angle) {
        const float t = p.y;
        const float ahead = -std::cos(angle);
        // Even steps up the dome.
        const float line = GetHairLine(shell, std::sin(angle), ahead);
        const float from = std::asin(std::clamp((line - 0.125f) / 0.118f, -1.0f, 1.0f));
        const float y = t >= 1 ? 0.243f : 0.125f + 0.118f * std::sin(from + (pi * 0.5f - from) * t);
        Vector3 on = OnHead(std::min(y, 0.243f), angle);
        const Vector3 middle = chin + Vector3{0, 0.125f, -0.008f};
        const float thick = shell.thickness * (t <= 0 ? shell.edge : 1) + shell.lift * std::sin(t * 2.2f);
        on = middle + (on - middle) * (1 + thick / 0.095f);
        on.x *= 1 + (shell.spread - 1) * (1 - t);
        p = on;
    };
    to.Add(loft, rings);
}

void AddBraid(Sculptor& to, Vector3 top, Vector3 way, float length, float radius, bool hasRibbon) {
    std::vector<Ring> rings;
    const int count = to.level == near ? 8 : 3;
    for (int i = 0; i <= count; ++i) {
        const float t = static_cast<float>(i) / static_cast<float>(count);
        const float knot = to.level == near && i % 2 ? 0.82f : 1.0f;
        const float r = i == count ? 0.0f : radius * knot * (1 - 0.45f * t);
        const Vector3 center = top + way * (t * length) + Vector3{0, 0, -0.02f * std::sin(t * pi)};
        rings.push_back({.center = center,
                         .width = r,
                         .front = r,
                         .back = r,
                         .bone = Bone::Head,
                         .other = Bone::Chest,
                         .share = SmoothStep(0, 1, (t * length - 0.02f) / 0.10f)});
    }
    to.Add({.stuff = Stuff::Hair, .space = Space::Trunk, .sides = {6, 4, 3}, .last = middle}, rings);
    if (hasRibbon) {
        to.AddBall(top + way * (length * 0.88f), {0.035f, 0.018f, 0.022f}, Stuff::Trim, Bone::Chest, Space::Trunk,
                   {6, 4, 3}, near);
    }
}

void AddKnot(Sculptor& to) {
    to.AddBall(chin + Vector3{0, 0.085f, -0.122f}, {0.050f, 0.046f, 0.036f}, Stuff::Hair, Bone::Head, Space::Head,
               {9, 5, 3}, middle);
    if (to.level > near) {
        return;
    }
    for (int i = 0; i < 7; ++i) { // jasmine round it
        const float a = pi * (0.02f + 0.96f * static_cast<float>(i) / 6.0f);
        const Vector3 at = chin + Vector3{std::cos(a) * 0.050f, 0.088f + std::sin(a) * 0.050f, -0.112f};
        to.AddBall(at, {0.014f, 0.013f, 0.015f}, Stuff::White, Bone::Head, Space::Head, {4, 3, 3});
    }
}

void AddPonytail(Sculptor& to) {
    to.AddBall(chin + Vector3{0, 0.150f, -0.112f}, {0.022f, 0.022f, 0.022f}, Stuff::Trim, Bone::Head, Space::Head,
               {6, 4, 3}, near);
    AddBraid(to, {0, 1.645f, -0.130f}, Vector3{0, -1, -0.08f}, 0.30f, 0.036f, false);
}

void AddTurban(Sculptor& to) {
    AddShell(to, {.front = 0.176f,
                  .side = 0.128f,
                  .back = 0.085f,
                  .thickness = 0.034f,
                  .lift = 0.020f,
                  .edge = 0.75f,
                  .stuff = Stuff::Headwear,
                  .peak = 0.022f,
                  .rows = 5});
    AddShell(to, {.front = 0.21f, .side = 0.09f, .back = 0.03f, .thickness = 0.006f, .stuff = Stuff::Hair, .rows = 2});
}

void AddGandhiCap(Sculptor& to) {
    AddShell(to, {.front = 0.215f, .side = 0.090f, .back = 0.040f, .thickness = 0.009f, .edge = 0.2f, .rows = 3});
    const Ring cap[] = {{.center = chin + Vector3{0, 0.178f, -0.004f},
                         .width = 0.083f,
                         .front = 0.092f,
                         .back = 0.105f,
                         .bone = Bone::Head},
                        {.center = chin + Vector3{0, 0.245f, -0.004f},
                         .width = 0.066f,
                         .front = 0.100f,
                         .back = 0.108f,
                         .bone = Bone::Head},
                        {.center = chin + Vector3{0, 0.268f, -0.004f},
                         .width = 0.012f,
                         .front = 0.096f,
                         .back = 0.102f,
                         .bone = Bone::Head},
                        {.center = chin + Vector3{0, 0.252f, -0.004f},
                         .width = 0.0f,
                         .front = 0.0f,
                         .back = 0.0f,
                         .bone = Bone::Head,
                         .last = near}};
    to.Add({.stuff = Stuff::Headwear, .space = Space::Head, .sides = {12, 7, 4}}, cap);
}

void AddCap(Sculptor& to) {
    AddShell(to, {.front = 0.215f, .side = 0.095f, .back = 0.040f, .thickness = 0.010f, .edge = 0.2f, .rows = 3});
    AddShell(to, {.front = 0.180f,
                  .side = 0.165f,
                  .back = 0.135f,
                  .thickness = 0.020f,
                  .lift = 0.012f,
                  .edge = 0.8f,
                  .stuff = Stuff::Headwear});
    const Vector3 at = chin + Vector3{0, 0.182f, 0.080f};
    const Ring visor[] = {{.center = at, .width = 0.070f, .front = 0.006f, .back = 0.002f, .bone = Bone::Head},
                          {.center = at + Vector3{0, -0.006f, 0.045f},
                           .width = 0.062f,
                           .front = 0.004f,
                           .back = 0.002f,
                           .bone = Bone::Head},
                          {.center = at + Vector3{0, -0.016f, 0.075f},
                           .width = 0.032f,
                           .front = 0.002f,
                           .back = 0.002f,
                           .bone = Bone::Head},
                          {.center = at + Vector3{0, -0.017f, 0.079f}, .bone = Bone::Head}};
    to.Add({.stuff = Stuff::Headwear, .space = Space::Head, .ahead = Vector3::Up(), .sides = {6, 4, 3}, .last = middle},
           visor);
}

// The end of the sari over the head, down to the shoulders.
void AddVeil(Sculptor& to) {
    AddShell(to, {.front = 0.194f,
                  .side = 0.078f,
                  .back = 0.040f,
                  .thickness = 0.010f,
                  .edge = 0.1f,
                  .peak = 0.012f,
                  .rows = 3});
    AddShell(to, {.front = 0.222f,
                  .side = 0.000f,
                  .back = -0.004f,
                  .thickness = 0.022f,
                  .lift = 0.006f,
                  .edge = 1.15f,
                  .stuff = Stuff::Skirt,
                  .spread = 1.15f});
    const Ring fall[] = {
        {.center = {0, 1.60f, -0.010f}, .width = 0.098f, .front = 0.02f, .back = 0.110f, .bone = Bone::Head},
        {.center = {0, 1.49f, -0.020f},
         .width = 0.115f,
         .front = 0.03f,
         .back = 0.098f,
         .bone = Bone::Head,
         .other = Bone::Chest,
         .share = 0.6f},
        {.center = {0, 1.425f, -0.015f}, .width = 0.175f, .front = 0.05f, .back = 0.102f, .bone = Bone::Chest}};
    to.Add({.stuff = Stuff::Skirt, .sides = {10, 6, 3}, .from = -0.30f, .to = 0.30f, .last = middle}, fall);
    to.Add({.stuff = Stuff::Skirt, .sides = {10, 6, 3}, .from = -0.30f, .to = 0.30f, .last = near, .isInside = true},
           fall);
}

void AddBeard(Sculptor& to) {
    std::vector<Ring> rings;
    for (float t : {0.0f, 0.35f, 0.7f, 1.0f}) {
        rings.push_back({.center = {0, t, 0}, .width = 1, .front = 1, .back = 1, .bone = Bone::Head});
    }
    Loft loft{
        .stuff = Stuff::Hair, .space = Space::Head, .sides = {10, 6, 3}, .from = 0.24f, .to = 0.76f, .last = middle};
    loft.shape = [](Vector3& p, float angle) {
        const float t = p.y;
        const float side = std::fabs(std::sin(angle));
        const float top = 0.036f + 0.075f * std::pow(side, 3.0f);
        const float y = -0.022f + (top + 0.022f) * t;
        Vector3 on = OnHead(std::max(y, 0.012f), angle);
        on.y = chin.y + y;
        const float thick = t >= 1 ? 0.0f : 0.015f * (1 - 0.4f * t);
        on.x *= 1 + thick / 0.075f;
        on.z = chin.z + (on.z - chin.z) * (1 + thick / 0.085f);
        if (t <= 0) {
            on.x *= 0.55f;
            on.z = chin.z + (on.z - chin.z) * 0.78f;
        }
        p = on;
    };
    to.Add(loft, rings);
}

void AddGlasses(Sculptor& to) {
    for (float x : {-1.0f, 1.0f}) {
        const Vector3 at = chin + Vector3{0.031f * x, 0.119f, 0.094f};
        const Ring glass[] = {
            {.center = at, .width = 0.0245f, .front = 0.0185f, .back = 0.0185f, .bone = Bone::Head, .square = 3},
            {.center = at + Vector3{0, 0, 0.002f},
             .width = 0.0245f,
             .front = 0.0185f,
             .back = 0.0185f,
             .bone = Bone::Head,
             .square = 3},
            {.center = at + Vector3{0, 0, 0.002f},
             .width = 0.020f,
             .front = 0.014f,
             .back = 0.014f,
             .bone = Bone::Head,
             .square = 3}};
        to.Add({.stuff = Stuff::Stick, .space = Space::Head, .ahead = Vector3::Up(), .sides = {8, 4, 3}}, glass);
        const Ring bow[] = {{.center = chin + Vector3{0.054f * x, 0.124f, 0.092f},
                             .width = 0.002f,
                             .front = 0.002f,
                             .back = 0.002f,
                             .bone = Bone::Head},
                            {.center = chin + Vector3{0.080f * x, 0.122f, 0.0f},
                             .width = 0.002f,
                             .front = 0.002f,
                             .back = 0.002f,
                             .bone = Bone::Head}};
        to.Add({.stuff = Stuff::Stick, .space = Space::Head, .ahead = Vector3::Up(), .sides = {3, 3, 3}}, bow);
    }
}

} // namespace

void AddHair(Sculptor& to, const FigurePlan& plan) {
    switch (plan.hair) {
    case HairKind::Short:
        AddShell(to, shortHair);
        break;
    case HairKind::Side:
        AddShell(to,
                 {.front = 0.190f, .side = 0.100f, .back = 0.035f, .thickness = 0.015f, .lift = 0.020f, .edge = 0.2f});
        break;
    case HairKind::Curly:
        AddShell(to, {.front = 0.188f,
                      .side = 0.095f,
                      .back = 0.025f,
                      .thickness = 0.024f,
                      .lift = 0.018f,
                      .edge = 0.35f,
                      .rows = 5});
        break;
    case HairKind::Balding:
        AddShell(to, {.front = 0.250f, .side = 0.098f, .back = 0.035f, .thickness = 0.010f, .edge = 0.25f});
        break;
    case HairKind::Bun:
        AddShell(to, longHair);
        AddKnot(to);
        break;
    case HairKind::Braid:
        AddShell(to, longHair);
        AddBraid(to, {0, 1.555f, -0.098f}, Vector3{0, -1, -0.10f}, 0.46f, 0.030f, true);
        break;
    case HairKind::Ponytail:
        AddShell(to, longHair);
        AddPonytail(to);
        break;
    case HairKind::Plaits:
        AddShell(to, longHair);
        for (float x : {-1.0f, 1.0f}) {
            AddBraid(to, {0.066f * x, 1.55f, -0.045f}, Vector3{0.12f * x, -1, 0.02f}, 0.24f, 0.022f, true);
        }
        break;
    case HairKind::Turban:
        AddTurban(to);
        break;
    case HairKind::GandhiCap:
        AddGandhiCap(to);
        break;
    case HairKind::Cap:
        AddCap(to);
        break;
    case HairKind::Veil:
        AddVeil(to);
        break;
    }
    if (plan.hasBeard) {
        AddBeard(to);
    }
    if (plan.hasGlasses && to.level == near) {
        AddGlasses(to);
    }
}

} // namespace people
