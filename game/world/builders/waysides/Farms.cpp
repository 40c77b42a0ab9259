// What farmers have between their fields.

#include "engine/core/Random.h"
#include "engine/maths/Noise.h"
#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

struct Stack {
    std::uint32_t straw;
    float height; // metres
    int count;
    bool hasPole = false; // that holds it, and a pot on top against the rain
};

void BuildStacks(Mason& mason, Stack stack) {
    for (int i = 0; i < stack.count; ++i) {
        const float size = 1 - 0.2f * static_cast<float>(i % 3), height = stack.height * size;
        const float x = 5.8f * (static_cast<float>(i) - 0.5f * static_cast<float>(stack.count - 1));
        const float z = i % 2 ? 2.2f : 0.0f;
        const Vector2 outline[] = {{1.75f * size, -1},
                                   {1.95f * size, 0.5f * size},
                                   {2.15f * size, height * 0.42f},
                                   {1.9f * size, height * 0.6f},
                                   {1.1f * size, height * 0.84f},
                                   {0.12f, height},
                                   {0, height + 0.1f}};
        mason.AddLathe({x, 0, z}, outline, Paint(stack.straw, Surface::Turf), Detail::Far);
        if (stack.hasPole) {
            AddRod(mason, {x, height, z}, {x, height + 0.9f, z}, 0.05f, Paint(0x8A6848, Surface::Wood));
            static constexpr Vector2 pot[] = {{0.08f, 0}, {0.24f, 0.12f}, {0.22f, 0.3f}, {0.1f, 0.36f}, {0, 0.36f}};
            mason.AddLathe({x, height + 0.55f, z}, pot, Paint(0xB4512F));
        }
    }
    mason.AddCollider({0, 1, 0.8f}, {5.8f * static_cast<float>(stack.count) - 1.6f, 2, 4.6f});
}

// Its pipe pours into a tank, from which the fields get their water.
void BuildPumpHouse(Mason& mason) {
    const Color brick = Paint(0xE8E0D8, Surface::Brick), door = Paint(0x2F6E8A, Surface::Wood);
    AddBlock(mason, {}, {3.2f, 2.7f, 2.8f}, brick);
    AddBlock(mason, {0, 2.7f, 0}, {3.7f, 0.18f, 3.3f}, concrete);
    mason.AddBox({0.7f, 1.0f, 1.42f}, {0.9f, 1.9f, 0.06f}, door);
    mason.AddBox({-0.8f, 1.7f, 1.42f}, {0.7f, 0.7f, 0.06f}, Paint(0xFFFFFF, Surface::Jali));
    constexpr Vector3 tank{4.2f, 0, 0.5f};
    AddBlock(mason, tank, {3.4f, 0.7f, 2.6f}, concrete);
    mason.AddBox(tank + Vector3{0, 0.72f, 0}, {2.9f, 0.04f, 2.1f}, Paint(0x7FB0BC, Surface::Glass), Detail::Far);
    for (const float side : {-1.0f, 1.0f}) {
        AddBlock(mason, tank + Vector3{side * 1.6f, 0.7f, 0}, {0.2f, 0.22f, 2.6f}, concrete);
        AddBlock(mason, tank + Vector3{0, 0.7f, side * 1.2f}, {3.0f, 0.22f, 0.2f}, concrete);
    }
    AddRod(mason, {1.6f, 1.55f, 0.5f}, {3.0f, 1.5f, 0.5f}, 0.1f, Paint(0x3A6AA0, Surface::Metal));
    mason.AddBox({3.12f, 1.12f, 0.5f}, {0.16f, 0.8f, 0.16f}, Paint(0xE4F2F6, Surface::Glass)); // what pours out
    AddRod(mason, {-1.3f, 2.8f, -1.1f}, {-1.3f, 5.4f, -1.1f}, 0.05f, steel);
    mason.AddCollider({2, 1, 0.3f}, {8, 2, 3});
}

