#include "game/people/animals/CowModel.h"

#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/vehicles/Limbs.h"

namespace people {

using engine::Color;
using engine::MeshData;
using engine::SceneObject;
using engine::Vector3;
using world::vehicles::AddLimb;

namespace {

constexpr std::uint32_t hides[] = {0xE9E2D2, 0xC9A27A, 0x8E6A4C, 0xDCD3C4};
constexpr int hideCount = 4;

Color Hide(std::uint32_t hex) { return world::Coat(world::Surface::Plaster, Color::FromHex(hex)); }
const Color dark = Hide(0x2A2624), horn = Hide(0x6B5F50), muzzle = Hide(0x4A3E3A);

void BuildBody(MeshData& mesh, int sides, Color hide) {
    AddLimb(mesh,
            {{{0, 1.02f, -0.86f}, 0.03f, 0.04f},
             {{0, 1.04f, -0.80f}, 0.17f, 0.19f},
             {{0, 1.02f, -0.55f}, 0.26f, 0.28f},
             {{0, 0.95f, -0.10f}, 0.31f, 0.33f},
             {{0, 0.97f, 0.30f}, 0.28f, 0.34f},
             {{0, 1.05f, 0.62f}, 0.20f, 0.31f},
             {{0, 1.14f, 0.82f}, 0.05f, 0.12f}},
            sides, hide);
    AddLimb(mesh, // the hump
            {{{0, 1.24f, 0.20f}, 0.02f, 0.02f},
             {{0, 1.34f, 0.36f}, 0.09f, 0.13f},
             {{0, 1.36f, 0.52f}, 0.09f, 0.12f},
             {{0, 1.22f, 0.70f}, 0.02f, 0.02f}},
            sides, hide);
    AddLimb(
        mesh, // the udder
        {{{0, 0.72f, -0.62f}, 0.02f, 0.02f}, {{0, 0.66f, -0.50f}, 0.11f, 0.08f}, {{0, 0.70f, -0.34f}, 0.02f, 0.02f}},
        sides, Hide(0xD8A898));
}

// Around the shoulders.
void BuildHead(MeshData& mesh, int sides, Color hide) {
    AddLimb(mesh,
            {{{0, -0.06f, -0.12f}, 0.13f, 0.22f}, {{0, 0.12f, 0.16f}, 0.10f, 0.16f}, {{0, 0.26f, 0.36f}, 0.09f, 0.12f}},
            sides, hide);
    AddLimb(
        mesh, // skin below the neck
        {{{0, -0.22f, -0.02f}, 0.015f, 0.10f}, {{0, -0.08f, 0.18f}, 0.015f, 0.12f}, {{0, 0.12f, 0.36f}, 0.01f, 0.03f}},
        6, hide);
    AddLimb(mesh,
            {{{0, 0.32f, 0.27f}, 0.06f, 0.05f},
             {{0, 0.31f, 0.36f}, 0.11f, 0.11f},
             {{0, 0.22f, 0.50f}, 0.09f, 0.09f},
             {{0, 0.12f, 0.66f}, 0.065f, 0.07f}},
            sides, hide);
    AddLimb(mesh,
            {{{0, 0.13f, 0.64f}, 0.067f, 0.07f}, {{0, 0.08f, 0.73f}, 0.065f, 0.06f}, {{0, 0.07f, 0.76f}, 0.02f, 0.02f}},
            sides, muzzle);
    for (const float side : {-1.0f, 1.0f}) {
        AddLimb(mesh,
                {{{side * 0.06f, 0.38f, 0.32f}, 0.022f, 0.022f},
                 {{side * 0.15f, 0.50f, 0.31f}, 0.016f, 0.016f},
                 {{side * 0.13f, 0.63f, 0.34f}, 0.003f, 0.003f}},
                6, horn);
        AddLimb(mesh,
                {{{side * 0.09f, 0.32f, 0.31f}, 0.02f, 0.02f},
                 {{side * 0.19f, 0.29f, 0.30f}, 0.045f, 0.015f},
                 {{side * 0.27f, 0.24f, 0.30f}, 0.005f, 0.005f}},
                6, hide);
        mesh.AddBox({side * 0.098f, 0.28f, 0.43f}, {0.02f, 0.032f, 0.04f}, dark);
    }
}

// Around the hip or shoulder.
void BuildLeg(MeshData& mesh, int sides, Color hide, bool isFront) {
    const float knee = isFront ? 0.02f : -0.06f;
    AddLimb(mesh,
            {{{0, 0.06f, 0}, 0.09f, 0.14f},
             {{0, -0.20f, 0}, 0.08f, 0.11f},
             {{0, -0.42f, knee}, 0.045f, 0.055f},
             {{0, -0.72f, 0}, 0.035f, 0.04f}},
            sides, hide);
    AddLimb(mesh, {{{0, -0.70f, 0}, 0.04f, 0.045f}, {{0, -0.80f, 0.01f}, 0.05f, 0.06f}}, sides, dark);
}

void BuildTail(MeshData& mesh, int sides, Color hide) {
    AddLimb(mesh,
            {{{0, 0, 0}, 0.03f, 0.03f}, {{0, -0.25f, -0.06f}, 0.018f, 0.018f}, {{0, -0.60f, -0.05f}, 0.012f, 0.012f}},
            sides, hide);
    AddLimb(mesh,
            {{{0, -0.58f, -0.05f}, 0.015f, 0.015f},
             {{0, -0.70f, -0.05f}, 0.035f, 0.035f},
             {{0, -0.82f, -0.05f}, 0.005f, 0.005f}},
            sides, dark);
}

// --- Deer: on the same joints, slimmer, and smaller as a whole ---

void BuildDeerBody(MeshData& mesh, int sides, Color hide) {
    AddLimb(mesh,
            {{{0, 1.05f, -0.86f}, 0.03f, 0.04f},
             {{0, 1.06f, -0.78f}, 0.13f, 0.16f},
             {{0, 1.03f, -0.50f}, 0.18f, 0.22f},
             {{0, 0.98f, -0.05f}, 0.19f, 0.23f},
             {{0, 1.00f, 0.35f}, 0.18f, 0.25f},
             {{0, 1.08f, 0.66f}, 0.13f, 0.22f},
             {{0, 1.16f, 0.82f}, 0.04f, 0.08f}},
            sides, hide);
    AddLimb(mesh,
            {{{0, 0.80f, -0.5f}, 0.10f, 0.03f}, {{0, 0.755f, 0.0f}, 0.12f, 0.03f}, {{0, 0.79f, 0.5f}, 0.09f, 0.03f}}, 6,
            Hide(0xEFE4D0));
    if (sides < 8) {
        return; // from afar nobody sees its spots
    }
    constexpr std::array rows{std::array{0.155f, 1.12f}, std::array{0.185f, 1.03f}, std::array{0.180f, 0.94f}};
    for (std::size_t row = 0; row < rows.size(); ++row) {
        for (int i = 0; i < 7; ++i) {
            const float along = -0.58f + 0.17f * static_cast<float>(i) + (row == 1 ? 0.08f : 0.0f);
            for (const float side : {-1.0f, 1.0f}) {
                mesh.AddBox({side * rows[row][0], rows[row][1], along}, {0.02f, 0.045f, 0.05f}, Hide(0xF4ECDC));
            }
        }
    }
}

void BuildDeerHead(MeshData& mesh, int sides, Color hide) {
    AddLimb(
        mesh,
        {{{0, -0.08f, -0.14f}, 0.09f, 0.16f}, {{0, 0.20f, 0.06f}, 0.065f, 0.09f}, {{0, 0.47f, 0.20f}, 0.055f, 0.07f}},
        sides, hide);
    AddLimb(mesh,
            {{{0, 0.56f, 0.13f}, 0.04f, 0.04f},
             {{0, 0.55f, 0.21f}, 0.075f, 0.08f},
             {{0, 0.49f, 0.34f}, 0.055f, 0.06f},
             {{0, 0.43f, 0.47f}, 0.035f, 0.04f}},
            sides, hide);
    AddLimb(mesh, {{{0, 0.435f, 0.455f}, 0.037f, 0.041f}, {{0, 0.42f, 0.50f}, 0.012f, 0.012f}}, sides, dark);
    for (const float side : {-1.0f, 1.0f}) {
        AddLimb(mesh,
                {{{side * 0.05f, 0.59f, 0.18f}, 0.02f, 0.015f},
                 {{side * 0.15f, 0.64f, 0.15f}, 0.035f, 0.012f},
                 {{side * 0.22f, 0.66f, 0.14f}, 0.004f, 0.004f}},
                6, hide);
        mesh.AddBox({side * 0.068f, 0.55f, 0.26f}, {0.014f, 0.026f, 0.032f}, dark);
    }
}

void BuildAntlers(MeshData& mesh) {
    for (const float side : {-1.0f, 1.0f}) {
        AddLimb(mesh,
                {{{side * 0.03f, 0.61f, 0.17f}, 0.016f, 0.016f},
                 {{side * 0.14f, 0.82f, 0.06f}, 0.013f, 0.013f},
                 {{side * 0.17f, 1.05f, 0.08f}, 0.009f, 0.009f},
                 {{side * 0.12f, 1.24f, 0.17f}, 0.003f, 0.003f}},
                5, horn);
        AddLimb(mesh, {{{side * 0.05f, 0.66f, 0.16f}, 0.011f, 0.011f}, {{side * 0.08f, 0.82f, 0.30f}, 0.003f, 0.003f}},
                5, horn);
        AddLimb(mesh, {{{side * 0.17f, 1.03f, 0.08f}, 0.009f, 0.009f}, {{side * 0.24f, 1.18f, 0.04f}, 0.003f, 0.003f}},
                5, horn);
    }
}

void BuildDeerLeg(MeshData& mesh, int sides, Color hide, bool isFront) {
    const float knee = isFront ? 0.01f : -0.08f;
    AddLimb(mesh,
            {{{0, 0.10f, 0}, 0.055f, 0.12f},
             {{0, -0.16f, 0}, 0.045f, 0.075f},
             {{0, -0.40f, knee}, 0.026f, 0.034f},
             {{0, -0.74f, 0}, 0.018f, 0.022f}},
            sides, hide);
    AddLimb(mesh, {{{0, -0.73f, 0}, 0.022f, 0.026f}, {{0, -0.80f, 0.01f}, 0.026f, 0.034f}}, sides, dark);
}

void BuildDeerTail(MeshData& mesh, int sides, Color hide) {
    AddLimb(mesh,
            {{{0, 0.02f, 0}, 0.04f, 0.03f}, {{0, -0.14f, -0.05f}, 0.035f, 0.02f}, {{0, -0.24f, -0.04f}, 0.01f, 0.01f}},
            sides, hide);
}

// --- Both ---

template <class Build>
world::ModelAsset Make(const char* name, Build&& build) {
    world::Model model;
    for (const int sides : {12, 6}) {
        MeshData& mesh = model.levels.emplace_back();
        build(mesh, sides);
        world::LaySurfaces(mesh);
    }
    return world::ModelAsset::Make(name, std::move(model), world::GetTownMaterial(), {25, 180});
}

struct GrazerStock {
    float size = 1.0f; // beside a cow
    world::ModelAsset body, head, frontLeg, rearLeg, tail;
};

GrazerStock MakeCow(Color hide) {
    return {.body = Make("Cow", [&](MeshData& mesh, int sides) { BuildBody(mesh, sides, hide); }),
            .head = Make("Head", [&](MeshData& mesh, int sides) { BuildHead(mesh, sides, hide); }),
            .frontLeg = Make("Leg", [&](MeshData& mesh, int sides) { BuildLeg(mesh, sides, hide, true); }),
            .rearLeg = Make("Leg", [&](MeshData& mesh, int sides) { BuildLeg(mesh, sides, hide, false); }),
            .tail = Make("Tail", [&](MeshData& mesh, int sides) { BuildTail(mesh, sides, hide); })};
}

GrazerStock MakeDeer(bool hasAntlers) {
    const Color hide = Hide(0xB4733C);
    const auto buildHead = [&](MeshData& mesh, int sides) {
        BuildDeerHead(mesh, sides, hide);
        if (hasAntlers) {
            BuildAntlers(mesh);
        }
    };
    return {.size = 0.74f,
            .body = Make("Deer", [&](MeshData& mesh, int sides) { BuildDeerBody(mesh, sides, hide); }),
            .head = Make("Head", buildHead),
            .frontLeg = Make("Leg", [&](MeshData& mesh, int sides) { BuildDeerLeg(mesh, sides, hide, true); }),
            .rearLeg = Make("Leg", [&](MeshData& mesh, int sides) { BuildDeerLeg(mesh, sides, hide, false); }),
            .tail = Make("Tail", [&](MeshData& mesh, int sides) { BuildDeerTail(mesh, sides, hide); })};
}

const GrazerStock& GetStock(Grazer kind, std::uint32_t seed) {
    static const std::array<GrazerStock, hideCount> cows{MakeCow(Hide(hides[0])), MakeCow(Hide(hides[1])),
                                                         MakeCow(Hide(hides[2])), MakeCow(Hide(hides[3]))};
    static const std::array<GrazerStock, 2> deer{MakeDeer(false), MakeDeer(true)};
    switch (kind) {
    case Grazer::Cow:
        return cows[seed % hideCount];
    case Grazer::Deer:
        return deer[seed % 3 == 0 ? 1 : 0]; // one stag among three
    }
}

} // namespace

CowParts AddGrazer(SceneObject& parent, Grazer kind, std::uint32_t seed) {
    const GrazerStock& stock = GetStock(kind, seed);
    const auto place = [](SceneObject& below, const world::ModelAsset& model, Vector3 position) {
        SceneObject& part = model.PlaceWithoutColliders(below, {}, {});
        part.SetLocalPose(position, {});
        return engine::Ref(&part);
    };
    parent.SetLocalScale(Vector3::One() * stock.size);
    CowParts cow;
    cow.body = place(parent, stock.body, {});
    cow.head = place(*cow.body, stock.head, {0, 1.16f, 0.78f});
    cow.tail = place(*cow.body, stock.tail, {0, 1.14f, -0.86f});
    for (std::size_t i = 0; i < cow.legs.size(); ++i) {
        const bool isFront = i < 2;
        cow.legs[i] = place(parent, isFront ? stock.frontLeg : stock.rearLeg,
                            {i % 2 == 0 ? -0.15f : 0.15f, 0.80f, isFront ? 0.50f : -0.60f});
    }
    return cow;
}

} // namespace people
