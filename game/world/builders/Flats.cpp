// Flats: the same floor several times, with small balconies, over a ground floor of shops or columns.

#include "game/world/builders/HouseParts.h"

namespace world {

using engine::Color;
using engine::Random;

// Builds each floor with its own walls, then what spans all of them: the far walls, the strip up
// the front, the plinth, the roof and the collider.
void BuildFlats(Mason& mason, const HousePlan& plan, Random& random) {
    const HousePaint paint = PickPaint(random, plan.seed * 7 + 1);
    const Color coat = Coat(Surface::Plaster, paint.wall);
    const Color accent = Coat(Surface::Plaster, paint.accent);
    const Color trim = Coat(Surface::Concrete, paint.trim);
    // At least two, and stretched to fill the front: 18 metres make 5.6, so 6 bays of 3 metres.
    const int bays = std::max(2, engine::RoundToInt(plan.width / 3.2f));
    const float bay = plan.width / static_cast<float>(bays);
    // Chosen once for the whole house, so that the balconies stand above each other.
    const int firstBalcony = random.Range(0, 2);
    constexpr float out = 1.1f;

    for (int floor = 0; floor < plan.floors; ++floor) {
        const float bottom = floorHeight * static_cast<float>(floor);
        auto walls = MakeWalls(plan.width, plan.depth, bottom, floorHeight, coat, trim);
        const Opening window{
            .bottom = 0.95f, .width = 1.6f, .height = 1.4f, .panel = Surface::SlidingWindow, .hasHood = true};
        for (std::size_t side = 0; side < 4; ++side) {
            // Odd sides are the ones along the depth and get their own number of windows: 3 for 12
            // metres.
            AddWindowRow(walls[side], side % 2 ? std::max(2, engine::RoundToInt(plan.depth / 4)) : bays, window);
        }
        for (int i = firstBalcony; i < bays; i += 2) {
            // Turns the window of this bay into a door, so openings must be in the order of the
            // bays. The ground floor gets the door too, but no balcony. The walls are added only
            // after these changes.
            Opening& door = walls[0].openings[static_cast<std::size_t>(i)];
            door.bottom = 0.1f;
            door.height = 2.2f;
            door.hasHood = false;
            if (floor == 0) {
                continue;
            }
            // With 18 metres and 6 bays, the first door is at 9 - 1.5 = 7.5.
            const float x = plan.width * 0.5f - bay * (static_cast<float>(i) + 0.5f); // the wall runs to the left
            const float z = plan.depth * 0.5f + out * 0.5f;
            mason.AddBox({x, bottom + 0.05f, z}, {bay - 0.4f, 0.16f, out}, trim);
            mason.AddBox({x, bottom + 0.55f, z + out * 0.5f - 0.05f}, {bay - 0.4f, 0.85f, 0.1f}, accent, Detail::Far);
            for (float side : {-0.5f, 0.5f}) {
                mason.AddBox({x + side * (bay - 0.5f), bottom + 0.55f, z}, {0.1f, 0.85f, out - 0.1f}, accent);
            }
        }
        for (const Wall& wall : walls) {
            mason.AddWall(wall);
        }
        if (floor > 0) {
            AddFloorEdge(mason, plan.width, plan.depth, bottom - 0.12f, 0.06f, accent);
        }
    }
    const float top = floorHeight * static_cast<float>(plan.floors);
    mason.AddFarWalls(plan.width, plan.depth, 0, top, paint.wall, Surface::FarUpper, plan.floors);
    // Always on a border between bays, so the strip covers no window: 0 for 6 bays of 3 metres,
    // -1.5 for 5 of them. Its back touches the wall and is left out.
    const float between = bay * static_cast<float>(bays / 2) - plan.width * 0.5f; // two rows of windows
    mason.AddBox({between, top * 0.5f, plan.depth * 0.5f + 0.15f}, {0.5f, top, 0.3f}, accent, Detail::Far,
                 engine::BoxSides::standing & ~engine::BoxSides::back);
    // Reaches from `footing` below the ground to 0.15 above it.
    mason.AddBox({0, (0.15f - footing) * 0.5f, 0}, {plan.width + 0.6f, 0.15f + footing, plan.depth + 1.6f},
                 Coat(Surface::Concrete), Detail::Far, engine::BoxSides::standing);
    AddFlatRoof(mason, random, plan.width, plan.depth, top, paint);
    mason.AddCollider({0, top * 0.5f, 0}, {plan.width, top, plan.depth});
}

} // namespace world
