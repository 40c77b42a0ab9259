#include "game/world/builders/VehicleBuilder.h"

#include "engine/core/Random.h"
#include "game/world/builders/Mason.h"

#include <functional>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

const Color rubber = Coat(Surface::Plaster, Color::FromHex(0x1C1C1E));
const Color black = Coat(Surface::Metal, Color::FromHex(0x1A1B1E));
const Color chrome = Coat(Surface::Metal, Color::FromHex(0xB8BCC0));
const Color glass = Coat(Surface::Glass);
const Color headLamp = Coat(Surface::Metal, Color::FromHex(0xF4F2E8));
const Color tailLamp = Coat(Surface::Metal, Color::FromHex(0xB81C14));

Color Lacquer(std::uint32_t hex) { return Coat(Surface::Metal, Color::FromHex(hex)); }

// A body from its outline seen from the side, as (z, y) points; `halfWidthAt` gives its half width at each of them.
void AddHull(MeshData& mesh, std::span<const Vector2> outline, const std::function<float(Vector2)>& halfWidthAt,
             Color coat) {
    MeshData side;
    side.AddPlate(outline, 0, 0, coat);
    for (float direction : {-1.0f, 1.0f}) {
        const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
        for (const engine::Vertex& vertex : side.vertices) {
            const Vector2 point{vertex.position.x, vertex.position.y};
            mesh.AddVertex(
                {{direction * halfWidthAt(point), point.y, point.x}, Vector3::Right() * direction, {}, coat});
        }
        for (std::size_t i = 0; i < side.submeshes[0].size(); i += 3) {
            const std::uint32_t a = first + side.submeshes[0][i];
            const std::uint32_t b = first + side.submeshes[0][i + 1];
            const std::uint32_t c = first + side.submeshes[0][i + 2];
            const Vector3 facing = Cross(mesh.vertices[b].position - mesh.vertices[a].position,
                                         mesh.vertices[c].position - mesh.vertices[a].position);
            const bool isOutside = facing.x * direction > 0;
            mesh.AddTriangle(a, isOutside ? b : c, isOutside ? c : b);
        }
    }
    // The strip between the two sides; the outline runs over the top from the back to the front.
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vector2 a = outline[i];
        const Vector2 b = outline[(i + 1) % outline.size()];
        const float wide = halfWidthAt(a);
        const float next = halfWidthAt(b);
        mesh.AddQuad({-wide, a.y, a.x}, {-next, b.y, b.x}, {next, b.y, b.x}, {wide, a.y, a.x}, coat);
    }
}

// Built on the outer side only; one in the middle of the vehicle has two.
void AddWheel(MeshData& mesh, Vector3 center, float radius, float width) {
    const float half = width * 0.5f;
    const Vector2 tyre[] = {{radius, -half}, {radius, half * 0.8f}, {radius * 0.9f, half}, {radius * 0.58f, half}};
    const Vector2 rim[] = {{radius * 0.58f, half}, {radius * 0.5f, half * 0.7f}, {0, half * 0.8f}};
    MeshData wheel;
    wheel.AddLathe({}, tyre, 12, rubber);
    wheel.AddLathe({}, rim, 10, chrome);
    for (float side : {-1.0f, 1.0f}) {
        if (center.x * side >= 0) {
            mesh.Append(wheel,
                        engine::Matrix4x4::Trs(center, engine::Quaternion::Euler(0, 0, -90 * side), Vector3::One()));
        }
    }
}

// A pane on both sides of the body.
void AddSidePane(MeshData& mesh, std::span<const Vector2> outline, float halfWidthLow, float halfWidthHigh, float low,
                 float high) {
    AddHull(
        mesh, outline,
        [=](Vector2 point) {
            return 0.008f + engine::Lerp(halfWidthLow, halfWidthHigh, engine::InverseLerp(low, high, point.y));
        },
        glass);
}

