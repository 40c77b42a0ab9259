#include "game/people/figures/FigureParts.h"

#include "engine/maths/Maths.h"
#include "game/people/figures/HeadShape.h"

#include <algorithm>
#include <cmath>

namespace people {

using Detail::far;
using Detail::middle;
using Detail::near;
using engine::Clamp01;
using engine::SmoothStep;
using engine::Vector3;

namespace {

struct HeadRing {
    float y, width, front, back;
    int last;
};

constexpr HeadRing headRings[] = {{-0.004f, 0.000f, 0.000f, 0.000f, far},    {0.006f, 0.036f, 0.080f, 0.000f, near},
                                  {0.038f, 0.058f, 0.087f, 0.050f, far},     {0.072f, 0.068f, 0.086f, 0.078f, near},
                                  {0.116f, 0.0755f, 0.081f, 0.096f, middle}, {0.148f, 0.077f, 0.086f, 0.099f, near},
                                  {0.185f, 0.073f, 0.079f, 0.095f, far},     {0.220f, 0.050f, 0.052f, 0.068f, near},
                                  {0.243f, 0.000f, 0.000f, 0.000f, far}};

} // namespace

Vector3 OnHead(float y, float angle) {
    HeadRing ring = headRings[std::size(headRings) - 1];
    for (std::size_t i = 0; i + 1 < std::size(headRings); ++i) {
        const HeadRing &a = headRings[i], &b = headRings[i + 1];
        if (y >= a.y && y <= b.y) {
            const float t = (y - a.y) / (b.y - a.y);
            const float bulge = i + 2 == std::size(headRings) ? 1 - std::sqrt(1 - t) : t;
            ring = {y, std::lerp(a.width, b.width, bulge), std::lerp(a.front, b.front, bulge),
                    std::lerp(a.back, b.back, bulge), 0};
            break;
        }
    }
    const float s = std::sin(angle), c = -std::cos(angle);
    return chin + Vector3{ring.width * s, y, (c > 0 ? ring.front : ring.back) * c};
}

float GetHairLine(const Shell& shell, float aside, float ahead) {
    const float line = ahead > 0 ? SmoothStep(shell.side, shell.front, ahead * 1.35f - 0.2f)
                                 : SmoothStep(shell.side, shell.back, -ahead * 1.3f);
    return line + shell.peak * std::exp(-std::pow(aside / 0.25f, 2.0f)) * (ahead > 0);
}

static void AddNose(Sculptor& to) {
    const auto ring = [](float y, float z, float width, float front) {
        return Ring{.center = chin + Vector3{0, y, z},
                    .width = width,
                    .front = front,
                    .back = width > 0 ? 0.01f : 0.0f,
                    .bone = Bone::Head};
    };
    const Ring nose[] = {ring(0.132f, 0.079f, 0.007f, 0.006f), ring(0.098f, 0.086f, 0.0095f, 0.012f),
                         ring(0.077f, 0.090f, 0.0155f, 0.0165f), ring(0.068f, 0.086f, 0, 0)};
    to.Add({.stuff = Stuff::Face, .space = Space::Head, .sides = {4, 4, 3}, .from = 0.2f, .to = 0.8f}, nose);
}

static void AddEar(Sculptor& to, float x, bool hasRing) {
    const Vector3 ear = chin + Vector3{0.077f * x, 0.106f, -0.012f};
    const auto ring = [&](Vector3 away, float width, float front, float back) {
        return Ring{.center = ear + Vector3{away.x * x, away.y, away.z},
                    .width = width,
                    .front = front,
                    .back = back,
                    .bone = Bone::Head};
    };
    const Ring shell[] = {
        ring({0.002f, -0.032f, 0.006f}, 0, 0, 0), ring({0.004f, -0.012f, 0.002f}, 0.007f, 0.013f, 0.012f),
        ring({0.008f, 0.016f, -0.004f}, 0.008f, 0.016f, 0.018f), ring({0.006f, 0.033f, -0.004f}, 0, 0, 0)};
    to.Add({.stuff = Stuff::Skin, .space = Space::Head, .sides = {5, 4, 3}}, shell);
    if (hasRing) {
        const Vector3 lobe = ear + Vector3{0.006f * x, -0.040f, 0.006f};
        to.AddBall(lobe, {0.006f, 0.012f, 0.008f}, Stuff::Gold, Bone::Head, Space::Head, {4, 3, 3});
    }
}

// Faces are painted straight from the front; the back of the head gets the plain skin at the edge.
static void LayFace(Sculptor& to, std::size_t first, int face) {
    for (std::size_t i = first; i < to.mesh.vertices.size(); ++i) {
        engine::Vertex& vertex = to.mesh.vertices[i];
        if (GetStuff(vertex) == Stuff::Face) {
            const Vector3 p = (vertex.position - to.body.Map(chin, Space::Head)) / to.body.head;
            vertex.uv = {p.z < 0.005f ? (p.x > 0 ? 0.995f : 0.005f) : p.x / 0.17f + 0.5f,
                         p.y / 0.25f + 0.25f + static_cast<float>(face) * 2};
        }
    }
}

void AddHead(Sculptor& to, const FigurePlan& plan) {
    std::vector<Ring> rings;
    for (const HeadRing& r : headRings) {
        const float jaw = plan.isWoman ? 1 - 0.12f * Clamp01((0.09f - r.y) / 0.06f) : 1.0f;
        rings.push_back({.center = chin + Vector3{0, r.y, 0},
                         .width = r.width * jaw,
                         .front = r.front,
                         .back = r.back,
                         .bone = Bone::Head,
                         .last = r.last,
                         .square = 2.15f});
    }
    const std::size_t first = to.mesh.vertices.size();
    to.Add({.stuff = Stuff::Face, .space = Space::Head, .sides = {12, 6, 3}}, rings);
    const Ring neck[] = {
        {.center = {0, 1.40f, -0.012f}, .width = 0.062f, .front = 0.05f, .back = 0.058f, .bone = Bone::Chest},
        {.center = {0, 1.465f, -0.010f},
         .width = 0.050f,
         .front = 0.050f,
         .back = 0.054f,
         .bone = Bone::Chest,
         .other = Bone::Head,
         .share = 0.4f,
         .last = near},
        {.center = {0, 1.545f, 0.004f}, .width = 0.049f, .front = 0.046f, .back = 0.060f, .bone = Bone::Head}};
    to.Add({.stuff = Stuff::Skin, .space = Space::Trunk, .sides = {8, 4, 3}, .last = middle}, neck);
    if (to.level == near) {
        AddNose(to);
        AddEar(to, -1, plan.isWoman);
        AddEar(to, 1, plan.isWoman);
    }
    LayFace(to, first, plan.face);
}

} // namespace people
