// A family's house: one or two floors, a verandah with columns before the door, a balcony on it.

#include "game/world/builders/HouseParts.h"

namespace world {

using engine::Color;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float verandahDepth = 2.1f;

void AddColumn(Mason& mason, Vector3 foot, float height, Color coat) {
    mason.AddBox(foot + Vector3{0, height * 0.5f, 0}, {0.28f, height, 0.28f}, coat, Detail::Middle,
                 engine::BoxSides::around);
    mason.AddBox(foot + Vector3{0, height - 0.1f, 0}, {0.42f, 0.2f, 0.42f}, coat, Detail::Near);
    mason.AddBox(foot + Vector3{0, 0.12f, 0}, {0.42f, 0.24f, 0.42f}, coat, Detail::Near);
}

// Turned posts between a rail and the floor.
void AddBalustrade(Mason& mason, Vector3 from, Vector3 to, Color coat) {
    const Vector3 along = to - from;
    const Vector3 middle = (from + to) * 0.5f;
    const bool isAcross = std::fabs(along.x) > std::fabs(along.z);
    const float length = along.Length();
    const Vector3 size = isAcross ? Vector3{length, 0.1f, 0.16f} : Vector3{0.16f, 0.1f, length};
    mason.AddBox(middle + Vector3{0, 0.85f, 0}, size, coat);
    static constexpr Vector2 post[] = {{0.035f, 0}, {0.08f, 0.3f}, {0.035f, 0.8f}};
    const int posts = std::max(1, engine::RoundToInt(length / 0.32f));
    for (int i = 0; i <= posts; ++i) {
        const Vector3 foot = Lerp(from, to, static_cast<float>(i) / static_cast<float>(posts));
        mason.GetLevel(Detail::Near).AddLathe(foot, post, 4, coat);
    }
    const Vector3 panel = isAcross ? Vector3{length, 0.8f, 0.06f} : Vector3{0.06f, 0.8f, length};
    mason.GetLevel(Detail::Middle).AddBox(middle + Vector3{0, 0.4f, 0}, panel, (coat * 0.8f).WithAlpha(coat.a));
}

void AddVerandah(Mason& mason, const HousePlan& plan, const HousePaint& paint, float left, float width,
                 bool hasBalcony) {
    const float z = plan.depth * 0.5f + verandahDepth * 0.5f;
    const float front = plan.depth * 0.5f + verandahDepth - 0.25f;
    const Vector3 middle{left + width * 0.5f, 0, z};
    mason.AddBox(middle + Vector3{0, (plinthHeight - footing) * 0.5f, 0},
                 {width, plinthHeight + footing, verandahDepth}, Coat(Surface::Paving, Color::FromHex(0xC87A5A)),
                 Detail::Middle, engine::BoxSides::standing);
    mason.AddBox(middle + Vector3{0, plinthHeight * 0.25f, verandahDepth * 0.5f + 0.2f},
                 {1.8f, plinthHeight * 0.5f, 0.4f}, Coat(Surface::Concrete), Detail::Middle,
                 engine::BoxSides::standing);
    const float roof = floorHeight + 0.1f;
    mason.AddBox(middle + Vector3{0, roof, 0}, {width + 0.3f, 0.18f, verandahDepth + 0.2f},
                 Coat(Surface::Concrete, paint.trim), Detail::Far);
    const Color columnCoat = Coat(Surface::Plaster, paint.accent);
    const int columns = width > 5 ? 4 : 2;
    for (int i = 0; i < columns; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(columns - 1);
        AddColumn(mason, {left + 0.25f + (width - 0.5f) * share, plinthHeight, front}, roof - plinthHeight, columnCoat);
    }
    if (hasBalcony) {
        const float top = roof + 0.09f;
        const Color coat = Coat(Surface::Plaster, paint.trim);
        AddBalustrade(mason, {left + 0.1f, top, front + 0.1f}, {left + width - 0.1f, top, front + 0.1f}, coat);
        for (float x : {left + 0.1f, left + width - 0.1f}) {
            AddBalustrade(mason, {x, top, plan.depth * 0.5f}, {x, top, front + 0.1f}, coat);
        }
    }
}

} // namespace

void BuildVilla(Mason& mason, const HousePlan& plan, Random& random) {
    const HousePaint paint = PickPaint(random, plan.seed * 5 + 3, plan.style);
    const Opening window{.bottom = 1.2f,
                         .width = 1.4f,
                         .height = 1.35f,
                         .panel = PickWindow(random, plan.style),
                         .paint = paint.doors,
                         .hasHood = true};
    const int bays = std::max(2, engine::RoundToInt(plan.width / 3.2f));
    const int door = random.Range(0, bays);
    const float bay = plan.width / static_cast<float>(bays);
    for (int floor = 0; floor < plan.floors; ++floor) {
        const float bottom = floorHeight * static_cast<float>(floor) + (floor > 0 ? 0.2f : 0.0f);
        auto walls = MakeWalls(plan.width, plan.depth, bottom, floorHeight + (floor > 0 ? 0.0f : 0.2f), paint.GetWall(),
                               Coat(Surface::Concrete, paint.trim));
        for (std::size_t side = 0; side < 4; ++side) {
            AddWindowRow(walls[side], side == 0 ? bays : 2, window);
        }
        if (floor == 0 || plan.floors > 1) {
            Opening& entry = walls[0].openings[static_cast<std::size_t>(bays - 1 - door)];
            entry.left += 0.2f;
            entry.width = 1.05f;
            entry.bottom = floor == 0 ? plinthHeight : 0.1f;
            entry.height = 2.2f;
            entry.panel = Surface::PanelDoor;
            entry.hasHood = false;
        }
        for (const Wall& wall : walls) {
            mason.AddWall(wall);
        }
        if (floor > 0) {
            AddFloorEdge(mason, plan.width, plan.depth, bottom - 0.12f, 0.15f, Coat(Surface::Concrete, paint.trim));
        }
    }
    const bool isWide = random.Chance(0.4f);
    const float left = isWide ? -plan.width * 0.5f : -plan.width * 0.5f + bay * static_cast<float>(door);
    AddVerandah(mason, plan, paint, left, isWide ? plan.width : bay, plan.floors > 1);
    mason.AddBox({0, (plinthHeight - footing) * 0.5f, 0},
                 {plan.width + 0.1f, plinthHeight + footing, plan.depth + 0.1f}, Coat(Surface::Concrete, paint.accent),
                 Detail::Far, engine::BoxSides::around);

    const float top = floorHeight * static_cast<float>(plan.floors) + 0.2f;
    mason.AddFarWalls(plan.width, plan.depth, 0, top, paint.GetFarWall(), Surface::FarUpper, plan.floors);
    AddRoof(mason, random, plan, top, paint);
    mason.AddCollider({0, top * 0.5f, 0}, {plan.width, top, plan.depth});
    mason.AddCollider(
        {left + (isWide ? plan.width : bay) * 0.5f, top * 0.25f, plan.depth * 0.5f + verandahDepth * 0.5f},
        {isWide ? plan.width : bay, top * 0.5f, verandahDepth});
}

} // namespace world
