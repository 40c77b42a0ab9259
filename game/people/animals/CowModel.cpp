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

struct CowStock {
    world::ModelAsset body, head, frontLeg, rearLeg, tail;

    explicit CowStock(Color hide)
        : body(Make("Cow", [&](MeshData& mesh, int sides) { BuildBody(mesh, sides, hide); })),
          head(Make("Head", [&](MeshData& mesh, int sides) { BuildHead(mesh, sides, hide); })),
          frontLeg(Make("Leg", [&](MeshData& mesh, int sides) { BuildLeg(mesh, sides, hide, true); })),
          rearLeg(Make("Leg", [&](MeshData& mesh, int sides) { BuildLeg(mesh, sides, hide, false); })),
          tail(Make("Tail", [&](MeshData& mesh, int sides) { BuildTail(mesh, sides, hide); })) {}
};

const CowStock& GetStock(std::uint32_t seed) {
    static const std::array<CowStock, hideCount> stock{CowStock(Hide(hides[0])), CowStock(Hide(hides[1])),
                                                       CowStock(Hide(hides[2])), CowStock(Hide(hides[3]))};
    return stock[seed % hideCount];
}

} // namespace

CowParts AddCow(SceneObject& parent, std::uint32_t seed) {
    const CowStock& stock = GetStock(seed);
    const auto place = [](SceneObject& below, const world::ModelAsset& model, Vector3 position) {
        SceneObject& part = model.PlaceWithoutColliders(below, {}, {});
        part.SetLocalPose(position, {});
        return engine::Ref(&part);
    };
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