void AddRickshaw(MeshData& mesh, Random& random) {
    const bool isGreen = random.Chance(0.5f);
    const Color body = Lacquer(isGreen ? 0x1E7A3C : 0x17181A);
    const Color top = Lacquer(0xF0B81E);
    const Vector2 tub[] = {{-1.30f, 0.35f}, {-1.32f, 0.95f}, {0.10f, 0.92f}, {0.28f, 0.52f}, {0.62f, 0.50f},
                           {0.80f, 1.0f},   {1.12f, 0.92f},  {1.32f, 0.55f}, {1.28f, 0.32f}};
    AddHull(mesh, tub, [](Vector2 point) { return point.x > 0.6f ? 0.63f - 0.42f * (point.x - 0.6f) : 0.65f; }, body);
    const Vector2 hood[] = {{-1.32f, 0.95f}, {-1.26f, 1.62f}, {-1.0f, 1.74f},  {0.62f, 1.76f}, {0.86f, 1.62f},
                            {0.80f, 1.58f},  {0.58f, 1.64f},  {-0.42f, 1.64f}, {-0.50f, 0.95f}};
    AddHull(mesh, hood, [](Vector2 point) { return point.y > 1.7f ? 0.56f : 0.64f; }, top);
    mesh.AddQuad({0.56f, 1.0f, 0.84f}, {0.50f, 1.60f, 0.80f}, {-0.50f, 1.60f, 0.80f}, {-0.56f, 1.0f, 0.84f}, glass);
    for (float side : {-1.0f, 1.0f}) {
        mesh.AddBox({side * 0.57f, 1.3f, 0.82f}, {0.05f, 0.66f, 0.05f}, body);
        mesh.AddBox({side * 0.61f, 1.3f, -0.02f}, {0.03f, 0.72f, 0.03f}, black);
        mesh.AddBox({side * 0.5f, 0.6f, -1.33f}, {0.14f, 0.14f, 0.03f}, tailLamp);
        AddWheel(mesh, {side * 0.55f, 0.21f, -0.85f}, 0.21f, 0.11f);
    }
    mesh.AddBox({0, 0.72f, -0.55f}, {1.1f, 0.16f, 0.5f}, Coat(Surface::Plaster, Color::FromHex(0x8A2A22)));
    mesh.AddBox({0, 1.0f, -0.85f}, {1.1f, 0.5f, 0.12f}, Coat(Surface::Plaster, Color::FromHex(0x8A2A22)));
    mesh.AddBox({0, 0.74f, 0.35f}, {0.5f, 0.1f, 0.3f}, black);
    mesh.AddCylinder({0, 0.78f, 1.18f}, 0.10f, 0.10f, 0.12f, 10, headLamp);
    AddWheel(mesh, {0, 0.21f, 1.02f}, 0.21f, 0.11f);
}

void AddCar(MeshData& mesh, Random& random) {
    static constexpr std::uint32_t lacquers[] = {0xE8E8E4, 0x9AA0A6, 0xA81E1A, 0x24456E, 0xC8C0A8, 0x3A3D42, 0xF0EEE8};
    const Color body = Lacquer(lacquers[random.Range(0, 7)]);
    const Vector2 lower[] = {{-1.80f, 0.30f}, {-1.84f, 0.62f}, {-1.74f, 0.95f}, {-1.2f, 0.98f}, {0.75f, 0.95f},
                             {1.45f, 0.82f},  {1.80f, 0.66f},  {1.86f, 0.45f},  {1.80f, 0.28f}};
    AddHull(
        mesh, lower, [](Vector2 point) { return 0.80f - 0.12f * engine::Clamp01((std::fabs(point.x) - 1.3f) * 1.6f); },
        body);
    const Vector2 cabin[] = {{-1.74f, 0.95f}, {-1.45f, 1.38f}, {-1.1f, 1.48f},
                             {0.0f, 1.49f},   {0.28f, 1.42f},  {0.95f, 0.93f}};
    const auto width = [](Vector2 point) { return 0.77f - 0.16f * engine::InverseLerp(0.95f, 1.48f, point.y); };
    AddHull(mesh, cabin, width, body);
    const Vector2 panes[] = {{-1.42f, 1.0f}, {-1.22f, 1.38f}, {0.02f, 1.41f}, {0.62f, 1.0f}};
    AddSidePane(mesh, panes, width({0, 1.0f}), width({0, 1.41f}), 1.0f, 1.41f);
    const auto screen = [&](float lowZ, float lowY, float highZ, float highY) {
        const float low = width({0, lowY}) - 0.07f;
        const float high = width({0, highY}) - 0.06f;
        const float side = lowZ > 0 ? 1.0f : -1.0f;
        const Vector3 out{0, 0.008f, 0.012f * side};
        mesh.AddQuad(Vector3{low * side, lowY, lowZ} + out, Vector3{high * side, highY, highZ} + out,
                     Vector3{-high * side, highY, highZ} + out, Vector3{-low * side, lowY, lowZ} + out, glass);
    };
    screen(0.88f, 0.98f, 0.33f, 1.385f);
    screen(-1.70f, 1.01f, -1.47f, 1.35f);
    for (float side : {-1.0f, 1.0f}) {
        mesh.AddBox({side * 0.56f, 0.66f, 1.80f}, {0.28f, 0.14f, 0.08f}, headLamp);
        mesh.AddBox({side * 0.60f, 0.78f, -1.80f}, {0.20f, 0.18f, 0.05f}, tailLamp);
        mesh.AddBox({side * 0.86f, 1.0f, 0.55f}, {0.14f, 0.10f, 0.06f}, body);
        for (float axle : {-1.12f, 1.16f}) {
            AddWheel(mesh, {side * 0.73f, 0.28f, axle}, 0.28f, 0.17f);
        }
    }
    mesh.AddBox({0, 0.42f, 1.84f}, {1.1f, 0.16f, 0.05f}, black);
    mesh.AddBox({0, 0.42f, -1.84f}, {0.5f, 0.12f, 0.02f}, Coat(Surface::Plaster, Color::FromHex(0xF0EEE6)));
}

