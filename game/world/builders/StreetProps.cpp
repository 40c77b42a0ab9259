// Shelters, walls, carts and other things that stand on the ground.

#include "game/world/builders/StreetProps.h"

#include "engine/core/Random.h"
#include "game/world/builders/PropParts.h"

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

const Color dark = Coat(Surface::Metal, Color::FromHex(0x2C2E32));

} // namespace

void AddRod(Mason& mason, Vector3 from, Vector3 to, float radius, Color coat, Detail last) {
    const Vector3 path[] = {from, to};
    const float radii[] = {radius};
    for (int level = 0; level <= static_cast<int>(last); ++level) {
        mason.GetLevel(static_cast<Detail>(level)).AddTube(path, radii, level == 0 ? 6 : 3, coat);
    }
}

void AddStringBed(Mason& mason, Vector3 foot, Color webbing) {
    static const Color wood = Coat(Surface::Wood, Color::FromHex(0x7A4A2A));
    mason.AddBox(foot + Vector3{0, 0.48f, 0}, {1.9f, 0.07f, 0.95f}, webbing);
    for (const float side : {-0.9f, 0.9f}) {
        mason.AddBox(foot + Vector3{side, 0.48f, 0}, {0.08f, 0.09f, 1.0f}, wood);
        for (const float end : {-0.44f, 0.44f}) {
            mason.AddBox(foot + Vector3{side, 0.25f, end}, {0.08f, 0.5f, 0.08f}, wood, Detail::Near);
        }
    }
}

void AddModel(Mason& mason, const Model& model, Vector3 place, float turn) {
    const auto pose = engine::Matrix4x4::Trs(place, engine::Quaternion::Euler(0, turn, 0), Vector3::One());
    for (const Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
        const std::size_t level = std::min(static_cast<std::size_t>(detail), model.levels.size() - 1);
        mason.GetLevel(detail).Append(model.levels[level], pose);
    }
}

