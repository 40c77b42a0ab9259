// Rocks in the plain, with nothing on them or a fort, and one from which water falls.

#include "engine/core/Random.h"
#include "game/world/builders/waysides/RockShape.h"
#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Quaternion;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

// Granite, heaped up as if by giants.
void BuildBoulders(Mason& mason, float size, std::uint32_t stone, std::uint32_t seed) {
    Random random(seed);
    const int count = size > 10 ? 26 : 12;
    for (int i = 0; i < count; ++i) {
        const float share = std::sqrt(static_cast<float>(i) / static_cast<float>(count));
        const float turn = 2.4f * static_cast<float>(i), out = size * share;
        const float big = size * random.Range(0.26f, 0.5f) * (1.2f - 0.55f * share);
        const MeshData boulder = BuildRock({.radius = 1,
                                            .height = 1.3f,
                                            .top = 0.55f,
                                            .rock = stone,
                                            .scree = stone,
                                            .sides = 9,
                                            .seed = seed + static_cast<std::uint32_t>(i)});
        const Vector3 place{std::cos(turn) * out, (1 - share) * size * 0.66f - 0.35f * big, std::sin(turn) * out};
        const Vector3 scale{big, big * random.Range(0.75f, 1.1f), big * random.Range(0.8f, 1.1f)};
        AddToAll(mason, boulder,
                 engine::Matrix4x4::Trs(
                     place, Quaternion::Euler(random.Range(-18.0f, 18.0f), random.Range(0.0f, 360.0f), 0), scale));
    }
    mason.AddCollider({0, size * 0.4f, 0}, {size * 1.6f, size * 0.9f, size * 1.6f});
}

struct Fort {
    std::uint32_t rock, scree, walls, palace;
};

void AddBattlements(Mason& mason, float radius, float height, Color coat) {
    constexpr int count = 44;
    for (int i = 0; i < count; ++i) {
        const float angle = 2 * engine::pi * static_cast<float>(i) / count;
        MeshData tooth;
        tooth.AddBox({0, 0.6f, 0}, {1.9f, 1.2f, 0.7f}, coat, 0, engine::BoxSides::standing);
        mason.GetLevel(Detail::Middle)
            .Append(tooth, engine::Matrix4x4::Trs({std::cos(angle) * radius, height, std::sin(angle) * radius},
                                                  Quaternion::Euler(0, 90 - angle * engine::radiansToDegrees, 0),
                                                  Vector3::One()));
    }
}

// Walls with round towers follow the edge of its rock, and a palace looks over them.
void BuildFort(Mason& mason, const Fort& look) {
    constexpr float height = 24, top = 25;
    AddToAll(mason,
             BuildRock({.radius = 44,
                        .height = height,
                        .top = top,
                        .beds = 2,
                        .rock = look.rock,
                        .scree = look.scree,
                        .sides = 40,
                        .seed = 5}),
             engine::Matrix4x4::Identity());
    const Color wall = Paint(look.walls), palace = Paint(look.palace), shade = Paint(0x4A3E34);
    static constexpr Vector2 ring[] = {
        {top - 0.5f, height - 6}, {top - 1.6f, height + 6}, {top - 2.8f, height + 6}, {top - 3.2f, height - 1}};
    mason.AddLathe({}, ring, wall, Detail::Far);
    AddBattlements(mason, top - 2.2f, height + 6, wall);
    constexpr int towers = 9;
    for (int i = 0; i < towers; ++i) {
        const float angle = 2 * engine::pi * static_cast<float>(i) / towers;
        static constexpr Vector2 tower[] = {{4.4f, -9},    {3.7f, 8},    {4.2f, 8.5f}, {4.2f, 10.0f},
                                            {3.4f, 10.0f}, {3.3f, 9.2f}, {0, 9.2f}};
        const Vector3 foot{std::cos(angle) * (top - 1.5f), height, std::sin(angle) * (top - 1.5f)};
        mason.AddLathe(foot, tower, wall, Detail::Far);
        if (i % 3 == 1) {
            AddKiosk(mason, foot + Vector3{0, 9.2f, 0}, 3.6f, palace, palace);
        }
    }
    for (const float x : {-10.0f, 0.0f, 10.0f}) {
        const float tall = x == 0 ? 17.0f : 12.5f;
        AddBlock(mason, {x, height, 3}, {9.4f, tall, 11}, palace);
        AddBlock(mason, {x, height + tall, 3}, {10.2f, 0.6f, 11.8f}, palace);
        for (const float side : {1.0f, -1.0f}) {
            const Wall face = MakeFace({x, height, 3 + side * 5.5f}, Vector3::Forward() * side, 9.4f, tall);
            AddArcade(mason, face, {0, 7.4f, 1.7f, 3.6f}, 3, 2.8f, shade);
            if (x == 0) {
                AddArcade(mason, face, {0, 12.2f, 1.7f, 3.4f}, 3, 2.8f, shade);
            }
        }
        AddOnionDome(mason, {x, height + tall + 0.6f, 3}, x == 0 ? 3.2f : 2.3f, Paint(0xF0E4CC));
    }
    mason.AddCollider({0, 10, 0}, {66, 20, 66});
}