void AddScooter(MeshData& mesh, Random& random) {
    static constexpr std::uint32_t lacquers[] = {0xB81E1E, 0x1E4A8A, 0xE8E6E0, 0x2A2C30, 0x4A9A8A};
    const Color body = Lacquer(lacquers[random.Range(0, 5)]);
    const Vector2 tail[] = {{-0.85f, 0.50f}, {-0.80f, 0.74f}, {0.02f, 0.70f}, {0.08f, 0.34f}, {-0.45f, 0.30f}};
    AddHull(mesh, tail, [](Vector2) { return 0.15f; }, body);
    const Vector2 shield[] = {{0.02f, 0.28f}, {0.34f, 0.32f}, {0.52f, 1.0f},
                              {0.60f, 1.0f},  {0.46f, 0.24f}, {0.05f, 0.20f}};
    AddHull(mesh, shield, [](Vector2 point) { return point.y > 0.9f ? 0.10f : 0.18f; }, body);
    mesh.AddBevelledBox({0, 0.77f, -0.36f}, {0.26f, 0.10f, 0.78f}, 0.03f, rubber);
    mesh.AddBevelledBox({0, 1.03f, 0.52f}, {0.24f, 0.16f, 0.18f}, 0.04f, body);
    mesh.AddBox({0, 1.03f, 0.615f}, {0.14f, 0.10f, 0.02f}, headLamp);
    mesh.AddBox({0, 1.06f, 0.44f}, {0.66f, 0.03f, 0.03f}, black);
    AddWheel(mesh, {0, 0.24f, 0.62f}, 0.24f, 0.09f);
    AddWheel(mesh, {0, 0.24f, -0.60f}, 0.24f, 0.09f);
}

