// Where people work: a kiln for bricks, and a steel mill.

#include "engine/core/Random.h"
#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

namespace world {

using engine::Color;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

// A long oven below a chimney, and stacks of what it has burnt and will burn.
void BuildKiln(Mason& mason) {
    const Color brick = Paint(0xE8E0D8, Surface::Brick), raw = Paint(0xB8A898, Surface::Brick);
    AddBlock(mason, {}, {36, 2.6f, 15}, brick);
    AddBlock(mason, {0, 2.6f, 0}, {33, 0.5f, 12}, Paint(0xB8A088, Surface::Soil));
    // The face lies on the front of the block, half of its 15 m before the middle, and has the
    // same width and height, so the arches sit right before the bricks.
    const Wall front = MakeFace({0, 0, 7.5f}, Vector3::Forward(), 36, 2.6f);
    AddArcade(mason, front, {0, 0, 1.7f, 2.1f}, 9, 3.8f, Paint(0x2A1C16));
    // Radius and height above the block. After the collar the profile turns inwards and runs down
    // again from 28.4 to 27, which gives the chimney a hollow mouth.
    static constexpr Vector2 chimney[] = {{2.6f, 0},      {2.4f, 2.5f},   {1.9f, 3.0f},  {1.25f, 27},
                                          {1.45f, 27.4f}, {1.45f, 28.4f}, {1.0f, 28.4f}, {1.0f, 27.0f}};
    mason.AddLathe({0, 2.6f, 0}, chimney, brick, Detail::Far);
    // The chimney's radius is about 1.48 at 18.6 and 1.43 at 20.2, so the band lies some 0.08
    // outside it; nearer, the two surfaces would flicker. It must be changed along with the
    // profile.
    static constexpr Vector2 band[] = {{1.56f, 18.6f}, {1.52f, 20.2f}};
    mason.AddLathe({0, 2.6f, 0}, band, Paint(0xF0E8DC), Detail::Far);
    Random random(8);
    // Two rows of nine, 6 m apart from x = -24 to 24; a length of 5 leaves gaps of 1 m. Each third
    // stack, from the first on, is raw brick.
    for (int i = 0; i < 18; ++i) {
        const Vector3 foot{-24 + 6.0f * static_cast<float>(i % 9), 0, i < 9 ? 12.5f : 16.5f};
        AddBlock(mason, foot, {5.0f, random.Range(0.9f, 1.9f), 1.5f}, i % 3 ? brick : raw);
    }
    AddHipRoof(mason, {22, 2.4f, 2}, {8, 6}, 1.6f, Paint(0xB89A60, Surface::Turf));
    AddPosts(mason, {22, 0, 2}, {6.5f, 2.5f, 4.5f}, 3, 0.14f, Paint(0x8A6848, Surface::Wood));
    mason.AddCollider({0, 2, 0}, {36, 4, 15});
    // One box for both rows of stacks, with the gaps and the lane between them: z runs from 11.5
    // to 17.5.
    mason.AddCollider({0, 0.8f, 14.5f}, {54, 1.6f, 6});
}

void AddChimney(Mason& mason, Vector3 foot, float height) {
    constexpr int rings = 9;
    for (int ring = 0; ring < rings; ++ring) {
        const float low = height * static_cast<float>(ring) / rings, radius = 2.5f - 0.13f * static_cast<float>(ring);
        // Each ring narrows by 0.12 and the next one starts 0.13 narrower than the last, so the
        // rings nearly meet and the radius falls from 2.5 to 1.34 at the top.
        const Vector2 piece[] = {{radius, low}, {radius - 0.12f, low + height / rings}};
        // Only rings 5 and 7 are red, so the stripes are in the upper part: on a chimney of 36 m
        // they run from 20 to 24 and from 28 to 32.
        mason.AddLathe(foot, piece, Paint(ring > 4 && ring % 2 ? 0xC03A2A : 0xD8D4CC), Detail::Far);
    }
}

// Halls, furnaces between their stoves, a belt that climbs to them, and chimneys in stripes.
void BuildMill(Mason& mason) {
    const Color sheet = Paint(0x94A4AE, Surface::Sheet), rust = Paint(0xB4684C, Surface::Metal),
                iron = Paint(0x6A5C54, Surface::Metal);
    for (const float x : {-22.0f, 16.0f}) {
        AddBlock(mason, {x, 0, 4}, {20, 12, 26}, sheet);
        // The roof is deeper than wide, so it has no ridge and comes to a point.
        AddHipRoof(mason, {x, 12, 4}, {21, 27}, 3.5f, Paint(0xA85A48, Surface::Sheet));
        const Wall front = MakeFace({x, 0, 17}, Vector3::Forward(), 20, 12);
        for (const float middle : {-5.5f, 5.5f}) {
            // Distances along the face start at its corner, so 10 is the middle of its 20 m and
            // the gates run from 2 to 7 and from 13 to 18. Half of the thickness as distance puts
            // their backs on the wall.
            mason.AddBox(front.At(10 + middle, 3.2f, 0.05f), {5, 6.4f, 0.1f}, Paint(0x40484E, Surface::Shutter),
                         Detail::Far);
        }
        mason.AddBox(front.At(10, 9.4f, 0.05f), {17, 1.4f, 0.1f}, Paint(0x50626C, Surface::Glass), Detail::Far);
    }
    static constexpr Vector2 furnace[] = {{4.6f, 0},  {4.6f, 7},  {5.4f, 11}, {3.6f, 22},
                                          {2.2f, 25}, {2.2f, 29}, {0, 29}};
    static constexpr Vector2 stove[] = {{2.3f, 0}, {2.3f, 16}, {1.7f, 18}, {0, 18.8f}};
    // The widest part of the furnace reaches from x = -8.4 to 2.4, which fits between the halls
    // that end at -12 and begin at 6.
    mason.AddLathe({-3, 0, -12}, furnace, rust, Detail::Far);
    for (int i = 0; i < 3; ++i) {
        mason.AddLathe({5.0f + 5.4f * static_cast<float>(i), 0, -14}, stove, iron, Detail::Far);
    }
    // The upper end is 2 m from the furnace's axis, within the neck's radius of 2.2, so the belt
    // ends inside it.
    AddRod(mason, {-26, 1, -18}, {-5, 27, -12}, 1.2f, iron, Detail::Far);
    for (int i = 0; i < 3; ++i) {
        AddChimney(mason, {-28 + 26.0f * static_cast<float>(i), 0, -24}, 46 - 5.0f * static_cast<float>(i));
    }
    // A single box around the halls, the furnace and the stoves, which closes the yard between
    // them too.
    mason.AddCollider({-3, 6, 0}, {60, 12, 34});
}

} // namespace

std::vector<NamedModel> BuildWorks() {
    return {{"Sights/Kiln", Make(BuildKiln)}, {"Sights/Steel Mill", Make(BuildMill)}};
}

} // namespace world
