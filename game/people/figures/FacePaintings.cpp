#include "game/people/figures/FacePaintings.h"

#include "engine/maths/Maths.h"
#include "game/people/figures/HeadShape.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Clamp01;
using engine::Vector2;

namespace {

enum class HairEdge {
    None,
    Short,
    Long
};

struct Face {
    float moustache, brow, lips, bindi, lash;
    float age; // below 0 for children
    float stubble;
    HairEdge hair;
};

constexpr Face faces[faceCount] = {
    {0, 1, 0.35f, 0, 0.5f, 0, 0.35f, HairEdge::Short}, {1, 1, 0.3f, 0, 0.5f, 0.2f, 0.3f, HairEdge::Short},
    {0, 0.45f, 1.1f, 1, 1.3f, 0, 0, HairEdge::Long},   {1.1f, 0.9f, 0.25f, 0, 0.3f, 1, 0.2f, HairEdge::None},
    {0, 0.6f, 0.5f, 1, 0.5f, 1, 0, HairEdge::Long},    {0, 0.75f, 0.45f, 0, 0.7f, -0.6f, 0, HairEdge::Short},
    {0, 0.45f, 1.0f, 0, 1.3f, 0, 0, HairEdge::Long},   {0, 0.9f, 0.4f, 0, 0.5f, -0.1f, 0, HairEdge::Short},
    {1, 1, 0.3f, 0, 0.5f, 0.3f, 0.3f, HairEdge::None}, {0, 0.75f, 0.5f, 0, 0.9f, -0.6f, 0, HairEdge::Long}};

// Metres from the middle of the chin, and what is painted there.
struct Spot {
    Vector2 p;
    float x; // the same on both sides
    float shade = 1, white = 0, hair = 0, lips = 0;

