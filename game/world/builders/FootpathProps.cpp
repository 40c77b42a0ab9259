/*
 * Builds small street props out of boxes and turned profiles. Each builder fills a Mason of its
 * own with visible parts and one plain box to collide with, and returns what Finish makes of it.
 * Boxes are given by their middle and full size, so a part that stands on another has its middle
 * half its own height above it. Builders with a seed draw shades, counts or places from a Random
 * made of it, so one more draw in between changes what comes after.
 */
#include "game/world/builders/FootpathProps.h"

#include "engine/core/Random.h"
#include "game/world/builders/PropParts.h"

namespace world {

using engine::Color;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

static const Color wood = Coat(Surface::Wood);

static Color Paint(std::uint32_t color) { return Coat(Surface::Metal, Color::FromHex(color)); }

Model BuildPostBox() {
    // Radius and height of each point, from the foot up. Both ends lie on the axis, so the body is
    // closed. The widest radius, 0.23, keeps it 0.46 m deep.
    static constexpr Vector2 body[] = {{0.0f, 0.0f},   {0.22f, 0.0f},  {0.22f, 0.14f}, {0.18f, 0.15f}, {0.18f, 1.12f},
                                       {0.23f, 1.14f}, {0.23f, 1.20f}, {0.17f, 1.29f}, {0.0f, 1.34f}};
    Mason mason;
    mason.AddLathe({0, 0, 0}, body, Paint(0xC02418));
    // Its front is at 0.175 + 0.015 = 0.19 m, a centimetre before the body's radius of 0.18, or
    // the body would hide it.
    mason.AddBox({0, 0.98f, 0.175f}, {0.2f, 0.045f, 0.03f}, Paint(0x1C1A1A), Detail::Near);
    mason.AddBox({0, 0.72f, 0.178f}, {0.18f, 0.16f, 0.02f}, Paint(0xF0E8D8), Detail::Near);
    mason.AddCollider({0, 0.65f, 0}, {0.4f, 1.3f, 0.4f});
    return mason.Finish();
}

Model BuildElectricBox() {
    Mason mason;
    const Color cabinet = Paint(0x8FA39A);
    // Plinth, cabinet and lid meet without a gap: 0 to 0.24, 0.24 to 1.40 and 1.40 to 1.46 m,
    // where the collider ends too. A change to one height must move what stands above it.
    mason.AddBox({0, 0.12f, 0}, {1.1f, 0.24f, 0.42f}, concrete);
    mason.AddBox({0, 0.82f, 0}, {1.02f, 1.16f, 0.36f}, cabinet);
    mason.AddBox({0, 1.43f, 0.02f}, {1.12f, 0.06f, 0.46f}, cabinet);
    for (const float x : {-0.25f, 0.25f}) {
        // Doors 0.47 m wide with their middles 0.5 m apart leave a slit of 3 cm. They reach 1.5 cm
        // out of the cabinet, whose front is at 0.18 m.
        mason.AddBox({x, 0.82f, 0.185f}, {0.47f, 1.04f, 0.02f}, Paint(0x9DB0A8), Detail::Near);
        mason.AddBox({x, 1.2f, 0.2f}, {0.16f, 0.13f, 0.012f}, Paint(0xE8C020), Detail::Near);
    }
    mason.AddCollider({0, 0.73f, 0}, {1.1f, 1.46f, 0.42f});
    return mason.Finish();
}

Model BuildWaterPots() {
    static constexpr Vector2 pot[] = {{0.0f, 0.0f},   {0.10f, 0.01f}, {0.19f, 0.12f}, {0.20f, 0.22f},
                                      {0.12f, 0.33f}, {0.09f, 0.36f}, {0.12f, 0.40f}, {0.07f, 0.40f}};
    const Color clay = Coat(Surface::Plaster, Color::FromHex(0xB4603C));
    Mason mason;
    mason.AddBox({0, 0.5f, 0}, {1.3f, 0.06f, 0.46f}, wood);
    mason.AddBox({0, 1.72f, 0}, {1.5f, 0.05f, 0.6f}, Coat(Surface::Sheet, Color::FromHex(0xD8D2C0)));
    for (const float x : {-0.58f, 0.58f}) {
        // The back posts go up to the roof, while the front ones end inside the shelf, which
        // leaves the front open above it.
        mason.AddBox({x, 0.85f, -0.18f}, {0.06f, 1.7f, 0.06f}, wood);
        mason.AddBox({x, 0.25f, 0.18f}, {0.06f, 0.5f, 0.06f}, wood);
    }
    for (const float x : {-0.4f, 0.02f, 0.42f}) {
        // 0.53 is the top of the shelf: 0.5 plus half of its 0.06.
        mason.AddLathe({x, 0.53f, 0}, pot, clay);
    }
    mason.AddCollider({0, 0.5f, 0}, {1.3f, 1.0f, 0.46f});
    return mason.Finish();
}

// Vegetables in plastic crates, and sacks beside them.
Model BuildCrates(std::uint32_t seed) {
    static constexpr std::uint32_t plastic[] = {0xC8402C, 0x2C6CA8, 0x3C8C4C};
    static constexpr std::uint32_t goods[] = {0xC83824, 0x7CA83C, 0xE8A030, 0xC8A878};
    static constexpr Vector2 sack[] = {{0.0f, 0.0f}, {0.2f, 0.02f},  {0.23f, 0.25f},
                                       {0.2f, 0.5f}, {0.09f, 0.56f}, {0.0f, 0.56f}};
    Random random(seed * 77u + 5u);
    Mason mason;
    constexpr float rise = 0.255f; // of each crate, which stands in the one below it
    for (const float column : {-0.64f, 0.0f}) {
        // The upper bound is not drawn, as Range(0, 3) for three plastics shows, so there are one
        // to three crates.
        const int count = random.Range(1, 4);
        Vector3 foot{column, 0, 0};
        for (int i = 0; i < count; ++i) {
            const Color paint = Paint(plastic[random.Range(0, 3)]);
            // In braces the draws happen from left to right, so the order does not depend on the
            // compiler. Shifts of 3 cm at most leave 0.64 - 0.54 - 0.06 = 0.04 m between the
            // columns. After the loop, foot is that of the topmost crate, which gets the food.
            foot = {column + random.Range(-0.03f, 0.03f), rise * static_cast<float>(i), random.Range(-0.04f, 0.04f)};
            mason.AddBox(foot + Vector3{0, 0.11f, 0}, {0.46f, 0.22f, 0.32f}, paint);
            // The rim ends at 0.27 m and the next crate starts at 0.255, so that one sinks in by
            // 1.5 cm.
            mason.AddBox(foot + Vector3{0, 0.24f, 0}, {0.54f, 0.06f, 0.40f}, paint); // its rim
        }
        const Color food = Coat(Surface::Leaves, Color::FromHex(goods[random.Range(0, 4)]));
        mason.AddBox(foot + Vector3{0, 0.28f, 0}, {0.46f, 0.08f, 0.32f}, food);
    }
    mason.AddLathe({0.58f, 0, 0.05f}, sack, Coat(Surface::Plaster, Color::FromHex(0xC8B48C)));
    mason.AddCollider({-0.05f, 0.3f, 0}, {1.7f, 0.6f, 0.4f});
    return mason.Finish();
}

// A heap on a low table. Those at the corners are cut open already.
Model BuildCoconuts(std::uint32_t seed) {
    static constexpr Vector2 nut[] = {{0.0f, 0.0f}, {0.09f, 0.05f}, {0.105f, 0.12f}, {0.07f, 0.2f}, {0.0f, 0.22f}};
    static constexpr Vector2 flesh[] = {{0.05f, 0.0f}, {0.05f, 0.012f}, {0.0f, 0.012f}};
    static constexpr std::uint32_t husks[] = {0xA6C45C, 0xF0B050};
    // Even seeds give the first husk and odd ones the second; the shade of each nut is drawn
    // later.
    const Color husk = Color::FromHex(husks[seed % std::size(husks)]);
    constexpr float tabletop = 0.5f, gap = 0.205f;
    Random random(seed * 53u + 7u);
    Mason mason;
    mason.AddBox({0, tabletop - 0.03f, 0}, {1.3f, 0.06f, 0.48f}, wood);
    for (const float x : {-0.55f, 0.55f}) {
        mason.AddBox({x, 0.22f, 0}, {0.07f, 0.44f, 0.4f}, wood);
    }
    const auto addRow = [&](int count, float height, float z) {
        for (int i = 0; i < count; ++i) {
            // Centres the row on x = 0: six nuts run from -2.5 to 2.5 gaps and five from -2 to 2,
            // so the upper ones lie over the hollows between the lower. A nut is 0.21 m wide, a
            // little more than the gap, so neighbours touch.
            const float x = gap * (static_cast<float>(i) - 0.5f * static_cast<float>(count - 1));
            mason.AddLathe({x, tabletop + height, z}, nut, Coat(Surface::Plaster, husk * random.Range(0.82f, 1.08f)));
        }
    };
    addRow(6, 0.0f, -0.5f * gap);
    addRow(6, 0.0f, 0.5f * gap);
    addRow(5, 0.16f, 0.0f);
    for (const float x : {-2.5f * gap, 2.5f * gap}) {
        // These are the end nuts of the front row. The disc's top is 0.222 m above the table and
        // the nut's tip 0.22, so the disc covers the tip.
        mason.AddLathe({x, tabletop + 0.21f, 0.5f * gap}, flesh, Coat(Surface::Plaster), Detail::Near);
    }
    mason.AddCollider({0, 0.4f, 0}, {1.3f, 0.8f, 0.48f});
    return mason.Finish();
}

Model BuildFlowerTub(std::uint32_t seed) {
    static constexpr Vector2 tub[] = {{0.0f, 0.0f},   {0.2f, 0.0f},   {0.28f, 0.4f},
                                      {0.31f, 0.42f}, {0.25f, 0.42f}, {0.0f, 0.38f}};
    static constexpr std::uint32_t petals[] = {0xE0408A, 0xF0A030, 0xF4ECF0};
    Random random(seed * 31u + 3u);
    Mason mason;
    mason.AddLathe({0, 0, 0}, tub, Coat(Surface::Plaster, Color::FromHex(0xA85C3C)));
    const Color petal = Paint(petals[seed % 3]);
    for (int i = 0; i < 14; ++i) {
        // Nearly the golden angle in radians, with a distance that grows as the root of i, which
        // spreads the tufts evenly over the tub. The last one, i = 13, is 0.25 m out, at the inner
        // edge of the rim, and so 0.15 m lower than in the middle.
        const float angle = 2.4f * static_cast<float>(i), out = 0.07f * std::sqrt(static_cast<float>(i));
        const float height = random.Range(0.5f, 0.86f) - out * 0.6f;
        const Vector3 place{std::cos(angle) * out, height, std::sin(angle) * out};
        mason.AddBox(place, Vector3{0.2f, 0.14f, 0.2f}, Coat(Surface::Leaves, Color::FromHex(0x6C9444)));
        if (i % 2) {
            mason.AddBox(place + Vector3{0.03f, 0.09f, 0.03f}, Vector3{0.08f, 0.06f, 0.08f}, petal, Detail::Near);
        }
    }
    mason.AddCollider({0, 0.25f, 0}, {0.5f, 0.5f, 0.5f});
    return mason.Finish();
}

// Two boards that lean on each other; the one to the street is painted.
Model BuildShopStand(int board) {
    constexpr float half = 0.45f, foot = 0.2f, top = 0.03f;
    const Color plank = Paint(0x3A3C42);
    Mason mason;
    for (const Detail detail : {Detail::Near, Detail::Middle}) {
        // AddQuad works on the mesh of one level, so the boards have to be added to each level
        // that shows them.
        engine::MeshData& mesh = mason.GetLevel(detail);
        // Corners go clockwise from the lower left as seen from outside, which is why the front
        // board begins at +half and this one at -half.
        mesh.AddQuad({-half, 0.02f, -foot}, {-half, 1.0f, -top}, {half, 1.0f, -top}, {half, 0.02f, -foot}, plank);
        mesh.AddQuad({half, 0.02f, foot}, {half, 1.0f, top}, {-half, 1.0f, top}, {-half, 0.02f, foot}, plank);
        // The sign lies about a centimetre before the front plank, whose z is 0.117 at this
        // height; in the same plane the two would flicker.
        mesh.AddQuad({half - 0.04f, 0.5f, 0.125f}, {half - 0.04f, 0.94f, 0.05f}, {-half + 0.04f, 0.94f, 0.05f},
                     {-half + 0.04f, 0.5f, 0.125f}, Coat(GetSignSurface(board)));
        LayBoard(mesh, board);
    }
    for (const float x : {-half, half}) {
        mason.AddBox({x, 0.5f, 0}, {0.03f, 1.0f, 0.1f}, wood, Detail::Near);
    }
    mason.AddCollider({0, 0.5f, 0}, {0.95f, 1.0f, 0.4f});
    return mason.Finish();
}

} // namespace world