Model BuildBusShelter(std::uint32_t seed) {
    Random random(seed);
    constexpr float length = 6.4f;
    constexpr float depth = 1.7f;
    const Color frame = Coat(Surface::Metal, Color::FromHex(0xC0C6CA));
    const Color accent = Coat(Surface::Metal, Color::FromHex(random.Chance(0.5f) ? 0x1F5FA8 : 0xB3261E));
    Mason mason;
    mason.AddBox({0, 0.07f, 0}, {length + 0.5f, 0.14f, depth + 0.5f}, Coat(Surface::Paving), Detail::Far,
                 engine::BoxSides::standing);
    for (int post = 0; post < 4; ++post) {
        const float x = (length - 0.3f) * (static_cast<float>(post) / 3.0f - 0.5f);
        mason.AddBox({x, 1.3f, -depth * 0.5f + 0.1f}, {0.08f, 2.5f, 0.08f}, frame, Detail::Middle,
                     engine::BoxSides::around);
        AddRod(mason, {x, 2.45f, -depth * 0.5f + 0.1f}, {x, 2.72f, depth * 0.5f}, 0.03f, frame, Detail::Near);
    }
    // The roof rises towards the road and ends in a painted edge.
    const float left = -length * 0.5f - 0.2f;
    const float right = length * 0.5f + 0.2f;
    mason.AddSheet({{right, 2.78f, depth * 0.5f + 0.25f},
                    {right, 2.48f, -depth * 0.5f},
                    {left, 2.48f, -depth * 0.5f},
                    {left, 2.78f, depth * 0.5f + 0.25f}},
                   Coat(Surface::Sheet, Color::FromHex(0xDDE4E8)), Detail::Far);
    mason.AddBox({0, 2.82f, depth * 0.5f + 0.27f}, {length + 0.5f, 0.34f, 0.06f}, accent, Detail::Far);
    mason.AddBox({0, 2.55f, 0.1f}, {1.2f, 0.05f, 0.08f}, Coat(Surface::Lamplight));
    mason.AddBox({0, 1.35f, -depth * 0.5f + 0.06f}, {length * 0.62f, 1.3f, 0.03f},
                 Coat(Surface::Metal, Color::FromHex(0xE4E8EA)), Detail::Far);
    for (float side : {-1.0f, 1.0f}) { // bills at both ends
        const float x = side * (length * 0.5f - 0.62f);
        const Vector3 corners[] = {
            {x + 0.5f, 0.65f, 0}, {x + 0.5f, 2.05f, 0}, {x - 0.5f, 2.05f, 0}, {x - 0.5f, 0.65f, 0}};
        const Vector3 back{0, 0, -depth * 0.5f + 0.12f};
        for (Detail detail : {Detail::Near, Detail::Middle}) {
            MeshData& mesh = mason.GetLevel(detail);
            mesh.AddQuad(corners[0] + back, corners[1] + back, corners[2] + back, corners[3] + back,
                         Coat(Surface::Posters));
            for (std::size_t i = mesh.vertices.size() - 4; i < mesh.vertices.size(); ++i) {
                mesh.vertices[i].uv = mesh.vertices[i].uv * 0.5f + Vector2{side > 0 ? 0.5f : 0.0f, 0.5f};
            }
        }
    }
    for (float bar : {-0.13f, 0.0f, 0.13f}) {
        mason.AddBox({0, 0.58f, -0.32f + bar}, {length * 0.68f, 0.035f, 0.10f}, Coat(Surface::Wood), Detail::Near);
    }
    for (float x : {-1.7f, 0.0f, 1.7f}) {
        mason.AddBox({x, 0.35f, -0.32f}, {0.06f, 0.45f, 0.34f}, frame, Detail::Near);
    }
    mason.AddCollider({0, 1.4f, -depth * 0.5f + 0.1f}, {length, 2.8f, 0.2f});
    mason.AddCollider({0, 0.35f, -0.32f}, {length * 0.68f, 0.7f, 0.4f});
    return mason.Finish();
}

Model BuildGardenWall(float length, bool hasGate, std::uint32_t seed) {
    static constexpr std::uint32_t paints[] = {0xF0E6CC, 0xD8E4E0, 0xEFC9A8, 0xE8E4DA, 0xC8D4B0};
    Random random(seed);
    const Color paint = Color::FromHex(paints[random.Range(0, 5)]);
    const Color wall = Coat(random.Chance(0.2f) ? Surface::Brick : Surface::Plaster, paint);
    const Color cap = Coat(Surface::Concrete, Color::FromHex(0xF0ECE4));
    constexpr float height = 1.35f;
    constexpr float gate = 3.0f;
    Mason mason;
    const auto addPiece = [&](float from, float to) {
        const float middle = (from + to) * 0.5f;
        mason.AddBox({middle, height * 0.5f - 0.5f, 0}, {to - from, height + 1, 0.16f}, wall, Detail::Far,
                     engine::BoxSides::standing);
        mason.AddBox({middle, height + 0.04f, 0}, {to - from, 0.08f, 0.26f}, cap, Detail::Middle);
        const int pillars = std::max(1, engine::RoundToInt((to - from) / 3.2f));
        for (int i = 0; i <= pillars; ++i) {
            const float x = engine::Lerp(from, to, static_cast<float>(i) / static_cast<float>(pillars));
            mason.AddBox({x, height * 0.5f + 0.08f, 0}, {0.30f, height + 0.16f, 0.30f}, wall, Detail::Near,
                         engine::BoxSides::around);
            mason.AddBox({x, height + 0.20f, 0}, {0.38f, 0.08f, 0.38f}, cap, Detail::Near);
        }
        mason.AddCollider({middle, height * 0.5f, 0}, {to - from, height, 0.3f});
    };
    if (!hasGate || length < gate + 2) {
        addPiece(-length * 0.5f, length * 0.5f);
        return mason.Finish();
    }
    addPiece(-length * 0.5f, -gate * 0.5f);
    addPiece(gate * 0.5f, length * 0.5f);
    static constexpr std::uint32_t irons[] = {0x2E5E8A, 0x3A3C40, 0x4A7A50, 0x8A3A2E};
    const Color iron = Coat(Surface::Metal, Color::FromHex(irons[random.Range(0, 4)]));
    for (float side : {-0.5f, 0.5f}) {
        const float x = side * gate * 0.5f;
        for (float y : {0.2f, 0.75f, 1.45f}) {
            mason.AddBox({x, y, 0}, {gate * 0.5f - 0.2f, 0.045f, 0.045f}, iron, Detail::Middle);
        }
        for (int bar = 0; bar < 10; ++bar) {
            const float offset = (gate * 0.5f - 0.24f) * (static_cast<float>(bar) / 9.0f - 0.5f);
            mason.AddBox({x + offset, 0.85f, 0}, {0.022f, 1.4f, 0.022f}, iron, Detail::Near, engine::BoxSides::around);
        }
    }
    mason.AddCollider({0, 0.7f, 0}, {gate, 1.4f, 0.1f});
    return mason.Finish();
}

