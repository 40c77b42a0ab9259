// Where people live, as they have always built there.

#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

namespace world {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

namespace {

// Of the western plains: white, with painted bands, under cones of straw.
void BuildRoundHuts(Mason& mason) {
    // Profiles pair a radius with a height above the foot. The wall begins 1.5 below the foot, so
    // no gap opens where the ground falls away.
    static constexpr Vector2 wall[] = {{2.15f, -1.5f}, {2.1f, 0.55f}, {2.1f, 0.55f}, {2.05f, 2.1f}};
    // Band and line must stay wider than the wall at their height or they vanish inside it: at 0.6
    // the wall is about 2.1 wide in radius and the band 2.16.
    static constexpr Vector2 band[] = {{2.16f, 0.6f}, {2.14f, 1.0f}};
    static constexpr Vector2 line[] = {{2.12f, 1.72f}, {2.1f, 1.84f}};
    // The eaves start at 1.8, below the wall's top at 2.1, which leaves no slit under the straw.
    // The last point has radius 0 and closes the tip.
    static constexpr Vector2 roof[] = {{2.8f, 1.8f},   {2.75f, 1.95f}, {1.5f, 3.0f},
                                       {0.25f, 3.95f}, {0.18f, 4.2f},  {0, 4.2f}};
    for (int i = 0; i < 3; ++i) {
        // Gives x of -5.6, 0 and 5.6, with the middle hut set back by 2.4 so that the three stand
        // round the yard.
        const Vector3 foot{5.6f * static_cast<float>(i - 1), 0, i == 1 ? -2.4f : 0.0f};
        const Color paint = Paint(i == 1 ? 0x2F6E9A : 0xB84A2C);
        mason.AddLathe(foot, wall, Paint(0xF2E8D8), Detail::Far);
        mason.AddLathe(foot, band, paint, Detail::Far);
        mason.AddLathe(foot, line, paint);
        mason.AddLathe(foot, roof, Paint(0xC8A060, Surface::Turf), Detail::Far);
        mason.AddBox(foot + Vector3{0, 0.95f, 2.08f}, {0.9f, 1.8f, 0.14f}, Paint(0x3A5A78, Surface::Wood));
        // The windows sit on a curve: at 1.15 to the side, a wall of radius 2.07 is only about
        // 1.73 deep, hence 1.75 here against 2.08 for the door.
        for (const float x : {-1.15f, 1.15f}) {
            mason.AddBox(foot + Vector3{x, 1.4f, 1.75f}, {0.34f, 0.42f, 0.2f}, Paint(0x3A5A78, Surface::Wood));
        }
    }
    AddBlock(mason, {0, 0, 2.2f}, {13.5f, 0.32f, 5.4f}, Paint(0xD8B48C)); // the yard that they share
    // The last point lies at 0.66, under the rim at 0.7, so the mouth is sunken. The pots stand at
    // 0.32, the top of the yard.
    static constexpr Vector2 pot[] = {{0.12f, 0},     {0.34f, 0.25f}, {0.3f, 0.5f},
                                      {0.16f, 0.62f}, {0.2f, 0.7f},   {0, 0.66f}};
    for (const float x : {-2.6f, -1.9f, 3.0f}) {
        mason.AddLathe({x, 0.32f, 1.4f}, pot, Paint(0xA85A38));
    }
    // One box for the whole group. It ends at z 1.9, so the front of the yard, which runs to 4.9,
    // stays open.
    mason.AddCollider({0, 1, -0.6f}, {14, 2, 5});
}

// Of the wet east: mud under roofs like upturned boats, round a yard.
void BuildThatchedHuts(Mason& mason, std::uint32_t wall, std::uint32_t other) {
    const Color old = Paint(0xB08C54, Surface::Turf), fresh = Paint(0xC49E62, Surface::Turf);
    for (const float side : {-1.0f, 1.0f}) {
        // Staggers the pair: one hut at (-4.6, -1.2), the other at (4.6, 1.2). Everything below is
        // placed from this foot.
        const Vector3 foot{side * 4.6f, 0, side * 1.2f};
        AddBlock(mason, foot, {6.9f, 0.45f, 4.9f}, Paint(0x8A5A3C));
        AddBlock(mason, foot, {6.2f, 2.3f, 3.8f}, Paint(side > 0 ? wall : other));
        // The eaves at 1.95 hang below the wall's top at 2.3. The second roof is smaller and
        // starts 0.8 higher, so the old straw shows as a skirt beneath the fresh.
        AddHipRoof(mason, foot + Vector3{0, 1.95f, 0}, {7.8f, 5.6f}, 1.7f, old);
        AddHipRoof(mason, foot + Vector3{0, 2.75f, 0}, {5.6f, 3.6f}, 1.5f, fresh);
        // Posts stand on the plinth at 0.45 and end at 2.15, above the eaves, so their heads are
        // hidden in the straw.
        AddPosts(mason, foot + Vector3{0, 0.45f, 0}, {6.6f, 1.7f, 4.6f}, 4, 0.11f, Paint(0x9A7850, Surface::Wood));
        mason.AddBox(foot + Vector3{0.4f, 1.35f, 1.93f}, {0.9f, 1.7f, 0.1f}, Paint(0x3E6A4A, Surface::Wood));
        for (const float x : {-1.9f, 2.2f}) {
            mason.AddBox(foot + Vector3{x, 1.5f, 1.93f}, {0.6f, 0.6f, 0.08f}, Paint(0x4A3020, Surface::Wood));
        }
    }
    // Covers both huts and also the gap of 2.3 between their plinths, so nobody walks through
    // there.
    mason.AddCollider({0, 1, 0}, {15, 2, 6});
}

// Of the high hills: stone below, a gallery of wood above, slate or sheets on top.
void BuildStoneHouse(Mason& mason) {
    const Color wood = Paint(0x8A6444, Surface::Wood), blue = Paint(0x2F6A8A, Surface::Wood);
    // The front must stay first, as only the first wall gets the door.
    const Wall walls[] = {
        MakeFace({0, 0, 2.5f}, Vector3::Forward(), 8, 4.6f), MakeFace({4, 0, 0}, Vector3::Right(), 5, 4.6f),
        MakeFace({0, 0, -2.5f}, Vector3::Back(), 8, 4.6f), MakeFace({-4, 0, 0}, Vector3::Left(), 5, 4.6f)};
    bool isFront = true;
    for (Wall wall : walls) {
        wall.coat = Paint(0xD0CCC2, Surface::Brick);
        wall.trim = wood;
        for (const float x : {1.0f, 3.45f, 5.9f}) {
            // Keeps windows that fit the wall: a front of 8 takes all three, while a side of 5
            // takes those at 1.0 and 3.45 and drops 5.9, which would end at 7.1.
            if (x + 1.2f < wall.width) {
                wall.openings.push_back({x, 2.8f, 1.1f, 1.15f, Surface::WoodenWindow, Color::FromHex(0x3A7A9A)});
            }
        }
        if (isFront) {
            wall.openings.push_back({3.45f, 0.0f, 1.1f, 2.0f, Surface::PanelDoor, Color::FromHex(0x3A7A9A)});
        }
        isFront = false;
        mason.AddWall(wall);
    }
    // The far level gets one plain box of the same size as the four walls together, without
    // openings.
    mason.GetLevel(Detail::Far).AddBox({0, 2.3f, 0}, {8, 4.6f, 5}, Paint(0xD0CCC2, Surface::Brick));
    AddBlock(mason, {}, {8.3f, 0.25f, 5.3f}, Paint(0xA8A296, Surface::Brick));
    // The floor's top is at 2.44, where the balusters start. Its back edge at z 2.45 reaches just
    // into the wall at 2.5.
    AddBlock(mason, {0, 2.3f, 3.1f}, {8.2f, 0.14f, 1.3f}, wood);
    for (int i = 0; i < 12; ++i) {
        AddBlock(mason, {-3.9f + 0.71f * static_cast<float>(i), 2.44f, 3.68f}, {0.07f, 0.85f, 0.07f}, blue,
                 Detail::Near);
    }
    // The balusters end at 3.29, inside this rail, which spans 3.25 to 3.34.
    AddBlock(mason, {0, 3.25f, 3.68f}, {8.1f, 0.09f, 0.12f}, blue, Detail::Middle);
    AddPosts(mason, {0, 0, 3.1f}, {7.8f, 4.6f, 1.1f}, 3, 0.16f, wood);
    // Shifted forward by 0.4 so that the front edge, at z 4.3, also covers the gallery, which ends
    // at 3.75.
    AddHipRoof(mason, {0, 4.5f, 0.4f}, {9.8f, 7.8f}, 2.3f, Paint(0x5A9A6E, Surface::Sheet));
    mason.AddCollider({0, 2, 0.4f}, {8.2f, 4, 6});
}

} // namespace

std::vector<NamedModel> BuildHuts() {
    // Values after the builder's name are its parameters after the Mason. The two sets of thatched
    // huts differ only in colour, and the first colour goes to the hut on the positive side.
    return {{"Waysides/Round Huts", Make(BuildRoundHuts)},
            {"Waysides/Thatched Huts", Make(BuildThatchedHuts, 0xC88A58u, 0xD8B890u)},
            {"Waysides/Red Huts", Make(BuildThatchedHuts, 0xB4583Au, 0xF0E4D0u)},
            {"Waysides/Stone House", Make(BuildStoneHouse)}};
}

} // namespace world
