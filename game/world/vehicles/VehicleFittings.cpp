/*
 * Adds the parts that several vehicles share to a mesh that the caller owns, placed in the
 * vehicle's own space: x to the right, y up, z forward. AddAxles places its wheels through
 * AddWheel, and AddDriver puts a steering wheel before a person so that hand and rim meet. Colours
 * carry the stuff and the movement flags in their alpha, so a part has to get the right flags here
 * to move later.
 */
#include "game/world/vehicles/VehicleFittings.h"

#include <cmath>

namespace world::vehicles {

using engine::Color;
using engine::Lerp;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

// Builds only the half that faces away from the vehicle's middle, or both halves if the hub is at
// x = 0. Detail 0 gets a tyre with tread, side wall and a dished rim of 13 sides; the other levels
// get one shallow cone of 8 sides in the rim's colour.
void AddWheel(MeshData& mesh, Vector3 hub, float radius, float width, int detail, int flags, WheelLook look) {
    const int sides = detail == 0 ? 13 : 8;
    const Color rubber = Of(Stuff::Tyre, 0x1B1B1D, flags), rim = Of(Stuff::Rim, look.rim, flags);
    const float inner = radius * look.share;
    for (float side : {-1.0f, 1.0f}) {
        if (hub.x * side < 0) {
            continue;
        }
        // Adds a ring of `sides` + 1 vertices. The last one repeats the first, so the triangles
        // need no wrapping index. `normal.y` points away from the axle and `normal.x` out of the
        // vehicle. The texture coordinates reach length 1 at the rim's edge: with a share of 0.64
        // the tread has 1 / 0.64 = 1.56.
        const auto row = [&](float r, float x, Vector3 normal, Color color) {
            const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
            for (int i = 0; i <= sides; ++i) {
                const float a = 2 * engine::pi * static_cast<float>(i) / static_cast<float>(sides);
                const Vector3 out{0, std::sin(a), std::cos(a)};
                mesh.AddVertex({hub + Vector3{side * x, 0, 0} + out * r,
                                (out * normal.y + Vector3{side * normal.x, 0, 0}).Normalized(),
                                Vector2{out.z, out.y} * (r / inner), color});
            }
            return first;
        };
        const auto join = [&](std::uint32_t a, std::uint32_t b) { // `b` lies further out or further in
            for (std::uint32_t i = 0; i < static_cast<std::uint32_t>(sides); ++i) {
                // The left side mirrors the right one, which would turn the triangles inside out,
                // so their corners go round the other way.
                if (side < 0) {
                    mesh.AddTriangle(a + i, a + i + 1, b + i + 1);
                    mesh.AddTriangle(a + i, b + i + 1, b + i);
                } else {
                    mesh.AddTriangle(a + i, b + i + 1, a + i + 1);
                    mesh.AddTriangle(a + i, b + i, b + i + 1);
                }
            }
        };
        const float half = width * 0.5f;
        const bool isMiddle = hub.x == 0;
        if (detail > 0) {
            const std::uint32_t disc = row(radius, half * 0.6f, {1, 0.4f, 0}, rim);
            const std::uint32_t center =
                mesh.AddVertex({hub + Vector3{side * half, 0, 0}, Vector3::Right() * side, {}, rim});
            for (std::uint32_t i = 0; i < static_cast<std::uint32_t>(sides); ++i) {
                mesh.AddTriangle(center, disc + i + (side > 0 ? 1 : 0), disc + i + (side > 0 ? 0 : 1));
            }
            continue;
        }
        // A wheel beside the middle has its tread across the full width, from -half on. The two
        // halves of a middle wheel begin at x = 0 and meet there.
        const std::uint32_t back = row(radius, isMiddle ? 0 : -half, {0, 1, 0}, rubber);
        const std::uint32_t tread = row(radius, half * 0.72f, {0.35f, 1, 0}, rubber);
        join(back, tread);
        const std::uint32_t wall = row(inner, half, {1, 0.12f, 0}, rubber);
        join(tread, wall);
        // The same ring as `wall` once more, as the rim needs its own colour and normals that lean
        // towards the axle. Sharing the vertices would blur the border between rubber and metal.
        const std::uint32_t edge = row(inner, half, {1, -0.5f, 0}, rim);
        const std::uint32_t middle = mesh.AddVertex(
            {hub + Vector3{side * half * (detail == 0 ? 0.62f : 0.8f), 0, 0}, Vector3::Right() * side, {}, rim});
        for (std::uint32_t i = 0; i < static_cast<std::uint32_t>(sides); ++i) {
            mesh.AddTriangle(middle, edge + i + (side > 0 ? 1 : 0), edge + i + (side > 0 ? 0 : 1));
        }
    }
}

// The hubs lie at the height of the radius, so the wheels stand on y = 0; `front.y` has no effect.
// Only the front pair is steered, and both pairs are sprung.
void AddAxles(MeshData& mesh, Vector3 front, float rear, float radius, float width, int detail, WheelLook look) {
    if (detail == 2) {
        // At the farthest level one dark box stands for all four wheels, with only its left and
        // right faces. It is 1.6 radii longer than the distance between the axles, so it reaches
        // 0.8 radii beyond each. It carries no flags and therefore neither springs nor steers.
        mesh.AddBox({0, radius * 0.62f, (front.z + rear) * 0.5f},
                    {front.x * 2, radius * 1.1f, front.z - rear + radius * 1.6f}, black, 0,
                    engine::BoxSides::left | engine::BoxSides::right);
        return;
    }
    for (float side : {-1.0f, 1.0f}) {
        AddWheel(mesh, {side * front.x, radius, front.z}, radius, width, detail, sprung | steered, look);
        AddWheel(mesh, {side * front.x, radius, rear}, radius, width, detail, sprung, look);
    }
}

// The cushion needs no back face because the backrest covers it: the cushion ends at z = -0.23 and
// the rest begins at -0.21. With `back` at 0.55 the rest is 0.65 high, from 0.05 below `place` to
// 0.6 above it.
void AddSeat(MeshData& mesh, Vector3 place, float width, Color color, float back) {
    mesh.AddBox(place, {width, 0.14f, 0.46f}, color, 0, engine::BoxSides::standing & ~engine::BoxSides::back);
    mesh.AddBox(place + Vector3{0, back * 0.5f, -0.26f}, {width, back + 0.1f, 0.1f}, color, 0,
                engine::BoxSides::standing);
}

namespace {

// A flat ring, tilted towards the driver.
void AddSteeringWheel(MeshData& mesh, Vector3 center, float radius, float tilt) {
    constexpr int sides = 9;
    // A tilt of 90 leaves the ring lying flat, and 0 stands it upright.
    const Quaternion turn = Quaternion::Euler(-90 + tilt, 0, 0);
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int i = 0; i <= sides; ++i) {
        const float a = 2 * engine::pi * static_cast<float>(i) / sides;
        const Vector3 out{std::cos(a), 0, std::sin(a)};
        // Outer and inner vertices alternate, so the outer ones have even offsets from `first` and
        // the inner ones odd offsets. The triangles below count on that.
        mesh.AddVertex({center + turn * (out * radius), turn * Vector3::Up(), {}, black});
        mesh.AddVertex({center + turn * (out * (radius * 0.86f)), turn * Vector3::Up(), {}, black});
    }
    for (std::uint32_t i = 0; i < sides; ++i) {
        mesh.AddTriangle(first + i * 2, first + i * 2 + 3, first + i * 2 + 2);
        mesh.AddTriangle(first + i * 2, first + i * 2 + 1, first + i * 2 + 3);
    }
}

} // namespace