Model BuildFruitCart(std::uint32_t seed) {
    static constexpr std::uint32_t fruits[] = {0xE8781E, 0xC8281E, 0x7A9A2E, 0xF0C830, 0x6A2E4A};
    Random random(seed);
    const Color wood = Coat(Surface::Wood);
    Mason mason;
    mason.AddBox({0, 0.86f, 0}, {1.9f, 0.08f, 1.1f}, wood, Detail::Far);
    for (float side : {-0.5f, 0.5f}) {
        mason.AddBox({0, 0.95f, side * 1.08f}, {1.9f, 0.12f, 0.03f}, wood, Detail::Near);
        mason.AddBox({side * 1.88f, 0.95f, 0}, {0.03f, 0.12f, 1.05f}, wood, Detail::Near);
        for (float end : {-0.5f, 0.5f}) {
            AddRod(mason, {side * 1.75f, 0.86f, end * 0.98f}, {side * 1.75f, 2.15f, end * 0.98f}, 0.018f, dark,
                   Detail::Near);
        }
    }
    for (float x : {-0.55f, 0.55f}) { // bicycle wheels
        for (float z : {-0.56f, 0.56f}) {
            std::vector<Vector3> rim;
            for (int i = 0; i <= 14; ++i) {
                const float angle = 2 * engine::pi * static_cast<float>(i) / 14.0f;
                rim.push_back({x + std::cos(angle) * 0.33f, 0.35f + std::sin(angle) * 0.33f, z});
            }
            const float thickness[] = {0.022f};
            mason.GetLevel(Detail::Near).AddTube(rim, thickness, 4, dark);
            for (int spoke = 0; spoke < 3; ++spoke) {
                const float angle = engine::pi * static_cast<float>(spoke) / 3.0f;
                const Vector3 reach{std::cos(angle) * 0.33f, std::sin(angle) * 0.33f, 0};
                AddRod(mason, Vector3{x, 0.35f, z} - reach, Vector3{x, 0.35f, z} + reach, 0.006f, steel, Detail::Near);
            }
        }
    }
    for (int heap = 0; heap < 5; ++heap) {
        const Color fruit = Coat(Surface::Plaster, Color::FromHex(fruits[(static_cast<std::size_t>(heap) + seed) % 5]));
        const float x = -0.74f + 0.37f * static_cast<float>(heap);
        for (int i = 0; i < 22; ++i) {
            static constexpr Vector2 ball[] = {{0, -0.045f}, {0.045f, 0}, {0, 0.045f}};
            const float layer = static_cast<float>(i / 9);
            const Vector3 place{x + random.Range(-0.13f, 0.13f) * (1 - 0.3f * layer), 0.96f + 0.07f * layer,
                                random.Range(-0.4f, 0.4f) * (1 - 0.3f * layer)};
            mason.GetLevel(Detail::Near).AddLathe(place, ball, 5, fruit);
        }
        mason.GetLevel(Detail::Middle).AddBox({x, 1.0f, 0}, {0.34f, 0.2f, 0.9f}, fruit);
    }
    static constexpr std::uint32_t cloths[] = {0x2E62B0, 0xE8A020, 0x2C8A5A};
    const Color cloth = Coat(Surface::Plaster, Color::FromHex(cloths[random.Range(0, 3)]));
    mason.AddSheet({{1.1f, 2.1f, 0.8f}, {1.1f, 2.35f, 0}, {-1.1f, 2.35f, 0}, {-1.1f, 2.1f, 0.8f}}, cloth, Detail::Far);
    mason.AddSheet({{-1.1f, 2.1f, -0.8f}, {-1.1f, 2.35f, 0}, {1.1f, 2.35f, 0}, {1.1f, 2.1f, -0.8f}}, cloth,
                   Detail::Far);
    mason.AddCollider({0, 0.6f, 0}, {1.9f, 1.2f, 1.1f});
    return mason.Finish();
}

