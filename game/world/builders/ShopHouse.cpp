// Shops on the ground floor, one in each bay, and one to three floors above them.

#include "game/world/builders/HouseParts.h"

namespace world {

using engine::Color;
using engine::Random;

namespace {

constexpr float shopFloorHeight = 3.7f;

Color PickShutterPaint(Random& random) {
    static constexpr std::uint32_t paints[] = {0x9AA4A8, 0x4A7FA8, 0x5C9A86, 0xB8B4A8, 0x3E6A8E, 0xA85A48};
    return Color::FromHex(Pick(random, paints));
}

Opening MakeShop(Random& random, float left, float width) {
    static constexpr Surface shops[] = {Surface::Grocery, Surface::Tailor, Surface::Hardware, Surface::TeaStall};
    Opening shop{.left = left, .bottom = plinthHeight, .width = width, .height = 2.45f};
    if (random.Chance(0.35f)) {
        shop.panel = Surface::Shutter;
        shop.paint = PickShutterPaint(random);
        shop.depth = 0.18f;
    } else {
        shop.panel = Pick(random, shops);
        shop.depth = 0.55f;
    }
    return shop;
}

// Striped cloth or a sheet of iron above the shop, on two thin poles.
void AddAwning(Mason& mason, Random& random, const Wall& front, float left, float width) {
    constexpr float out = 1.35f;
    constexpr float high = 2.95f;
    constexpr float low = 2.5f;
    static constexpr std::uint32_t cloths[] = {0x2E62B0, 0xC8382C, 0x2C8A5A, 0xD88A28};
    const bool isOfIron = random.Chance(0.4f);
    const Color cloth = Color::FromHex(Pick(random, cloths));
    const int stripes = isOfIron ? 1 : 8;
    for (int stripe = 0; stripe < stripes; ++stripe) {
        const float from = left + width * static_cast<float>(stripe) / static_cast<float>(stripes);
        const float to = left + width * static_cast<float>(stripe + 1) / static_cast<float>(stripes);
        const Color coat = isOfIron     ? Coat(Surface::Sheet)
                           : stripe % 2 ? Coat(Surface::Plaster, Color::FromHex(0xF2EEE4))
                                        : Coat(Surface::Plaster, cloth);
        mason.AddSheet({front.At(from, low, out), front.At(from, high), front.At(to, high), front.At(to, low, out)},
                       coat, isOfIron ? Detail::Middle : Detail::Near);
        if (!isOfIron) {
            mason.AddSheet({front.At(from, low - 0.18f, out), front.At(from, low, out), front.At(to, low, out),
                            front.At(to, low - 0.18f, out)},
                           coat, Detail::Near);
        }
    }
    if (!isOfIron) {
        mason.GetLevel(Detail::Middle)
            .AddQuad(front.At(left, low, out), front.At(left, high), front.At(left + width, high),
                     front.At(left + width, low, out), Coat(Surface::Plaster, Lerp(cloth, Color::White(), 0.4f)));
    }
    for (float along : {left + 0.04f, left + width - 0.04f}) {
        mason.AddBox(front.At(along, low * 0.5f, out - 0.03f), {0.05f, low, 0.05f}, Coat(Surface::Metal), Detail::Near,
                     engine::BoxSides::around);
    }
}

void AddGroundFloor(Mason& mason, const HousePlan& plan, Random& random, const HousePaint& paint) {
    auto walls =
        MakeWalls(plan.width, plan.depth, 0, shopFloorHeight, paint.GetWall(), Coat(Surface::Concrete, paint.trim));
    Wall& front = walls[0];
    const int bays = std::max(1, engine::RoundToInt(plan.width / 3.3f));
    const float bay = plan.width / static_cast<float>(bays);
    const int stairs = bays > 1 ? random.Range(0, bays) : -1; // the way up to the family
    const bool hasOneBoard = random.Chance(0.35f);
    const int firstBoard = random.Range(0, signBoards);
    for (int i = 0; i < bays; ++i) {
        const float left = bay * static_cast<float>(i) + 0.2f;
        const float width = bay - 0.4f;
        const bool isHalf = i == stairs;
        front.openings.push_back(MakeShop(random, left, isHalf ? width - 1.15f : width));
        if (isHalf) {
            front.openings.push_back({.left = left + width - 0.9f,
                                      .bottom = plinthHeight,
                                      .width = 0.9f,
                                      .height = 2.2f,
                                      .panel = Surface::GrilleDoor,
                                      .paint = paint.doors,
                                      .depth = 0.3f});
        }
        if (!hasOneBoard) {
            mason.AddSignBoard(front, left, 2.95f, width, 0.72f, (firstBoard + 5 * i) % signBoards);
        }
        if (random.Chance(0.4f)) {
            AddAwning(mason, random, front, left, width);
        }
    }
    if (hasOneBoard) {
        mason.AddSignBoard(front, 0.3f, 2.92f, std::min(plan.width - 0.6f, 5.5f), 0.78f, firstBoard);
    }
    for (std::size_t side : {1u, 3u}) {
        AddWindowRow(walls[side], 2, {.bottom = 1.6f, .width = 0.9f, .height = 0.9f});
    }
    for (const Wall& wall : walls) {
        mason.AddWall(wall);
    }
    const float middle = (plinthHeight - footing) * 0.5f;
    const float height = plinthHeight + footing;
    mason.AddBox({0, middle, 0}, {plan.width + 0.06f, height, plan.depth + 0.06f}, Coat(Surface::Concrete), Detail::Far,
                 engine::BoxSides::around);
    constexpr float step = 0.7f; // before the shops: it ends where their floors begin
    mason.AddBox({0, middle, (plan.depth + step) * 0.5f}, {plan.width, height, step}, Coat(Surface::Concrete),
                 Detail::Far, engine::BoxSides::standing);
}

void AddBalcony(Mason& mason, Random& random, const Wall& front, const HousePaint& paint) {
    constexpr float out = 1.1f;
    const float bottom = front.corner.y;
    const float z = front.corner.z + out * 0.5f;
    mason.AddBox({0, bottom + 0.02f, z}, {front.width, 0.16f, out}, Coat(Surface::Concrete, paint.trim));
    const bool isOfIron = random.Chance(0.4f);
    const Color rail = isOfIron              ? Coat(Surface::Metal, paint.doors)
                       : random.Chance(0.5f) ? Coat(Surface::Jali, paint.accent)
                                             : Coat(Surface::Plaster, paint.accent);
    const float edge = front.corner.z + out - 0.06f;
    const float end = front.width * 0.5f - 0.06f;
    if (!isOfIron) {
        mason.AddBox({0, bottom + 0.55f, edge}, {front.width, 0.9f, 0.1f}, rail);
        for (float side : {-end, end}) {
            mason.AddBox({side, bottom + 0.55f, z}, {0.1f, 0.9f, out - 0.1f}, rail);
        }
        return;
    }
    mason.AddBox({0, bottom + 1.0f, edge}, {front.width, 0.05f, 0.05f}, rail);
    for (float side : {-end, end}) {
        mason.AddBox({side, bottom + 1.0f, z}, {0.05f, 0.05f, out}, rail);
    }
    const int bars = engine::RoundToInt(front.width / 0.28f);
    for (int bar = 0; bar <= bars; ++bar) {
        const float x = -end + 2 * end * static_cast<float>(bar) / static_cast<float>(bars);
        mason.AddBox({x, bottom + 0.55f, edge}, {0.025f, 0.9f, 0.025f}, rail, Detail::Near, engine::BoxSides::around);
    }
}

void AddUpperFloor(Mason& mason, const HousePlan& plan, Random& random, const HousePaint& paint, float bottom,
                   Surface window, bool hasBalcony) {
    auto walls =
        MakeWalls(plan.width, plan.depth, bottom, floorHeight, paint.GetWall(), Coat(Surface::Concrete, paint.trim));
    const int bays = std::max(1, engine::RoundToInt(plan.width / 3.0f));
    const Opening usual{
        .bottom = 0.95f, .width = 1.3f, .height = 1.4f, .panel = window, .paint = paint.doors, .hasHood = true};
    AddWindowRow(walls[0], bays, usual);
    if (hasBalcony) {
        Opening& door = walls[0].openings[static_cast<std::size_t>(random.Range(0, bays))];
        door.left += 0.2f;
        door.width = 0.95f;
        door.bottom = 0.1f;
        door.height = 2.15f;
        door.panel = Surface::PanelDoor;
        AddBalcony(mason, random, walls[0], paint);
    }
    for (std::size_t side : {1u, 3u}) {
        AddWindowRow(
            walls[side], 2,
            {.bottom = 1.0f, .width = 1.0f, .height = 1.2f, .panel = window, .paint = paint.doors, .hasHood = true});
    }
    AddWindowRow(walls[2], 2, {.bottom = 1.0f, .width = 1.0f, .height = 1.2f, .panel = window, .paint = paint.doors});
    for (const Wall& wall : walls) {
        mason.AddWall(wall);
    }
    AddFloorEdge(mason, plan.width, plan.depth, bottom - 0.1f, 0.18f, Coat(Surface::Concrete, paint.trim));
}

} // namespace

void BuildShopHouse(Mason& mason, const HousePlan& plan, Random& random) {
    const HousePaint paint = PickPaint(random, plan.seed, plan.style);
    const Surface window = PickWindow(random, plan.style);
    const bool hasBalconies = random.Chance(0.55f);
    AddGroundFloor(mason, plan, random, paint);
    float top = shopFloorHeight;
    for (int floor = 1; floor < plan.floors; ++floor) {
        AddUpperFloor(mason, plan, random, paint, top, window, hasBalconies);
        top += floorHeight;
    }
    mason.AddFarWalls(plan.width, plan.depth, 0, shopFloorHeight, paint.GetFarWall(), Surface::FarGround, 1);
    mason.AddFarWalls(plan.width, plan.depth, shopFloorHeight, top - shopFloorHeight, paint.GetFarWall(),
                      Surface::FarUpper, plan.floors - 1);
    if (random.Chance(0.45f)) { // two painted strips from the shops to the roof
        for (float side : {-0.5f, 0.5f}) {
            mason.AddBox({side * (plan.width - 0.45f), (top + shopFloorHeight) * 0.5f, plan.depth * 0.5f + 0.05f},
                         {0.45f, top - shopFloorHeight, 0.1f}, Coat(Surface::Plaster, paint.accent), Detail::Middle,
                         engine::BoxSides::all & ~engine::BoxSides::back);
        }
    }
    AddRoof(mason, random, plan, top, paint);
    mason.AddCollider({0, top * 0.5f, 0}, {plan.width, top, plan.depth});
    mason.AddCollider({0, plinthHeight * 0.5f, 0.35f}, {plan.width, plinthHeight, plan.depth + 0.7f});
}

} // namespace world
