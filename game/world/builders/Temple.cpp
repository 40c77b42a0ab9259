// A gate tower: storeys that grow smaller, full of painted figures, with golden pots on the ridge.

#include "game/world/builders/HouseParts.h"

namespace world {

using engine::Color;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr std::uint32_t paints[] = {0xE8B84A, 0xC8503A, 0x4A9AA8, 0xE89A8A, 0x6AA86A, 0xF0E4C8, 0x8A6AB0, 0xE8803A};

Color PickCoat(Random& random) { return Coat(Surface::Plaster, Color::FromHex(Pick(random, paints))); }

// A standing figure under its canopy.
void AddFigure(engine::MeshData& mesh, Random& random, Vector3 foot, Vector3 outside, float height) {
    static constexpr Vector2 body[] = {{0.10f, 0.0f},  {0.14f, 0.1f}, {0.08f, 0.42f}, {0.15f, 0.62f},
                                       {0.06f, 0.72f}, {0.09f, 0.8f}, {0.07f, 0.9f},  {0.0f, 1.05f}};
    std::vector<Vector2> scaled;
    for (Vector2 point : body) {
        scaled.push_back(point * height);
    }
    mesh.AddLathe(foot + outside * (0.14f * height), scaled, 4, PickCoat(random));
}

void AddStorey(Mason& mason, Random& random, Vector3 size, float bottom) {
    const Color body = PickCoat(random);
    mason.AddBox({0, bottom + size.y * 0.5f, 0}, size, body, Detail::Far, engine::BoxSides::around);
    const float edge = 0.16f;
    mason.AddBox({0, bottom + size.y - 0.1f, 0}, {size.x + 3 * edge, 0.2f, size.z + 3 * edge}, PickCoat(random),
                 Detail::Far);
    mason.AddBox({0, bottom + 0.08f, 0}, {size.x + 2 * edge, 0.16f, size.z + 2 * edge}, PickCoat(random),
                 Detail::Middle);
    engine::MeshData& mesh = mason.GetLevel(Detail::Near);
    for (const Vector3 outside : {Vector3::Forward(), Vector3::Back(), Vector3::Left(), Vector3::Right()}) {
        const Vector3 along = Cross(Vector3::Up(), outside);
        const float length = std::fabs(along.x) * size.x + std::fabs(along.z) * size.z;
        const float reach = (std::fabs(outside.x) * size.x + std::fabs(outside.z) * size.z) * 0.5f;
        const int figures = std::max(1, static_cast<int>(length / 0.62f));
        for (int i = 0; i < figures; ++i) {
            const float offset = length * ((static_cast<float>(i) + 0.5f) / static_cast<float>(figures) - 0.5f);
            const Vector3 foot = outside * reach + along * offset + Vector3{0, bottom + 0.16f, 0};
            const bool isNiche = i == figures / 2 && figures % 2;
            if (isNiche) {
                mesh.AddBox(foot + Vector3{0, size.y * 0.4f, 0}, Vector3{0.5f, size.y * 0.75f, 0.5f},
                            Coat(Surface::Plaster, Color::FromHex(0x4A2A22)));
            } else {
                AddFigure(mesh, random, foot, outside, size.y * 0.72f);
            }
        }
    }
}

} // namespace

void BuildTemple(Mason& mason, const HousePlan& plan, Random& random) {
    const Color stone = Coat(Surface::Concrete, Color::FromHex(0xE4CFA8));
    const float base = 4.6f;
    mason.AddFarWalls(plan.width, plan.depth, 0, base, Color::FromHex(0xE4CFA8), Surface::Concrete, 1);
    auto walls = MakeWalls(plan.width, plan.depth, 0, base, stone, stone);
    for (std::size_t side : {0u, 2u}) {
        walls[side].openings.push_back({.left = plan.width * 0.5f - 1.2f,
                                        .bottom = 0.2f,
                                        .width = 2.4f,
                                        .height = 3.3f,
                                        .panel = Surface::PanelDoor,
                                        .paint = Color::FromHex(0x6A3A20),
                                        .depth = 0.65f});
    }
    for (const Wall& wall : walls) {
        mason.AddWall(wall);
    }
    for (float x = -plan.width * 0.5f + 0.4f; x < plan.width * 0.5f; x += 1.15f) { // pilasters beside the gate
        if (std::fabs(x) > 1.5f) {
            mason.AddBox({x, base * 0.5f, plan.depth * 0.5f + 0.1f}, {0.32f, base, 0.2f},
                         Coat(Surface::Plaster, Color::FromHex(random.Chance(0.5f) ? 0xC8503A : 0xF0E4C8)));
        }
    }
    mason.AddBox({0, (0.2f - footing) * 0.5f, 0}, {plan.width + 1.2f, 0.2f + footing, plan.depth + 1.6f}, stone,
                 Detail::Far, engine::BoxSides::standing);
    mason.AddBox({0, base + 0.12f, 0}, {plan.width + 0.7f, 0.24f, plan.depth + 0.7f}, PickCoat(random), Detail::Far);

    float bottom = base + 0.24f;
    Vector3 size{plan.width * 0.9f, 1.75f, plan.depth * 0.86f};
    for (int storey = 0; storey < 5; ++storey) {
        AddStorey(mason, random, size, bottom);
        bottom += size.y;
        size = size * Vector3{0.84f, 0.9f, 0.80f};
    }
    // The barrel roof, with its arches at both ends.
    const float radius = size.z * 0.62f;
    std::vector<Vector2> arch;
    for (int i = 0; i <= 10; ++i) {
        const float angle = engine::pi * static_cast<float>(i) / 10.0f;
        arch.push_back({-std::cos(angle) * radius, std::sin(angle) * radius * 1.25f});
    }
    engine::MeshData barrel;
    barrel.AddPlate(arch, -size.x * 0.5f, size.x * 0.5f, PickCoat(random));
    const engine::Matrix4x4 place =
        engine::Matrix4x4::Trs({0, bottom, 0}, engine::Quaternion::Euler(0, 90, 0), Vector3::One());
    for (Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
        mason.GetLevel(detail).Append(barrel, place);
    }
    static constexpr Vector2 pot[] = {{0.0f, 0.0f},   {0.12f, 0.0f},  {0.20f, 0.16f}, {0.10f, 0.30f},
                                      {0.13f, 0.36f}, {0.04f, 0.50f}, {0.0f, 0.78f}};
    for (int i = 0; i < 5; ++i) {
        const float x = size.x * 0.8f * (static_cast<float>(i) / 4.0f - 0.5f);
        mason.AddLathe({x, bottom + radius * 1.22f, 0}, pot, Coat(Surface::Metal, Color::FromHex(0xE8B23A)));
    }
    mason.AddCollider({0, base, 0}, {plan.width, base * 2, plan.depth});
}

} // namespace world
