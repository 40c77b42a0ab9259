// Halls below domes, in a garden of their own: white marble with gold, a white tomb with its towers, a red one.

#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

namespace world {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

namespace {

struct DomedHall {
    std::uint32_t wall, inlay, domes;
    Surface dome = Surface::Plaster;
    bool hasTowers = false;
    bool hasFlag = false;
};

constexpr float terrace = 1.6f, hall = 16.0f, height = 9.0f; // metres

// Seen from each side: a gate in a frame, with two floors of niches on its left and right.
void AddFront(Mason& mason, Vector3 outside, const DomedHall& look) {
    const Color wall = Paint(look.wall), shade = Paint(0x5A5048), inlay = Paint(look.inlay);
    const Vector3 face = outside * (hall * 0.5f) + Vector3{0, terrace, 0};
    const Wall whole = MakeFace(face, outside, hall, height);
    constexpr float gate = 6.6f, out = 0.7f;
    const Vector3 across{std::fabs(outside.z) * gate + std::fabs(outside.x) * out, height + 1.3f,
                         std::fabs(outside.x) * gate + std::fabs(outside.z) * out};
    AddBlock(mason, face + outside * (out * 0.5f), across, wall);
    const Wall frame = MakeFace(face + outside * out, outside, gate, height + 1.3f);
    AddArch(mason, frame, {0, 0, 5.0f, 8.6f}, inlay, 0.04f);
    AddArch(mason, frame, {0, 0, 4.3f, 8.0f}, shade, 0.08f);
    AddArch(mason, frame, {0, 0, 1.9f, 3.4f}, Paint(0x3A2A20, Surface::Wood), 0.12f);
    for (const float side : {-5.6f, 5.6f}) {
        for (const float up : {0.4f, 4.7f}) {
            AddArch(mason, whole, {side, up, 2.9f, 3.8f}, inlay, 0.04f);
            AddArch(mason, whole, {side, up + 0.1f, 2.3f, 3.3f}, shade, 0.08f);
        }
    }
}

void AddTower(Mason& mason, Vector3 foot, const DomedHall& look) {
    static constexpr Vector2 shaft[] = {{1.5f, 0},      {1.35f, 6.5f},  {1.85f, 6.7f},  {1.85f, 7.1f},  {1.25f, 7.1f},
                                        {1.15f, 13.0f}, {1.65f, 13.2f}, {1.65f, 13.6f}, {1.05f, 13.6f}, {0.95f, 17.0f}};
    mason.AddLathe(foot, shaft, Paint(look.wall), Detail::Far);
    AddKiosk(mason, foot + Vector3{0, 17, 0}, 1.9f, Paint(look.wall), Paint(look.domes, look.dome));
}

void BuildDomedHall(Mason& mason, const DomedHall& look) {
    const Color wall = Paint(look.wall), dome = Paint(look.domes, look.dome);
    AddBlock(mason, {}, {32, terrace, 32}, wall);
    AddBlock(mason, {0, 0, 17.4f}, {5.5f, terrace * 0.5f, 2.8f}, wall); // steps
    AddBlock(mason, {0, terrace, 0}, {hall, height, hall}, wall);
    AddBlock(mason, {0, terrace + height, 0}, {hall + 0.7f, 0.7f, hall + 0.7f}, wall);
    for (const Vector3 outside : {Vector3::Forward(), Vector3::Right(), Vector3::Back(), Vector3::Left()}) {
        AddFront(mason, outside, look);
    }
    const float roof = terrace + height + 0.7f;
    static constexpr Vector2 drum[] = {{4.5f, 0}, {4.5f, 0.5f}, {4.2f, 0.5f}, {4.2f, 2.9f}, {4.6f, 3.0f}};
    mason.AddLathe({0, roof, 0}, drum, wall, Detail::Far);
    AddOnionDome(mason, {0, roof + 3.0f, 0}, 4.7f, dome);
    for (const float x : {-1.0f, 1.0f}) {
        for (const float z : {-1.0f, 1.0f}) {
            AddKiosk(mason, {x * 6.1f, roof, z * 6.1f}, 2.8f, wall, dome);
            if (look.hasTowers) {
                AddTower(mason, {x * 14.2f, terrace, z * 14.2f}, look);
            }
        }
    }
    if (look.hasFlag) {
        const Color saffron = Paint(0xE8741E);
        AddRod(mason, {11.5f, 0, 13}, {11.5f, 21, 13}, 0.24f, saffron, Detail::Far);
        mason.AddSheet({{11.5f, 18.2f, 13}, {11.5f, 20.8f, 13}, {7.6f, 19.5f, 13}, {7.6f, 19.5f, 13}}, saffron,
                       Detail::Far);
    }
    mason.AddCollider({0, 6, 0}, {32, 12, 32});
}

} // namespace

std::vector<NamedModel> BuildDomes() {
    return {
        {"Sights/Gurdwara",
         Make(BuildDomedHall,
              DomedHall{
                  .wall = 0xFBFAF4, .inlay = 0xE8D8A8, .domes = 0xE8B23A, .dome = Surface::Metal, .hasFlag = true})},
        {"Sights/Mausoleum",
         Make(BuildDomedHall, DomedHall{.wall = 0xF8F4EA, .inlay = 0xD8CCB8, .domes = 0xFBF8F0, .hasTowers = true})},
        {"Sights/Tomb", Make(BuildDomedHall, DomedHall{.wall = 0xC07850, .inlay = 0xF0E4D0, .domes = 0xECE4D4})}};
}

} // namespace world