Model BuildMilestone() {
    Mason mason;
    std::vector<Vector2> outline{{-0.2f, -0.3f}, {-0.2f, 0.55f}};
    for (int i = 1; i < 8; ++i) {
        const float angle = engine::pi * (1 - static_cast<float>(i) / 8.0f);
        outline.push_back({std::cos(angle) * 0.2f, 0.55f + std::sin(angle) * 0.2f});
    }
    outline.push_back({0.2f, 0.55f});
    outline.push_back({0.2f, -0.3f});
    std::vector<Vector2> head(outline.begin() + 1, outline.end() - 1);
    for (Detail detail : {Detail::Near, Detail::Middle}) {
        mason.GetLevel(detail).AddPlate(outline, -0.09f, 0.09f, Coat(Surface::Plaster, Color::FromHex(0xF4F1E8)));
        mason.GetLevel(detail).AddPlate(head, -0.095f, 0.095f, Coat(Surface::Plaster, Color::FromHex(0xF0C020)));
    }
    mason.AddCollider({0, 0.35f, 0}, {0.4f, 0.7f, 0.2f});
    return mason.Finish();
}

Model BuildBillboard() {
    constexpr float width = billboardWidth, height = width * 3 / 7, bottom = billboardMiddle - height * 0.5f;
    Mason mason;
    for (float x : {-2.2f, 0.0f, 2.2f}) {
        mason.AddBox({x, 3.4f, -0.12f}, {0.14f, 7.4f, 0.14f}, steel, Detail::Far, engine::BoxSides::around);
    }
    mason.AddBox({0, billboardMiddle, -0.02f}, {width + 0.2f, height + 0.2f, 0.06f}, dark, Detail::Far);
    for (float y : {bottom + 0.3f, billboardMiddle, bottom + height - 0.3f}) { // ribs on its back
        mason.AddBox({0, y, -0.08f}, {width, 0.09f, 0.06f}, steel, Detail::Middle, engine::BoxSides::around);
    }
    mason.AddCollider({0, 2, -0.12f}, {4.6f, 4, 0.2f});
    return mason.Finish();
}

Model BuildBench() {
    Mason mason;
    for (int plank = 0; plank < 3; ++plank) {
        mason.AddBox({0, 0.45f, 0.12f * static_cast<float>(plank) - 0.1f}, {1.6f, 0.04f, 0.10f}, Coat(Surface::Wood));
        mason.AddBox({0, 0.62f + 0.12f * static_cast<float>(plank), -0.2f}, {1.6f, 0.10f, 0.03f}, Coat(Surface::Wood));
    }
    for (float x : {-0.65f, 0.65f}) {
        mason.AddBox({x, 0.42f, -0.05f}, {0.07f, 0.95f, 0.34f}, concrete);
    }
    mason.AddCollider({0, 0.45f, 0}, {1.6f, 0.9f, 0.5f});
    return mason.Finish();
}

