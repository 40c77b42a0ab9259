#include "game/world/vehicles/Limbs.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace world::vehicles {

using engine::Color;
using engine::Lerp;
using engine::MeshData;
using engine::Vector3;

namespace {

constexpr Color skin = Of(Stuff::Cloth, 0xA8744C, person);
constexpr Color hair = Of(Stuff::Cloth, 0x14110F, person);

} // namespace

void AddLimb(MeshData& mesh, std::initializer_list<Knot> path, int sides, Color color) {
    const std::vector<Knot> knots(path);
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    Vector3 right = Vector3::Right();
    for (std::size_t i = 0; i < knots.size(); ++i) {
        const Vector3 along =
            (knots[std::min(i + 1, knots.size() - 1)].place - knots[i == 0 ? 0 : i - 1].place).Normalized();
        const Vector3 level = ProjectOnPlane(right, along);
        right = level.Length() > 0.2f ? level.Normalized() : Cross(Vector3::Up(), along).Normalized();
        const Vector3 up = Cross(along, right);
        for (int side = 0; side <= sides; ++side) {
            const float a = 2 * engine::pi * static_cast<float>(side) / static_cast<float>(sides);
            const float c = std::cos(a), s = std::sin(a);
            const Vector3 normal =
                (right * (c / std::max(knots[i].wide, 0.01f)) + up * (s / std::max(knots[i].thick, 0.01f)))
                    .Normalized();
            float lean = 0; // ends are round
            if (i == 0) {
                lean = -0.8f;
            } else if (i + 1 == knots.size()) {
                lean = 0.8f;
            }
            mesh.AddVertex({knots[i].place + right * (c * knots[i].wide) + up * (s * knots[i].thick),
                            (normal + along * lean).Normalized(),
                            {},
                            color});
        }
    }
    const auto row = static_cast<std::uint32_t>(sides + 1);
    for (std::uint32_t i = 0; i + 1 < knots.size(); ++i) {
        for (std::uint32_t side = 0; side < static_cast<std::uint32_t>(sides); ++side) {
            const std::uint32_t near = first + i * row + side, far = near + row;
            if (knots[i].wide > 0) {
                mesh.AddTriangle(near, near + 1, far + 1);
            }
            if (knots[i + 1].wide > 0) {
                mesh.AddTriangle(near, far + 1, far);
            }
        }
    }
}

void AddPerson(MeshData& mesh, const Pose& pose, int detail) {
    const Color shirt = pose.dress ? Of(Stuff::Cloth, pose.dress, person) : Of(Stuff::Shirt, 0xFFFFFF, person);
    const Vector3 hip = pose.hip;
    const Vector3 neck = hip + Vector3{0, 0.50f, pose.lean};
    const auto up = [&](float share) { return Lerp(hip, neck, share); };
    const Vector3 head = neck + Vector3{0, 0.15f, 0.03f};
    const bool isWhole = detail == 0 && pose.hasLegs;
    const Color cap = pose.hasHelmet ? Of(Stuff::SecondPaint, 0xFFFFFF, person) : hair;
    const float size = pose.hasHelmet ? 0.135f : 0.102f;
    if (isWhole) {
        AddLimb(mesh,
                {{up(-0.1f) + Vector3{0, -0.05f, 0}, 0.15f, 0.12f},
                 {up(0.3f), 0.15f, 0.115f},
                 {up(0.64f), 0.19f, 0.125f},
                 {up(0.9f), 0.15f, 0.09f},
                 {up(1.02f), 0.05f, 0.05f}},
                8, shirt);
        AddLimb(mesh,
                {{up(0.95f), 0.05f, 0.05f},
                 {head + Vector3{0, -0.07f, 0.02f}, 0.062f, 0.075f},
                 {head + Vector3{0, 0.05f, 0.02f}, 0.076f, 0.092f}},
                6, skin);
    } else {
        AddLimb(mesh, {{hip, 0.15f, 0.12f}, {up(0.66f), 0.20f, 0.125f}, {up(1.0f), 0.05f, 0.05f}}, detail == 0 ? 6 : 4,
                shirt);
        AddLimb(mesh,
                {{up(0.95f), 0.05f, 0.05f},
                 {head + Vector3{0, -0.05f, 0.02f}, 0.070f, 0.088f},
                 {head + Vector3{0, 0.06f, 0.01f}, 0.062f, 0.078f}},
                detail == 0 ? 5 : 4, skin);
    }
    if (detail == 0) {
        AddLimb(mesh,
                {{head + Vector3{0, -0.07f, -0.045f}, size * 0.70f, size * 0.70f},
                 {head + Vector3{0, 0.025f, -0.015f}, size, size * 1.04f},
                 {head + Vector3{0, 0.09f, -0.01f}, size * 0.78f, size * 0.84f},
                 {head + Vector3{0, 0.135f, -0.005f}, 0, 0}},
                isWhole ? 9 : 6, cap);
    } else {
        AddLimb(mesh,
                {{head + Vector3{0, -0.06f, -0.04f}, size * 0.75f, size * 0.75f},
                 {head + Vector3{0, 0.05f, -0.015f}, size, size},
                 {head + Vector3{0, 0.13f, -0.005f}, 0, 0}},
                detail == 1 ? 6 : 4, cap);
    }
    if (detail > 0 && !pose.hasLegs) {
        return;
    }
    for (float side : {-1.0f, 1.0f}) {
        const Vector3 hand{hip.x + side * (pose.hand.x - hip.x), pose.hand.y, pose.hand.z};
        const Vector3 shoulder = up(0.86f) + Vector3{side * 0.18f, 0, 0};
        const Vector3 elbow = Lerp(shoulder, hand, 0.5f) + Vector3{side * 0.05f, -0.09f, -0.03f};
        const int sides = isWhole ? 6 : 3;
        if (detail == 0) {
            AddLimb(mesh, {{shoulder, 0.06f, 0.06f}, {elbow, 0.046f, 0.046f}}, sides, shirt);
            AddLimb(mesh, {{elbow, 0.038f, 0.038f}, {hand, 0.034f, 0.034f}}, sides, skin);
        } else {
            AddLimb(mesh, {{shoulder, 0.05f, 0.05f}, {hand, 0.04f, 0.04f}}, 3, shirt);
        }
        if (pose.hasLegs) {
            const Vector3 joint = hip + Vector3{side * 0.09f, 0, 0.02f};
            const Vector3 foot{hip.x + side * (pose.foot.x - hip.x), pose.foot.y, pose.foot.z};
            const Vector3 knee = Lerp(joint, foot, 0.5f) + Vector3{side * 0.05f, 0.17f, 0.13f};
            AddLimb(mesh,
                    {{joint, 0.088f, 0.085f}, {knee, 0.064f, 0.064f}, {foot + Vector3{0, 0.05f, 0}, 0.048f, 0.048f}},
                    isWhole ? 7 : 3, Of(Stuff::Cloth, pose.trousers, person));
            if (isWhole) {
                AddLimb(mesh,
                        {{foot + Vector3{0, 0.03f, -0.06f}, 0.035f, 0.035f},
                         {foot + Vector3{0, 0.02f, 0.06f}, 0.042f, 0.035f},
                         {foot + Vector3{0, 0.01f, 0.15f}, 0.03f, 0.018f}},
                        5, Of(Stuff::Cloth, 0x2A1C14, person));
            }
        }
    }
}

} // namespace world::vehicles
