// One floor under a tiled roof, whitewashed above a painted foot, with a verandah on wooden posts.

#include "game/world/builders/HouseParts.h"

namespace world {

using engine::Color;
using engine::Random;

namespace {

constexpr float wallHeight = 2.8f;
constexpr float eaves = 0.5f; // as far as the roof's

void AddVerandah(Mason& mason, const HousePlan& plan, Color wood) {
    constexpr float out = 1.9f;
    const float wall = plan.depth * 0.5f;
    const float end = plan.width * 0.5f + eaves;
    mason.AddSheet({{end, 1.95f, wall + out + 0.25f},
                    {end, wallHeight - 0.1f, wall},
                    {-end, wallHeight - 0.1f, wall},
                    {-end, 1.95f, wall + out + 0.25f}},
                   Coat(Surface::RoofTile), Detail::Far);
    const int posts = std::max(2, engine::RoundToInt(plan.width / 2.4f));
    for (int i = 0; i <= posts; ++i) {
        const float x = (plan.width - 0.3f) * (static_cast<float>(i) / static_cast<float>(posts) - 0.5f);
        mason.AddBox({x, 1.05f, wall + out - 0.1f}, {0.13f, 2.1f, 0.13f}, wood, Detail::Middle,
                     engine::BoxSides::around);
    }
    mason.AddBox({0, 2.08f, wall + out - 0.1f}, {plan.width, 0.13f, 0.13f}, wood, Detail::Near);
    mason.AddBox({0, (0.35f - footing) * 0.5f, wall + out * 0.5f}, {plan.width, 0.35f + footing, out},
                 Coat(Surface::Plaster, Color::FromHex(0x9C4A34)), Detail::Far, engine::BoxSides::standing);
}

} // namespace

void BuildCottage(Mason& mason, const HousePlan& plan, Random& random) {
    static constexpr std::uint32_t washes[] = {0xF2EFE6, 0xF4EBD2, 0xBFDCE4, 0xF0D8C4, 0xD8E4C0};
    static constexpr std::uint32_t feet[] = {0x9C4A34, 0x2F5E86, 0x3E7A5A, 0x6E4A7A};
    static constexpr std::uint32_t doors[] = {0x2F6E8A, 0x3F7A48, 0x7A4A2A};
    const Color wash = Coat(Surface::Plaster, Color::FromHex(Pick(random, washes)));
    const Color foot = Coat(Surface::Plaster, Color::FromHex(Pick(random, feet)));
    const Color door = Color::FromHex(Pick(random, doors));

    auto walls = MakeWalls(plan.width, plan.depth, 0, wallHeight, wash, wash);
    const int bays = std::max(3, engine::RoundToInt(plan.width / 2.6f));
    for (std::size_t side = 0; side < 4; ++side) {
        AddWindowRow(walls[side], side == 0 ? bays : 1,
                     {.bottom = 1.15f, .width = 0.95f, .height = 1.05f, .panel = Surface::WoodenWindow, .paint = door});
    }
    Opening& entry = walls[0].openings[static_cast<std::size_t>(bays / 2)];
    entry.bottom = 0.35f;
    entry.height = 1.95f;
    entry.panel = Surface::PanelDoor;
    for (const Wall& wall : walls) {
        mason.AddWall(wall);
    }
    mason.AddBox({0, 0.42f - footing * 0.5f, 0}, {plan.width + 0.06f, 0.84f + footing, plan.depth + 0.06f}, foot,
                 Detail::Far, engine::BoxSides::around);
    mason.AddFarWalls(plan.width, plan.depth, 0, wallHeight, wash, Surface::FarUpper, 1);
    AddTiledRoof(mason, plan.width, plan.depth, wallHeight, wash);
    AddVerandah(mason, plan, Coat(Surface::Wood, Color::FromHex(0x9A7A60)));
    mason.AddCollider({0, 2, 0.95f}, {plan.width, 4, plan.depth + 1.9f});
}

} // namespace world