Model BuildBin() {
    static constexpr Vector2 bucket[] = {{0.0f, 0.12f},  {0.20f, 0.12f}, {0.20f, 0.12f}, {0.26f, 0.78f},
                                         {0.28f, 0.80f}, {0.24f, 0.80f}, {0.18f, 0.2f}};
    Mason mason;
    mason.AddLathe({0, 0, 0}, bucket, Coat(Surface::Metal, Color::FromHex(0x2E8A4A)));
    AddRod(mason, {-0.3f, 0, 0}, {-0.3f, 0.95f, 0}, 0.02f, steel, Detail::Near);
    AddRod(mason, {0.3f, 0, 0}, {0.3f, 0.95f, 0}, 0.02f, steel, Detail::Near);
    return mason.Finish();
}

engine::MeshData BuildRailBeam(Color paint) {
    static constexpr Vector2 wave[] = {{0.0f, 0.54f},  {0.06f, 0.57f}, {0.06f, 0.64f},    {-0.02f, 0.70f},
                                       {0.06f, 0.76f}, {0.06f, 0.83f}, {0.0f, railHeight}};
    const engine::SweepFrame along[] = {{.position = {}}, {.position = {0, 0, railPiece}, .distance = railPiece}};
    const Color steel = Coat(Surface::Metal, paint);
    engine::MeshData beam;
    std::vector<Vector2> back;
    for (const Vector2& point : wave) {
        back.insert(back.begin(), point - Vector2{0.03f, 0});
    }
    beam.AddSweep(wave, along, steel);
    beam.AddSweep(back, along, steel);
    LaySurfaces(beam);
    return beam;
}

engine::MeshData BuildRailPost() {
    engine::MeshData post;
    post.AddBox({-0.08f, 0.36f, 0}, {0.12f, 0.9f, 0.08f}, Coat(Surface::Metal, Color::FromHex(0x9AA1A6)), 0,
                engine::BoxSides::standing);
    post.AddBox({0.0f, 0.90f, 0}, {0.09f, 0.09f, 0.02f}, Coat(Surface::Metal, Color::FromHex(0xE8541E)), 0,
                engine::BoxSides::standing);
    LaySurfaces(post);
    return post;
}

engine::MeshData BuildParapetBlock(Color paint, Color stripe) {
    constexpr float length = 0.5f; // of each colour
    engine::MeshData block;
    for (int i = 0; i < 3; ++i) {
        // Deep enough for where the ground falls away behind it.
        block.AddBox({0, -0.1f, length * static_cast<float>(i - 1)}, {0.34f, 1.7f, length},
                     Coat(Surface::Concrete, i == 1 ? stripe : paint), 0, engine::BoxSides::standing);
    }
    LaySurfaces(block);
    return block;
}

Model BuildBarrier() {
    const Color yellow = Coat(Surface::Metal, Color::FromHex(0xF0B820));
    Mason mason;
    for (float x : {-0.95f, 0.95f}) {
        mason.AddBox({x, 0.55f, 0}, {0.05f, 1.1f, 0.05f}, yellow);
        mason.AddBox({x, 0.04f, 0}, {0.06f, 0.08f, 0.7f}, dark);
    }
    for (int stripe = 0; stripe < 8; ++stripe) {
        const float x = -0.83f + 0.237f * static_cast<float>(stripe);
        mason.AddBox({x, 0.72f, 0}, {0.237f, 0.62f, 0.03f},
                     stripe % 2 ? yellow : Coat(Surface::Metal, Color::FromHex(0xB8281E)));
    }
    mason.AddCollider({0, 0.55f, 0}, {2, 1.1f, 0.3f});
    return mason.Finish();
}

} // namespace world