// A painted lorry: wooden sides in bands of colour, a crown over the cab.
void AddTruck(MeshData& mesh, Random& random) {
    static constexpr std::uint32_t lacquers[] = {0xD8701E, 0x2A6A9A, 0xB82A22, 0x3A7A4A};
    const int choice = random.Range(0, 4);
    const Color body = Lacquer(lacquers[choice]);
    const Color band = Lacquer(lacquers[(choice + 2) % 4]);
    const Vector2 cab[] = {{2.05f, 0.62f}, {2.05f, 2.55f}, {2.3f, 2.62f},
                           {3.55f, 2.55f}, {3.72f, 1.55f}, {3.76f, 0.62f}};
    AddHull(mesh, cab, [](Vector2 point) { return point.y > 2.4f ? 1.08f : 1.16f; }, body);
    const Vector2 pane[] = {{2.35f, 1.6f}, {2.35f, 2.3f}, {3.35f, 2.3f}, {3.48f, 1.6f}};
    AddSidePane(mesh, pane, 1.16f, 1.10f, 1.5f, 2.5f);
    mesh.AddQuad({1.0f, 1.62f, 3.735f}, {0.98f, 2.36f, 3.605f}, {-0.98f, 2.36f, 3.605f}, {-1.0f, 1.62f, 3.735f}, glass);
    mesh.AddBox({0, 2.75f, 3.2f}, {2.0f, 0.34f, 0.5f}, band);
    mesh.AddBox({0, 0.75f, 0}, {0.9f, 0.3f, 7.0f}, black);
    for (int plank = 0; plank < 5; ++plank) {
        const float y = 1.18f + 0.30f * static_cast<float>(plank);
        mesh.AddBox({0, y, -0.95f}, {2.36f, 0.28f, 5.5f}, plank % 2 ? band : body);
    }
    for (int post = 0; post < 6; ++post) {
        mesh.AddBox({0, 1.78f, -3.55f + 1.04f * static_cast<float>(post)}, {2.44f, 1.6f, 0.09f}, Lacquer(0xF0C83A));
    }
    mesh.AddBevelledBox({0, 2.65f, -0.95f}, {2.2f, 0.5f, 5.3f}, 0.2f, Coat(Surface::Plaster, Color::FromHex(0x5E6A4A)));
    for (float side : {-1.0f, 1.0f}) {
        mesh.AddBox({side * 0.85f, 1.0f, 3.76f}, {0.3f, 0.3f, 0.06f}, headLamp);
        mesh.AddBox({side * 0.95f, 0.9f, -3.72f}, {0.2f, 0.2f, 0.05f}, tailLamp);
        AddWheel(mesh, {side * 1.0f, 0.5f, 2.75f}, 0.5f, 0.28f);
        AddWheel(mesh, {side * 0.95f, 0.5f, -2.1f}, 0.5f, 0.5f);
    }
    mesh.AddBox({0, 0.72f, 3.82f}, {2.3f, 0.24f, 0.12f}, chrome);
}

} // namespace

Model BuildParkedVehicle(ParkedVehicle kind, std::uint32_t seed) {
    struct Maker {
        void (*add)(MeshData&, Random&);
        Vector3 size;
        // From afar two boxes stand for it: from the ground to `waist`, and the rest, which is shorter.
        float waist;
        Vector2 upper; // its ends, along z
        Color lowerCoat;
        Color upperCoat;
    };
    static const Maker makers[] = {
        {AddRickshaw, {1.3f, 1.76f, 2.65f}, 0.95f, {-1.3f, 0.8f}, Lacquer(0x1A1B1E), Lacquer(0xE0AC20)},
        {AddCar, {1.6f, 1.49f, 3.72f}, 0.92f, {-1.6f, 0.6f}, Lacquer(0xB8B8B4), Lacquer(0x54585C)},
        {AddScooter, {0.28f, 1.12f, 1.7f}, 0.78f, {0.3f, 0.6f}, Lacquer(0x8A8684), Lacquer(0x4A4C50)},
        {AddTruck, {2.44f, 2.9f, 7.5f}, 1.0f, {-3.7f, 3.7f}, Lacquer(0x1E2024), Lacquer(0xB0602A)},
    };
    const Maker& maker = makers[static_cast<std::size_t>(kind)];
    Random random(seed);
    Mason mason;
    maker.add(mason.GetLevel(Detail::Near), random);
    mason.GetLevel(Detail::Middle) = mason.GetLevel(Detail::Near);
    const Vector3 size = maker.size;
    const float length = maker.upper.y - maker.upper.x;
    MeshData& far = mason.GetLevel(Detail::Far);
    far.AddBox({0, (maker.waist + 0.2f) * 0.5f, 0}, {size.x, maker.waist - 0.2f, size.z}, maker.lowerCoat, 0,
               engine::BoxSides::standing);
    far.AddBox({0, (maker.waist + size.y) * 0.5f, (maker.upper.x + maker.upper.y) * 0.5f},
               {size.x * 0.88f, size.y - maker.waist, length}, maker.upperCoat, 0, engine::BoxSides::standing);
    mason.AddCollider({0, size.y * 0.5f, 0}, size);
    return mason.Finish();
}

} // namespace world
