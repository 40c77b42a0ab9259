/*
 * Builds the models of toll plazas and weighbridges out of boxes, in metres around the origin.
 * Each function fills a Mason of its own, gives each box the detail level up to which it is seen,
 * and adds plain colliders apart from what is drawn. Faces that nobody sees are left out through
 * the box sides. Layers that lie on one another differ by a few millimetres or centimetres,
 * without which they would flicker.
 */
#include "game/world/tiles/dressing/PayPlaces.h"

#include "game/world/builders/PropParts.h"

namespace world {

namespace BoxSides = engine::BoxSides;
using engine::Color;
using engine::Vector3;

static Color Paint(std::uint32_t color) { return Coat(Surface::Metal, Color::FromHex(color)); }

static const Color white = Coat(Surface::Plaster, Color::FromHex(0xEDEBE2));
static const Color blue = Paint(0x2F6296);
static const Color yellow = Paint(0xE3B01E);
static const Color dark = Paint(0x24292E);
static const Color lamp = Coat(Surface::Lamplight);

// Takes the blow of careless drivers.
static void AddCrashBlock(Mason& mason, float z) {
    constexpr int stripes = 4;
    constexpr float height = 1.0f / stripes;
    // Four stripes of 0.25 metres, yellow at the bottom and dark on top. The uppermost has other
    // sides than the rest, as its top isn't covered by a stripe.
    for (int i = 0; i < stripes; ++i) {
        mason.AddBox({0, height * (static_cast<float>(i) + 0.5f), z}, {0.7f, height, 0.5f}, i % 2 ? dark : yellow,
                     Detail::Far, i == stripes - 1 ? BoxSides::standing : BoxSides::around);
    }
}

// The walls beside the lanes end at the sill and carry posts above it, which leaves the windows
// open; the two end walls go up to the eaves.
Model BuildPayBooth() {
    constexpr float halfWidth = 0.6f, halfLength = 1.3f;
    constexpr float sill = 1.05f, eaves = 2.25f, wall = 0.06f;
    Mason mason;
    mason.AddBox({0, payBoothFloor * 0.5f, 0}, {1.5f, payBoothFloor, 3.0f}, concrete, Detail::Far, BoxSides::standing);
    // One pass makes a long wall and an end wall together, so two passes close the cabin.
    for (const float side : {-1.0f, 1.0f}) {
        // Half the wall is taken off, so that its outer face lies at 0.6 and 1.3 metres.
        const float x = side * (halfWidth - wall * 0.5f), z = side * (halfLength - wall * 0.5f);
        mason.AddBox({x, sill * 0.5f, 0}, {wall, sill, 2 * halfLength}, white, Detail::Far);
        mason.AddBox({0, eaves * 0.5f, z}, {2 * halfWidth, eaves, wall}, white, Detail::Far);
        // Stands 1 cm out of the wall, to be seen on it.
        mason.AddBox({x + side * 0.01f, 0.42f, 0}, {wall, 0.26f, 2 * halfLength + 0.02f}, blue);
        mason.AddBox({x, sill + 0.02f, 0}, {0.3f, 0.05f, 2 * halfLength}, steel); // where the money lies
        for (const float post : {-halfLength + 0.04f, 0.0f, halfLength - 0.04f}) {
            mason.AddBox({x, (sill + eaves) * 0.5f, post}, {0.06f, eaves - sill, 0.06f}, blue, Detail::Middle,
                         BoxSides::around);
        }
        AddCrashBlock(mason, side * 2.2f);
    }
    mason.AddBox({0, eaves + 0.1f, 0}, {1.7f, 0.2f, 3.1f}, blue, Detail::Far);
    mason.AddBox({0, eaves + 0.1f, 0}, {1.72f, 0.07f, 3.12f}, white);
    mason.AddBox({0, eaves - 0.03f, 0}, {0.16f, 0.05f, 1.2f}, lamp);
    mason.AddBox({0.1f, sill + 0.2f, 0.75f}, {0.3f, 0.3f, 0.4f}, dark, Detail::Near); // the till
    // One box for the cabin and both crash blocks, which end at 2.45 metres, so nothing can get
    // caught between them.
    mason.AddCollider({0, 1.2f, 0}, {1.2f, 2.4f, 5.0f});
    return mason.Finish();
}

Model BuildTollRoof(float reach) {
    constexpr float height = 6.0f; // to its lower edge
    // 1.5 metres more than the reach on both sides: for a reach of 8 the roof is 19 metres wide
    // and its outer posts stand at 8.8, beside the lanes.
    const float width = 2 * reach + 3;
    Mason mason;
    mason.AddBox({0, height + 0.4f, 0}, {width, 0.8f, 10}, blue, Detail::Far);
    mason.AddBox({0, height + 0.5f, 0}, {width + 0.1f, 0.3f, 10.1f}, white, Detail::Far, BoxSides::around);
    mason.AddBox({0, height - 0.02f, 0}, {width - 0.3f, 0.04f, 9.7f}, white, Detail::Middle, BoxSides::all);
    // The middle pair of posts stands on the road's axis, so the lanes have to leave room there.
    for (const float across : {-reach - 0.8f, 0.0f, reach + 0.8f}) {
        for (const float along : {-3.6f, 3.6f}) {
            const Vector3 middle{across, height * 0.5f, along};
            mason.AddBox(middle, {0.4f, height, 0.4f}, white, Detail::Far, BoxSides::around);
            mason.AddBox({across, 0.8f, along}, {0.42f, 1.6f, 0.42f}, blue, Detail::Middle, BoxSides::around);
            mason.AddCollider(middle, {0.4f, height, 0.4f});
        }
    }
    for (const float side : {-1.0f, 1.0f}) {
        // Shares of the reach, so the lamps spread with the roof: for a reach of 10 they hang at 3
        // and 7.2 metres on both sides.
        for (const float across : {0.3f, 0.72f}) {
            for (const float along : {-2.6f, 2.6f}) {
                mason.AddBox({side * reach * across, height - 0.06f, along}, {1.4f, 0.06f, 0.5f}, lamp);
            }
        }
    }
    return mason.Finish();
}

Model BuildTariffBoard() {
    constexpr float width = 2.5f, height = 2.1f;
    Mason mason;
    for (const float side : {-0.9f, 0.9f}) {
        mason.AddBox({side, 1.2f, 0.05f}, {0.09f, 2.4f, 0.09f}, steel, Detail::Far, BoxSides::around);
    }
    mason.AddBox({0, tariffBoardMiddle, 0}, {width, height, 0.05f}, white, Detail::Far);
    // Lies 1 cm nearer to the reader, at -z, and is smaller by 5 cm on each edge, which leaves a
    // white rim.
    mason.AddBox({0, tariffBoardMiddle, -0.01f}, {width - 0.1f, height - 0.1f, 0.05f}, Paint(0x1D4F86), Detail::Far);
    // As high and wide as the legs need it; the board's ends stick out of it.
    mason.AddCollider({0, 1.2f, 0.05f}, {2.0f, 2.4f, 0.15f});
    return mason.Finish();
}

Model BuildScale() {
    constexpr float width = 3.2f, length = 13;
    Mason mason;
    // Flat on the road and without a collider, so vehicles roll over it unhindered. The plate's
    // top is at 15 mm, the seams' at 19 and the rim's at 20, so the dark lines show on it.
    mason.AddBox({0, 0.005f, 0}, {width, 0.02f, length}, Paint(0x8A8F92), Detail::Far, BoxSides::top);
    // Two seams at a sixth of the length from the middle give three equal plates of 4.33 metres.
    for (const float z : {-length / 6, length / 6}) { // between its plates
        mason.AddBox({0, 0.012f, z}, {width, 0.014f, 0.05f}, dark, Detail::Middle, BoxSides::top);
    }
    for (const float side : {-1.0f, 1.0f}) {
        mason.AddBox({side * (width * 0.5f + 0.04f), 0.012f, 0}, {0.08f, 0.016f, length}, dark, Detail::Middle,
                     BoxSides::top);
    }
    return mason.Finish();
}

Model BuildScaleDisplay() {
    Mason mason;
    mason.AddBox({0, 1.05f, 0}, {0.14f, 2.1f, 0.14f}, steel, Detail::Far, BoxSides::around);
    mason.AddBox({0, 2.42f, 0}, {1.6f, 0.7f, 0.28f}, dark, Detail::Far);
    // Reaches 19 cm beyond the face with the figures, which is at z = -0.14.
    mason.AddBox({0, 2.83f, -0.08f}, {1.7f, 0.05f, 0.5f}, yellow); // keeps the sun off
    mason.AddCollider({0, 1.1f, 0}, {0.2f, 2.2f, 0.2f});
    return mason.Finish();
}

} // namespace world