// Steps lead down to the water, on which leaves of lotus lie.
void BuildPond(Mason& mason) {
    constexpr float half = 7.0f, deep = 5.5f;
    const Color bank = Paint(0xB89A70, Surface::Soil), stone = Paint(0xD8CDBA, Surface::Concrete);
    for (const float side : {-1.0f, 1.0f}) {
        AddBlock(mason, {side * half, 0, 0}, {1.2f, 0.55f, 2 * deep + 1.2f}, bank);
        AddBlock(mason, {0, 0, side * deep}, {2 * half - 1.2f, side > 0 ? 0.3f : 0.6f, 1.2f}, bank);
    }
    mason.AddBox({0, 0.18f, 0}, {2 * half - 1.2f, 0.06f, 2 * deep - 1.2f}, Paint(0x5C8478, Surface::Glass),
                 Detail::Far);
    for (int step = 0; step < 3; ++step) {
        AddBlock(mason, {0, 0.2f, deep - 0.5f - 0.45f * static_cast<float>(step)},
                 {4.2f, 0.34f - 0.1f * static_cast<float>(step), 0.45f}, stone);
    }
    Random random(11);
    for (int i = 0; i < 22; ++i) {
        const Vector3 place{random.Range(-half + 1, half - 1), 0.22f, random.Range(-deep + 1, deep * 0.3f)};
        const float size = random.Range(0.28f, 0.5f);
        const Vector2 leaf[] = {{size, 0}, {size * 0.9f, 0.03f}, {0, 0.02f}};
        mason.AddLathe(place, leaf, Paint(0x6E9A48, Surface::Leaves));
        if (i % 4 == 0) {
            static constexpr Vector2 blossom[] = {{0.05f, 0}, {0.2f, 0.2f}, {0.06f, 0.34f}, {0, 0.3f}};
            mason.AddLathe(place + Vector3{0.2f, 0.1f, 0}, blossom, Paint(0xF0A0B8));
        }
    }
    mason.AddCollider({0, 0.3f, 0}, {2 * half + 1.2f, 0.6f, 2 * deep + 1.2f});
}

// Spread out on cloths, beside the sacks into which they go.
void BuildDryingChillies(Mason& mason) {
    Random random(4);
    for (int i = 0; i < 6; ++i) {
        const Vector3 place{5.2f * (static_cast<float>(i % 3) - 1), 0, i < 3 ? 2.2f : -2.2f};
        AddBlock(mason, place, {4.6f, 0.14f, 3.6f}, Paint(0xE8DCC0));
        AddBlock(mason, place + Vector3{0, 0.14f, 0}, {4.1f, 0.12f, 3.1f},
                 Paint(random.Chance(0.5f) ? 0xC8281C : 0xA82018, Surface::Leaves));
    }
    static constexpr Vector2 sack[] = {{0.36f, -0.2f}, {0.44f, 0.3f},  {0.4f, 0.8f},
                                       {0.16f, 1.0f},  {0.24f, 1.15f}, {0, 1.1f}};
    for (int i = 0; i < 7; ++i) {
        mason.AddLathe({-3.2f + 0.95f * static_cast<float>(i), 0, -5.0f + 0.3f * static_cast<float>(i % 2)}, sack,
                       Paint(0xC8A878), Detail::Far);
    }
    mason.AddCollider({0, 0.5f, -5}, {7.5f, 1, 1});
}

// Fields like steps, held by walls of stone that follow the slope.
void BuildTerraces(Mason& mason) {
    constexpr int steps = 5, corners = 28;
    constexpr float rise = 0.8f; // metres
    const Color stone = Paint(0xC4BCAC, Surface::Concrete);
    MeshData mesh;
    for (int i = 0; i < steps; ++i) {
        const float number = static_cast<float>(i), top = rise * (number + 1);
        const Color crop = Paint(i % 2 ? 0xA8CC58 : 0xD8C860, Surface::Turf);
        const auto at = [&](int corner, float up) {
            const float angle = 2 * engine::pi * static_cast<float>(corner % corners) / corners;
            const Vector2 way{std::cos(angle), std::sin(angle)};
            const float reach = (8.6f - 1.5f * number) * (0.72f + 0.5f * engine::SmoothNoise(way * 1.2f, 6));
            return Vector3{way.x * reach, up, way.y * reach - 0.6f * number};
        };
        const std::uint32_t middle = mesh.AddVertex({{0, top, -0.6f * number}, Vector3::Up(), {}, crop});
        for (int corner = 0; corner < corners; ++corner) {
            const std::uint32_t first = mesh.AddVertex({at(corner, top), Vector3::Up(), {}, crop});
            mesh.AddTriangle(middle, mesh.AddVertex({at(corner + 1, top), Vector3::Up(), {}, crop}), first);
            const float foot = top - rise - (i == 0 ? footing : 0);
            mesh.AddQuad(at(corner, foot), at(corner, top), at(corner + 1, top), at(corner + 1, foot), stone);
        }
    }
    AddToAll(mason, mesh, engine::Matrix4x4::Identity());
    mason.AddCollider({0, 1, 0}, {13, 2, 13});
}

} // namespace

std::vector<NamedModel> BuildFarms() {
    return {
        {"Waysides/Haystacks", Make(BuildStacks, Stack{0xD8B050, 3.4f, 3})},
        {"Waysides/Fuel Stacks", Make(BuildStacks, Stack{0x94724E, 2.5f, 3})}, // dung that was dried for the kitchen
        {"Waysides/Tall Haystacks", Make(BuildStacks, Stack{0xC8A868, 5.4f, 2, true})},
        {"Waysides/Pump House", Make(BuildPumpHouse)},
        {"Waysides/Pond", Make(BuildPond)},
        {"Waysides/Chillies", Make(BuildDryingChillies)},
        {"Waysides/Terraces", Make(BuildTerraces)}};
}

} // namespace world
