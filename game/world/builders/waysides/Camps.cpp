// Of the dry plains: salt, sand, and those who cross it.

#include "engine/maths/Noise.h"
#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

namespace {

// Shallow pans in which sea water dries, and what is left of it.
void BuildSaltHeaps(Mason& mason) {
    const Color bank = Paint(0xC8B090, Surface::Soil);
    for (const float x : {-5.6f, 0.0f, 5.6f}) {
        mason.AddBox({x, 0.16f, 1.5f}, {5.0f, 0.05f, 6.4f}, Paint(x == 0 ? 0xE8D8D0 : 0xB8CCD4, Surface::Glass),
                     Detail::Far);
    }
    for (const float x : {-8.4f, -2.8f, 2.8f, 8.4f}) {
        AddBlock(mason, {x, 0, 1.5f}, {0.6f, 0.3f, 7.4f}, bank);
    }
    for (const float z : {-2.0f, 5.0f}) {
        AddBlock(mason, {0, 0, z}, {17.4f, 0.3f, 0.6f}, bank);
    }
    for (int i = 0; i < 5; ++i) {
        const float size = 0.62f + 0.28f * std::fabs(std::sin(static_cast<float>(i) * 2.3f));
        const Vector2 heap[] = {
            {1.9f * size, -0.4f}, {1.45f * size, 0.4f * size}, {0.45f * size, 1.45f * size}, {0, 1.6f * size}};
        mason.AddLathe({3.6f * static_cast<float>(i - 2), 0, -4.8f + 0.8f * static_cast<float>(i % 2)}, heap,
                       Paint(0xFFFFFF), Detail::Far);
    }
    mason.AddCollider({0, 0.8f, -4}, {17, 1.6f, 4});
}

// Dunes, `radius` wide: a gentle side from which the wind comes, and a steep one.
MeshData MakeDunes(float radius, float height) {
    constexpr int cells = 18;
    MeshData mesh;
    for (int row = 0; row <= cells; ++row) {
        for (int column = 0; column <= cells; ++column) {
            const Vector2 place{(static_cast<float>(column) / cells * 2 - 1) * radius,
                                (static_cast<float>(row) / cells * 2 - 1) * radius};
            const float inside = engine::SmoothStep(0, 1, (1 - place.Length() / radius) * 1.6f);
            const float wave = place.x * 0.34f + 1.6f * engine::SmoothNoise(place * 0.11f, 4);
            const float share = wave / 3.0f - std::floor(wave / 3.0f);
            const float crest = share < 0.72f ? share / 0.72f : (1 - share) / 0.28f;
            const float up = (inside * (0.35f + 0.65f * crest * crest) - 0.12f) * height;
            mesh.AddVertex({{place.x, up, place.y}, Vector3::Up(), {}, Paint(0xF4CC90)});
        }
    }
    for (std::uint32_t row = 0; row < cells; ++row) {
        for (std::uint32_t column = 0; column < cells; ++column) {
            const std::uint32_t a = row * (cells + 1) + column, b = a + cells + 1;
            mesh.AddTriangle(a, b, b + 1);
            mesh.AddTriangle(a, b + 1, a + 1);
        }
    }
    mesh.RecalculateNormals();
    return mesh;
}

// Standing, or lying with its legs below it.
void AddCamel(Mason& mason, Vector3 place, float turn, bool isLying, std::uint32_t cloth) {
    Mason camel;
    const Color coat = Paint(0xC89A68), dark = Paint(0x9A7048);
    const float up = isLying ? -1.05f : 0.0f;
    static constexpr Vector2 hump[] = {{0.52f, 0}, {0.42f, 0.3f}, {0.16f, 0.55f}, {0, 0.58f}};
    camel.GetLevel(Detail::Near).AddBevelledBox({0, 1.65f + up, 0}, {0.85f, 0.95f, 2.1f}, 0.25f, coat);
    camel.GetLevel(Detail::Middle).AddBox({0, 1.65f + up, 0}, {0.8f, 0.9f, 2.0f}, coat);
    camel.GetLevel(Detail::Far).AddBox({0, 1.65f + up, 0}, {0.8f, 0.9f, 2.0f}, coat);
    camel.AddLathe({0, 2.05f + up, -0.1f}, hump, coat, Detail::Far);
    camel.AddBox({0, 1.75f + up, -0.1f}, {0.95f, 0.8f, 0.95f}, Paint(cloth));
    camel.AddBox({0, 1.42f + up, -0.1f}, {0.97f, 0.12f, 0.97f}, Paint(0xF0D040));
    AddRod(camel, {0, 1.75f + up, 0.95f}, {0, 1.6f + up, 1.45f}, 0.2f, coat, Detail::Far);
    AddRod(camel, {0, 1.55f + up, 1.4f}, {0, 2.6f + up, 1.85f}, 0.15f, coat, Detail::Far);
    AddRod(camel, {0, 2.62f + up, 1.75f}, {0, 2.45f + up, 2.4f}, 0.14f, coat, Detail::Far);
    for (const float side : {-0.28f, 0.28f}) {
        for (const float ahead : {-0.8f, 0.8f}) {
            if (isLying) {
                camel.AddBox({side * 1.3f, 0.14f, ahead}, {0.2f, 0.26f, 0.75f}, dark);
            } else {
                AddRod(camel, {side, -0.1f, ahead}, {side, 1.4f, ahead}, 0.1f, dark, Detail::Far);
            }
        }
    }
    AddModel(mason, camel.Finish(), place, turn);
}

void BuildCamels(Mason& mason) {
    AddCamel(mason, {-4.2f, 0, 0.4f}, 70, false, 0xC8302A);
    AddCamel(mason, {0.2f, 0, -1.6f}, 100, true, 0x2A6AB0);
    AddCamel(mason, {3.8f, 0, 1.2f}, 245, false, 0xE07020);
    for (int i = 0; i < 5; ++i) { // their load
        static constexpr Vector2 sack[] = {{0.4f, -0.2f}, {0.5f, 0.3f}, {0.36f, 0.7f}, {0, 0.8f}};
        mason.AddLathe({-1.2f + 1.15f * static_cast<float>(i), 0, -4.6f}, sack, Paint(i % 2 ? 0xD8C4A0 : 0xB8543A));
    }
    mason.AddCollider({0, 1, 0}, {10, 2, 4});
}

void BuildDunes(Mason& mason, float radius, float height, bool hasCamels) {
    AddToAll(mason, MakeDunes(radius, height), engine::Matrix4x4::Identity());
    if (hasCamels) {
        for (int i = 0; i < 5; ++i) { // a caravan before them
            static constexpr std::uint32_t cloths[] = {0xC8302A, 0xE0A020, 0x2A6AB0, 0xC8302A, 0x2E8A4A};
            AddCamel(mason, {5.2f * (static_cast<float>(i) - 2), 0, radius - 1.0f}, 90, false, cloths[i]);
        }
    }
    mason.AddCollider({0, height * 0.25f, 0}, {radius * 1.3f, height * 0.5f, radius * 1.3f});
}

} // namespace

std::vector<NamedModel> BuildCamps() {
    return {{"Waysides/Salt Heaps", Make(BuildSaltHeaps)},
            {"Waysides/Camels", Make(BuildCamels)},
            {"Waysides/Dunes", Make(BuildDunes, 9.5f, 2.4f, false)},
            {"Sights/Dunes", Make(BuildDunes, 36.0f, 9.5f, true)}};
}

} // namespace world
