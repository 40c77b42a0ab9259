#include "game/world/tiles/dressing/Workshop.h"

#include "game/world/builders/HouseParts.h"
#include "game/world/builders/PropParts.h"
#include "game/world/tiles/dressing/PlaceBuilder.h"

namespace world {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

static const Color sheet = Coat(Surface::Sheet, Color::FromHex(0x4F8F7C));
static const Color green = Coat(Surface::Metal, Color::FromHex(0x1F6F5C));
static const Color red = Coat(Surface::Metal, Color::FromHex(0xB8322A));
static const Color rubber = Coat(Surface::Metal, Color::FromHex(0x1E1F22));
static const Color drum = Coat(Surface::Metal, Color::FromHex(0x2C5C9E));

static void AddTyres(Mason& mason, Vector3 foot, int count) {
    static constexpr Vector2 tyre[] = {{0.3f, 0},      {0.48f, 0.02f}, {0.52f, 0.08f}, {0.52f, 0.2f},
                                       {0.48f, 0.26f}, {0.3f, 0.28f},  {0.28f, 0.14f}, {0.3f, 0}};
    for (int i = 0; i < count; ++i) {
        mason.AddLathe(foot + Vector3{0.03f * static_cast<float>(i % 2), 0.28f * static_cast<float>(i), 0}, tyre,
                       rubber);
    }
    const float height = 0.28f * static_cast<float>(count);
    mason.AddCollider(foot + Vector3{0, height * 0.5f, 0}, {1.0f, height, 1.0f});
}

static void AddDrum(Mason& mason, Vector3 foot) {
    static constexpr Vector2 side[] = {{0.29f, 0},    {0.3f, 0.28f}, {0.32f, 0.3f}, {0.3f, 0.32f}, {0.3f, 0.58f},
                                       {0.32f, 0.6f}, {0.3f, 0.62f}, {0.3f, 0.88f}, {0, 0.88f}};
    mason.AddLathe(foot, side, drum);
    mason.AddCollider(foot + Vector3{0, 0.44f, 0}, {0.6f, 0.88f, 0.6f});
}

// Red drawers with a vice on them.
static void AddBench(Mason& mason, Vector3 foot) {
    mason.AddBox(foot + Vector3{0, 0.45f, 0}, {2.0f, 0.9f, 0.6f}, red, Detail::Far, engine::BoxSides::standing);
    mason.AddBox(foot + Vector3{0, 0.93f, 0}, {2.1f, 0.06f, 0.7f}, steel);
    for (const float side : {-1.0f, 1.0f}) {
        for (int row = 0; row < 3; ++row) {
            const float y = 0.22f + 0.26f * static_cast<float>(row);
            mason.AddBox(foot + Vector3{-0.5f, y, side * 0.31f}, {0.8f, 0.03f, 0.03f}, steel, Detail::Near);
            mason.AddBox(foot + Vector3{0.5f, y, side * 0.31f}, {0.8f, 0.03f, 0.03f}, steel, Detail::Near);
        }
    }
    mason.AddBox(foot + Vector3{0.6f, 1.06f, 0}, {0.3f, 0.2f, 0.18f}, drum, Detail::Near);
    mason.AddCollider(foot + Vector3{0, 0.5f, 0}, {2.1f, 1.0f, 0.7f});
}

Model BuildWorkshop() {
    constexpr float length = 12.0f, half = length * 0.5f;
    constexpr float clear = 6.1f; // metres below its edges, as at the pumps
    constexpr float ridge = 7.3f;
    constexpr float reach = 6.2f;
    Mason mason;
    mason.AddSheet({{half, clear, reach}, {half, ridge, 0}, {-half, ridge, 0}, {-half, clear, reach}}, sheet,
                   Detail::Far);
    mason.AddSheet({{-half, clear, -reach}, {-half, ridge, 0}, {half, ridge, 0}, {half, clear, -reach}}, sheet,
                   Detail::Far);
    for (const float side : {-1.0f, 1.0f}) {
        mason.AddBox({0, clear - 0.02f, side * reach}, {length + 0.1f, 0.34f, 0.1f}, green, Detail::Far);
    }
    for (const float x : {1.2f - half, half - 1.2f}) {
        mason.AddBox({x, ridge * 0.5f, 0}, {0.26f, ridge, 0.26f}, green, Detail::Far, engine::BoxSides::around);
        for (const float side : {-1.0f, 1.0f}) { // rafters, and braces below them
            AddRod(mason, {x, ridge - 0.12f, 0}, {x, clear - 0.06f, side * reach}, 0.07f, green);
            AddRod(mason, {x, ridge - 2.3f, 0}, {x, ridge - 0.78f, side * 3.4f}, 0.05f, green);
        }
        mason.AddBox({x, 0.2f, 0}, {0.6f, 0.4f, 0.6f}, concrete, Detail::Middle, engine::BoxSides::standing);
        mason.AddCollider({x, 2.5f, 0}, {0.4f, 5.0f, 0.4f});
    }
    for (const float x : {-3.0f, 2.0f}) {
        for (const float z : {-3.6f, 3.6f}) { // lamps over both lanes
            mason.AddBox({x, ridge - 1.0f, z}, {1.3f, 0.05f, 0.16f}, Coat(Surface::Lamplight));
        }
    }
    AddBench(mason, {2.2f, 0, 0});
    AddTyres(mason, {-2.4f, 0, 0.1f}, 4);
    AddTyres(mason, {-3.6f, 0, -0.1f}, 2);
    AddDrum(mason, {3.7f, 0, 0.2f});
    AddDrum(mason, {4.4f, 0, -0.15f});
    mason.AddBox({half, workshopBoard.y, 0}, {0.1f, 0.46f * workshopBoardWidth, workshopBoardWidth + 0.1f}, green,
                 Detail::Far);
    return mason.Finish();
}

} // namespace world