void AddWipers(MeshData& mesh, const Shell& shell, float cowl, float header) {
    // Lifts the arms off the windscreen, as they would otherwise lie in its surface.
    const Vector3 up{0, 0.016f, 0.010f};
    for (float side : {1.0f, -1.0f}) {
        const float low = Lerp(cowl, header, 0.04f), high = Lerp(cowl, header, 0.52f);
        // Rows between 6 and 7 run from the roof's edge to the middle line, so a smaller row lies
        // further out. Both arms lean outwards as they rise: the right one from row 6.55 to 6.25,
        // the left one from 6.95 to 6.55.
        const Vector3 a = shell.At(side, low, side > 0 ? 6.55f : 6.95f) + up,
                      b = shell.At(side, high, side > 0 ? 6.25f : 6.55f) + up;
        const Vector3 thick{0.016f, 0, 0};
        AddFacet(mesh, {a - thick, a + thick, b + thick, b - thick}, Of(Stuff::Tyre, 0x17181A));
    }
}

void AddMirrors(MeshData& mesh, Vector3 place, Vector3 size, Color color) {
    for (float side : {-1.0f, 1.0f}) {
        mesh.AddBevelledBox({side * place.x, place.y, place.z}, size, 0.03f, color);
    }
}

void AddDriver(MeshData& mesh, Vector3 hip, Vector3 wheel, float radius, float tilt, Vector3 foot) {
    AddSteeringWheel(mesh, wheel, radius, tilt);
    AddPerson(mesh,
              {.hip = hip,
               .lean = -0.06f,
               .hand = wheel + Vector3{radius * 0.9f, 0.02f, -0.02f},
               .foot = foot,
               .hasLegs = foot.y > 0},
              0);
}

} // namespace world::vehicles