// They hold on to the ledges on both sides of the water.
void AddLedgeBushes(Mason& mason) {
    Random random(5);
    for (int i = 0; i < 26; ++i) {
        const float side = i % 2 == 0 ? 1.0f : -1.0f, aside = random.Range(7.0f, 36.0f);
        const float size = random.Range(1.2f, 2.8f), up = std::max(0.0f, 24 - 0.7f * aside) * random.Value();
        const Vector2 outline[] = {{0.5f * size, -0.6f * size},
                                   {size, 0},
                                   {0.9f * size, 0.5f * size},
                                   {0.4f * size, 0.95f * size},
                                   {0, 1.0f * size}};
        mason.AddLathe({side * aside, up, 5 - 0.4f * up}, outline, Paint(i % 3 ? 0x7CA050 : 0x5E8440, Surface::Leaves),
                       Detail::Far);
    }
}

// Water falls over a wall of rock into a pool, and mist stands before it.
void BuildWaterfall(Mason& mason) {
    constexpr float height = 21;
    struct Rock {
        Vector3 place;
        float radius, height, top;
    };
    std::uint32_t seed = 12;
    for (const Rock& rock :
         {Rock{{0, 0, -12}, 21, height, 13}, Rock{{-17, 0, -9}, 16, 29, 4}, Rock{{17, 0, -11}, 15, 25, 3},
          Rock{{-30, 0, -16}, 12, 15, 3}, Rock{{29, 0, -15}, 12, 13, 3}}) {
        AddToAll(mason,
                 BuildRock({.radius = rock.radius,
                            .height = rock.height,
                            .top = rock.top,
                            .beds = rock.height > height ? 3 : 1,
                            .rock = 0x9A9488,
                            .scree = 0x7E9E58,
                            .sides = 20,
                            .seed = seed++}),
                 engine::Matrix4x4::Trs(rock.place, {}, Vector3::One()));
    }
    AddLedgeBushes(mason);
    const Color water = Paint(0xFAFDFF), wet = Paint(0x8AA8A8, Surface::Glass);
    struct Fall {
        float x, width, top;
    };
    for (const Fall& fall : {Fall{-2.4f, 2.6f, 0.0f}, {0.9f, 3.2f, 0.4f}, {3.9f, 1.6f, -0.8f}}) {
        const auto at = [&](float side, float up) { // it bends outwards as it falls
            const float share = 1 - up / height;
            return Vector3{fall.x + side * fall.width * (0.5f + 0.16f * share), up, 4.6f + 3.4f * std::sqrt(share)};
        };
        constexpr int pieces = 6;
        for (int i = 0; i < pieces; ++i) {
            const float low = (height + fall.top) * static_cast<float>(i) / pieces,
                        high = (height + fall.top) * static_cast<float>(i + 1) / pieces;
            mason.AddSheet({at(1, low), at(1, high), at(-1, high), at(-1, low)}, water, Detail::Far);
        }
    }
    static constexpr Vector2 pool[] = {{8.5f, 0.1f}, {8.0f, 0.42f}, {0, 0.42f}};
    mason.AddLathe({0.5f, 0, 10.5f}, pool, wet, Detail::Far);
    Random random(3);
    for (int i = 0; i < 16; ++i) { // boulders around it
        const float angle = engine::pi * (static_cast<float>(i) / 15.0f * 1.1f - 0.05f), big = random.Range(0.7f, 1.7f);
        AddToAll(mason,
                 BuildRock({.radius = 1,
                            .height = 1.2f,
                            .top = 0.5f,
                            .rock = 0x7A766C,
                            .scree = 0x7A8A60,
                            .sides = 8,
                            .seed = 30 + static_cast<std::uint32_t>(i)}),
                 engine::Matrix4x4::Trs({0.5f + std::cos(angle) * 9, -0.2f, 10.5f + std::sin(angle) * 8.4f}, {},
                                        Vector3::One() * big));
    }
    mason.AddCollider({0, 8, -10}, {46, 16, 26});
}

// Stains of plaster as large as its walls: on a whole hill those of a house would be spots.
Model Weather(Model model) {
    constexpr float share = 0.14f;
    for (MeshData& level : model.levels) {
        for (engine::Vertex& vertex : level.vertices) {
            if (vertex.color.a == Coat(Surface::Plaster).a) {
                vertex.uv = vertex.uv * share;
            }
        }
    }
    return model;
}

} // namespace

std::vector<NamedModel> BuildHills() {
    return {{"Waysides/Boulders", Make(BuildBoulders, 4.2f, 0xC8AE94u, 6u)},
            {"Waysides/Gray Boulders", Make(BuildBoulders, 4.4f, 0xA8A4A0u, 8u)},
            {"Sights/Boulders", Weather(Make(BuildBoulders, 19.0f, 0xC8AE94u, 6u))},
            {"Sights/Gray Boulders", Weather(Make(BuildBoulders, 20.0f, 0xA8A4A0u, 8u))},
            {"Sights/Sandstone Fort", Weather(Make(BuildFort, Fort{0xD4AA7C, 0xDCBC88, 0xD89C64, 0xECC890}))},
            {"Sights/Basalt Fort", Weather(Make(BuildFort, Fort{0x6E6258, 0x7C8450, 0x80766E, 0x9A8C7C}))},
            {"Sights/Waterfall", Weather(Make(BuildWaterfall))}};
}

} // namespace world
