// Where travellers eat and drink.

#include "engine/core/Random.h"
#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

namespace world {

using engine::Color;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

// On which drivers sleep after their meal.
void AddStringBeds(Mason& mason, float z, int count) {
    // Centres the row on x = 0 whatever the count: four beds stand at -3.75, -1.25, 1.25 and 3.75,
    // three at -2.5, 0 and 2.5. A count of 0 adds none.
    for (int i = 0; i < count; ++i) {
        const float x = 2.5f * (static_cast<float>(i) - 0.5f * static_cast<float>(count - 1));
        AddStringBed(mason, {x, 0, z}, Paint(i % 2 ? 0xE8DCC0 : 0xD86A3A, Surface::Jali));
    }
}

// A hall that is open to the road, below a board as wide as itself.
void BuildDhaba(Mason& mason, std::uint32_t paint, std::uint32_t trim) {
    // The front stands at z = 0, the hall reaches back to z = -5 and the awning forward to z =
    // 5.2. The beds, the oven and the lower collider have their places written out, so they don't
    // follow when these change.
    constexpr float width = 13, depth = 5, height = 3.5f, awning = 5.2f;
    const Color wall = Paint(paint), edge = Paint(trim);
    Wall front = MakeFace({0, 0, 0}, Vector3::Forward(), width, height);
    front.coat = wall;
    front.trim = edge;
    for (const float left : {0.6f, 4.9f, 9.2f}) {
        front.openings.push_back({left, 0.9f, 3.2f, 1.9f, Surface::TeaStall, Color::White(), 0.5f});
    }
    mason.AddWall(front);
    for (const float side : {-1.0f, 1.0f}) {
        AddBlock(mason, {side * (width * 0.5f - 0.1f), 0, -depth * 0.5f}, {0.2f, height, depth}, wall);
    }
    AddBlock(mason, {0, 0, -depth + 0.1f}, {width, height, 0.2f}, wall);
    // This box goes into the farthest level alone and, unlike a block, is placed by its middle,
    // hence the half height.
    mason.GetLevel(Detail::Far).AddBox({0, height * 0.5f, -depth * 0.5f}, {width, height, depth}, wall);
    AddBlock(mason, {0, height, -depth * 0.5f}, {width + 0.4f, 0.3f, depth + 0.4f}, edge);
    const float end = width * 0.5f;
    mason.AddSheet({{end, 2.6f, awning}, {end, 3.2f, 0}, {-end, 3.2f, 0}, {-end, 2.6f, awning}},
                   Paint(0xC8CED0, Surface::Sheet), Detail::Far);
    // At z = 5.0 the awning is about 2.62 high, so posts of 2.65 just reach through it and leave
    // no gap.
    for (const float x : {-6.2f, -2.1f, 2.1f, 6.2f}) {
        AddBlock(mason, {x, 0, awning - 0.2f}, {0.12f, 2.65f, 0.12f}, edge, Detail::Middle);
    }
    // A margin of 1.0 on both sides centres 11 on a front of 13, and 3.8 is the top of the slab
    // above the hall.
    mason.AddSignBoard(front, 1.0f, height + 0.3f, 11.0f, 1.5f, 2);
    // The oven, with its pots and its smoke-black wall.
    AddBlock(mason, {5.2f, 0, 1.6f}, {2.0f, 0.9f, 1.1f}, Paint(0xB8785A));
    static constexpr Vector2 pot[] = {{0.2f, 0}, {0.36f, 0.12f}, {0.34f, 0.4f}, {0.24f, 0.46f}, {0, 0.42f}};
    for (const float x : {4.7f, 5.6f}) {
        mason.AddLathe({x, 0.9f, 1.6f}, pot, Paint(0xC8CCD0, Surface::Metal));
    }
    // The three beds stand opposite the gaps between the four, as -2.5 lies midway between -3.75
    // and -1.25. The first row is under the awning, the second beyond its edge.
    AddStringBeds(mason, 3.6f, 4);
    AddStringBeds(mason, 7.2f, 3);
    mason.AddCollider({0, 1.8f, -depth * 0.5f}, {width, 3.6f, depth});
    mason.AddCollider({0, 0.4f, 4.0f}, {width, 0.8f, 2});
}

// Palm leaves over a counter with green coconuts.
void BuildLeafStall(Mason& mason) {
    const Color leaves = Paint(0xB89A60, Surface::Turf), wood = Paint(0x8A6848, Surface::Wood);
    AddPosts(mason, {}, {4.0f, 2.3f, 2.8f}, 2, 0.12f, wood);
    AddHipRoof(mason, {0, 2.1f, 0}, {5.6f, 4.4f}, 1.5f, leaves);
    AddBlock(mason, {0, 0, -1.4f}, {4.0f, 2.1f, 0.08f}, leaves);
    AddBlock(mason, {0, 0, 1.3f}, {3.8f, 0.95f, 0.6f}, Paint(0x2F8F9A));
    AddBlock(mason, {0, 0.95f, 1.3f}, {4.0f, 0.08f, 0.8f}, wood);
    static constexpr Vector2 nut[] = {{0, 0}, {0.17f, 0.08f}, {0.18f, 0.22f}, {0, 0.34f}};
    Random random(3);
    // i / 9 is the row and i % 9 the place in it, so 26 nuts make rows of nine, nine and eight.
    // The step of 0.36 along z is twice the widest radius, so that neighbours touch.
    for (int i = 0; i < 26; ++i) {
        const Vector3 place{2.6f + 0.3f * static_cast<float>(i / 9), 0.26f * static_cast<float>(i / 9),
                            0.36f * static_cast<float>(i % 9) - 1.2f};
        mason.AddLathe(place, nut, Paint(random.Chance(0.3f) ? 0xE0902A : 0x6E9A38));
    }
    for (int i = 0; i < 9; ++i) { // a bunch of bananas hangs from each beam
        // y is the middle of the bunch: 1.85 with a height of 0.45 ends at 2.075, just below the
        // eaves at 2.1.
        mason.AddBox({-1.7f + 0.42f * static_cast<float>(i), 1.85f, 1.35f}, {0.2f, 0.45f, 0.2f},
                     Paint(i % 3 == 1 ? 0xC8483A : 0xE8C040));
    }
    mason.AddCollider({0, 1, 0}, {4.4f, 2, 3.4f});
}

} // namespace

std::vector<NamedModel> BuildStalls() {
    return {{"Waysides/Dhaba", Make(BuildDhaba, 0xF2C230u, 0xC83A28u)},
            {"Waysides/Blue Dhaba", Make(BuildDhaba, 0x9ACCDCu, 0xF4F0E4u)},
            {"Waysides/Leaf Stall", Make(BuildLeafStall)}};
}

} // namespace world
