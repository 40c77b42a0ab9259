/*
 * Makes a house from its plan, and holds the parts that the kinds of houses share: paints,
 * windows, walls, floor edges and roofs. BuildHouse seeds one Random, passes it with one Mason to
 * the builder of the kind, and finishes the mesh after that. The parts add to this Mason and draw
 * from the same Random, so the order of draws is part of what a seed means: one more or one less
 * changes what is drawn later in that house. Colours and the side of the kiosk come straight from
 * the seed instead.
 */
#include "game/world/builders/HouseParts.h"

namespace world {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

namespace {

void AddTank(Mason& mason, Vector3 foot, engine::Random& random) {
    // A concrete tank ends after this draw, while a barrel draws its colour too, so what is drawn
    // after a tank depends on its kind.
    const bool isOfConcrete = random.Chance(0.25f);
    const Color legs = Coat(Surface::Brick);
    mason.AddBox(foot + Vector3{0, 0.35f, 0}, {1.1f, 0.7f, 1.1f}, legs, Detail::Middle, engine::BoxSides::around);
    if (isOfConcrete) {
        mason.AddBox(foot + Vector3{0, 1.4f, 0}, {1.8f, 1.4f, 1.6f}, Coat(Surface::Concrete), Detail::Far);
        return;
    }
    // Radius and height, with bulges for the ribs. The foot is open, but its radius of 0.52 fits
    // on the base, which is 1.1 m wide.
    static constexpr Vector2 barrel[] = {{0.52f, 0.0f},  {0.58f, 0.08f}, {0.55f, 0.35f}, {0.60f, 0.42f},
                                         {0.55f, 0.50f}, {0.55f, 0.85f}, {0.59f, 0.92f}, {0.50f, 1.05f},
                                         {0.22f, 1.20f}, {0.22f, 1.28f}, {0.0f, 1.28f}};
    const Color plastic = random.Chance(0.75f) ? Color::FromHex(0x1A1B1E) : Color::FromHex(0xD8DCE0);
    mason.AddLathe(foot + Vector3{0, 0.7f, 0}, barrel, Coat(Surface::Metal, plastic));
}

void AddStairhead(Mason& mason, Vector3 foot, const HousePaint& paint) {
    const Vector3 size{2.8f, 2.3f, 3.2f};
    mason.AddBox(foot + Vector3{0, size.y * 0.5f, 0}, size, paint.GetWall(), Detail::Far, engine::BoxSides::around);
    mason.AddBox(foot + Vector3{0, size.y + 0.07f, 0}, {size.x + 0.5f, 0.14f, size.z + 0.5f},
                 Coat(Surface::Concrete, paint.trim), Detail::Far);
    // The door is 2 cm before the wall, or both would flicker in one plane.
    const float front = size.z * 0.5f + 0.02f;
    const Vector3 door[] = {foot + Vector3{0.45f, 0, front}, foot + Vector3{0.45f, 1.95f, front},
                            foot + Vector3{-0.45f, 1.95f, front}, foot + Vector3{-0.45f, 0, front}};
    mason.GetLevel(Detail::Near).AddQuad(door[0], door[1], door[2], door[3], Coat(Surface::PanelDoor, paint.doors));
}

// Rusty bars at the corners wait for the next floor.
void AddBars(Mason& mason, float width, float depth, float height) {
    const Color rust = Coat(Surface::Metal, Color::FromHex(0x6E4430));
    for (float x : {-0.5f, 0.5f}) {
        for (float z : {-0.5f, 0.5f}) {
            // The posts' middles are 0.25 m inside the walls: at a width of 9 m they stand at 4.25
            // on either side.
            const Vector3 corner{x * (width - 0.5f), height, z * (depth - 0.5f)};
            mason.AddBox(corner + Vector3{0, 0.7f, 0}, {0.32f, 1.4f, 0.32f}, Coat(Surface::Concrete), Detail::Middle);
            for (Vector2 bar : {Vector2{-0.1f, -0.1f}, Vector2{0.1f, -0.1f}, Vector2{0.1f, 0.1f}}) {
                // The bars reach from 1.35 to 2.15 m, so they begin 5 cm inside the post, which
                // ends at 1.4.
                mason.AddBox(corner + Vector3{bar.x, 1.75f, bar.y}, {0.025f, 0.8f, 0.025f}, rust, Detail::Near,
                             engine::BoxSides::around);
            }
        }
    }
}

// Two colours that go together, so they are picked as a pair.
struct Paints {
    std::uint32_t wall, accent;
};

// Neighbours in a list of houses differ.
HousePaint MakePaint(std::span<const Paints> walls, std::uint32_t seed, std::uint32_t trim, std::uint32_t doors) {
    // Taken from the seed and not drawn, so seeds that follow each other get different rows. In a
    // list of 17, seeds 3 and 20 are alike. The list must not be empty.
    const Paints& paints = walls[seed % walls.size()];
    return {Color::FromHex(paints.wall), Color::FromHex(paints.accent), Color::FromHex(trim), Color::FromHex(doors)};
}

} // namespace

// On brick the wall's colour is only a pale tint over the material. Where that material is not
// shown, the red of the bricks has to be multiplied in.
Color HousePaint::GetFarWall() const { return surface == Surface::Brick ? wall * Color::FromHex(0xB4684C) : wall; }

HousePaint PickPaint(engine::Random& random, std::uint32_t seed, HouseStyle style) {
    static constexpr Paints painted[] = {
        {0xF0E6CE, 0xA85A3C}, {0xE4B0B0, 0xF4EBE0}, {0xF3F0E8, 0x4A7490}, {0x9CCFC8, 0xF2ECDC}, {0xF0DA9C, 0x9C5038},
        {0xEFC2A6, 0xF6EFE0}, {0xB8CCDE, 0xF4F2EA}, {0xEFECE4, 0xB45A44}, {0xF4DDB8, 0xC27648}, {0xC8D6A6, 0xF0ECDC},
        {0xEADCC8, 0x8C4A44}, {0xD2C4DE, 0xF2EEF4}, {0xF6F3EC, 0x8E9AA0}, {0xE8C48C, 0x8A4A34}, {0xDFE8E4, 0x3C8478},
        {0xE6D2B0, 0x6A7F8C}, {0xE8A890, 0xF3E7D4},
    };
    static constexpr Paints limewashed[] = {
        {0xF4EBDA, 0x7A4A30}, {0xF0DDB8, 0x6E3F28}, {0xF2EEE6, 0x8A5034}, {0xE6CDA8, 0x5E3A26}, {0xDCE6DC, 0x7A4A30}};
    static constexpr Paints stone[] = {
        {0xE3BE84, 0xC08A54}, {0xD9A870, 0xEED6AA}, {0xEBD0A0, 0xB5784A}, {0xD6AC84, 0xF0DCB8}, {0xF0DEBC, 0xC48F58}};
    static constexpr Paints bare[] = {{0xFFF4EA, 0xF2ECE0}, {0xF4DCCC, 0xE8DCC4}, {0xFFE8D8, 0xF6F0E4}};
    static constexpr Paints ochre[] = {
        {0xE4B04C, 0xF6F1E4}, {0xC65F48, 0xF6F0E2}, {0xEBD8A8, 0xF8F4EA}, {0xD98E6A, 0xF4ECDC}, {0xE9C878, 0xF6F1E4}};
    static constexpr std::uint32_t doors[] = {0x7A4A2A, 0x3F6E8C, 0x4E7A4A, 0x8C4A3A, 0xB8AE9C, 0x5A5E62};
    // Drawn before the style is known, although tiled and shuttered houses have fixed doors. Thus
    // each style uses up the same draws, and the rest of the house does not change with it.
    const std::uint32_t door = Pick(random, doors);
    switch (style) {
    case HouseStyle::Tiled:
        return MakePaint(limewashed, seed, 0xB08A68, 0x6A3F24);
    case HouseStyle::Sandstone:
        return MakePaint(stone, seed, 0xE0B888, door);
    case HouseStyle::Brick: {
        HousePaint paint = MakePaint(bare, seed, 0xF2EDE2, door);
        // The other styles keep the surface that HousePaint has by default.
        paint.surface = Surface::Brick;
        return paint;
    }
    case HouseStyle::Shuttered:
        return MakePaint(ochre, seed, 0xF6F1E6, 0x2F6A4A);
    default:
        return MakePaint(painted, seed, 0xEDE8DC, door);
    }
}

Surface PickWindow(engine::Random& random, HouseStyle style) {
    static constexpr Surface windows[] = {Surface::GrilleWindow, Surface::WoodenWindow, Surface::SlidingWindow};
    // Drawn even if the style then insists on wooden windows, for the same reason as the door in
    // PickPaint.
    const Surface any = Pick(random, windows);
    return style == HouseStyle::Tiled || style == HouseStyle::Shuttered ? Surface::WoodenWindow : any;
}

// The walls come in a fixed order: front, +x side, back, -x side. Each starts at its lower left
// corner as seen from outside and runs to the right, so openings are measured the same way on
// each. The front therefore begins at +x and runs towards -x.
std::array<Wall, 4> MakeWalls(float width, float depth, float bottom, float height, Color coat, Color trim) {
    const float x = width * 0.5f;
    const float z = depth * 0.5f;
    const auto make = [&](Vector3 corner, Vector3 right, float length) {
        Wall wall;
        wall.corner = corner;
        wall.right = right;
        wall.width = length;
        wall.height = height;
        wall.coat = coat;
        wall.trim = trim;
        return wall;
    };
    return {make({x, bottom, z}, Vector3::Left(), width), make({x, bottom, -z}, Vector3::Forward(), depth),
            make({-x, bottom, -z}, Vector3::Right(), width), make({-x, bottom, z}, Vector3::Back(), depth)};
}

void AddWindowRow(Wall& wall, int bays, const Opening& window) {
    for (int bay = 0; bay < bays; ++bay) {
        // The middle of each of the equal bays: on 9 m with three bays that is 1.5, 4.5 and 7.5,
        // so a window 1.2 m wide begins at 0.9, 3.9 and 6.9. Nothing checks that a window fits its
        // bay. Openings already there stay, and with no bays none are added.
        const float center = wall.width * (static_cast<float>(bay) + 0.5f) / static_cast<float>(bays);
        Opening placed = window;
        placed.left = center - window.width * 0.5f;
        wall.openings.push_back(placed);
    }
}

void AddFloorEdge(Mason& mason, float width, float depth, float bottom, float out, Color coat) {
    // The slab rests on bottom, so its middle is half of its 0.18 m above that. It stands out by
    // the same length on each side.
    mason.AddBox({0, bottom + 0.09f, 0}, {width + 2 * out, 0.18f, depth + 2 * out}, coat, Detail::Middle);
}

void AddFlatRoof(Mason& mason, engine::Random& random, float width, float depth, float height,
                 const HousePaint& paint) {
    mason.AddLid(width, depth, height, paint.GetWall());
    mason.AddBox({0, height + 0.09f, 0}, {width + 0.5f, 0.18f, depth + 0.5f}, Coat(Surface::Concrete, paint.trim),
                 Detail::Far);
    // The slab is 0.18 m thick; what stands on the roof starts from its upper face.
    const float top = height + 0.18f;
    const float rail = 0.85f;
    const float thickness = 0.14f;
    const Surface material = random.Chance(0.3f) ? Surface::Jali : Surface::Plaster;
    const Color coat = Coat(material, random.Chance(0.5f) ? paint.accent : paint.wall);
    for (float side : {-0.5f, 0.5f}) {
        // The outer face is flush with the wall: at a depth of 9 m the middle of the rail is at
        // 4.43. These two take the whole width.
        mason.AddBox({0, top + rail * 0.5f, side * (depth - thickness)}, {width, rail, thickness}, coat, Detail::Middle,
                     engine::BoxSides::standing);
        // Shorter by both thicknesses, so that the rails meet at the corners without faces inside
        // each other.
        mason.AddBox({side * (width - thickness), top + rail * 0.5f, 0}, {thickness, rail, depth - 2 * thickness}, coat,
                     Detail::Middle, engine::BoxSides::standing);
    }
    engine::MeshData& far = mason.GetLevel(Detail::Far);
    // The rails above stop at the middle level. From afar a single box without a lid stands for
    // the four of them.
    far.AddBox({0, top + rail * 0.5f, 0}, {width, rail, depth}, coat, 0, engine::BoxSides::around);
    // Closes that box from above. Its middle is lower by a tenth of the rail's height, so the face
    // lies 8.5 cm below the rim, and the rail still shows as an edge.
    far.AddBox({0, top + rail * 0.4f, 0}, {width, rail, depth}, Coat(Surface::Concrete), 0, engine::BoxSides::top);
    const float side = random.Chance(0.5f) ? 1.0f : -1.0f;
    // The draw stands before the sizes: with && it would be skipped on small houses if it came
    // last, and the tanks would then change with the width.
    const bool hasStairhead = random.Chance(0.7f) && width > 5.5f && depth > 6.5f;
    if (hasStairhead) {
        // With its half width of 1.4 m it ends 0.3 m from the side wall.
        AddStairhead(mason, {side * (width * 0.5f - 1.7f), top, -depth * 0.5f + 2.2f}, paint);
    }
    const int tanks = random.Range(1, 3);
    for (int i = 0; i < tanks; ++i) {
        // On the side away from the stairhead, in the back like it. A second tank stands 1.4 m
        // further in.
        AddTank(mason, {-side * (width * 0.5f - 1.2f - 1.4f * static_cast<float>(i)), top, -depth * 0.5f + 1.4f},
                random);
    }
    if (random.Chance(0.3f)) {
        AddBars(mason, width, depth, top);
    }
}

void AddTiledRoof(Mason& mason, float width, float depth, float height, Color gable) {
    constexpr float rise = 0.55f; // for each metre
    constexpr float eaves = 0.5f;
    const float half = depth * 0.5f;
    const float end = width * 0.5f + eaves;
    // The roof passes 0.1 m above the top of the front and back walls. At a depth of 9 m the ridge
    // is 4.5 * 0.55 + 0.1 = 2.575 m above them.
    const float ridge = height + half * rise + 0.1f;
    // The slope goes on over the eaves, so its lower edge is beneath the top of the wall: 2.575 -
    // 5 * 0.55 = -0.175 m in the same example.
    const float foot = ridge - (half + eaves) * rise;
    const Color tiles = Coat(Surface::RoofTile);
    const float out = half + eaves;
    mason.AddSheet({{end, foot, out}, {end, ridge, 0}, {-end, ridge, 0}, {-end, foot, out}}, tiles, Detail::Far);
    mason.AddSheet({{-end, foot, -out}, {-end, ridge, 0}, {end, ridge, 0}, {end, foot, -out}}, tiles, Detail::Far);
    // Covers the seam where the two slopes meet.
    mason.AddBox({0, ridge + 0.02f, 0}, {2 * end, 0.14f, 0.3f}, Coat(Surface::Plaster, Color::FromHex(0xB5583A)),
                 Detail::Middle);
    for (float side : {-1.0f, 1.0f}) {
        const float x = side * width * 0.5f;
        // A triangle goes into the mesh of one level at a time, so the gable is added to each of
        // the three; otherwise the roof would be open at its ends there.
        for (Detail detail : {Detail::Near, Detail::Middle, Detail::Far}) {
            engine::MeshData& mesh = mason.GetLevel(detail);
            const Vector3 normal = Vector3::Right() * side;
            const auto back = mesh.AddVertex({{x, height, -half}, normal, {}, gable});
            // The same 0.1 m lower as the walls, so the gable's edges run parallel to the tiles
            // and do not stick through them.
            const auto top = mesh.AddVertex({{x, ridge - 0.1f, 0}, normal, {}, gable});
            const auto front = mesh.AddVertex({{x, height, half}, normal, {}, gable});
            // The order is turned around on the -x side, or that gable would face into the house.
            mesh.AddTriangle(side > 0 ? back : front, top, side > 0 ? front : back);
        }
    }
}

// A dome on four posts, where the family sits in the evening.
static void AddKiosk(Mason& mason, Vector3 foot, const HousePaint& paint) {
    constexpr float reach = 0.95f, height = 2.0f; // metres
    const Color stone = Coat(Surface::Plaster, paint.accent);
    for (const float x : {-reach, reach}) {
        for (const float z : {-reach, reach}) {
            mason.AddBox(foot + Vector3{x, height * 0.5f, z}, {0.18f, height, 0.18f}, stone, Detail::Middle,
                         engine::BoxSides::around);
        }
    }
    // The slab spans 2.7 m and lies on the posts. The dome begins on its upper face with a radius
    // of about 1.1, so it keeps inside the edge.
    mason.AddBox(foot + Vector3{0, height + 0.08f, 0}, {2 * reach + 0.8f, 0.16f, 2 * reach + 0.8f}, stone, Detail::Far);
    static constexpr Vector2 dome[] = {{1.05f, 0.0f},  {1.12f, 0.25f}, {0.98f, 0.65f}, {0.62f, 1.0f},
                                       {0.16f, 1.22f}, {0.09f, 1.45f}, {0.0f, 1.7f}};
    mason.AddLathe(foot + Vector3{0, height + 0.16f, 0}, dome, paint.GetWall(), Detail::Far);
}

void AddRoof(Mason& mason, engine::Random& random, const HousePlan& plan, float height, const HousePaint& paint) {
    // A tiled roof draws nothing from random, unlike a flat one.
    if (plan.style == HouseStyle::Tiled) {
        AddTiledRoof(mason, plan.width, plan.depth, height, paint.GetWall());
        return;
    }
    AddFlatRoof(mason, random, plan.width, plan.depth, height, paint);
    if (plan.style == HouseStyle::Sandstone && plan.floors > 1) {
        // The side follows from whether the seed is even, so the kiosk takes no draw and leaves
        // the rest of the roof as it is.
        const float side = plan.seed % 2 == 0 ? 1.0f : -1.0f;
        // At the front corner, while stairhead and tanks stand at the back. Half of its slab is
        // 1.35 m, so at 1.5 m it ends 0.15 m inside the walls.
        AddKiosk(mason, {side * (plan.width * 0.5f - 1.5f), height + 0.18f, plan.depth * 0.5f - 1.5f}, paint);
    }
}

Model BuildHouse(const HousePlan& plan) {
    // The kind is added so that the same seed gives different draws to a villa and a cottage. The
    // product may overflow, which is well defined for unsigned numbers. Sizes, floors and style do
    // not enter, so a house keeps its sequence when they change.
    engine::Random random(plan.seed * 7919u + static_cast<std::uint32_t>(plan.kind));
    Mason mason;
    switch (plan.kind) {
    case HouseKind::ShopHouse:
        BuildShopHouse(mason, plan, random);
        break;
    case HouseKind::Villa:
        BuildVilla(mason, plan, random);
        break;
    case HouseKind::Cottage:
        BuildCottage(mason, plan, random);
        break;
    case HouseKind::Flats:
        BuildFlats(mason, plan, random);
        break;
    case HouseKind::Temple:
        if (plan.style == HouseStyle::Painted) {
            BuildTemple(mason, plan, random);
        } else {
            // Gets neither the plan's sizes nor the random numbers: width, depth, floors and seed
            // make no difference to these temples.
            BuildSpireTemple(mason, plan.style);
        }
        break;
    }
    return mason.Finish();
}

} // namespace world