    void Darken(float by) { shade = std::min(shade, 1 - by); }
};

// 1 within a line at this distance, softly 0 outside.
float Soft(float distance, float blur = 0.0009f) { return Clamp01(0.5f - distance / (2 * blur)); }

float Oval(Vector2 p, Vector2 center, float width, float height) {
    const Vector2 away{(p.x - center.x) / width, (p.y - center.y) / height};
    return (away.Length() - 1) * std::min(width, height);
}

// A lens between two lids, with lashes, a fold above, and the socket's shade.
void PaintEyes(Spot& spot, const Face& face) {
    const float big =
        1.08f + std::max(-face.age, 0.0f) * 0.28f + (face.hair == HairEdge::Long && face.age == 0 ? 0.14f : 0.0f);
    const Vector2 eye{0.0305f, 0.117f};
    const Vector2 mirrored{spot.x, spot.p.y};
    const float ex = (spot.x - eye.x) / (0.0150f * big);
    const float opening = std::max(0.0f, 1 - ex * ex);
    const float upper = eye.y + 0.0072f * big * std::sqrt(opening) * (1.0f + 0.15f * ex);
    const float lower = eye.y - 0.0050f * big * opening;
    spot.white = std::fabs(ex) < 1 ? Soft(std::max(spot.p.y - upper, lower - spot.p.y)) : 0;
    const float iris = Oval(mirrored, {eye.x, eye.y + 0.001f}, 0.0074f * big, 0.0076f * big);
    spot.Darken(spot.white * Soft(iris) * (0.80f + 0.16f * Soft(iris + 0.003f)));
    spot.white *= 1 - 0.75f * Soft(iris);
    const float side = spot.p.x > 0 ? 1.0f : -1.0f;
    const float glint = Soft(Oval(spot.p, {side * eye.x + 0.002f, eye.y + 0.0035f}, 0.0015f, 0.0015f), 0.0005f);
    spot.shade = std::max(spot.shade, glint);
    spot.white = std::max(spot.white, glint);
    if (std::fabs(ex) < 1.12f) {
        const float inner = Clamp01((1 - std::fabs(ex)) * 4);
        const float lash = std::fabs(spot.p.y - upper - 0.0006f) - 0.0009f - 0.0009f * face.lash;
        spot.Darken(0.85f * Soft(lash) * Clamp01((1.12f - std::fabs(ex)) * 8));
        spot.Darken(0.30f * Soft(std::fabs(spot.p.y - lower + 0.0004f) - 0.0005f) * inner);
        spot.shade *= 1 - 0.16f * Soft(std::fabs(spot.p.y - upper - 0.0050f) - 0.0008f, 0.0015f) * inner;
    }
    spot.shade *= 1 - 0.16f * Soft(Oval(mirrored, eye, 0.021f, 0.015f), 0.008f) * (1 - spot.white);
}

void PaintBrows(Spot& spot, const Face& face) {
    const float bx = (spot.x - 0.032f) / 0.0205f;
    if (std::fabs(bx) >= 1) {
        return;
    }
    const float arch = 0.1390f + 0.0050f * (1 - bx * bx) - 0.0022f * bx;
    const float thick =
        (0.0030f + 0.0012f * face.brow) * (1 - 0.45f * Clamp01(bx)) * std::sqrt(std::max(0.0f, 1 - bx * bx * bx * bx));
    spot.hair = Soft(std::fabs(spot.p.y - arch) - thick, 0.0014f) * (0.62f + 0.3f * face.brow);
}

void PaintNoseAndCheeks(Spot& spot) {
    spot.shade *= 1 - 0.22f * Soft(Oval({spot.x, spot.p.y}, {0.011f, 0.071f}, 0.0065f, 0.0035f), 0.003f);
    spot.shade *= 1 - 0.12f * Soft(Oval(spot.p, {0, 0.062f}, 0.013f, 0.006f), 0.006f);
    const float cheek = 0.16f * Soft(Oval({spot.x, spot.p.y}, {0.042f, 0.078f}, 0.018f, 0.014f), 0.014f);
    spot.lips = std::max(spot.lips, cheek);
}

void PaintMouth(Spot& spot, const Face& face) {
    const float mx = spot.p.x / 0.0225f;
    const float line = 0.0430f + 0.0046f * mx * mx;
    if (std::fabs(mx) < 1.05f) {
        const float upper = 0.0050f * (1 - mx * mx) - 0.0012f * std::exp(-mx * mx * 30);
        const float lower = 0.0070f * (1 - mx * mx);
        spot.lips =
            Soft(std::max(spot.p.y - line - upper, line - lower - spot.p.y), 0.0016f) * (0.35f + 0.55f * face.lips);
        spot.shade *=
            1 - 0.55f * Soft(std::fabs(spot.p.y - line) - 0.0007f, 0.0011f) * Clamp01((1.05f - std::fabs(mx)) * 6);
    }
    spot.shade *= 1 - 0.12f * Soft(Oval(spot.p, {0, 0.0315f}, 0.014f, 0.003f), 0.004f);
}

void PaintBeard(Spot& spot, const Face& face) {
    if (face.moustache > 0) {
        const float t = spot.x / (0.030f * face.moustache);
        const float middle = 0.0545f - 0.0062f * t * t;
        const float half = 0.0058f * std::sqrt(std::max(0.0f, 1 - t * t * t));
        spot.hair = std::max(spot.hair, t < 1 ? Soft(std::fabs(spot.p.y - middle) - half, 0.0016f) : 0.0f);
    }
    const float jaw = Soft(Oval({spot.x, spot.p.y}, {0, 0.030f}, 0.062f, 0.036f), 0.012f) *
                      (1 - Soft(Oval(spot.p, {0, 0.044f}, 0.024f, 0.009f), 0.004f));
    spot.shade *= 1 - 0.22f * face.stubble * jaw;
}

void PaintAge(Spot& spot, const Face& face) {
    if (face.age <= 0) {
        return;
    }
    const float fold = std::fabs(spot.x - (0.020f + 0.55f * std::max(0.0f, 0.070f - spot.p.y))) - 0.0010f;
    spot.shade *= 1 - 0.22f * face.age * Soft(fold, 0.0025f) * Clamp01((0.070f - spot.p.y) * 120) *
                          Clamp01((spot.p.y - 0.038f) * 120);
    for (float line : {0.163f, 0.173f}) {
        const float wrinkle = std::fabs(spot.p.y - line - 0.002f * std::cos(spot.p.x * 60)) - 0.0006f;
        spot.shade *= 1 - 0.14f * face.age * Soft(wrinkle, 0.0014f) * Clamp01((0.042f - spot.x) * 60);
    }
}

// Softens the edge of the hair that is modelled.
void PaintHairLine(Spot& spot, const Face& face) {
    if (face.hair == HairEdge::None) {
        return;
    }
    const float aside = std::min(spot.x / 0.0765f, 1.0f);
    const float line =
        GetHairLine(face.hair == HairEdge::Short ? shortHair : longHair, aside, std::sqrt(1 - aside * aside));
    const float strand = 0.0022f * std::sin(spot.p.x * 2100) + 0.0016f * std::sin(spot.p.x * 3700 + 1);
    spot.hair = std::max(spot.hair, Clamp01((spot.p.y - line + 0.0065f + strand) / 0.006f));
    spot.white *= 1 - spot.hair;
}

Spot PaintSpot(Vector2 p, const Face& face) {
    Spot spot{.p = p, .x = std::fabs(p.x)};
    PaintEyes(spot, face);
    PaintBrows(spot, face);
    PaintMouth(spot, face);
    PaintNoseAndCheeks(spot);
    PaintBeard(spot, face);
    PaintAge(spot, face);
    PaintHairLine(spot, face);
    if (face.bindi > 0) {
        spot.lips = std::max(spot.lips, Soft(Oval(p, {0, 0.1475f}, 0.0040f, 0.0040f)));
    }
    return spot;
}

} // namespace

engine::Picture PaintFace(int face) {
    engine::Picture picture = engine::Picture::Filled(faceSize, faceSize, {1, 0, 0, 0});
    for (int row = 0; row < faceSize; ++row) {
        for (int column = 0; column < faceSize; ++column) {
            const Vector2 p{(static_cast<float>(column) + 0.5f) / faceSize * 0.17f - 0.085f,
                            (static_cast<float>(row) + 0.5f) / faceSize * 0.25f};
            const Spot spot = PaintSpot(p, faces[face]);
            picture.SetPixel(column, row, {spot.shade, spot.white, spot.hair, spot.lips});
        }
    }
    return picture;
}

} // namespace people
